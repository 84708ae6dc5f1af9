#pragma once

#include <memory>
#include <string>

#include "foundation/startup/singletons.h"
#include "race/car/controller/car_startup_rpm_manager.h"
#include "race/net/session/u_network_players.h"
#include "race/session/spawning/car_spawn_point.h"
#include "race/upward/bot_inputs.h"
#include "race/upward/network/destruction_network.h"
#include "race/upward/network/mine_network.h"

namespace zr {

class CarNetworkSerializer;
class CarSyncProtocolV2;
struct UPacketAllCarsState;
struct UPacketSpawnCar;
struct UPacketSyncPlayerCar;
namespace schema {
struct UPacketAccelerateMiniGame;
struct UPacketDestructCar;
struct UPacketRequestSpawnCar;
}  // namespace schema

// The networked cars of one race. The race server gives every player's car a sync object, announces each car and its end,
// drives the cars with their clients' inputs, and sends all their states. A client mirrors the cars, and hands inputs and
// states to their protocols and to the re-simulation. It keeps no list of its own: each network player has its sync object.
//
// Whatever a client sends counts only for the car of the connection that it came on.
class UNetworkCars : public SingletonDestructible<UNetworkCars>,
                     public BotInputs,
                     public DestructionNetwork,
                     public MineNetwork {
 public:
  using UPlayer = UNetworkPlayers::UPlayer;

  // --- settings ---
  std::string carSync = "race/net/car_sync";  // the template of the sync objects
  // A client that has been in the background for longer leaves.
  float timeoutInBackgroundInSeconds = 10, timeoutInBackgroundInSecondsAfterRaceEnd = 120;

  // --- steps, inputs and states: u_network_cars.cpp ---
  void UpdateTick(float dt);  // before the cars' ticks
  static Ref<CarSyncProtocolV2> GetCarProtocolByServerId(int serverId);
  static void SendInputToClients(const CarController& car, const CarClientInput& input);
  static void SendLaunchZone(const CarController& car,
                             LaunchZone zone);  // to the server, or from it to all clients
  void LeaveRace(std::string_view reason);      // a client gives up, after this step

  // --- new cars: u_network_cars_spawning.cpp ---
  void ServerOpponentRespawn(Participant& participant);   // its first car
  void ServerUpdateCarRespawn(Participant& participant);  // any car that it has just got
  Ref<UNetworkCarSync> InstantiateCarSync(CarController& car) const;
  static void SendServerCarSync(const UPlayer& player, int connectionId);  // negative: to all clients
  static void ServerSendRespawnBegin(const Participant& participant, int tick);
  void RequestSpawnCar(CarSpawnPoint::Type type, const std::string& carId);
  bool IsSpawningCar() const { return _isSpawningCar; }  // that request has no answer yet
  static void ResetCar(const Participant& participant, const Vec3& position, const Quat& rotation,
                       int laneIndex);
  static void CallPitStop(Participant& participant, bool spawnInBlob);

  // --- wrecks: u_network_cars_destruction.cpp ---
  void DestructCar(CarController& car, Ref<DamageDealer> dealer, DestructReason reason, const Vec3& impulse,
                   const Vec3& contactPoint, int tick) override;
  void DestructCarClient(CarController& car, Ref<DamageDealer> dealer, DestructReason reason,
                         const Vec3& impulse, const Vec3& contactPoint) override;
  void SendCarDestructionEvent(Collidable& victim, Ref<Collidable> attacker) override;

  // --- for bots, mines and the prediction of crashes ---
  void Send(CarController& bot, const CarClientInput& input) override { SendInputToClients(bot, input); }
  void SendToAllClients(const schema::UPacketSpawnMine& packet) override;
  void SendToAllClients(const schema::UPacketDespawnMine& packet) override;
  std::optional<int> ServerIdOf(const CarController& car) const override;
  Ref<Participant> ParticipantByServerId(int serverId) const override;
  Ref<CarController> CarByServerId(int serverId) const override;

  UNetworkCars();
  ~UNetworkCars() override;
  void Init() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  static Ref<CarController> CarOf(const UNetworkPlayers::UPlayerPtr& player);
  // The sync object of the player with that id, if the connection is that player's.
  static Ref<UNetworkCarSync> SyncOfSender(int serverId, int connectionId);
  static Ref<UNetworkCarSync> SyncOf(int serverId);

  void OnStartServer();
  void OnStartClient();
  void SendAllCarsIfDue();
  void OnAllCarsState(const UPacketAllCarsState& packet);
  static void ApplyLaunchZone(Ref<UNetworkCarSync> sync, const schema::UPacketAccelerateMiniGame& packet);
  void OnBackFromStandstill(float seconds);

  void ListenForSpawnsOnServer();
  void ListenForSpawnsOnClient();
  void SetupServerCarSync(UPlayer& player, CarController& car);
  void OnRequestSpawnCar(const schema::UPacketRequestSpawnCar& request, int connectionId);
  void OnClientSpawnCar(const UPacketSpawnCar& packet);
  void OnClientSyncPlayerCar(const UPacketSyncPlayerCar& packet);
  void TakeOverOurCar();
  void OnServerDestroyCar(Participant& participant);
  static void OnClientDestroyCar(int serverId);

  void OnServerDestructCar(const schema::UPacketDestructCar& report, int connectionId);
  void OnClientDestructCar(const schema::UPacketDestructCar& packet);
  void ClientDestructCar(const schema::UPacketDestructCar& packet);

  std::unique_ptr<CarNetworkSerializer> _netSerializer;
  bool _isSpawningCar = false;
  bool _isLeaving = false;
};

}  // namespace zr
