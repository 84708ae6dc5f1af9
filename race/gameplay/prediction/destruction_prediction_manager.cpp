/*
 * Holds destructions until their tick comes, with one list for the server and one for a client.
 * The server announces a prediction as soon as it is stored and later kills the victim through the
 * collision processor. A client stores what it receives and applies damage, takedown and throw
 * itself when the tick is reached. Process picks the side by the current network role.
 */
#include "race/gameplay/prediction/destruction_prediction_manager.h"

#include <algorithm>

#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/upward/network/destruction_network.h"
#include "schema/types/packets.h"
#include "server/profile/owned_car.h"

namespace zr {

void DestructionPredictionManager::Process(int tick) {
  if (UNetwork::IsServer())
    ServerProcess(tick);
  else if (UNetwork::IsClient())
    ClientProcess(tick);
}

// --- the race server ---

void DestructionPredictionManager::ServerAddPrediction(const ServerPrediction& prediction) {
  if (!UNetwork::IsServer()) return;
  // For one pair, a prediction for tick 10 takes the place of one for 20, but a later one for 30
  // is added beside it. The earliest therefore stays in force.
  const auto known = std::ranges::find_if(_serverPredictions, [&](const ServerPrediction& old) {
    return old.attacker == prediction.attacker && old.victim == prediction.victim &&
           old.tick >= prediction.tick;
  });
  if (known != _serverPredictions.end())
    *known = prediction;
  else
    _serverPredictions.push_back(prediction);
  // The victim must be there, while the attacker may be null.
  Upward<DestructionNetwork>::Get().DestructCar(
      *prediction.victim->GetCarController(),
      prediction.attacker ? prediction.attacker->GetDamageDealer() : nullptr, prediction.reason,
      prediction.impulse, prediction.contact, prediction.tick);
}

void DestructionPredictionManager::ServerProcess(int tick) {
  // Going from the back, an erased entry does not shift those still to be visited. The entry is
  // copied because it leaves the list before it is used.
  for (size_t i = _serverPredictions.size(); i-- > 0;) {
    const ServerPrediction due = _serverPredictions[i];
    const bool isAlive = due.victim && due.victim->IsAlive();
    // Only a living victim keeps its entry waiting. If it is dead or gone, the entry is dropped
    // without a kill, whatever its tick.
    if (isAlive && due.tick > tick) continue;
    _serverPredictions.erase(_serverPredictions.begin() + static_cast<std::ptrdiff_t>(i));
    if (isAlive)
      CollisionProcessor::Instance()->Kill(due.attacker, *due.victim, due.contact, due.impulse,
                                           CarHitDirection::None, due.type);
  }
}

// --- a client ---

void DestructionPredictionManager::RegisterOnClient(const schema::UPacketDestructCar& packet) {
  auto vector = [](double x, double y, double z) {
    return Vec3{static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)};
  };
  _clientInstructions.push_back({packet.tick, packet.serverId, packet.dealerServerId,
                                 vector(packet.contactX, packet.contactY, packet.contactZ),
                                 vector(packet.impulseX, packet.impulseY, packet.impulseZ),
                                 static_cast<DestructReason>(*packet.reason)});
}

void DestructionPredictionManager::ClientProcess(int tick) {
  // The list is emptied first and what is not yet due is put back in its old order. Instructions
  // that arrive while a car is being destroyed thus land in the new list and do not disturb the
  // loop.
  for (const ClientInstruction& instruction : std::exchange(_clientInstructions, {})) {
    // An instruction that comes in after its tick is carried out in the next pass.
    if (instruction.tick <= tick)
      ClientDestructCar(instruction);
    else
      _clientInstructions.push_back(instruction);
  }
}

void DestructionPredictionManager::ClientDestructCar(const ClientInstruction& instruction) {
  const DestructionNetwork& network = Upward<DestructionNetwork>::Get();
  const Ref<CarController> car = network.CarByServerId(instruction.serverId);
  if (!car || !car->Destructible()->IsAlive()) return;
  // Fetched before the damage, since the takedown below needs the participant even if the car is
  // gone by then.
  const Ref<Participant> victim = car->Player();
  if (car->CarProfile()) car->CarProfile()->SetAlive(false);

  const Ref<CarController> dealerCar = network.CarByServerId(instruction.dealerServerId);
  const Ref<DamageDealer> dealer = dealerCar ? dealerCar->Get<DamageDealer>() : nullptr;
  car->Destructible()->OnClientDamage(0, car->Destructible()->Hp(), dealer, ToDamageType(instruction.reason));
  // The attacker is looked up as a participant and not through its car, so it gets the takedown
  // even when it has no car at the moment.
  if (const Ref<Participant> attacker = network.ParticipantByServerId(instruction.dealerServerId);
      attacker && victim)
    CollisionProcessor::Instance()->TakedownByCar(*attacker, *victim);
  // Asked again, because the damage and the takedown may have removed the car or switched it off.
  if (car && car->IsActiveAndEnabled())
    car->ApplyDestruct({dealer, CarThrowProcessor::ThrowType::None, instruction.point, instruction.impulse});
}

}  // namespace zr
