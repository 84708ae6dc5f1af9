/*
 * Fills placeholders in a pattern and turns numbers into text and back. FormatValues walks the
 * pattern and hands the inside of each pair of braces to Fill, which splits off form and width,
 * picks the value and lets Print write it. Print tries the lettered forms in Standard, then the
 * digit pictures in Custom. Both get digits without a sign from Fixed, shape them, and add the
 * minus last through Signed, so padding and grouping never meet a sign. An empty optional means
 * "can't be filled in" and travels back up to FormatValues, which then copies the brace as plain
 * text.
 */
#include "platform/core/format.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace zr {
namespace {

constexpr int mostDecimals = 60;  // room for them and the largest number is in Fixed

std::string Shortest(double value, bool single) {
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
  // Only very large and very small numbers get an exponent: left alone, to_chars writes 100000 as "1e+05".
  const double size = std::fabs(value);
  const auto form =
      size == 0 || (size >= 1e-4 && size < 1e15) ? std::chars_format::fixed : std::chars_format::scientific;
  char buffer[64];
  // A float must be narrowed again before printing: 0.1f held as a double would come out as
  // 0.10000000149011612, as a float it is "0.1".
  auto end = single ? std::to_chars(buffer, buffer + sizeof buffer, static_cast<float>(value), form)
                    : std::to_chars(buffer, buffer + sizeof buffer, value, form);
  return {buffer, end.ptr};
}

// The digits of |value| with a fixed number of decimals.
std::string Fixed(const FormatValue& value, int decimals) {
  // Integers don't pass through a double, which would lose digits above 2^53. The result has no
  // sign; callers add it with Signed.
  if (value.kind != FormatValue::Kind::Real) {
    uint64_t size = static_cast<uint64_t>(value.integer);
    // Negated as unsigned, because the lowest int64_t has no positive counterpart: it becomes
    // 9223372036854775808 without overflow.
    if (value.kind == FormatValue::Kind::Integer && value.integer < 0) size = 0 - size;
    std::string digits = std::to_string(size);
    return decimals > 0 ? digits + "." + std::string(static_cast<size_t>(decimals), '0') : digits;
  }
  // With no decimals, 2.5 leaves a remainder of exactly 0.5, is moved up to the next double and so
  // prints as "3".
  double size = std::fabs(value.real);
  // A half goes away from zero, as in every price list; to_chars would round 0.5 and 2.5 to the even neighbour.
  if (std::fmod(size * std::pow(10.0, decimals), 1.0) == 0.5) size = std::nextafter(size, INFINITY);
  // The largest double has 309 digits before the point. With the point and 60 decimals that makes
  // 370 characters, so callers must keep to mostDecimals.
  char buffer[400];
  auto end = std::to_chars(buffer, buffer + sizeof buffer, size, std::chars_format::fixed, decimals);
  return {buffer, end.ptr};
}

// Works from the point to the left, so an inserted comma doesn't shift the places still to come:
// "1234567.5" becomes "1234,567.5", then "1,234,567.5". It expects digits without a sign, since
// "-123" would become "-,123".
void GroupThousands(std::string& digits) {
  size_t whole = std::min(digits.find('.'), digits.size());
  for (size_t at = whole; at > 3; at -= 3) digits.insert(at - 3, 1, ',');
}

bool IsNegative(const FormatValue& value) {
  return value.kind == FormatValue::Kind::Real
             ? std::signbit(value.real)
             : value.kind == FormatValue::Kind::Integer && value.integer < 0;
}

// -0.00 reads as 0.00.
std::string Signed(const FormatValue& value, std::string digits) {
  // The rounded digits decide, not the value: -0.004 with two decimals has become "0.00" and gets
  // no minus.
  bool isZero = digits.find_first_of("123456789") == std::string::npos;
  return IsNegative(value) && !isZero ? "-" + digits : digits;
}

// "0.00", "#,##0.##", "000 km": digits, with any other text kept before and behind them.
std::optional<std::string> Custom(const FormatValue& value, std::string_view form) {
  size_t first = form.find_first_of("0#"), last = form.find_last_of("0#");
  if (first == std::string_view::npos) return std::nullopt;
  std::string_view digits = form.substr(first, last - first + 1);
  // Between the first and the last placeholder only digits, commas and points may stand. Other
  // text there makes the whole form invalid.
  if (digits.find_first_not_of("0#,.") != std::string_view::npos) return std::nullopt;
  size_t point = std::min(digits.find('.'), digits.size());
  std::string_view whole = digits.substr(0, point), part = digits.substr(std::min(point + 1, digits.size()));
  if (part.size() > mostDecimals) return std::nullopt;

  std::string text = Fixed(value, static_cast<int>(part.size()));
  // Each '#' at the end of the decimals drops one zero, until a '0' in the form or another digit
  // stops it. For "0.0#", 1.50 becomes "1.5" and 2.00 becomes "2.0"; for "0.##", 2.00 becomes "2."
  // and loses its point in the next step.
  for (size_t i = part.size(); i-- > 0 && part[i] == '#' && text.back() == '0';) text.pop_back();
  if (text.back() == '.') text.pop_back();
  // The zeros before the point give the least number of whole digits: "000" writes 7 as "007".
  auto least = static_cast<size_t>(std::count(whole.begin(), whole.end(), '0'));
  size_t have = std::min(text.find('.'), text.size());
  if (have < least) text.insert(0, least - have, '0');
  // A form without a zero before the point shows no leading zero either: "#.##" writes 0.5 as
  // ".5", and 0 as an empty text.
  if (least == 0 && text.starts_with('0')) text.erase(0, 1);
  // One comma anywhere in the whole part turns grouping on; where it stands doesn't matter. This
  // comes after the padding, so that "0,000" writes 7 as "0,007".
  if (whole.find(',') != std::string_view::npos) GroupThousands(text);
  return std::string(form.substr(0, first)) + Signed(value, text) + std::string(form.substr(last + 1));
}

// A letter, then an optional number from 0 to mostDecimals. The number means decimals for N, F and
// P (2 when left out), and the least number of digits for D and X (0 when left out). |form| must
// not be empty, which Print sees to.
std::optional<std::string> Standard(const FormatValue& value, std::string_view form) {
  std::optional<int64_t> count = form.size() > 1 ? ParseInteger(form.substr(1)) : std::optional<int64_t>();
  if (form.size() > 1 && (!count || *count < 0 || *count > mostDecimals)) return std::nullopt;
  int decimals = static_cast<int>(count.value_or(2));
  std::string text;
  switch (form[0]) {
    case 'N':
    case 'n':
      text = Fixed(value, decimals);
      GroupThousands(text);
      return Signed(value, text);
    case 'F':
    case 'f': return Signed(value, Fixed(value, decimals));
    case 'P':
    case 'p':
      // The value is a fraction: 0.256 with "P0" becomes 25.6 and reads "26 %".
      if (value.kind == FormatValue::Kind::Real)
        return Signed(value, Fixed(FormatValue(value.real * 100), decimals) + " %");
      return std::nullopt;
    case 'D':
    case 'd':
      if (value.kind == FormatValue::Kind::Real) return std::nullopt;
      text = Fixed(value, 0);
      // Zeros go in before the sign does, so "D2" writes -7 as "-07".
      if (auto least = static_cast<size_t>(count.value_or(0)); text.size() < least)
        text.insert(0, least - text.size(), '0');
      return Signed(value, text);
    case 'X':
    case 'x': {
      if (value.kind == FormatValue::Kind::Real) return std::nullopt;
      char buffer[32];
      // Hexadecimal shows the 64 bits as they are, without a minus: -1 gives sixteen f's, whatever
      // the width of the integer passed in. to_chars writes small letters, which 'X' turns into
      // capitals below.
      auto end = std::to_chars(buffer, buffer + sizeof buffer, static_cast<uint64_t>(value.integer), 16);
      text.assign(buffer, end.ptr);
      if (form[0] == 'X')
        std::transform(text.begin(), text.end(), text.begin(),
                       [](char c) { return c >= 'a' ? static_cast<char>(c - 32) : c; });
      if (auto least = static_cast<size_t>(count.value_or(0)); text.size() < least)
        text.insert(0, least - text.size(), '0');
      return text;
    }
    default: return std::nullopt;
  }
}

std::optional<std::string> Print(const FormatValue& value, std::string_view form) {
  switch (value.kind) {
    case FormatValue::Kind::Text: return std::string(value.text);
    case FormatValue::Kind::Boolean: return value.integer ? "True" : "False";
    default: break;
  }
  // NaN and the infinities have no digits to shape, so they are written as words before a form is
  // looked at.
  if (value.kind == FormatValue::Kind::Real && !std::isfinite(value.real))
    return Shortest(value.real, value.single);
  if (!form.empty()) {
    if (auto standard = Standard(value, form))
      return standard;  // first, because "F0" has a digit placeholder too
    return Custom(value, form);
  }
  if (value.kind == FormatValue::Kind::Real) return Shortest(value.real, value.single);
  return Signed(value, Fixed(value, 0));
}

// "0", "0:0.00", "0,6", "0,-6:N0"
std::optional<std::string> Fill(std::string_view place, std::span<const FormatValue> values) {
  std::string_view form;
  // The form is cut off first, since it may hold commas of its own: in "0:#,##0" the comma belongs
  // to the form and is no width.
  if (size_t colon = place.find(':'); colon != std::string_view::npos) {
    form = place.substr(colon + 1);
    place = place.substr(0, colon);
  }
  int64_t width = 0;
  if (size_t comma = place.find(','); comma != std::string_view::npos) {
    std::optional<int64_t> given = ParseInteger(place.substr(comma + 1));
    // The limit keeps a pattern from outside from asking for an enormous padding.
    if (!given || *given < -1000 || *given > 1000) return std::nullopt;
    width = *given;
    place = place.substr(0, comma);
  }
  std::optional<int64_t> index = ParseInteger(place);
  if (!index || *index < 0 || static_cast<size_t>(*index) >= values.size()) return std::nullopt;
  std::optional<std::string> text = Print(values[static_cast<size_t>(*index)], form);
  // The width is a minimum and never cuts text off. 42 gets four spaces in front with width 6, and
  // four behind with width -6.
  if (text && text->size() < static_cast<size_t>(std::abs(width)))
    text->insert(width > 0 ? 0 : text->size(), static_cast<size_t>(std::abs(width)) - text->size(), ' ');
  return text;
}

}  // namespace

std::string FormatValues(std::string_view pattern, std::span<const FormatValue> values) {
  std::string result;
  result.reserve(pattern.size() + 16 * values.size());
  for (size_t i = 0; i < pattern.size(); ++i) {
    char c = pattern[i];
    // Doubled braces are tested before placeholders, so "{{0}}" gives "{0}" and not a value in
    // braces.
    if ((c == '{' || c == '}') && i + 1 < pattern.size() && pattern[i + 1] == c) {
      result += c;
      ++i;
      continue;
    }
    if (c == '{') {
      size_t end = pattern.find('}', i);
      if (end != std::string_view::npos)
        if (auto text = Fill(pattern.substr(i + 1, end - i - 1), values)) {
          result += *text;
          // The loop's own step then passes the closing brace.
          i = end;
          continue;
        }
    }
    // When Fill fails, only the opening brace is copied and the scan goes on right behind it, so a
    // valid placeholder further on is still filled: "{x{0}" with 5 gives "{x5".
    result += c;
  }
  return result;
}

std::string ToText(float value) { return Shortest(value, true); }
std::string ToText(double value) { return Shortest(value, false); }

std::optional<double> ParseNumber(std::string_view text) {
  // from_chars doesn't take a leading plus.
  if (text.starts_with('+')) text.remove_prefix(1);
  double value = 0;
  auto end = std::from_chars(text.data(), text.data() + text.size(), value);
  // Text left over, as in "12px", or a number out of range gives none instead of a partial result.
  if (text.empty() || end.ec != std::errc() || end.ptr != text.data() + text.size()) return std::nullopt;
  return value;
}

std::optional<int64_t> ParseInteger(std::string_view text) {
  if (text.starts_with('+')) text.remove_prefix(1);
  int64_t value = 0;
  auto end = std::from_chars(text.data(), text.data() + text.size(), value);
  if (text.empty() || end.ec != std::errc() || end.ptr != text.data() + text.size()) return std::nullopt;
  return value;
}

}  // namespace zr
