#pragma once

#include <cstdint>
#include <string>

#include "platform/core/enumeration.h"
#include "server/items/item_registry.h"

namespace zr {

// A reward item string, such as "Gear#250", with its id looked up in the configuration.
struct Item {
  DropType type = DropType::Unknown;
  std::string id;                     // spelled as the configuration or the enumeration has it
  const EnumInfo* members = nullptr;  // the enumeration that lists the id; none for ids of the configuration
  int32_t value = 0;                  // its value there
  int64_t count = 1;

  // Currencies and parts come from several enumerations: `item.Is<schema::Tool>()`.
  template <class Enumeration>
  bool Is() const {
    return members == &EnumOf<Enumeration>();
  }
  template <class Enumeration>
  bool Is(Enumeration member) const {
    return Is<Enumeration>() && value == static_cast<int32_t>(member);
  }
  template <class Enumeration>
  Enumeration As() const {
    return static_cast<Enumeration>(value);
  }
  std::string Text() const { return id + "#" + std::to_string(count); }
};

}  // namespace zr
