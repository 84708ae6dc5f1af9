#pragma once

namespace zr {

// Holds offers back after they were unlocked, until the player has come to the garage twice. A player who had them at
// the start of the program gets them at once.
struct GarageOfferUnlocker {
  static void FirstUpdateOpenCounter();
  static void IncreaseOpenCounter();
  static bool CanShowOffers();
  static void OnOffersLocked();
};

}  // namespace zr
