#ifndef ZR_PLATFORM_ENUMERATION_H
#define ZR_PLATFORM_ENUMERATION_H

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace zr {

// The members of one enumeration with their names, at run time. Names are data here: they form icon names, item
// ids and file names. Members stand in order of value, non-negative values first and negative ones last, so a
// None of -1 comes at the end.
//
//   enum class SceneName { Init, FirstLoading, Loading };
//   EnumOf<SceneName>().Name(SceneName::Loading)   // "Loading"
//
// Nothing has to be declared for an enumeration whose values lie within -2 to 62, or follow one another up to a higher
// one. Others specialise EnumRange. Generated enumerations specialise EnumOf itself.
class EnumInfo {
 public:
  struct Member {
    std::string_view name;
    int32_t value;
  };

  EnumInfo(std::string_view name, std::vector<Member> members);

  std::string_view Name() const { return _name; }
  const std::vector<Member>& Members() const { return _members; }

  // The member's name; a value without a member reads as its decimal number.
  std::string NameOf(int32_t value) const;
  const Member* Find(int32_t value) const;
  const Member* Find(std::string_view name) const;
  const Member* FindIgnoringCase(std::string_view name) const;

 private:
  std::string_view _name;
  std::vector<Member> _members;
};

namespace detail {

EnumInfo ParseEnum(std::string_view signature, int first);

// The compiler spells "... [with E = zr::Kind; E ...values = {(zr::Kind)-1, zr::Kind::First, ...}; ...]": a value
// without a member appears as a cast.
template <class E, E... values>
constexpr std::string_view Signature() {
  return __PRETTY_FUNCTION__;
}

// The end of the range in which members are looked for: one without a member.
template <class E, int last = 62>
constexpr int RangeEnd() {
  if constexpr (Signature<E, static_cast<E>(last)>().find("= {zr::") == std::string_view::npos)
    return last;
  else
    return RangeEnd<E, last + 64>();
}

}  // namespace detail

template <class E>
struct EnumRange {
  static constexpr int first = -2, last = detail::RangeEnd<E>();
};

namespace detail {

template <class E, int... offsets>
EnumInfo ReflectEnum(std::integer_sequence<int, offsets...>) {
  return ParseEnum(Signature<E, static_cast<E>(EnumRange<E>::first + offsets)...>(), EnumRange<E>::first);
}

}  // namespace detail

template <class E>
const EnumInfo& EnumOf() {
  static_assert(std::is_enum_v<E>);
  static const EnumInfo info =
      detail::ReflectEnum<E>(std::make_integer_sequence<int, EnumRange<E>::last - EnumRange<E>::first + 1>{});
  return info;
}

template <class E>
requires std::is_enum_v<E> std::string ToText(E value) {
  return EnumOf<E>().NameOf(static_cast<int32_t>(value));
}

template <class E>
std::optional<E> ParseEnum(std::string_view name) {
  const EnumInfo::Member* member = EnumOf<E>().Find(name);
  return member ? std::optional(static_cast<E>(member->value)) : std::nullopt;
}

}  // namespace zr

#endif  // ZR_PLATFORM_ENUMERATION_H
