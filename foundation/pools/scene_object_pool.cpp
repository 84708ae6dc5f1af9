/*
 * Reuses copies of scene templates and places copies for links. CreateObject looks for a pool by
 * template, then by template name, and Take hands out an idle copy or makes one. Copies carry a
 * weak reference to their pool, through which Destroy brings them back. Links work apart from the
 * pools: one either copies its template for itself or, for a few named templates, shares a record
 * that counts the links and tracks which of them holds the only copy.
 */
#include "foundation/pools/scene_object_pool.h"

#include <algorithm>
#include <unordered_map>

#include "foundation/upward/scene_preparation.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"

namespace zr {

class DedicatedPool {
 public:
  DedicatedPool(Ref<SceneObject> original, SceneObject& home)
      : prefab(original), name(original->name), parent(home) {}

  std::vector<Ref<SceneObject>> aliases;  // other templates of the same name, which this pool serves too
  Ref<SceneObject> prefab;
  std::string name;
  Ref<SceneObject> parent;
  std::vector<Ref<PoolObject>> items;  // waiting

  static void Fill(const std::shared_ptr<DedicatedPool>& pool, int count) {
    for (int i = 0; i < count; i++) {
      Ref<SceneObject> copy = Copy(pool->prefab);
      Ref<PoolObject> object = copy->Get<PoolObject>();
      if (!object) {
        LogError("Prefab '{0}' in '{1}' doesn't contain any PoolObject", pool->name, pool->parent->name);
        Destroy(copy);
        return;
      }
      copy->SetParent(pool->parent);
      object->_pool = pool;
      object->_isInPool = true;
      copy->SetActive(false);
      pool->items.push_back(object);
    }
  }

  static Ref<PoolObject> Take(const std::shared_ptr<DedicatedPool>& pool, bool instantiateIfEmpty) {
    // A waiting object that was destroyed elsewhere reads as null, so such entries must go before
    // the loop calls IsActive on them.
    std::erase(pool->items, nullptr);
    Ref<PoolObject> object;
    // Searches from the back, so the copy released last is tried first; with three waiting, i
    // takes 2, 1 and 0. Busy copies stay in the list for a later call.
    for (size_t i = pool->items.size(); i-- > 0 && !object;) {
      if (pool->items[i]->IsActive()) continue;
      object = pool->items[i];
      pool->items[i] = pool->items.back();
      pool->items.pop_back();
    }
    if (!object && instantiateIfEmpty) {
      Ref<SceneObject> copy = Copy(pool->prefab);
      copy->SetParent(pool->parent);
      object = copy->Get<PoolObject>();
    }
    if (!object) return {};
    object->Activate();
    // A copy made just now learns its pool here, so releasing it leaves the pool larger than it
    // was filled.
    object->_pool = pool;
    object->_isInPool = false;
    return object;
  }

  void Release(Ref<PoolObject> object) {
    // A second release must end here: listed twice, one object would go to two callers.
    if (object->_isInPool) return;
    object->_isInPool = true;
    object->Deactivate();
    items.push_back(object);
  }
};

void SceneObjectPool::Init() {
  SingletonDestructible::Init();
  for (const Entry& entry : _entries) AddPool(entry.prefab, entry.maxCount);
}

std::shared_ptr<DedicatedPool> SceneObjectPool::AddPool(Ref<SceneObject> prefab, int count) {
  auto pool = std::make_shared<DedicatedPool>(prefab, Object());
  DedicatedPool::Fill(pool, count);
  _pools.push_back(pool);
  Upward<ScenePreparation>::Get().AddToInitialize(Object());
  return pool;
}

Ref<PoolObject> SceneObjectPool::CreateObject(Ref<PoolObject> original, bool instantiateIfEmpty) {
  Ref<SceneObjectPool> self = Instance();
  if (!self) return {};
  if (!original) {
    LogError("you're trying to instantiate null");
    return {};
  }
  SceneObject& prefab = original->Object();
  auto found = std::ranges::find_if(self->_pools, [&](const auto& pool) {
    return pool->prefab == Ref(prefab) ||
           std::ranges::find(pool->aliases, Ref(prefab)) != pool->aliases.end();
  });
  if (found == self->_pools.end()) {
    found = std::ranges::find(self->_pools, prefab.name, &DedicatedPool::name);
    // Another template of the same name joins this pool and gets copies of the pool's own prefab.
    // Remembering it lets the next search find it by identity.
    if (found != self->_pools.end()) (*found)->aliases.push_back(prefab);
  }
  if (found != self->_pools.end()) return DedicatedPool::Take(*found, instantiateIfEmpty);
  // When copies may not be made, an unknown template gets no pool either.
  return instantiateIfEmpty ? DedicatedPool::Take(self->AddPool(prefab, 0), true) : Ref<PoolObject>();
}

void SceneObjectPool::Destroy(Ref<PoolObject> object) {
  if (!Instance() || !object) return;
  if (std::shared_ptr<DedicatedPool> pool = object->_pool.lock()) pool->Release(object);
}

void SceneObjectPool::Entry::Describe(FieldTable& table) {
  table.Field("prefab", &Entry::prefab).Field("maxCount", &Entry::maxCount);
}
void SceneObjectPool::Describe(FieldTable& table) { table.Field("entries", &SceneObjectPool::_entries); }
template struct Registered<SceneObjectPool>;

// --- links ---

struct PrefabLink::Shared {
  Ref<SceneObject> copy;
  int links = 0;
  std::vector<Ref<SceneObject>> enabled;  // holders of enabled links, the one with the copy last
  Ref<SceneObject> next;                  // gets the copy at the end of the frame

  void MoveTo(SceneObject& holder) {
    // Drops a pending hand-over, so a link enabled later in the same frame keeps the copy.
    next = {};
    if (!copy) return;
    copy->SetParent(holder);
    copy->SetLocalScale(Vec3::One());
    copy->SetLocalPose({}, {});
    copy->SetActive(false);  // its components start anew
    copy->SetActive(true);
  }

  static Shared* Find(const std::string& prefabName) {
    constexpr std::string_view sharedTemplates[] = {"TopInfoDesk", "HALVORN_TopInfoDesk", "tvOSControl"};
    if (std::ranges::find(sharedTemplates, prefabName) == std::end(sharedTemplates)) return nullptr;
    // Elements of an unordered_map keep their address when it grows, so links can hold on to this
    // pointer.
    return &WorldState<std::unordered_map<std::string, Shared>>()[prefabName];
  }
};

void PrefabLink::OnCreated() {
  _shared = Shared::Find(OverridedPrefab()->name);
  if (_shared) {
    _shared->links++;
    if (!_shared->copy) {
      _shared->copy = Copy(OverridedPrefab());
      _shared->copy->SetActive(true);
    }
    return;
  }
  SceneObject& own = Object();
  Ref<SceneObject> copy = Copy(OverridedPrefab(), own);
  // The copy takes over the link's pose and scale before the link is reset; kept on both, they
  // would apply twice, and a scale of 2 would become 4.
  copy->SetLocalScale(own.LocalScale());
  copy->SetLocalPose(own.LocalPosition(), own.LocalRotation());
  own.SetLocalScale(Vec3::One());
  own.SetLocalPose({}, {});
  copy->SetActive(true);
  Upward<ScenePreparation>::Get().AddParticleSystemOptimizers(own);
}

void PrefabLink::OnEnabled() {
  if (!_shared) return;
  if (std::erase(_shared->enabled, Ref(Object()))) LogWarning("Duplicated transform!");
  _shared->enabled.push_back(Object());
  _shared->MoveTo(Object());
}

void PrefabLink::OnDisabled() {
  if (!_shared) return;
  // Only the last holder in the list has the copy. With A and B enabled in that order, disabling B
  // schedules A, while disabling A moves nothing.
  bool hasCopy = !_shared->enabled.empty() && _shared->enabled.back() == Ref(Object());
  std::erase(_shared->enabled, Ref(Object()));
  if (hasCopy) _shared->next = _shared->enabled.empty() ? Ref<SceneObject>() : _shared->enabled.back();
}

void PrefabLink::OnLateFrame() {
  // The first link to get here does the move, and MoveTo clears `next`, so the others find nothing
  // to do.
  if (_shared && _shared->next) _shared->MoveTo(*_shared->next);
}

void PrefabLink::OnDestroyed() {
  // Empties the record but leaves it in the map, so a link created later starts with a new copy.
  if (_shared && --_shared->links <= 0) *_shared = {};
}

void PrefabLink::Describe(FieldTable& table) {
  table.Field("prefab", &PrefabLink::prefab).Field("overridedPrefab", &PrefabLink::_overridedPrefab, "none");
}
template struct Registered<PrefabLink>;

}  // namespace zr
