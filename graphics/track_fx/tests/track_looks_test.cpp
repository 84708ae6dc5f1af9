/*
 * Checks the track's effects in two ways: some tests step a world and read back values such as
 * shader parameters, forces and mesh sizes, while the drawn ones also look at the pixels on the
 * screen. The tests fix the number of frames they run, and often the step too, because the
 * expected numbers follow from the time that has passed. The last test runs a race session, so
 * that a real car meets the props.
 */
#include <algorithm>

#include "graphics/track_fx/behaviours/bouncing_obstacle.h"
#include "graphics/track_fx/behaviours/rotations.h"
#include "graphics/track_fx/materials/material_animations.h"
#include "graphics/track_fx/materials/texture_processor.h"
#include "graphics/track_fx/snow/snowflake_mesh_generator.h"
#include "graphics/track_fx/snow/snowflakes.h"
#include "graphics/track_fx/snow/weather_shelter.h"
#include "graphics/track_fx/water/planar_water.h"
#include "platform/physics/physics.h"
#include "race/tests/session_test.h"
#include "rendering/quality/quality_profile.h"
#include "rendering/screen_effects/full_screen_fx.h"
#include "rendering/screen_effects/random_quads.h"
#include "testing/drawn_test.h"

namespace zr {
namespace {

using TrackLooks = WorldTest;
using DrawnTrackLooks = DrawnTest;

TEST_F(TrackLooks, SnowMeshesFitShortIndicesAndRepeat) {
  // 20000 flakes don't fit the 65536 vertices that a short index can reach. At 4 vertices a flake
  // the mesh stops at 16383 flakes, or 65532 vertices; at 8 it stops at 8191 flakes, or 65528.
  for (const auto& [isSimple, vertices] : {std::pair{true, 65532u}, {false, 65528u}}) {
    SnowflakeMeshGenerator one, other;
    one.settings = other.settings = {.seed = 7, .count = 20000, .simpleMesh = isSimple};
    EXPECT_EQ(one.GetMesh()->vertices.size(), vertices);
    // Two generators with the same seed must give the same snow.
    EXPECT_TRUE(one.GetMesh()->vertices == other.GetMesh()->vertices);
    EXPECT_EQ(one.GetMesh()->vertices[0].uv, (Vec2{-1, 1}));
    // A simple flake takes 6 indices, so 16383 * 6 = 98298; the other kind takes 18, so 8191 * 18
    // = 147438.
    EXPECT_EQ(one.GetMesh()->indices.size(), vertices / (isSimple ? 4 : 8) * (isSimple ? 6 : 18));
  }
}

TEST_F(DrawnTrackLooks, SnowFallsOnlyWithEffects) {
  const auto showsFlakes = [this] {
    Frames(2);
    // Red is the lowest byte of a pixel, so one pixel with red above 60 is enough to count as
    // snow.
    return std::ranges::any_of(Device::ReadScreen()->pixels,
                               [](uint32_t pixel) { return (pixel & 0xFF) > 60; });
  };
  ZRQualitySettings::Profile{.resolutionMultiplier = 1, .useVfx = true}.Apply();
  Copy(Resources::LoadTemplate("cities/beijing/snow"));
  EXPECT_TRUE(showsFlakes());
  // This profile leaves useVfx at its default, and applying it must switch off the snow that is
  // already falling.
  ZRQualitySettings::Profile{.resolutionMultiplier = 1}.Apply();
  EXPECT_FALSE(showsFlakes());
}

TEST_F(DrawnTrackLooks, NoSnowFallsUnderRoofsThatOverlap) {
  ZRQualitySettings::Profile{.resolutionMultiplier = 1, .useVfx = true}.Apply();
  const Ref<Snowflakes> snow =
      Copy(Resources::LoadTemplate("cities/beijing/snow"))->GetInChildren<Snowflakes>();
  // The roofs reach from -0.5 to 0.5 and from 0.3 to 1.3 along z, so they share the stretch from
  // 0.3 to 0.5.
  for (const float z : {0.0f, 0.8f})
    SceneObject::Create("roof").Add<WeatherShelter>().Object().SetPosition({0, 0, z});
  // The step from 0.4 to 0.8 leaves the first roof but not the second, so the snow must stay away;
  // at 2 the camera is under neither and the full intensity returns.
  for (const auto& [z, intensity] : {std::pair{0.0f, 0.0f}, {0.4f, 0.0f}, {0.8f, 0.0f}, {2.0f, 1.0f}}) {
    camera.Object().SetPosition({0, 0, z});
    Frames(1);
    EXPECT_EQ(snow->intensity, intensity) << z;
  }
}

TEST_F(DrawnTrackLooks, RandomQuadsRunUntilTheirTimeAndStartAnew) {
  // Playing must do no harm while no controller exists.
  CameraRandomQuadsController::Play();  // there is none yet
  const Ref<MeshRenderer> quads = Copy(Resources::LoadTemplate<MeshRenderer>("effects/random_quads"));
  EXPECT_FALSE(quads->IsEnabled());
  Resources::Load<FullScreenFX>("effects/gate_flash")->Play();
  Frames(11);
  EXPECT_TRUE(std::ranges::any_of(Device::ReadScreen()->pixels,
                                  [](uint32_t pixel) { return (pixel & 0xFF0000) != 0; }));
  EXPECT_TRUE(Resembles(Shown(), colors::black));

  CameraRandomQuadsController::Play(std::make_shared<RandomQuadsSettings>());
  // After 39 steps of 0.1 s the quads still run, and after two more, at 4.1 s, they have switched
  // themselves off.
  Frames(39, 0.1);
  EXPECT_NEAR(quads->properties.GetNumber("_T"), 2.9f, 0.01f);
  EXPECT_TRUE(quads->IsEnabled());
  Frames(2, 0.1);
  EXPECT_FALSE(quads->IsEnabled());
  EXPECT_FLOAT_EQ(RandomQuadsSettings::GenerateColor({1, 1, 1, 1.5f}).a, 0.02627451f);
}

TEST_F(TrackLooks, WaterSendsItsWavesAndDropsOnlyItsOwnMesh) {
  MeshRenderer& renderer = SceneObject::Create("water").Add<MeshRenderer>();
  PlanarWater& water = renderer.Object().Add<PlanarWater>();
  // The default wave goes forward with a length of 4 texels: 128 / 4 = 32 repeats along y, and
  // sqrt(9.8 * 2 * pi * 32) / (2 * pi) = 7.0648 turns a second.
  ExpectVector(water.HeightMapMaterial()->Get("WaveDesc0"), {0, 32, 7.0648f, 0});
  // A lone wave has the whole share, whatever its amplitude.
  ExpectVector(water.HeightMapMaterial()->Get("Amps0"), {1, 0, 0, 0});
  EXPECT_EQ(renderer.mesh->vertices.size(), 33u * 33u);
  Frames(10);
  // The wave has run for 0.2 s, longer than its period of 1 / 7.0648 = 0.1415 s, so one period has
  // been taken off and about 0.058 s are left.
  EXPECT_NEAR(water.HeightMapMaterial()->GetNumber("Time0"), 0.2f - 1 / 7.0648f, 1e-3f);
  water.SetEnabled(false);
  EXPECT_FALSE(renderer.mesh);

  // A mesh without the water's own name counts as foreign and must outlive the disabling below.
  renderer.mesh = std::make_shared<Mesh>();
  // One wave more than the eight that fit must be reported once and cut, not written past the
  // arrays.
  water.waveDesc.resize(9);
  water.SetEnabled(true);
  EXPECT_EQ(log.Take("has 9 waves"), 1);
  water.SetEnabled(false);
  EXPECT_TRUE(renderer.mesh);
}

TEST_F(TrackLooks, AnimationsWriteIntoSharedMaterials) {
  Copy(Resources::LoadTemplate("cities/common/animated_signs"));
  Frames(25, 0.1);
  EXPECT_TRUE(Resembles(Resources::Load<Material>("materials/city/neon")->MainColor(), {0.63f, 0.47f, 1}));
  ExpectVector(Resources::Load<Material>("materials/city/screen")->Get("uvOffset"), {0.625f, 0.125f, 0, 0});
}

TEST_F(TrackLooks, TextureStepsRunInTheOrderOfTheirQueue) {
  const auto process = [](const TextureProcessor& processor) {
    Texture input(1, 1), output;
    input.pixels = {PackColor({0.2f, 0.5f, 0.8f, 1})};
    processor.FillTexture(input, output);
    return UnpackColor(output.pixels.at(0));
  };
  TextureProcessor processor;
  TextureProcessor::Adjustments& adjustments = processor.adjustments.emplace_back();
  EXPECT_TRUE(Resembles(process(processor), {0.2f, 0.5f, 0.8f}, 0.01f));
  TextureProcessor::Levels& levels = processor.levels.emplace_back();
  // The levels come first by their queue: 0.2, 0.5 and 0.8 spread to 0, 0.5 and 1, and the
  // brightness halves them. In the other order green would end near 0.08 instead of 0.25.
  levels.inputMin = 0.2f, levels.inputMax = 0.8f, levels.queue = 2;
  adjustments.brightness = 0.5f, adjustments.queue = 5;
  EXPECT_TRUE(Resembles(process(processor), {0, 0.25f, 0.5f}, 0.01f));
  // Green and blue now skip the levels and are only halved, to 0.25 and 0.4.
  levels.target = TextureProcessor::Target::R;
  EXPECT_TRUE(Resembles(process(processor), {0.16f, 0.25f, 0.4f}, 0.01f));
  adjustments.saturation = 0;
  processor.generateAlpha = {true, {1, 0, 0, 0.1f}};
  // The grey is the plain mean of the last result: (0.16 + 0.25 + 0.4) / 3 = 0.27.
  EXPECT_TRUE(Resembles(process(processor), {0.27f, 0.27f, 0.27f}, 0.01f));
  // Alpha comes from the input's red, 0.2 * 1 + 0.1 = 0.3; the grey result would have given 0.37.
  EXPECT_NEAR(process(processor).a, 0.3f, 0.01f);

  const auto rim = Resources::Load<Texture>("processed/cities/tokyo/blossom_rim");
  EXPECT_TRUE(Resembles(UnpackColor(rim->pixels.front()), {0.45f, 0.4f, 0}, 0.01f));
  EXPECT_TRUE(Resembles(UnpackColor(rim->pixels.back()), colors::green, 0.01f));
}

TEST_F(TrackLooks, BouncesGrowWeakerAndRotationsAreKept) {
  SceneObject& ball = SceneObject::Create("ball");
  ball.Add<Body>().useGravity = false;
  // The ball sleeps while it is set up, since the force is filled from maxForce when it becomes
  // active.
  ball.SetActive(false);
  BouncingObstacle& bouncing = ball.Add<BouncingObstacle>();
  bouncing.maxForce = 10, bouncing.forceConsumption = 4;
  ball.SetActive(true);
  SceneObject& dust = SceneObject::Create("dust", ball);
  dust.Add<PreserveRotationAfterEnabled>();
  Frames(1);
  // Each contact takes 4 off the force, and the step from 2 stops at 0 instead of going negative.
  for (float force : {10, 6, 2, 0, 0}) {
    EXPECT_EQ(bouncing.Force(), force);
    bouncing.OnContactBegin({});
  }
  ball.SetRotation(Quat::Euler(0, 90, 0));
  Frames(1);
  // The contacts pushed with 10 + 6 + 2 = 18 in all. Gravity is off, so one step of that force is
  // the whole upward speed.
  EXPECT_NEAR(bouncing.rigidbody->Velocity().y, 18 * frameSeconds, 1e-3f);
  // The ball has turned by 90 degrees, yet its child must not turn with it.
  EXPECT_LT(Angle(dust.Rotation(), Quat()), 0.1f);
  ball.SetActive(false);  // as its pool does between two flights
  ball.SetActive(true);
  EXPECT_EQ(bouncing.Force(), 10);
}

TEST_F(DrawnTrackLooks, AShineMovesOverASpinningImage) {
  Copy(Resources::LoadTemplate("track/spinning_sign"))->SetPosition({0, -5.4f, 5});
  Frames(2);
  EXPECT_GT(Shown().b, 0.7f);  // the band lies on the golden star's middle while that faces the camera
  Frames(14);
  EXPECT_TRUE(Resembles(Shown(), {1, 0.75f, 0.13f}, 0.2f));
}

using TrackProps = SessionTest;

TEST_F(TrackProps, SwingWithTheFirstCarAndFlyOffIt) {
  Definition("finish_first")->withoutOpponents = true;
  Start("finish_first");
  RunUntil(1);
  const SceneObject& car = PlayerContext::Car()->Object();
  const Ref<SceneObject> pennant = Copy(Resources::LoadTemplate("race/props/pennant"));
  pennant->SetPosition(car.Position() + Vec3{9, 0, 6});
  Copy(Resources::LoadTemplate("race/props/ball"))->SetPosition(car.Position() + car.Forward() * 6);
  RunUntil(2);
  EXPECT_LT(Angle(pennant->Find("flag")->Rotation(), Quat()), 20);
  EXPECT_FALSE(pennant->Get<Collider>()->IsEnabled());
  const Ref<BouncingObstacle> ball = world.FindAny<BouncingObstacle>();
  ASSERT_TRUE(ball);
  // The force drops below its maximum with a contact, so this waits for the car to hit the ball.
  EXPECT_TRUE(FramesUntil([&] { return ball->Force() < ball->maxForce; }, 4));
}

}  // namespace
}  // namespace zr
