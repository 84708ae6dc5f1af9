#pragma once

#include "foundation/upward.h"
#include "platform/maths/maths.h"
#include "race/gameplay/damage/damage_types.h"

namespace zr {

class CarController;
class Collidable;
class DamageDealer;
class Participant;

// How destructions of cars travel between the race server and its clients, answered by the race network.
class DestructionNetwork {
 public:
  virtual ~DestructionNetwork() = default;
  // From the race server to every client. `tick` is the one in which it is due, -1 for at once.
  virtual void DestructCar(CarController& car, Ref<DamageDealer> dealer, DestructReason reason,
                           const Vec3& impulse, const Vec3& contactPoint, int tick) = 0;
  // From a client that has destroyed its own car.
  virtual void DestructCarClient(CarController& car, Ref<DamageDealer> dealer, DestructReason reason,
                                 const Vec3& impulse, const Vec3& contactPoint) = 0;
  // From the race server to every client, for their event buses. Nothing in any other role.
  virtual void SendCarDestructionEvent(Collidable& victim, Ref<Collidable> attacker) = 0;
  // The racer with a server id and his synchronised car; none when there is no such player, or he has no car.
  virtual Ref<Participant> ParticipantByServerId(int serverId) const = 0;
  virtual Ref<CarController> CarByServerId(int serverId) const = 0;

  class Absent;
};

class DestructionNetwork::Absent : public DestructionNetwork {
 public:
  void DestructCar(CarController&, Ref<DamageDealer>, DestructReason, const Vec3&, const Vec3&,
                   int) override {}
  void DestructCarClient(CarController&, Ref<DamageDealer>, DestructReason, const Vec3&,
                         const Vec3&) override {}
  void SendCarDestructionEvent(Collidable&, Ref<Collidable>) override {}
  Ref<Participant> ParticipantByServerId(int) const override { return {}; }
  Ref<CarController> CarByServerId(int) const override { return {}; }
};

}  // namespace zr
