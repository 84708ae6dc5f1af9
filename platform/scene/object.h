#ifndef ZR_PLATFORM_OBJECT_H
#define ZR_PLATFORM_OBJECT_H

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/content/fields.h"
#include "platform/core/life.h"
#include "platform/maths/maths.h"
#include "platform/scene/routine.h"

// Scenes are trees of scene objects, and what an object does comes from its components.
//
// A component lives: constructed, stored fields restored, OnCreated, OnEnabled, OnStarted (before its first physics
// step or frame), then OnStep, OnFrame and OnLateFrame again and again, OnDisabled, OnDestroyed. OnCreated runs when
// its object first becomes active in the hierarchy, inside the call that made it so; a component whose object never
// was active gets no hooks at all. When a scene loads or a tree is copied, all of it exists before the first hook runs.
//
// Hooks run in the order of the types' priorities. Within a priority, components that were loaded or copied together
// run in hierarchy order, and others in the order of their creation. An exception thrown by a hook is logged and ends
// only that hook, unless it is a FatalError.

namespace zr {

class Camera;
class Collider;
class Component;
class Scene;
class SceneObject;
struct Contact;

// Destroys at the end of this frame, or of the first frame after that many scaled seconds. The hooks then run, and
// every Ref becomes null.
void Destroy(Ref<SceneObject> object, float afterSeconds = 0);
void Destroy(Ref<Component> component, float afterSeconds = 0);
// Destroys inside the call. The memory is kept until no hook of the object can be running any more.
void DestroyNow(Ref<SceneObject> object);
void DestroyNow(Ref<Component> component);

// Copies the whole tree of an object, in a scene or a template, and gives the copy's counterpart. Stored fields are
// copied deeply, assets are shared, references inside the tree point into the copy. The copy keeps the original's
// name, tag, layer and pose relative to its parent, and is active if the original was.
Ref<SceneObject> Copy(Ref<SceneObject> original, Ref<SceneObject> parent = {});
Ref<Component> CopyComponentTree(Ref<Component> original, Ref<SceneObject> parent);
template <class T>
Ref<T> Copy(Ref<T> original, Ref<SceneObject> parent = {}) {
  return static_cast<T*>(CopyComponentTree(original, parent).Get());
}

class SceneObject final : public Living {
 public:
  // A new, active object at the root of the active scene, or below `parent`.
  static SceneObject& Create(std::string name, Ref<SceneObject> parent = {});

  std::string name;
  std::string tag;
  int layer = 0;  // 0..31, see Layers

  // --- active state ---
  bool IsActive() const { return _active; }                        // its own flag
  bool IsActiveInHierarchy() const { return _activeInHierarchy; }  // its own and all its ancestors'
  void SetActive(bool active);                                     // stores the state, then runs the hooks

  // --- hierarchy ---
  Ref<SceneObject> Parent() const { return _parent; }
  // Goes to the end of the parent's children, unless that is its parent already; none makes it a root of its scene.
  void SetParent(Ref<SceneObject> parent, bool keepWorldPose = true);
  int ChildCount() const { return static_cast<int>(_children.size()); }
  SceneObject& Child(int index) const;  // throws std::out_of_range
  const std::vector<SceneObject*>& Children() const { return _children; }
  int SiblingIndex() const;
  void SetSiblingIndex(int index);                     // clamped
  bool IsChildOf(const SceneObject& ancestor) const;   // also true for itself
  Ref<SceneObject> Find(std::string_view path) const;  // "geometry/wheelFL", inactive ones included
  Scene& InScene() const { return *_scene; }
  void SurviveSceneLoads();  // moves the object's root to the scene that survives loads; this can't be undone

  // --- pose ---
  const Vec3& LocalPosition() const { return _position; }
  const Quat& LocalRotation() const { return _rotation; }
  const Vec3& LocalScale() const { return _scale; }
  void SetLocalPosition(const Vec3& position);
  void SetLocalRotation(const Quat& rotation);
  void SetLocalScale(const Vec3& scale);
  void SetLocalPose(const Vec3& position, const Quat& rotation);
  Vec3 Position() const { return LocalToWorld().Translation(); }
  Quat Rotation() const;
  Vec3 WorldScale() const;
  void SetPosition(const Vec3& position);
  void SetRotation(const Quat& rotation);
  void SetPose(const Vec3& position, const Quat& rotation);
  const Matrix& LocalToWorld() const;
  Matrix WorldToLocal() const { return Inverse(LocalToWorld()); }
  Vec3 Right() const { return Rotation() * Vec3::Right(); }
  Vec3 Up() const { return Rotation() * Vec3::Up(); }
  Vec3 Forward() const { return Rotation() * Vec3::Forward(); }
  // A counter that changes with every change of the world pose, so that caches can tell when they are stale.
  uint32_t PoseVersion() const;
  // The same counter for all objects together, so that code that watches many poses can skip them when nothing has
  // moved.
  static uint64_t PoseChanges() { return _poseChanges; }

  // --- components: T is a component class, a base or an interface; results in the order of addition ---
  template <class T>
  T& Add() {
    return static_cast<T&>(AddComponent(TypeOf<T>()));
  }
  Component& AddComponent(const TypeInfo& type);
  const std::vector<Component*>& Components() const { return _components; }

  template <class T>
  Ref<T> Get() const;
  template <class T>
  std::vector<Ref<T>> GetAll() const;
  // This object first, then its children in hierarchy order.
  template <class T>
  Ref<T> GetInChildren(bool includeInactive = false) const;
  template <class T>
  std::vector<Ref<T>> GetAllInChildren(bool includeInactive = false) const;
  // This object first, then upwards.
  template <class T>
  Ref<T> GetInParents(bool includeInactive = false) const;

 private:
  friend class Component;
  friend class ObjectTree;  // creation, copying, hooks and the end of objects: object_tree.h
  SceneObject() = default;
  void MarkPoseChanged();

  Scene* _scene = nullptr;
  SceneObject* _parent = nullptr;
  std::vector<SceneObject*> _children;
  std::vector<Component*> _components;
  bool _active = true;
  bool _activeInHierarchy = false;
  bool _dying = false;
  Vec3 _position;
  Quat _rotation;
  Vec3 _scale = Vec3::One();
  mutable Matrix _localToWorld;
  mutable bool _poseChanged = true;  // when this is set, it is also set for all descendants
  uint32_t _poseVersion = 0;
  static inline uint64_t _poseChanges = 0;
};

class Component : public Living {
 public:
  SceneObject& Object() const { return *_object; }
  const TypeInfo& Type() const { return *_type; }
  const std::string& Name() const { return _object->name; }

  bool IsEnabled() const { return _enabled; }
  bool IsActiveAndEnabled() const { return _enabled && _object->IsActiveInHierarchy(); }
  void SetEnabled(bool enabled);  // stores the state, then runs the hook

  // The first step runs inside the call. The routine ends when this component is destroyed or its object becomes
  // inactive or is destroyed, not when only the component is disabled.
  Routine StartRoutine(Routine routine);
  void StopAllRoutines();  // also from inside one of them, which still finishes its step

  template <class T>
  Ref<T> Get() const {
    return _object->Get<T>();
  }

  // --- hooks; overriding one is all it takes, and it has to be public ---
  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  virtual void OnStarted() {}
  virtual void OnStep() {}  // physics step
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}  // after all OnFrame, routines and animations
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}
  virtual void OnTriggerEnter(Collider& /*other*/) {}
  virtual void OnTriggerStay(Collider& /*other*/) {}
  virtual void OnTriggerExit(Collider& /*other*/) {}
  virtual void OnContactBegin(const Contact&) {}
  virtual void OnContactStay(const Contact&) {}
  virtual void OnContactEnd(const Contact&) {}
  virtual void OnVisible() {}  // some camera begins to see the object's renderer
  virtual void OnInvisible() {}
  virtual void OnBeforeRender(Camera&) {}  // once for each camera that sees it

  enum Hook : uint32_t {
    Step = 1,
    Frame = 2,
    LateFrame = 4,
    Trigger = 8,
    Contacts = 16,
    Rendering = 32,
    Started = 64,
    Any = 128,  // every component type has it
  };

  template <class T>
  static constexpr uint32_t HooksOf() {
    auto overrides = [](auto own, auto base) { return !std::is_same_v<decltype(own), decltype(base)>; };
    uint32_t hooks = Any;
    if (overrides(&T::OnStarted, &Component::OnStarted)) hooks |= Started;
    if (overrides(&T::OnStep, &Component::OnStep)) hooks |= Step;
    if (overrides(&T::OnFrame, &Component::OnFrame)) hooks |= Frame;
    if (overrides(&T::OnLateFrame, &Component::OnLateFrame)) hooks |= LateFrame;
    if (overrides(&T::OnTriggerEnter, &Component::OnTriggerEnter) ||
        overrides(&T::OnTriggerStay, &Component::OnTriggerStay) ||
        overrides(&T::OnTriggerExit, &Component::OnTriggerExit))
      hooks |= Trigger;
    if (overrides(&T::OnContactBegin, &Component::OnContactBegin) ||
        overrides(&T::OnContactStay, &Component::OnContactStay) ||
        overrides(&T::OnContactEnd, &Component::OnContactEnd))
      hooks |= Contacts;
    if (overrides(&T::OnVisible, &Component::OnVisible) ||
        overrides(&T::OnInvisible, &Component::OnInvisible) ||
        overrides(&T::OnBeforeRender, &Component::OnBeforeRender))
      hooks |= Rendering;
    return hooks;
  }

 protected:
  Component() = default;

 private:
  friend class SceneObject;
  friend class ObjectTree;
  friend class HookList;

  SceneObject* _object = nullptr;
  const TypeInfo* _type = nullptr;
  bool _enabled = true;
  bool _created = false;
  bool _started = false;
  bool _running = false;  // between OnEnabled and OnDisabled
  bool _ended = false;    // has received its last hook, or will never receive one
  bool _startQueued = false;
  bool _hasRoutines = false;  // may have
  uint8_t _listed = 0;        // one bit for each hook list that it is in
};

template <class T>
Ref<T> SceneObject::Get() const {
  for (Component* component : _components)
    if (T* found = dynamic_cast<T*>(component)) return {found, component->Life()};
  return {};
}

template <class T>
std::vector<Ref<T>> SceneObject::GetAll() const {
  std::vector<Ref<T>> all;
  for (Component* component : _components)
    if (T* found = dynamic_cast<T*>(component)) all.push_back({found, component->Life()});
  return all;
}

template <class T>
Ref<T> SceneObject::GetInChildren(bool includeInactive) const {
  if (!includeInactive && !_activeInHierarchy) return {};
  if (Ref<T> own = Get<T>()) return own;
  for (SceneObject* child : _children)
    if (Ref<T> found = child->GetInChildren<T>(includeInactive)) return found;
  return {};
}

template <class T>
std::vector<Ref<T>> SceneObject::GetAllInChildren(bool includeInactive) const {
  if (!includeInactive && !_activeInHierarchy) return {};
  std::vector<Ref<T>> all = GetAll<T>();
  for (SceneObject* child : _children)
    for (Ref<T> found : child->GetAllInChildren<T>(includeInactive)) all.push_back(found);
  return all;
}

template <class T>
Ref<T> SceneObject::GetInParents(bool includeInactive) const {
  for (const SceneObject* object = this; object; object = object->_parent)
    if (includeInactive || object->_activeInHierarchy)
      if (Ref<T> found = object->Get<T>()) return found;
  return {};
}

}  // namespace zr

#endif  // ZR_PLATFORM_OBJECT_H
