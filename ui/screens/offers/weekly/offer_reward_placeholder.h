#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "server/rules/currencies.h"

namespace zr {

class FormatLabel;
class UICarParts;
class UIIconCurrency;
class UIResourcesIcon;

// The place of one reward of the weekly pack.
class OfferRewardPlaceholder : public Component {
 public:
  Ref<SceneObject> holder;  // takes the reward's icon
  Ref<FormatLabel> amountLabel, descLabel;

  static void Describe(FieldTable& table);
};

// The icons of the weekly pack's rewards: a template for each kind that it can show, and the copies that are in use.
struct WeeklyRewardIcons {
  Ref<UICarParts> carPartsPrefab;
  Ref<UIIconCurrency> currencyPrefab;
  Ref<UIResourcesIcon> materialsPrefab, blueprintsPrefab, toolsPrefab;

  static bool CanShow(const std::string& item);
  static std::string NameOf(const std::string& itemId, int count);  // empty when the texts have none

  // Puts the icon of an item that can be shown into the placeholder. With `fillsLabels` it also writes its amount and name.
  void Add(const std::string& item, OfferRewardPlaceholder& placeholder, bool fillsLabels);
  void Adopt(SceneObject& object) { _rewardObjects.emplace_back(object); }  // it goes with the icons
  void Clear();

  static void Describe(FieldTable& table);

 private:
  void PrepareCurrencyReward(const std::string& item, OfferRewardPlaceholder& placeholder, bool fillsLabels);
  void PrepareCarPartReward(const std::string& item, OfferRewardPlaceholder& placeholder, bool fillsLabels);
  void PrepareResource(const std::string& item, OfferRewardPlaceholder& placeholder,
                       Ref<UIResourcesIcon> prefab, bool fillsLabels);
  template <class Icon>
  Icon& CopyInto(Ref<Icon> prefab, OfferRewardPlaceholder& placeholder);

  std::vector<Ref<SceneObject>> _rewardObjects;
};

// The weekly pack has its car layout when a reward is written exactly as a car's base id.
bool HasWeeklyPackCar(const ItemList& rewards);

}  // namespace zr
