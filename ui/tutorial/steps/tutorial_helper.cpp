/*
 * Judges from the screen stack and the loading state whether a step may appear. IsTopSettled is
 * the general test, and IsGarageReady adds a stable garage with neither the shop nor a
 * presentation in the stack.
 */
#include "ui/tutorial/steps/tutorial_helper.h"

#include <algorithm>

#include "foundation/scenes/loading_scene_manager.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/garage/menu/garage_screen.h"

namespace zr {

bool DynamicTutorialHelper::IsTopSettled() {
  const Ref<BaseScreen> top = ScreenController::Instance().Top();
  // An empty stack counts as unsettled, and `top` must be tested before it's used.
  return top && !top->IsRepaint() && !WaitPopupScreen::IsActive() && !LoadingSceneManager::IsLoading();
}

bool DynamicTutorialHelper::IsGarageReady() {
  return GarageScreen::IsShownAndStable() && IsTopSettled() &&
         !ScreensByName::InStack("ShopScreenWithTabs") && !IsPresentingSomething();
}

bool DynamicTutorialHelper::IsPresentingSomething() {
  // The names are plain text, which the compiler can't check against the screens, so they must be
  // kept in step by hand.
  constexpr std::string_view screens[] = {"UnpackScreen",
                                          "RewardsScreen",
                                          "OfferSceneScreen",
                                          "LootboxPopup",
                                          "SeasonsDescriptionPopupScreen",
                                          "LootboxOpeningScreen",
                                          "LootboxSelectRewardScreen"};
  return std::ranges::any_of(screens, &ScreensByName::InStack);
}

}  // namespace zr
