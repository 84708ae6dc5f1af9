/*
 * Prepares sets of loose pieces ahead of time and throws one set into the air at each crash.
 * Warmup copies the pieces into a free cache; SpawnFragments takes that cache through Allocate,
 * paints its chips and scatters its pieces; ResetFragments switches them off and makes the cache
 * free again. All of this shares the CrashPieces of the current world state. Create has to run
 * before SpawnFragments, which reads its tuning from the live instance, while Warmup reads the
 * prefab.
 */
#include "race/gameplay/damage/crash_controller.h"

#include <algorithm>
#include <deque>
#include <map>
#include <ranges>
#include <utility>

#include "foundation/maths/random_points.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"
#include "platform/maths/random.h"
#include "race/gameplay/collidables/contacts.h"
#include "race/upward/looks/car_paint_colors.h"

namespace zr {

namespace {

struct CrashPieces {
  Ref<CrashController> prefab, instance;
  // A cache moves between the two lists and is never in both.
  std::deque<CrashController::Cache> free, allocated;
};

std::vector<Ref<Body>> CopyPieces(const CrashController::Pieces& kind, SceneObject& root) {
  std::vector<Ref<Body>> pieces;
  // Without templates there is nothing to choose from, and the list stays empty.
  for (int i = 0; i < kind.maxCount && !kind.templates.empty(); ++i) {
    const int chosen = Random::Shared().Range(0, static_cast<int>(kind.templates.size()));
    SceneObject& piece = *Copy(kind.templates[static_cast<size_t>(chosen)], root);
    piece.SetActive(false);
    pieces.push_back(piece.Get<Body>());
  }
  return pieces;
}

// Beyond 100 m/s more pieces are asked for than there are; then all of them fly.
void Scatter(const std::vector<Ref<Body>>& pieces, const CrashController::Pieces& kind, const Vec3& position,
             float strength) {
  constexpr float explosionRadius = 2;  // metres
  auto nearCrash = [&] { return position + InsideUnitSphere() * kind.randomPositionSpread; };
  // At strength 0.5 and a drawn 80, 40 pieces fly; at strength 0 none do. The count must not be
  // negative for `take`, which the lower bound in SpawnFragments ensures.
  const int count =
      ToInt(strength * static_cast<float>(Random::Shared().Range(kind.minCount, kind.maxCount)));
  for (const Ref<Body>& piece : pieces | std::views::take(count)) {
    piece->Object().SetPosition(nearCrash());
    // Switched on before the push, since a body that is off doesn't keep a velocity.
    piece->Object().SetActive(true);
    // The centre of the explosion is a second random point, so the pieces fly apart in different
    // directions.
    piece->AddExplosion(strength * kind.additiveForce, nearCrash(), explosionRadius);
  }
}

}  // namespace

void CrashController::ValidatePrefab() {
  Ref<CrashController>& prefab = WorldState<CrashPieces>().prefab;
  if (!prefab) prefab = Resources::LoadTemplate<CrashController>("race/gameplay/crash_controller");
}

CrashController& CrashController::Create() {
  ValidatePrefab();
  CrashPieces& state = WorldState<CrashPieces>();
  state.instance = Copy(state.prefab);
  state.instance->Object().name = "__CrashController";
  return *state.instance;
}

void CrashController::Cleanup() {
  CrashPieces& state = WorldState<CrashPieces>();
  // Makes the next ValidatePrefab load the template again; `instance` stays as it is.
  state.prefab = {};
  for (std::deque<Cache>* caches : {&state.free, &state.allocated})
    for (const Cache& cache : std::exchange(*caches, {})) Destroy(cache.root);
}

void CrashController::Warmup() {
  // Removes the caches of an earlier Warmup, which would otherwise add up.
  Cleanup();
  ValidatePrefab();
  CrashPieces& state = WorldState<CrashPieces>();
  SceneObject& root = SceneObject::Create("Fragments");
  root.SetActive(false);
  Cache cache{root,
              CopyPieces(state.prefab->fragments, root),
              CopyPieces(state.prefab->paints, root),
              CopyPieces(state.prefab->sparkles, root),
              {}};

  // Chips that shared a material share one copy of it: 100 chips with 3 materials between them
  // give 3 copies. SpawnFragments then recolours just those, and the materials of the templates
  // keep their colour.
  std::map<const Material*, std::shared_ptr<Material>> copies;
  for (const Ref<Body>& chip : cache.paints) {
    Renderer& renderer = *chip->Get<Renderer>();
    const Material& shared = *renderer.MaterialAt(0);
    std::shared_ptr<Material>& copy = copies[&shared];
    if (!copy) copy = cache.paintsMaterials.emplace_back(std::make_shared<Material>(shared));
    renderer.materials = {copy};
  }
  state.free.push_back(std::move(cache));
}

const CrashController::Cache* CrashController::Allocate() {
  CrashPieces& state = WorldState<CrashPieces>();
  if (state.free.empty()) return nullptr;
  // Adding to the end of a deque leaves references to its other elements valid, so the returned
  // pointer holds until ResetFragments or Cleanup empties the list.
  state.allocated.push_back(std::move(state.free.front()));
  state.free.pop_front();
  return &state.allocated.back();
}

// A body that is switched off loses its velocity.
void CrashController::ResetFragments() {
  CrashPieces& state = WorldState<CrashPieces>();
  for (Cache& cache : std::exchange(state.allocated, {})) {
    if (!cache.root) continue;  // it went with its scene
    for (SceneObject* piece : cache.root->Children()) piece->SetActive(false);
    // The pieces stay under their root with their painted materials; the next crash sets place and
    // colour anew.
    state.free.push_back(std::move(cache));
  }
}

void CrashController::SpawnFragments(const Contact& collision, const CarController& car) {
  CrashController& tuning = *WorldState<CrashPieces>().instance;
  tuning._collision = collision;
  const Cache* cache = Allocate();
  if (!cache)
    return LogError(
        "There are no free crash pieces: ResetFragments has to take those of the last crash back");

  // 0 at 10 m/s, 1 at 100.
  const float strength = std::fmax(1, std::log10(Length(collision.relativeVelocity))) - 1;
  const Vec3 position = MeanPointOf(collision);
  for (const std::shared_ptr<Material>& paint : cache->paintsMaterials)
    paint->Set("_Color", Upward<CarPaintColors>::Get().DoorsColor(car));
  cache->root->SetActive(true);
  Scatter(cache->fragments, tuning.fragments, position, strength);
  Scatter(cache->paints, tuning.paints, position, strength);
  Scatter(cache->sparkles, tuning.sparkles, position, strength);
}

void CrashController::Pieces::Describe(FieldTable& table) {
  table.Field("minCount", &Pieces::minCount).Field("maxCount", &Pieces::maxCount);
  table.Field("randomPositionSpread", &Pieces::randomPositionSpread)
      .Field("additiveForce", &Pieces::additiveForce);
  table.Field("templates", &Pieces::templates);
}

void CrashController::Describe(FieldTable& table) {
  table.Field("fragments", &CrashController::fragments)
      .Field("paints", &CrashController::paints)
      .Field("sparkles", &CrashController::sparkles);
}
template struct Registered<CrashController>;

}  // namespace zr
