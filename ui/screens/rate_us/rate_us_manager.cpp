/*
 * Decides when to ask the player for a rating. After the first successful sync it listens to
 * screen changes and race ends; a fitting event starts a routine that waits for a calm screen,
 * checks the conditions again and opens the request. The answer comes back through Rate or NotNow.
 * What must outlast the session is stored in the client profile, while the count of wins and the
 * waiting flag are kept in the manager.
 */
#include "ui/screens/rate_us/rate_us_manager.h"

#include "foundation/settings/network_settings.h"
#include "meta/campaign/campaign_manager.h"
#include "platform/core/application.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scoring/race_score_manager.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "ui/screens/campaign/chapter/campaign_chapter_screen.h"
#include "ui/screens/rate_us/rate_us_screen.h"

namespace zr {
namespace {

constexpr int daysInSeconds = 86400;

// Compares exact class names, so a derived screen doesn't match the name of its base. No screen
// gives false.
bool IsScreenOfKind(Ref<BaseScreen> screen, std::initializer_list<std::string_view> classNames) {
  return screen && std::ranges::count(classNames, screen->Type().name) > 0;
}

template <class Value, class Member>
void StoreInProfile(Member member, Value value) {
  Profile::Client().*member = value;
  Profile::Instance()->SaveProfile();
}

}  // namespace

void RateUsManager::Describe(FieldTable& table) {
  table.Field("campaignRaceName", &RateUsManager::_campaignRaceName);
  table.Field("raceWinsToShow", &RateUsManager::_raceWinsToShow);
  table.Field("daysAbsenceCount", &RateUsManager::_daysAbsenceCount);
  table.Field("daysAfterAbsenceCount", &RateUsManager::_daysAfterAbsenceCount);
}
template struct Registered<RateUsManager>;

void RateUsManager::LateInit() {
  NetworkServiceManager::Instance()->onSyncSuccess.Add(this, &RateUsManager::InitRateUs);
}

void RateUsManager::InitRateUs() {
  // Removes itself, so that later syncs don't subscribe the handlers again.
  NetworkServiceManager::Instance()->onSyncSuccess.Remove(this, &RateUsManager::InitRateUs);
  if (Profile::Client().wasRated) return;

  const double now = UnbiasedTime::ToUnixSeconds(), lastSession = Profile::Client().lastSessionTimestamp;
  // A stored time below 1 means no earlier session is known. With 10 days of absence and 2 days
  // after it as settings, a player back after 12 days isn't asked for the next 2.
  if (lastSession >= 1 && now - lastSession >= _daysAbsenceCount * daysInSeconds)
    StoreInProfile(&schema::ClientProfile::unlockRateusTimestamp,
                   now + _daysAfterAbsenceCount * daysInSeconds);
  // Has to follow the check above, which needs the time of the previous session.
  StoreInProfile(&schema::ClientProfile::lastSessionTimestamp, now);

  ScreenController::Instance().onScreenStackChanged.Add(this, &RateUsManager::TryShowRateUsWhenChangeScreen);
  RaceEndController::onRaceEnd.Add(this, &RateUsManager::TryShowRateUsWhenRaceEnd);
}

void RateUsManager::Unsubscribe() {
  ScreenController::Instance().onScreenStackChanged.Remove(this,
                                                           &RateUsManager::TryShowRateUsWhenChangeScreen);
  RaceEndController::onRaceEnd.Remove(this, &RateUsManager::TryShowRateUsWhenRaceEnd);
}

// The waiting flag keeps a second event from starting another routine beside the first.
bool RateUsManager::CheckTriggers() const {
  return !NetworkSettings::Instance().StorePage().empty() && !Profile::Client().wasRated && Unlocked() &&
         UnbiasedTime::ToUnixSeconds() >= *Profile::Client().unlockRateusTimestamp && !_isWaitingForScreen;
}

// Once the campaign race has been found complete, that is saved, and the campaign isn't asked
// again. So this const check can write to the profile.
bool RateUsManager::Unlocked() const {
  if (Profile::Client().canShowRateUs) return true;
  if (!CampaignManager::Instance()->IsRaceWithNameComplete(_campaignRaceName)) return false;
  StoreInProfile(&schema::ClientProfile::canShowRateUs, true);
  return true;
}

void RateUsManager::TryShowRateUsWhenChangeScreen() {
  if (CheckTriggers() &&
      IsScreenOfKind(ScreenController::Instance().TransitionData().previous, {"UnpackScreen"}))
    StartRoutine(WaitScreenAndTryShowRateUs(ShowReason::Unpack));
}

void RateUsManager::TryShowRateUsWhenRaceEnd(Participant&, RaceEndType) {
  // The order matters: a race that ends while the triggers fail isn't counted towards the run of
  // wins.
  if (CheckTriggers() && CheckWinCountAndMVP()) StartRoutine(WaitScreenAndTryShowRateUs(ShowReason::Race));
}

// A multiplayer race counts when the player was the best of the own side, or when it completes a run of team wins.
bool RateUsManager::CheckWinCountAndMVP() {
  using Teams = TeamCompetitionManager;
  if (!RaceEndController::IsMultiplayer()) return false;
  const Teams& teams = *Teams::Instance();
  const int side = RaceEndController::IsTeamRace() ? Teams::defaultPlayerTeam : Teams::defaultTeamSingle;
  const auto ranking = teams.PopulateListForCurrentRace(teams.GetTeam(side), true);
  if (ranking.empty()) return false;
  // Being the best is enough by itself and leaves the run as it is.
  if (ranking.front().isPlayer) return true;

  constexpr int otherTeam = 2;
  const RaceScoreManager& scores = *RaceScoreManager::Instance();
  const bool hasWon = scores.GetTeamScore(Teams::defaultPlayerTeam) > scores.GetTeamScore(otherTeam);
  // With _raceWinsToShow at 3, two wins only raise the count, and the third resets it and returns
  // true. A loss skips the increment, resets the count and returns false.
  if (hasWon && ++_winsCount < _raceWinsToShow) return false;
  _winsCount = 0;
  return hasWon;
}

// Waits until a calm screen has stayed on top for a moment.
Routine RateUsManager::WaitScreenAndTryShowRateUs(ShowReason reason) {
  constexpr float calmSeconds = 0.1f;
  _isWaitingForScreen = true;
  for (;;) {
    // Waiting here first means that each round gives up a frame, also after the continue below.
    co_await NextFrame();
    const Ref<BaseScreen> top = ScreenController::Instance().Top();
    if (!IsScreenOfKind(top, {"GarageScreen", "CampaignChapterScreen", "CampaignMainScreen"}) ||
        CampaignChapterScreen::IsActiveAndShowingSequence())
      continue;
    co_await Seconds(calmSeconds);
    // If another screen came on top during the pause, the wait starts over.
    if (top && top == ScreenController::Instance().Top()) break;
  }
  // Must be cleared before the check below, which fails while the flag is set.
  _isWaitingForScreen = false;
  if (CheckTriggers()) RateUsScreen::Open(reason);  // an earlier plea may have been answered meanwhile
}

void RateUsManager::Rate() {
  NetworkServiceManager& network = *NetworkServiceManager::Instance();
  // Returns before anything is stored, so the player can still be asked later.
  if (network.IsDisconnected()) return network.ShowDisconnectWindow();
  if (const std::string page = NetworkSettings::Instance().StorePage(); !page.empty())
    Application::OpenWebPage(page);
  StoreInProfile(&schema::ClientProfile::wasRated, true);
  Unsubscribe();
}

void RateUsManager::NotNow() {
  // Puts the next request off until the day is over. An unlock time still ahead is kept, so it is
  // never brought forward.
  if (*Profile::Client().unlockRateusTimestamp < UnbiasedTime::ToUnixSeconds())
    StoreInProfile(&schema::ClientProfile::unlockRateusTimestamp,
                   double(ToUnixTimestamp(EndOfDay(UnbiasedTime::Now()))));
}

}  // namespace zr
