/*
 * Runs the shop's row of sections and the tabs that lead to them. The sections to paint stand in
 * _packs; registering one shows and adds it, or hides and removes it. Offers are rebuilt as a
 * group: their cells are cleared, put back at the front and followed by a repaint. This shifts the
 * row, so KeepViewOnContent moves the view by the same distance. Events are subscribed while the
 * screen is enabled, and OnEnabled also resumes a realignment or jump that was cut off.
 */
#include "ui/screens/shop/shop_screen_with_tabs.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/features/features_locker.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/offers/offers_helper.h"
#include "meta/registry/services_manager.h"
#include "meta/shop/shop_discount_data.h"
#include "platform/controls/scroll_view.h"
#include "platform/core/log.h"
#include "server/profile/profile.h"
#include "services/offer_wall/offer_wall_sdk.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/lists/toggles.h"
#include "ui/screens/boxes/opening/lootbox_opening_screen.h"
#include "ui/screens/shop/boosters/boosters_helper.h"
#include "ui/screens/shop/boosters/shop_weekly_pack.h"
#include "ui/screens/shop/daily/shop_daily_pack.h"
#include "ui/screens/shop/packs/shop_currency_pack.h"
#include "ui/screens/shop/packs/shop_offer_pack.h"

namespace zr {

template struct Registered<ShopScreenWithTabs>;

// What is earned there comes as mail.
static bool HasOfferWall() {
  // Both are needed: the mailbox in which the rewards are collected and an SDK that can show the
  // wall.
  return FeaturesLocker::IsUnlocked(Feature::InboxButton) && Outside<OfferWallSdk>::Get().IsAvailable();
}

// --- life ---

void ShopScreenWithTabs::OnCreated() {
  // The cells of offers stand in the template, so they are hidden until an offer is given to them.
  SetActiveSafe(_listOfShopOffers, false);
  for (const SuperOfferPack& superOffer : _superOffers) SetActiveSafe(superOffer.pack, false);
}

void ShopScreenWithTabs::OnEnabled() {
  using Self = ShopScreenWithTabs;
  Profile::onChangedCash.Add(this, &Self::OnChangedCash);
  ShopDiscountData::onChange.Add(this, &Self::Repaint);
  // This follows the subscription, so that a change it announces reaches Repaint.
  ShopDiscountData::Update();

  StopCenterAnim();
  _scroll->onValueChanged.Add(this, &Self::OnScroll);
  _tabsGroup->OnSelected.Add(this, &Self::OnTabSelected);

  OffersHelper::TryUpdateOffers();
  OffersHelper::onUpdateOffers.Add(this, &Self::RegisterOfferPack);

  LootboxOpeningScreen::OpenIfHaveInstantBoxLoop();
  if (const Ref<LootboxService> boxes = ServicesManager::GetLootboxService())
    boxes->onUpdate.Add(this, &Self::Repaint);
  _scrollInterruptButton->onClick.Add(this, &Self::StopGlideByTap);

  UpdateFeatureDependentTabs();
  // KeepViewOnContent sets the width back to 0 when it ends, so a width left here means that it
  // was interrupted. It resumes from the old width, and the flag is needed for its loop to run at
  // all.
  if (_followedWidth > 0) {  // a box had opened over the shop in the frame in which the offers came
    _haveOffersChanged = true;
    _realignment = StartRoutine(KeepViewOnContent());
  }
  // The jump is taken out before it runs, so it isn't repeated at the next enabling.
  if (const auto jump = std::exchange(_missedJump, {})) {
    jump();  // at once where the sections are laid out already
    // The second run corrects the position once sections that were still being laid out have their
    // places.
    JumpAfterFrames(delayFramesBeforeScrolling, jump);
  }
  CoroutineStarter::StartCoroutine(ProcessContext());
  _offerWallPanel->SetActive(HasOfferWall());
}

void ShopScreenWithTabs::OnStarted() {
  if (!OffersHelper::CurrentOffers().empty()) RegisterOfferPack();
  RegisterTabDependingOnFeature(CenteredOn::Skins, Feature::ShopSkins);
  RegisterTab(CenteredOn::OfferWall, HasOfferWall());
  RegisterDailyPack();
  RegisterLootboxPack();
  for (const Ref<ShopCurrencyPack>& pack : {_goldPack, _gearsPack, _ticketPack, _autoTicketPack, _tokenPack})
    RegisterPack(pack->Object(), true);
  RegisterWeeklyPack(true);
  // This replaces the repaint that RegisterOfferPack may have started, now that the other sections
  // are registered too.
  Repaint();
}

void ShopScreenWithTabs::OnFrame() {
  _timer += Time::Delta();
  // Badges are polled at an interval, as the checks go through several services and would be
  // wasteful on each frame.
  if (_timer <= checkNotificationsDelay) return;
  _timer = 0;
  CheckNotifications();
}

void ShopScreenWithTabs::OnDisabled() {
  using Self = ShopScreenWithTabs;
  std::exchange(_repaintCoroutine, {}).Stop();
  ShopDiscountData::onChange.Remove(this, &Self::Repaint);
  Profile::onChangedCash.Remove(this, &Self::OnChangedCash);
  _tabsGroup->OnSelected.Remove(this, &Self::OnTabSelected);
  _scroll->onValueChanged.Remove(this, &Self::OnScroll);
  OffersHelper::onUpdateOffers.Remove(this, &Self::RegisterOfferPack);
  _scrollInterruptButton->onClick.Remove(this, &Self::StopGlideByTap);
  if (const Ref<LootboxService> boxes = ServicesManager::GetLootboxService())
    boxes->onUpdate.Remove(this, &Self::Repaint);
}

// --- registering the sections ---

ShopScreenWithTabs::ShopTabData* ShopScreenWithTabs::FindTab(CenteredOn name) {
  // The pointer leads into the vector and holds until tabs are added or erased. With several
  // entries of one name, the first is returned.
  const auto tab = std::ranges::find(_tabs, name, &ShopTabData::name);
  return tab == _tabs.end() ? nullptr : &*tab;
}

Ref<SceneObject> ShopScreenWithTabs::GetPackByCenteredOn(CenteredOn name) {
  const ShopTabData* tab = FindTab(name);
  return tab ? tab->packRoot : Ref<SceneObject>();
}

// A section may be made of several packs.
void ShopScreenWithTabs::RegisterPack(SceneObject& root, bool isShown) {
  root.SetActive(isShown);
  for (const Ref<IShopPack>& pack : root.GetAllInChildren<IShopPack>(true)) {
    if (isShown)
      AddOnce(_packs, pack);
    else
      std::erase(_packs, pack);
  }
}

void ShopScreenWithTabs::RegisterTab(CenteredOn name, bool isShown) {
  // A tab that the template lacks is skipped. One that exists needs a packRoot here, since it is
  // dereferenced below.
  const ShopTabData* tab = FindTab(name);
  if (!tab) return;
  SetActiveSafe(tab->toggle, isShown);
  RegisterPack(*tab->packRoot, isShown);
}

void ShopScreenWithTabs::RegisterTabDependingOnFeature(CenteredOn name, Feature feature) {
  RegisterTab(name, FeaturesLocker::IsUnlocked(feature));
}

void ShopScreenWithTabs::RegisterDailyPack() {
  RegisterPack(_dailyPack->Object(), FeaturesLocker::IsUnlocked(Feature::ShopDailyDeals));
}

void ShopScreenWithTabs::UpdateFeatureDependentTabs() {
  RegisterDailyPack();
  RegisterTabDependingOnFeature(CenteredOn::Skins, Feature::ShopSkins);
}

void ShopScreenWithTabs::RegisterLootboxPack() {
  RegisterTab(CenteredOn::MaterialLootbox);
  RegisterTab(CenteredOn::VehicleLootbox);
}

void ShopScreenWithTabs::RegisterWeeklyPack(bool isShown) {
  // The boosters are refreshed before the section joins the list, so that its first painting finds
  // current ones.
  if (isShown) BoostersHelper::ShopItems().UpdateBoosters();
  RegisterPack(_weeklyPack->Object(), isShown);
}

// --- the offers ---

bool ShopScreenWithTabs::CanShowShopOffer(const Offer* offer) const {
  // Super offers are refused because they have cells of their own, chosen by template name. Other
  // offers need a cell of their type.
  return offer && !offer->IsSuperOffer() && FindOfferCell(offer->Type());
}

Ref<BaseShopOfferPack> ShopScreenWithTabs::FindOfferCell(schema::TOfferType type) const {
  for (const Ref<BaseShopOfferPack>& cell : _listOfShopOffers)
    if (cell->Type() == type) return cell;
  return {};
}

void ShopScreenWithTabs::RegisterOfferPack() {
  _haveOffersChanged = true;
  // While a realignment runs, it keeps the width it started from and the flag makes it go round
  // again. Otherwise the width is taken now, before the cells change. A width of 0 means that
  // nothing is laid out yet and there is no view to keep.
  if (!_realignment.IsRunning()) {
    _followedWidth = _content->Size().x;
    if (_followedWidth > 0) _realignment = StartRoutine(KeepViewOnContent());
  }
  ClearOfferPacks();

  for (const OfferPtr& offer : OffersHelper::CurrentOffers())
    if (CanShowShopOffer(offer.get())) CreateAndAddOffer(offer, FindOfferCell(offer->Type()));

  const Ref<OffersHelper> offers = OffersHelper::Instance();
  // Each added cell goes to the front, so the super offer, added last, leads the row: offers A and
  // B with super offer S stand as S, B, A.
  if (const OfferPtr offer = offers ? offers->GetSuperOffers().GetSuperOffer() : nullptr) {
    const auto cell =
        std::ranges::find(_superOffers, *offer->PrefabData()->template_, &SuperOfferPack::templateName);
    if (cell != _superOffers.end()) CreateAndAddOffer(offer, cell->pack);
  }

  // The tab is looked up after the loop because adding offers appends to the vector and can move
  // its entries. When the front pack isn't an offer, the root becomes empty and RepaintTabs hides
  // the tab.
  if (ShopTabData* tab = FindTab(CenteredOn::Offers)) {
    const auto* first = _packs.empty() ? nullptr : dynamic_cast<BaseShopOfferPack*>(_packs.front().Get());
    tab->packRoot = first ? Ref<SceneObject>(first->Object()) : Ref<SceneObject>();
  }
  Repaint();
}

// The offers stand at the left end, so everything else moves when one comes or goes.
// A change is laid out in the next frame, in which another one may come.
Routine ShopScreenWithTabs::KeepViewOnContent() {
  // The flag is taken down before the wait, so a change that arrives during the frame sets it
  // again and brings another round.
  while (std::exchange(_haveOffersChanged, false)) {
    co_await NextFrame();
    const float width = _content->Size().x;
    // If the content grows from 3000 to 3400, x changes by -400 and the same section stays in
    // view. A pending jump sets the position itself, so the shift is left out, but the width is
    // still recorded.
    if (!_isJumpDue) _content->anchoredPosition.x += _followedWidth - width;
    _followedWidth = width;
  }
  _followedWidth = 0;
}

void ShopScreenWithTabs::ClearOfferPacks() {
  std::erase_if(_packs, [](const Ref<IShopPack>& pack) {
    auto* cell = dynamic_cast<BaseShopOfferPack*>(pack.Get());
    // A cell without an offer in the new set must not stay visible, so all are hidden and those in
    // use are shown by their repaint.
    if (cell) cell->Object().SetActive(false);
    return cell != nullptr;
  });
  bool hasKeptOne = false;
  std::erase_if(_tabs, [&](const ShopTabData& tab) {
    // The exchange gives false for the first offers' entry and true for later ones, so three
    // entries shrink to one. That one has to survive, as it holds the toggle for the entries to
    // come.
    return tab.name == CenteredOn::Offers && std::exchange(hasKeptOne, true);
  });
}

// The cell goes to the front, so that the offers' tab leads to the beginning of the row.
void ShopScreenWithTabs::CreateAndAddOffer(const OfferPtr& offer, Ref<BaseShopOfferPack> cell) {
  cell->Init(offer);
  // The scene order and the order in the list are changed together, because the front of the list
  // is taken as the start of the row.
  cell->Object().SetSiblingIndex(0);
  _packs.insert(_packs.begin(), cell->Get<IShopPack>());
  if (const ShopTabData* tab = FindTab(CenteredOn::Offers))
    _tabs.push_back({tab->toggle, CenteredOn::Offers, cell->Object()});
}

// --- painting ---

void ShopScreenWithTabs::Repaint() {
  if (!Object().IsActiveInHierarchy()) return;  // a waiting box has opened over it
  // The earlier repaint is stopped first, so that two don't work on the sections at once.
  _repaintCoroutine.Stop();
  _repaintCoroutine = StartRoutine(RepaintPacks());
}

Routine ShopScreenWithTabs::RepaintPacks() {
  // The loop runs over a copy, since a section's repaint may lead to changes in the list and
  // invalidate its iterators.
  for (const Ref<IShopPack>& pack : std::vector(_packs)) {
    // A section that throws is logged and passed over, so the others and the tabs are still
    // painted.
    try {
      pack->Repaint();
    } catch (const std::exception& error) {
      const auto& component = dynamic_cast<const Component&>(*pack);
      LogError("Exception occured while processing '{0}' tab => incorrect content\n{1}\n{2}",
               component.Type().name, error.what(), GetFullPath(component.Object()));
    }
  }
  // The tabs come after the sections, because a section may hide or show itself in its repaint.
  // The scroll handler then runs without a scroll, as the sections in view may have changed.
  RepaintTabs();
  co_return OnScroll({});
}

void ShopScreenWithTabs::RepaintAvailability() {
  for (const Ref<IShopPack>& pack : _packs) pack->RepaintAvailability();
}

void ShopScreenWithTabs::RepaintTabs() {
  for (const ShopTabData& tab : _tabs) {
    // The root is found by name and not taken from the entry: the offers' entries share one
    // toggle, and the first of them answers for all.
    const Ref<SceneObject> section = GetPackByCenteredOn(tab.name);
    SetActiveSafe(tab.toggle, section && section->IsActiveInHierarchy());
  }
}

void ShopScreenWithTabs::CheckNotifications() {
  constexpr bool free = true;
  const Ref<LootboxService> boxes = ServicesManager::GetLootboxService();
  const Ref<DailyVaziruruOffer> delivery = OffersHelper::GetDailyVaziruruOffer();
  for (const ShopTabData& tab : _tabs) {
    UIGeneralToggle& toggle = *tab.toggle;
    // Hidden tabs are passed over, which also spares their checks. Names without a case below get
    // no badge update.
    if (!toggle.IsActiveAndEnabled()) continue;
    switch (tab.name) {
      using enum CenteredOn;
      case Booster: toggle.ShowNotification(CommonScreensManager::WeeklyPackNotification()); break;
      case DailyReward: toggle.ShowNotification(CommonScreensManager::DailyDealsNotification(), free); break;
      case MaterialLootbox:
        toggle.ShowNotification(LootboxService::HasMaterialBoxNotification(), free);
        break;
      case Gold: toggle.ShowNotification(delivery && delivery->CanClaim(), free); break;
      case Offers: toggle.ShowNotification(CommonScreensManager::Instance()->ShopOffersNotification()); break;
      case VehicleLootbox: toggle.ShowNotification(boxes && boxes->HasVehicleBoxNotification()); break;
      default: break;
    }
  }
}

void ShopScreenWithTabs::ShopTabData::Describe(FieldTable& table) {
  table.Field("toggle", &ShopTabData::toggle).Field("name", &ShopTabData::name);
  // The root may be empty in the template; for the offers' tab RegisterOfferPack fills it in.
  table.Field("packRoot", &ShopTabData::packRoot, "none");
}

void ShopScreenWithTabs::SuperOfferPack::Describe(FieldTable& table) {
  table.Field("template", &SuperOfferPack::templateName).Field("pack", &SuperOfferPack::pack);
}

void ShopScreenWithTabs::Describe(FieldTable& table) {
  using Self = ShopScreenWithTabs;
  BaseScreen::Describe(table);
  table.Field("gearsPack", &Self::_gearsPack).Field("goldPack", &Self::_goldPack);
  table.Field("dailyPack", &Self::_dailyPack).Field("weeklyPack", &Self::_weeklyPack);
  table.Field("ticketPack", &Self::_ticketPack).Field("autoTicketPack", &Self::_autoTicketPack);
  table.Field("tokenPack", &Self::_tokenPack).Field("offerWallPanel", &Self::_offerWallPanel);
  table.Field("listOfShopOffers", &Self::_listOfShopOffers).Field("superOffers", &Self::_superOffers);
  table.Field("scroll", &Self::_scroll).Field("content", &Self::_content);
  table.Field("scrollInterruptButton", &Self::_scrollInterruptButton);
  table.Field("tabs", &Self::_tabs).Field("tabsGroup", &Self::_tabsGroup);
  table.Field("onScrollUpdateThreshold", &Self::_onScrollUpdateThreshold);
}

}  // namespace zr
