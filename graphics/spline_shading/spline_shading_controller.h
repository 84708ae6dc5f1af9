#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "foundation/maths/filters.h"
#include "platform/scene/object.h"
#include "rendering/spline_shading/color_settings.h"

namespace zr {

class CarController;
class LocationRenderSettings;
class Material;
class SegmentShading;

// Implemented by the component below a car that draws its projected shadow.
class CarShadowSource {
 public:
  virtual ~CarShadowSource() = default;
  virtual std::shared_ptr<Material> ShadowMaterial() = 0;  // that of this car alone; null while it has none
};

// Lights the car on its object by the road under it. In every frame it turns the baked colours there into an ambient
// gradient for the car's materials, a colour for its road effects and the strength of its projected shadow.
class SplineShadingController : public Component {
 public:
  bool showsProbe = false;  // for developers: a ball above the car with its gradient

  Color roadFxColor;  // in this frame

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table) { table.Field("showsProbe", &SplineShadingController::showsProbe); }

 private:
  // None while the car has not been on a segment with baked shading.
  std::optional<AmbientGradient> SampleRoad(LocationRenderSettings& location);

  std::vector<std::shared_ptr<Material>> _materials;  // those that take the gradient
  Ref<CarController> _carController;
  Ref<CarShadowSource> _shadow;
  int _lastSegmentId = -1;
  Ref<SegmentShading> _lastSegmentShading;
  ExpFilter _inTheAirFilter{0, 0.2f};
};

}  // namespace zr
