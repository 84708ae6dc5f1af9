#pragma once

#include <memory>
#include <string>

#include "platform/content/resources.h"
#include "schema/enumerations/common.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class EventHUBView;

struct EventHUBViewModel : ScreenViewModel {
  struct EventHUBViewModelChallenge {
    int32_t nextTimestamp = 0;  // Unix seconds at which the card's countdown ends
    bool isAvailable = false;   // the mode can be entered now
    bool isUnlocked = false;
    bool allClassesAvaliable = false;
    bool hasNotification = false;
    schema::CarClass carClass = schema::CarClass::None;
    schema::CarTier carTier = schema::CarTier::None;  // None: every tier
    bool showClass = false;                           // instead of the tier
    std::string howToUnlock;
  };

  EventHUBViewModelChallenge dailyChallenge, weeklyChallenge, gameEvents;
};

struct EventHUBViewModelHelper {
  static void UpdateModel(EventHUBViewModel& model);
  static schema::CarClass DailyChallengeClass();
};

struct EventHUBScreenLocalization : Asset {
  std::string lockedWeeklyChallengesText;  // a text key; {0} is a car level

  static void Describe(FieldTable& table);
};

// The way into the daily challenge, the weekly challenge and the game events, with one card for each.
class EventHUBScreen : public SimpleScreen<EventHUBScreen> {
 public:
  static void Open() { OpenAsync(); }

  void OnShow(bool backNavigation) override;
  void OnEnabled() override;
  void OnDisabled() override;
  IScreenEntityViewModel* GetViewModel() override { return &_viewModel; }
  Routine RepaintAsync() override;
  static void Describe(FieldTable& table);

 private:
  std::string HowToUnlockWeeklyChallenges() const;
  static void OpenDailyChallenge();
  void OpenWeeklyChallenge();

  Ref<EventHUBView> _view;
  std::shared_ptr<EventHUBScreenLocalization> _localization;
  EventHUBViewModel _viewModel;
};

}  // namespace zr
