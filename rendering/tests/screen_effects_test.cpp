/*
 * Draws small scenes through the post processor and reads back colours to check lens flares, the
 * wireframe, the glitch, the fade and the flash. Most tests advance a known number of frames,
 * sometimes with a given frame length, and then compare the picture at a world position or a value
 * that the effect exposes. The flare tests also cover the limited supply of visibility ids, which
 * flares take and give back. Several effects have to switch themselves off at their end, and the
 * tests check that as well.
 */
#include "platform/core/time.h"
#include "rendering/flares/gpu_visibility_checker.h"
#include "rendering/flares/pro_flare.h"
#include "rendering/flares/pro_flare_common_data.h"
#include "rendering/screen_effects/glitch_post_effect.h"
#include "rendering/screen_effects/glitch_post_effect_settings.h"
#include "rendering/screen_effects/screen_fade.h"
#include "rendering/screen_effects/screen_flash.h"
#include "rendering/tests/post_processed_test.h"
#include "rendering/wireframe/wireframe_post_effect.h"
#include "rendering/wireframe/wireframe_post_effect_animator.h"

namespace zr {
namespace {

ProFlare& AddFlare(const Vec3& position, const Color& color) {
  ProFlare& flare = SceneObject::Create("flare").Add<ProFlare>();
  flare.Object().SetPosition(position);
  flare.atlas = Resources::Load<ProFlareAtlas>("rendering/flare_atlas");
  // With position -1 the picture appears over the flare's own place, which is where the tests look
  // for it.
  flare.elements = {{.elementTextureId = 2, .scale = 0.3f, .elementTint = color, .position = -1}};
  return flare;
}

TEST_F(PostProcessed, AFlareFadesWhenItsSourceIsHidden) {
  Device::CurrentQuality().reusesPictures = true;  // must neither delay the fading nor mix up the colours
  const Vec3 left{-6, 0, 10}, right{6, 0, 10};
  ProFlare& first = AddFlare(left, colors::red);
  AddFlare(right, colors::green);
  Frames(12);
  EXPECT_GT(ShownAt(left).r, 0.8f);
  EXPECT_GT(ShownAt(right).g, 0.8f);

  // Half way to the left flare, so it covers that source and leaves the right one free.
  MeshRenderer& wall = AddSquare(left / 2, 1, colors::black);
  // Fading runs on scaled time: with a scale of 0, twelve frames behind the wall change nothing,
  // and the same number at scale 1 puts the flare out.
  Time::SetScale(0);
  Frames(12);
  EXPECT_GT(ShownAt(left).r, 0.8f);
  Time::SetScale(1);
  Frames(12);
  EXPECT_TRUE(Resembles(ShownAt(left), colors::black));

  wall.SetEnabled(false);
  first.SetEnabled(false);
  for (int frame = 0; frame < 4; ++frame) {  // the other one takes its place in all three meshes
    Frames(1);
    EXPECT_TRUE(Resembles(ShownAt(left), colors::black));
    EXPECT_GT(ShownAt(right).g, 0.8f);
  }
  post.SetFlareVisibilityFactor(0);
  Frames(3);  // until bloom is drawn again
  EXPECT_TRUE(Resembles(ShownAt(right), colors::black));
}

TEST_F(PostProcessed, APoolInstancePlacesOneFlareAndSwitchesIt) {
  const Vec3 lamp{6, 0, 10};
  ProFlare& model = AddFlare({-6, 0, 10}, colors::green);
  // Only the placed copy may shine. It has to do so even though its model is inactive.
  model.Object().SetActive(false);
  ProFlarePoolInstance& instance = SceneObject::Create("lamp").Add<ProFlarePoolInstance>();
  instance.Object().SetPosition(lamp);
  instance.SetPrefab(model);
  for (bool on : {false, true, false, true}) {
    instance.SetEnabled(on);
    Frames(12);
    EXPECT_EQ(ShownAt(lamp).g > 0.8f, on);
  }
  // After being switched on twice there is still one child, so switching leaves no extra flares
  // behind.
  EXPECT_EQ(instance.Object().ChildCount(), 1);
}

TEST_F(PostProcessed, FlareFactorsFollowPlaceDistanceAndAngle) {
  ProFlare& flare = AddFlare({}, {});
  flare.useAngleLimit = true;
  // No frame runs before the factors are asked for, so the flare is set up by hand.
  flare.Init();
  // Turned by 180 degrees the flare would face straight back along the view direction. Being 22.5
  // degrees short of that halves the angle factor.
  flare.Object().SetRotation(Quat::Euler(0, 180 - 22.5f, 0));
  const auto at = [&](const Vec3& viewport) { return flare.FactorsFor(viewport, Vec3::Forward()); };
  // x and y are viewport positions from 0 to 1, and z is the distance. Being 0.1 past the right
  // border halves the off-screen fade, and a distance of 75 halves the distance factor.
  const ProFlare::Factors outside = at({1.1f, 0.5f, 75});
  ExpectVector({outside.offScreenFade, outside.distance, outside.angle, outside.edge}, {0.5f, 0.5f, 0.5f, 1});
  EXPECT_TRUE(outside.isInView);
  EXPECT_NEAR(at({0.65f, 0.5f, 1}).center, 0.5f, 1e-4f);
  EXPECT_FALSE(at({0.5f, 0.5f, -1}).isInView);
  flare.Object().SetRotation({});
  EXPECT_EQ(std::pair(at({0.5f, 0.5f, 400}).angle, at({0.5f, 0.5f, 400}).distance), std::pair(0.0f, 0.0f));

  flare.elements[0].elementTextureId = 99;
  Frames(2);
  EXPECT_EQ(log.Take("names no picture"), 1);
  // Starts at 1 because the first flare already holds id 0. The loop uses up the rest, so the next
  // flare gets -1 and one message is logged.
  for (int id = 1; id < GpuVisibilityChecker::visibilityIdMaxCount; ++id)
    GpuVisibilityChecker::AllocateVisibilityID();
  EXPECT_EQ(AddFlare({0, 0, 5}, {}).VisibilityID(), -1);
  EXPECT_EQ(log.Take("Lens flares visibilityID limit exceeded"), 1);
  Frames(1);
  // Destroying the flare frees its id, and the next allocation hands out 0 again.
  DestroyNow(flare);
  EXPECT_EQ(GpuVisibilityChecker::AllocateVisibilityID(), 0);
}

TEST_F(PostProcessed, TheWireframeSparesCarsAndDissolvesFromTheCamera) {
  const auto addLit = [](const Vec3& position, uint8_t stencil) {
    // The size grows with the distance, so all three squares look about equally large. Each gets a
    // material of its own, because the stencil reference is set on the material.
    MeshRenderer& square = AddSquare(position, position.z / 2, colors::green);
    square.materials = {std::make_shared<Material>()};
    square.materials[0]->Set("glow", 1.0f);
    square.materials[0]->stencil.reference = stencil;
  };
  const Vec3 car{0, 0, 20}, near{-3.5f, 0, 5}, far{70, 0, 100};
  addLit(car, WireframePostEffect::carStencil);
  addLit(near, 0);
  addLit(far, WireframePostEffect::roadStencil);
  post.Context().bloomIntensity = 0;
  const auto shown = [&] {
    return std::tuple(ShownAt(car).g > 0.8f, ShownAt(near).g > 0.8f, ShownAt(far).g > 0.8f);
  };

  WireframePostEffect& wireframe = *post.wireframePostEffect;
  wireframe.gridScale = 1000;
  wireframe.Get<WireframePostEffectAnimator>()->StartEffect(1);
  Frames(2);
  EXPECT_EQ(shown(), std::tuple(true, false, false));
  // The picture returns from the camera outwards: after 1.8 seconds the square about 6 away is
  // back, and 2 seconds later the one about 122 away. The car was never covered.
  Frames(9, 0.2);
  EXPECT_EQ(shown(), std::tuple(true, true, false));
  Frames(10, 0.2);
  EXPECT_EQ(shown(), std::tuple(true, true, true));
  EXPECT_FALSE(wireframe.IsEnabled());
}

TEST_F(PostProcessed, TheGlitchFlickersAndEndsByItself) {
  GlitchPostEffect& glitch = *post.glitchPostEffect;
  const Mesh& mesh = glitch.mesh->GetMesh();
  // Half the cross product of two edges is a triangle's area. Each section must add up to 1, so
  // its pieces neither overlap nor leave gaps in total.
  for (const MeshSection& screen : mesh.sections) {
    float area = 0;
    for (uint32_t i = screen.firstIndex; i < screen.firstIndex + screen.indexCount; i += 3) {
      const auto corner = [&](uint32_t k) { return mesh.vertices[mesh.indices[i + k]].position; };
      area += Length(Cross(corner(1) - corner(0), corner(2) - corner(0))) / 2;
    }
    EXPECT_NEAR(area, 1, 1e-4f);
  }

  AddSquare({0, 0, 5}, 3, colors::red);
  Frames(1, 0.3);
  glitch.glitchFrequencyCurve = Curve::Linear(0, 4, 0.47f, 4);
  glitch.advancedSettings = {.maxGlitchTime = 0.1f, .glitchFlickeringTime = 0.07f};
  glitch.SetEnabled(true);
  std::string glitched;
  while (glitch.IsEnabled()) {
    Frames(1, 0.06);
    glitched += glitch.Submesh() ? 'x' : '.';
    EXPECT_GT(Shown().r, 0.9f);
  }
  // Eight frames of 0.06 seconds make 0.48, just past the curve's end at 0.47. The last dot is the
  // frame in which the effect disabled itself.
  EXPECT_EQ(glitched, "xx...xx.");
}

TEST_F(PostProcessed, FadesAndFlashesEndOnTheirLastValue) {
  ScreenFade::SetFadeValue(7);
  ScreenFade& fade = *post.Get<ScreenFade>();
  fade.FadeOut();
  Frames(20, 1 / 60.0);
  EXPECT_NEAR(ScreenFade::FadeValue(), 0.12f, 0.01f);
  // 31 frames are just over half a second. By then the value must be exactly 0, not merely close,
  // and the component disabled.
  Frames(11, 1 / 60.0);
  EXPECT_TRUE(ScreenFade::FadeValue() == 0 && !fade.IsEnabled());

  ScreenFlash& flash = SceneObject::Create("flash").Add<ScreenFlash>();
  flash.alphaCurve = Curve::Linear(0, 1, 1, 0);
  flash.animationLength = 1;
  flash.Play();
  // An update shows the current time before advancing it: the times 0, 0.4 and 0.8 give 1, 0.6 and
  // 0.2. Beyond the length of 1 the flash stays at 0.
  for (float strength : {1.0f, 0.6f, 0.2f, 0.0f, 0.0f}) {
    flash.ManualUpdate(0.4f);
    EXPECT_NEAR(post.Context().additiveLayerColor.r, strength, 1e-4f);
  }
}

}  // namespace
}  // namespace zr
