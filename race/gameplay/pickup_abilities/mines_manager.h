#pragma once

#include <vector>

#include "foundation/startup/singletons.h"
#include "race/gameplay/pickup_abilities/mine.h"

namespace zr {

namespace schema {
struct UPacketDespawnMine;
struct UPacketSpawnMine;
}  // namespace schema

// Keeps the mines that lie on the track. They are made offline and on the race server, which tells its clients of each
// one that comes or goes.
class MinesManager : public SingletonDestructible<MinesManager> {
 public:
  Ref<Mine> minePrefab;

  void SpawnMine(const CarController& car);  // on the road below it; nothing on a client
  void DestroyMine(int index);
  // To the nearest mine ahead of the car that is neither its own nor its team's; the largest float without one.
  float DistanceToClosestSqr(const CarController& car) const;
  const std::vector<Ref<Mine>>& ActiveMines() const { return _activeMines; }

  void ProcessSpawnMinePacket(const schema::UPacketSpawnMine& packet);
  void ProcessDespawnMinePacket(const schema::UPacketDespawnMine& packet);

  static void Describe(FieldTable& table);

 private:
  void SpawnMineInternal(int index, const Vec3& position, const Quat& rotation, Ref<Participant> owner);

  int _counter = 0;  // the next index
  std::vector<Ref<Mine>> _activeMines;
};

}  // namespace zr
