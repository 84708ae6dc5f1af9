/*
 * Drives two result screens for races scored by points. The first shows the player's car from a
 * separate 3D set, which it creates if needed, renders by hand each frame and hands back with its
 * camera switched on when it is destroyed. The second is opened through static methods that store
 * the race's outcome on the screen and then call a Repaint, either for a list of prizes or for a
 * league result. Both Repaint versions share the steps for place, points and statistics; the
 * league one may also start a routine that fills the progress bar of the next box.
 */
#include "ui/screens/results/points/points_result_screens.h"

#include "foundation/localization/label_localizator.h"
#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_kinds.h"
#include "foundation/settings/race_settings.h"
#include "meta/leagues/league_manager.h"
#include "platform/animation/animator.h"
#include "platform/canvas/text/label.h"
#include "platform/content/fields.h"
#include "platform/controls/slider.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_score_manager.h"
#include "rendering/shaders/plain_alpha_scope.h"
#include "schema/rows.h"
#include "schema/types/lootboxes.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/hud/screen/hud_helpers.h"
#include "ui/screens/garage/platforms/car_stages.h"
#include "ui/screens/results/common/view_3d_to_raw_image.h"
#include "ui/screens/results/points/result_lists.h"
#include "ui/screens/results/points/result_prizes.h"

namespace zr {

// --- with the car ---

void ResultScreenV2::OnCreated() {
  // The set keeps its own place, far below the track.
  if (!GarageResultController::Instance()) Copy(_platformScene)->Get<GarageResultController>()->Init();
  // Needs the set to be registered as the instance by now, either from an earlier screen or by the
  // Init call above.
  GarageResultController& set = *GarageResultController::Instance();
  set.Object().SetActive(true);  // The loading screen switches it off once it has its picture.
  // Clears what an earlier visit left on the platform; the set outlives the screen, which never
  // destroys it.
  set.ResetCar();
  _viewFromCamera->SetupCamera(*set.camera);
  // Disabled so that it doesn't draw by itself as well: OnLateFrame calls Render on it instead.
  set.camera->SetEnabled(false);
  set.SetCar(Profile::Instance()->Fleets().CurrentFleet().CurrentCar()->id);
}

// The camera is run by hand, because its own picture would be transparent while a race's effects are on.
void ResultScreenV2::OnLateFrame() {
  const PlainAlphaScope plainAlpha;
  if (const Ref<GarageResultController> set = GarageResultController::Instance()) set->camera->Render();
}

void ResultScreenV2::OnDestroyed() {
  const Ref<GarageResultController> set = GarageResultController::Instance();
  // The set may already be gone when the screen is torn down, so there is nothing to restore.
  if (!set) return;
  set->ResetCar();
  set->camera->SetEnabled(true);
}

void ResultScreenV2::OnPush() {
  RaceResultScreen::OnPush();
  const RaceScoreManager& scores = *RaceScoreManager::Instance();
  const int place = scores.GetPosition(PlayerContext::PlayerId());
  _finalPosition->text = std::to_string(place);
  _points->text = std::to_string(scores.GetScore(PlayerContext::PlayerId()));
  _cupPoints->text = Format("+{0}", place);
  // The list takes its own copy of the collection, but the prizes in it are shared, so one
  // collected there counts as collected here as well.
  _prizesList->SetupPrizes(prizes);
}

void ResultScreenV2::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  using T = ResultScreenV2;
  // No key here is marked "none": the methods above use these parts without testing them.
  table.Field("finalPosition", &T::_finalPosition).Field("points", &T::_points);
  table.Field("cupPoints", &T::_cupPoints).Field("platformScene", &T::_platformScene);
  table.Field("viewFromCamera", &T::_viewFromCamera).Field("prizesList", &T::_prizesList);
}
template struct Registered<ResultScreenV2>;

// --- with the statistics ---

Ref<ResultScreenV3> ResultScreenV3::ShowWithPrizes(Prizes prizes, bool isInstantWin) {
  const Ref<ResultScreenV3> screen = Open();
  // Prizes and flag must be in place before Repaint, because RepaintPlace reads the flag. The
  // argument has been moved from, so the stored member is what gets passed on. OnHide later
  // collects whatever is left in it.
  screen->_prizes = std::move(prizes);
  screen->_instantWinRace = isInstantWin;
  screen->Repaint(screen->_prizes);
  return screen;
}

// Stores no prizes: the box and the trophies are only displayed from the data.
Ref<ResultScreenV3> ResultScreenV3::ShowWithLeagueResult(const LeagueRaceEndData& data, bool isInstantWin) {
  const Ref<ResultScreenV3> screen = Open();
  screen->_instantWinRace = isInstantWin;
  screen->Repaint(data);
  return screen;
}

std::string ResultScreenV3::GetPlacePostfix(int place) { return RaceEndUtils::GetPlacePostfix(place); }

// Both box panels start hidden, and only the first loot box among the prizes brings one back.
// Without a loot box neither panel is shown.
void ResultScreenV3::Repaint(const Prizes& prizes) {
  RepaintPlayerResult();
  SetActiveSafe(std::vector{_lootboxInstantWin, _lootboxByPoints}, false);
  for (const auto& prize : prizes) {
    const auto* box = dynamic_cast<const PrizeLootBox*>(prize.get());
    if (!box) continue;
    ShowInstantBox(box->data);
    break;
  }
  _cupPoints->text = "0";
  RepaintPlace();
  RepaintRaceResult();
}

void ResultScreenV3::Repaint(const LeagueRaceEndData& data) {
  // Has to come before RepaintPlace, which works from the index set here.
  RepaintPlayerResult();
  RepaintPlace();
  RepaintRaceResult();
  // Only a gain needs a sign added: 5 gives "+5", 0 gives "0" and -3 gives "-3".
  _cupPoints->text = Format(data.trophiesWon > 0 ? "+{0}" : "{0}", data.trophiesWon);
  _lootboxInstantWin->SetActive(_instantWinRace);
  _lootboxByPoints->SetActive(!_instantWinRace);
  if (_instantWinRace) return ShowInstantBox(data.lootBoxId);
  // Points beyond the requirement are cut off for display. With 80 before the race, 30 won and 100
  // required, the bar stops at 100 and the label for added points says 20.
  const int finish = std::min(data.boxPointsBeforeRace + data.boxPointsWon, data.boxPointsRequired);
  // A fill still running from an earlier Repaint would write to the same labels and slider.
  StopAllRoutines();
  StartRoutine(FillBox(data.boxPointsBeforeRace, finish, data.boxPointsRequired));
}

void ResultScreenV3::RepaintPlayerResult() {
  const RaceScoreManager& scores = *RaceScoreManager::Instance();
  // Positions count from 1 and the stored index from 0; RepaintPlace adds the 1 again.
  _indexPlayer = scores.GetPosition(PlayerContext::PlayerId()) - 1;
  _scorePlayer = scores.GetScore(PlayerContext::PlayerId());
  _points->text = std::to_string(_scorePlayer);
  const RaceEndType end =
      RaceEndController::Instance()->IsTimeOver() ? RaceEndType::TimeIsOver : RaceEndType::ReachFinish;
  _infoEndRace->text = Localize(GameplaySettings::RaceEnd().GetTextByRaceEndType(end));
}

void ResultScreenV3::RepaintPlace() {
  constexpr int lastWinningPlace = 3;
  // Exactly one of the three panels is on. Index 2 is place 3 and still a winning place, index 3
  // is place 4 and goes to the other panel. An instant win shows no number, so it returns early.
  const int place = _indexPlayer + 1;
  const bool isWinning = place <= lastWinningPlace;
  _instantWin->SetActive(_instantWinRace);
  _winPlace->SetActive(!_instantWinRace && isWinning);
  _otherPlace->SetActive(!_instantWinRace && !isWinning);
  if (_instantWinRace) return;
  (isWinning ? _txtWinPlace : _txtOtherPlace)->text = std::to_string(place);
  (isWinning ? _txtWinPlacePostfix : _txtOtherPlacePostfix)->text = GetPlacePostfix(place);
}

void ResultScreenV3::RepaintRaceResult() {
  _statsPoints->Repaint();
  _participants->Repaint();
}

void ResultScreenV3::ShowInstantBox(const std::string& boxId) {
  // A box id that isn't in the remote templates still shows the panel, with an empty caption.
  const auto box = FindRow(RemotePrefabsManager::Prefabs().lootboxTemplates, &schema::TLootbox::boxId, boxId);
  _lootboxInstantWin->SetActive(true);
  _lootboxInstantComment->SetText(box ? Localize(*box->boxName) : "");
}

Routine ResultScreenV3::FillBox(int start, int finish, int required) {
  constexpr float delaySeconds = 0.6f, fillSeconds = 2;
  constexpr int atRest = 1, full = 2;
  // Rounding down keeps the counter from running ahead: 21.5 of 100 points reads "21" while the
  // slider stands at 0.215.
  const auto show = [this, required](float points) {
    _txtCurPointsLootBox->text = std::to_string(ToInt(std::floor(points)));
    _progressLootBox->SetValue(InverseLerp(0, float(required), points));
  };
  _lootBox->SetActive(false);
  _txtBoxAddPoints->SetText(finish - start);
  _txtMaxPointsLootBox->text = std::to_string(required);
  show(float(start));
  // With nothing gained there is no delay and no animation, just the final values below.
  if (finish != start) {
    co_await Seconds(delaySeconds);
    for (float points = float(start); points < float(finish);) {
      // The whole gain takes two seconds whatever its size. From 20 to 50 that is 15 points a
      // second, so a frame of 0.1 seconds adds 1.5. The cap makes the last step land exactly on
      // the finish, which ends the loop.
      points = std::min(points + Time::Delta() * float(finish - start) / fillSeconds, float(finish));
      show(points);
      co_await NextFrame();
    }
    _lootboxAnimator->SetInteger("State", finish >= required ? full : atRest);
    // Gives the animator a frame to see the full state; the line at the end would otherwise
    // overwrite 2 with 1 at once.
    co_await NextFrame();
  }
  show(float(finish));
  _lootBox->SetActive(false);
  _lootboxAnimator->SetInteger("State", atRest);
}

void ResultScreenV3::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  using T = ResultScreenV3;
  table.Field("points", &T::_points).Field("cupPoints", &T::_cupPoints);
  table.Field("infoEndRace", &T::_infoEndRace).Field("instantWin", &T::_instantWin);
  table.Field("winPlace", &T::_winPlace).Field("otherPlace", &T::_otherPlace);
  table.Field("txtWinPlace", &T::_txtWinPlace).Field("txtWinPlacePostfix", &T::_txtWinPlacePostfix);
  table.Field("txtOtherPlace", &T::_txtOtherPlace).Field("txtOtherPlacePostfix", &T::_txtOtherPlacePostfix);
  table.Field("lootboxInstantWin", &T::_lootboxInstantWin).Field("lootboxByPoints", &T::_lootboxByPoints);
  table.Field("lootBox", &T::_lootBox).Field("lootboxInstantComment", &T::_lootboxInstantComment);
  table.Field("txtBoxAddPoints", &T::_txtBoxAddPoints).Field("progressLootBox", &T::_progressLootBox);
  table.Field("txtCurPointsLootBox", &T::_txtCurPointsLootBox);
  table.Field("txtMaxPointsLootBox", &T::_txtMaxPointsLootBox);
  table.Field("lootboxAnimator", &T::_lootboxAnimator).Field("statsPoints", &T::_statsPoints);
  table.Field("participants", &T::_participants);
}
template struct Registered<ResultScreenV3>;

}  // namespace zr
