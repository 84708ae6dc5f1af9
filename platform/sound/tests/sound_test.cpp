#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "platform/scene/world.h"
#include "platform/sound/sound.h"

namespace zr {
namespace {

// A tenth of a second of silence, 1000 samples a second.
std::string Wave() {
  using namespace std::string_literals;
  std::string wave =
      "RIFF\xEC\0\0\0WAVEfmt \x10\0\0\0\x01\0\x01\0\xE8\x03\0\0\xD0\x07\0\0\x02\0\x10\0"
      "data\xC8\0\0\0"s;
  return wave + std::string(200, 0);
}

TEST(Sound, EndsInTimeWithoutADevice) {
  const std::string content = testing::TempDir() + "sound_test";
  std::filesystem::create_directories(content + "/sounds");
  std::ofstream(content + "/sounds/beep.wav", std::ios::binary) << Wave();
  std::ofstream(content + "/sounds/broken.wav") << "no sound";
  World world({.contentFolder = content});

  const Voice once = Sounds::Play("Beep"), endless = Sounds::Play("beep", {.loop = true}),
              deep = Sounds::Play("beep", {.pitch = 0.5f});
  EXPECT_FALSE(Sounds::IsPlaying(Sounds::Play("missing")));
  EXPECT_FALSE(Sounds::IsPlaying(Sounds::Play("broken")));
  Sounds::SetPaused(true);
  world.Frame(0.15);
  EXPECT_TRUE(Sounds::IsPlaying(once));
  Sounds::SetPaused(false);
  world.Frame(0.15);
  EXPECT_FALSE(Sounds::IsPlaying(once));
  EXPECT_TRUE(Sounds::IsPlaying(deep));
  world.Frame(0.15);
  EXPECT_FALSE(Sounds::IsPlaying(deep));
  EXPECT_TRUE(Sounds::IsPlaying(endless));
  Sounds::Stop(endless);
  EXPECT_FALSE(Sounds::IsPlaying(endless));
}

}  // namespace
}  // namespace zr
