/*
 * Runs two effects that belong to the chase camera's car. AttachToCar hands over the car, and each
 * OnFrame does nothing until it has one. The speed effect first takes its pose from the camera and
 * then its opacity from the car's speed, while the road effect switches its objects to suit the
 * ground.
 */
#include "graphics/track_fx/zones/camera_effects.h"

#include "foundation/objects/object_extensions.h"
#include "platform/core/time.h"
#include "platform/particles/particle_system.h"
#include "race/car/processor/car_network_processor.h"

namespace zr {

template struct Registered<VFXSpeedEffect>;
template struct Registered<VFXRoadSurfaceEffect>;

void VFXSpeedEffect::AttachToCar(CarController& car, CarCamera& camera) {
  _car = car;
  // Another kind of camera gives null here, and OnFrame then leaves the effect as it is.
  _camera = dynamic_cast<CarCameraMain*>(&camera);
}

void VFXSpeedEffect::OnCreated() {
  // The opacities must be stored before SetOpacity first overwrites them: it scales these stored
  // values, so the changes don't pile up from frame to frame. The list needs at least one system.
  const ParticleColor& color = _particleList.at(0)->startColor;
  _startColorCachedMinAlpha = color.colorMin.a;
  _startColorCachedMaxAlpha = color.color.a;
}

void VFXSpeedEffect::OnFrame() {
  constexpr float referenceSpeedKmh = 176;
  if (!_car || !_camera) return;
  Follow();
  const float speed = _car->CurrentSpeedKmh();
  // At 88 km/h the share is 0.5, and above 176 it exceeds 1. With the default start of 48 the
  // lines appear at 0.27 rather than fading in from zero.
  SetOpacity(speed < _startVFXSpeedKmh ? 0 : speed / referenceSpeedKmh);
}

void VFXSpeedEffect::Follow() {
  constexpr float leansFrom = 0.001f, slidesFrom = 0.0001f;  // sines of the turn in one frame
  const SceneObject& camera = _camera->Object();
  const Quat heading = _camera->POI().rotation;
  // Last frame's right against the present forward gives the sine of the turn, positive to the
  // right. In the first frame the stored vector is still zero, so nothing leans.
  const float turn = Dot(_prevCamPOIRight, heading * Vec3::Forward());
  Object().SetRotation(std::fabs(turn) > leansFrom
                           ? heading * Quat::AngleAxis(_rotationMultiplier * Sign(turn), camera.Up())
                           : heading);

  Vec3 shift;
  if (std::fabs(turn) > slidesFrom) {
    // This needs the rotation just set above. The filter moves on only at the end, so the shift
    // trails the turn by a frame, and it goes against the turn.
    _positionShiftFilter.desired = (1 - Dot(camera.Forward(), Object().Forward())) * _shiftMultiplier;
    shift = camera.Right() * (Sign(-turn) * _positionShiftFilter.current);
  }
  Object().SetPosition(camera.Position() + camera.Rotation() * _offsetFromCamera + shift);
  _prevCamPOIRight = heading * Vec3::Right();
  _positionShiftFilter.Apply(Time::Delta());
}

void VFXSpeedEffect::SetOpacity(float share) const {
  for (const Ref<ParticleSystem>& system : _particleList) {
    ParticleColor& color = system->startColor;
    color.mode = ParticleColor::Mode::TwoColors;
    color.colorMin.a = share * _startColorCachedMinAlpha;
    color.color.a = share * _startColorCachedMaxAlpha;
  }
}

void VFXRoadSurfaceEffect::OnFrame() {
  if (!_car) return;
  for (const VFXByRoadSurfaceType& entry : _vfxList)
    SetActiveSafe(entry.vfx, entry.surfaceType == _car->NetworkProcessor().Road_SurfaceType());
}

void VFXSpeedEffect::Describe(FieldTable& table) {
  using T = VFXSpeedEffect;
  table.Field("shiftMultiplier", &T::_shiftMultiplier);
  table.Field("rotationMultiplier", &T::_rotationMultiplier);
  table.Field("offsetFromCamera", &T::_offsetFromCamera);
  table.Field("startVFXSpeedKmh", &T::_startVFXSpeedKmh);
  table.Field("particleList", &T::_particleList);
}

void VFXRoadSurfaceEffect::VFXByRoadSurfaceType::Describe(FieldTable& table) {
  using T = VFXByRoadSurfaceType;
  table.Field("surfaceType", &T::surfaceType);
  table.Field("vfx", &T::vfx);
}

void VFXRoadSurfaceEffect::Describe(FieldTable& table) {
  table.Field("vfxList", &VFXRoadSurfaceEffect::_vfxList);
}

}  // namespace zr
