/*
 * Checks the finished content of the car factory against what the rest of the game asks of it:
 * catalogue entries, templates with their locators, triangle budgets, bounds and rims. The first
 * three tests go through the real models or rims, so new content is covered without a change here.
 * The last needs no world and checks how the text of a part line is read.
 */
#include <set>

#include "graphics/car_factory/car_design.h"
#include "graphics/car_factory/car_templates.h"
#include "graphics/car_look/car_compact_mesh.h"
#include "graphics/car_look/wheels/car_rims.h"
#include "graphics/car_look/wheels/car_wheels.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "race/car/controller/car_controller.h"
#include "race/session/participants/opponent_car_matching_settings.h"
#include "server/cars/car_info.h"
#include "testing/world_test.h"

namespace zr {

namespace {

using CarFactory = WorldTest;

TEST_F(CarFactory, EverySkinIsInTheCatalogueAndDrivesWithItsLocators) {
  std::set<schema::CarModel> playable;
  for (const std::string& model : CarDesign::Models())
    for (const CarDesign::Skin& skin : CarDesign::Find(model)->skins) {
      SCOPED_TRACE(ToText(skin.baseId));
      const CarInfo::DataPtr entry = CarInfo::GetDataById(skin.baseId);
      // Asserted, not expected, because the lines below dereference the entry, and the template
      // after it.
      ASSERT_TRUE(entry);
      const Ref<CarController> car = Resources::LoadTemplate<CarController>(entry->prefab);
      ASSERT_TRUE(car);
      EXPECT_EQ(car->carBaseId, skin.baseId);
      // A car that nobody can play needs an entry and a template with the right id, but no
      // locators.
      if (!entry->isPlayable) continue;
      // Several skins may share a model, and the set counts it once.
      playable.insert(entry->model);
      for (const std::string locator : {"nitro", "collect_nitro", "shield", "trail_small", "trail_large"})
        EXPECT_TRUE(car->Object().Find("geometry/vfx_" + locator)) << locator;
    }
  EXPECT_GE(playable.size(), 20u);
  // The id that opponent matching keeps for errors has to lead to a real car as well.
  EXPECT_TRUE(CarInfo::GetDataById(OpponentCarMatchingSettings::errorBaseId));
}

// The budgets hold for the whole car, summed over all its renderers, and a car that just reaches
// one fails.
TEST_F(CarFactory, EveryModelStaysWithinItsTrianglesAndHasTheBoundsOfItsHull) {
  constexpr size_t mostNear = 10000, mostFar = 2600;
  for (const std::string& model : CarDesign::Models()) {
    SCOPED_TRACE(model);
    const Ref<SceneObject> car = Copy(CarTemplates::LoadLook("cars/" + model));
    size_t near = 0, far = 0;
    for (const Ref<MeshRenderer>& renderer : car->GetAllInChildren<MeshRenderer>()) {
      near += renderer->mesh->indices.size() / 3;
      far += renderer->mesh->Coarse().indices.size() / 3;
    }
    EXPECT_LT(near, mostNear);
    EXPECT_LT(far, mostFar);
    // Race server and clients derive the same colliders from these.
    EXPECT_EQ(car->Find("geometry/carbody/body")->Get<MeshRenderer>()->LocalBounds(),
              Resources::Load<Mesh>("cars/" + model + "/hull")->LocalBounds());
  }
}

// True asks for the coarse variant, which needs strictly fewer indices than the fine one.
TEST_F(CarFactory, EveryListedRimLoadsInBothVariants) {
  for (const CarRimItem& rim : CarRimsLibrary::Instance().Rims())
    EXPECT_LT(CarRimsLibrary::Load(rim.rimId, true)->mesh->indices.size(),
              CarRimsLibrary::Load(rim.rimId, false)->mesh->indices.size());
  // An unknown rim gives an empty result and a logged message instead of a crash.
  EXPECT_FALSE(CarRimsLibrary::Load("Square", true));
  EXPECT_TRUE(log.Take("Failed to load rim: Square"));
  log.Take("is missing");
}

TEST(CarPart, LinesAreReadOrRefused) {
  const std::optional<CarPart> part =
      CarPart::Parse("lamp  Rear 0.5 -1 size 0.2 times 2 step 0 0.25 in Tail single");
  ASSERT_TRUE(part);
  // One number sets only the first size, and the others stay 1.
  EXPECT_EQ(part->size, (Vec3{0.2f, 1, 1}));
  EXPECT_EQ(part->surface, CarSurface::Tail);
  // The second repeat is one step on: -1 + 0.25 = -0.75.
  EXPECT_EQ(part->Repeated().at(1).at, (Vec3{0.5f, -0.75f, 0}));
  // In turn: no name, an unknown view, no surface after `in`, an unknown surface, and a number too
  // many.
  for (const char* line : {"", "lamp Below 1", "lamp in", "lamp in Gold", "lamp size 1 2 3 4"})
    EXPECT_FALSE(CarPart::Parse(line)) << line;
}

}  // namespace

}  // namespace zr
