#pragma once

#include "platform/scene/object.h"

namespace zr {

class Animator;
class SpriteRenderer;

// A sign beside the track that faces the race camera. It shows only while it is on the screen and the player is near.
class BillboardCamera : public Component {
 public:
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SpriteRenderer> _renderer;  // must stay active while the container is hidden
  Ref<SceneObject> _container;
  float _showDistance = 80;  // metres

  Ref<Camera> _camera;
};

// An upright hologram that pops up when the player drives towards it, and folds away once the car has passed.
class BillboardSprite : public Component {
 public:
  void OnCreated() override;
  void OnEnabled() override { SetAppeared(false); }
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  void SetAppeared(bool appeared);

  Ref<SpriteRenderer> _renderer;
  Ref<Animator> _animator;
  float _distanceShowAnimation = 80;  // metres

  bool _isAppeared = false;
};

}  // namespace zr
