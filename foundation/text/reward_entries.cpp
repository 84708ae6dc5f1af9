/*
 * Reads two configuration forms: one through a StringParser with declared defaults, the other by
 * cutting at the first '#'.
 */
#include "foundation/text/reward_entries.h"

#include "foundation/text/string_parser.h"
#include "foundation/text/text.h"
#include "platform/core/format.h"

namespace zr {

std::optional<RewardEntry> ParseRewardEntry(std::string_view text) {
  // Both fields have defaults, so "item" alone gives count 1 and weight -1.
  StringParser parser = StringParser::Create({"#count:int=1", "%weight:float=-1"}).value();
  if (!parser.Parse(text)) return std::nullopt;
  return RewardEntry{parser.Name(), parser.GetInt("count"), parser.GetFloat("weight")};
}

std::optional<StarsItem> TryToParseStarsItem(std::string_view text) {
  const size_t cut = text.find('#');
  // "30#item#5" is cut at 2: 30 stars, and "item#5" keeps its own '#'.
  const std::optional<int32_t> stars = ParseInt(text.substr(0, cut));
  if (!stars || cut == text.npos || cut + 1 == text.size()) return std::nullopt;
  return StarsItem{*stars, std::string(text.substr(cut + 1))};
}

}  // namespace zr
