#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "platform/core/enumeration.h"

namespace zr {

// One value for a placeholder. Numbers are written independently of the locale.
class FormatValue {
 public:
  enum class Kind { Text, Integer, Unsigned, Real, Boolean };

  FormatValue(std::string_view text) : kind(Kind::Text), text(text) {}
  FormatValue(const std::string& text) : kind(Kind::Text), text(text) {}
  FormatValue(const char* text) : kind(Kind::Text), text(text ? text : "") {}
  FormatValue(bool value) : kind(Kind::Boolean), integer(value) {}
  template <std::signed_integral T>
  FormatValue(T value) : kind(Kind::Integer), integer(value) {}
  template <std::unsigned_integral T>
  requires(!std::same_as<T, bool>) FormatValue(T value)
      : kind(Kind::Unsigned), integer(static_cast<int64_t>(value)) {}
  FormatValue(float value) : kind(Kind::Real), real(value), single(true) {}
  FormatValue(double value) : kind(Kind::Real), real(value) {}
  template <class E>
  requires std::is_enum_v<E> FormatValue(E value) : kind(Kind::Text), owned(ToText(value)), text(owned) {}
  template <class F>
  requires requires { typename F::FieldValue; }
  FormatValue(const F& field) : FormatValue(*field) {}  // a field of a schema record

  Kind kind;
  int64_t integer = 0;
  double real = 0;
  bool single = false;  // a float: printed with as many digits as it holds
  std::string owned;
  std::string_view text;
};

// Replaces {0}, {1,6} (width, negative: left-aligned) and {0:0.00}; "{{" and "}}" stand for braces. Number forms:
// "0.00", "0.##", "00", "#,##0", "N0".."N9", "F0".."F9", "D2", "X", "P0". A pattern may come from a server or a
// translation: what can't be filled in stays in the text as it was, and nothing is thrown.
std::string FormatValues(std::string_view pattern, std::span<const FormatValue> values);

template <class... Values>
std::string Format(std::string_view pattern, const Values&... values) {
  if constexpr (sizeof...(Values) == 0) {
    return FormatValues(pattern, {});
  } else {
    const FormatValue list[] = {FormatValue(values)...};
    return FormatValues(pattern, list);
  }
}

// Numbers as text and back, independently of the locale. Reading takes the whole text or gives none.
std::string ToText(float value);
std::string ToText(double value);
std::optional<double> ParseNumber(std::string_view text);
std::optional<int64_t> ParseInteger(std::string_view text);

}  // namespace zr
