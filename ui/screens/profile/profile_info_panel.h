#pragma once

#include <memory>
#include <string>

#include "ui/screens/profile/collector_level_labels.h"

namespace zr {

class CarRankView;
class OwnedCar;
class UICarClassIcon;
class UICarSlot;
class UIStarsView;

// The player's helmet, name, records and favourite car.
class ProfileInfoPanel : public CollectorLevelLabels {
 public:
  static std::shared_ptr<OwnedCar> FavouriteCar();  // the one raced most; before any race the current one
  void Repaint();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Image> avatar;
  Ref<Label> playerNameLabel, trophyLabel, maxTrophyLabel, mvpTrophyLabel, leaguesWinLabel, carsUnlockedLabel;
  std::string trophyLabelTemplate = "{0}", maxTrophyLabelTemplate = "{0}", mvpTrophyLabelTemplate = "{0}";
  std::string leaguesWinLabelTemplate = "{0}", carsUnlockedLabelTemplate = "{0}";
  Ref<UICarSlot> carSlot;
  Ref<UICarClassIcon> carClass;
  Ref<CarRankView> carRank;
  Ref<UIStarsView> carStars;
};

}  // namespace zr
