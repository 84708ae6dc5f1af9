/*
 * Redraws the race texts on every frame from the race flow, the leader board and the player's
 * participant, and then checks whether the player wants to leave. The finish event merely sets a
 * flag; that flag brings up the standings and lets a tap count as leaving.
 */
#include "ui/screens/first_drive/race_readout.h"

#include "foundation/localization/localization.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "platform/canvas/label.h"
#include "platform/input/input.h"
#include "race/car/controller/car_controller.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/standings/race_leader_board.h"
#include "race/session/standings/standings_text.h"

namespace zr {

template struct Registered<RaceReadout>;

void RaceReadout::OnStarted() {
  RaceEndController::onRaceFinish.Add(this, [this] { _isFinished = true; });
}

void RaceReadout::OnFrame() {
  ShowRace();
  const bool isTapped = Input::WentDown(Key::Enter) ||
                        std::ranges::count(Input::Touches(), Touch::Phase::Began, &Touch::phase) > 0;
  // Back works at any time, a tap or enter only after the finish. Once leaving has begun the texts
  // are still updated, but no second load starts.
  if (_isLeaving || !(Input::WentDown(Key::Back) || (_isFinished && isTapped))) return;
  _isLeaving = true;
  LoadingSceneManager::StartLoading(SceneName::Garage_new);
}

void RaceReadout::ShowRace() const {
  const RaceEndController& flow = *RaceEndController::Instance();
  const RaceLeaderBoard& board = *RaceLeaderBoard::Current();
  const Participant& player = PlayerContext::Player();
  const Ref<CarController> car = player.currentCarController;
  const float time = flow.Timer().RaceTime();
  const int place = board.GetPosition(player);

  // Race time is negative before the start. At -2.4 the text is "3", from 0 up to 1 it is the go
  // text, and from 1 on it is empty.
  countdownText->text = time < 0 ? Format("{0}", ToInt(std::ceil(-time))) : time < 1 ? Localize("GO!") : "";
  placeText->text = place > 0 ? Format("{0}/{1}", place, board.GetCount()) : "";
  // The clock stands at 0 during the countdown and freezes at the player's own stopping time, even
  // while the race timer runs on for others.
  const float shownTime = player.isRaceEnded ? player.stoppedTime : std::max(time, 0.0f);
  // With a time limit it counts down: a limit of 90 with 30 s driven shows 60 s.
  timeText->text = FormatRaceTime(flow.IsTimeLimited() ? flow.Timer().TimeLimit() - shownTime : shownTime);
  if (const RaceGoal* goal = RaceEndController::Goal()) goalText->text = goal->HudText();
  // The absolute value keeps the reading positive when the car rolls backwards.
  speedText->text =
      car && !player.isRaceEnded ? Format("{0} km/h", RoundToInt(std::fabs(car->CurrentSpeedKmh()))) : "";
  standingsText->text = _isFinished ? StandingsText() + "\n" + Localize("Tap to continue") : "";
}

void RaceReadout::Describe(FieldTable& table) {
  table.Field("countdownText", &RaceReadout::countdownText).Field("placeText", &RaceReadout::placeText);
  table.Field("timeText", &RaceReadout::timeText).Field("goalText", &RaceReadout::goalText);
  table.Field("speedText", &RaceReadout::speedText).Field("standingsText", &RaceReadout::standingsText);
}

}  // namespace zr
