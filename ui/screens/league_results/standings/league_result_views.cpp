/*
 * Paints the panels of both league result screens, again after further finishes. The screens hand
 * over a description or leaderboard rows, and the panels fill their labels and child views from
 * them. Cars take longer: LoadCars goes through its slots one after another and waits in LoadCar,
 * which remembers each slot's car so that a repaint renders only what has changed. Hiding such a
 * panel drops its pictures.
 */
#include "ui/screens/league_results/standings/league_result_views.h"

#include <algorithm>
#include <cmath>

#include "foundation/localization/localization.h"
#include "foundation/localization/numbers.h"
#include "foundation/objects/object_extensions.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "race/session/flow/race_end_controller.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/league_results/standings/result_car_render.h"

namespace zr {

template struct Registered<LeagueTeamResultLocalization>;
template struct Registered<LeagueTeamBottomView>;
template struct Registered<LeagueSoloTopView>;
template struct Registered<LeagueSoloCarsView>;
template struct Registered<LeagueSoloPlayersView>;
template struct Registered<LeagueSoloBottomView>;
template struct Registered<LeagueTeamTopView>;
template struct Registered<LeagueTeamMiddleView>;
template struct Registered<LeagueTeamCarsView>;
template struct Registered<LeagueTeamPlayersView>;

void LeagueTeamResultLocalization::Describe(FieldTable& table) {
  using Texts = LeagueTeamResultLocalization;
  table.Field("blueTeamDifferentPointsFormatText", &Texts::blueTeamDifferentPointsFormatText);
  table.Field("blueTeamDifferentTimeFormatText", &Texts::blueTeamDifferentTimeFormatText);
  table.Field("blueTeamScoreTimeFormatText", &Texts::blueTeamScoreTimeFormatText);
  table.Field("orangeTeamScoreTimeFormatTeam", &Texts::orangeTeamScoreTimeFormatTeam);
  table.Field("blueTeamScorePointsFormatText", &Texts::blueTeamScorePointsFormatText);
  table.Field("orangeTeamScorePointsFormatTeam", &Texts::orangeTeamScorePointsFormatTeam);
}

Routine LeagueCarPictures::LoadCar(int slot, Ref<Image> image, schema::CarBaseId car,
                                   WheelsOrientation wheels) {
  // A new slot starts with car None, so asking for None there renders nothing. A repaint with the
  // same car keeps its picture.
  if (car != _renderTextures[slot].car) {
    // Without a texture the slot keeps its old record, so the next repaint tries again.
    if (!CarRenderLeagueTeamResult::RenderCar(slot, car, wheels, *image)) co_return;
    // Recorded before the wait, so that OnDisabled during that frame finds the image and clears
    // it. After the wait only `image` is used, the routine's own copy, because the component may
    // be gone.
    _renderTextures[slot] = {image, car};
    co_await NextFrame();
  }
  SetActiveSafe(image, image && image->sprite);
}

void LeagueCarPictures::OnDisabled() {
  // The map must be emptied too: with the old records left, LoadCar would take the cars for
  // rendered on the next opening and show no picture.
  for (const auto& [slot, picture] : std::exchange(_renderTextures, {}))
    if (picture.image) picture.image->sprite = nullptr, picture.image->SetEnabled(false);
}

void LeagueTeamBottomView::Init(std::function<void()> onClick) {
  UIHelper::SetAction(_nextButton, this, std::move(onClick));
}

bool LeagueTeamBottomView::EnableNextButton() const {
  // A question, despite the name. OnNext asks it first and then switches the button off, so a
  // second press does nothing until the button is switched on again.
  return _nextButton->IsActiveAndEnabled() && _nextButton->interactable;
}

void LeagueTeamBottomView::SetEnableNextButton(bool enable) { SetActiveSafe(_nextButton, enable); }

void LeagueTeamBottomView::Describe(FieldTable& table) {
  table.Field("nextButton", &LeagueTeamBottomView::_nextButton);
}

// --- without teams ---

void LeagueSoloTopView::Init(const LeagueSoloScreenDesc& desc) {
  _winTitle->SetActive(desc.result == LeagueSoloScreenDesc::RaceResult::Victory);
  _defeatTitle->SetActive(desc.result == LeagueSoloScreenDesc::RaceResult::Deafeat);
}

void LeagueSoloTopView::Describe(FieldTable& table) {
  table.Field("winTitle", &LeagueSoloTopView::_winTitle);
  table.Field("defeatTitle", &LeagueSoloTopView::_defeatTitle);
}

Routine LeagueSoloCarsView::LoadCars(LeagueResultRows items, bool raceByTime) {
  // The loop runs over a copy of the list, and `items` is a copy too, since the component may be
  // destroyed while a car loads. The view references then turn null and end the loop before a
  // member is touched.
  for (size_t i = 0; const Ref<LeagueResultWinnerView>& view : std::vector(_playersView)) {
    if (!view) break;  // the screen has gone meanwhile
    if (i < items.size() && items[i].isRaceEnded) {
      items[i].isPlayer ? view->ApplyOwnColor() : view->ApplyRivalColor();
      view->Repaint(items[i], raceByTime);
      co_await LoadCar(int(i), view->CarImage(), items[i].car, WheelsOrientation::Right);
    } else {
      view->ApplyRivalColor();
      view->RepaintEmpty();
    }
    i++;
  }
}

void LeagueSoloCarsView::Describe(FieldTable& table) {
  table.Field("playersView", &LeagueSoloCarsView::_playersView);
}

void LeagueSoloPlayersView::Init(const LeagueResultRows& items, bool raceByTime) {
  // The first three rows belong to the podium: with five rows, the first two lines get items[3]
  // and items[4], and any others are painted empty.
  for (size_t i = LeagueSoloCarsView::podiumPlaces; const Ref<LeagueResultOneView>& view : _playersView) {
    const bool hasFinished = i < items.size() && items[i].isRaceEnded;
    // The && binds tighter than ?: and keeps items[i] from being read past the end of a short
    // list. Whoever is still on the track gets the rival colour, even the player.
    hasFinished&& items[i].isPlayer ? view->ApplyOwnColor() : view->ApplyRivalColor();
    hasFinished ? view->Repaint(items[i], raceByTime) : view->RepaintEmpty();
    i++;
  }
}

void LeagueSoloPlayersView::Describe(FieldTable& table) {
  table.Field("playersView", &LeagueSoloPlayersView::_playersView);
}

void LeagueSoloBottomView::Repaint(const LeagueResultRows& items) {
  // An empty list counts as all finished and hides the panel. A lost server hides it even with
  // unfinished rows.
  _waitingPanel->SetActive(!RaceEndController::IsServerLost() &&
                           !std::ranges::all_of(items, &LeagueLeaderboardUtility::ItemData::isRaceEnded));
}

void LeagueSoloBottomView::Describe(FieldTable& table) {
  LeagueTeamBottomView::Describe(table);
  table.Field("waitingPanel", &LeagueSoloBottomView::_waitingPanel);
}

// --- with teams ---

namespace {

// Seconds, with as many digits as it takes to see who has won by that lead.
std::string TimeScoreText(float seconds, float lead) {
  constexpr float closeLead = 0.15f;  // from there on, rounding can't make both teams equal
  // With 31.42 against 31.38 the lead is 0.04: one digit would give 31.4 twice, two digits tell
  // them apart. An exact tie keeps one digit.
  const bool isClose = lead != 0 && std::fabs(lead) < closeLead;
  return LocalizeNumber(Format(isClose ? "{0:F2}" : "{0:F1}", seconds));
}

}  // namespace

void LeagueTeamTopView::Init(const LeagueTeamScreenDesc& desc,
                             const LeagueTeamResultLocalization& localization) {
  using enum LeagueTeamScreenDesc::RaceResult;
  _drawTitle->SetActive(desc.result == Draw);
  _winTitle->SetActive(desc.result == Victory);
  _defeatTitle->SetActive(desc.result == Deafeat);

  const bool isPoints = desc.scoreType == LeagueTeamScreenDesc::RaceScoreType::Points;
  SetActiveSafe(_blueTeamScore, desc.scoreType != LeagueTeamScreenDesc::RaceScoreType::None);
  _blueTeamScore->text = Format(Localize(isPoints ? localization.blueTeamDifferentPointsFormatText
                                                  : localization.blueTeamDifferentTimeFormatText),
                                GetScore(desc.blueScore - desc.orangeScore, isPoints));
}

std::string LeagueTeamTopView::GetScore(float value, bool toInt) {
  // The sign is added after formatting the absolute value. For times the difference is itself the
  // lead, so -0.02 gets two digits and -0.3 one. A points difference that converts to 0 would
  // otherwise read "-0" when negative.
  const std::string digits =
      toInt ? std::to_string(ToInt(std::fabs(value))) : TimeScoreText(std::fabs(value), value);
  if (digits == "0" || value == 0) return "+0";
  return (value < 0 ? "-" : "+") + digits;
}

void LeagueTeamTopView::Describe(FieldTable& table) {
  table.Field("drawTitle", &LeagueTeamTopView::_drawTitle);
  table.Field("winTitle", &LeagueTeamTopView::_winTitle);
  table.Field("defeatTitle", &LeagueTeamTopView::_defeatTitle);
  table.Field("blueTeamScore", &LeagueTeamTopView::_blueTeamScore);
}

void LeagueTeamMiddleView::Init(const LeagueTeamScreenDesc& desc,
                                const LeagueTeamResultLocalization& localization) {
  // Both teams get the same lead, so they switch to two digits together. The check for None comes
  // before the first call, which leaves Points for the second branch.
  const auto scoreText = [&desc](float score, const std::string& timeFormat,
                                 const std::string& pointsFormat) {
    return desc.scoreType == LeagueTeamScreenDesc::RaceScoreType::Time
               ? Format(Localize(timeFormat), TimeScoreText(score, desc.blueScore - desc.orangeScore))
               : Format(Localize(pointsFormat), ToInt(score));
  };
  if (desc.scoreType == LeagueTeamScreenDesc::RaceScoreType::None) return;
  _blueDescription->text = scoreText(desc.blueScore, localization.blueTeamScoreTimeFormatText,
                                     localization.blueTeamScorePointsFormatText);
  _orangeDescription->text = scoreText(desc.orangeScore, localization.orangeTeamScoreTimeFormatTeam,
                                       localization.orangeTeamScorePointsFormatTeam);
}

void LeagueTeamMiddleView::Describe(FieldTable& table) {
  table.Field("blueDescription", &LeagueTeamMiddleView::_blueDescription);
  table.Field("orangeDescription", &LeagueTeamMiddleView::_orangeDescription);
}

Routine LeagueTeamCarsView::LoadCars(LeagueResultRows team) {
  // A local copy, as the component's own list may be gone after a wait. A null image then ends the
  // loop.
  const std::vector<Ref<Image>> images = _carRendererImages;
  for (size_t i = 0; i < images.size() && images[i]; i++) {  // the screen may go meanwhile
    // Of four images, 0 and 1 turn right, 2 and 3 left. Of three, only image 0 turns right, as 3 /
    // 2 is 1.
    if (i < team.size())
      co_await LoadCar(int(i), images[i], team[i].car,
                       i < images.size() / 2 ? WheelsOrientation::Right : WheelsOrientation::Left);
    else
      SetActiveSafe(images[i], false);
  }
}

void LeagueTeamCarsView::Describe(FieldTable& table) {
  table.Field("carRendererImages", &LeagueTeamCarsView::_carRendererImages);
}

void LeagueTeamPlayersView::Init(const LeagueResultRows& rows, bool raceByTime, bool showPlace,
                                 int nextPlace) {
  const bool isOurTeam = std::ranges::any_of(rows, &LeagueLeaderboardUtility::ItemData::isPlayer);
  for (size_t i = 0; i < _players.size(); i++) {
    LeagueResultTeammateView& view = *_players[i];
    isOurTeam ? view.ApplyBlueColor() : view.ApplyOrangeColor();
    // Has to come after the team colour, which it replaces for the player's own line.
    if (i < rows.size() && rows[i].isPlayer) view.ApplyOwnColor();
    // Lines past the rows share one `nextPlace`: none of these racers has finished, so each can
    // still reach it.
    i < rows.size() ? view.Repaint(rows[i], raceByTime, showPlace)
                    : view.RepaintDriving(nextPlace, showPlace);
  }
}

void LeagueTeamPlayersView::Describe(FieldTable& table) {
  table.Field("players", &LeagueTeamPlayersView::_players);
}

}  // namespace zr
