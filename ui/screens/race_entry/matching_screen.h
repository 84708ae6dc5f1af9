#pragma once

#include "ui/framework/screens/base_screen.h"

namespace zr {

class LoadingScreenMultiplayerV2;
class LoadingScreenSingle;

// Shown while a league race is being found. The player may cancel the search, unless it is a party's or the tutorial's.
// The answer to a cancel is told through OnlineRaceFacts::onMatchmakingUserCancel.
class MatchingScreen : public SimpleScreen<MatchingScreen> {
 public:
  void Cancel();
  void RepaintTeams();  // the friends' ranks may have come later than the screen

  using SimpleScreen::OnShow;
  void OnShow() override;
  void HandleBackPressed(OnComplete onComplete) override;
  static void Describe(FieldTable& table);

 private:
  static Routine SendSmallPacketsRoutine();  // keeps the game server's connection alive meanwhile

  Ref<LoadingScreenMultiplayerV2> _loadingMultiplayer;
  Ref<LoadingScreenSingle> _loadingLastCoiler;
  Ref<SceneObject> _loadingSpinner;

  bool _canCancel = false;
};

}  // namespace zr
