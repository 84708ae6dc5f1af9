/*
 * Fills the race result tables, one for all racers and one for a single team. A row gets its data
 * through Setup, which keeps a copy and calls the row's own Redraw; OnEnabled calls the same
 * Redraw, so it has to cope with a row that has no data yet. Redraw then splits on whether the
 * racer has finished: a finished one gets real values, the others are wiped through Clear. The
 * shared base draws the rank and the car picture, and since the two Clear overrides wipe different
 * parts, the order of these calls matters.
 */
#include "ui/screens/results/leaderboards/result_leaderboards.h"

#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/canvas/text/label.h"
#include "race/session/flow/race_end_controller.h"
#include "server/cars/car_info.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

// Explicit instantiation brings Registered into the program for these types, though no code here
// calls it.
template struct Registered<ResultScreenLeaderboard>;
template struct Registered<ResultScreenTeamLeaderboard>;
template struct Registered<ResultScreenLeaderboardItem>;
template struct Registered<ResultScreenTeamLeaderboardItem>;

// Pads a short team with default rows and never cuts a long one. With a size of 4, two racers give
// four rows, while five racers stay five. The last call goes to the inherited Setup that takes the
// rows.
void ResultScreenTeamLeaderboard::Setup(const TeamCompetitionManager::Team& players) {
  auto rows = TeamCompetitionManager::Instance()->PopulateListForCurrentRace(players, true);
  if (int(rows.size()) < size) rows.resize(size_t(size));
  Setup(rows);
}

void ResultScreenTeamLeaderboard::Describe(FieldTable& table) {
  BaseListUI::Describe(table);
  table.Field("size", &ResultScreenTeamLeaderboard::size);
}

// --- any row ---

void ResultLeaderboardRow::Setup(const Row& data, int index) {
  // The data and the index must be stored before Redraw, which reads both; later calls from
  // OnEnabled paint from the same copy.
  _data = data;
  _idx = index;
  SetActiveSafe(ownRowMark, data.isPlayer);
  Redraw();
}

// Leaves the car picture alone. The team row relies on that to keep showing the car of a racer who
// is still driving.
void ResultLeaderboardRow::Clear() {
  for (const Ref<Label>& label : {place, name, pts, time}) SetTextSafe(label, {});
  SetActiveSafe(rankView, false);
}

// Reads _data without a test, so call it only once Setup has run; both Redraw methods check that
// first.
void ResultLeaderboardRow::RedrawRank() {
  if (rankView) rankView->Set({.rank = _data->rank});
  SetActiveSafe(rankView, true);
}

void ResultLeaderboardRow::RedrawCarIcon() {
  if (!carIcon) return;
  // The new picture arrives asynchronously, so the old one goes first. Otherwise a reused row
  // would show the former racer's car while loading, or for good when the car is None.
  ShowIcon(carIcon, nullptr);
  if (_data->car != schema::CarBaseId::None)
    IconManager::GetCarIconAsync(ToText(_data->car), IconInto(carIcon));
}

// Parts marked "none" are the optional ones, which the drawing code tests before use or passes to
// helpers.
void ResultLeaderboardRow::Describe(FieldTable& table) {
  table.Field("anim", &ResultLeaderboardRow::anim, "none");
  table.Field("place", &ResultLeaderboardRow::place, "none");
  table.Field("name", &ResultLeaderboardRow::name, "none");
  table.Field("pts", &ResultLeaderboardRow::pts, "none");
  table.Field("time", &ResultLeaderboardRow::time, "none");
  table.Field("rankView", &ResultLeaderboardRow::rankView, "none");
  table.Field("carIcon", &ResultLeaderboardRow::carIcon, "none");
  table.Field("ownRowMark", &ResultLeaderboardRow::ownRowMark, "none");
}

// --- without teams ---

void ResultScreenLeaderboardItem::Redraw() {
  if (!_data) return;
  if (anim) anim->SetTrigger(StripeTrigger());
  if (anim && _data->isPlayer) anim->SetTrigger("item_3");
  if (_data->isRaceEnded) {
    RedrawFinished();
  } else {
    // Clear hides the rank and the helmet, which the dots below don't replace.
    Clear();
    for (const Ref<Label>& label : {place, name, pts, time, cups}) SetTextSafe(label, "...");
  }
  // The car picture and name must come after the branch above, because this row's Clear wipes
  // both. They are shown for racers still on the track too.
  RedrawCarIcon();
  const CarInfo::DataPtr car = CarInfo::GetDataById(_data->car);
  SetTextSafe(carName, car ? car->title : "");
  SetActiveSafe(mvpAnim, _data->isMvp);
}

void ResultScreenLeaderboardItem::RedrawFinished() {
  if (icon) IconManager::GetHelmetIconAsync(_data->iconId, IconInto(icon));
  const char* color = _data->isPlayer ? UIColor::Black : UIColor::White;
  // In a RaceCup the points label carries the time, so pts and time then show the same text.
  const bool isByTime = RaceEndController::GetRaceType() == schema::TRaceGoalType::RaceCup;
  SetTextSafe(place, UIColor::GetColoredOswaldString(color, _data->place));
  // Escaping makes any markup inside a player's name appear as plain characters.
  SetTextSafe(name, EscapeRichText(_data->name));
  SetTextSafe(pts, isByTime ? _data->time : std::to_string(_data->pts));
  SetTextSafe(time, _data->time);
  SetTextSafe(cups, UIFontSprite::GetSpriteTag(UIFontSprite::Cup, color) + " " +
                        UIColor::GetColoredOswaldString(color, _data->cups));
  RedrawRank();
}

void ResultScreenLeaderboardItem::Clear() {
  ResultLeaderboardRow::Clear();
  for (const Ref<Label>& label : {cups, carName}) SetTextSafe(label, {});
  for (const Ref<Image>& image : {icon, carIcon}) ShowIcon(image, nullptr);
}

void ResultScreenLeaderboardItem::Describe(FieldTable& table) {
  ResultLeaderboardRow::Describe(table);
  table.Field("cups", &ResultScreenLeaderboardItem::cups, "none");
  table.Field("carName", &ResultScreenLeaderboardItem::carName, "none");
  table.Field("icon", &ResultScreenLeaderboardItem::icon, "none");
  table.Field("mvpAnim", &ResultScreenLeaderboardItem::mvpAnim, "none");
}

// --- in a team ---

void ResultScreenTeamLeaderboardItem::Redraw() {
  if (!_data) return;
  if (anim) {
    // Resetting all four first keeps a trigger from an earlier redraw from lingering beside the
    // new one. Then exactly one is set: item_3 for the player, otherwise item_1 for index 0,
    // item_2 for index 1, and so on in turn.
    for (const char* trigger : {"default", "item_1", "item_2", "item_3"}) anim->ResetTrigger(trigger);
    anim->SetTrigger(_data->isPlayer ? "item_3" : StripeTrigger());
  }
  RedrawCarIcon();
  // The icon also gates the tooltip: OnPointerDown does nothing while it is hidden, so an
  // unfinished racer's row never opens one.
  SetActiveSafe(mvpIcon, _data->isRaceEnded && _data->isMvp);
  if (!_data->isRaceEnded) return Clear();

  const bool isByTime = RaceEndController::GetRaceType() == schema::TRaceGoalType::GateTimeCup_MP;
  const std::string score = isByTime ? _data->time : std::to_string(_data->pts);
  // The place label holds the score here, not a position: "1250" for 1250 points, or the time in a
  // GateTimeCup_MP.
  SetTextSafe(place, score);
  SetTextSafe(name, EscapeRichText(_data->name));
  SetTextSafe(pts, std::to_string(_data->pts));
  SetTextSafe(takedown, std::to_string(_data->takedown));
  SetTextSafe(time, _data->time);
  // With the default format and colour, 1200 cups on the player's row become
  // "<color=#FFF200>1200</color>".
  SetTextSafe(rating, Format(_ratingFormat, _data->cups, _data->isPlayer ? _playerCupColor : UIColor::White));
  RedrawRank();
  if (_data->isMvp) SetTextSafe(tooltipScoreLabel, ": " + score);
}

void ResultScreenTeamLeaderboardItem::Clear() {
  ResultLeaderboardRow::Clear();
  for (const Ref<Label>& label : {takedown, rating}) SetTextSafe(label, {});
}

void ResultScreenTeamLeaderboardItem::OnPointerDown(PointerEvent&) {
  if (!mvpTooltip || !mvpIcon || !mvpIcon->IsActive() || mvpTooltip->IsActive()) return;
  // Placed before it is switched on, so it doesn't first appear at its old position.
  mvpTooltip->SetPosition(mvpIcon->Position() + mvpTooltipShift);
  ShowTooltip(true);
}

void ResultScreenTeamLeaderboardItem::ShowTooltip(bool show) {
  if (!mvpTooltip) return;
  mvpTooltip->SetActive(show);
  if (!mvpAnimator) return;
  // The opposite trigger is withdrawn first, so a quick press and release can't leave both
  // pending. A release calls this even if no tooltip was open.
  mvpAnimator->ResetTrigger(show ? "idle" : "pushed");
  mvpAnimator->SetTrigger(show ? "pushed" : "idle");
}

void ResultScreenTeamLeaderboardItem::Describe(FieldTable& table) {
  ResultLeaderboardRow::Describe(table);
  table.Field("takedown", &ResultScreenTeamLeaderboardItem::takedown, "none");
  table.Field("rating", &ResultScreenTeamLeaderboardItem::rating, "none");
  table.Field("tooltipScoreLabel", &ResultScreenTeamLeaderboardItem::tooltipScoreLabel, "none");
  table.Field("mvpIcon", &ResultScreenTeamLeaderboardItem::mvpIcon, "none");
  table.Field("mvpTooltip", &ResultScreenTeamLeaderboardItem::mvpTooltip, "none");
  table.Field("mvpAnimator", &ResultScreenTeamLeaderboardItem::mvpAnimator, "none");
  table.Field("tooltipDuration", &ResultScreenTeamLeaderboardItem::tooltipDuration);
  table.Field("mvpTooltipShift", &ResultScreenTeamLeaderboardItem::mvpTooltipShift);
  table.Field("ratingFormat", &ResultScreenTeamLeaderboardItem::_ratingFormat);
  table.Field("playerCupColor", &ResultScreenTeamLeaderboardItem::_playerCupColor);
}

}  // namespace zr
