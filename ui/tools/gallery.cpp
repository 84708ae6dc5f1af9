// Renders every screen of the manifest to PNG files, at three shapes of display:
//
//   tools/build gallery && build/gallery [folder [part of a name]]
//   build/gallery dump MessageBox > content/ui/screens/MessageBox.json   # a derived template, to go on from by hand

#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "platform/drawing/camera.h"
#include "platform/drawing/device.h"
#include "platform/drawing/texture.h"
#include "platform/input/input.h"
#include "platform/scene/world.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/framework/templates/screen_manifest.h"
#include "ui/framework/templates/template_builder.h"

namespace zr {
namespace {

struct Shape {
  const char* name;
  int width, height;
  int notch;  // pixels on the left and right that the display rounds off
};
constexpr Shape shapes[] = {{"16x9", 1280, 720, 0}, {"4x3", 960, 720, 0}, {"wide", 1560, 720, 60}};

void Render(const ScreenManifest::Row& row, const Shape& shape, const std::filesystem::path& folder) {
  World world({.drawing = true});
  Screen::Set(shape.width, shape.height, 160,
              {static_cast<float>(shape.notch), 0, static_cast<float>(shape.width - 2 * shape.notch),
               static_cast<float>(shape.height)});
  SceneObject& sky = SceneObject::Create("Sky");
  sky.tag = "MainCamera";
  sky.Add<Camera>();
  ScreenController::PushScreenAsync(*row.Screen());
  for (int frame = 0; frame < 45; ++frame) world.Frame();
  std::ofstream(folder / (row.name + ".png"), std::ios::binary) << Device::ReadScreen()->EncodePng();
}

void RenderAll(const std::filesystem::path& folder, const std::string& part) {
  for (const Shape& shape : shapes) {
    Device::Open({shape.width, shape.height, false, "Gallery"});
    const std::filesystem::path place = folder / shape.name;
    std::filesystem::create_directories(place);
    std::vector<ScreenManifest::Row> rows;
    {
      World world;
      rows = ScreenManifest::Instance().Rows();
    }
    for (const ScreenManifest::Row& row : rows) {
      if (row.name.find(part) == std::string::npos || !row.Screen()) continue;
      Render(row, shape, place);
      std::printf("%s/%s.png\n", place.c_str(), row.name.c_str());
    }
    Device::Close();
  }
}

void Dump(const std::string& name) {
  World world;
  const ScreenManifest::Row* row = ScreenManifest::Instance().FindByName(name);
  if (!row || !row->Screen()) throw std::invalid_argument("There is no screen " + name);
  std::puts(TemplateBuilder::Build(*row).Write(true).c_str());
}

}  // namespace
}  // namespace zr

int main(int count, char** arguments) {
  try {
    if (count == 3 && arguments[1] == std::string("dump"))
      zr::Dump(arguments[2]);
    else
      zr::RenderAll(count > 1 ? arguments[1] : "gallery", count > 2 ? arguments[2] : "");
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
