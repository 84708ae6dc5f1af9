#pragma once

#include <map>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "platform/content/resources.h"

namespace zr {

struct SwitchResourceName {
  std::string resourceName, newResourceName;
  static void Describe(FieldTable& table) {
    table.Field("resourceName", &SwitchResourceName::resourceName);
    table.Field("newResourceName", &SwitchResourceName::newResourceName);
  }
};

// The names of the resources and sounds that take the place of ordinary ones, for each season or each event.
template <class Key>
class ResourceVariants : public Asset {
 public:
  struct SwitchResources {
    Key id{};
    std::vector<SwitchResourceName> resources;
    static void Describe(FieldTable& table) {
      table.Field(std::is_enum_v<Key> ? "globalEventId" : "seasonId", &SwitchResources::id);
      table.Field("resources", &SwitchResources::resources);
    }
  };
  using List = std::vector<SwitchResources>;
  using Table = std::unordered_map<Key, std::unordered_map<std::string, std::string>>;

  List switchResource, sounds, soundsByRace;

  // The name itself when there is no variant of it.
  std::string GetSwitchResourceName(const Key& key, const std::string& name) const {
    return GetSwitchResourceName(switchResource, key, name);
  }
  std::string GetSwitchResourceName(const List& list, const Key& key, const std::string& name) const {
    const Table& table = GetCacheByList(list);
    const auto variants = table.find(key);
    if (variants == table.end()) return name;
    const auto variant = variants->second.find(name);
    return variant == variants->second.end() ? name : variant->second;
  }

  // Built once for each of the three lists. Of two entries for one key or one name, the later counts.
  const Table& GetCacheByList(const List& list) const {
    const auto [table, isNew] = _cache.try_emplace(&list);
    if (!isNew) return table->second;
    for (const SwitchResources& entry : list) {
      auto& variants = table->second[entry.id];
      variants.clear();
      for (const auto& [name, variant] : entry.resources)
        if (!name.empty() && !variant.empty()) variants[name] = variant;
    }
    return table->second;
  }

  static void Describe(FieldTable& table) {
    table.Field("switchResource", &ResourceVariants::switchResource);
    table.Field("sounds", &ResourceVariants::sounds);
    table.Field("soundsByRace", &ResourceVariants::soundsByRace);
  }

 private:
  mutable std::map<const List*, Table> _cache;
};

}  // namespace zr
