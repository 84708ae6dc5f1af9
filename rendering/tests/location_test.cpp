/*
 * Checks what gives a location its look: fog, blended volumes, highlights, god rays, caustics,
 * light probes and reflections, along with the colour and mesh helpers beneath them. Most tests
 * use the post-processor and the location of their fixture, change settings, and then read either
 * the shader globals or the pixels of a drawn frame. Several also check the way back: once a
 * component is disabled or destroyed, the values it gave the shaders must be gone or replaced by
 * those of the one before.
 */
#include "platform/content/field_io.h"
#include "platform/drawing/light.h"
#include "platform/drawing/textures/cubemap.h"
#include "platform/physics/physics.h"
#include "rendering/atmosphere/godrays.h"
#include "rendering/atmosphere/godrays_settings.h"
#include "rendering/atmosphere/underwater_controller.h"
#include "rendering/location/render_settings_volume_controller.h"
#include "rendering/materials/colors.h"
#include "rendering/materials/material_setuper.h"
#include "rendering/meshes/dynamic_mesh.h"
#include "rendering/reflections/planar_reflection_renderer.h"
#include "rendering/reflections/planar_reflection_volume.h"
#include "rendering/screen_effects/full_screen_fx.h"
#include "rendering/spline_shading/light_probe_drawer.h"
#include "rendering/tests/post_processed_test.h"

namespace zr {
namespace {

TEST_F(PostProcessed, TheNewestLocationGivesTheShadersTheirFog) {
  location.fogEnabled = true;
  location.linearFogStart = 10;
  location.linearFogEnd = 110;
  location.Init();
  ExpectVector(Shader::Globals().Get("global_RoadSpecularIntensityConst"), {0.69f, 1.334f, 0.276f, -0.15f});
  LocationRenderSettings& other = SceneObject::Create("other").Add<LocationRenderSettings>();
  // The newer location has taken over with its fog off, so all four numbers are 0. Disabling it
  // gives the shaders back the values of the first.
  ExpectVector(Shader::Globals().Get("global_FogParams"), {});
  other.SetEnabled(false);
  // The first two numbers turn a distance into a share of fog: 1 / (110 - 10) = 0.01 and -10 / 100
  // = -0.1, so a distance of 10 gives 0 and one of 110 gives 1.
  ExpectVector(Shader::Globals().Get("global_FogParams"), {0.01f, -0.1f, 1, 0});

  // Start and end are now both 10, which would make the division above one by zero. Something 20
  // away must still vanish in the green of the fog.
  location.linearFogEnd = 10;
  location.fogColor = colors::green;
  location.Init();
  AddSquare({0, 0, 20}, 9, colors::red).materials.clear();
  Frames(1);
  EXPECT_TRUE(Resembles(Shown(), colors::green, 0.1f));
  location.SetEnabled(false);
  // With no location left the value is removed, not just set to zero.
  EXPECT_FALSE(Shader::Globals().Find("global_FogParams"));
}

TEST_F(PostProcessed, VolumesAndTimedLooksBlendByWeightAndRestore) {
  const auto addVolume = [](float x, float bloom) -> ControllableEffectBase& {
    RenderSettingsVolume& volume = SceneObject::Create("volume").Add<RenderSettingsVolume>();
    volume.Object().SetPosition({x, 0, 0});
    volume.data.bloomIntensity = bloom;
    return *volume.data.customEffects.emplace_back(volume.Object().Add<ControllableEffectBase>());
  };
  const ControllableEffectBase &first = addVolume(-0.35f, 10), &second = addVolume(0.3f, 100);
  RenderSettingsVolumeController::Reset();
  const auto expectAt = [&](float x, const Vec4& bloomAndIntensities) {
    RenderSettingsVolumeController::Update({x, 0, 0});
    ExpectVector({post.Context().bloomIntensity, first.intensity, second.intensity, 0}, bloomAndIntensities);
  };
  // The expected weights fit 1 - 2 * distance: the volume at -0.35 gets 0.3 and the one at 0.3
  // gets 0.4. The 0.3 that remains goes to the plain bloom of 1, so the sum is 0.3 * 1 + 0.3 * 10
  // + 0.4 * 100 = 43.3.
  expectAt(0, {0.3f + 3 + 40, 0.3f, 0.4f, 0});
  // At a distance of 0.45 the first volume has a weight of 0.1: 0.9 * 1 + 0.1 * 10 = 1.9. The
  // second is out of reach.
  expectAt(-0.8f, {1.9f, 0.1f, 0, 0});
  expectAt(5, {1, 0, 0, 0});

  FullScreenFX effect;
  effect.renderSettings = std::make_shared<CameraFXRenderSettings>();
  effect.renderSettings->intensityCurve = Curve::Linear(0, 1, 0.1f, 1);
  effect.renderSettings->data.bloomIntensity = 4;
  effect.Play();
  // In the middle of the second volume both it and the playing effect have a weight of 1. Together
  // that is more than 1, so each gets half: 0.5 * 100 + 0.5 * 4 = 52, with nothing left for the
  // plain bloom.
  expectAt(0.3f, {52, 0, 0.5f, 0});
  // These frames outlast the effect's curve of 0.1, after which the plain values must be back.
  Frames(6);
  expectAt(5, {1, 0, 0, 0});
}

TEST_F(PostProcessed, SetupersShareHighlightsAndChangeOnlyTheirCopies) {
  location.lightSource1 = SceneObject::Create("light").Add<Light>();  // shines forward
  location.lightSource1->color = colors::red;
  SpecularCubemapGenerator::Instance().SetRenderSettings(location, true);
  const std::shared_ptr<Material> shared = Resources::Load<Material>("materials/stage");
  const auto asset = std::make_shared<MaterialSetuperAsset>();
  const auto addShiny = [&]() -> MeshRenderer& {
    MeshRenderer& square = AddSquare({}, 1);
    // The square stays inactive while its components are added and set, so that they start with
    // the asset and the target material in place.
    square.Object().SetActive(false);
    square.materials = {shared, shared};
    MaterialSetuper& setuper = square.Object().Add<MaterialSetuper>();
    setuper.asset = asset;
    setuper.SetTargetMaterial(shared);
    square.Object().Add<MaterialInstanceCreator>();
    square.Object().SetActive(true);
    return square;
  };
  MeshRenderer &first = addShiny(), &second = addShiny();
  // Both slots held the same shared material and must get the same copy. The shared one itself
  // stays without a cubemap.
  EXPECT_EQ(first.materials[0], first.materials[1]);
  EXPECT_EQ(first.materials[0]->MainColor(), shared->MainColor());
  EXPECT_FALSE(shared->Find("_SpecularCubemap"));
  ExpectVector(first.materials[0]->Get("_FresnelConstants"), {0.75f, 0.25f, 1, 0.25f});

  const auto highlight =
      std::dynamic_pointer_cast<Cubemap>(first.materials[0]->GetTexture("_SpecularCubemap"));
  ASSERT_TRUE(highlight);
  // The pixel in row size / 2 and column size / 2: for a size of 8 that is 8 * 9 / 2 = 36 = 4 * 8
  // + 4.
  const size_t middle = static_cast<size_t>(highlight->Size() * (highlight->Size() + 1) / 2);
  // The light shines along +z, so it is seen when looking towards -z, which is face 5. The
  // opposite face stays empty.
  EXPECT_TRUE(Resembles(UnpackColor(highlight->Face(5)[middle]), colors::red));
  EXPECT_EQ(highlight->Face(4)[middle], 0);
  // The second square still uses the cubemap, so the third must be given the same one.
  DestroyNow(first.Object());
  MeshRenderer& third = addShiny();
  EXPECT_EQ(third.materials[0]->GetTexture("_SpecularCubemap"), highlight);
  DestroyNow(second.Object());
  DestroyNow(third.Object());
  // `highlight` keeps the old cubemap in memory, so a new one can't turn up at its address. It
  // also means that the cache has to let go when the last square is gone, although the cubemap
  // itself still lives.
  EXPECT_NE(addShiny().materials[0]->GetTexture("_SpecularCubemap"), highlight);
}

TEST_F(WorldTest, AHighlightNeedsALocation) {
  using Table = SpecularCubemapGenerator::TableFunction;
  EXPECT_EQ(Table::GetIndex(0.5f), 32512);
  // The end of the range, 1, must still have an entry in the table, and its square must come out
  // exact.
  EXPECT_EQ(Table([](float x) { return x * x; }).Evaluate(Table::GetIndex(1)), 1);
  SpecularCubemapGenerator::Instance().SetCubemapSize(4);
  EXPECT_EQ(SpecularCubemapGenerator::Instance().GenerateWithCache({}), nullptr);
  EXPECT_EQ(log.Take("Render settings should be assigned"), 1);
}

TEST(HSBColor, GoesThereAndBack) {
  EXPECT_FLOAT_EQ(HSBColor::FromColor({1, 1, 0, 1}).h, 1 / 6.0f);
  // Red, green and blue each take a turn as the largest channel. The first colour has more blue
  // than green, where a hue counted from red is negative until it is wrapped. The grey has no hue,
  // as its channels don't differ.
  for (const Color& color :
       {Color{0.9f, 0.2f, 0.5f, 1}, {0.1f, 0.7f, 0.4f, 1}, {0.3f, 0.2f, 0.8f, 1}, {0.4f, 0.4f, 0.4f, 1}})
    EXPECT_TRUE(Resembles(HSBColor::FromColor(color).ToColor(), color, 1e-5f));
}

TEST(DynamicMesh, DelayedDataReachesEachMeshWhenItsTurnComes) {
  DynamicMesh ring("ring", DynamicMesh::Topology::Quads);
  ring.SetPersistentVertices(std::vector<Vec3>(4));
  ring.SetPersistentIndices(std::vector<uint32_t>{0, 1, 2, 3});
  std::vector<std::shared_ptr<Mesh>> meshes;
  // After a full round of swaps the first mesh is current again, which the loop below starts from.
  for (int i = 0; i < DynamicMesh::bufferCount; ++i, ring.Swap()) meshes.push_back(ring.Current());
  ring.SetPersistentUv0(std::vector<Vec2>(4, {1, 1}), true);
  // The delayed data is in the current mesh at once, and each swap brings it to one more, until
  // all have it after a full round.
  for (int changed = 1; changed <= DynamicMesh::bufferCount; ++changed, ring.Swap())
    EXPECT_EQ(std::ranges::count_if(meshes, [](const auto& mesh) { return mesh->vertices[0].uv.x == 1; }),
              changed);
  EXPECT_EQ(ring.Current()->name, "ring0");
  EXPECT_EQ(ring.Current()->indices.size(), 6);
}

TEST_F(PostProcessed, GodRaysShineOnlyWithEffects) {
  Material material;
  GodraysSettings().InitMaterial(material);
  ExpectVector(material.Get("_FadeOutVals"), {0.5f, -1, -0.5f, 10});

  camera.Object().SetPosition({0, 3, 0});
  const Ref<Godrays> rays =
      Copy(Resources::LoadTemplate("locations/garage")->Find("Light shafts"))->Get<Godrays>();
  const auto isAnyLight = [this] {
    Frames(1);
    // The lowest byte is red, so any pixel with more than 8 of 255 in it counts as light.
    return std::ranges::any_of(Device::ReadScreen()->pixels,
                               [](uint32_t pixel) { return (pixel & 0xFF) > 8; });
  };
  for (bool effects : {true, false, true}) {
    SetEffects(effects);
    // The rays are enabled again in each round, so a dark picture has to come from the effects
    // being off. The last round leaves the effects on, and the check after the loop then tests the
    // intensity alone.
    rays->SetEnabled(true);
    EXPECT_EQ(isAnyLight(), effects);
  }
  rays->intensity = 0;
  EXPECT_FALSE(isAnyLight());
}

TEST_F(PostProcessed, CausticsMoveOverWhatLiesUnderWater) {
  Copy(Resources::LoadTemplate("locations/underwater"));
  MeshRenderer& ground = AddSquare({0, -2, 5}, 12);
  ground.Object().SetRotation(Quat::Euler(90, 0, 0));
  ground.materials[0]->shader = Shader::Find("underwater");
  Frames(1);
  const std::shared_ptr<Texture> before = Device::ReadScreen();
  EXPECT_GT(ShownAt({0, -2, 5}).b, ShownAt({0, -2, 5}).r + 0.05f);
  float darkest = 1, brightest = 0;
  // The pattern is uneven, so one place says little. The 25 places across the ground must differ
  // by more than 0.1 in green between the darkest and the brightest.
  for (float x = -3; x <= 3; x += 0.25f) {
    const float green = ShownAt({x, -2, 5}).g;
    darkest = std::min(darkest, green);
    brightest = std::max(brightest, green);
  }
  EXPECT_GT(brightest, darkest + 0.1f);
  Frames(2, 0.3);
  EXPECT_NE(Device::ReadScreen()->pixels, before->pixels);
  world.FindAny<UnderwaterController>()->SetEnabled(false);
  EXPECT_FALSE(Shader::Globals().Find("_CausticsTex"));
}

TEST_F(PostProcessed, TheRoadGlittersTowardsTheSun) {
  MeshRenderer& road = AddSquare({0, 0, 5}, 4);
  road.materials = {Resources::Load<Material>("materials/road")};
  Sun& sun = SceneObject::Create("sun").Add<Sun>();
  location.precomputedMipmappedRadianceEnvironmentMap =
      Resources::Load<Cubemap>("locations/city_surroundings");
  const auto brightnessWith = [&](Ref<Light> sunPath) {
    location.sunPathLightSource = sunPath;
    location.Init();
    Frames(1);
    return Shown().g;
  };
  // C++ leaves open which argument is worked out first. Each call sets the light, runs `Init` and
  // draws its own frame, so either order will do.
  EXPECT_GT(brightnessWith(sun), brightnessWith({}) + 0.03f);
}

TEST_F(PostProcessed, ALightProbeShowsTheLightAboveAndTheGroundBelow) {
  SetEffects(false);
  LightProbeDrawer::DrawOne(*post.SceneCamera(), {0, 0, 5}, Vec3::Up(), colors::white, colors::red, 2);
  Frames(1);
  // Both places are 1.7 from the middle of a ball with radius 2. White light has a high green at
  // the top, while the red ground throws back red alone at the bottom.
  EXPECT_GT(ShownAt({0, 1.7f, 5}).g, 0.8f);
  EXPECT_TRUE(Resembles(ShownAt({0, -1.7f, 5}), colors::red, 0.2f));
}

TEST_F(WorldTest, AReflectionVolumeHoldsWhatIsStrictlyInsideItsBox) {
  SceneObject& object = SceneObject::Create("wet floor");
  object.SetPosition({10, 0, 0});
  object.Add<BoxCollider>().SetBox({0, 1, 0}, {4, 2, 8});
  const PlanarReflectionVolume& volume = object.Add<PlanarReflectionVolume>();
  // The box reaches from 8 to 12 in x, from 0 to 2 in y and from -4 to 4 in z. The first point is
  // 0.1 inside three of its faces; the second lies on the face at x 12 and counts as outside.
  EXPECT_TRUE(volume.CheckIfActive({11.9f, 1.9f, -3.9f}));
  EXPECT_FALSE(volume.CheckIfActive({12, 1, 0}));
  // The collider just supplies the box and must not take part in the physics.
  EXPECT_FALSE(object.Get<BoxCollider>()->IsEnabled());
}

TEST_F(PostProcessed, APlanarReflectionShowsWhatIsAboveTheMirror) {
  AddSquare({-2, 1, 8}, 2, colors::red);
  AddSquare({2, -3, 8}, 2, colors::green);  // below the mirror
  Frames(1);
  const Vec4 depthValues = Shader::Globals().Get("_MotionBlurDepthValues");
  for (bool blurs : {false, true}) {
    PlanarReflectionRenderer renderer(blurs, !blurs);
    renderer.RenderReflectionForCamera(camera, 0xFFFFFFFF, {0, -1, 0}, Vec3::Up(), 0, false);
    Material water;
    renderer.FillMaterial(water);
    const auto picture =
        std::dynamic_pointer_cast<RenderTexture>(water.GetTexture("PlanarReflectionTex"))->ReadBack();
    const auto mirroredAt = [&](const Vec3& point) {
      const Vec4 place = water.GetMatrix("PlanarReflectionMatrix").Project({point.x, point.y, point.z, 1});
      return ColorAt(*picture, Vec2{place.x, place.y} / place.w);
    };
    EXPECT_EQ(picture->Width(), blurs ? width / 2 : width / 4);
    // The mirror lies at y -1, so the red square at y 1 appears at y -3. The green one at y -3
    // would appear at y 1, but lies below the mirror and must not be drawn.
    EXPECT_GT(mirroredAt({-2, -3, 8}).r, 0.4f);
    EXPECT_EQ(mirroredAt({2, 1, 8}).g, 0);
  }
  // Rendering the reflection must leave the values of the main picture as they were.
  EXPECT_EQ(Shader::Globals().Get("_MotionBlurDepthValues"), depthValues);
}

}  // namespace
}  // namespace zr
