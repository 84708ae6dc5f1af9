#pragma once

#include <string>
#include <string_view>

#include "platform/core/enumeration.h"

namespace zr {

// The game's scenes; the members' names are those of the files in content/scenes/. Values are stored.
enum class SceneName {
  Auth = 0,
  Loading = 19,
  Start = 21,
  Init = 27,
  FirstLoading = 28,
  Level_NY_new_circle = 30,
  NY_BIG = 36,
  Garage_new = 37,
  LONDON_test = 39,
  empty = 43,
  Track_tutorial = 45,
  Intro = 46,
  Intro_new = 50,
  TOKYO = 51,
  Garage_new_halloween = 52,
  Garage_new_christmass = 53,
  OfferTunnel = 54,
  Tracks_tests = 55,
  Tracks_tests_TEMPLATE = 56,
  NY_BIG_rating_tests = 57,
  MemoryLeakDetector = 58,
  UnsupportedDevice = 59,
  Beijing = 60,
  Garage_new_china = 61,
  Garage_for_screens = 62,
};

enum class City { None, NY, London, Tokyo, Beijing };

std::string GetName(SceneName scene);               // throws for a value that is no scene
SceneName GetSceneNameEnum(std::string_view name);  // an unknown name is logged and reads as NY_BIG
City GetSceneNameCity(std::string_view name);  // None for an empty name; a scene without a city is logged

}  // namespace zr
