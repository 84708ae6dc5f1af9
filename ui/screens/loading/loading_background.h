#pragma once

#include <string>

#include "foundation/scenes/scene_name.h"
#include "foundation/startup/singletons.h"
#include "foundation/upward/loading_background.h"

namespace zr {

// Chooses the picture behind the loading screen, and loads it for the scene queue before that screen comes up, with the
// cars of a multiplayer race. An id names an icon in the folder "Loading".
class LoadingScreenBackground : public SingletonDontdestroy<LoadingScreenBackground>,
                                public LoadingBackground {
 public:
  enum class BackgroundType { Common, EventOrDailyChallenge };

  static constexpr const char *commonBackgroundId = "common", *seasonsCommonBackgroundId = "common";

  static std::string GetBackgroundId();
  static BackgroundType LoadingBackgroundType();
  static bool IsCommonBackgroundImageUsed() { return LoadingBackgroundType() == BackgroundType::Common; }
  static bool CheckIfSceneHaveCustomBackground(SceneName scene);
  static std::string GetCustomLoadingScreenBackgroundId();  // empty when the race has no picture
  static std::string GetCommonBackgroundId();
  static bool IsLoadingEventOrDailyChallengeRace();

  Routine LoadBackground() override;
  void LateInit() override { Upward<LoadingBackground>::Offer(this); }
};

// Turns its object. All indicators share one angle, so that a new one goes on where the last has stopped.
class LoadingIndicator : public Component {
 public:
  static bool FreezeRotation();
  static void SetFreezeRotation(bool freeze);

  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void DoRotation();

  float _degreesPerSecond = 180;
};

}  // namespace zr
