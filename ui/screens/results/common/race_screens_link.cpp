/*
 * Puts up screens of the interface when code below it asks for them. One object stands behind
 * three interfaces, each offered through Upward when it initialises, so the callers need not know
 * a screen class. A request for a result names its kind and is mapped to one screen, while the
 * matching screen and the fuel popup have calls of their own.
 */
#include "meta/events/game_events_manager.h"
#include "meta/modes/mode_race.h"
#include "meta/upward/fuel_popup.h"
#include "meta/upward/matching_wait_screen.h"
#include "race/session/scene/race.h"
#include "race/upward/modes/result_screens.h"
#include "ui/hud/screen/hud_helpers.h"
#include "ui/screens/campaign/result/campaign_result_screen.h"
#include "ui/screens/events/result/event_result_screen.h"
#include "ui/screens/events/result/events_race_reward_screen.h"
#include "ui/screens/league_results/standings/league_solo_result_screen.h"
#include "ui/screens/league_results/standings/league_team_result_screen.h"
#include "ui/screens/race_entry/fuel_popup.h"
#include "ui/screens/race_entry/matching_screen.h"
#include "ui/screens/results/challenges/daily_challenge_result_screen.h"
#include "ui/screens/results/challenges/weekly_challenge_result_screen.h"
#include "ui/screens/results/standings/reward_screen.h"

namespace zr {

// Opens the screens before and after a race for the layers below the interface.
class RaceScreensLink : public SingletonDontdestroy<RaceScreensLink>,
                        public ResultScreens,
                        public MatchingWaitScreen,
                        public FuelPopupOpener {
 public:
  // The base sets up the singleton first. Then the same object is offered three times, once for
  // each interface, since a caller asks Upward for one of them by its type.
  void Init() override {
    SingletonDontdestroy::Init();
    Upward<ResultScreens>::Offer(this);
    Upward<MatchingWaitScreen>::Offer(this);
    Upward<FuelPopupOpener>::Offer(this);
  }

  // The check for an event stands before the switch, so in an event race without a running event
  // no kind opens a screen.
  void Show(ResultScreenKind screen) override {
    if (Race::IsEvent() && !RunningEvent()) return LeaveRaceForGarage();  // started by hand, without an event
    switch (screen) {
      case ResultScreenKind::LeagueTeam: return OpenOnce<LeagueTeamResultScreen>();
      case ResultScreenKind::LeagueSolo: return OpenOnce<LeagueSoloResultScreen>();
      case ResultScreenKind::WeeklyChallenge: return WeeklyChallengeResultScreen::Show();
      case ResultScreenKind::DailyChallenge: return DailyChallengeResultScreen::Open();
      case ResultScreenKind::Campaign: return CampaignResultScreen::Open();
      case ResultScreenKind::Reward: return RewardScreen::Show();
      case ResultScreenKind::Event: return ResultScreenV6Event::Show();
      case ResultScreenKind::EventsRaceReward: return EventsRaceRewardScreen::Show();
    }
  }

  // May be called again while the matching screen is active: it then repaints the teams instead of
  // opening the screen anew.
  void Show() override {
    if (MatchingScreen::IsActive())
      ScreenController::Instance().GetScreen<MatchingScreen>()->RepaintTeams();
    else
      MatchingScreen::Show();
  }

  // Does nothing unless the matching screen is in the stack, so the caller need not know whether
  // one was opened.
  void Hide() override {
    if (MatchingScreen::InStack()) MatchingScreen::Hide();
  }

  void Open(bool notEnoughTickets) override { FuelPopup::Open(notEnoughTickets); }

 private:
  // For the two league results: a repeated request leaves the one in the stack as it is.
  template <class T>
  static void OpenOnce() {
    if (!T::InStack()) T::Open();
  }
};

template struct Registered<RaceScreensLink>;

}  // namespace zr
