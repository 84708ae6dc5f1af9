#pragma once

#include <string>
#include <vector>

#include "race/session/participants/participant.h"

namespace zr {

// The local player of the current race. There always is one: it is made from the profile on first use and again after
// every race, and the race network replaces it with the participant that the race server knows.
class PlayerContext {
 public:
  static inline Notification<> onFoundsChange;  // any race statistic of the local player has changed

  static Participant& Player() { return *SharedPlayer(); }
  static const ParticipantPtr& SharedPlayer();
  static void SetPlayer(ParticipantPtr player);  // keeps the used cars, and the begun mile
  static bool IsPlayer(const Participant& participant) { return &participant == &Player(); }
  static const std::string& PlayerId() { return Player().id; }
  static Ref<CarController> Car();  // none while the player has no car

  static std::vector<schema::CarBaseId>& UsedCars();
  static int Coins();  // collected in this race
  static int Cups();

  static void Clear();  // a new participant from the profile; nothing while there is no profile
};

}  // namespace zr
