/*
 * Checks the picture that the whole post-processor puts on the screen, from tint and bloom to
 * split screens, screenshots and menus. The tests change the values of the active context, the
 * quality or the scene, run frames and compare the colours shown. A second group looks at pictures
 * that are reused while nothing changes: there a test first lets the scene stand still for some
 * frames, then changes one thing, and expects to see it within a few frames at most.
 */
#include <optional>

#include "platform/core/time.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/overlay.h"
#include "platform/drawing/textures/texture.h"
#include "platform/input/input.h"
#include "rendering/post/post_processor_common_data.h"
#include "rendering/post/post_processor_params.h"
#include "rendering/screen_effects/graphics_helper.h"
#include "rendering/shaders/snid.h"
#include "rendering/tests/post_processed_test.h"

namespace zr {
namespace {

TEST_F(PostProcessed, ShowsTheSceneWithTintVignetteAndFade) {
  AddSquare({0, 0, 5}, 40, {0.5f, 0.5f, 0, 1});
  // Without a graphics card, a scene of a low resolution is coloured before it is scaled up.
  for (const auto& [effects, resolution] :
       {std::pair{true, 1.0f}, {false, 1.0f}, {true, 0.25f}, {false, 0.25f}}) {
    SetEffects(effects, resolution);
    CameraContext& context = post.Context();
    context.fadeBlackFactor = 0;
    // An alpha of 0 turns the tint off, so the middle must show the scene's own colour and the
    // corner that of the vignette. Green further down brings an alpha of 1, which turns the tint
    // on.
    context.colorize.a = 0;
    context.vignette = {0.5f, 0.5f, colors::blue};
    Frames(1);
    EXPECT_EQ(context.coloredTexture != nullptr, Device::CurrentQuality().reusesPictures);
    EXPECT_TRUE(Resembles(Shown(), {0.5f, 0.5f, 0, 1}, 0.08f)) << effects << resolution;
    EXPECT_TRUE(Resembles(Shown({0.02f, 0.02f}), colors::blue, 0.08f)) << effects << resolution;
    context.colorize = colors::green;
    context.fadeBlackFactor = 0.5f;
    context.vignette.expandRadius = 0;
    Frames(1);
    EXPECT_TRUE(Resembles(Shown(), {0, 0.23f, 0, 1})) << effects << resolution;
  }
  // Whatever the frames above did with the camera's layers, the full mask must be back afterwards.
  EXPECT_EQ(camera.layers, 0xFFFFFFFF);
}

TEST_F(PostProcessed, ACameraOfItsOwnSetsItsShaderValuesItself) {
  Camera& other = SceneObject::Create("map camera").Add<Camera>();
  other.Object().Add<PostProcessorSceneView>();
  // Away from the main camera, so that the two matrices differ. The check then holds only if this
  // camera was the last to set the value.
  other.Object().SetPosition({30, 0, 0});
  Frames(1);
  EXPECT_EQ(Shader::Globals().GetMatrix(Snid::Inst().viewProjCurr),
            PostProcessor::GetViewProjection(other, false));
}

TEST_F(PostProcessed, WhatGlowsBloomsOnlyWithEffects) {
  AddSquare({0, 0, 5}, 2, colors::red).materials[0]->Set("glow", 1.0f);
  Frames(4);
  // The square ends at x 1, so red at 1.3 can come from the glow alone.
  EXPECT_GT(ShownAt({1.3f, 0, 5}).r, 0.1f);
  SetEffects(false);
  Frames(4);
  EXPECT_EQ(ShownAt({1.3f, 0, 5}).r, 0);
}

TEST_F(PostProcessed, SpeedSmearsTheRoadButNotTheCars) {
  const auto contrast = [this](bool isCar, float speed) {
    AddSquare({0, 0, 5.1f}, 40, colors::black);
    MeshRenderer& spot = AddSquare({4.5f, 0, 5}, 0.7f, colors::white);
    spot.materials = {std::make_shared<Material>()};
    spot.materials[0]->Set("glow", 1.0f);
    spot.materials[0]->SetKeyword("CAR", isCar);
    // Without bloom, a change in the spot's brightness comes from the smear.
    post.Context().bloomIntensity = 0;
    post.Context().speedOffset = speed;
    post.SetMotionBlurEnabled(false);
    Frames(2);
    // The frame is already on the screen and can still be read. The spot has to go so that it
    // doesn't show in the next call's picture.
    DestroyNow(spot.Object());
    return ShownAt({4.5f, 0, 5}).r;
  };
  const float still = contrast(false, 0);
  // The smear mixes the white spot with the black around it, which costs it at least a fifth of
  // its brightness. With the car keyword it must keep nine tenths.
  EXPECT_LT(contrast(false, 300), still * 0.8f);
  EXPECT_GT(contrast(true, 300), still * 0.9f);
}

TEST_F(PostProcessed, ADepthOfFieldBlursWhatIsOutOfFocus) {
  post.blurTechnique = PostProcessor::BlurTechnique::DepthOfField;
  post.dofFocusDistance = post.dofDepth = 5;
  post.Context().bloomIntensity = 0;
  const auto spotAt = [this](float distance) {
    // Both squares grow with the distance, so the spot fills the same part of the picture at 20, 5
    // and 1. The three brightnesses can therefore be compared, and differ by the blur.
    AddSquare({0, 0, distance + 0.1f}, 10 * distance, colors::black);
    MeshRenderer& spot = AddSquare({0, 0, distance}, 0.1f * distance, colors::white);
    Frames(1);
    DestroyNow(spot.Object());
    return Shown().r;
  };
  const float far = spotAt(20), inFocus = spotAt(5), near = spotAt(1);
  EXPECT_GT(inFocus, 0.9f);
  EXPECT_LT(far, inFocus * 0.8f);
  EXPECT_LT(near, inFocus * 0.8f);
}

TEST_F(PostProcessed, TargetsFollowQualityWindowAndCameraMode) {
  Screen::Set(2340, 1080);
  ZRQualitySettings::Profile{.resolutionMultiplier = 0.7f}.Apply();
  // 2340 * 0.7 = 1638 and 1080 * 0.7 = 756 come out as 1632 and 752, both multiples of 16.
  EXPECT_EQ(std::pair(PostProcessor::ScreenWidth(), PostProcessor::ScreenHeight()), std::pair(1632, 752));
  SetEffects(true);
  post.SetCameraMode(PostProcessor::CameraMode::SplitScreen, true);
  // Each view gets half of the window's longer side, 2340 / 2 = 1170, as its height and the full
  // 1080 as its width. At full resolution the 1170 isn't rounded.
  EXPECT_EQ(std::pair(PostProcessor::ScreenWidth(), PostProcessor::ScreenHeight()), std::pair(1080, 1170));
  post.SetCameraMode(PostProcessor::CameraMode::SingleCamera, false);
  Screen::Set(width, height);
  Frames(1);
  EXPECT_EQ(PostProcessor::ScreenWidth(), width);

  // The mode is back to a single camera, so index 1 is refused with a message of its own. Index 2
  // is never valid.
  post.SelectActiveContext(1);
  post.SelectActiveContext(2);
  EXPECT_EQ(log.Take("Index '1' only available for split screen mode"), 1);
  EXPECT_EQ(log.Take("Invalid context indext: 2, should be '0' or '1'"), 1);
}

TEST_F(PostProcessed, ASplitScreenShowsEachViewItsOwnLayer) {
  post.SetCameraMode(PostProcessor::CameraMode::SplitScreen, false);
  camera.Get<PostProcessorAttacher>()->CreateSecondaryCamera();
  AddSquare({0, 0, 5}, 40, colors::red).Object().layer = CameraContext::primaryCameraLayer;
  AddSquare({0, 0, 5}, 40, colors::green).Object().layer = CameraContext::secondaryCameraLayer;
  // This square stands nearest, so it would hide the other two if either camera drew its layer.
  AddSquare({0, 0, 4}, 40).Object().layer = CameraContext::invisibleLayer;
  Frames(1);
  EXPECT_TRUE(Resembles(Shown({0.5f, 0.75f}), colors::red));
  EXPECT_TRUE(Resembles(Shown({0.5f, 0.25f}), colors::green));
}

TEST_F(PostProcessed, KeepsItsPictureWhileTheSceneIsOffAndTakesScreenshots) {
  MeshRenderer& square = AddSquare({0, 0, 5}, 3, colors::red);
  Frames(1);
  post.Context().sceneRenderingEnabled = false;
  square.color = colors::green;
  Frames(1);
  // The square is green by now, but with the scene switched off the last picture stays.
  EXPECT_TRUE(Resembles(Shown(), colors::red));

  const auto picture = std::make_shared<RenderTexture>(32, 16, false);
  GraphicsHelper::TakeBackGroundScreenShot(picture, true);
  EXPECT_GT(ColorAt(*picture->ReadBack(), {0.67f, 0.5f}).r, 0.05f);  // beside the square
  // This call draws the scene anew although its rendering is off, so the square has its present
  // green, on the blue given as the background.
  post.TakeScreenShot(picture, true, colors::blue);
  EXPECT_TRUE(Resembles(ColorAt(*picture->ReadBack(), {0.5f, 0.5f}), colors::green));
  EXPECT_TRUE(Resembles(ColorAt(*picture->ReadBack(), {0.1f, 0.5f}), colors::blue));
}

TEST_F(PostProcessed, RestsBehindAMenuThatFillsTheScreenAndIsThereWhenItCloses) {
  AddSquare({0, 0, 5}, 40, colors::red);
  post.restsWhileCovered = true;
  const auto renderersBehind = [this](uint32_t color, float right) {
    Overlay::Submit(0,
                    {{{0, 0}, {}, color},
                     {{0, height}, {}, color},
                     {{right, height}, {}, color},
                     {{right, 0}, {}, color}},
                    {0, 1, 2, 0, 2, 3}, {{.indexCount = 6}});
    // Enough frames for the scene to come to rest if it may. The count is that of the last one: 1
    // while the red square is still drawn, 0 once it is left out.
    Frames(40);
    return Device::LastFrame().renderers;
  };
  constexpr uint32_t opaque = 0xFFFFFFFF, clear = 0x80FFFFFF;
  // Neither a half transparent cover nor one over half the window may stop the scene, since it can
  // still be seen.
  EXPECT_EQ(renderersBehind(clear, width), 1);
  EXPECT_EQ(renderersBehind(opaque, width / 2), 1);
  EXPECT_EQ(renderersBehind(opaque, width), 0);
  // The interface changes after the scene's turn.
  Camera::BeforeCull().Add(&camera, -1, [](Camera&) { Overlay::Clear(0); });
  // The cover goes away in the middle of this frame, and the frame must already show the scene.
  // Waking it one frame later would leave a gap.
  Frames(1);
  EXPECT_TRUE(Resembles(Shown(), colors::red, 0.08f));
}

// A menu's scene is only drawn where it changes, and must always look as if it were drawn whole.
TEST_F(PostProcessed, ShowsEveryChangeOfASceneThatStandsStill) {
  Device::CurrentQuality().reusesPictures = post.restsWhileCovered = true;
  post.Context().bloomIntensity = 0;
  MeshRenderer& still = AddSquare({-3, 0, 5}, 2, colors::red);
  MeshRenderer& moving = AddSquare({1, 0, 5}, 1, colors::green);
  const auto move = [&](int frames, float step) {
    for (int i = 0; i < frames; ++i) {
      moving.Object().SetPosition(moving.Object().Position() + Vec3{step, 0, 0});
      Frames(1);
    }
  };
  // Small steps take the square from x 1 to 1.4, and six larger ones then to 2.6. There it reaches
  // from 2.1 to 3.1, so its first place has to be black again.
  move(40, 0.01f);
  const Vec3 left{1, 0, 5}, right{2.6f, 0, 5}, beside{-3, 0, 5};
  move(6, 0.2f);
  EXPECT_TRUE(Resembles(ShownAt(left), colors::black, 0.08f));
  EXPECT_TRUE(Resembles(ShownAt(right), colors::green, 0.08f));
  EXPECT_TRUE(Resembles(ShownAt(beside), colors::red, 0.08f));

  // Nothing moves from here on. The colour of a renderer, a value of its material and the fade of
  // the context must each be noticed as a change by themselves.
  still.color = colors::blue;
  move(1, 0);
  EXPECT_TRUE(Resembles(ShownAt(beside), colors::blue, 0.08f));
  still.materials[0]->Set(Shader::MainColorId(), Color{0, 0, 0.5f, 1});
  move(1, 0);
  EXPECT_TRUE(Resembles(ShownAt(beside), {0, 0, 0.5f, 1}, 0.08f));
  post.Context().fadeBlackFactor = 1;
  move(1, 0);
  EXPECT_TRUE(Resembles(ShownAt(right), colors::black, 0.08f));
  post.Context().fadeBlackFactor = 0;
  // Gives the scene time to stand still before the interface comes over it.
  move(40, 0);

  // The interface over it: half transparent, so it must cover every pixel once.
  const auto cover = [](float from, uint32_t color) {
    Overlay::Submit(0, {{{from, 0}, {}, color}, {{from, height}, {}, color}, {{width, 0}, {}, color}},
                    {0, 1, 2}, {{.indexCount = 3}});
  };
  cover(0, 0x80FFFFFF);
  for (const int frames : {1, 5}) {
    move(frames, 0.001f);
    // Half white over (0, 0, 0.5) gives (0.5, 0.5, 0.75). A second layer over the same pixels
    // would give (0.75, 0.75, 0.875), which is how a cover drawn twice would show.
    EXPECT_TRUE(Resembles(ShownAt(beside), {0.5f, 0.5f, 0.75f, 1}, 0.08f)) << frames;
  }
  // The cover shrinks to the last pixel column, so the place beside it must lose the white again
  // although nothing in the scene changed there.
  cover(width - 1, 0x80FFFFFF);
  move(1, 0.001f);
  EXPECT_TRUE(Resembles(ShownAt(beside), {0, 0, 0.5f, 1}, 0.08f));
}

TEST_F(PostProcessed, BloomsInFullBeforeASceneStandsStill) {
  Device::CurrentQuality().reusesPictures = post.restsWhileCovered = true;
  AddSquare({0, 0, 5}, 2, colors::red).materials[0]->Set("glow", 1.0f);
  Frames(30);
  // Bloom must have built up before the picture is kept: after 30 frames and after 130 it may
  // differ by no more than 0.02.
  const Color soon = ShownAt({1.3f, 0, 5});
  Frames(100);
  EXPECT_TRUE(Resembles(ShownAt({1.3f, 0, 5}), soon, 0.02f));
}

TEST_F(PostProcessed, ShowsEveryChangeOfAMenuThatFillsTheScreen) {
  Device::CurrentQuality().reusesPictures = post.restsWhileCovered = true;
  AddSquare({0, 0, 5}, 40, colors::red);
  const auto show = [](int layer, float left, float right, uint32_t color) {
    Overlay::Submit(layer,
                    {{{left, 0}, {}, color},
                     {{left, height}, {}, color},
                     {{right, height}, {}, color},
                     {{right, 0}, {}, color}},
                    {0, 1, 2, 0, 2, 3}, {{.indexCount = 6}});
  };
  // The colours are stored as 0xAABBGGRR, so this is an opaque blue over the whole window.
  show(0, 0, width, 0xFFFF0000);
  Frames(40);
  // The bar is a quarter of the window wide and jumps from 0 to 0.5 and back to 0.25. Each probe
  // lies in the middle of one of these places, so every jump checks that the new place is covered
  // and the old one is plain blue again. Half green over blue gives (0, 0.5, 0.5).
  for (const float left : {0.0f, 0.5f, 0.25f}) {
    show(1, left * width, (left + 0.25f) * width, 0x8000FF00);
    Frames(3);
    for (const float place : {0.125f, 0.375f, 0.625f}) {
      const bool isOver = place > left && place < left + 0.25f;
      EXPECT_TRUE(Resembles(Shown({place, 0.5f}), isOver ? Color{0, 0.5f, 0.5f, 1} : colors::blue))
          << left << " " << place;
    }
  }
  // A picture may take the place of one that is gone, also in memory.
  std::optional<Texture> picture;
  // `emplace` destroys the old picture and builds the next in the same storage. Both have the same
  // address, size and place on the screen, so anything that tells pictures apart by address would
  // go on showing green.
  for (const Color& color : {colors::green, colors::red}) {
    picture.emplace(1, 1).pixels[0] = PackColor(color);
    // The triangle reaches twice the window's width and height, and so covers all of it. Its
    // texture pointer has no owner: `picture` must live until layer 2 is cleared below.
    Overlay::Submit(2, {{{0, 0}}, {{0, 2 * height}}, {{2 * width, 0}}}, {0, 1, 2},
                    {{.indexCount = 3, .texture = {std::shared_ptr<void>(), &*picture}}});
    Frames(3);
    EXPECT_TRUE(Resembles(Shown(), color));
  }
  for (const int layer : {0, 1, 2}) Overlay::Clear(layer);
  Frames(1);
  EXPECT_TRUE(Resembles(Shown(), colors::red, 0.08f));
}

TEST_F(PostProcessed, ASecondOneSuspendsTheFirst) {
  PostProcessor& second = SceneObject::Create("second").Add<PostProcessor>();
  // The newest post-processor becomes the instance and disables the one before. When it is
  // destroyed, the first is enabled again and has to draw as before.
  EXPECT_TRUE(PostProcessor::Instance() == &second && !post.IsEnabled());
  DestroyNow(second.Object());
  EXPECT_TRUE(PostProcessor::Instance() == &post && post.IsEnabled());
  AddSquare({0, 0, 5}, 3, colors::red);
  Frames(1);
  EXPECT_TRUE(Resembles(Shown(), colors::red));
}

TEST_F(PostProcessed, TheFocusPointIgnoresAJumpAndThenFollowsTheSpeed) {
  RadialBlurFocusPointCalculator calculator;
  // Each step is 0.4 in 0.02 seconds, which is 20 m/s or 72 km/h. The first call gives 0, the
  // second 0.3 of the full speed, 21.6, and the third all of it.
  for (float speed : {0.0f, 21.6f, 72.0f}) {
    camera.Object().SetPosition(camera.Object().Position() + Vec3::Forward() * 0.4f);
    EXPECT_NEAR(calculator.CalcFocusPointAndSpeed(0.02f, post.Context(), *post.commonData).speed, speed,
                0.01f);
  }
  // While time stands still the camera doesn't move and the step is almost 0. The last speed must
  // stay, neither falling to 0 nor growing out of a tiny divisor.
  Time::SetScale(0);
  EXPECT_NEAR(calculator.CalcFocusPointAndSpeed(1e-6f, post.Context(), *post.commonData).speed, 72, 0.01f);
  Vec2 far{20, 0.5f};
  EXPECT_FLOAT_EQ(RadialBlurFocusPointCalculator::SuppressLateralMovement(far, 1), 1 / 11.0f);
}

TEST(ToneCurve, HasTheKnownConstantsAndSurvivesAScaleOfZero) {
  ExpectVector(HDRController::GetConstantsSigmoid(0, 1, 2, 1), {-0.58198f, 0, 3.8161f, -1.9080f});
  EXPECT_TRUE(std::isfinite(HDRController::GetConstantsSigmoid(0.4f, 0, 2, 1).z));
}

TEST(Distortions, EndOnTheirLastValuesAndThenRest) {
  const Curve rising = Curve::Linear(0, 0, 1, 1);
  const auto material = std::make_shared<Material>();
  DistortionWaveEffect wave(material);
  DistortionBlurEffect blur;
  wave.Play({1, rising, Curve::Constant(2), rising});
  blur.Play({Curve::Linear(0, 0, 1, 3), rising, Curve::Constant(0.5f), 1}, 0);
  // Steps of 0.4 would reach 1.2 in the third update, past the length of 1, so that one must show
  // the end at exactly 1. The fourth shows the state of rest: zeros for the wave, but factors of 1
  // for the blur.
  for (float time : {0.4f, 0.8f, 1.0f, 0.0f}) {
    wave.Update(0.4f);
    blur.Update(0.4f);
    ExpectVector(material->Get("DistortionWaveParams"), {time, time > 0 ? 1.0f : 0, -time, 0});
    EXPECT_NEAR(blur.DistanceFactor(), time > 0 ? 3 * time : 1, 1e-4f);
    EXPECT_NEAR(blur.FineBlurFactor(), time > 0 ? time / 2 : 1, 1e-4f);
  }
}

TEST_F(PostProcessed, OnlyTheParameterSetsOfTheHighestPriorityPlay) {
  const auto addSet = [](float bloom) -> PostProcessorParams& {
    PostProcessorParams& set = SceneObject::Create("set").Add<PostProcessorParams>();
    set.bloomIntensityAction = PostProcessorParams::Action::UserValue;
    set.bloomIntensity = bloom;
    set.time = 0.01f;  // shorter than a frame
    return set;
  };
  PostProcessorParams &eased = addSet(5), &driven = addSet(3);
  eased.Activate(false, 0, false, 0);
  driven.Activate(true, 0.5f, false, 2);
  Frames(2);
  EXPECT_FALSE(eased.IsPlaying());
  // The driven set stands at 0.5, halfway from the plain bloom of 1 to its own 3. The other set is
  // outranked and doesn't play, though its turn isn't over: once the driven one is gone it brings
  // the bloom to its 5.
  EXPECT_EQ(post.Context().bloomIntensity, 2);
  DestroyNow(driven);
  Frames(1);
  EXPECT_EQ(post.Context().bloomIntensity, 5);
  Frames(2);
  // Now it has ended by itself, as its time is shorter than a frame.
  EXPECT_FALSE(eased.IsPlaying());

  eased.colorize = colors::black;
  post.SetParamsForPreview(eased);
  AddSquare({0, 0, 5}, 3);
  Frames(1);
  EXPECT_TRUE(Resembles(Shown(), colors::black));
  // The preview shows in the picture but leaves the values of the context alone.
  EXPECT_EQ(post.Context().colorize.a, 0);
}

}  // namespace
}  // namespace zr
