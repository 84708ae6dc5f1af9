#pragma once

#include <string>

#include "platform/content/fields.h"
#include "rendering/quality/device_class.h"
#include "rendering/quality/fast_subscription_event.h"

namespace zr::ZRQualitySettings {

// The number is how many screen refreshes a frame waits for.
enum class TargetFPS { _Unlimited, _60, _30 };

// How much the game asks of the device. Until the player has saved another one, it is derived from the device at every start.
struct Profile {
  TargetFPS targetFps = TargetFPS::_Unlimited;
  int textureResolutionDownsample = 0;  // 0..8: how many of their finest levels the textures leave out
  float resolutionMultiplier = 0;       // 0.1..1: size of the scene texture against the screen
  bool useObstacles = false;            // the optional objects of a track are loaded
  bool useVfx = false;                  // full post-processing and the optional effects
  bool useSfx = false;                  // only stored and reported
  bool fitsResolution = false;  // the multiplier follows the cores and the window: see FitSoftwareResolution

  // The one that was applied last; until then all its fields are zero.
  static Profile& Current();
  static bool TurnOffVFX() { return !Current().useVfx; }
  static inline FastSubscriptionEvent<Profile> onApply;

  static void Load();  // and applies it
  static void Save(const Profile& profile);
  static Profile GenerateDefaultForAndroid(const DeviceClass& device = DeviceClass::Current());
  static Profile GenerateDefault();  // for this device, whatever its kind
  // Lets that default's resolution follow these cores and the window's size where there is no graphics card, so that a race is
  // drawn in time. Only the game itself asks for it: pictures of tests and tools are the same on every machine.
  static void FitSoftwareResolution(int cores);
  static std::string DownsampleToFraction(int downsample);  // "1", "1/2", "1/4"

  void UseAutomaticResolution();  // the default's

  void Apply();  // clamps its fields, makes it the current one and tells everything that depends on it

  bool operator==(const Profile&) const = default;
  static void Describe(FieldTable& table);
};

}  // namespace zr::ZRQualitySettings
