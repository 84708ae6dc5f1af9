#include <algorithm>
#include <cmath>

#include "platform/controls/scroll_view.h"
#include "platform/input/input.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/common/glide.h"
#include "ui/framework/lists/toggles.h"
#include "ui/screens/shop/items/shop_pack.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"

namespace zr {

static constexpr float nearEnough = 10;  // canvas units, from where a glide ends

std::string ShopScreenWithTabs::CurrentTabName() const {
  const auto tab = std::ranges::find_if(_tabs, [](const ShopTabData& each) { return each.toggle->IsOn(); });
  if (tab == _tabs.end()) return {};
  switch (tab->name) {
    case CenteredOn::DailyReward: return "shop_daily_deals";
    case CenteredOn::MaterialLootbox: return "shop_supply_box";
    case CenteredOn::Gold: return "shop_vaziruru";
    case CenteredOn::Gears: return "shop_glint_gold";
    case CenteredOn::Tickets: return "shop_auto_tickets";
    case CenteredOn::Offers: return "shop_offers";
    case CenteredOn::Tokens: return "shop_tokens";
    case CenteredOn::VehicleLootbox: return "shop_vehicle_box";
    case CenteredOn::Skins: return "shop_skins";
    case CenteredOn::OfferWall: return "shop_offer_wall";
    default: return ToText(tab->name);
  }
}

void ShopScreenWithTabs::ResetScroll() { _scroll->SetNormalizedPosition(Axis::Horizontal, 0); }

// --- moving to a section ---

Vec2 ShopScreenWithTabs::GetNecessaryScrollPosition(const AnchoredRect& target) const {
  return CommonScreensManager::GetCenterPos(target, *_scroll, *_content);
}

void ShopScreenWithTabs::CenterOnAsync(CenteredOn name, bool isAnimated) {
  if (const Ref<SceneObject> section = GetPackByCenteredOn(name); section && section->IsActiveInHierarchy())
    CenterOn(section->Get<AnchoredRect>(), isAnimated);
  else if (Object().IsActiveInHierarchy())
    SelectProperTab();  // the wanted tab is hidden, and must not stay the selected one
}

void ShopScreenWithTabs::CenterOn(Ref<AnchoredRect> target, bool isAnimated) {
  StopCenterAnim();
  if (isAnimated) {
    _scrollerAnimated = true;
    _centerOn = StartRoutine(GlideTo(target));
  } else {
    _content->anchoredPosition = GetNecessaryScrollPosition(*target);
    _scroll->velocity = {};
  }
}

// A touch stops the glide. Nobody can aim at the sections that fly past, so it does nothing else there. Once the wanted one
// is in view it counts for what it has met.
Routine ShopScreenWithTabs::GlideTo(Ref<AnchoredRect> target) {
  const auto goal = [&] { return GetNecessaryScrollPosition(*target).x; };
  const auto isTouched = [] {
    return std::ranges::count(Input::Touches(), Touch::Phase::Began, &Touch::phase) > 0;
  };
  _scroll->horizontal = false;
  _scroll->velocity = {};
  for (float way; (way = std::abs(_content->anchoredPosition.x - goal())) > nearEnough;) {
    const bool isPassing = way > _scroll->Get<AnchoredRect>()->Size().x;
    if (!isPassing && isTouched()) break;
    _scrollInterruptButton->Object().SetActive(isPassing);
    _content->anchoredPosition.x = Lerp(_content->anchoredPosition.x, goal(), GlideShare(0.05f));
    co_await NextFrame();
  }
  StopCenterAnim();
}

void ShopScreenWithTabs::StopCenterAnim() {
  _scroll->horizontal = true;
  _scrollerAnimated = false;
  _scrollInterruptButton->Object().SetActive(false);
  std::exchange(_centerOn, {}).Stop();
}

// The tab to which the row was gliding isn't the one that the player sees now.
void ShopScreenWithTabs::StopGlideByTap() {
  StopCenterAnim();
  SelectProperTab();
}

void ShopScreenWithTabs::OnTabSelected(int index, const std::any&) {
  StopAllRoutines();
  StartRoutine(GlideToTab(_tabs.at(size_t(index)).name));
}

Routine ShopScreenWithTabs::GlideToTab(CenteredOn name) {
  co_await NextFrame();
  co_await NextFrame();
  CenterOnAsync(name, true);
}

// --- following the player's scrolling ---

void ShopScreenWithTabs::OnScroll(Vec2 position) {
  if (_scrollerAnimated || _isJumpDue || std::abs(position.x - _scrollPos.x) < _onScrollUpdateThreshold)
    return;
  _scrollPos = position;
  SelectProperTab();
  if (std::ranges::any_of(_packs, [](const Ref<IShopPack>& pack) { return pack->NeedNotificationsUpdate(); }))
    CheckNotifications();
}

// The first section of the list that is shown is selected unless the row stands nearer to where another one's tab leads,
// and within a limit. That limit follows from the first section's width, so the list has to begin with a wide one. The
// last sections can't come to the middle, and their tabs lead to the same place: there the selected one stays.
void ShopScreenWithTabs::SelectProperTab() {
  constexpr float limitShare = 0.65f;  // of the first section's width
  const ShopTabData* candidate = nullptr;
  float bestDistance = 0, limit = 0;  // canvas units
  bool wasOnOffers = false;
  for (const ShopTabData& tab : _tabs) {
    if (!tab.packRoot || !tab.packRoot->IsActiveInHierarchy()) continue;
    const AnchoredRect& area = *tab.packRoot->Get<AnchoredRect>();
    const float goal = GetNecessaryScrollPosition(area).x;
    const float distance = std::abs(_content->anchoredPosition.x - goal);
    if (distance <= nearEnough && tab.toggle->IsOn()) return;
    if (!candidate) limit = limitShare * area.Size().x;
    const bool isAtTheEnd = candidate && goal < 0 && distance == bestDistance;
    if (!candidate || isAtTheEnd || distance < std::min(bestDistance, limit)) {
      candidate = &tab;
      bestDistance = distance;
    }
    wasOnOffers |= tab.name == CenteredOn::Offers && tab.toggle->IsOn();
  }
  if (!candidate) return;

  if (wasOnOffers && candidate->name != CenteredOn::Offers) {
    CommonScreensManager::Instance()->ResetShopOfferBotification();
    CheckNotifications();
  }
  _tabsGroup->Select(candidate->toggle);
}

}  // namespace zr
