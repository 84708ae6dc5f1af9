// Draws cars in a studio, with the game's own shaders, and joins the pictures into one.
#include <algorithm>
#include <cstdio>
#include <fstream>

#include "graphics/car_factory/car_design.h"
#include "graphics/car_factory/car_templates.h"
#include "graphics/car_look/car_visual.h"
#include "graphics/car_look/paint/car_paint.h"
#include "graphics/car_look/wheels/car_wheels.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/device.h"
#include "platform/drawing/renderer.h"
#include "platform/drawing/textures/texture.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

constexpr const char* usage =
    "car_sheet FILE             every model from the front, the side and behind\n"
    "car_sheet FILE skins       every skin\n"
    "car_sheet FILE CAR...      these, larger; a car is MODEL or MODEL/BASE_ID\n";

// The yaw turns the car, while the pitch tilts the camera. The car is a model, or a model and a
// skin's id with a slash between them.
struct Shot {
  std::string car;
  float yaw, pitch;  // degrees
};

// Keeps one world with its set and camera for all pictures and changes only the car. _world must
// stay declared before _camera, which is created in it.
class Studio {
 public:
  Studio(int width, int height) {
    Copy(Resources::LoadTemplate("cars/parts/studio"));
    _camera.target = std::make_shared<RenderTexture>(width, height, true, 4);
    _camera.fieldOfView = 17;
    // Pictures come only from the explicit Render in Shoot, once the car is in place.
    _camera.SetEnabled(false);
  }

  std::shared_ptr<Texture> Shoot(const Shot& shot) {
    const Ref<SceneObject> car = Copy(CarTemplates::LoadLook("cars/" + shot.car));
    if (!car) throw std::invalid_argument("There is no car " + shot.car);
    car->SetRotation(Quat::Euler(0, shot.yaw, 0));
    // Only the views from the front, with a yaw of 132 or 142, show turned wheels.
    if (shot.yaw > 100) car->Get<CarVisual>()->carWheels->SetWheelsOrientation(WheelsOrientation::Left);
    // Lets the car take its pose before its bounds are measured.
    _world.Frame();
    const Quat view = Quat::Euler(shot.pitch, 0, 0);
    const Bounds& body = car->Get<CarVisual>()->carPaint->Get<Renderer>()->WorldBounds();
    // The second value overtakes 10.6 when the body's centre is higher than 1. A centre at 1.5
    // gives 14.8.
    const float distance =
        std::max(10.6f, 8.4f * body.center.y + 2.2f);  // the same for all but the tall ones
    _camera.Object().SetPose(Vec3::Up() * (body.center.y - 0.12f) - view * Vec3::Forward() * distance, view);
    _camera.Render();
    // The target already holds the picture, and the next car needs an empty studio.
    DestroyNow(car);
    return _camera.target->ReadBack();
  }

 private:
  World _world{{.drawing = true}};
  Camera& _camera = SceneObject::Create("Camera").Add<Camera>();
};

// Gives three views of each car, or one of each skin if the only word is "skins". The world here
// lasts only as long as the listing and is gone before Studio creates its own.
std::vector<Shot> ListShots(const std::vector<std::string>& wanted) {
  const World world;
  const bool showsSkins = wanted == std::vector<std::string>{"skins"};
  std::vector<Shot> shots;
  for (const std::string& car : wanted.empty() || showsSkins ? CarDesign::Models() : wanted) {
    if (!showsSkins)
      shots.insert(shots.end(), {{car, 142, 13}, {car, 90, 9}, {car, 32, 15}});
    else if (const std::shared_ptr<const CarDesign> design = CarDesign::Find(car))
      for (const CarDesign::Skin& skin : design->skins)
        shots.push_back({car + "/" + ToText(skin.baseId), 132, 16});
  }
  return shots;
}

void WriteSheet(const std::string& file, const std::vector<std::string>& wanted) {
  const std::vector<Shot> shots = ListShots(wanted);
  // Up to 15 pictures go in three columns, so the three views of a car fill a row. 16 pictures
  // make six columns and (16 + 5) / 6 = 3 rows.
  const int count = static_cast<int>(shots.size()), columns = count > 15 ? 6 : 3,
            rows = (count + columns - 1) / columns;
  // Three columns give pictures of 640 by 360, and six give 320 by 180.
  const int width = 1920 / columns, height = width * 9 / 16;
  Texture sheet(width * columns, height * rows);
  Studio studio(width, height);
  for (int i = 0; i < count; ++i) {
    const std::shared_ptr<Texture> picture = studio.Shoot(shots[i]);
    // Pixel rows count from the bottom, so the first pictures go to the highest block of rows. In
    // a sheet of three by three, picture 7 belongs to the last row and second column, and starts
    // at pixel row 0 and x = width.
    for (int y = 0; y < height; ++y)
      std::copy_n(
          &picture->pixels[y * width], width,
          &sheet.pixels[((rows - 1 - i / columns) * height + y) * sheet.Width() + i % columns * width]);
  }
  // Makes the sheet opaque whatever alpha the camera left, so this must come before the encoding.
  for (uint32_t& pixel : sheet.pixels) pixel |= 0xFF000000;
  // A file that couldn't be opened is caught here as well, since writing to a failed stream leaves
  // it failed.
  if (!(std::ofstream(file, std::ios::binary) << sheet.EncodePng()))
    throw std::runtime_error("Can't write " + file);
}

}  // namespace
}  // namespace zr

int main(int count, char** values) {
  if (count < 2 || values[1][0] == '-') return std::fputs(zr::usage, stdout), 1;
  try {
    // The device must be open before any world draws. The worlds are local to the calls in
    // WriteSheet, so they are gone when it closes.
    zr::Device::Open({1280, 720, false, "Cars"});
    zr::WriteSheet(values[1], {values + 2, values + count});
    zr::Device::Close();
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
