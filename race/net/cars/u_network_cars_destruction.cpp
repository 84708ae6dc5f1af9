/*
 * The race server describes a wreck in one record and sends it to all clients, and a client uses
 * the same record to report its own wreck upwards. Downwards its serverId holds the victim's
 * server id, upwards the sender's secret key. OnServerDestructCar turns a report into plain damage
 * on the server's car, while OnClientDestructCar checks a record from the server and lets its tick
 * choose between wrecking the car now and handing it to the collision prediction. The respawn tick
 * kept in the player's sync object separates reports of the present car from those of an earlier
 * one.
 */
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/prediction/collision_prediction_manager.h"
#include "race/net/cars/u_network_car_sync.h"
#include "race/net/cars/u_network_cars.h"
#include "race/net/packets/car_packets.h"
#include "race/net/transport/network_log.h"
#include "race/net/transport/u_network_manager.h"
#include "race/net/transport/u_network_packet.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "schema/types/packets.h"
#include "server/profile/owned_car.h"

// How a car becomes a wreck on all sides. The race server decides, except that a client wrecks its own car on a wall at
// once and reports it.
namespace zr {

namespace {

// Counts the wreck reports that came while the server's car had its shield up. A player's count
// starts at zero with the first such report, and nothing here lowers it again.
struct ReportedUnderShield {
  std::map<int, int> wrecks;  // by server id
};

// A negative tick makes OnClientDestructCar wreck the car without asking the prediction; zero
// counts as a real tick there.
constexpr int noDealer = -1, atOnce = -1;  // in place of a server id, and of a tick

// A dealer that is missing or belongs to no player becomes noDealer. destructTick always carries a
// usable time: for tick 250 both fields are 250, while for atOnce the tick stays -1 and
// destructTick takes the current server tick, which OnServerDestructCar compares with the respawn.
schema::UPacketDestructCar DestructionRecord(int victim, Ref<DamageDealer> dealer, DestructReason reason,
                                             const Vec3& impulse, const Vec3& point, int tick) {
  const auto dealerPlayer = dealer ? UNetworkPlayers::GetPlayerByGameObject(dealer->Object()) : nullptr;
  return {.serverId = victim,
          .dealerServerId = dealerPlayer ? dealerPlayer->serverId : noDealer,
          .reason = static_cast<int>(reason),
          .contactX = point.x,
          .contactY = point.y,
          .contactZ = point.z,
          .impulseX = impulse.x,
          .impulseY = impulse.y,
          .impulseZ = impulse.z,
          .tick = tick,
          .destructTick = tick >= 1 ? tick : UNetwork::ServerTick()};
}

// NaN fails the comparison as well as infinity does, so one test covers both. The limit also keeps
// the values well within a float, to which ClientDestructCar narrows them.
bool HasUsableVectors(const schema::UPacketDestructCar& packet) {
  constexpr double greatest = 1e7;  // metres, newton seconds
  return std::ranges::all_of(std::array{*packet.contactX, *packet.contactY, *packet.contactZ,
                                        *packet.impulseX, *packet.impulseY, *packet.impulseZ},
                             [](double value) { return std::fabs(value) < greatest; });
}

// Null when there is no collidable, when it belongs to no player, or when that player has no sync
// object at the moment.
Ref<NetworkIdentity> SyncIdentityOf(Ref<Collidable> collidable) {
  const auto player = collidable ? UNetworkPlayers::GetPlayerByGameObject(collidable->Object()) : nullptr;
  return player && player->carSync ? player->carSync->NetIdentity() : nullptr;
}

}  // namespace

// --- the race server ---

void UNetworkCars::DestructCar(CarController& car, Ref<DamageDealer> dealer, DestructReason reason,
                               const Vec3& impulse, const Vec3& contactPoint, int tick) {
  // A car without a server id can't be named to the clients, so its wreck isn't announced.
  const std::optional<int> victim = car.ServerId();
  if (!UNetwork::IsServer() || !victim) return;
  UNetworkPacket::CallThrift(DestructionRecord(*victim, dealer, reason, impulse, contactPoint, tick))
      .SendToAllClients();
  if (NetworkLog::Verbose())
    NetworkLog::Add("Server destruct car for player connection '{0}', car '{1}'", *victim, car.carBaseId);
}

// The victim must exist, but the attacker may be null, and the event then goes out with an empty
// attacker.
void UNetworkCars::SendCarDestructionEvent(Collidable& victim, Ref<Collidable> attacker) {
  if (!UNetwork::IsServer()) return;
  auto& packet = UNetworkPacket::Call<UPacketCarDestructionEvent>();
  packet.victim = SyncIdentityOf(victim);
  packet.attacker = SyncIdentityOf(attacker);
  packet.SendToAllClients();
}

// The connection decides whose car is meant, and the key in the report must be that player's. A
// report for a car that is already a wreck is dropped, so a second one changes nothing.
void UNetworkCars::OnServerDestructCar(const schema::UPacketDestructCar& report, int connectionId) {
  const auto player = UNetworkPlayers::GetPlayerByConnectionId(connectionId);
  const Ref<CarController> car = CarOf(player);
  if (!car || player->secretKey != report.serverId || !car->Destructible()->IsAlive()) return;
  // Both sides saw the same wreck, and the car has come back before this report of it came.
  if (report.destructTick < player->carSync->respawnTick) return;
  // On the client too a shield saves the car. Whoever reports its wreck all the same, again and again, would keep the race open.
  constexpr int mostWrecksUnderShield = 5;
  // The count rises only while the shield is up, because the second operand isn't evaluated
  // otherwise. Reports one to five still wreck the car below; the sixth ends the connection.
  if (car->GetCollidable()->IsShieldActive() &&
      ++WorldState<ReportedUnderShield>().wrecks[player->serverId] > mostWrecksUnderShield)
    return UNetwork::Instance().Disconnect(connectionId);
  // The dealer is the client's claim, so it counts only if it names another car that is still
  // alive here. Otherwise the wreck goes through without a dealer.
  const Ref<CarController> named = CarByServerId(report.dealerServerId);
  const bool isRival = named && named != car && named->Destructible()->IsAlive();
  NetworkLog::Add("Client request destruct car id: '{0}'", player->serverId);
  // The client has its wreck already, and would wait for ever if a shield saved the car here.
  car->Destructible()->ActivateShield(false);
  // Damage equal to the hit points left, say 340 of 340, so that the wreck takes the usual way
  // through the damage code. The shield has to be down by now.
  car->Destructible()->DoDamage(car->Destructible()->Hp(), isRival ? named->Get<DamageDealer>() : nullptr);
}

// --- a client ---

void UNetworkCars::DestructCarClient(CarController& car, Ref<DamageDealer> dealer, DestructReason reason,
                                     const Vec3& impulse, const Vec3& contactPoint) {
  // The secret key goes where the server id stands in messages to clients, and OnServerDestructCar
  // checks it there. A car that has no player, or whose player isn't known to the network, is not
  // reported.
  const auto player = car.Player() ? UNetworkPlayers::GetPlayerByParticipantId(car.Player()->id) : nullptr;
  if (!UNetwork::IsClient() || !player) return;
  UNetworkPacket::CallThrift(
      DestructionRecord(player->secretKey, dealer, reason, impulse, contactPoint, atOnce))
      .SendAsClient();
  NetworkLog::Add("Client destruct player car '{0}', id: '{1}'", car.carBaseId, player->serverId);
}

// The checks come before either branch because ClientDestructCar dereferences the car and its
// player without looking. A racer whose race has ended keeps the car as it is.
void UNetworkCars::OnClientDestructCar(const schema::UPacketDestructCar& packet) {
  const Ref<CarController> car = CarByServerId(packet.serverId);
  if (!car || car->Player()->isRaceEnded || !HasUsableVectors(packet)) return;
  if (packet.tick < 0)
    ClientDestructCar(packet);
  else if (const Ref<CollisionPredictionManager> prediction = CollisionPredictionManager::Instance())
    prediction->RegisterClientDestructionPrediction(packet);
}

// Needs a server id that leads to a car with a player. It does nothing for a car that is already
// wrecked, so the same wreck may arrive twice.
void UNetworkCars::ClientDestructCar(const schema::UPacketDestructCar& packet) {
  CarController& car = *CarByServerId(packet.serverId);
  GameplayDestructible& destructible = *car.Destructible();
  if (!destructible.IsAlive()) return;
  Participant& victim = *car.Player();
  if (car.CarProfile()) car.CarProfile()->SetAlive(false);

  const Ref<CarController> dealerCar = CarByServerId(packet.dealerServerId);
  const Ref<DamageDealer> dealer = dealerCar ? dealerCar->Get<DamageDealer>() : nullptr;
  const auto reason = static_cast<DestructReason>(*packet.reason);
  // The reason arrives as a plain number, and the cast accepts numbers that name no enumerator.
  // Turning it into text and back succeeds only for a known one; an unknown reason still wrecks
  // the car, but with ThrowType::None.
  const bool isKnownReason = ParseEnum<DestructReason>(ToText(reason)).has_value();
  destructible.OnClientDamage(0, destructible.Hp(), dealer, ToDamageType(reason));

  CollisionProcessor& collisions = *CollisionProcessor::Instance();
  // The takedown needs only the attacking participant, the effect needs the dealer's car and its
  // collidable. With neither, the car is still thrown below.
  if (const Ref<Participant> attacker = ParticipantByServerId(packet.dealerServerId))
    collisions.TakedownByCar(*attacker, victim);
  if (dealer && dealer->GetCollidable())
    collisions.DoDestructionEffect(*car.GetCollidable(), dealer->GetCollidable(), true);

  // The packet holds doubles, the game's vectors floats.
  const auto vector = [](double x, double y, double z) {
    return Vec3{static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)};
  };
  if (car.IsActiveAndEnabled())  // one without a destruction delay is gone already
    car.ApplyDestruct({dealer,
                       isKnownReason ? CarThrowProcessor::DestructReasonToThrowType(reason, dealer)
                                     : CarThrowProcessor::ThrowType::None,
                       vector(packet.contactX, packet.contactY, packet.contactZ),
                       vector(packet.impulseX, packet.impulseY, packet.impulseZ)});
  if (NetworkLog::Verbose())
    NetworkLog::Add("Client destruct car for player id '{0}', car '{1}'", *packet.serverId, car.carBaseId);
}

}  // namespace zr
