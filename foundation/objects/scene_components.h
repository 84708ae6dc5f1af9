#pragma once

#include <functional>
#include <vector>

#include "platform/canvas/pointer.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/renderer.h"
#include "platform/scene/object.h"

// Small components with which scenes switch, place or restrict objects without code.

namespace zr {

// After a delay, switches a list of objects on or off once, then deactivates its own object.
class SceneObjectActivator : public Component {
 public:
  std::vector<Ref<SceneObject>> objects;
  float delay = 0;  // scaled seconds
  bool state = true;

  void OnFrame() override;
  static void Describe(FieldTable& table);
};

// Mirrors its object's state to its followers: they are activated, deactivated and destroyed with it.
class SceneObjectStateBroadcaster : public Component {
 public:
  std::vector<Ref<SceneObject>> followers;

  void OnCreated() override { FollowersSetActive(Object().IsActiveInHierarchy()); }
  void OnEnabled() override { FollowersSetActive(true); }
  void OnDisabled() override { FollowersSetActive(false); }
  void OnDestroyed() override;
  void FollowersSetActive(bool active);
  static void Describe(FieldTable& table);
};

// Tells code of another object that its own object is being destroyed.
class OnLateDestroy : public Component {
 public:
  std::function<void()> action;

  void OnDestroyed() override {
    if (action) action();
  }
  static void Describe(FieldTable&) {}
};

// Keeps the camera's horizontal field of view the same on every screen.
class HorizontalFOVLock : public Component {
 public:
  float fixedHorizontalFOV = 60;  // degrees

  void OnEnabled() override { RestoreFov(); }
  void RestoreFov();
  static void Describe(FieldTable& table);
};

class HideOnClick : public Component, public PointerClickHandler {
 public:
  Ref<SceneObject> target;

  void OnPointerClick(PointerEvent& event) override;
  static void Describe(FieldTable& table);
};

// Follows a camera: its own target while that is enabled, otherwise the scene's main camera.
class MoveToMainCamera : public Component {
 public:
  Ref<Camera> targetCamera;

  void OnFrame() override;
  static void Describe(FieldTable& table);
};

// Shown only to players of one age, as the age gate found it.
class ShowOnlyForAge : public Component {
 public:
  enum class Age { None, Child, Adult };
  Age age = Age::Adult;

  void OnEnabled() override;
  static void Describe(FieldTable& table);
};

// Shown only on some platforms.
class ShowOnlyForPlatform : public Component {
 public:
  enum Platform { None = 0, Ios = 1, Android = 2, Editor = 4 };  // a desktop shows what Android phones do
  int platform = None;                                           // bits

  static Platform GetPlatform();
  void OnStarted() override;
  static void Describe(FieldTable& table);
};

// Its first child is hidden while a race is on.
class ChildDisableInRace : public Component {
 public:
  void OnFrame() override;
  static void Describe(FieldTable&) {}
};

// How large an object's part of the lightmap is, and where it lies.
class CustomLightmapScale : public Component {
 public:
  float lightmapScale = 1;
  Vec4 lightmapScaleOffset{1, 1, 0, 0};  // scale, then offset

  static void Describe(FieldTable& table);
};

// Marks a camera that only those who build scenes look through. The game switches its object off.
class SceneCameraFollower : public Component {
 public:
  bool deactivateOnDevice = true;

  void OnCreated() override { OnEnabled(); }
  void OnEnabled() override;
  static void Describe(FieldTable& table);
};

// Deletes each child that stands where an earlier one does: for those who build scenes.
class TransformDuplicateRemover : public Component {
 public:
  void DeleteDuplicates();
  static void Describe(FieldTable&) {}
};

// Drops its object onto the surface below: for those who build scenes.
class DropToRoad : public Component {
 public:
  bool execute = false;      // set it to request one drop
  float verticalOffset = 0;  // metres above the surface
  Ref<Renderer> mesh;        // the renderer with the lowest part; null: the one on an object named "shadow"

  void Execute();
  void OnFrame() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
