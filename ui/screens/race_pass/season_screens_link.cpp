/*
 * Connects the SeasonScreens interface to the actual popups, so that its callers need not know any
 * screen. The component offers itself through Upward when it is created, and each call then picks
 * the window to open or decides to open none.
 */
#include "foundation/dev/automatic_popups.h"
#include "meta/upward/season_screens.h"
#include "ui/screens/race_pass/popups/level_up_popup.h"
#include "ui/screens/race_pass/popups/new_season_popup.h"
#include "ui/screens/race_pass/popups/reward_popup.h"
#include "ui/screens/race_pass/seasons_screen.h"
#include "ui/screens/rewards/rewards_screen.h"

namespace zr {

// Opens the season's screens for the meta-game.
class SeasonScreensLink : public Component, public SeasonScreens {
 public:
  void OnCreated() override { Upward<SeasonScreens>::Offer(this); }

 private:
  // A small reward needs no window that has to be closed.
  void OpenRewardPopup(const ItemList& rewards, bool isAnnounced) override {
    if (!RewardsScreen::ShowInPassing({.rewards = rewards, .isAnnounced = isAnnounced}))
      SeasonsRewardPopup::Open(rewards);
  }
  void OpenLevelUpPopup(const ItemList& rewards) override { SeasonsLevelUpPopup::Open(rewards); }
  void OpenDescriptionPopup() override {
    // If the turn is refused, nothing is opened or queued here.
    if (AutomaticPopups::TryTakeTurn("RacePass")) SeasonsDescriptionPopupScreen::Open();
  }
  bool IsClaiming() const override {
    // InStack is checked first, so a flag left on a screen outside the stack doesn't count as a
    // running claim.
    return SeasonsScreen::InStack() && ScreenController::Instance().GetScreen<SeasonsScreen>()->isClaiming;
  }
};

template struct Registered<SeasonScreensLink>;

}  // namespace zr
