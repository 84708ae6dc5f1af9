#pragma once

#include "foundation/startup/singletons.h"

namespace zr {

// Reports to the social network's SDK that the game was started or has come back to the front, with the player's
// advertising choices. It is made once the player's age is known.
class SocialAppAnalytics : public SingletonDontdestroy<SocialAppAnalytics> {
 public:
  static void SetupAdvertiserTracking();

  void OnCreated() override;

 private:
  void InitSdk();
  static void ActivateApp();
};

}  // namespace zr
