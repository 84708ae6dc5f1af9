#pragma once

#include <string_view>

#include "platform/scene/object.h"

namespace zr {

// Every skin of a design in content/cars/models/ has two templates that no file holds:
//
//   cars/MODEL/BASE_ID        the car that drives; cars/MODEL is that of the first skin
//   cars/MODEL/BASE_ID/look   the same car to look at, without anything that drives it
//
// The first has its look only in a world that is drawn. Elsewhere, as on the race server, it has the same nodes and the
// bounds of its body, but no meshes, materials or components of the look.
struct CarTemplates {
  // The template to look at, for the path of one that drives. None for an empty path. It lasts until the next change
  // of scenes.
  static Ref<SceneObject> LoadLook(std::string_view prefab);

  // For tests of the look that need no device. Call it before the first car is loaded.
  static void DressUndrawnCars();
  static bool DressesCars();  // whether the cars that drive have their look and their effects
};

}  // namespace zr
