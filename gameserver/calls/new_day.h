#pragma once

namespace zr {

class Player;

// The one daily roll-over: renews everything that lasts a day, a week or a season, and mails the rewards of what has
// ended. It runs before a player's first call of each day, and at midnight for those who are online. The first one
// also sets up what a new account, or one from an older server, lacks. A second one on the same day does nothing.
void StartNewDay(Player& player);

// Whatever is stored as having happened later than now counts as happening now. The clock was ahead then, by
// --days-ahead or a fault of the machine, and a box would open for weeks, and the day's free deal stay taken.
void CorrectMoments(Player& player);

}  // namespace zr
