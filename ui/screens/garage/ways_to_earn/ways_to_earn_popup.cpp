/*
 * Controls the popup that lists wanted resources and brings back the upgrade screen beneath it.
 * Open keeps the request in world state instead of in the popup, so that static methods can reach
 * it and it is still there after OnHide. When the popup is shown, UpdateView turns the request
 * into view models, and a frame later ReopenAboveUpgradeScreen checks what lies below. If the
 * upgrade screen is gone, the popup hides, restores the car and the screen, and opens again if the
 * request still holds. Going back or destroying the popup clears the request.
 */
#include "ui/screens/garage/ways_to_earn/ways_to_earn_popup.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/text/enum_parsing.h"
#include "foundation/text/reward_strings.h"
#include "meta/inventory/inventory.h"
#include "meta/upgrades/upgrade_manager.h"
#include "platform/core/world_state.h"
#include "server/items/item_registry.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/garage/ways_to_earn/ways_to_earn_view.h"

namespace zr {

template struct Registered<WaysToEarnResourcePopup>;

namespace {

struct WantedResources {
  WaysToEarnResourcePurpose purpose = WaysToEarnResourcePurpose::None;
  // Each string holds an id and a count together. The order matters: the first one provides
  // ResourceId and, for a level up or star up, the title.
  std::vector<std::string> resourceIdCount;
  // As they were when it was opened.
  UpgradeScreen::CarPtr car;  // null if the upgrade screen had shown none yet
  // Whether anything was short on opening. It lets IsStillWanted tell a need that has since been
  // met from a popup that was opened with everything at hand.
  bool isMissing = false;
};

// An id that names a cash type, in whatever case, is checked against the cash of the profile, and
// any other id against the upgrade parts. An exact match is enough: a price of 50 is met by 50.
bool HasEnough(const RewardItem& price) {
  const auto cash = TryParseIgnoreCase<schema::TCashType>(price.id);
  return (cash ? Profile::GetCashByType(*cash) : Inventory::Instance()->upgradeParts.GetCount(price.id)) >=
         price.count;
}

// A star up ignores the resource list and asks about the car now on the upgrade screen; without a
// car nothing counts as missing. For other purposes one short resource is enough, and an empty
// list gives false.
bool IsMissing(const WantedResources& wanted) {
  if (wanted.purpose == WaysToEarnResourcePurpose::StarUp)
    return UpgradeScreen::Car() && !UpgradeManager::CanUpgradeStar(*UpgradeScreen::Car(), true);
  return std::ranges::any_of(wanted.resourceIdCount, [](const std::string& text) {
    return !HasEnough(TryToParseIdCountString(text).value_or(RewardItem()));
  });
}

// Not once the player has got what was missing, or the car has a new price.
bool IsStillWanted(const WantedResources& wanted) {
  // Needs a car on the upgrade screen. The caller asks only once that screen is active or
  // OpenRecent has succeeded.
  const OwnedCar& car = *UpgradeScreen::Car();
  if (wanted.car && (car.Level() != wanted.car->Level() || car.Stars() != wanted.car->Stars())) return false;
  // Opened while 20 parts were short, the popup is dropped once they are there. Opened with
  // nothing short, it isn't dropped for that reason.
  return !wanted.isMissing || IsMissing(wanted);
}

}  // namespace

Ref<WaysToEarnResourcePopup> WaysToEarnResourcePopup::Open(WaysToEarnResourcePurpose purpose,
                                                           std::vector<std::string> resourceIdCount) {
  WantedResources& wanted = WorldState<WantedResources>();
  wanted = {purpose, std::move(resourceIdCount), UpgradeScreen::Car()};
  // IsMissing reads the purpose and the list out of the request, so both must be stored first.
  wanted.isMissing = IsMissing(wanted);
  return OpenAsync();
}

std::string WaysToEarnResourcePopup::ResourceId() {
  const std::vector<std::string>& resources = WorldState<WantedResources>().resourceIdCount;
  return resources.empty() ? std::string() : ItemRegistry::GetItemId(resources.front());
}

// Leaves an empty list behind, with which ReopenAboveUpgradeScreen hides the popup and doesn't
// open it again.
void WaysToEarnResourcePopup::ResetSelectedData() { WorldState<WantedResources>() = {}; }

void WaysToEarnResourcePopup::UpdateView() {
  const WantedResources& wanted = WorldState<WantedResources>();
  const AdditionalLocalizedIds& texts = GameplaySettings::AdditionalLocalized();
  _view->Init([] { Hide(); });
  std::vector<WaysToEarnResourceViewModel>& resources = _model.waysToEarnResourceViewModels;
  // The model is kept between showings, so without this the resources would be listed twice on the
  // second one.
  resources.clear();
  for (const std::string& text : wanted.resourceIdCount) {
    // Text that can't be parsed becomes a default item, so the models keep the same number and
    // order as the request.
    const RewardItem item = TryToParseIdCountString(text).value_or(RewardItem());
    const auto [name, description] =
        texts.GetDropItemNameWithDescription(text).value_or(AdditionalLocalizedIds::NameAndDescription());
    // A whole price stands here, with what is missing first.
    const bool isPaid = wanted.purpose == WaysToEarnResourcePurpose::WaysToGet && HasEnough(item);
    resources.push_back({item.id, item.count, name,
                         isPaid ? Localize("You have enough of this.") : description, wanted.purpose});
  }
  // With no purpose, or with no resource to name an upgrade after, the title isn't touched.
  if (wanted.purpose == WaysToEarnResourcePurpose::WaysToGet)
    _model.title = Localize(texts.waysToGetPopupTitle);
  else if (wanted.purpose != WaysToEarnResourcePurpose::None && !resources.empty())
    _model.title = resources.front().resourceTitle;
}

void WaysToEarnResourcePopup::OnShow(bool) {
  // Comes before the repaint, which paints from the model that is filled here.
  UpdateView();
  // The stack is still busy showing this popup, and hiding what lay on it.
  CoroutineStarter::InvokeAfterFrames(this, 1, &ReopenAboveUpgradeScreen);
  if (!IsRepaint()) StartRepaintAsync();
}

// Without an upgrade screen to come back to, the popup stays closed. The player may have looked at other cars on his way.
void WaysToEarnResourcePopup::ReopenAboveUpgradeScreen() {
  // A frame has passed since OnShow, so another screen may lie on top by now. If the upgrade
  // screen is active, the order is already right.
  if (!ScreenController::Instance().IsTop<WaysToEarnResourcePopup>() || UpgradeScreen::IsActive()) return;
  const WantedResources& wanted = WorldState<WantedResources>();
  if (wanted.car) UpgradeScreen::SetCar(wanted.car);
  // The popup has to leave the top so that the upgrade screen can go beneath it. OnHide resets
  // only the view, and the lines below still read the request.
  Hide();
  if (wanted.resourceIdCount.empty()) return;
  if (!UpgradeScreen::IsActive()) {
    // Takes out an entry left deeper in the stack, so that opening the screen doesn't leave it
    // there twice.
    ScreenController::Instance().RemoveScreenFromStack<UpgradeScreen>();
    if (!UpgradeScreen::OpenRecent()) return;
  }
  if (IsStillWanted(wanted)) OpenAsync();
}

void WaysToEarnResourcePopup::OnHide() { _view->ResetView(); }

Routine WaysToEarnResourcePopup::RepaintAsync() { co_return _view->Repaint(_model); }

void WaysToEarnResourcePopup::HandleBackPressed(OnComplete onComplete) {
  // Going back ends the request, unlike a plain hide, after which the popup may still return.
  ResetSelectedData();
  SimpleScreen::HandleBackPressed(std::move(onComplete));
}

void WaysToEarnResourcePopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &WaysToEarnResourcePopup::_view);
}

}  // namespace zr
