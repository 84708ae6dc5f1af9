/*
 * Fills two shop screens with their sections and keeps these up to date. On start each screen
 * passes its sections to ShowAndAdd, and only sections in that list are reached by Repaint and
 * RepaintAvailability. While enabled, both follow the player's balances and refresh what can be
 * bought; the second also follows the discounts and repaints in full.
 */
#include "ui/screens/shop/earlier/earlier_shop_screens.h"

#include <limits>

#include "meta/shop/shop_discount_data.h"
#include "platform/controls/scroll_view.h"
#include "platform/controls/toggle.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/screens/shop/boosters/boosters_helper.h"
#include "ui/screens/shop/boosters/shop_weekly_pack.h"
#include "ui/screens/shop/boxes/shop_box_cells.h"
#include "ui/screens/shop/daily/shop_daily_pack.h"
#include "ui/screens/shop/earlier/timed_packs.h"
#include "ui/screens/shop/packs/shop_currency_pack.h"

namespace zr {

template struct Registered<ShopScreen>;
template struct Registered<ShopScreenV2>;

// --- the first shop ---

void ShopScreen::OnStarted() {
  for (const Ref<Component>& pack :
       std::vector<Ref<Component>>{_dailyPack, _monthlyPack, _goldPack, _gearsPack}) {
    ShowAndAdd(pack);
    // Each section in turn goes behind its siblings, so under one parent they end up in the order
    // of this list: daily, monthly, gold, gears.
    pack->Object().SetSiblingIndex(std::numeric_limits<int>::max());
  }
  Repaint();
}

void ShopScreen::OnEnabled() {
  // OnChangedCash is declared in the base template, so the member pointer has the base's type and
  // the object is cast to match. The name still goes through ShopScreen, because the method is
  // protected.
  Profile::onChangedCash.Add(static_cast<ShopScreenOfPacks*>(this), &ShopScreen::OnChangedCash);
}

void ShopScreen::OnDisabled() {
  Profile::onChangedCash.Remove(static_cast<ShopScreenOfPacks*>(this), &ShopScreen::OnChangedCash);
  for (const ToggleForScroll& tab : _tabs) tab.toggle->onValueChanged.RemoveAll();
  _currentTab = 0;
}

float ShopScreen::GetHeightViewForScroll() const { return _scroll->Viewport().Size().y; }

void ShopScreen::ToggleForScroll::Describe(FieldTable& table) {
  table.Field("type", &ToggleForScroll::type).Field("toggle", &ToggleForScroll::toggle);
}

void ShopScreen::Describe(FieldTable& table) {
  using Self = ShopScreen;
  BaseScreen::Describe(table);
  table.Field("gearsPack", &Self::_gearsPack).Field("goldPack", &Self::_goldPack);
  // The boxes and the custom pack may be missing from the template, and OnStarted does not touch
  // them.
  table.Field("boxesPack", &Self::_boxesPack, "none").Field("dailyPack", &Self::_dailyPack);
  table.Field("customPack", &Self::_customPack, "none").Field("monthlyPack", &Self::_monthlyPack);
  table.Field("tabs", &Self::_tabs, "none").Field("scroll", &Self::_scroll);
}

// --- the second shop ---

void ShopScreenV2::Open(ShopScreens::CenteredOn tab) {
  constexpr int framesUntilLaidOut = 2;
  const Ref<ShopScreenV2> shop = SimpleScreen::Open();
  // The section is empty both when the shop did not open and when the tab has no section, so one
  // test covers both. The routine gets a count of 2 frames, so that the scroll is worked out after
  // the layout.
  if (const Ref<Component> section = shop ? shop->SectionOf(tab) : Ref<Component>())
    shop->StartRoutine(CommonScreensManager::CenterOn(shop->_scroll, shop->_content,
                                                      section->Get<AnchoredRect>(), framesUntilLaidOut));
}

Ref<Component> ShopScreenV2::SectionOf(ShopScreens::CenteredOn tab) const {
  switch (tab) {
    case ShopScreens::CenteredOn::Special: return _customPack;
    case ShopScreens::CenteredOn::MaterialLootbox: return _boxesPack;
    case ShopScreens::CenteredOn::Gold: return _goldPack;
    case ShopScreens::CenteredOn::Gears: return _gearsPack;
    // The daily and weekly sections have no case of their own, so Open leaves the scroll alone for
    // a tab that would mean them.
    default: return {};
  }
}

void ShopScreenV2::RegisterCustomPack() {
  const auto& customPacks = RemotePrefabsManager::Prefabs().customPacks;
  if (customPacks.empty()) return;
  // Activation can reach the pack's SetUpTimer before it has data, and that call then returns at
  // once. SetData calls it again with the data in place.
  ShowAndAdd(_customPack);
  _customPack->SetData(customPacks[0], ShopSection::None);
}

void ShopScreenV2::OnStarted() {
  RegisterCustomPack();
  BoostersHelper::ShopItems().UpdateBoosters();
  for (const Ref<Component>& pack :
       std::vector<Ref<Component>>{_weeklyPack, _dailyPack, _boxesPack, _goldPack, _gearsPack})
    ShowAndAdd(pack);
  Repaint();
}

void ShopScreenV2::OnEnabled() {
  ShopScreenOfPacks* self = this;
  Profile::onChangedCash.Add(self, &ShopScreenV2::OnChangedCash);
  ShopDiscountData::onChange.Add(self, &ShopScreenV2::Repaint);
  // The subscription comes first, so a change that this update reports is not missed. The Repaint
  // below covers the case of no change, and does nothing while the list of sections is still
  // empty.
  ShopDiscountData::Update();
  Repaint();
}

void ShopScreenV2::OnDisabled() {
  ShopScreenOfPacks* self = this;
  Profile::onChangedCash.Remove(self, &ShopScreenV2::OnChangedCash);
  ShopDiscountData::onChange.Remove(self, &ShopScreenV2::Repaint);
}

void ShopScreenV2::Describe(FieldTable& table) {
  using Self = ShopScreenV2;
  BaseScreen::Describe(table);
  table.Field("gearsPack", &Self::_gearsPack).Field("goldPack", &Self::_goldPack);
  table.Field("boxesPack", &Self::_boxesPack).Field("dailyPack", &Self::_dailyPack);
  table.Field("customPack", &Self::_customPack).Field("weeklyPack", &Self::_weeklyPack);
  table.Field("scroll", &Self::_scroll).Field("content", &Self::_content);
}

}  // namespace zr
