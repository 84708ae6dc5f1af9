#pragma once

#include <string>

#include "ui/tutorial/items/generic_items.h"

// Items that hand out a reward when they are tapped.

namespace zr {

class Button;
class RoadmapReward;

// Stands on the trophy road, and makes the first reward that can be claimed the only thing to tap. The road is built
// anew whenever its screen opens, so the item looks for the reward when its step begins.
class DynamicTutorialUITrophyRewardItem : public DynamicTutorialUIFinisherItem {
 public:
  void SetActive(bool state) override;
  static void Describe(FieldTable& table);

 private:
  bool FindRewardItem();
  void SetUpTapCatcher();
  void SetUpMarker();
  void SetUpReadyEffect() const;
  void OnTap();
  void Lower();

  // --- settings ---
  Ref<SceneObject> _markerPrototype;
  int _sortingOrder = 29;  // of the reward; the tap catcher and the marker lie above it

  // --- state ---
  Ref<RoadmapReward> _rewardItem;
  Ref<SceneObject> _canvasObject, _markerInstance;
};

// Shows a button over the shop's vehicle box that opens the lesson's box for free. Its contents are a one-time reward.
class DynamicTutorialUIVehicleBox : public DynamicTutorialUITaggedItem {
 public:
  void SetActive(bool state) override;
  static void Describe(FieldTable& table);

 private:
  void OnClick();

  Ref<Button> _button;
  std::string _rewardWithCar,
      _rewardWithoutCar;  // for a player who owns the box's car, and for one who doesn't
};

}  // namespace zr
