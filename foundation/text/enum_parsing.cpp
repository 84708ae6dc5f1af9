/*
 * Finds members of an enumeration from text, from strict to lenient: whole names or numbers, a
 * part of a name, and a match in either direction.
 */
#include "foundation/text/enum_parsing.h"

#include <unordered_map>

#include "foundation/text/text.h"

namespace zr {

// A number is returned without a check against the members. Names separated by commas are joined
// bit by bit, so values 1 and 4 give 5; one unknown name fails the whole text.
std::optional<int32_t> ParseEnumIgnoringCase(const EnumInfo& info, std::string_view text) {
  if (std::optional<int32_t> number = ParseInt(text)) return number;
  int32_t value = 0;
  for (std::string_view name : Split(text, ",")) {
    const EnumInfo::Member* member = info.FindIgnoringCase(Trim(name));
    if (!member) return std::nullopt;
    value |= member->value;
  }
  return value;
}

const EnumInfo::Member* FindNameContaining(const EnumInfo& info, std::string_view text) {
  if (text.empty()) return nullptr;
  for (const EnumInfo::Member& member : info.Members())
    if (member.name.find(text) != std::string_view::npos) return &member;
  return nullptr;
}

// The first member in order wins, not the closest: "goldcoin" finds Coin if that comes before
// GoldCoin.
const EnumInfo::Member* FindPartialName(const EnumInfo& info, std::string_view text) {
  // Reward lists ask for the same few texts again and again, of enumerations with hundreds of members.
  struct Cache {
    std::vector<std::string> lowerNames;
    std::unordered_map<std::string, const EnumInfo::Member*> found;
  };
  static std::unordered_map<const EnumInfo*, Cache> caches;

  if (text.empty()) return nullptr;
  Cache& cache = caches[&info];
  if (cache.lowerNames.empty())
    for (const EnumInfo::Member& member : info.Members()) cache.lowerNames.push_back(ToLower(member.name));
  std::string query = ToLower(text);
  if (auto known = cache.found.find(query); known != cache.found.end()) return known->second;
  // The lowered names keep the order of Members(), so one index serves both.
  for (size_t i = 0; i < cache.lowerNames.size(); i++) {
    const std::string& name = cache.lowerNames[i];
    if (query.find(name) == std::string::npos && name.find(query) == std::string::npos) continue;
    return cache.found[query] = &info.Members()[i];
  }
  return nullptr;
}

}  // namespace zr
