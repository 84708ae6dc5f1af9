#pragma once

#include <memory>
#include <vector>

#include "foundation/settings/score_settings.h"
#include "platform/scene/object.h"

namespace zr {

class Animator;
class Image;
class Label;
class Participant;
class Slider;
class Sprite;
struct InstantTaskSettings;

// Presents the timed side task that the player has just been given, and counts it.
class HudInstantTasks : public Component {
 public:
  struct IdSpritePair {
    InstantTaskType type = InstantTaskType::CollectCoins;
    std::shared_ptr<Sprite> sprite;
    static void Describe(FieldTable& table);
  };

  // --- the card that comes first ---
  Ref<Animator> taskScreenAnimator;
  Ref<Image> taskBackground, taskForeground;
  Ref<Label> taskText;
  float screenShowDuration = 3;  // seconds

  // --- the counter ---
  Ref<SceneObject> taskCounterRoot;
  Ref<Label> taskCounterDone, taskCounterGoal;
  Ref<Slider> taskSlider;  // the time left
  Ref<Image> taskCounterBackground, taskCounterForeground;

  std::vector<IdSpritePair> iconsForTasks;
  std::vector<InstantTaskType> tasksWithBackground;

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void OnTaskReceive(Participant& participant, const InstantTaskSettings& task);
  void OnTaskEnd(Participant& participant, const InstantTaskSettings& task);
  void HideCard();

  double _taskReceiveTime = 0;  // game time
  float _taskDuration = 0;      // seconds
  bool _isCardShown = false;
};

}  // namespace zr
