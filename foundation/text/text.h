#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace zr {

// The fields between the separators, empty ones included: always at least one. They point into `text`.
std::vector<std::string_view> Split(std::string_view text, std::string_view separators);
std::string_view Trim(std::string_view text);  // without the white space around it
std::string ToLower(std::string_view text);    // ASCII letters
std::string ToUpper(std::string_view text);    // ASCII letters
// Every occurrence of `key`, which must not be empty.
std::string ReplaceAll(std::string text, std::string_view key, std::string_view value);
// One pair after the other, so that a value put in earlier is subject to the later keys.
std::string ComposeStringWithVariables(
    std::string_view pattern, std::initializer_list<std::pair<std::string_view, std::string_view>> variables);

// A whole number of 32 bits with white space around it; none for anything else.
std::optional<int32_t> ParseInt(std::string_view text);

// For counters and timers. GetDigits: plain up to 9999, "ERR" above, empty below 0. The others hold the number within
// their digits and fill up with zeros.
std::string GetDigits(int number);
std::string Get2Digits(int number);
std::string Get3Digits(int number);

// Orders texts like "1.10.2" field by field: -1, 0 or 1. Missing fields are 0, a field that is no number is smaller
// than any other. A depth above 0 compares only so many fields.
int CompareVersion(std::string_view a, std::string_view b, int depth = 0);

// A random identifier of 32 hexadecimal digits, grouped as 8-4-4-4-12.
std::string NewGuid();

}  // namespace zr
