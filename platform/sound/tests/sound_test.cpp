/*
 * Checks how long voices last and how loud they are, in three settings: without an output, with a
 * device that fails, and with the recorder mixing into memory. World::Frame drives them, since
 * voices advance, end and are recorded at the end of a frame.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include <unistd.h>

#include "platform/scene/world.h"
#include "platform/sound/sound.h"
#include "platform/sound/sound_data.h"

namespace zr {
namespace {

// A tenth of a second of silence, 1000 samples a second.
std::string Wave() {
  using namespace std::string_literals;
  // The RIFF size 0xEC is 36 bytes of header plus 200 of data, which make 100 samples of 2 bytes.
  // The s suffix keeps the zero bytes, at which a plain literal would be cut off.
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
  // The paused frame didn't count, so `once` is now at 0.15 of its 0.1 seconds and ends. At half
  // pitch `deep` is only at 0.075 and needs the next frame.
  world.Frame(0.15);
  EXPECT_FALSE(Sounds::IsPlaying(once));
  EXPECT_TRUE(Sounds::IsPlaying(deep));
  world.Frame(0.15);
  EXPECT_FALSE(Sounds::IsPlaying(deep));
  EXPECT_TRUE(Sounds::IsPlaying(endless));
  Sounds::Stop(endless);
  EXPECT_FALSE(Sounds::IsPlaying(endless));
}

TEST(Sound, GoesOnWhileItsDeviceIsLost) {
  const std::string settings = testing::TempDir() + "alsoft.conf";
  std::ofstream(settings) << "drivers = wave\n[wave]\nfile = /dev/full\n";  // fails as soon as it plays
  // In a process of its own, because the library reads its settings only once.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto isPlayingAfterwards = [&] {
    setenv("ALSOFT_CONF", settings.c_str(), 1);
    World world;
    Sounds::Open();
    const auto silence = std::make_shared<SoundData>();
    silence->samples.resize(60 * static_cast<size_t>(silence->rate));
    const Voice once = Sounds::Play(silence), endless = Sounds::Play(silence, {.loop = true});
    // The sleeps give the device real time in which to fail. The frames add up to half a second,
    // so `once`, which lasts 60, can't have reached its end.
    for (int i = 0; i < 50; i++) {
      world.Frame(0.01);
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    const bool arePlaying = Sounds::IsPlaying(once) && Sounds::IsPlaying(endless);
    Sounds::Close();
    return arePlaying;
  };
  // _exit hands the result over as the exit code without running static destructors.
  EXPECT_EXIT(_exit(isPlayingAfterwards() ? 0 : 1), testing::ExitedWithCode(0), "");
}

TEST(Sound, IsFullyLoudFromFurtherAwayIfItIsMadeToCarry) {
  World world;
  Sounds::OpenRecorder();
  const auto tone = std::make_shared<SoundData>();
  for (int i = 0; i < tone->rate; i++)
    tone->samples.push_back(static_cast<int16_t>(10000 * std::sin(i / 10.0)));
  const auto loudness = [&](float range, float distance) {
    const Voice voice =
        Sounds::Play(tone, {.positional = true, .position = {0, 0, distance}, .range = range});
    world.Frame(0.1);
    Sounds::TakeRecording();  // the mixer glides to a new volume
    world.Frame(0.1);
    Sounds::Stop(voice);
    return static_cast<float>(std::ranges::max(Sounds::TakeRecording().samples));
  };
  const float full = loudness(60, 1);
  // At range 60 a twelfth is 5 metres, so the minimum of 7 applies, and 14 metres give 7/14, a
  // half. At range 360 full volume reaches to 30 metres, and 60 give a half.
  EXPECT_NEAR(loudness(60, 7), full, full / 50);
  EXPECT_NEAR(loudness(60, 14), full / 2, full / 50);
  EXPECT_NEAR(loudness(360, 30), full, full / 50);
  EXPECT_NEAR(loudness(360, 60), full / 2, full / 50);
  // The output outlives the world; left open, it would make a later Open return at once.
  Sounds::Close();
}

}  // namespace
}  // namespace zr
