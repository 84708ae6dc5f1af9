/*
 * Implements what objects and components offer to callers, and hands creation, copying,
 * activation, new parents and destruction on to the current ObjectTree. Poses are stored relative
 * to the parent, and the world matrix is computed only when it is read after a change. A change
 * marks the object and all its descendants; reading clears the mark on the object and its
 * ancestors.
 */
#include "platform/scene/object.h"

#include <algorithm>
#include <stdexcept>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/scene/object_tree.h"
#include "platform/scene/routine_runner.h"
#include "platform/scene/world.h"

namespace zr {

void Destroy(Ref<SceneObject> object, float afterSeconds) {
  // A time of 0 stands for no delay, so negative delays count as none. A null reference is
  // ignored.
  if (object) ObjectTree::Current().Destroy(object, {}, afterSeconds > 0 ? Time::Now() + afterSeconds : 0);
}
void Destroy(Ref<Component> component, float afterSeconds) {
  if (component)
    ObjectTree::Current().Destroy({}, component, afterSeconds > 0 ? Time::Now() + afterSeconds : 0);
}
void DestroyNow(Ref<SceneObject> object) {
  if (object) ObjectTree::Current().DestroyNow(*object);
}
void DestroyNow(Ref<Component> component) {
  if (component) ObjectTree::Current().DestroyNow(*component);
}

namespace {

// The counterpart goes in as a part of the original, and CopyTree replaces it with the same part
// of the copy. The tree enters its scene only when it is complete.
Living* CopyInto(SceneObject& original, Living* counterpart, Ref<SceneObject> parent) {
  ObjectTree& tree = ObjectTree::Current();
  SceneObject& copy = tree.CopyTree(original, &counterpart);
  tree.Enter(copy, parent.Get(), parent ? parent->InScene() : World::Current().ActiveScene());
  return counterpart;
}

}  // namespace

Ref<SceneObject> Copy(Ref<SceneObject> original, Ref<SceneObject> parent) {
  return static_cast<SceneObject*>(CopyInto(*original, original.Get(), parent));
}
Ref<Component> CopyComponentTree(Ref<Component> original, Ref<SceneObject> parent) {
  return static_cast<Component*>(CopyInto(original->Object(), original.Get(), parent));
}

// --- objects ---

SceneObject& SceneObject::Create(std::string name, Ref<SceneObject> parent) {
  Scene& scene = parent ? parent->InScene() : World::Current().ActiveScene();
  SceneObject& object = ObjectTree::NewObject(std::move(name));
  ObjectTree::Current().Enter(object, parent.Get(), scene);
  return object;
}

void SceneObject::SetActive(bool active) {
  if (_active == active) return;
  _active = active;
  ObjectTree::Current().UpdateActive(*this);
}

void SceneObject::SetParent(Ref<SceneObject> parent, bool keepWorldPose) {
  ObjectTree::Current().SetParent(*this, parent.Get(), keepWorldPose);
}

SceneObject& SceneObject::Child(int index) const {
  if (index < 0 || index >= ChildCount())
    throw std::out_of_range(name + " has no child " + std::to_string(index));
  return *_children[static_cast<size_t>(index)];
}

int SceneObject::SiblingIndex() const {
  const auto& siblings = _parent ? _parent->_children : _scene->Roots();
  return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
  auto& siblings = _parent ? _parent->_children : _scene->_roots;
  auto from = siblings.begin() + SiblingIndex();
  auto to = siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
  // Rotating shifts only the siblings between the two places and keeps their order. In a b c d,
  // moving a to 2 gives b c a d, and moving d to 1 gives a d b c.
  if (from < to)
    std::rotate(from, from + 1, to + 1);
  else
    std::rotate(to, from, from + 1);
}

bool SceneObject::IsChildOf(const SceneObject& ancestor) const {
  const SceneObject* object = this;
  while (object && object != &ancestor) object = object->_parent;
  return object != nullptr;
}

// Goes down one name at a time and takes the first child that matches, without trying a later one
// of the same name if the rest of the path fails. An empty path gives the object itself.
Ref<SceneObject> SceneObject::Find(std::string_view path) const {
  const SceneObject* object = this;
  while (!path.empty()) {
    std::string_view step = path.substr(0, path.find('/'));
    // Also removes the slash: for "geometry/wheelFL" 9 characters go and "wheelFL" is left. The
    // minimum covers the last name, which has no slash after it.
    path.remove_prefix(std::min(path.size(), step.size() + 1));
    auto child = std::find_if(object->_children.begin(), object->_children.end(),
                              [step](const SceneObject* each) { return each->name == step; });
    if (child == object->_children.end()) return {};
    object = *child;
  }
  return const_cast<SceneObject*>(object);
}

void SceneObject::SurviveSceneLoads() {
  // Only whole trees change scenes, so the move starts from the topmost ancestor.
  SceneObject* root = this;
  while (root->_parent) root = root->_parent;
  ObjectTree::Current().MoveToScene(*root, World::Current().SurvivingScene());
}

Component& SceneObject::AddComponent(const TypeInfo& type) {
  return ObjectTree::Current().AddComponent(*this, type);
}

// --- poses ---

void SceneObject::MarkPoseChanged() {
  // If the mark is set, it is set on all descendants too, so the walk can stop. Several changes
  // without a read between them therefore count as one in the version.
  if (_poseChanged) return;
  _poseChanged = true;
  ++_poseVersion;
  ++_poseChanges;
  for (SceneObject* child : _children) child->MarkPoseChanged();
}

uint32_t SceneObject::PoseVersion() const {
  LocalToWorld();  // so that the next change is counted
  return _poseVersion;
}

void SceneObject::SetLocalPosition(const Vec3& position) {
  _position = position;
  MarkPoseChanged();
}
void SceneObject::SetLocalRotation(const Quat& rotation) {
  _rotation = rotation;
  MarkPoseChanged();
}
void SceneObject::SetLocalScale(const Vec3& scale) {
  _scale = scale;
  MarkPoseChanged();
}
void SceneObject::SetLocalPose(const Vec3& position, const Quat& rotation) {
  _position = position;
  _rotation = rotation;
  MarkPoseChanged();
}

const Matrix& SceneObject::LocalToWorld() const {
  if (_poseChanged) {
    _localToWorld = Matrix::Pose(_position, _rotation, _scale);
    // Reading the parent's matrix clears the parent's mark as well. An unmarked object below a
    // marked one would miss later changes, because marking stops at the marked parent.
    if (_parent) _localToWorld = _parent->LocalToWorld() * _localToWorld;
    _poseChanged = false;
  }
  return _localToWorld;
}

// Multiplies the stored rotations instead of taking them from the matrix, which also contains the
// scale.
Quat SceneObject::Rotation() const { return _parent ? _parent->Rotation() * _rotation : _rotation; }

Vec3 SceneObject::WorldScale() const { return _parent ? Scale(_parent->WorldScale(), _scale) : _scale; }

void SceneObject::SetPosition(const Vec3& position) {
  SetLocalPosition(_parent ? _parent->WorldToLocal().Point(position) : position);
}
void SceneObject::SetRotation(const Quat& rotation) {
  // Takes the parent's rotation out: for turns about one axis, a parent at 90 degrees and a wanted
  // 120 leave 30. Normalising keeps rounding errors from building up in the stored rotation.
  SetLocalRotation(_parent ? Normalized(Inverse(_parent->Rotation()) * rotation) : rotation);
}
void SceneObject::SetPose(const Vec3& position, const Quat& rotation) {
  SetPosition(position);
  SetRotation(rotation);
}

// --- components ---

void Component::SetEnabled(bool enabled) {
  // Setting the same state again returns here, so it can't run a hook twice.
  if (_enabled == enabled) return;
  _enabled = enabled;
  ObjectTree::Current().UpdateEnabled(*this);
}

Routine Component::StartRoutine(Routine routine) {
  // The routine is returned without having been started, and the caller learns of it only through
  // the log.
  if (!_object->IsActiveInHierarchy() || _ended) {
    LogError("{0}, {1}: no routine can start on an inactive object", Name(), _type->name);
    return routine;
  }
  // Set before the start because the routine's first step runs inside that call.
  _hasRoutines = true;
  World::Current()._routines->Start(*this, routine);
  return routine;
}

void Component::StopAllRoutines() { World::Current()._routines->StopAll(*this); }

}  // namespace zr
