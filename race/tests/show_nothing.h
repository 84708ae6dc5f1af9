#pragma once

#include "platform/canvas/canvas.h"
#include "platform/drawing/camera.h"
#include "platform/scene/world.h"

namespace zr {

// Switches the cameras and the HUD off, so that a frame costs what it does on a race server.
inline void ShowNothing() {
  for (const Ref<Camera>& camera : World::Current().FindAll<Camera>()) camera->Object().SetActive(false);
  for (const Ref<Canvas>& canvas : World::Current().FindAll<Canvas>()) canvas->Object().SetActive(false);
}

}  // namespace zr
