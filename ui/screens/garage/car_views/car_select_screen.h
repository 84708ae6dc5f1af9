#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "schema/enumerations/common.h"
#include "ui/framework/lists/ui_pool.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/race_entry/conversion_popup.h"

namespace zr {

class Button;
class CarListCardView;
class Label;
class OwnedCar;
class ScrollView;

// Finds the player's cars that still need parts.
struct CarSelectScreenCtrl {
  schema::CarTier tier = schema::CarTier::None;  // None: of every tier

  std::vector<std::shared_ptr<OwnedCar>> GetCars() const;  // those nearest to their last star first
};

// The player chooses the car that gets parts which fit every car. The conversion popup takes over from there, and comes at
// once where only one car can use them.
class CarSelectScreen : public SimpleScreen<CarSelectScreen> {
 public:
  // Gets false and None when the screen is closed without a choice. It may be empty.
  using Action = std::function<void(bool isChosen, schema::CarModel model)>;

  static void Open(schema::CarTier tier, int count, UvpConversionTypes conversionType);
  static void Open(const std::string& partId, int count, UvpConversionTypes conversionType, Action action);

  void Select(const std::shared_ptr<OwnedCar>& car);

  void OnCreate() override;
  void HandleBackPressed(OnComplete onComplete) override;
  static void Describe(FieldTable& table);

 private:
  void Repaint();
  void OnClose();

  // --- settings ---
  Ref<Label> _titleLabel;
  std::string _titleText = "Choose a car for {2} <color=#{0}>{1}</color> parts", _wildCardText = "universal";
  Ref<CarListCardView> _cardPrefab;
  Ref<ScrollView> _carListScroll;
  Ref<SceneObject> _noCarsNotice;
  Ref<Button> _buttonClose;

  CarSelectScreenCtrl _controller;
  UIPool<CarListCardView> _cardsPool;
  Action _action;
  std::string _partId;
  int _partsCount = 0;
  UvpConversionTypes _conversionType = UvpConversionTypes::Leagues;
};

}  // namespace zr
