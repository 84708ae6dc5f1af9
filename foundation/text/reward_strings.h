#pragma once

#include <optional>
#include <string>
#include <string_view>

// The text form of every reward, price and cost item. Server records, settings and replies carry lists of them, one
// item each.
//
//   "item#5@2"        five of the item at level 2; count and level default to 1
//   "item%30"         an item with a weight
//   "drop#25#2@1#4"   with probability 25 between 2 and 4 of it
//
// White space belongs to the id. A field that is no number reads as 0.

namespace zr {

struct RewardCount {
  int count = 1;
  int level = 1;
  bool operator==(const RewardCount&) const = default;
};

struct RewardItem {
  std::string id;
  int count = 1;
  int level = 1;
  bool operator==(const RewardItem&) const = default;
};

struct RewardDrop {
  std::string id;
  float probability = 100;  // percent
  RewardCount min, max;
  bool operator==(const RewardDrop&) const = default;
};

template <class Number>
struct WeightedId {
  std::string id;
  Number value = 0;
};

// Only an empty text gives none. The place of a field decides what it is: in "item@2#5" the count is 2, the level 5.
std::optional<RewardItem> TryToParseIdCountString(std::string_view text);
std::optional<RewardCount> TryToParseCountString(std::string_view text);  // "5@2"
// "drop#3" is a fixed amount.
std::optional<RewardDrop> TryToParseIdProbabilityCountString(std::string_view text);

// "item#0.5"; logs what it can't read.
std::optional<WeightedId<float>> TryToParseIdFloatString(std::string_view text);
std::optional<WeightedId<int>> TryParseLootboxWithWeight(std::string_view text);  // exactly "item%30"

std::string ComposeIdCountString(std::string_view id, int count);
std::string ComposeIdCountString(std::string_view id, int probability, int minCount, int maxCount);

}  // namespace zr
