#pragma once

#include "platform/content/resources.h"

namespace zr {

class RandomQuadsSettings;
struct CameraFXRenderSettings;

// What one event of the game does to the whole picture. Each part is optional.
struct FullScreenFX : Asset {
  std::shared_ptr<RandomQuadsSettings> randomQuads;  // in front of the race camera
  std::shared_ptr<CameraFXRenderSettings> renderSettings;
  bool distortionWave = false;

  void Play() const;
  static void Describe(FieldTable& table);
};

}  // namespace zr
