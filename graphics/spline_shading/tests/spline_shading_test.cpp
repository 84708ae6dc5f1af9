/*
 * Checks spline shading from its arithmetic up to a running race. The first test fills the shading
 * and the colour settings by hand and compares the results with worked values. The second starts
 * one race and uses it for the baked data, the car's materials, instanced props, chunk visibility
 * and the performance report. Its order matters, as the last step destroys the shading that the
 * earlier ones read.
 */
#include <set>

#include "foundation/dev/performance_report.h"
#include "foundation/upward/performance_report_facts.h"
#include "graphics/car_factory/car_templates.h"
#include "graphics/scenery/roadside.h"
#include "graphics/spline_shading/spline_shading_controller.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/obstacles/obstacle_manager.h"
#include "race/tests/session_test.h"
#include "rendering/instancing/instancing_renderer.h"
#include "rendering/location/location_render_settings.h"
#include "rendering/spline_shading/segment_shading.h"
#include "rendering/visibility/chunk_visibility.h"
#include "testing/drawn_test.h"

namespace zr {
namespace {

using SplineShading = SessionTest;

TEST_F(SplineShading, SamplesBlendAndStopAtTheEdges) {
  SegmentShading shading;
  shading.length = 10;
  // Red is in the lowest byte. The light goes from red to black along the first line and from
  // green to blue along the second.
  shading.splines = {{{0xFF, 0}, {0, 0}}, {{0xFF00, 0xFF0000}, {0, 0xFFFFFF}}};
  EXPECT_TRUE(Resembles(shading.SampleColors(-5, -1).light, colors::red, 1e-3f));
  EXPECT_TRUE(Resembles(shading.SampleColors(99, 1.7f).light, colors::blue, 1e-3f));
  // A quarter of the way along, the first line has 0.75 red, and the second 0.75 green and 0.25
  // blue. Halfway between the lines each of these counts half.
  EXPECT_TRUE(Resembles(shading.SampleColors(2.5f, 0.5f).light, {0.375f, 0.375f, 0.125f}, 1e-3f));

  SplineShadingColorSettings settings{.bleedBounceToTop = 0.5f, .onFlyBottomColor = colors::blue};
  settings.Initialize();
  const Color grey{0.5f, 0.5f, 0.5f, 1};
  EXPECT_TRUE(Resembles(settings.GetColors(grey, colors::red, Vec3::Up(), 0).top, {1, 0.5f, 0.5f}, 1e-3f));
  // The last argument is the share of being in the air; at 1 the bottom is wholly
  // onFlyBottomColor.
  EXPECT_TRUE(Resembles(settings.GetColors(grey, colors::red, Vec3::Up(), 1).bottom, colors::blue, 1e-3f));
}

TEST_F(SplineShading, TheRaceSceneIsBakedChunkedAndInstanced) {
  // Both calls come before Start, so that they are in force when the scene is created.
  Roadside::BuildAlsoUndrawn();
  CarTemplates::DressUndrawnCars();
  Start("race_cup");
  RunUntil(1);
  // A set keeps each packed colour once, so its size is the number of different lights along the
  // first lines of all segments.
  std::set<uint32_t> lights;
  for (const Ref<SegmentShading>& shading : world.FindAll<SegmentShading>())
    lights.insert(shading->splines[0].light.begin(), shading->splines[0].light.end());
  EXPECT_EQ(lights.size(), 2u);                                                      // sun and shade
  EXPECT_NEAR(SegmentShading::Of(1)->SampleColors(20, 0.5f).albedo.g, 0.35f, 0.1f);  // asphalt

  const Ref<SplineShadingController> car = world.FindAny<SplineShadingController>();
  const auto paint = car->Object().Find("geometry")->GetInChildren<MeshRenderer>()->MaterialAt(0);
  EXPECT_GT(paint->GetColor("_TopMinusCenterAmbient").g, 0.05f);
  // The asset still has its default colour although the car's paint has a gradient, so the
  // controller wrote to a clone.
  EXPECT_EQ(Resources::Load<Material>("materials/cars/body")->GetColor("_CenterAmbient"), Color());

  const Ref<InstancingRenderer> prop = world.FindAny<InstancingRenderer>();
  EXPECT_TRUE(prop->IsValid() && prop->Source().isBatched);
  EXPECT_TRUE(std::ranges::any_of(world.FindAll<InstancingRenderer>(),
                                  [](const auto& instance) { return instance->color != Color(); }));
  SimpleObstacleTrigger& cone = *world.FindAny<SimpleObstacleTrigger>();
  ObstacleManager::Instance()->ActivateTrigger(cone, *car->Get<CarController>());
  const SceneObject& flying = world.FindAny<SimpleObstacleActive>()->Object();
  // The piece that flies off must look like the cone it replaces, so it carries the same instance
  // colour.
  EXPECT_EQ(flying.GetInChildren<InstancingRenderer>()->color,
            cone.Object().GetInChildren<InstancingRenderer>(true)->color);
  // At least one chunk must be hidden. This also fails if there are no chunks, as all_of is true
  // for an empty range.
  EXPECT_FALSE(std::ranges::all_of(world.FindAll<ChunkVisibility>(),
                                   [](const auto& chunk) { return chunk->IsVisible(); }));

  PerformanceReport report;
  Upward<PerformanceReportFacts>::Get().FillIn(report);
  EXPECT_EQ(report.trackCodeName, track);
  EXPECT_GT(report.opponentsCount, 0);

  // The controllers lose the shading they remembered. Two frames with several cars must still give
  // a single warning, because the first car to notice turns the shared setting off.
  for (const Ref<SegmentShading>& shading : world.FindAll<SegmentShading>()) DestroyNow(shading);
  Frames(2);
  EXPECT_EQ(log.Take("Spline shading isn't baked in this scene"), 1);
  EXPECT_FALSE(LocationRenderSettings::Instance()->splineBasedShadingEnabled);
}

}  // namespace
}  // namespace zr
