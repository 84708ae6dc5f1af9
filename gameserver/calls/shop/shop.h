#pragma once

// What the shop's features do when a day begins.

namespace zr {

class Player;

void RenewAds(Player& player);
void RenewOffers(Player& player);
void RenewSkinShop(Player& player);
void AnnounceShopBoxes(Player& player);

// Not part of the roll-over: deals are bought by their position, so they change only when the client asks for them.
void RenewDailyDeals(Player& player);

}  // namespace zr
