#pragma once

namespace zr {

// Fills the controller of the achievement chains, which the game leaves empty, as for a player with so many wins.
void StartExampleChains(int wins);

}  // namespace zr
