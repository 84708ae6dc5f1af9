#pragma once

#include <string>
#include <vector>

namespace zr {

// One of the nine cells of a roulette's board.
struct RouletteCell {
  enum class Type { Center, Currency, Lootbox, EventCurrency };
  enum class Rarity { None, Good, Best };

  Type cellType = Type::Center;
  std::string reward;  // empty in the centre
  Rarity cellRarity = Rarity::None;
};

// The prizes of one roulette, as reward item strings.
struct RoulettePrizes {
  const std::vector<std::string>&common, &good, &best;

  static RouletteCell::Type GetRouletteCellType(const std::string& reward);

  bool FillsBoard() const;                     // four common prizes, three good ones and a best one
  std::vector<RouletteCell> Board() const;     // row by row from the top left; empty when prizes are missing
  int Stars(const std::string& reward) const;  // 1 for a good prize, 3 for a best one
};

}  // namespace zr
