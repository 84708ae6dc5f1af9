/*
 * Follows the player's drifts through the drift manager's events and puts up a message when it is
 * time to let go. OnStartDrift fetches the moment to speak, OnFrame shows the prompt once that
 * time has passed, and OnStopDrift clears both flags and keeps the tally of failures that IsNeeded
 * tests. _isStartedDrift means that the prompt is still due, _wasShownHelper that it is up.
 */
#include "ui/hud/controls/drift_helper.h"

#include "foundation/localization/localization.h"
#include "platform/core/world_state.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_drift_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/processor/drift_bonus_data.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "ui/hud/messages/main_messages.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<HUDDriftHelper>;

namespace {

struct FailedDrifts {
  int count = 0;  // in a row, also across races
};

}  // namespace

void HUDDriftHelper::OnCreated() {
  CarDriftManager::onStartDrift.Add(this, &HUDDriftHelper::OnStartDrift);
  CarDriftManager::onStopDrift.Add(this, &HUDDriftHelper::OnStopDrift);
  CarDriftManager::onFailCarDrift.Add(this, &HUDDriftHelper::OnFailDrift);
}

bool HUDDriftHelper::IsNeeded() const { return WorldState<FailedDrifts>().count >= maxFailDriftForTrigger; }

void HUDDriftHelper::OnStartDrift(CarController& car) {
  constexpr int releaseStage = 2;
  if (!car.IsPlayer()) return;
  // Set even when no coaching is needed, because OnStopDrift measures the drift against it to
  // count failures.
  _timeShowHelper = car.DriftBonusManager().GetStartTimeForStage(releaseStage);
  if (!IsNeeded()) return;
  HUDNotificationMessage::Hide();
  _isStartedDrift = _timeShowHelper > 0;
}

// A wreck ends a drift without a word, and after the finish the driver can't release one.
void HUDDriftHelper::OnFrame() {
  if (!_isStartedDrift && !_wasShownHelper) return;
  const Ref<CarController> car = PlayerContext::Car();
  if (!IsCarAlive(car) || PlayerContext::Player().isRaceEnded) {
    HUDNotificationMessage::Hide();
    _isStartedDrift = _wasShownHelper = false;
  } else if (_isStartedDrift && car->NetworkProcessor().Drift_Time() > _timeShowHelper) {
    HUDNotificationMessage::Show(HUDNotificationMessage::TypeMsg::Red, Localize(releaseDriftText), 0);
    _isStartedDrift = false;
    _wasShownHelper = true;
  }
}

void HUDDriftHelper::OnStopDrift(CarController& car, const DriftApplyData& result) {
  if (!car.IsPlayer()) return;
  HUDNotificationMessage::Hide();
  int& failed = WorldState<FailedDrifts>().count;
  // A bonus clears the tally. Only a drift that ended by input, later than the release time, adds
  // to it; other endings leave it alone. With the default limit of 3, three such failures without
  // a bonus between them turn the coaching on, and it stays on until a bonus is earned.
  if (result.bonusData)
    failed = 0;
  else if (result.isByInput && result.time > _timeShowHelper)
    ++failed;
  _isStartedDrift = _wasShownHelper = false;
}

void HUDDriftHelper::OnFailDrift(CarController& car) {
  if (!car.IsPlayer() || !IsNeeded()) return;
  // The flag tells whether the driver had been prompted, so this has to run before OnStopDrift
  // clears it.
  if (_wasShownHelper)
    HUDNotificationMessage::Show(HUDNotificationMessage::TypeMsg::Black, Localize(tooLongOverDriftText),
                                 timeShowOverdrift);
  else
    HUDNotificationMessage::Hide();
}

void HUDDriftHelper::Describe(FieldTable& table) {
  table.Field("maxFailDriftForTrigger", &HUDDriftHelper::maxFailDriftForTrigger);
  table.Field("releaseDriftText", &HUDDriftHelper::releaseDriftText);
  table.Field("tooLongOverDriftText", &HUDDriftHelper::tooLongOverDriftText);
  table.Field("timeShowOverdrift", &HUDDriftHelper::timeShowOverdrift);
}

}  // namespace zr
