#pragma once

#include "ui/screens/unlock/unlock_observer.h"

// The condition under which each locked feature unlocks. Those that wait for a lesson find its name in the custom setting
// that is named after their feature; without that setting they stay locked.
namespace zr::FeaturesObserver {

class UnlockByTutorialStepInSettings : public UnlockObserver {
 public:
  explicit UnlockByTutorialStepInSettings(Feature feature)
      : UnlockObserver(feature, UnlockScreen::Mode::None) {}

 protected:
  bool IsContentUnlocked() override;
};

// Also needs a login reward that can be shown.
class UnlockDailyLogin7 : public UnlockByTutorialStepInSettings {
 public:
  UnlockDailyLogin7() : UnlockByTutorialStepInSettings(Feature::DailyLogin7) {}

 private:
  bool IsContentUnlocked() override;
};

// Unlocks on the day after its lesson was found complete.
class UnlockDailyRewards : public UnlockByTutorialStepInSettings {
 public:
  UnlockDailyRewards();

 private:
  bool IsContentUnlocked() override;

  int32_t _timeUnlock = 0;  // Unix seconds; 0: not scheduled yet
};

// A feature whose condition keeps no state.
template <Feature feature, UnlockScreen::Mode mode = UnlockScreen::Mode::None>
class UnlockWhenReady : public UnlockObserver {
 public:
  UnlockWhenReady() : UnlockObserver(feature, mode) {}
};

class UnlockNewUserTasks : public UnlockWhenReady<Feature::NewUserTasks> {
  bool IsContentUnlocked() override;
};

class UnlockSeasonPass : public UnlockWhenReady<Feature::Seasons> {
  bool IsContentUnlocked() override;
};

class UnlockCollections : public UnlockWhenReady<Feature::Collections> {
  bool IsContentUnlocked() override;
};

class UnlockLeagues : public UnlockWhenReady<Feature::Leagues, UnlockScreen::Mode::LeagueMode> {
  bool IsContentUnlocked() override;
};

class UnlockLeagueBox : public UnlockWhenReady<Feature::LeagueBox> {
  bool IsContentUnlocked() override;
};

class UnlockChallenges : public UnlockWhenReady<Feature::Events, UnlockScreen::Mode::Challenge> {
  bool IsContentUnlocked() override;
};

class UnlockWeeklyChallenges
    : public UnlockWhenReady<Feature::WeeklyChallenges, UnlockScreen::Mode::WeeklyChallenge> {
  bool IsContentUnlocked() override;
};

class UnlockSkinSelectScreen : public UnlockWhenReady<Feature::SkinSelectScreen> {
  bool IsContentUnlocked() override;
};

}  // namespace zr::FeaturesObserver
