/*
 * Takes the baked colours of the road under a car and hands them on to the car's materials in each
 * frame. OnStarted collects the materials that have the ambient property. OnFrame gets a gradient
 * from SampleRoad, or from fixed settings when spline based shading is off, and writes it to them.
 * SampleRoad remembers the last segment's shading, so that a car off the road keeps a source of
 * colour, and sets the shadow's strength and roadFxColor on the way.
 */
#include "graphics/spline_shading/spline_shading_controller.h"

#include "foundation/scenes/destroy_for_server.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"
#include "race/car/controller/car_controller.h"
#include "race/session/scene/race.h"
#include "rendering/location/location_render_settings.h"
#include "rendering/materials/color_maths.h"
#include "rendering/post/post_processor.h"
#include "rendering/shaders/snid.h"
#include "rendering/spline_shading/light_probe_drawer.h"
#include "rendering/spline_shading/segment_shading.h"

namespace zr {

template struct Registered<SplineShadingController>;

void SplineShadingController::OnCreated() { DestroyForServer(*this); }

void SplineShadingController::OnStarted() {
  _carController = Get<CarController>();
  _shadow = Object().GetInChildren<CarShadowSource>(true);
  for (const Ref<MeshRenderer>& renderer : Object().GetAllInChildren<MeshRenderer>(true))
    for (size_t i = 0; i < renderer->MaterialCount(); ++i) {
      std::shared_ptr<Material> material = renderer->MaterialAt(i);
      if (!material->Has(Snid::Inst().centerAmbientId)) continue;
      if (!material->path.empty()) {  // still the asset that all cars share
        // The list is brought to full length before it is indexed. The clone replaces the asset in
        // this renderer alone; writing to the asset would tint other cars by the road under this
        // one.
        renderer->materials.resize(renderer->MaterialCount());
        renderer->materials[i] = material = material->Clone();
      }
      _materials.push_back(std::move(material));
    }
}

void SplineShadingController::OnFrame() {
  const Ref<LocationRenderSettings> location = LocationRenderSettings::Instance();
  if (!location) return;
  std::optional<AmbientGradient> gradient;
  if (location->splineBasedShadingEnabled) {
    gradient = SampleRoad(*location);
    // The materials and roadFxColor keep their last values.
    if (!gradient) return;
  } else {
    const SplineShadingColorSettings& settings = location->splineShadingColorSettings;
    // Without a race the gradient stays empty, and the materials get the neutral values below.
    if (Race::Instance()) gradient = {settings.topMultyply, settings.bottomMultyply};
    roadFxColor = {};
  }

  // The gradient is stored as its middle and the way from there to the top. A top of 0.8 and a
  // bottom of 0.2 give 0.5 and 0.3, from which both ends can be had again by adding and
  // subtracting.
  const Color center = gradient ? (gradient->top + gradient->bottom) * 0.5f : Color();
  const Color delta = gradient ? gradient->top - center : Color{0, 0, 0, 1};
  const Vec3 up = Object().Up();
  for (const auto& material : _materials) {
    material->Set(Snid::Inst().centerAmbientId, center);
    material->Set(Snid::Inst().topMinusCenterAmbientId, delta);
    material->Set(Snid::Inst().carUpDirection, up);
  }
  if (const Ref<PostProcessor> post = PostProcessor::Instance(); showsProbe && gradient && post)
    LightProbeDrawer::DrawOne(*post->SceneCamera(), Object().Position() + up * 2, up, gradient->top,
                              gradient->bottom, 0.5f);
}

std::optional<AmbientGradient> SplineShadingController::SampleRoad(LocationRenderSettings& location) {
  const RoadPosition& place = _carController->RoadState();
  const bool isOnSegment = RoadPositionStatic::GetSegment(place);
  // The shading is looked up only when the segment changes. Off the road the exchange isn't
  // reached, so both the id and the shading of the last segment stay.
  if (isOnSegment && std::exchange(_lastSegmentId, place.segmentId) != place.segmentId)
    _lastSegmentShading = SegmentShading::Of(place.segmentId);
  if (!_lastSegmentShading) {
    // A car that hasn't touched a segment yet just waits. One on a segment without shading turns
    // the setting off for the whole location, which also keeps the warning from coming again in
    // the next frame.
    if (isOnSegment) {
      LogWarning("Spline shading isn't baked in this scene");
      location.splineBasedShadingEnabled = false;
    }
    return {};
  }

  const SplineShadingColorSettings& settings = location.splineShadingColorSettings;
  const auto [light, albedo] = _lastSegmentShading->SampleColors(place.splineParameter, place.LanePosition());
  // The filter eases between ground and air, so the colours don't jump when the car takes off or
  // lands.
  _inTheAirFilter.desired = _carController->IsInTheAir() ? 1 : 0;
  _inTheAirFilter.Apply(Time::Delta());
  if (const std::shared_ptr<Material> shadow = _shadow ? _shadow->ShadowMaterial() : nullptr) {
    // The sum of the channels can reach 3 for white light. With an influence of 0.2 and a minimum
    // of 0.1, a grey light of 0.5 gives 1.5 * 0.2 + 0.1 = 0.4 as the shadow's alpha.
    const float strength =
        (light.r + light.g + light.b) * settings.carShadowLightInfluence + settings.carShadowMinIntencity;
    shadow->Set(Shader::MainColorId(), Color{0, 0, 0, Clamp01(strength)});
  }
  roadFxColor = settings.GetRoadFXColor(light);
  return settings.GetColors(light, albedo, Object().Up(), _inTheAirFilter.current);
}

}  // namespace zr
