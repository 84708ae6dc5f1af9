/*
 * Shows the loading panel while an online race is sought and lets the player call the search off.
 * OnShow starts a routine of small server calls and decides whether cancelling is allowed; the
 * panel's button and the back button both end in Cancel. The screen closes only when the race
 * servers confirm the cancel.
 */
#include "ui/screens/race_entry/matching_screen.h"

#include "foundation/time/late_callback.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/leagues/league_manager.h"
#include "platform/core/log.h"
#include "race/net/u_network.h"
#include "schema/types/sync.h"
#include "server/calls/account_calls.h"
#include "server/upward/race_servers.h"
#include "services/upward/online_race_facts.h"
#include "ui/screens/leagues/party/league_group_play.h"
#include "ui/screens/loading/league_panels.h"
#include "ui/screens/loading/loading_screen.h"

namespace zr {

template struct Registered<MatchingScreen>;

void MatchingScreen::OnShow() {
  // A second showing would otherwise leave two packet loops running.
  StopAllRoutines();
  StartRoutine(SendSmallPacketsRoutine());
  // Stays false when no league panel comes back, and the back button then cancels nothing.
  _canCancel = false;
  if (const Ref<BaseLoadingScreenLeagueV2> panel = LoadingScreen::StartGameScreen::TryInitLeagueScreen(
          *this, *_loadingMultiplayer, *_loadingLastCoiler)) {
    const bool isTutorial = Tutorial().EnableTutorial() || LeagueManager::Instance()->IsTutorial();
    // A party with enough players outside the tutorial gives the panel true and false; in the
    // tutorial both are false.
    _canCancel = !isTutorial && !LeagueGroupPlay::HaveEnoughPlayersForGame();
    panel->InitCancelButton(!isTutorial, _canCancel, LateCallback<>(this, [this] { Cancel(); }));
    panel->Repaint();
  }
  _loadingSpinner->SetActive(true);
}

void MatchingScreen::RepaintTeams() { _loadingMultiplayer->RepaintTeams(); }

Routine MatchingScreen::SendSmallPacketsRoutine() {
  constexpr float pause = 4;  // seconds
  while (!UNetwork::IsConnected()) {
    // The pause comes first, so a connection made within 4 seconds costs one call at most.
    co_await Seconds(pause);
    server::GetTime();
  }
}

void MatchingScreen::Cancel() {
  Upward<RaceServers>::Get().CancelMatching([](bool isCancelled) {
    LogInfo("Matchmaking.Exit: result = {0}", isCancelled ? "True" : "False");
    // The answer may come after the screen has left the stack. Listeners hear of a refusal too.
    if (isCancelled && InStack()) Close();
    OnlineRaceFacts::onMatchmakingUserCancel.SafetyInvoke(isCancelled);
  });
}

// Closing the screen alone would leave the search running.
void MatchingScreen::HandleBackPressed(OnComplete onComplete) {
  if (_canCancel) Cancel();
  // Doesn't wait for the servers' answer.
  if (onComplete) onComplete();
}

void MatchingScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("loadingMultiplayer", &MatchingScreen::_loadingMultiplayer);
  table.Field("loadingLastCoiler", &MatchingScreen::_loadingLastCoiler);
  table.Field("loadingSpinner", &MatchingScreen::_loadingSpinner);
}

}  // namespace zr
