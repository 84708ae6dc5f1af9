#pragma once

#include <string>
#include <vector>

// What the shop's features do when a day begins or a race ends.

namespace zr {

class Player;

void RenewAds(Player& player);
void RenewOffers(Player& player);
// Upgrades to what the player's newest car can still take, and weekly packs to whether he has their car. Returns whether
// anything changed.
bool FitOffersToCars(Player& player);
void RenewSkinShop(Player& player);
void AnnounceShopBoxes(Player& player);

// The first pack of Coin that a player buys counts double. True once.
bool TakeFirstBuyBonus(Player& player);

// What the campaign bonus offer pays for a race that was won, if the player has taken it.
std::vector<std::string> PayCampaignBonus(Player& player);

// Not part of the roll-over: deals are bought by their position, so they change only when the client asks for them.
void RenewDailyDeals(Player& player);

}  // namespace zr
