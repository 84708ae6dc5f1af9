#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "schema/enumerations/common.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class Label;
class OwnedCar;
class RewardItemCarParts;
class RewardItemCurrency;
class RewardItemUVP;

// Where parts that fit every car come from.
enum class UvpConversionTypes {
  Leagues,
  DailyDeals,
  TrophyRoad,
  Crates,
  BuyUVPParts,
  BuyGlobalEventUVPParts,
  HalloweenInvest,
  Mail
};

// Splits universal parts into those that a car can use and the gears that the rest is worth, and makes the call that
// belongs to their source.
class ConversionPopupController : public Living {
 public:
  using Action = std::function<void()>;

  // Set by the shops before the popup opens.
  static std::string& BuyItemId();
  static int& BuyForGlobalEventId();

  void Update(std::shared_ptr<OwnedCar> car, int count, UvpConversionTypes conversionType);
  int CurrencyCount() const { return _convertCount; }
  int MaxParts() const { return _maxParts; }
  void Convert(const Action& onSuccess, const Action& onError);  // calls exactly one of them
  bool ClaimsParts() const;                                      // or the popup's opener does, afterwards
  bool IsOver() const;  // the shop's special deal, which midnight takes away

 private:
  void ConvertForLeagues(const Action& onSuccess, const Action& onError);
  void ConvertForDeals(const Action& onSuccess, const Action& onError);
  void ConvertForCrates(const Action& onSuccess, const Action& onError);
  void ConvertForBuying(const Action& onSuccess, const Action& onError);
  void ConvertForGEBuying(const Action& onSuccess, const Action& onError);

  std::shared_ptr<OwnedCar> _car;
  UvpConversionTypes _conversionType = UvpConversionTypes::Leagues;
  int _convertCount = 0, _maxParts = 0;
};

// Asks before universal parts go to the car that the player has chosen, and announces what the car got for those that it
// has claimed itself. After a failure it stays open, unless the parts are gone. Its opener also hears of a player who
// changes their mind.
class ConversionPopup : public SimpleScreen<ConversionPopup> {
 public:
  using OnConverted = std::function<void(bool success, schema::CarModel model)>;

  static void Open(std::shared_ptr<OwnedCar> car, int count, std::string partId,
                   UvpConversionTypes conversionType, OnConverted action);

  void Repaint();
  void Convert();
  void Cancel();

  void OnEnabled() override;
  void HandleBackPressed(OnComplete onComplete) override;
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<Label> _titleLabel;
  std::vector<Ref<Button>> _btnsCancel;
  Ref<Button> _btnConvert;
  Ref<RewardItemUVP> _uvp;
  Ref<RewardItemCurrency> _rewardItemCurrency;
  Ref<RewardItemCarParts> _rewardItemCarParts;
  Ref<SceneObject> _currencyWarning;
  std::string _titleText = "Turn {0} universal parts into parts for the {1}?";

  // --- state ---
  ConversionPopupController _controller;
  std::shared_ptr<OwnedCar> _car;
  int _count = 0;
  std::string _partId;
  OnConverted _action;
};

}  // namespace zr
