#pragma once

#include <memory>
#include <vector>

#include "platform/physics/physics.h"

namespace zr {

class CarController;
class Material;

// Scatters body fragments, paint chips and sparkles at a crash, the more and the harder the faster it was. The pieces
// are copied in advance by Warmup, and a crash only places and pushes them. The tuning stands on the template
// "CrashController".
class CrashController : public Component {
 public:
  // One kind of pieces.
  struct Pieces {
    int minCount = 50, maxCount = 100;        // at 100 m/s; a cache holds the most
    float randomPositionSpread = 0.75f;       // metres
    float additiveForce = 1000;               // newtons for one step, at 100 m/s
    std::vector<Ref<SceneObject>> templates;  // each with a body
    static void Describe(FieldTable& table);
  };

  // The pieces for one crash.
  struct Cache {
    Ref<SceneObject> root;
    std::vector<Ref<Body>> fragments, paints, sparkles;
    std::vector<std::shared_ptr<Material>> paintsMaterials;  // its own copies
  };

  Pieces fragments, paints, sparkles;

  static void ValidatePrefab();
  static CrashController& Create();  // the live one, through which pieces are scattered
  static void Warmup();              // leaves exactly one free cache
  static void Cleanup();
  static const Cache* Allocate();  // null when none is free
  static void ResetFragments();    // takes all pieces back, and frees their caches
  static void SpawnFragments(const Contact& collision, const CarController& car);

  const Contact& Collision() const { return _collision; }  // of the last crash

  static void Describe(FieldTable& table);

 private:
  Contact _collision;
};

}  // namespace zr
