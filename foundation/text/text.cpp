/*
 * Basic text helpers that other parsers build on: cutting and trimming, ASCII letter case,
 * replacing, reading and writing numbers, comparing versions and making identifiers. Split and
 * Trim copy nothing and return views, so the caller's text must outlive the results. Bad input is
 * answered by an empty result, a limit or a marker, not by an exception.
 */
#include "foundation/text/text.h"

#include <algorithm>
#include <limits>
#include <random>

#include "platform/core/format.h"

namespace zr {

namespace {

constexpr std::string_view whiteSpace = " \t\n\v\f\r";

}  // namespace

// Each character of `separators` cuts on its own. A separator at the end leaves an empty last
// field: "item#" gives "item" and "".
std::vector<std::string_view> Split(std::string_view text, std::string_view separators) {
  std::vector<std::string_view> fields;
  for (;;) {
    size_t end = text.find_first_of(separators);
    fields.push_back(text.substr(0, end));
    if (end == std::string_view::npos) return fields;
    text.remove_prefix(end + 1);
  }
}

std::string_view Trim(std::string_view text) {
  size_t begin = text.find_first_not_of(whiteSpace);
  // Needed for a text of nothing but white space: substr would throw for a start at npos.
  if (begin == std::string_view::npos) return {};
  return text.substr(begin, text.find_last_not_of(whiteSpace) + 1 - begin);
}

std::string ToUpper(std::string_view text) {
  std::string upper(text);
  for (char& letter : upper)
    if (letter >= 'a' && letter <= 'z') letter = static_cast<char>(letter - 'a' + 'A');
  return upper;
}

std::string ToLower(std::string_view text) {
  std::string lower(text);
  for (char& c : lower)
    if (c >= 'A' && c <= 'Z') c = static_cast<char>(c + ('a' - 'A'));
  return lower;
}

std::string ReplaceAll(std::string text, std::string_view key, std::string_view value) {
  // The search goes on behind the inserted value, so a value that contains the key isn't replaced
  // again and the loop ends. An empty key would match everywhere and never end.
  for (size_t at = text.find(key); at != std::string::npos; at = text.find(key, at + value.size()))
    text.replace(at, key.size(), value);
  return text;
}

std::string ComposeStringWithVariables(
    std::string_view pattern,
    std::initializer_list<std::pair<std::string_view, std::string_view>> variables) {
  std::string text(pattern);
  for (const auto& [key, value] : variables) text = ReplaceAll(std::move(text), key, value);
  return text;
}

std::optional<int32_t> ParseInt(std::string_view text) {
  // Read with 64 bits first, so that a number too large for 32 is turned away instead of being cut
  // down by the cast.
  std::optional<int64_t> number = ParseInteger(Trim(text));
  if (!number || *number < std::numeric_limits<int32_t>::min() ||
      *number > std::numeric_limits<int32_t>::max())
    return std::nullopt;
  return static_cast<int32_t>(*number);
}

std::string GetDigits(int number) {
  if (number < 0) return {};
  return number > 9999 ? "ERR" : std::to_string(number);
}

// Limits instead of failing: 120 becomes "99", and -4 becomes "00" here and "000" below.
std::string Get2Digits(int number) { return Format("{0:D2}", std::clamp(number, 0, 99)); }
std::string Get3Digits(int number) { return Format("{0:D3}", std::clamp(number, 0, 999)); }

int CompareVersion(std::string_view a, std::string_view b, int depth) {
  if (a == b) return 0;
  // Equal texts have left already, so at most one is empty. It comes before any version, even "0".
  if (a.empty() || b.empty()) return a.empty() ? -1 : 1;
  std::vector<std::string_view> fieldsA = Split(a, "."), fieldsB = Split(b, ".");
  size_t places = std::max(fieldsA.size(), fieldsB.size());
  if (depth > 0) places = std::min(places, static_cast<size_t>(depth));
  // A missing or empty field counts as 0, which makes "1.2" equal to "1.2.0"; only a field with
  // something unreadable in it gives none.
  auto number = [](const std::vector<std::string_view>& fields, size_t place) -> std::optional<int32_t> {
    return place < fields.size() && !fields[place].empty() ? ParseInt(fields[place]) : 0;
  };
  for (size_t place = 0; place < places; place++) {
    std::optional<int32_t> numberA = number(fieldsA, place), numberB = number(fieldsB, place);
    if (!numberA) return -1;
    if (!numberB) return 1;
    if (*numberA != *numberB) return *numberA < *numberB ? -1 : 1;
  }
  return 0;
}

// The fixed 4 marks a random identifier, and the y place is limited to 8, 9, a or b, as the
// standard form demands.
std::string NewGuid() {
  std::random_device random;  // not the game's generator, whose sequence has to be repeatable
  std::string guid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
  for (char& digit : guid) {
    // No hexadecimal digit is a y, so a digit written here can't trigger the next line.
    if (digit == 'x') digit = "0123456789abcdef"[random() % 16];
    if (digit == 'y') digit = "89ab"[random() % 4];
  }
  return guid;
}

}  // namespace zr
