#pragma once

#include <string>

#include "platform/scene/object.h"

namespace zr {

// Makes a track raceable: builds its grid, respawn points and finish line from the track's file, and offers them to the
// Race under a code name, which race definitions use. Stands on the Road's object.
class RaceCourse : public Component {
 public:
  std::string trackCodeName;
  // 1 is the front of the grid. In team races he starts elsewhere, and only the intro's cameras stand around this place.
  int playerGridPlace = 5;

  void OnCreated() override;
  static void Describe(FieldTable& table);
};

// Gives the Road and the RaceCourse on its object the track of the selected race, before anything is built. With no
// race, or one that this scene has no track for, it is the scene's first track.
class RouteChoice : public Component {
 public:
  void OnCreated() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
