/*
 * Follows the car renderer through a started game, from the first request to the unloading of its
 * scene. The fixture supplies an image of 200 by 100, whose size the texture must match. The order
 * matters: a picture is refused before loading and possible after it.
 */
#include "graphics/car_factory/car_templates.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/rectangle.h"
#include "testing/drawn_test.h"
#include "ui/widgets/car_render/ui_car_render.h"

namespace zr {
namespace {

struct CarPictures : DrawnTest {
  void SetUp() override {
    CarTemplates::DressUndrawnCars();
    ASSERT_NO_FATAL_FAILURE(StartGame());
    SceneObject& picture = SceneObject::Create("picture");
    picture.Add<AnchoredRect>().sizeDelta = {200, 100};
    image = picture.Add<Image>();
  }
  std::shared_ptr<Texture> Take(WheelsOrientation wheels) {
    return UICarRender::RenderCar(0, schema::CarBaseId::Slugward_V02, wheels, *image);
  }
  // Reads the pixels back so that they can be compared; the cast relies on the renderer handing
  // out a render texture.
  static std::shared_ptr<Texture> Pixels(const std::shared_ptr<Texture>& picture) {
    return static_cast<RenderTexture&>(*picture).ReadBack();
  }

  Ref<Image> image;
};

TEST_F(CarPictures, TheRendererCallsEverybodyBackWhoAskedWhileItLoadedAndCutsTheCarOut) {
  EXPECT_FALSE(Take(WheelsOrientation::Left));
  int calls = 0;
  // No frame passes between the two requests, so the second meets the load that the first began.
  for (int i = 0; i < 2; ++i) UICarRender::Prepare("CarRenderWeeklyPack", [&] { ++calls; });
  ASSERT_TRUE(FramesUntil([&] { return calls == 2; }));

  const Vec4 depthValues{1, 2, 3, 4};
  // Gives the global a recognizable value, to check that taking a picture leaves it unchanged.
  Shader::Globals().Set("_MotionBlurDepthValues", depthValues);
  const std::shared_ptr<Texture> picture = Take(WheelsOrientation::Left), left = Pixels(picture);
  ExpectVector(Shader::Globals().Get("_MotionBlurDepthValues"), depthValues);
  EXPECT_EQ(image->sprite->texture, picture);
  EXPECT_EQ(left->Width(), 200);
  // The point near the middle lies on the car and is opaque; the one by the corner shows cleared
  // background.
  EXPECT_EQ(ColorAt(*left, {0.5f, 0.4f}).a, 1);
  EXPECT_EQ(ColorAt(*left, {0.02f, 0.95f}).a, 0);
  EXPECT_NE(left->pixels, Pixels(Take(WheelsOrientation::Right))->pixels);

  UICarRender::Unload();
  Frames(2);
  EXPECT_FALSE(UICarRender::Instance());
}

}  // namespace
}  // namespace zr
