#pragma once

namespace zr {

class BaseScreen;

// Told by the page on which the player asks for a race, before it asks: if he leaves the page before the game server has
// answered, he doesn't want that race any more.
void SetStartPage(BaseScreen& page);

}  // namespace zr
