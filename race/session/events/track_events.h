#pragma once

#include "platform/core/notification.h"

// What traps, creatures, traffic and effect zones report, one group for each kind. The sources raise them, and the event
// bus relays them in the race's own terms.
namespace zr {

class CarController;
class Collidable;
class Component;
class Participant;

enum class TrapTypes { None, GiantGator, Gorvak, Taxi, PhantomDog, Twinstack };
enum class VFXZoneType { Water };

// The attacker is the car that set the trap off, if there is one.
using TrapHit = Notification<Collidable& /*victim*/, Ref<Collidable> /*attacker*/>;

struct GorvakEvents {
  static inline Notification<Participant& /*activator*/> onActivateTrap;
  static inline TrapHit onDamagedByGorvak, onDestructedByGorvak;
};

struct TaxiEvents {
  static inline Notification<Participant& /*activator*/> onActivateTrap;
  static inline TrapHit onDamagedByTaxi, onDestructedByTaxi;
};

// Raised by both kinds of giant gator.
struct GiantGatorEvents {
  static inline Notification<Component& /*trigger*/, Ref<CarController> /*activator*/> onActivated;
  static inline Notification<Participant& /*victim*/> onDamagedByGator, onDestructedByGator;
};

struct PhantomDogEvents {
  static inline TrapHit onDestructedByFog;
};

struct StatistEvents {
  static inline Notification<Participant& /*attacker*/> onStatistTakeDown;
};

struct VFXZoneEvents {
  static inline Notification<CarController&, VFXZoneType> onEnter, onExit;
};

}  // namespace zr
