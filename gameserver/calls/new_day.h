#pragma once

namespace zr {

class Player;

// The one daily roll-over: renews everything that lasts a day, a week or a season, and mails the rewards of what has
// ended. It runs before a player's first call of each day, and at midnight for those who are online. The first one
// also sets up what a new account, or one from an older server, lacks. A second one on the same day
// only looks after the clock.
void StartNewDay(Player& player);

}  // namespace zr
