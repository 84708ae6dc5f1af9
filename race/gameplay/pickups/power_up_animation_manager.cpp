/*
 * Gives the pick-ups in view one common rotation each frame, worked out from a single phase. A
 * camera has to be attached first, which the attacher does whenever its object is enabled; the
 * latest one attached decides what counts as in view.
 */
#include "race/gameplay/pickups/power_up_animation_manager.h"

#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "race/gameplay/pickups/power_up.h"
#include "race/net/is_race_seen.h"

namespace zr {

void PowerUpAnimationManager::AttachCamera(Camera& camera, float customCullingDistance) {
  _camera = camera;
  // Copied, so a later change of cullingDistance takes effect only with the next attachment.
  _activeCullingDistance = customCullingDistance;
}

void PowerUpAnimationManager::OnFrame() {
  if (!_camera || !IsRaceSeen()) return;
  // Wraps at a whole turn: 0.98 plus 0.1 s at 0.5 turns per second gives 0.03, or 10.8 degrees.
  _phase = Repeat(_phase + Time::Delta() * rotationSpeed, 1);
  const Matrix worldToClip = _camera->Projection() * _camera->View();
  const Quat rotation = Quat::AngleAxis(_phase * 360, Vec3::Up());
  for (PowerUp* powerUp : PowerUp::Instances()) {
    if (powerUp->data.reward == PowerUpReward::SpeedUpZone) continue;
    const Vec3 position = powerUp->Position();
    const Vec4 clip = worldToClip.Project({position.x, position.y, position.z, 1});
    // In a perspective view w is the depth, negative behind the camera. Comparing x with w saves a
    // division: at a depth of 50 and a limit of 1.1, x may reach 55 to either side. Height isn't
    // tested.
    if (clip.w >= 0 && clip.w <= _activeCullingDistance && std::fabs(clip.x) <= clip.w * cullingViewX)
      powerUp->Object().SetLocalRotation(rotation);
  }
}

void PowerUpAnimationManager::Describe(FieldTable& table) {
  using T = PowerUpAnimationManager;
  table.Field("rotationSpeed", &T::rotationSpeed)
      .Field("cullingDistance", &T::cullingDistance)
      .Field("cullingViewX", &T::cullingViewX);
}
template struct Registered<PowerUpAnimationManager>;

void CameraPowerUpAnimationManagerAttacher::OnEnabled() {
  if (const Ref<PowerUpAnimationManager> manager = PowerUpAnimationManager::Instance())
    manager->AttachCamera(*Get<Camera>(),
                          useOverrideCulling ? overrideCullingDistance : manager->cullingDistance);
}

void CameraPowerUpAnimationManagerAttacher::Describe(FieldTable& table) {
  using T = CameraPowerUpAnimationManagerAttacher;
  table.Field("useOverrideCulling", &T::useOverrideCulling)
      .Field("overrideCullingDistance", &T::overrideCullingDistance);
}
template struct Registered<CameraPowerUpAnimationManagerAttacher>;

}  // namespace zr
