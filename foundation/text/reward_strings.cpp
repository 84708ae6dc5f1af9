/*
 * Turns short reward texts into structs and composes two of the forms again. The readers split a
 * text at its separators and give each field a meaning by its position and by how many there are.
 * Most damage falls back to a number; the weighted forms give nothing instead, because a weight
 * has no default.
 */
#include "foundation/text/reward_strings.h"

#include "foundation/text/text.h"
#include "platform/core/format.h"
#include "platform/core/log.h"

namespace zr {

namespace {

constexpr std::string_view rewardSeparators = "#@%";

}  // namespace

// The signs only tell which fields exist; their values are taken by position. "item#5#7" has no
// '@', so the 7 is ignored and the level stays 1.
std::optional<RewardItem> TryToParseIdCountString(std::string_view text) {
  if (text.empty()) return std::nullopt;
  std::vector<std::string_view> fields = Split(text, rewardSeparators);
  RewardItem item{std::string(fields[0])};
  size_t countSign = text.find('#'), levelSign = text.find('@');
  // A sign at the very start doesn't count: "#5" is an empty id with count 1.
  bool hasCount = countSign != std::string_view::npos && countSign > 0;
  bool hasLevel = levelSign != std::string_view::npos && levelSign > 0;
  auto number = [&](size_t field) { return field < fields.size() ? ParseInt(fields[field]).value_or(0) : 0; };
  if (hasCount) item.count = number(1);
  // Without a count the level moves up to field 1, as in "item@2".
  if (hasLevel) item.level = number(hasCount ? 2 : 1);
  return item;
}

std::optional<RewardCount> TryToParseCountString(std::string_view text) {
  if (text.empty()) return std::nullopt;
  std::vector<std::string_view> fields = Split(text, "@");
  RewardCount count{ParseInt(fields[0]).value_or(0)};
  if (fields.size() > 1) count.level = ParseInt(fields[1]).value_or(0);
  return count;
}

// Two fields are an id and an amount. From three on, the second is the probability, so "drop#3"
// means three pieces and "drop#25#2" two with probability 25.
std::optional<RewardDrop> TryToParseIdProbabilityCountString(std::string_view text) {
  if (text.empty()) return std::nullopt;
  std::vector<std::string_view> fields = Split(text, "#");
  RewardDrop drop{std::string(fields[0])};
  if (fields.size() == 2) {
    drop.min = TryToParseCountString(fields[1]).value_or(RewardCount());
  } else if (fields.size() > 2) {
    drop.probability = static_cast<float>(ParseNumber(Trim(fields[1])).value_or(100));
    // An empty amount gives the default of count 1 and level 1, not 0.
    drop.min = TryToParseCountString(fields[2]).value_or(RewardCount());
  }
  // Without a fourth field the range shrinks to a single amount.
  drop.max = fields.size() > 3 ? TryToParseCountString(fields[3]).value_or(RewardCount()) : drop.min;
  return drop;
}

std::optional<WeightedId<float>> TryToParseIdFloatString(std::string_view text) {
  if (text.empty()) return std::nullopt;
  std::vector<std::string_view> fields = Split(text, rewardSeparators);
  if (fields.size() < 2) {
    LogError("Can't parse Id#Value string <{0}>", text);
    return std::nullopt;
  }
  std::optional<double> value = ParseNumber(Trim(fields[1]));
  if (!value) {
    LogError("Can't parse string value into float: source string is <{0}>", text);
    return std::nullopt;
  }
  return WeightedId<float>{std::string(fields[0]), static_cast<float>(*value)};
}

std::optional<WeightedId<int>> TryParseLootboxWithWeight(std::string_view text) {
  std::vector<std::string_view> fields = Split(text, rewardSeparators);
  // The number of fields is checked first, so "item%30%5" is turned away rather than read as 30.
  std::optional<int32_t> weight = fields.size() == 2 ? ParseInt(fields[1]) : std::nullopt;
  if (!weight) return std::nullopt;
  return WeightedId<int>{std::string(fields[0]), *weight};
}

std::string ComposeIdCountString(std::string_view id, int count) { return Format("{0}#{1}", id, count); }

std::string ComposeIdCountString(std::string_view id, int probability, int minCount, int maxCount) {
  return Format("{0}#{1}#{2}#{3}", id, probability, minCount, maxCount);
}

}  // namespace zr
