#pragma once

#include <memory>

#include "schema/types/enumerations.h"
#include "ui/widgets/car_render/car_render_view_controller.h"

namespace zr {

class Image;
class Texture;

// Takes one picture of a car, as large as the image that then shows it and clear around the car. It is seen from the
// direction of the stage's current camera. Without a car the texture is blank and the image stays as it is.
struct CarRenderRuntime {
  static std::shared_ptr<Texture> LoadbyBaseId(schema::CarBaseId baseId, WheelsOrientation wheels,
                                               CarRenderViewController& stage, Image& image);
  static std::shared_ptr<Texture> LoadByCarPrefab(Ref<SceneObject> prefab, WheelsOrientation wheels,
                                                  CarRenderViewController& stage, Image& image);
};

}  // namespace zr
