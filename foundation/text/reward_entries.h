#pragma once

#include <optional>
#include <string>
#include <string_view>

// Items as only the configuration writes them; all others are read by reward_strings.h.
//
//   "item#5%0.5"      five of the item with a weight, in the list of a box
//   "30#item#5"       five of the item for 30 stars, in a chapter of the campaign

namespace zr {

// For configuration that has to be right: none, after logging why, for a damaged number or a field that stands twice.
struct RewardEntry {
  std::string id;
  int count = 1;
  float weight = -1;  // -1 without one
};
std::optional<RewardEntry> ParseRewardEntry(std::string_view text);

struct StarsItem {
  int stars = 0;
  std::string item;  // with its count
};
std::optional<StarsItem> TryToParseStarsItem(std::string_view text);

}  // namespace zr
