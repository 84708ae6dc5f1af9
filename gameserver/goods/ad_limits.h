#pragma once

namespace zr {

class Player;

// Rewards for videos that are limited to a few within a window of time. The window begins with the first of them.
enum class AdLimit {
  TrophyInsurance,
  Tickets,
  LootboxSpeedUp,
  DailyTask,
  NewUserTask,
  TrialTask,
  MaterialBox
};

// False when the window's attempts are used up. `watched` is false where the player pays in place of watching.
[[nodiscard]] bool UseAdAttempt(Player& player, AdLimit limit, bool watched = true);

}  // namespace zr
