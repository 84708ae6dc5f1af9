// Makes a picture of every example of a screen (ui/examples/screen_examples.h), at three shapes of display.
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "foundation/localization/localization.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/core/log.h"
#include "platform/drawing/device.h"
#include "platform/drawing/textures/texture.h"
#include "ui/examples/example_test.h"
#include "ui/framework/icons/icon_painter.h"
#include "ui/framework/templates/screen_manifest.h"
#include "ui/framework/templates/template_builder.h"

namespace zr {
namespace {

constexpr const char* usage =
    "gallery [FOLDER [PART OF A NAME [LANGUAGE]]]  writes FOLDER/SHAPE/SCREEN.png, in English or in GER; the folder is\n"
    "                                              build/pictures when not given\n"
    "gallery icons FOLDER                          writes every icon of content/ui/icons.json into the folder\n"
    "gallery dump SCREEN                           prints a screen's derived template, to go on from by hand\n";

// Borrows the tests' fixture for its game and game server.
class Photographer : public ExampleTest {
 public:
  // The way to the screen is not drawn, because a software renderer would take minutes for it.
  void Shoot(const ScreenExample& example, const DisplayShape& shape, Lang language,
             const std::filesystem::path& file) {
    // The language and the shape of the display are set before the screen opens, so that it is
    // built with both already in place.
    SetInfoLog(false);
    LocaleContainer::SelectLang(language);
    shape.Apply();
    Device::SetPaused(true);
    Open(example);
    Device::SetPaused(false);
    // The picture is read back from the device, so frames have to run after the pause has ended
    // and before ReadScreen.
    Frames(2);
    std::ofstream(file, std::ios::binary) << Device::ReadScreen()->EncodePng();
    std::puts(file.c_str());
  }

 private:
  // gtest declares this as pure virtual, so without a body the fixture couldn't be created by
  // hand. Nothing here runs it as a test, and Shoot is called directly.
  void TestBody() override {}
};

// Checks the language and the name filter before it opens a device or creates a folder, and throws
// for main to report. The filter is a plain, case-sensitive search inside the name; an empty part
// is found at position 0 of each name, so it keeps them all.
void ShootAll(const std::filesystem::path& folder, const std::string& part, const std::string& languageName) {
  const std::optional<Lang> language = ParseEnum<Lang>(languageName);
  if (!language) throw std::invalid_argument("There is no language " + languageName);
  std::vector<ScreenExample> examples = ScreenExamples();
  std::erase_if(examples,
                [&](const ScreenExample& example) { return example.Name().find(part) == std::string::npos; });
  if (examples.empty()) throw std::invalid_argument("No screen has " + part + " in its name");
  for (const DisplayShape& shape : displayShapes) {
    Device::Open({shape.width, shape.height, false, "Gallery"});
    std::filesystem::create_directories(folder / shape.name);
    for (const ScreenExample& example : examples)
      Photographer().Shoot(example, shape, *language, folder / shape.name / (example.Name() + ".png"));
    Device::Close();
  }
}

void WriteIcons(const std::filesystem::path& folder) {
  World world;
  std::filesystem::create_directories(folder);
  // The path is a copy, because it is changed below. It has to be painted under its original name
  // first: "a/b" is then written as "a.b.png", which keeps all icons in one folder without
  // subfolders. An icon that can't be painted comes back null and gets no file.
  for (std::string path : DescribedIcons())
    if (const std::shared_ptr<Sprite> icon = PaintIcon(path)) {
      std::ranges::replace(path, '/', '.');
      std::ofstream(folder / (path + ".png"), std::ios::binary) << icon->texture->EncodePng();
    }
}

void Dump(const std::string& name) {
  World world;
  const ScreenManifest::Row* row = ScreenManifest::Instance().FindByName(name);
  // A row without a screen counts as not found, too.
  if (!row || !row->Screen()) throw std::invalid_argument("There is no screen " + name);
  std::puts(TemplateBuilder::Build(*row).Write(true).c_str());
}

}  // namespace
}  // namespace zr

int main(int count, char** values) {
  const std::vector<std::string> arguments(values + 1, values + count);
  // The count includes the program's own name, so more than 4 means more than three arguments.
  if (count > 4 ||
      std::ranges::any_of(arguments, [](const std::string& word) { return word.starts_with('-'); })) {
    std::fputs(zr::usage, stdout);
    // There is a first argument here, as either check above needs at least one. Only a leading
    // --help counts as success.
    return arguments[0] == "--help" ? 0 : 1;
  }
  try {
    // The commands need exactly one word behind them. In all other cases the first word is the
    // folder for the pictures.
    if (count == 3 && arguments[0] == "dump")
      zr::Dump(arguments[1]);
    else if (count == 3 && arguments[0] == "icons")
      zr::WriteIcons(arguments[1]);
    else
      zr::ShootAll(count > 1 ? arguments[0] : "build/pictures", count > 2 ? arguments[1] : "",
                   count > 3 ? arguments[2] : "ENG");
    // A failed expectation in the fixture is recorded by gtest and by default not thrown, so the
    // remaining pictures are still made and the exit code becomes 1 here.
    return testing::Test::HasFailure();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
