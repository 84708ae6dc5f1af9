#pragma once

#include <algorithm>
#include <map>
#include <memory>

namespace zr {

// Shares generated resources between all who ask with an equal key, and counts them. A resource leaves the cache with
// its last reference or with a purge; whoever still holds it keeps it alive.
template <class Key, class Resource>
class GraphicsResourceCache {
 public:
  // `factory` takes the key. What it fails to make is not cached.
  template <class Factory>
  std::shared_ptr<Resource> GetRef(const Key& key, Factory factory) {
    auto found = _cache.find(key);
    if (found == _cache.end()) {
      std::shared_ptr<Resource> made = factory(key);
      if (!made) return nullptr;
      found = _cache.emplace(key, Value{std::move(made)}).first;
    }
    ++found->second.refCount;
    return found->second.resource;
  }

  // Ignores a resource that the cache doesn't hold.
  void ReleaseRef(const Resource* resource) {
    const auto found =
        std::ranges::find(_cache, resource, [](const auto& entry) { return entry.second.resource.get(); });
    if (found != _cache.end() && --found->second.refCount == 0) _cache.erase(found);
  }

  void Purge() { _cache.clear(); }

 private:
  struct Value {
    std::shared_ptr<Resource> resource;
    int refCount = 0;
  };
  std::map<Key, Value> _cache;
};

}  // namespace zr
