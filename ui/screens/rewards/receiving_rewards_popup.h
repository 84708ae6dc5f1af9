#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "meta/collections/cars_collection.h"
#include "ui/framework/lists/ui_pool.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class CarCardRankUpView;
class CarRankView;
class CollectionsExplorerCityView;
class CollectionsProfileShieldView;
class Label;
class OwnedCar;
struct CarsSet;
struct SkinsCollectionItem;

struct ReceivingRewardsPopupDesc {
  // --- the bonus ---
  bool showProperties = false;
  std::string propertiesDesc, propetiesValueStr;
  BonusCategoryType bonusShieldType = BonusCategoryType::None;
  int bonusShieldValue = 0, bonusShieldMaxValue = 0;  // the player's level in the category, and the highest
  bool isFirstBonusInCategory = false;

  // --- whom it helps: all cars, some cars, or all in one city ---
  bool showAllVehicles = false;
  int allVehiclesDelta = 0;  // ranks
  bool showCarCards = false;
  std::vector<std::shared_ptr<OwnedCar>> carCardModels;
  std::vector<int> carRankDeltas;
  bool showCityItem = false;
  struct {
    std::string id, title;
  } cityDesc;
};

class ReceivingRewardsView : public Component {
 public:
  void Init(std::function<void()> onClose) {
    _onClose = std::move(onClose);
  }  // called once, when it is hidden
  void Repaint(const ReceivingRewardsPopupDesc& desc);

  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _properties, _firstBonusAnim, _allVehicles, _carCards, _city;
  Ref<Label> _desc, _value;
  Ref<CollectionsProfileShieldView> _shieldView;
  Ref<CarRankView> _rankView;
  Ref<CarCardRankUpView> _carCardProrotype;
  Ref<CollectionsExplorerCityView> _cityView;

  UIPool<CarCardRankUpView> _carCardPool;
  std::function<void()> _onClose;
};

// Tells which bonus a claim in the collections has brought, and which cars gain ranks from it. `onClose` is called once:
// when the popup closes, or at once when there is nothing to show.
class ReceivingRewardsPopup : public SimpleScreen<ReceivingRewardsPopup> {
 public:
  static void Open(const std::string& achievementId,
                   OnComplete onClose);  // for the stage that was just claimed
  static void Open(const CarsCollection::CollectionItem& car, OnComplete onClose);
  static void Open(const SkinsCollectionItem& skin, OnComplete onClose);
  static void Open(const CarsSet& set, OnComplete onClose);

  Routine RepaintAsync() override;
  static void Describe(FieldTable& table);

 private:
  static void OpenWith(std::optional<ReceivingRewardsPopupDesc> desc, OnComplete onClose);
  void OnClose();

  Ref<ReceivingRewardsView> _view;

  ReceivingRewardsPopupDesc _desc;
  OnComplete _onClose;
};

}  // namespace zr
