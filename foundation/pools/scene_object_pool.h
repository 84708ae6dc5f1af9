#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"

namespace zr {

class DedicatedPool;

// Base of everything that comes and goes during a race: effects, obstacles, traffic cars, markers, list items.
class PoolObject : public Component {
 public:
  virtual void Activate() = 0;
  virtual void Deactivate() = 0;  // also hides it
  // True while it is busy, even after its release; a busy object is not handed out.
  virtual bool IsActive() const = 0;

 private:
  friend class DedicatedPool;
  friend class SceneObjectPool;
  std::weak_ptr<DedicatedPool> _pool;
  bool _isInPool = false;
};

// Keeps copies of templates while nobody needs them. One for each scene.
//
//   Ref<MineView> mine = SceneObjectPool::Create(_minePrefab);
//   SceneObjectPool::Destroy(mine);
class SceneObjectPool : public SingletonDestructible<SceneObjectPool> {
 public:
  // Returns null if the scene has no pool, or if no copy is idle and `instantiateIfEmpty` is false.
  template <class T>
  static Ref<T> Create(Ref<T> original, bool instantiateIfEmpty = true) {
    Ref<PoolObject> object = CreateObject(Ref<PoolObject>(original), instantiateIfEmpty);
    return object ? object->template Get<T>() : Ref<T>();
  }
  // Harmless for one that is back already, or never was in a pool.
  static void Destroy(Ref<PoolObject> object);

  void Init() override;
  static void Describe(FieldTable& table);

 private:
  struct Entry {
    Ref<SceneObject> prefab;
    int maxCount = 1;  // copies made in advance
    static void Describe(FieldTable& table);
  };
  static Ref<PoolObject> CreateObject(Ref<PoolObject> original, bool instantiateIfEmpty);
  std::shared_ptr<DedicatedPool> AddPool(Ref<SceneObject> prefab, int count);

  std::vector<Entry> _entries;
  std::vector<std::shared_ptr<DedicatedPool>> _pools;
};

// Instantiates a template in its own place. A few templates exist only once: all their links share that copy, and the
// link that was enabled last holds it.
class PrefabLink : public Component {
 public:
  Ref<SceneObject> prefab;

  // The template that is copied: `prefab`, unless another one was set before the link is created.
  Ref<SceneObject> OverridedPrefab() const { return _overridedPrefab ? _overridedPrefab : prefab; }
  void SetOverridedPrefab(Ref<SceneObject> replacement) { _overridedPrefab = replacement; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnLateFrame() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  struct Shared;
  Ref<SceneObject> _overridedPrefab;
  Shared* _shared = nullptr;
};

}  // namespace zr
