/*
 * Fills the lists that follow a race for points: the standings, the player's cars and the points
 * earned per group of statistics. Each Repaint or OnShow reads the current scores or profile, and
 * the rows write them into their labels. The standings and the statistics create their rows first
 * and then start routines that wait for the layout, since the size of the content isn't settled
 * until then. Those routines decide how the scroll view behaves at its ends and bring the player's
 * own row into view.
 */
#include "ui/screens/results/points/result_lists.h"

#include <algorithm>

#include "foundation/localization/label_localizator.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/race_stats_type.h"
#include "foundation/startup/singleton_instantiator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/rectangle.h"
#include "platform/canvas/text/label.h"
#include "platform/content/fields.h"
#include "platform/controls/scroll_view.h"
#include "platform/core/log.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

namespace {

// Rows made in this frame have no final size until it ends, hence the wait. A viewport 400 high
// with 1000 of content becomes Elastic; with 300 or exactly 400 it is Clamped. The reference is
// taken by value because the routine outlives the call that started it.
Routine FitMovementOnceLaidOut(Ref<ScrollView> scroll) {
  co_await EndOfFrame();
  scroll->movement = scroll->Viewport().Size().y < scroll->content->Size().y ? ScrollView::Movement::Elastic
                                                                             : ScrollView::Movement::Clamped;
}

}  // namespace

// --- standings and cars ---

void ResultPositionListItem::Setup(const RaceScoreManager::ParticipantScorePair& data, int index) {
  // An entry without a participant gets an empty name and never counts as the player.
  _isPlayer = data.participant && data.participant->id == PlayerContext::PlayerId();
  const std::string name = data.participant ? EscapeRichText(data.participant->name) : "";
  SetTextSafe(_num, Format("{0}.", index + 1));
  // Index 0 is shown as place 1. With a separate number label the texts are "1." and the name;
  // without one the name label reads "1. Name".
  _playerName->text = _num ? name : Format("{0}. {1}", index + 1, name);
  _scoreVal->text = std::to_string(data.score);
  _playerName->color = _scoreVal->color = _isPlayer ? _colorPlayer : _colorBot;
}

void ResultCarListItem::Setup(const std::string& carId, int) {
  const Profile::CarPtr car = Profile::GetCarById(carId);
  // An unknown id leaves the row just as it was.
  if (!car) return;
  Object().name = car->data->title;
  SetColorSafe(_image, car->IsAlive() ? _normalColor : _deadColor);
  SetTextSafe(_carName, car->data->title);
  FormatSafe(_pointsLabel, RaceStats::GetSumValuesStatsForCar(PlayerContext::PlayerId()));
  // The bar knows only full and empty: it tells whether the car is alive, not how damaged it is.
  if (_health) _health->fillAmount = car->IsAlive() ? 1 : 0;
  SetActiveSafe(_deadCar, !car->IsAlive());
}

void ResultListScreenV2::OnShow() {
  _positionList->Setup(RaceScoreManager::Instance()->Standings());
  _carList->Setup(Profile::Instance()->Fleets().CurrentFleet().CarsIds());
}

// The rows must exist before they are indexed, and row i takes standing i, so the order on screen
// is that of the score manager. Scrolling comes last, as it looks for the row that Setup marked as
// the player's.
void ParticipantsRace::Repaint() {
  const auto& standings = RaceScoreManager::Instance()->Standings();
  Create(int(standings.size()));
  for (int i = 0; i < int(standings.size()); ++i) (*this)[i].Setup(standings[size_t(i)], i);
  UpdateMovementType();
  StartRoutine(ScrollToPlayer());
}

void ParticipantsRace::UpdateMovementType() { StartRoutine(FitMovementOnceLaidOut(_scroll)); }

Routine ParticipantsRace::ScrollToPlayer() {
  // The pause also leaves time for the layout, whose sizes and positions are read below.
  co_await Seconds(1);
  const auto player = std::ranges::find_if(Items(), [](const auto& row) { return row->IsPlayer(); });
  // The player may be missing from the standings; the list then stays where it is.
  if (player == Items().end()) co_return;
  // Positions run downwards from the upper edge as negative numbers, so height - top is how far
  // down the row ends. Take a centred pivot, a view of 400, content of 1000 and a row 100 high at
  // -650: top is -600 and the row ends at 700, out of view. The room is 600, and (600 + 150 - 600)
  // / 600 = 0.25 puts the row in the middle. A row already visible from the top causes no
  // scrolling, and the test on room also prevents a division by zero.
  const AnchoredRect& row = *(*player)->Get<AnchoredRect>();
  const float height = row.Size().y, top = row.anchoredPosition.y + height * row.pivot.y;
  const float view = _scroll->Viewport().Size().y, room = _scroll->content->Size().y - view;
  if (height - top > view && room > 0)
    _scroll->SetNormalizedPosition(Axis::Vertical, Clamp01((room + (view - height) / 2 + top) / room));
}

// --- statistics ---

void StatPointsItem::Repaint(const std::string& caption, int count, int points) {
  _caption->text = Localize(caption);
  _count->text = Format("x{0}", count);
  // The pattern itself is translated before the number goes in, so a language can place it freely.
  _points->text = Format(Localize("{0} pts"), points);
  // Goes by points alone: a group with actions but a sum of 0 is hidden.
  Object().SetActive(points != 0);
}

// Makes one row per configured group and adds up its types. If one type brought 150 points for 3
// actions and another 50 for 1, the row reads "x4" and 200 points. Groups without points keep
// their row, switched off, so row numbers still match the settings.
void StatsPoints::Repaint() {
  Create(_statSettings.Count());
  for (int row = 0; const DescriptionByType& group : _statSettings.statDescriptionList) {
    int count = 0, points = 0;
    for (const RaceStatsType type : group.statTypes) {
      const RaceScoreManager::StatScore earned =
          RaceScoreManager::ScoreForStat(PlayerContext::PlayerId(), type);
      count += earned.actionsCount;
      points += earned.score;
    }
    (*this)[row++].Repaint(group.description, count, points);
  }
  UpdateMovementType();
}

void StatsPoints::UpdateMovementType() { StartRoutine(FitMovementOnceLaidOut(_scroll)); }
float StatsPoints::GetHeightViewForScroll() const { return _scroll->Viewport().Size().y; }
float StatsPoints::GetHeightContentForScroll() const { return _scroll->content->Size().y; }

void ResultPositionListItem::Describe(FieldTable& table) {
  using T = ResultPositionListItem;
  // Only the number label is optional here; Setup writes to the other two without a test.
  table.Field("num", &T::_num, "none").Field("playerName", &T::_playerName).Field("scoreVal", &T::_scoreVal);
  table.Field("colorPlayer", &T::_colorPlayer).Field("colorBot", &T::_colorBot);
}
template struct Registered<ResultPositionListItem>;
void ResultCarListItem::Describe(FieldTable& table) {
  using T = ResultCarListItem;
  table.Field("carName", &T::_carName, "none").Field("image", &T::_image, "none");
  table.Field("health", &T::_health, "none").Field("pointsLabel", &T::_pointsLabel, "none");
  table.Field("deadCar", &T::_deadCar, "none").Field("normalColor", &T::_normalColor);
  table.Field("deadColor", &T::_deadColor);
}
template struct Registered<ResultCarListItem>;
// These lists add nothing to their base, but each needs its own type to be registered.
template struct Registered<ResultPositionList>;
template struct Registered<ResultCarList>;
void ResultListScreenV2::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("positionList", &ResultListScreenV2::_positionList);
  table.Field("carList", &ResultListScreenV2::_carList);
}
template struct Registered<ResultListScreenV2>;
void ParticipantsRace::Describe(FieldTable& table) {
  AutoCreateInstances::Describe(table);
  table.Field("scroll", &ParticipantsRace::_scroll);
}
template struct Registered<ParticipantsRace>;
void StatPointsItem::Describe(FieldTable& table) {
  using T = StatPointsItem;
  table.Field("caption", &T::_caption).Field("count", &T::_count).Field("points", &T::_points);
  table.Field("icon", &T::_icon, "none");
}
template struct Registered<StatPointsItem>;
// The settings are described level by level: the list of groups, and within each group its caption
// and its types.
void StatsPoints::DescriptionByType::Describe(FieldTable& table) {
  table.Field("description", &StatsPoints::DescriptionByType::description);
  table.Field("statTypes", &StatsPoints::DescriptionByType::statTypes);
}
void StatsPoints::ResultStatsSettings::Describe(FieldTable& table) {
  table.Field("statDescriptionList", &StatsPoints::ResultStatsSettings::statDescriptionList);
}
void StatsPoints::Describe(FieldTable& table) {
  AutoCreateInstances::Describe(table);
  table.Field("statSettings", &StatsPoints::_statSettings).Field("scroll", &StatsPoints::_scroll);
}
template struct Registered<StatsPoints>;

}  // namespace zr
