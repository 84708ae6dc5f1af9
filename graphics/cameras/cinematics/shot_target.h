#pragma once

#include "platform/scene/object.h"

namespace zr {

class ChalengeAbstract;
class PlayableDirector;
class VirtualCamera;

// A short shot of a target, filmed by a virtual camera that a director moves. A template plays its shots on one copy,
// which it makes at the first.
class ShotTargetCamera : public Component {
 public:
  void StartShot(SceneObject& target);
  void SkipShot();
  float Duration();  // seconds
  ShotTargetCamera& GetInstantiatedCamera();
  static void StopAllShots();  // destroys the copies

  static void Describe(FieldTable& table);

 private:
  Ref<PlayableDirector> _playableDirector;
  Ref<VirtualCamera> _camera;
  Ref<ShotTargetCamera> _cameraReference;  // of a copy: its template
};

// A place of the track that is shown by a shot, for the challenge that waits there.
class ShotTargetPoint : public Component {
 public:
  Ref<ShotTargetCamera> ShotCamera() const { return _shotCamera; }
  Ref<ChalengeAbstract> Chalenge() const { return _chalenge; }
  static void Describe(FieldTable& table);

 private:
  Ref<ShotTargetCamera> _shotCamera;
  Ref<ChalengeAbstract> _chalenge;
};

}  // namespace zr
