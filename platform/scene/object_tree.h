#pragma once

#include <cstdint>
#include <exception>
#include <memory>
#include <string_view>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

// Logs the error that is being handled, with the names of object and component, or keeps a FatalError for the end of
// the frame. Call it from a catch block.
void LogHookError(const Component& component, std::string_view hook);

// Runs a hook of a component; an error is logged and ends that hook only.
template <class... Arguments, class... Given>
void RunHook(Component& component, std::string_view name, void (Component::*hook)(Arguments...),
             Given&&... given) {
  try {
    (component.*hook)(std::forward<Given>(given)...);
  } catch (...) {
    LogHookError(component, name);
  }
}

// Components in the order in which their hooks run: by priority, then in the order of joining, which is hierarchy
// order for what came into the world together.
class HookList {
 public:
  struct Entry {
    Component* component;
    int priority;
    uint32_t order;
    bool operator<(const Entry& other) const {
      return priority != other.priority ? priority < other.priority : order < other.order;
    }
  };

  void Add(Component& component);
  void Remove(const Component& component);
  void NoteSwitchedOff() { _anyOff = true; }

  // Components that are added during the run wait for the next one. Those that are disabled during it are skipped at
  // once.
  template <void (Component::*hook)()>
  void Run(Component::Hook kind, std::string_view name);

  // Forgets the components that are switched off.
  void Clean(Component::Hook kind);

 private:
  std::vector<Entry> _entries, _added;
  uint32_t _lastOrder = 0;
  bool _running = false, _anyOff = false;
};

// Creation, copying, hook order and the end of the objects of a world.
//
// Hooks may change the tree in any way. Every loop that calls them therefore iterates over a list collected beforehand,
// and checks each component's state again when its turn comes. The memory of dead objects is kept until the end of the
// frame.
class ObjectTree {
 public:
  static ObjectTree& Current();  // throws std::logic_error without a world

  // --- building a tree that belongs to no scene yet; no hooks run ---
  static SceneObject& NewObject(std::string name, SceneObject* parent = nullptr);
  static Component& NewComponent(SceneObject& object, const TypeInfo& type);
  static void Adopt(SceneObject& parent, SceneObject& child);
  static void SetFlag(SceneObject& object, bool active) { object._active = active; }
  static void SetFlag(Component& component, bool enabled) { component._enabled = enabled; }
  // On return, `counterpart` points at the copy of the object or component that it pointed at in the original tree.
  SceneObject& CopyTree(SceneObject& original, Living** counterpart = nullptr);
  // The stored fields of two components of one type. References keep their targets.
  void CopyStoredFields(const Component& from, Component& to) const { CopyFields(from.Type(), &from, &to); }
  static void DeleteTree(SceneObject& root);

  // --- into the world: runs the hooks that follow ---
  // Adds the roots to the scene as one tree, so that priorities apply across all of them.
  void Enter(const std::vector<SceneObject*>& roots, Scene& scene);
  void Enter(SceneObject& object, SceneObject* parent, Scene& scene);
  Component& AddComponent(SceneObject& object, const TypeInfo& type);
  void UpdateActive(SceneObject& object);
  void UpdateEnabled(Component& component);
  static bool IsDying(const SceneObject& object) { return object._dying; }  // its last hooks are running
  void SetParent(SceneObject& object, SceneObject* parent, bool keepWorldPose);
  void MoveToScene(SceneObject& root, Scene& scene);

  // --- the frame ---
  void Fail(std::exception_ptr error) { _failure = std::move(error); }
  void ThrowFailure() const {
    if (_failure) std::rethrow_exception(_failure);
  }
  void RunSteps(Scene* separate = nullptr);
  void RunFrames();
  void RunLateFrames();

  // --- the end ---
  void Destroy(Ref<SceneObject> object, Ref<Component> component, double when);
  void DestroyNow(SceneObject& object);
  void DestroyNow(Component& component);
  void RunDestroyQueue();
  void FreeDead();

 private:
  struct Doomed {
    Ref<SceneObject> object;
    Ref<Component> component;
    double when;  // scaled seconds since the start
  };
  // While a tree is copied: an original and its copy.
  struct Pair {
    Living* original;
    Living* copy;
    const TypeInfo* component;  // null for an object
  };

  void RunStarts(const Scene* separate);
  void Collect(const SceneObject& object);
  void CollectChanged(SceneObject& object);
  template <class Call>
  void ForCollected(size_t first, Call call);
  void RunChanges(size_t first);
  void Enable(Component& component);
  void Disable(Component& component);
  void End(Component& component);
  void Bury(SceneObject& object);
  HookList* ListFor(const Component& component, uint32_t hook);
  void JoinLists(Component& component);
  void LeaveLists(Component& component);
  static void Attach(SceneObject& object, SceneObject* parent, Scene& scene);
  static void Detach(SceneObject& object);
  void SetScene(SceneObject& object, Scene& scene);
  SceneObject& CopyObject(const SceneObject& original, SceneObject* parent);
  void CopyFields(const TypeInfo& type, const void* from, void* to) const;
  void CopyValue(const ValueType& type, const void* from, void* to) const;

  HookList _steps, _frames, _lateFrames;  // of all scenes that are not separate
  std::vector<HookList::Entry> _starts;
  // Components whose hooks are to run, as a stack: hooks that change the tree put theirs on top.
  std::vector<HookList::Entry> _calls;
  std::vector<Doomed> _destroyQueue;
  std::vector<SceneObject*> _deadObjects;
  std::vector<Component*> _deadComponents;
  std::exception_ptr _failure;  // a FatalError, after which nothing is created any more
  std::vector<Pair> _pairs;
  std::vector<uint32_t> _pairOfSlot;  // by the slot of the original's life; valid where the pair agrees
};

}  // namespace zr
