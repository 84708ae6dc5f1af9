#pragma once

#include <vector>

#include "foundation/startup/singletons.h"

namespace zr {

class BoxCollider;
class CarPhysics;
class Collidable;

// Measures how deep the bodies of registered pairs of cars stand in each other. Moves nothing: for whoever looks on.
class CarPenetrationAvoider : public SingletonDestructible<CarPenetrationAvoider> {
 public:
  struct Entry {
    Ref<CarPhysics> car1, car2;
    Ref<BoxCollider> box1, box2;
    Vec2 depth;  // metres along the first car's right and forward axes; zero while they stand apart
  };

  float penetrationThreshold = 0.2f;  // metres around the first car's body that also count

  void Add(const Collidable& a, const Collidable& b);  // once for each pair, in whichever order
  void Remove(const Collidable& a, const Collidable& b);
  void UpdateTick();
  const std::vector<Entry>& Entries() const { return _entries; }
  static bool IsInitializeOnServer() { return true; }

  void OnStep() override { UpdateTick(); }
  static void Describe(FieldTable& table);

 private:
  std::vector<Entry>::iterator Find(const Collidable& a, const Collidable& b);
  Vec2 Measure(const Entry& entry) const;

  std::vector<Entry> _entries;
};

}  // namespace zr
