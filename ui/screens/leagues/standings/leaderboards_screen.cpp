/*
 * Lists the league standings from the status that LeagueManager holds, with the player's own row
 * repeated apart. Repaint sorts a copy, finds the player in it and fills the rows in order,
 * reusing those of earlier paints. It runs when the screen is enabled and again when the profile,
 * the party or the chosen filter changes. Each run also lets the party block the top bar anew, and
 * OnHide lifts that block once the screen has left the stack.
 */
#include "ui/screens/leagues/standings/leaderboards_screen.h"

#include <algorithm>

#include "foundation/objects/object_extensions.h"
#include "meta/leagues/league_manager.h"
#include "meta/registry/player_stats_service.h"
#include "meta/registry/services_manager.h"
#include "schema/types/leagues_calls.h"
#include "server/profile/profile.h"
#include "ui/framework/lists/toggles.h"
#include "ui/screens/leagues/party/party_top_bar.h"
#include "ui/screens/leagues/standings/leaderboards_screen_item.h"
#include "ui/screens/social/friends/friend_group.h"

namespace zr {

template struct Registered<LeaderboardsScreen>;

namespace {

using Standing = std::shared_ptr<schema::TLeagueStandingsPlayer>;

// Most trophies first, hence the minus sign, then by name: B with 300 comes before A and C with
// 200. Players equal in both keep the order they came in.
std::vector<Standing> SortedStandings(const schema::TLeagueStatusResponse& status) {
  std::vector<Standing> standings = status.standings;
  std::ranges::stable_sort(
      standings, {}, [](const Standing& player) { return std::pair(-*player->trophies, *player->name); });
  return standings;
}

// Names can be shared, so the name counts only for a standing that has no id.
Standing FindOwnStanding(const std::vector<Standing>& standings) {
  auto own = std::ranges::find_if(
      standings, [](const Standing& player) { return *player->profileId == FriendList::PlayerId(); });
  if (own == standings.end())
    own = std::ranges::find_if(standings, [](const Standing& player) {
      return player->profileId.empty() && *player->name == Profile::GeneratedName();
    });
  return own == standings.end() ? nullptr : *own;
}

}  // namespace

void LeaderboardsScreen::OnCreated() {
  // Rows whose league isn't among these ids get _leagueIdStub in Repaint.
  for (int i = 0; i < LeagueManager::LeaguesCount(); ++i)
    _validLeagueIds.insert(*LeagueManager::GetLeague(i)->id);
}

void LeaderboardsScreen::OnEnabled() {
  _globalToggle->ToggleData = GlobalFilter;
  _localToggle->ToggleData = LocalFilter;
  for (const Ref<ToggleBase>& toggle : {_globalToggle, _localToggle})
    toggle->OnToggle.Add(this, &LeaderboardsScreen::OnToggle);
  // Unless the local toggle is on already, the global one is the default.
  if (!_localToggle->IsOn()) _globalToggle->SetIsOn(true);
  Profile::onProfileUpdate.Add(this, &LeaderboardsScreen::Repaint);
  FriendGroup::onChanged.Add(this, &LeaderboardsScreen::Repaint);  // only a party blocks the top bar
  Repaint();
}

void LeaderboardsScreen::OnDisabled() {
  Profile::onProfileUpdate.Remove(this, &LeaderboardsScreen::Repaint);
  FriendGroup::onChanged.Remove(this, &LeaderboardsScreen::Repaint);
  for (const Ref<ToggleBase>& toggle : {_globalToggle, _localToggle})
    if (toggle) toggle->OnToggle.Remove(this, &LeaderboardsScreen::OnToggle);
}

void LeaderboardsScreen::OnHide() {
  if (!InStack()) UnblockTopBar(*this);
}

void LeaderboardsScreen::OnToggle(bool, const std::any& data) {
  const int filter = std::any_cast<int>(data);
  if (std::exchange(_currentFilter, filter) != filter) Repaint();
}

void LeaderboardsScreen::Repaint() {
  // RowAt shows again the rows that are needed, so a shorter list leaves none of the old ones
  // visible.
  SetActiveSafe(_items, false);
  const auto& held = LeagueManager::Instance()->LeagueStatus();
  const schema::TLeagueStatusResponse status = held ? *held : schema::TLeagueStatusResponse();
  const std::vector<Standing> standings = SortedStandings(status);
  const Standing own = FindOwnStanding(standings);

  LeaderboardPlayer ownRow{.league = LeagueManager::CurrentLeagueId(),
                           .name = ServicesManager::GetPlayerStatsService()->PlayerNameForUI(),
                           .trophies = *status.trophies,
                           .isPlayer = true,
                           .profileId = FriendList::PlayerId()};
  for (size_t i = 0; i < standings.size(); ++i) {
    const schema::TLeagueStandingsPlayer& player = *standings[i];
    const bool isPlayer = standings[i] == own;
    // Index 0 is place 1. A player who isn't in the standings keeps the row's default position.
    if (isPlayer) ownRow.position = int64_t(i) + 1;

    // Rows beyond the last colour share it: with 4 colours, index 3 and all later ones take the
    // fourth. The list needs at least one colour.
    RowAt(i).Set(_colors[std::min(i, _colors.size() - 1)],
                 {.position = int64_t(i) + 1,
                  .league = _validLeagueIds.contains(*player.leagueId) ? *player.leagueId : _leagueIdStub,
                  .name = isPlayer ? ownRow.name : *player.name,
                  .trophies = *player.trophies,
                  .isPlayer = isPlayer,
                  .profileId = *player.profileId});
  }
  // Must come after the loop, which finds the position.
  _resulItem->Set(_playerColor, ownRow);
  StartRoutine(LetPartyBlockTopBar(this));
}

// Rows must be asked for in order from 0, since a missing one is made by adding a single copy of
// _boardItem under the same parent. Later paints use the copies again.
LeaderboardsScreenItem& LeaderboardsScreen::RowAt(size_t index) {
  if (index == _items.size()) _items.push_back(Copy(_boardItem, _boardItem->Object().Parent()));
  SetActiveSafe(_items[index], true);
  return *_items[index];
}

void LeaderboardsScreen::Describe(FieldTable& table) {
  using Self = LeaderboardsScreen;
  BaseScreen::Describe(table);
  table.Field("colors", &Self::_colors).Field("playerColor", &Self::_playerColor);
  table.Field("boardItem", &Self::_boardItem).Field("resulItem", &Self::_resulItem);
  table.Field("globalToggle", &Self::_globalToggle).Field("localToggle", &Self::_localToggle);
  table.Field("leagueIdStub", &Self::_leagueIdStub);
}

}  // namespace zr
