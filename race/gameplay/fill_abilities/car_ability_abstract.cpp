/*
 * Keeps the fill level and active state that the fill-and-activate abilities share, while derived
 * classes supply the effect through ApplyInternal. Fill raises the level to 1, Activate spends it,
 * and the driver ends a lasting effect with Terminate and EndActiveState. The off switch and the
 * levels kept between two cars of a participant live in the world's state, so they outlast a
 * single car.
 */
#include "race/gameplay/fill_abilities/car_ability_abstract.h"

#include <algorithm>

#include "platform/core/world_state.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/scene/race.h"

namespace zr {

namespace {

struct FillAbilities {
  struct KeptFill {
    Ref<Participant> participant;
    float value = 0;
  };
  bool isDisabled = true;
  std::vector<KeptFill> kept;
};

}  // namespace

bool CarAbilityAbstract::IsDisabled() { return WorldState<FillAbilities>().isDisabled; }
void CarAbilityAbstract::SetDisabled(bool disabled) { WorldState<FillAbilities>().isDisabled = disabled; }
void CarAbilityAbstract::Clear() { WorldState<FillAbilities>().kept.clear(); }

CarController& CarAbilityAbstract::Car() const { return *Get<CarController>(); }
bool CarAbilityAbstract::IsEngineRunning() const {
  return !Car().NetworkProcessor().EngineAcceleration_IsDisabled();
}

bool CarAbilityAbstract::IsTeamMate(const CarController& other) const {
  return RaceEndController::IsMultiplayer() && other.Player() && Car().Player() &&
         other.Player()->team == Car().Player()->team;
}

void CarAbilityAbstract::TerminateOnSpawn() { Car().onSpawn.Add(this, &CarAbilityAbstract::Terminate); }

void CarAbilityAbstract::Fill(float dt) {
  // Keeps onFillComplete to one call per filling. With a fill time of 4, steps of 1 second give
  // 0.25, 0.5, 0.75 and 1; the cap makes the comparisons with 1 exact. A fill time of 0 fills at
  // once.
  if (_fillValue == 1) return;
  if (_fillValue == 0) onFillBegin.SafetyInvoke();
  _fillValue = FillTime() > 0 ? std::fmin(_fillValue + dt / FillTime(), 1) : 1;
  if (_fillValue == 1) onFillComplete.SafetyInvoke();
}

bool CarAbilityAbstract::Activate() {
  if (!IsAvailable() || !ApplyInternal()) return false;
  // A lasting ability keeps its level here and is emptied by Terminate; one without duration is
  // emptied at once and never becomes active.
  _isActive = Duration() > 0;
  if (!_isActive) _fillValue = 0;
  return true;
}

void CarAbilityAbstract::OnCarRelease(CarController& car) {
  if (!Race::Instance() || &car != &Car() || !car.Player()) return;
  auto& kept = WorldState<FillAbilities>().kept;
  // Drops the older entry first, so a participant has at most one kept level.
  std::erase_if(kept, [&](const auto& fill) { return fill.participant == car.Player(); });
  kept.push_back({car.Player(), _fillValue});
}

void CarAbilityAbstract::OnAttachParticipant() {
  for (const auto& fill : WorldState<FillAbilities>().kept)
    if (fill.participant && fill.participant == Car().Player()) _fillValue = fill.value;
}

void CarAbilityAbstract::OnStartupCountDownChanged(int count) {
  // The end of the countdown empties the ability, including a level restored from an earlier car.
  if (count == 0) _fillValue = 0;
}

void CarAbilityAbstract::Describe(FieldTable& table) {
  table.Field("fillTime", &CarAbilityAbstract::fillTime).Field("duration", &CarAbilityAbstract::duration);
}
template struct Registered<CarAbilityEmptyV2>;

}  // namespace zr
