#pragma once

#include <memory>
#include <optional>

#include "rendering/location/parameters_data.h"

namespace zr {

// A part of the location with a look of its own: the unit cube around its object, which must not move.
class RenderSettingsVolume : public Component {
 public:
  // Share of the way from a face to the centre over which its weight rises to 1.
  float transitionSoftness = 1;
  ParametersData data;

  static void Describe(FieldTable& table);
};

// Blends the volumes that the camera is in, and the timed looks that are playing, into the scene's look. The look is
// saved when the first of them begins and written back when the last one ends.
class RenderSettingsVolumeController {
 public:
  // Both do nothing without a post-processor and a location.
  static void Update(const Vec3& cameraPosition);
  static void Update();  // for the post-processor's active camera

  static void Play(std::shared_ptr<const CameraFXRenderSettings> settings);  // ignored while 32 are playing
  static void Reset();  // restores the look, and finds the volumes anew with the next update
  static void ClearStaticResources();

  static std::optional<ParametersData>& SavedData();
};

}  // namespace zr
