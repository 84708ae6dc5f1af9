/*
 * Draws the panels that tell who takes part in a multiplayer race, for what goal and on which
 * track. TryInitLeagueScreen picks the team panel or the single one, and the panel's Repaint then
 * fills in the track, a hint and the cards. The racers come from TeamCompetitionManager, and
 * GetTeamPlayerDesc turns each into a plain description for its card to draw. A cancel button has
 * to be set up again after the panel was hidden, since hiding drops its listeners.
 */
#include "ui/screens/loading/league_panels.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "meta/registry/services_manager.h"
#include "meta/registry/text_service.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "server/profile/profile.h"
#include "ui/screens/loading/loading_screen.h"
#include "ui/screens/loading/race_panels.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/kit/car_badges.h"

namespace zr {

void ShowRandomHint(Label& label) {
  // The services start only with a complete account, which a race server or a trial race has not.
  label.text = Profile::IsServerProfileLoaded() ? ServicesManager::GetTextService()->GetRandomHint() : "";
  label.Object().SetActive(true);
}

// Hides both panels first, so that at most one is left showing whatever was up before. A race that
// isn't multiplayer gets a null panel, and the canvas scaler is left alone.
Ref<BaseLoadingScreenLeagueV2> LoadingScreen::StartGameScreen::TryInitLeagueScreen(
    BaseScreen& root, LoadingScreenMultiplayerV2& teams, LoadingScreenSingle& field) {
  teams.Object().SetActive(false);
  field.Object().SetActive(false);
  if (!RaceEndController::IsMultiplayer()) return {};
  // The cast gives both branches a common type. The two panels are siblings, and neither converts
  // to the other.
  BaseLoadingScreenLeagueV2& panel =
      RaceEndController::IsTeamRace() ? static_cast<BaseLoadingScreenLeagueV2&>(teams) : field;
  panel.Object().SetActive(true);
  root.UpdateCanvasScaler(true);
  return panel;
}

void LoadingTeamPlayerView::Describe(FieldTable& table) {
  table.Field("playerContent", &LoadingTeamPlayerView::_playerContent);
  table.Field("loading", &LoadingTeamPlayerView::_loading);
  table.Field("frame", &LoadingTeamPlayerView::_frame);
  table.Field("back", &LoadingTeamPlayerView::_back);
  table.Field("defaultBackColor", &LoadingTeamPlayerView::_defaultBackColor);
  table.Field("playerBackColor", &LoadingTeamPlayerView::_playerBackColor);
  table.Field("rank", &LoadingTeamPlayerView::_rank);
  table.Field("carIcon", &LoadingTeamPlayerView::_carIcon);
  table.Field("cups", &LoadingTeamPlayerView::_cups);
  table.Field("name", &LoadingTeamPlayerView::_name);
  table.Field("defaultFrameSprite", &LoadingTeamPlayerView::_defaultFrameSprite);
  table.Field("boldFrameSprite", &LoadingTeamPlayerView::_boldFrameSprite);
  table.Field("cupsText", &LoadingTeamPlayerView::_cupsText);
}
template struct Registered<LoadingTeamPlayerView>;

// The rank includes the gain from bonuses: a rank of 1200 with a gain of 30 is shown as 1230. The
// player is recognised by the address of the participant, so a racer without a participant is
// never taken for the player, even with the same name.
LoadingTeamPlayerView::TeamPlayerViewDesc LoadingTeamPlayerView::GetTeamPlayerDesc(
    const TeamCompetitionManager::TeamPlayer& racer, bool isLoading) {
  return {.isLoading = isLoading,
          .teamId = racer.teamId,
          .name = racer.name,
          .isPlayer = racer.participant.get() == &PlayerContext::Player(),
          .rank = racer.rank + racer.bonusesRankGain,
          .carBaseId = racer.carBaseId,
          .cupsCount = racer.cups};
}

void LoadingTeamPlayerView::Repaint(const TeamPlayerViewDesc& desc) {
  LogInfo("[LoadingIcons]: LoadingTeamPlayerView.Repaint");
  // The player's own card is never drawn as waiting, because the player is known from the start.
  // For the others the content and the loading image take turns: one of them is on.
  const bool isWaiting = desc.isLoading && !desc.isPlayer;
  _playerContent->SetActive(!isWaiting);
  _loading->Object().SetActive(isWaiting);

  const std::vector<Color>& teamColors = GameplaySettings::ColorSettings().teamColors;
  // The player takes colour 0 whatever the team, and a racer without a team takes colour 1.
  // Otherwise teams count from 1 and colours from 0, so team 1 takes colour 0 and team 2 takes
  // colour 1.
  _frame->color = At(teamColors, desc.isPlayer ? 0 : desc.teamId < 0 ? 1 : desc.teamId - 1);
  // Reads the colour just given to the frame, so the frame has to be coloured first.
  _loading->color = desc.isPlayer ? Color{1, 1, 1, 1} : _frame->color;
  _frame->sprite = desc.isPlayer ? _boldFrameSprite : _defaultFrameSprite;
  _back->color = desc.isPlayer ? _playerBackColor : _defaultBackColor;

  // Escaped so that markup in a racer's name is shown as text and doesn't format the label.
  _name->text = EscapeRichText(desc.name);
  _rank->Set({.rank = desc.rank});
  _carIcon->Repaint(desc.carBaseId, true);
  // The pattern comes from the layout. With the default "{0}", 15 cups are shown as "15".
  _cups->text = Format(_cupsText, desc.cupsCount);
}

void BaseLoadingScreenLeagueV2::Describe(FieldTable& table) {
  table.Field("btnCancel", &BaseLoadingScreenLeagueV2::_btnCancel);
  table.Field("titleName", &BaseLoadingScreenLeagueV2::_titleName);
  table.Field("trackName", &BaseLoadingScreenLeagueV2::_trackName);
}

// A hidden button is left otherwise untouched. The listener is added only if the button can be
// pressed and a callback was given, and it stays until OnDisabled.
void BaseLoadingScreenLeagueV2::InitCancelButton(bool isActive, bool isInteractable,
                                                 std::function<void()> onClick) {
  _btnCancel->Object().SetActive(isActive);
  if (!isActive) return;
  _btnCancel->interactable = isInteractable;
  if (isInteractable && onClick) _btnCancel->onClick.Add(this, std::move(onClick));
}

void BaseLoadingScreenLeagueV2::RepaintTrack() {
  const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
  if (!race) return;  // a client learns it from the race server
  // Until a race is set, the texts keep what they had, so the panel needs another repaint once the
  // race is known.
  _titleName->text = Localize(RaceGoal::TypeToText(race->goal.type));
  _trackName->text = Localize(race->trackLocation.trackCodeName);
}

void BaseLoadingScreenLeagueV2::OnDisabled() {
  // Drops all listeners, so a button shown again can't run the callback of an earlier showing.
  if (_btnCancel) _btnCancel->onClick.RemoveAll();
}

// --- two teams ---

void LoadingScreenMultiplayerV2::Describe(FieldTable& table) {
  BaseLoadingScreenLeagueV2::Describe(table);
  table.Field("blueTeam", &LoadingScreenMultiplayerV2::_blueTeam);
  table.Field("orangeTeam", &LoadingScreenMultiplayerV2::_orangeTeam);
  table.Field("hintsLabel", &LoadingScreenMultiplayerV2::_hintsLabel);
}
template struct Registered<LoadingScreenMultiplayerV2>;

void LoadingScreenMultiplayerV2::Repaint() {
  LogInfo("[LoadingIcons]: LoadingScreenMultiplayerV2.Repaint");
  BaseLoadingScreenLeagueV2::Repaint();
  ShowRandomHint(*_hintsLabel);
  RepaintTeams();
}

void LoadingScreenMultiplayerV2::RepaintTeams() {
  RepaintTeam(1);
  RepaintTeam(2);
}

// Racers go to cards by position, and the shorter list sets the limit. With 3 racers and 5 cards,
// the first three cards are painted and the other two keep what they show. With 6 racers, the
// sixth gets no card. Any team but 1 goes to the orange cards.
void LoadingScreenMultiplayerV2::RepaintTeam(int team) {
  const auto& cards = team == 1 ? _blueTeam : _orangeTeam;
  const TeamCompetitionManager::Team& racers = TeamCompetitionManager::Instance()->GetTeam(team);
  for (size_t i = 0; i < std::min(racers.size(), cards.size()); i++)
    cards[i]->Repaint(LoadingTeamPlayerView::GetTeamPlayerDesc(*racers[i], false));
}

// --- everybody alone ---

void LoadingScreenSingle::Describe(FieldTable& table) {
  BaseLoadingScreenLeagueV2::Describe(table);
  table.Field("team", &LoadingScreenSingle::_team);
  table.Field("player", &LoadingScreenSingle::_player);
  table.Field("hintsLabel", &LoadingScreenSingle::_hintsLabel);
}
template struct Registered<LoadingScreenSingle>;

void LoadingScreenSingle::Repaint() {
  BaseLoadingScreenLeagueV2::Repaint();
  ShowRandomHint(*_hintsLabel);
  RepaintPlayers();
}

// The racers of a race without teams are looked for under the single team first. If nobody is
// there, the player's default team is used, which may be empty too.
const TeamCompetitionManager::Team& LoadingScreenSingle::GetKnownPlayers() {
  const TeamCompetitionManager& teams = *TeamCompetitionManager::Instance();
  const TeamCompetitionManager::Team& alone = teams.GetTeam(TeamCompetitionManager::defaultTeamSingle);
  return alone.empty() ? teams.GetTeam(TeamCompetitionManager::defaultPlayerTeam) : alone;
}

// The player goes to a card of their own and the others fill _team in order. The counter moves
// only for the others, so the list A, player, B puts A on card 0 and B on card 1 with no gap
// between them. A null card is skipped.
void LoadingScreenSingle::RepaintPlayers() {
  int next = 0;
  for (const auto& racer : GetKnownPlayers()) {
    const auto desc = LoadingTeamPlayerView::GetTeamPlayerDesc(*racer, false);
    if (const auto card = desc.isPlayer ? _player : At(_team, next++)) card->Repaint(desc);
  }
}

}  // namespace zr
