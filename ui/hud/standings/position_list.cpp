/*
 * Shows a few rows of the standings around the player. Score, expulsion or leader board events
 * merely raise _updateGroups; the next OnFrame builds the groups, picks the rows and paints them
 * into the items. Several events within a frame therefore cost one rebuild. Racers with equal
 * scores are merged on the way, and those whose race has ended are left out.
 */
#include "ui/hud/standings/position_list.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/modes/last_standing_mode_manager.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/standings/race_leader_board.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<HUDPositionListItem>;
template struct Registered<HUDPositionList>;

void UIParticipantGroupList::Add(const std::string& name, bool isPlayer, int position, int score) {
  // Finds the first group that doesn't beat this score, which is also the place to insert a new
  // one and keep the order descending. With groups 30 and 10, a score of 20 goes in between, while
  // a second 10 joins the last group.
  auto group = std::ranges::find_if(_groups, [score](const Group& other) { return other.score <= score; });
  if (group == _groups.end() || group->score != score)
    group = _groups.insert(group, {.score = score, .name = name});
  group->position = std::max(group->position, position);
  group->isPlayerGroup |= isPlayer;
  ++group->count;
}

std::vector<UIParticipantGroupList::Row> UIParticipantGroupList::Rows() const {
  constexpr int rowsAboveLast = 3;
  if (_groups.empty()) return {};
  const int last = int(_groups.size()) - 1;
  // If no group holds the player, the search ends at the size of the list, one past last, and
  // hasPlayer becomes false.
  const int player = int(std::ranges::find(_groups, true, &Group::isPlayerGroup) - _groups.begin());
  const bool hasPlayer = player <= last;
  // Starts one above the player, but early enough to fill three rows before the last group. With
  // eight groups and the player at index 4, the rows are 3, 4, 5 and 7; at index 7 they are 4, 5,
  // 6 and 7. Without the player, just the first and the last are shown.
  const int first = hasPlayer ? std::max(std::min(player - 1, last - rowsAboveLast), 0) : 0;
  std::vector<Row> rows;
  for (int i = first; i < std::min(first + (hasPlayer ? rowsAboveLast : 1), last); ++i)
    rows.push_back({&_groups[i], false});
  // The last group is added apart from the loop, which stops before it, so it can't appear twice.
  // A player who is alone in the list isn't marked for expulsion.
  rows.push_back({&_groups.back(), last > 0 || !hasPlayer});
  return rows;
}

void HUDPositionListItem::RepaintInstant(const UIParticipantGroupList::Row& row, int screenOrder) const {
  const UIParticipantGroupList::Group& group = *row.group;
  playerPosition->text = std::to_string(group.position);
  // The player's own group shows the player text even when others share its score. Names are
  // escaped so that markup in them isn't read as formatting.
  playerName->text = group.isPlayerGroup ? Localize(playerText)
                     : group.count == 1  ? EscapeRichText(group.name)
                                         : Format(Localize(playerMultipleFormat), group.count);
  State state = screenOrder % 2 == 0 ? State::DefaultEven : State::DefaultOdd;
  if (group.isPlayerGroup) state = State::Player;
  // Expulsion comes last because it outranks both the stripes and the player's look. Without a
  // matching entry in settings the colours stay as they were, though the texts are already new.
  if (row.isExpulsionCandidate) state = group.isPlayerGroup ? State::PlayerExpulsion : State::Expulsion;
  const Settings* look = FindEntry(settings, &Settings::state, state);
  if (!look) return;
  bkgImg->color = look->bkgColor;
  positionImg->color = look->positionColor;
  bkgNewImage->color = look->bkgNewColor;
}

void HUDPositionList::OnCreated() {
  // The items stay hidden until OnFrame has at least two rows to show.
  SetActiveSafe(items, false);
  const auto update = [this](auto&&...) { _updateGroups = true; };
  if (RaceEndController::GetRaceType() == GoalType::RaceCup) {
    RaceLeaderBoard::onUpdate.Add(this, update);
    return;
  }
  RaceScoreManager::Instance()->onParticipantScoreChange.Add(this, update);
  LastStandingModeManager::Instance()->onExpulseParticipant.Add(this, update);
}

UIParticipantGroupList HUDPositionList::BuildGroups() {
  UIParticipantGroupList groups;
  const auto add = [&groups](const Participant& racer, int position, int score) {
    if (!racer.isRaceEnded) groups.Add(racer.name, PlayerContext::IsPlayer(racer), position, score);
  };
  if (RaceEndController::GetRaceType() == GoalType::RaceCup) {
    const std::vector<Ref<Participant>> order = RaceLeaderBoard::Current()->SortedParticipants();
    // The cup has no points here, so descending numbers stand in: three racers get 3, 2 and 1.
    // Being distinct, they keep each racer in a group of its own. Racers who have ended still use
    // up a number, as they do a position in the branch below.
    for (int score = int(order.size()); const Ref<Participant>& racer : order)
      add(*racer, RaceLeaderBoard::PositionOf(*racer), score--);
  } else {
    for (int position = 1; const auto& [racer, score] : RaceScoreManager::Instance()->Standings())
      add(*racer, position++, score);
  }
  return groups;
}

void HUDPositionList::OnFrame() {
  if (!std::exchange(_updateGroups, false)) return;
  // The rows point into this list, so it has to stay alive and unchanged until they are painted.
  const UIParticipantGroupList groups = BuildGroups();
  const std::vector<UIParticipantGroupList::Row> rows = groups.Rows();
  if (rows.size() < 2) return;
  // Surplus items are hidden. There should be four items, since with fewer the final row, the
  // expulsion candidate, isn't painted.
  for (size_t i = 0; i < items.size(); ++i) {
    items[i]->Object().SetActive(i < rows.size());
    if (i < rows.size()) items[i]->RepaintInstant(rows[i], int(i));
  }
}

void HUDPositionListItem::Settings::Describe(FieldTable& table) {
  table.Field("state", &Settings::state);
  table.Field("bkgColor", &Settings::bkgColor);
  table.Field("positionColor", &Settings::positionColor);
  table.Field("bkgNewColor", &Settings::bkgNewColor);
}

void HUDPositionListItem::Describe(FieldTable& table) {
  table.Field("playerName", &HUDPositionListItem::playerName);
  table.Field("playerPosition", &HUDPositionListItem::playerPosition);
  table.Field("bkgImg", &HUDPositionListItem::bkgImg);
  table.Field("positionImg", &HUDPositionListItem::positionImg);
  table.Field("bkgNewImage", &HUDPositionListItem::bkgNewImage);
  table.Field("settings", &HUDPositionListItem::settings);
  table.Field("playerText", &HUDPositionListItem::playerText);
  table.Field("playerMultipleFormat", &HUDPositionListItem::playerMultipleFormat);
}

void HUDPositionList::Describe(FieldTable& table) { table.Field("items", &HUDPositionList::items); }

}  // namespace zr
