/*
 * Plays short shots on copies of camera templates, which are kept in a list in the world state.
 * Starting, skipping and measuring a shot go through GetInstantiatedCamera, so they reach the same
 * copy and its director.
 */
#include "graphics/cameras/cinematics/shot_target.h"

#include "foundation/objects/object_extensions.h"
#include "platform/core/world_state.h"
#include "platform/timeline/playable_director.h"
#include "race/session/challenges/chalenge_abstract.h"

namespace zr {

template struct Registered<ShotTargetCamera>;
template struct Registered<ShotTargetPoint>;

namespace {

struct ShotCameras {
  std::vector<Ref<ShotTargetCamera>> copies;
};

}  // namespace

ShotTargetCamera& ShotTargetCamera::GetInstantiatedCamera() {
  // A copy stands for itself; otherwise a call on it would make a copy of the copy.
  if (_cameraReference) return *this;
  std::vector<Ref<ShotTargetCamera>>& copies = WorldState<ShotCameras>().copies;
  // Drops the copies that have been destroyed, since the loop below dereferences each entry.
  std::erase(copies, nullptr);
  for (const Ref<ShotTargetCamera>& copy : copies)
    if (copy->_cameraReference.Get() == this) return *copy;
  ShotTargetCamera& copy = *copies.emplace_back(Copy(Ref(this)));
  // The search above finds the copy by this link. Without it each call would add another one.
  copy._cameraReference = this;
  return copy;
}

void ShotTargetCamera::StartShot(SceneObject& target) {
  const ShotTargetCamera& copy = GetInstantiatedCamera();
  // Stopped first, so that the target doesn't change during a running shot.
  copy._playableDirector->Stop();
  copy._camera->follow = copy._camera->lookAt = target;
  copy._playableDirector->Play();
}

void ShotTargetCamera::SkipShot() { GetInstantiatedCamera()._playableDirector->Stop(); }

float ShotTargetCamera::Duration() {
  return GetInstantiatedCamera()._playableDirector->playableAsset->Duration();
}

void ShotTargetCamera::StopAllShots() { DestroyAndClear(WorldState<ShotCameras>().copies); }

void ShotTargetCamera::Describe(FieldTable& table) {
  using T = ShotTargetCamera;
  table.Field("playableDirector", &T::_playableDirector);
  table.Field("camera", &T::_camera);
}

void ShotTargetPoint::Describe(FieldTable& table) {
  using T = ShotTargetPoint;
  table.Field("shotCamera", &T::_shotCamera);
  table.Field("chalenge", &T::_chalenge);
}

}  // namespace zr
