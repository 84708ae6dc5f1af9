#include "meta/modes/mode_race.h"
#include "meta/upward/fuel_popup.h"
#include "meta/upward/matching_wait_screen.h"
#include "race/upward/result_screens.h"
#include "ui/screens/campaign/result/campaign_result_screen.h"
#include "ui/screens/league_results/standings/league_solo_result_screen.h"
#include "ui/screens/league_results/standings/league_team_result_screen.h"
#include "ui/screens/race_entry/fuel_popup.h"
#include "ui/screens/race_entry/matching_screen.h"
#include "ui/screens/results/challenges/daily_challenge_result_screen.h"
#include "ui/screens/results/challenges/weekly_challenge_result_screen.h"

namespace zr {

// Opens the screens before and after a race for the layers below the interface.
class RaceScreensLink : public SingletonDontdestroy<RaceScreensLink>,
                        public ResultScreens,
                        public MatchingWaitScreen,
                        public FuelPopupOpener {
 public:
  void Init() override {
    SingletonDontdestroy::Init();
    Upward<ResultScreens>::Offer(this);
    Upward<MatchingWaitScreen>::Offer(this);
    Upward<FuelPopupOpener>::Offer(this);
  }

  void Show(ResultScreen screen) override {
    switch (screen) {
      case ResultScreen::LeagueTeam: return OpenOnce<LeagueTeamResultScreen>();
      case ResultScreen::LeagueSolo: return OpenOnce<LeagueSoloResultScreen>();
      case ResultScreen::WeeklyChallenge: return WeeklyChallengeResultScreen::Show();
      case ResultScreen::DailyChallenge: return DailyChallengeResultScreen::Open();
      case ResultScreen::Campaign: return CampaignResultScreen::Open();
      case ResultScreen::Reward:
      case ResultScreen::EventsRaceReward:
      case ResultScreen::Event: return LeaveRaceForGarage();  // these races have no result screen yet
    }
  }

  void Show() override {
    if (!MatchingScreen::IsActive()) MatchingScreen::Show();
  }

  void Hide() override {
    if (MatchingScreen::InStack()) MatchingScreen::Hide();
  }

  void Open(bool notEnoughTickets) override { FuelPopup::Open(notEnoughTickets); }

 private:
  template <class T>
  static void OpenOnce() {
    if (!T::InStack()) T::Open();
  }
};

template struct Registered<RaceScreensLink>;

}  // namespace zr
