#pragma once

namespace zr {

// Players whose profiles are older than the lessons and locks of version 1.14 get every feature unlocked, and no lesson.
class GameFeaturesUpdater {
 public:
  static void UpdateFeaturesOnLogin();  // after every synchronisation
  static bool SlugwardIsAlreadyUpgraded();

 private:
  static void UpdatePriorTo_1_14();
  static void FixUnlocks();
};

}  // namespace zr
