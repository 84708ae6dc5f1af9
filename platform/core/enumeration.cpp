/*
 * Holds an enumeration's members for lookup by value or name, and builds that list from the text
 * of a compiler-made function signature. Lookup by value is a binary search, so it must use the
 * same unsigned order as the constructor's sort; names are searched one by one.
 */
#include "platform/core/enumeration.h"

#include <strings.h>

#include <algorithm>

namespace zr {

EnumInfo::EnumInfo(std::string_view name, std::vector<Member> members)
    : _name(name), _members(std::move(members)) {
  std::stable_sort(_members.begin(), _members.end(), [](const Member& a, const Member& b) {
    // As unsigned numbers, negative values are the largest: -1, 0 and 1 end up as 0, 1, -1.
    return static_cast<uint32_t>(a.value) < static_cast<uint32_t>(b.value);
  });
}

std::string EnumInfo::NameOf(int32_t value) const {
  const Member* member = Find(value);
  return member ? std::string(member->name) : std::to_string(value);
}

const EnumInfo::Member* EnumInfo::Find(int32_t value) const {
  auto found = std::lower_bound(_members.begin(), _members.end(), value, [](const Member& m, int32_t v) {
    return static_cast<uint32_t>(m.value) < static_cast<uint32_t>(v);
  });
  return found != _members.end() && found->value == value ? &*found : nullptr;
}

const EnumInfo::Member* EnumInfo::Find(std::string_view name) const {
  for (const Member& member : _members)
    if (member.name == name) return &member;
  return nullptr;
}

const EnumInfo::Member* EnumInfo::FindIgnoringCase(std::string_view name) const {
  for (const Member& member : _members)
    if (member.name.size() == name.size() && !strncasecmp(member.name.data(), name.data(), name.size()))
      return &member;
  return nullptr;
}

namespace detail {

// The names are views into the signature, which must therefore outlive the result.
EnumInfo ParseEnum(std::string_view signature, int first) {
  std::string_view type = signature.substr(signature.find("E = ") + 4);
  type = type.substr(0, type.find(';'));
  type.remove_prefix(type.rfind(':') + 1);

  std::string_view list = signature.substr(signature.find("= {") + 3);
  list = list.substr(0, list.rfind('}'));
  std::vector<EnumInfo::Member> members;
  for (int value = first; !list.empty(); ++value) {
    std::string_view item = list.substr(0, list.find(','));
    list.remove_prefix(std::min(list.size(), item.size() + 2));
    // Casts are skipped but still counted by the loop: with first -2, two casts followed by
    // zr::Kind::First give First the value 0.
    if (item[0] != '(') members.push_back({item.substr(item.rfind(':') + 1), value});
  }
  return EnumInfo(type, std::move(members));
}

}  // namespace detail
}  // namespace zr
