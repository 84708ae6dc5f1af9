#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <vector>

#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/scene/object.h"

namespace zr {

// A pool of copies of one template, for lists that change. What is handed back is hidden at once and can be taken again
// from the next frame on.
template <class T>
class IUIPool {
 public:
  virtual ~IUIPool() = default;
  virtual bool IsInitialized() const = 0;
  virtual void Init(Ref<T> prefab, Ref<SceneObject> cacheHolder) = 0;
  virtual Ref<T> GetItem(Ref<SceneObject> parent) = 0;
  virtual void ReleaseItems(const std::vector<Ref<T>>& items) = 0;
  virtual void ReleaseAll(bool destroy = false) = 0;
  // Exactly `count` items in use: those that are already, as far as they go, then new ones below `parent`. The rest goes
  // back. The usual way to repaint a list.
  virtual std::vector<Ref<T>> ReleaseAllExtraAndGetRangeIncludingActive(int count,
                                                                        Ref<SceneObject> parent) = 0;
};

template <class T>
class UIPool : public IUIPool<T> {
 public:
  UIPool() = default;
  UIPool(Ref<T> prefab, Ref<SceneObject> cacheHolder) { Init(prefab, cacheHolder); }

  void Init(Ref<T> prefab, Ref<SceneObject> cacheHolder) override {
    _prefab = prefab;
    _cacheHolder = cacheHolder;
  }
  bool IsInitialized() const override { return _prefab && _cacheHolder; }

  Ref<T> GetItem(Ref<SceneObject> parent) override { return GetItem(_prefab, parent); }
  Ref<T> GetItem(Ref<T> prefab, Ref<SceneObject> parent) {
    std::erase_if(_sets->cached, [](auto& gone) { return !gone; });
    Ref<T> item;
    if (_sets->cached.empty()) {
      item = Copy(prefab, parent);
    } else {
      item = _sets->cached.front();
      _sets->cached.erase(_sets->cached.begin());
      item->Object().SetParent(parent, false);
    }
    item->Object().SetActive(true);
    _sets->uncached.push_back(item);
    return item;
  }

  void ReleaseItems(const std::vector<Ref<T>>& items) override {
    CoroutineStarter::StartCoroutine(Park(_sets, items, _cacheHolder));
  }

  void ReleaseAll(bool destroy = false) override {
    if (!destroy) return ReleaseItems(std::vector<Ref<T>>(_sets->uncached));
    for (auto* items : {&_sets->cached, &_sets->uncached}) {
      for (const Ref<T>& item : *items)
        if (item) Destroy(Ref<SceneObject>(item->Object()));
      items->clear();
    }
  }

  std::vector<Ref<T>> ReleaseAllExtraAndGetRangeIncludingActive(int count, Ref<SceneObject> parent) override {
    std::vector<Ref<T>>& used = _sets->uncached;
    std::erase_if(used, [](auto& gone) { return !gone; });
    int extra = static_cast<int>(used.size()) - std::max(count, 0);
    if (extra > 0) ReleaseItems(std::vector<Ref<T>>(used.begin(), used.begin() + extra));
    std::vector<Ref<T>> items = used;
    while (static_cast<int>(items.size()) < count) items.push_back(GetItem(parent));
    return items;
  }

 private:
  // Parked items outlive a pool that goes in the frame between.
  struct Sets {
    std::vector<Ref<T>> cached, uncached;  // free ones, and those in use
  };
  static Routine Park(std::shared_ptr<Sets> sets, std::vector<Ref<T>> items, Ref<SceneObject> cacheHolder) {
    for (const Ref<T>& item : items) {
      SetActiveSafe(item, false);
      std::erase(sets->uncached, item);
    }
    co_await NextFrame();
    for (const Ref<T>& item : items) {
      // Taken twice into the same batch, or gone meanwhile.
      if (!item || std::find(sets->cached.begin(), sets->cached.end(), item) != sets->cached.end()) continue;
      item->Object().SetParent(cacheHolder, false);
      sets->cached.push_back(item);
    }
  }

  Ref<T> _prefab;
  Ref<SceneObject> _cacheHolder;
  std::shared_ptr<Sets> _sets = std::make_shared<Sets>();
};

// One pool for each prototype, so that a list can mix items of several.
class UIFactory {
 public:
  void Init(Ref<SceneObject> cacheHolder) { _cacheHolder = cacheHolder; }
  bool IsInitialized() const { return _cacheHolder != nullptr; }

  std::shared_ptr<IUIPool<Component>> GetPool(Ref<Component> prototype) {
    if (!prototype) return nullptr;
    auto& pool = _typeToPool[{prototype.Life().slot, prototype.Life().generation}];
    if (!pool) pool = std::make_shared<UIPool<Component>>(prototype, _cacheHolder);
    return pool;
  }
  // None without a prototype. Throws std::bad_cast when its items are no T.
  template <class T>
  Ref<T> GetItem(Ref<Component> prototype, Ref<SceneObject> parent) {
    auto pool = GetPool(prototype);
    Ref<Component> item = pool ? pool->GetItem(parent) : Ref<Component>();
    if (!item) return {};
    return Ref<T>(&dynamic_cast<T&>(*item), item.Life());
  }
  void Clear() {
    for (auto& [prototype, pool] : _typeToPool) pool->ReleaseAll();
  }

 private:
  Ref<SceneObject> _cacheHolder;
  // By the prototype's life.
  std::map<std::pair<uint32_t, uint32_t>, std::shared_ptr<IUIPool<Component>>> _typeToPool;
};

}  // namespace zr
