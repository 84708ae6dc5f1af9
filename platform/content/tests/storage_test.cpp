/*
 * Runs the storage against real files in a World's data folder. Contents are read when first asked
 * for and forgotten when the world ends, so a test starts a second World to see what truly reached
 * the disk, and damages a file before the first access to it.
 */
#include "platform/content/storage.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <filesystem>

#include "platform/core/application.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

TEST(Storage, OutlivesTheWorld) {
  std::string folder = testing::TempDir() + "storage_test";
  for (int run = 0; run < 2; ++run) {
    World world({.dataFolder = folder});
    // The first run only writes. The second finds its values on the disk, as the end of the first
    // world has emptied the memory.
    if (run == 1) {
      EXPECT_EQ(Preferences::GetInteger("laps"), 3);
      // The number 3 is not turned into text; another type counts as missing.
      EXPECT_EQ(Preferences::GetText("laps", "no text"), "no text");
      EXPECT_EQ(SecretStore::Read("token"), "s3cret");
      struct stat info;
      ASSERT_EQ(stat((folder + "/secrets.json").c_str(), &info), 0);
      EXPECT_EQ(info.st_mode & 0777, 0600u);
    }
    Preferences::Set("laps", 3);  // saved when the world ends
    SecretStore::Write("token", "s3cret");
  }
}

TEST(Storage, SavesPreferencesWhenThePlayerLeaves) {
  World world;
  Preferences::Set("laps", 3);
  EXPECT_FALSE(DataFiles::Exists("preferences.json"));
  Application::onFocusChanged.SafetyInvoke(false);
  EXPECT_TRUE(DataFiles::Exists("preferences.json"));
}

TEST(Storage, SavesPreferencesSoonEnoughForACrash) {
  World world;
  Preferences::Set("laps", 3);
  world.Frame(1);
  EXPECT_FALSE(DataFiles::Exists("preferences.json"));
  // The change is due five seconds after Set. One frame of a second is too early; five more make
  // six seconds, past the limit.
  for (int second = 0; second < 5; second++) world.Frame(1);
  EXPECT_TRUE(DataFiles::Exists("preferences.json"));
}

TEST(Storage, KeepsAsideWhatItCannotRead) {
  World world;
  DataFiles::Write("preferences.json", "{ broken");
  EXPECT_EQ(Preferences::GetInteger("laps", 7), 7);
  EXPECT_EQ(DataFiles::Read("preferences.json.broken"), "{ broken");
}

TEST(Storage, SecretsOutliveDamageToEitherFile) {
  std::string folder = testing::TempDir() + "secrets_test";
  std::filesystem::remove_all(folder);
  {
    World world({.dataFolder = folder});
    SecretStore::Write("token", "s3cret");
  }
  // The main file has to be damaged first: reading the copy writes both again, which the next
  // round needs. A damaged copy isn't noticed while the main file can be read, so it stays
  // damaged.
  for (const char* damaged : {"secrets.json", "secrets.json.copy"}) {
    // One content is no JSON at all, the other is valid JSON but no object.
    for (const char* content : {"{ broken", "null"}) {
      World world({.dataFolder = folder});
      DataFiles::Write(damaged, content);
      EXPECT_EQ(SecretStore::Read("token"), "s3cret") << damaged << ": " << content;
    }
  }
}

TEST(Storage, StaysInItsFolder) {
  World world;
  for (const char* path : {"../x", "/etc/passwd", "a/../../x", "", "."})
    EXPECT_THROW(DataFiles::FullPath(path), std::invalid_argument) << path;
  EXPECT_TRUE(DataFiles::Write("a/b/../c.txt", "x"));
  EXPECT_EQ(DataFiles::Read("a/c.txt"), "x");
}

}  // namespace
}  // namespace zr
