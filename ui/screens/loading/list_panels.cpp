/*
 * Shows racers as rows of car, name and rank while a race is searched for or loading. While
 * enabled, a LoadingListPanel listens to the search timer and to changes of the teams, and the
 * panels built on it choose which rows stand for which team. A row is filled from a racer by Setup
 * or from the player's own profile by AddPlayer, both through Show, and is emptied by Clear. The
 * task and loading texts come from the race goal, once there is one.
 */
#include "ui/screens/loading/list_panels.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "meta/registry/player_stats_service.h"
#include "meta/registry/services_manager.h"
#include "platform/canvas/canvas.h"
#include "race/net/session/u_network_players.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "server/cars/rating_manager.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/car_labels/car_rank_view.h"

namespace zr {

void PlayerLoadingInfo::Describe(FieldTable& table) {
  table.Field("icon", &PlayerLoadingInfo::icon);
  table.Field("name", &PlayerLoadingInfo::name);
  table.Field("rank", &PlayerLoadingInfo::rank);
  table.Field("selection", &PlayerLoadingInfo::selection);
}
template struct Registered<PlayerLoadingInfo>;

void PlayerLoadingInfo::Show(schema::CarBaseId car, const std::string& racerName, int rating) {
  // Hidden until the new picture arrives, so the car of the row's previous racer isn't seen beside
  // the new name.
  SetActiveSafe(icon, false);
  IconManager::GetCarIconAsyncLoading(car, OnIcon(this, [this](const Icon& picture) {
                                        icon->sprite = picture;
                                        SetActiveSafe(icon, true);
                                      }));
  name->text = EscapeRichText(racerName);
  rank->Set({.rank = rating});
  // Undoes Clear, which hides the rank.
  SetActiveSafe(rank, true);
}

void PlayerLoadingInfo::Setup(const TeamCompetitionManager::TeamPlayer& racer) {
  // The participant's name goes first. The name in the team entry serves for a racer who has no
  // participant yet.
  Show(racer.carBaseId, racer.participant ? racer.participant->name : racer.name, racer.rank);
  selection->SetActive(racer.participant.get() == &PlayerContext::Player());
}

// Fills the row from the local profile, so it works before any team list names the player. It
// needs a current fleet with a current car.
void PlayerLoadingInfo::AddPlayer() {
  const OwnedCar& car = *Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
  Show(car.BaseId(), ServicesManager::GetPlayerStatsService()->PlayerNameForUI(),
       RatingManager::GetRating(car));
}

void PlayerLoadingInfo::Clear() {
  name->text.clear();
  SetActiveSafe(rank, false);
  SetActiveSafe(icon, false);
}

void LoadingListPanel::Describe(FieldTable& table) {
  table.Field("taskText", &LoadingListPanel::_taskText);
  table.Field("loadingText", &LoadingListPanel::_loadingText);
  table.Field("defaultLoadingText", &LoadingListPanel::_defaultLoadingText);
  table.Field("defaultWaitingText", &LoadingListPanel::_defaultWaitingText);
  table.Field("waitingFormatText", &LoadingListPanel::_waitingFormatText);
}

// Painted once by hand after the listeners are added, because changes of the teams made while the
// panel was off weren't heard.
void LoadingListPanel::OnEnabled() {
  NetworkServiceManager::onRaceSearchTimerUpdate.Add(this, &LoadingListPanel::OnTimerUpdate);
  UNetworkPlayers::onUpdateTeams.Add(this, &LoadingListPanel::Repaint);
  Repaint();
}

// Takes back the two listeners of OnEnabled, so a hidden panel is no longer repainted.
void LoadingListPanel::OnDisabled() {
  NetworkServiceManager::onRaceSearchTimerUpdate.Remove(this, &LoadingListPanel::OnTimerUpdate);
  UNetworkPlayers::onUpdateTeams.Remove(this, &LoadingListPanel::Repaint);
}

void LoadingListPanel::OnTimerUpdate(int estimatedSeconds) {
  // An estimate of 0 gives the plain waiting text, while 12 is put into the waiting pattern.
  // RepaintGoal writes to the same label, so the later of the two calls is what shows.
  _loadingText->text = estimatedSeconds < 1 ? Localize(_defaultWaitingText)
                                            : Format(Localize(_waitingFormatText), estimatedSeconds);
}

// Fills rows by position up to the shorter of the two lists. With 2 racers and 4 rows, the last
// two rows keep what they had, so rows of racers who left have to be cleared separately.
void LoadingListPanel::RepaintRows(const std::vector<Ref<PlayerLoadingInfo>>& rows, int team) {
  const TeamCompetitionManager::Team& racers = TeamCompetitionManager::Instance()->GetTeam(team);
  for (size_t i = 0; i < std::min(racers.size(), rows.size()); i++) rows[i]->Setup(*racers[i]);
}

// Before the goal is known, the task stays empty and the default loading text stands in for the
// objective.
void LoadingListPanel::RepaintGoal() {
  const RaceGoal* goal = RaceEndController::Goal();
  _taskText->text = goal ? goal->Impl().GoalName() : "";
  _loadingText->text = goal ? goal->Impl().ObjectiveText() : Localize(_defaultLoadingText);
}

void LoadingScreenMultiplayer::Describe(FieldTable& table) {
  LoadingListPanel::Describe(table);
  table.Field("team1", &LoadingScreenMultiplayer::_team1);
  table.Field("team2", &LoadingScreenMultiplayer::_team2);
  table.Field("iconRoadTxt", &LoadingScreenMultiplayer::_iconRoadTxt, "none");
  table.Field("iconRoad", &LoadingScreenMultiplayer::_iconRoad, "none");
  table.Field("teamBlue", &LoadingScreenMultiplayer::_teamBlue);
  table.Field("teamOrange", &LoadingScreenMultiplayer::_teamOrange);
}
template struct Registered<LoadingScreenMultiplayer>;

void LoadingScreenMultiplayer::OnEnabled() {
  // Comes before the base call, which ends with Repaint. Clearing afterwards would wipe racers
  // that had just been filled in.
  ClearItems();
  LoadingListPanel::OnEnabled();
}

void LoadingScreenMultiplayer::ClearItems() {
  // The braces copy the two lists, but the copied references still lead to the same rows, so Clear
  // reaches the ones on the screen.
  for (const auto& rows : {_team1, _team2})
    for (const Ref<TeamPlayerLoadInfo>& row : rows) row->Clear();
  // The player is put back in the first row of team 1, so the panel isn't blank while nobody else
  // is known. This needs at least one row in that team.
  _team1.front()->AddPlayer();
}

void LoadingScreenMultiplayer::OnRepaintTeams() {
  RepaintTeam(1);
  RepaintTeam(2);
  RepaintGoal();
}

void LoadingScreenMultiplayer::WaitingMatch() {
  // Clearing the rows alone wouldn't be enough: the next repaint would bring back the racers of
  // the earlier match from the manager.
  TeamCompetitionManager::Instance()->ClearTeams();
  ClearItems();
}

void LoadingScreenLastCoiler::Describe(FieldTable& table) {
  LoadingListPanel::Describe(table);
  table.Field("participants", &LoadingScreenLastCoiler::_participants);
}
template struct Registered<LoadingScreenLastCoiler>;

void LoadingScreenLastCoiler::OnEnabled() {
  _canvas = Get<CanvasGroup>();
  // Keeps the panel transparent until there are racers to show. It is set before the base call,
  // whose Repaint may already make the panel visible.
  _canvas->alpha = 0;
  LoadingListPanel::OnEnabled();
}

void LoadingScreenLastCoiler::Repaint() {
  // With nobody in the single team yet, the panel stays as it is: transparent after enabling, or
  // with its last rows if it was already filled.
  if (TeamCompetitionManager::Instance()->GetTeam(TeamCompetitionManager::defaultTeamSingle).empty()) return;
  _canvas->alpha = 1;
  RepaintRows(_participants, TeamCompetitionManager::defaultTeamSingle);
  RepaintGoal();
}

}  // namespace zr
