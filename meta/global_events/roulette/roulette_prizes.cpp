/*
 * Turns three prize lists into a board of nine cells and rates single prizes by the list they are
 * in.
 */
#include "meta/global_events/roulette/roulette_prizes.h"

#include "foundation/containers/lists.h"
#include "meta/rewards/drop_items_info.h"

namespace zr {

RouletteCell::Type RoulettePrizes::GetRouletteCellType(const std::string& reward) {
  const DropItem item = DropItemsInfo::GetOneDropItemInfo(reward).value_or(DropItem{});
  if (item.type == DropType::Lootbox) return RouletteCell::Type::Lootbox;
  const bool isCommonCurrency = item.type == DropType::Currency && (item.id == "coin" || item.id == "gear");
  // Whatever is neither a lootbox nor coin or gear ends up as EventCurrency.
  return isCommonCurrency ? RouletteCell::Type::Currency : RouletteCell::Type::EventCurrency;
}

bool RoulettePrizes::FillsBoard() const { return common.size() >= 4 && good.size() >= 3 && !best.empty(); }

std::vector<RouletteCell> RoulettePrizes::Board() const {
  using enum RouletteCell::Rarity;
  // Guards the fixed indices below, the highest being common[3] and good[2]. Further prizes stay
  // off the board, though Stars still finds them.
  if (!FillsBoard()) return {};
  const auto cell = [](const std::string& reward, RouletteCell::Rarity rarity) {
    return RouletteCell{GetRouletteCellType(reward), reward, rarity};
  };
  // clang-format off
  return {cell(common[2], None), cell(best[0], Best), cell(common[3], None),
          cell(good[1], Good),   RouletteCell{},      cell(good[2], Good),
          cell(common[0], None), cell(good[0], Good), cell(common[1], None)};
  // clang-format on
}

// The good list is searched first, so a prize in both lists gets 1 star.
int RoulettePrizes::Stars(const std::string& reward) const {
  return Contains(good, reward) ? 1 : Contains(best, reward) ? 3 : 0;
}

}  // namespace zr
