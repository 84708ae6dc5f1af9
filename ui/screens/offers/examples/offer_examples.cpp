/*
 * Registers examples that open the offer screens and popups with an offer from the player's
 * account. Each entry names a screen and a variant and has a function that returns a routine; the
 * routine raises the account's experience, refreshes the offers and opens the first one whose id
 * matches. It waits for the server after each of the two requests.
 */
#include "meta/offers/offers_helper.h"
#include "server/calls/developer_calls.h"
#include "server/facade/network_service_manager.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/offers/cars/car_upgrade_reward_popup.h"
#include "ui/screens/offers/info/offer_info_screen.h"
#include "ui/screens/offers/notifications/offers_popup.h"
#include "ui/screens/offers/scene/offer_scene_screen.h"

namespace zr {
namespace {

// The first offer whose id begins so. The account first reaches the levels at which the later offers appear.
Routine WithOffer(std::string idStart, void (*open)(OfferPtr)) {
  // The order matters: offers are refreshed only after the experience has been added, and searched
  // only after the refresh. idStart is taken by value because a coroutine keeps its own copy while
  // it waits, whereas a reference could outlive its string.
  server::CheatAdd("Exp#60000");
  while (NetworkServiceManager::IsAwaitingServer()) co_await NextFrame();
  OffersHelper::TryUpdateOffers();
  while (NetworkServiceManager::IsAwaitingServer()) co_await NextFrame();
  // Loops over a copy, so the list may change while open runs. Without a match the routine ends
  // and nothing opens.
  for (const OfferPtr& offer : std::vector(OffersHelper::CurrentOffers()))
    if (offer->Id().starts_with(idStart)) co_return open(offer);
}

Routine ShowOfferScene(std::string idStart) { return WithOffer(std::move(idStart), OfferSceneScreen::Open); }
Routine ShowOfferInfo(std::string idStart) { return WithOffer(std::move(idStart), OfferInfoScreen::Open); }

// The bool exists only so that the call runs during static initialization.
const bool offerExamplesAdded = AddScreenExamples({
    {"OfferSceneScreen", "standard", [] { return ShowOfferScene("welcome_pack"); }},
    {"OfferSceneScreen", "car", [] { return ShowOfferScene("pro_wheels"); }},
    {"OfferSceneScreen", "upgrade", [] { return ShowOfferScene("tune_up"); }},
    {"OfferSceneScreen", "new_tier", [] { return ShowOfferScene("big_league"); }},
    {"OfferSceneScreen", "bonus", [] { return ShowOfferScene("campaign_bonus"); }},
    {"OfferSceneScreen", "days", [] { return ShowOfferScene("supply_week"); }},
    {"OfferSceneScreen", "option", [] { return ShowOfferScene("pit_stop"); }},
    {"OfferSceneScreen", "weekly", [] { return ShowOfferScene("weekly_gift"); }},
    {"OfferSceneScreen", "weekly_car", [] { return ShowOfferScene("car_week"); }},
    {"OfferSceneScreen", "super", [] { return ShowOfferScene("dream_team"); }},
    {"OfferSceneScreen", "shop_card", [] { return ShowOfferScene("treasure"); }},
    {"OfferInfo_PopUp", "car", [] { return ShowOfferInfo("pro_wheels"); }},
    {"OfferInfo_PopUp", "parts", [] { return ShowOfferInfo("spare_wheels"); }},
    {"OfferInfo_PopUp", "new_tier", [] { return ShowOfferInfo("big_league"); }},
    {"OfferInfo_PopUp", "bonus", [] { return ShowOfferInfo("campaign_bonus"); }},
    {"OfferInfo_PopUp", "weekly", [] { return ShowOfferInfo("car_week"); }},
    {"Offers_PopUp", "",
     [] { return WithOffer("event_parts", [](OfferPtr offer) { OffersPopup::Open(offer); }); }},
    {"Reward_CampaignNewCar", "",
     [] {
       // The lambda drops the Ref that Open returns, as WithOffer takes a function returning void.
       // Nothing is bought here, so the popup counts back from the car as it stands in the
       // profile.
       return WithOffer("chapter_kit", [](OfferPtr offer) { RewardOfferCarUpgradePopup::Open(offer); });
     }},
});

}  // namespace
}  // namespace zr
