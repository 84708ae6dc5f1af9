#pragma once

#include "foundation/startup/singletons.h"
#include "schema/enumerations/common.h"

namespace zr {

// Tells which skins and car models are switched off: by the configuration, for every version of the game or for this
// one, or by the running season. The configuration is read at the first question and never again, so that no car
// vanishes from a list during a session; the season is asked every time.
class CarSkinDisableManager : public SingletonDontdestroy<CarSkinDisableManager> {
 public:
  static bool IsDisabledSkin(schema::CarBaseId id);
  static bool IsDisabledCar(schema::CarModel model);

  void Init() override;
};

}  // namespace zr
