/*
 * Takes components through their life in a scene: trees are built or copied outside it, entered,
 * switched on and off, run and destroyed. For a change of active state, CollectChanged sets the
 * new state and pushes the components concerned on _calls; RunChanges then calls Enable or Disable
 * in priority order. Enable puts a component on the hook lists and queues its OnStarted, which
 * RunStarts calls before a list runs. Destruction runs the last hooks and ends the lives at once,
 * but FreeDead releases the memory, so it must be called while no hook list runs.
 */
#include "platform/scene/object_tree.h"

#include <algorithm>
#include <utility>

#include "platform/core/fatal_error.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/scene/frame.h"
#include "platform/scene/routine_runner.h"
#include "platform/scene/world.h"

namespace zr {

[[gnu::weak]] void ChangePhysicsWorld(SceneObject& root);  // weak for the reason given in world.cpp

// Rethrows the exception in flight to tell its type; with none in flight, the bare throw would
// terminate the program. Once Fail has stored a FatalError, Enable does nothing more.
void LogHookError(const Component& component, std::string_view hook) {
  std::string error = "unknown error";
  try {
    throw;
  } catch (const FatalError&) {
    return ObjectTree::Current().Fail(std::current_exception());
  } catch (const std::exception& known) {
    error = known.what();
  } catch (...) {
  }
  LogError("{0}, {1}, {2}: {3}", component.Object().name, component.Type().name, hook, error);
}

// --- hook lists ---

void HookList::Add(Component& component) {
  // Goes to _added, not _entries, so that _entries can't be reallocated or reordered while Run
  // walks it.
  _added.push_back({&component, component.Type().priority, ++_lastOrder});
}

void HookList::Remove(const Component& component) {
  // Entries are emptied, not erased, because Run may be in the middle of _entries and goes by
  // index.
  for (auto* entries : {&_entries, &_added})
    for (Entry& entry : *entries)
      if (entry.component == &component) entry.component = nullptr;
  _anyOff = true;
}

void HookList::Clean(Component::Hook kind) {
  // During a run _anyOff stays set, so the next call after it does the work.
  if (!_anyOff || _running) return;
  _anyOff = false;
  for (auto* entries : {&_entries, &_added})
    std::erase_if(*entries, [kind](const Entry& entry) {
      if (!entry.component) return true;
      // Switched off and on again since: the entry still counts and the component keeps its place.
      if (entry.component->_running) return false;
      // Without clearing the bit, JoinLists would take the component for listed and never add it
      // again.
      entry.component->_listed &= ~kind;
      return true;
    });
}

template <void (Component::*hook)()>
void HookList::Run(Component::Hook kind, std::string_view name) {
  if (_running) throw std::logic_error("hooks run already");
  Clean(kind);
  if (!_added.empty()) {
    // Only the new entries need sorting, as _entries is in order already. With (priority 0, order
    // 1) and (5, 2) in the list, a new (0, 3) is merged in between them.
    std::sort(_added.begin(), _added.end());
    auto middle = static_cast<std::ptrdiff_t>(_entries.size());
    _entries.insert(_entries.end(), _added.begin(), _added.end());
    std::inplace_merge(_entries.begin(), _entries.begin() + middle, _entries.end());
    _added.clear();
  }
  _running = true;
  for (size_t i = 0; i < _entries.size(); ++i) {
    Component* component = _entries[i].component;
    // An earlier hook of this run may have removed or disabled the component. One whose OnStarted
    // is still due is passed over as well.
    if (!component || !component->_running || !component->_started) continue;
    try {
      (component->*hook)();
    } catch (...) {
      LogHookError(*component, name);
    }
  }
  _running = false;
}

HookList* ObjectTree::ListFor(const Component& component, uint32_t hook) {
  const Scene& scene = component._object->InScene();
  // A scene with its own step list has no lists for the frame hooks, so its components get neither
  // OnFrame nor OnLateFrame.
  if (scene._steps) return hook == Component::Step ? scene._steps.get() : nullptr;
  return hook == Component::Step ? &_steps : hook == Component::Frame ? &_frames : &_lateFrames;
}

// The bits in _listed keep a component from being added twice, for example when it is enabled
// again before Clean has dropped its entry.
void ObjectTree::JoinLists(Component& component) {
  for (uint32_t hook : {Component::Step, Component::Frame, Component::LateFrame}) {
    if (!(component._type->hooks & hook) || component._listed & hook) continue;
    HookList* list = ListFor(component, hook);
    if (!list) continue;
    list->Add(component);
    component._listed |= hook;
  }
}

// Finds the lists through the object's scene, so it must run before _scene changes.
void ObjectTree::LeaveLists(Component& component) {
  for (uint32_t hook : {Component::Step, Component::Frame, Component::LateFrame})
    if (component._listed & hook) ListFor(component, hook)->Remove(component);
  component._listed = 0;
}

// --- the frame ---

void ObjectTree::RunStarts(const Scene* separate) {
  // Repeats because OnStarted may enable more components, whose starts then belong to this call
  // too.
  while (!_starts.empty()) {
    std::vector<HookList::Entry> due;
    if (separate) {
      auto firstDue = std::stable_partition(
          _starts.begin(), _starts.end(),
          [separate](const HookList::Entry& entry) { return entry.component->_object->_scene != separate; });
      due.assign(firstDue, _starts.end());
      _starts.erase(firstDue, _starts.end());
      // What is left in _starts belongs to other scenes; without this return the loop would never
      // end.
      if (due.empty()) return;
    } else {
      due.swap(_starts);
    }
    std::sort(due.begin(), due.end());
    for (const HookList::Entry& entry : due) {
      Component& component = *entry.component;
      // Cleared even for a component that is off now, so that Enable can queue it again later.
      component._startQueued = false;
      if (!component._running) continue;
      // Set before the hook, so a component that switches itself off and on in OnStarted isn't
      // queued a second time.
      component._started = true;
      RunHook(component, "OnStarted", &Component::OnStarted);
    }
  }
}

// A scene passed here must have its own step list, which is dereferenced unchecked.
void ObjectTree::RunSteps(Scene* separate) {
  RunStarts(separate);
  (separate ? *separate->_steps : _steps).Run<&Component::OnStep>(Component::Step, "OnStep");
}

void ObjectTree::RunFrames() {
  RunStarts(nullptr);
  _frames.Run<&Component::OnFrame>(Component::Frame, "OnFrame");
}

void ObjectTree::RunLateFrames() {
  // OnFrame hooks may have enabled components since; they get OnStarted before their first
  // OnLateFrame.
  RunStarts(nullptr);
  _lateFrames.Run<&Component::OnLateFrame>(Component::LateFrame, "OnLateFrame");
}

// --- building ---

SceneObject& ObjectTree::NewObject(std::string name, SceneObject* parent) {
  auto* object = new SceneObject;
  object->name = std::move(name);
  if (parent) Adopt(*parent, *object);
  return *object;
}

void ObjectTree::Adopt(SceneObject& parent, SceneObject& child) {
  child._parent = &parent;
  parent._children.push_back(&child);
}

Component& ObjectTree::NewComponent(SceneObject& object, const TypeInfo& type) {
  if (!(type.hooks & Component::Any) || !type.create)
    throw std::logic_error(std::string(type.name) + " is not a component that can be created");
  auto* component = static_cast<Component*>(type.create());
  component->_type = &type;
  component->_object = &object;
  object._components.push_back(component);
  return *component;
}

// Runs no hooks and doesn't take the root out of its parent's list, so it is for trees that
// nothing else points at.
void ObjectTree::DeleteTree(SceneObject& root) {
  for (SceneObject* child : root._children) DeleteTree(*child);
  for (Component* component : root._components) delete component;
  delete &root;
}

// --- copying ---

SceneObject& ObjectTree::CopyTree(SceneObject& original, Living** counterpart) {
  // Works in two passes: first the whole copy is built and its pairs noted, then the fields are
  // copied. So a reference can be redirected even to an object that comes later in the tree.
  _pairs.clear();
  SceneObject& copy = CopyObject(original, nullptr);
  for (size_t i = 0; i < _pairs.size(); ++i) {
    uint32_t slot = _pairs[i].original->Life().slot;
    // Leaves room to grow: slot 100 makes the table 151 long.
    if (slot >= _pairOfSlot.size()) _pairOfSlot.resize(slot + slot / 2 + 1);
    // Entries of earlier copies are left in the table; CopyValue recognises them by comparing
    // lives.
    _pairOfSlot[slot] = static_cast<uint32_t>(i);
    if (counterpart && *counterpart == _pairs[i].original) {
      *counterpart = _pairs[i].copy;
      counterpart = nullptr;
    }
  }
  // Pairs of objects have no type here; CopyObject has copied their values already.
  for (const Pair& pair : _pairs)
    if (pair.component)
      CopyFields(*pair.component, static_cast<Component*>(pair.original), static_cast<Component*>(pair.copy));
  return copy;
}

SceneObject& ObjectTree::CopyObject(const SceneObject& original, SceneObject* parent) {
  SceneObject& copy = NewObject(original.name, parent);
  copy.tag = original.tag;
  copy.layer = original.layer;
  copy._active = original._active;
  copy._position = original._position;
  copy._rotation = original._rotation;
  copy._scale = original._scale;
  _pairs.push_back({const_cast<SceneObject*>(&original), &copy, nullptr});
  copy._components.reserve(original._components.size());
  for (Component* component : original._components) {
    Component& made = NewComponent(copy, *component->_type);
    made._enabled = component->_enabled;
    _pairs.push_back({component, &made, component->_type});
  }
  copy._children.reserve(original._children.size());
  for (const SceneObject* child : original._children) CopyObject(*child, &copy);
  return copy;
}

// Offsets count from the start of the object, so both pointers must be exactly of the given type.
void ObjectTree::CopyFields(const TypeInfo& type, const void* from, void* to) const {
  for (const FieldInfo& field : type.fields) {
    auto* source = static_cast<const std::byte*>(from) + field.offset;
    auto* target = static_cast<std::byte*>(to) + field.offset;
    CopyValue(*field.type, source, target);
    // A stateful field has one more byte right behind its value: for a value of 4 bytes, the one
    // at index 4.
    if (field.stateful) target[field.type->size] = source[field.type->size];
  }
}

void ObjectTree::CopyValue(const ValueType& type, const void* from, void* to) const {
  switch (type.kind) {
    case ValueKind::Text: *static_cast<std::string*>(to) = *static_cast<const std::string*>(from); return;
    case ValueKind::Record: CopyFields(type.record(), from, to); return;
    case ValueKind::List: {
      size_t count = type.list->count(from);
      type.list->resize(to, count);
      auto* source = static_cast<const std::byte*>(type.list->data(const_cast<void*>(from)));
      auto* target = static_cast<std::byte*>(type.list->data(to));
      // Steps in bytes: three elements of size 16 lie at 0, 16 and 32.
      for (size_t i = 0; i < count * type.element->size; i += type.element->size)
        CopyValue(*type.element, source + i, target + i);
      return;
    }
    case ValueKind::Reference: {
      // The layout of every Ref. The part of the object that it points at, maybe an interface, lies equally far from
      // the start in the copy.
      struct {
        std::byte* object;
        LifeId life;
      } reference;
      static_assert(sizeof reference == sizeof(Ref<SceneObject>));
      std::memcpy(&reference, from, sizeof reference);
      if (uint32_t slot = reference.life.slot; IsAlive(reference.life) && slot < _pairOfSlot.size()) {
        uint32_t index = _pairOfSlot[slot];
        // The index may be left from an earlier copy or be the 0 of a slot that was never set.
        // Only an equal life proves that the target is in this tree.
        if (index < _pairs.size() && _pairs[index].original->Life() == reference.life) {
          const Pair& pair = _pairs[index];
          // If the original lies at 1000 and the reference points at 1016, a copy at 5000 gives
          // 5016.
          reference.object = reinterpret_cast<std::byte*>(pair.copy) +
                             (reference.object - reinterpret_cast<std::byte*>(pair.original));
          reference.life = pair.copy->Life();
        }
      }
      // A target outside the copied tree stays as it is, so original and copy refer to the same
      // object.
      std::memcpy(to, &reference, sizeof reference);
      return;
    }
    case ValueKind::Asset: type.asset->copy(to, from); return;
    case ValueKind::Bytes:
      *static_cast<std::vector<uint8_t>*>(to) = *static_cast<const std::vector<uint8_t>*>(from);
      return;
    case ValueKind::Shared:
      // The copy gets a record of its own instead of sharing one. For a null source nothing is
      // created.
      if (const void* record = type.shared->get(from))
        CopyFields(type.record(), record, type.shared->create(to));
      return;
    case ValueKind::Set:
    case ValueKind::Map:
      // The constructor of the copy may have put in entries that the original no longer has.
      type.keyed->clear(to);
      for (size_t i = 0; i < type.keyed->count(from); ++i) {
        void* value = type.keyed->insert(to, type.keyed->key(from, i));
        if (type.kind == ValueKind::Map) CopyValue(*type.element, type.keyed->value(from, i), value);
      }
      return;
    case ValueKind::Custom:
      throw std::logic_error("a field that only its own layer can read can't be copied");
    // Plain bytes. A new kind that owns memory needs its own case, or two values would own the
    // same memory.
    default: std::memcpy(to, from, type.size);
  }
}

// --- the tree ---

void ObjectTree::Attach(SceneObject& object, SceneObject* parent, Scene& scene) {
  object._parent = parent;
  (parent ? parent->_children : scene._roots).push_back(&object);
}

// Looks up the list by _parent and _scene, so call it before either changes. The object must be in
// that list.
void ObjectTree::Detach(SceneObject& object) {
  auto& siblings = object._parent ? object._parent->_children : object._scene->_roots;
  // Most go from the front or the back of a long list.
  size_t front = 0, back = siblings.size();
  while (front < back && siblings[front] != &object && siblings[--back] != &object) ++front;
  // The loop stops with the object at one of its two ends. For the third of [a, b, c, d], it
  // passes a, d and b and stops with front 1 and back 2, which is the one found.
  size_t found = siblings[front] == &object ? front : back;
  siblings.erase(siblings.begin() + static_cast<std::ptrdiff_t>(found));
  object._parent = nullptr;
}

void ObjectTree::SetScene(SceneObject& object, Scene& scene) {
  // Scenes without step lists of their own share the tree's lists, so a move between them keeps
  // the components' places in the hook order.
  bool otherLists = object._scene && object._scene->_steps != scene._steps;
  if (otherLists)
    for (Component* component : object._components) LeaveLists(*component);
  object._scene = &scene;
  // Components that aren't running join when Enable is called. Those that join here go behind
  // others of equal priority.
  if (otherLists)
    for (Component* component : object._components)
      if (component->_running) JoinLists(*component);
  for (SceneObject* child : object._children) SetScene(*child, scene);
}

void ObjectTree::Enter(const std::vector<SceneObject*>& roots, Scene& scene) {
  for (SceneObject* root : roots) {
    Attach(*root, nullptr, scene);
    SetScene(*root, scene);
  }
  // Calls of an outer loop may lie below; from here on the entries are ours.
  size_t first = _calls.size();
  for (SceneObject* root : roots) CollectChanged(*root);
  RunChanges(first);
}

void ObjectTree::Enter(SceneObject& object, SceneObject* parent, Scene& scene) {
  if (parent && parent->_dying) {
    // The tree passed in is gone after the throw, and the caller must not touch it again.
    DeleteTree(object);
    throw std::logic_error(parent->name + " is being destroyed and takes no more children");
  }
  Attach(object, parent, scene);
  SetScene(object, scene);
  UpdateActive(object);
}

void ObjectTree::SetParent(SceneObject& object, SceneObject* parent, bool keepWorldPose) {
  if (object._parent == parent) return;
  if (object._dying || (parent && parent->_dying))
    throw std::logic_error(object.name + " can't move from or to an object that is being destroyed");
  // A loop in the tree would make the recursive walks endless. The checks come before the first
  // change, so a refusal leaves all as it was.
  if (parent && parent->IsChildOf(object))
    throw std::invalid_argument(object.name + " can't become its own child");
  // Read now, since these values depend on the old parent.
  Vec3 position = object.Position(), scale = object.WorldScale();
  Quat rotation = object.Rotation();
  Scene& scene = parent ? *parent->_scene : *object._scene;
  bool otherPhysics = object._scene->_physics != scene._physics;
  Detach(object);
  Attach(object, parent, scene);
  if (object._scene != &scene) SetScene(object, scene);
  object.MarkPoseChanged();
  if (keepWorldPose) {
    Vec3 around = parent ? parent->WorldScale() : Vec3::One();
    // World scale 6 below a parent of scale 2 gives 3. Below a scale of 0 no local scale can
    // restore it, and 0 is taken.
    auto divide = [](float a, float b) { return b == 0 ? 0 : a / b; };
    object.SetLocalScale({divide(scale.x, around.x), divide(scale.y, around.y), divide(scale.z, around.z)});
    object.SetPose(position, rotation);
  }
  if (otherPhysics) ChangePhysicsWorld(object);
  // Comes last because it runs hooks, which then find parent, scene and pose settled.
  UpdateActive(object);
}

void ObjectTree::MoveToScene(SceneObject& root, Scene& scene) {
  if (root._parent) throw std::logic_error(root.name + " isn't a root object");
  if (root._scene == &scene) return;
  // Must be compared before SetScene replaces the root's scene.
  bool otherPhysics = root._scene->_physics != scene._physics;
  Detach(root);
  Attach(root, nullptr, scene);
  SetScene(root, scene);
  if (otherPhysics) ChangePhysicsWorld(root);
  // A root is active only in a live scene, so the move alone can switch it on or off.
  UpdateActive(root);
}

// --- active state ---

void ObjectTree::Collect(const SceneObject& object) {
  // The position on the stack serves as order, so equal priorities run in the order of collection:
  // an object before its children.
  for (Component* component : object._components)
    _calls.push_back({component, component->_type->priority, static_cast<uint32_t>(_calls.size())});
}

void ObjectTree::CollectChanged(SceneObject& object) {
  bool active = object._active && !object._dying &&
                (object._parent ? object._parent->_activeInHierarchy : object._scene->_live);
  // The state below depends on this one and on flags of the children themselves, so the walk can
  // end here.
  if (active == object._activeInHierarchy) return;
  // Set before the children are visited, as they read it.
  object._activeInHierarchy = active;
  Collect(object);
  for (SceneObject* child : object._children) CollectChanged(*child);
}

template <class Call>
void ObjectTree::ForCollected(size_t first, Call call) {
  // Hooks may push calls on top, run them and cut them off again, so only the entries up to here
  // are ours. With 3 of ours, a nested change uses index 3 and up and leaves the size at 3.
  // Indices stay valid if that reallocates the vector.
  size_t end = _calls.size();
  auto begin = _calls.begin() + static_cast<std::ptrdiff_t>(first);
  if (!std::is_sorted(begin, _calls.end())) std::sort(begin, _calls.end());
  for (size_t i = first; i < end; ++i) call(*_calls[i].component);
  _calls.resize(first);
}

void ObjectTree::RunChanges(size_t first) {
  ForCollected(first, [this](Component& component) {
    // Asks for the state of now, not of the time of collection, since an earlier hook may have
    // reversed it. Enable and Disable do nothing for a component that is in the right state
    // already.
    if (component._object->_activeInHierarchy) return Enable(component);
    // Before the hook, which may switch the object on again and so start new ones.
    if (std::exchange(component._hasRoutines, false)) World::Current()._routines->StopAll(component);
    Disable(component);
  });
}

void ObjectTree::UpdateActive(SceneObject& object) {
  size_t first = _calls.size();
  CollectChanged(object);
  RunChanges(first);
}

void ObjectTree::UpdateEnabled(Component& component) {
  // OnCreated waits until the object is active for the first time; Enable then looks at the flag
  // itself.
  if (!component._created) return;
  // Switching off a component alone doesn't stop its routines; RunChanges and End do that.
  component._enabled ? Enable(component) : Disable(component);
}

void ObjectTree::Enable(Component& component) {
  if (component._ended || _failure) return;
  if (!component._created) {
    // Set before the hook, which may lead back here by changing the component's flag.
    component._created = true;
    RunHook(component, "OnCreated", &Component::OnCreated);
  }
  // OnCreated runs even for a disabled component, which stops here. The hook may also have
  // enabled, disabled or destroyed it.
  if (component._running || component._ended || !component.IsActiveAndEnabled()) return;
  component._running = true;
  JoinLists(component);
  if (!component._started && !component._startQueued) {
    if (component._type->hooks & Component::Started) {
      component._startQueued = true;
      _starts.push_back({&component, component._type->priority, static_cast<uint32_t>(_starts.size())});
    } else {
      // With no OnStarted to wait for, it must count as started, or Run would pass over it.
      component._started = true;
    }
  }
  RunHook(component, "OnEnabled", &Component::OnEnabled);
}

void ObjectTree::Disable(Component& component) {
  if (!component._running) return;
  // Cleared first, so that a nested call ends at once. The list entries stay until Clean, and Run
  // passes over them meanwhile.
  component._running = false;
  for (uint32_t hook : {Component::Step, Component::Frame, Component::LateFrame})
    if (component._listed & hook) ListFor(component, hook)->NoteSwitchedOff();
  RunHook(component, "OnDisabled", &Component::OnDisabled);
}

Component& ObjectTree::AddComponent(SceneObject& object, const TypeInfo& type) {
  if (object._dying) throw std::logic_error(object.name + " is being destroyed and takes no more components");
  Component& component = NewComponent(object, type);
  if (object._activeInHierarchy) Enable(component);
  return component;
}

// --- the end ---

void ObjectTree::Destroy(Ref<SceneObject> object, Ref<Component> component, double when) {
  _destroyQueue.push_back({object, component, when});
}

void ObjectTree::End(Component& component) {
  if (component._ended) return;
  // Set first, so that hooks below can neither enable the component again nor end it twice.
  component._ended = true;
  Disable(component);
  if (std::exchange(component._hasRoutines, false)) World::Current()._routines->StopAll(component);
  // A component whose object was never active has had no OnCreated and gets no OnDestroyed either.
  if (component._created) RunHook(component, "OnDestroyed", &Component::OnDestroyed);
  // FreeDead cleans only the tree's own lists, so a scene's own list must let go of the component
  // here.
  if (component._object->_scene && component._object->_scene->_steps) LeaveLists(component);
}

void ObjectTree::DestroyNow(Component& component) {
  if (component._ended || component._object->_dying) return;
  End(component);
  if (component._object->_dying) return;  // its hooks destroyed the object as well
  // If it stayed in the list, destroying the object later would bury and delete it a second time.
  std::erase(component._object->_components, &component);
  component.EndLife();
  _deadComponents.push_back(&component);
}

void ObjectTree::DestroyNow(SceneObject& object) {
  if (object._dying) return;
  auto forAll = [](auto& self, SceneObject& root, auto call) -> void {
    call(root);
    for (SceneObject* child : root._children) self(self, *child, call);
  };
  // The whole tree is marked before the first hook, so none can add to it or move parts out.
  // UpdateActive then runs OnDisabled throughout, before End brings the first OnDestroyed.
  forAll(forAll, object, [](SceneObject& each) { each._dying = true; });
  UpdateActive(object);
  size_t first = _calls.size();
  forAll(forAll, object, [this](SceneObject& each) { Collect(each); });
  ForCollected(first, [this](Component& component) { End(component); });
  if (!IsAlive(object.Life())) return;  // a hook destroyed its parent, and all below went with it
  Detach(object);
  Bury(object);
}

// Ends the lives but leaves the memory, since loops further up the call stack may still hold
// pointers to it.
void ObjectTree::Bury(SceneObject& object) {
  for (Component* component : object._components) component->EndLife();
  _deadComponents.insert(_deadComponents.end(), object._components.begin(), object._components.end());
  object.EndLife();
  _deadObjects.push_back(&object);
  for (SceneObject* child : object._children) Bury(*child);
}

void ObjectTree::RunDestroyQueue() {
  // Hooks may append more, which go in the same frame.
  size_t kept = 0;
  for (size_t i = 0; i < _destroyQueue.size(); ++i) {
    // A copy, because hooks may append to the queue and reallocate it. Entries not yet due move to
    // the front: of later, due, later, the two to keep end up at 0 and 1.
    Doomed doomed = _destroyQueue[i];
    if (doomed.when > Time::Now())
      _destroyQueue[kept++] = doomed;
    else if (doomed.object)
      DestroyNow(*doomed.object);
    else if (doomed.component)
      DestroyNow(*doomed.component);
  }
  _destroyQueue.resize(kept);
}

void ObjectTree::FreeDead() {
  if (_deadObjects.empty() && _deadComponents.empty()) return;
  // Lists and start queue must drop the dead before the deletes, or the next run would read freed
  // memory.
  _steps.Clean(Component::Step);
  _frames.Clean(Component::Frame);
  _lateFrames.Clean(Component::LateFrame);
  std::erase_if(_starts, [](const HookList::Entry& entry) { return entry.component->_ended; });
  // Destructors may destroy more.
  auto components = std::exchange(_deadComponents, {});
  auto objects = std::exchange(_deadObjects, {});
  // Components go first, so their destructors still find their objects in memory.
  for (Component* component : components) delete component;
  for (SceneObject* object : objects) delete object;
}

}  // namespace zr
