#pragma once

#include <string>
#include <vector>

#include "meta/upgrades/upgrade_display.h"
#include "meta/upgrades/upgrade_price.h"
#include "schema/enumerations/common.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

struct UpgradeScreenViewModel : ScreenViewModel {
  schema::CarBaseId carBaseId = schema::CarBaseId::None;
  std::string carName;
  schema::CarClass carClass = schema::CarClass::None;
  int carLevel = 0, stars = 0;
  bool hasCar = false;
  bool isMaxLevel = false, isMaxStars = false, isFullyImproved = false;

  // --- the next level ---
  bool canUpgradeSelectedTab = false;  // and pay for it
  bool waitForConfirmation = false;
  std::vector<ParameterViewModel> carParameters;
  UpgradePrice levelUpgradePrice;

  // --- the next star ---
  int carPartsCount = 0, starsUpgradePrice = 0;
  bool canUpgradeStar = false;
  float starEffect = 0;  // per cent of all parameters
  bool starGlow = false, starGetFX = false;

  // --- ranks ---
  int currentRank = 0, maxRank = 0;
  int collectionBonusRank = 0, eventBonusRank = 0;
  int eventDelta = 0;  // the arrows beside the rank
  int levelDelta = 0;  // while the level waits for its confirmation

  static UpgradeScreenViewModel Of(const OwnedCar& car, bool waitForConfirmation, bool starGetFX);

  std::string ModelName() const;  // the id of its parts
};

}  // namespace zr
