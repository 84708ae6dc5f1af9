/*
 * Saves the nitro capacities of a participant's car before destroying it and clearing the
 * reference; without a car, nothing changes.
 */
#include "race/session/participant.h"

#include "race/car/controller/car_controller.h"

namespace zr {

void Participant::DestroyCar() {
  if (!currentCarController) return;
  energyCapacitiesCount = currentCarController->BoostManager().AvailableCapacities();
  Destroy(Ref<SceneObject>(currentCarController->Object()));
  currentCarController = {};
}

}  // namespace zr
