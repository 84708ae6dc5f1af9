#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/core/enumeration.h"

// Looser ways to find an enumeration's member by text. ParseEnum<E> matches the exact name.

namespace zr {

// Names in any letter case, several with commas between them (combined bit by bit), or a number that need not be a
// member's. White space around the text is ignored.
std::optional<int32_t> ParseEnumIgnoringCase(const EnumInfo& info, std::string_view text);
// The first member whose name contains the text.
const EnumInfo::Member* FindNameContaining(const EnumInfo& info, std::string_view text);
// The first member whose name contains the text or occurs in it, in any letter case: "tier3_blueprint" is Tier3.
const EnumInfo::Member* FindPartialName(const EnumInfo& info, std::string_view text);

template <class E>
std::optional<E> TryParseIgnoreCase(std::string_view text) {
  std::optional<int32_t> value = ParseEnumIgnoringCase(EnumOf<E>(), text);
  return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}
template <class E>
std::optional<E> TryParsePartialNameToEnum(std::string_view text) {
  const EnumInfo::Member* member = FindNameContaining(EnumOf<E>(), text);
  return member ? std::optional(static_cast<E>(member->value)) : std::nullopt;
}
template <class E>
std::optional<E> TryParsePartialEnumFromString(std::string_view text) {
  const EnumInfo::Member* member = FindPartialName(EnumOf<E>(), text);
  return member ? std::optional(static_cast<E>(member->value)) : std::nullopt;
}

// The first text that names a member in any letter case: its member and its index.
template <class E>
std::optional<std::pair<E, int>> TryFindEnumValue(const std::vector<std::string>& texts) {
  for (size_t i = 0; i < texts.size(); i++)
    if (std::optional<E> value = TryParseIgnoreCase<E>(texts[i]))
      return std::pair(*value, static_cast<int>(i));
  return std::nullopt;
}

// Adds every member's name with the value; keys that are there already keep theirs.
template <class E, class Map>
void AddEnumNamesAsKeysForValue(Map& map, const typename Map::mapped_type& value) {
  for (const EnumInfo::Member& member : EnumOf<E>().Members())
    map.try_emplace(std::string(member.name), value);
}

// True if one of the texts is exactly the name of a member.
template <class E>
bool ContainsEnumOfType(const std::vector<std::string>& texts) {
  return std::ranges::any_of(texts, [](const std::string& text) { return ParseEnum<E>(text).has_value(); });
}

}  // namespace zr
