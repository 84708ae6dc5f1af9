/*
 * Describes two lessons that take place in the shop: the free vehicle box and the first portion of
 * the daily Coin. Each start condition asks for a loaded server profile, for something to show and
 * for a screen at rest. The first step of either lesson picks the shop's tab and blocks the popups
 * there, and the callback handed to Finish lets them through again, so these two have to stay
 * paired.
 */
#include <algorithm>

#include "meta/collections/collections_manager.h"
#include "meta/offers/daily_vaziruru_offer.h"
#include "meta/offers/offers_helper.h"
#include "server/profile/profile.h"
#include "ui/screens/boxes/purchase/lootbox_popup_manager.h"
#include "ui/screens/collections/levels/level_up_screen.h"
#include "ui/screens/collections/main/collections_main_screen.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/tutorial/items/generic_items.h"
#include "ui/tutorial/lessons/lesson_builder.h"
#include "ui/tutorial/lessons/lessons.h"

namespace zr {
namespace {

using VehicleBoxLesson = DynamicTutorialInitializerVehicleBox;
using DailyVaziruruLesson = DynamicTutorialInitializerDailyVaziruru;

// A claim in the collections goes on to its popups only after the server has answered.
bool IsClaimingInCollections() {
  // Without a collections screen there is no claim to wait for.
  const auto screen = ScreenController::Instance().GetScreen<CollectionsMainScreen>(false);
  return screen && screen->IsClaimingReward();
}

// A pending claim counts as unrest even while the top screen itself is still, since its popups are
// yet to come.
bool IsFullScreenAtRest() {
  return !IsClaimingInCollections() && DynamicTutorialHelper::IsTopSettled() &&
         !ScreenController::Instance().Top()->IsPopUp() && !CollectionsProfileLevelUpScreen::InStack() &&
         !DynamicTutorialHelper::IsPresentingSomething();
}

// Whoever calls this owes the shop an UnblockPopupsOnShopScreen at the lesson's end.
void PrepareShop(ShopScreenWithTabs::CenteredOn tab) {
  ShopScreenWithTabs::ForceTabToOpen(tab);
  LootboxPopupManager::BlockPopupsOnShopScreen();
}

// Runs at every update of a step, possibly before the shop exists; then it does nothing.
void LetShopAcceptInput() {
  if (const auto shop = ScreenController::Instance().GetScreen<ShopScreenWithTabs>(false))
    shop->SetAcceptInput(true);
}

}  // namespace

// --- the vehicle box ---

BlockInitializationList VehicleBoxLesson::GetInitializationList() {
  LessonBuilder lesson(DynamicTutorialBlockType::VehicleBox);
  // The tab is set before the player is sent to the shop, so that his own tap on the shop button
  // leads to the box.
  lesson.AddReturnStep<DynamicTutorialStepSilent>(
      "intro", {.canRun = &CanStartTutorial,
                .onActivate = [] { PrepareShop(ShopScreenWithTabs::CenteredOn::VehicleLootbox); }});
  lesson.Add<DynamicTutorialStepCatchScreenChange>("redirect_to_shop");
  lesson.Add<DynamicTutorialStepComics>("box_info", {}, DynamicTutorialComicsType::VehicleBox);
  lesson.Add<DynamicTutorialStepCatchScreenChange>(
      "tap_on_box", {.canRun = [] { return DynamicTutorialHelper::IsScreenReady<ShopScreenWithTabs>(); },
                     .onUpdate = &LetShopAcceptInput});
  return {lesson.Finish(&CompleteTutorial)};
}

bool VehicleBoxLesson::CanStartTutorial() {
  // The profile is asked first, so the collector level is read only from what the server has sent.
  return Profile::IsServerProfileLoaded() &&
         CollectionsManager::Instance().CollectorLevels().CollectorLevel() > 1 && IsCollectionScreenReady();
}

// The lesson points at the top bar's shop button. A page that has just painted itself lies a moment on top before it gets
// the bar from the page below, with which the button would vanish. A player on his way to a race isn't held up.
bool VehicleBoxLesson::IsCollectionScreenReady() {
  ScreenController& stack = ScreenController::Instance();
  if (stack.IsTop<GarageScreen>()) return DynamicTutorialHelper::IsGarageReady();
  if (!stack.IsTop<CollectionsMainScreen>()) return false;
  // Several pages may carry such an item. One counts only if it is active and belongs to the page
  // on top, as a button of a page below can't guide the player.
  const auto items = IDynamicTutorialManager::Get().UIItemService().GetItems<DynamicTutorialUILayerItem>(
      DynamicTutorialBlockType::VehicleBox, "redirect_to_shop");
  return IsFullScreenAtRest() && std::ranges::any_of(items, [&stack](const auto& item) {
           return item->IsActiveAndEnabled() && item->Object().IsChildOf(stack.Top()->Object());
         });
}

void VehicleBoxLesson::CompleteTutorial() { LootboxPopupManager::UnblockPopupsOnShopScreen(); }

// --- the daily delivery of Coin ---

BlockInitializationList DailyVaziruruLesson::GetInitializationList() {
  const auto goToOffer = [] {
    PrepareShop(ShopScreenWithTabs::CenteredOn::Gold);
    // The start condition has found the shop on top already; this call turns it to the tab with
    // the offer.
    ShopScreenWithTabs::Open(ShopScreenWithTabs::CenteredOn::Gold);
  };
  LessonBuilder lesson(DynamicTutorialBlockType::DailyVaziruru);
  lesson.AddReturnStep<DynamicTutorialStepCatchTap>(
      "first_collecting",
      {.canRun = &CanStartTutorial, .onActivate = goToOffer, .onUpdate = &LetShopAcceptInput});
  lesson.Add<DynamicTutorialStepCatchTap>("description");
  return {lesson.Finish(&CompleteTutorial)};
}

bool DailyVaziruruLesson::CanStartTutorial() {
  // There may be no offer at all, so the null check has to stay ahead of IsActive and CanClaim.
  const Ref<DailyVaziruruOffer> offer = OffersHelper::GetDailyVaziruruOffer();
  return Profile::IsServerProfileLoaded() && offer && offer->IsActive() && offer->CanClaim() &&
         IsScreenReady();
}

bool DailyVaziruruLesson::IsScreenReady() {
  return ScreenController::Instance().IsTop<ShopScreenWithTabs>() && IsFullScreenAtRest();
}

void DailyVaziruruLesson::CompleteTutorial() { LootboxPopupManager::UnblockPopupsOnShopScreen(); }

}  // namespace zr
