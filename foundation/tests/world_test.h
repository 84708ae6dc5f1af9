/*
 * Gives each test a world over a temporary content folder, with helpers to write files and run
 * frames, and collects logged errors from the constructor's body until the destructor.
 */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "platform/log.h"
#include "platform/world.h"

namespace zr {

// A world with a content folder of its own, and the errors that were logged.
class WorldTest : public testing::Test {
 protected:
  WorldTest() {
    _token = AddLogListener([this](LogLevel level, std::string_view text) {
      if (level == LogLevel::Error) errors.emplace_back(text);
    });
  }
  ~WorldTest() override {
    // The listener holds this object, so it must go before the members do.
    RemoveLogListener(_token);
    std::filesystem::remove_all(folder);
  }

  void Write(const std::string& path, std::string_view text) {
    std::filesystem::create_directories((folder / path).parent_path());
    std::ofstream(folder / path) << text;
  }
  void Frames(int count, double seconds = 0.02) {
    for (int i = 0; i < count; i++) world.Frame(seconds);
  }

  std::vector<std::string> errors;
  std::filesystem::path folder = testing::TempDir() + "foundation" + std::to_string(getpid());
  // Must be declared after the folder, whose path it takes on construction.
  World world{{.contentFolder = folder}};

 private:
  int _token;
};

}  // namespace zr
