#include <optional>
#include <utility>

#include "foundation/time/coroutine_starter.h"
#include "meta/offers/offers_helper.h"
#include "platform/canvas/rectangle.h"
#include "platform/core/world_state.h"
#include "race/session/scene/race.h"
#include "ui/framework/lists/toggles.h"
#include "ui/framework/upward/shop_offer_filter.h"
#include "ui/screens/offers/packs/base_shop_offer_pack.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"

namespace zr {

// Answers what the lower layers and the shared widgets ask of the shop.
class ShopScreensLink : public SingletonDontdestroy<ShopScreensLink>,
                        public ShopScreens,
                        public ShopOfferFilter {
 public:
  void Init() override {
    SingletonDontdestroy::Init();
    Upward<ShopScreens>::Offer(this);
    Upward<ShopOfferFilter>::Offer(this);
  }

 private:
  void Open(CenteredOn tab) override { ShopScreenWithTabs::Open(tab); }
  void OpenAtCurrency(schema::TCashType type) override { ShopScreenWithTabs::Open(type); }
  void OpenAtOffer(schema::TOfferType type) override { ShopScreenWithTabs::Open(type); }
  void OpenFromTopInfo() override { ShopScreenWithTabs::OpenFromTopInfo(); }
  bool CanShowShopOffer(const Offer& offer) override {
    const bool mayCreate = !Race::Instance();
    const auto shop = ScreenController::Instance().GetScreen<ShopScreenWithTabs>(mayCreate);
    return shop && shop->CanShowShopOffer(&offer);
  }
};

template struct Registered<ShopScreensLink>;

namespace {

// What the next opening centres on in place of its tab. Every opening uses both up.
struct NextShopOpening {
  std::optional<ShopScreens::CenteredOn> forceCenterOnTab;
  std::optional<OfferPtr> centerOnOffer;  // holds null when the player has no offer of the wanted type
};

}  // namespace

void ShopScreenWithTabs::Open(CenteredOn tab) {
  const NextShopOpening next = std::exchange(WorldState<NextShopOpening>(), {});
  ScreenController& screens = ScreenController::Instance();
  // A shop at the top may still be hidden: the top bar has then just closed the screen that lay over it.
  const Ref<ShopScreenWithTabs> shop = screens.GetScreen<ShopScreenWithTabs>();
  if (!screens.IsTop<ShopScreenWithTabs>() || !IsActive())
    screens.PushScreenAsync(
        shop,
        [shop](OnComplete shown, const auto&) {
          CoroutineStarter::StartCoroutine(AwaitJump(shop), std::move(shown));
        },
        false);

  if (next.centerOnOffer && !next.forceCenterOnTab)
    shop->CenterOnOffer(next.centerOnOffer->get());
  else
    shop->CenterOnTab(next.forceCenterOnTab.value_or(tab));
}

void ShopScreenWithTabs::Open(schema::TOfferType offerType) {
  WorldState<NextShopOpening>().centerOnOffer = OffersHelper::GetOfferByType(offerType);
  Open(CenteredOn::Offers);
}

void ShopScreenWithTabs::Open() {
  const Ref<DailyVaziruruOffer> delivery = OffersHelper::GetDailyVaziruruOffer();
  Open(delivery && delivery->CanClaim() ? CenteredOn::Gold : CenteredOn::Offers);
}

void ShopScreenWithTabs::OpenFromTopInfo() {
  Open();
  onOpenFromTopInfo.SafetyInvoke();
}

void ShopScreenWithTabs::ForceTabToOpen(CenteredOn tab) {
  WorldState<NextShopOpening>().forceCenterOnTab = tab;
}

ShopScreenWithTabs::CenteredOn ShopScreenWithTabs::GetShopTab(schema::TCashType currency) {
  switch (currency) {
    case schema::TCashType::Coin: return CenteredOn::Gold;
    case schema::TCashType::Gear: return CenteredOn::Gears;
    case schema::TCashType::SteelToken:
    case schema::TCashType::TarnelToken: return CenteredOn::Tokens;
    case schema::TCashType::Ticket: return CenteredOn::Tickets;
    default: return CenteredOn::DailyReward;
  }
}

void ShopScreenWithTabs::CenterOnTab(CenteredOn name) {
  const ShopTabData* tab = FindTab(name);
  if (!tab) return;
  _tabsGroup->Select(tab->toggle);
  JumpAfterFrames(delayFramesBeforeScrolling, [this, name] { CenterOnAsync(name, false); });
}

void ShopScreenWithTabs::CenterOnOffer(const Offer* offer) {
  if (!CanShowShopOffer(offer)) return CenterOnTab(CenteredOn::Offers);
  const ShopTabData* tab = FindTab(CenteredOn::Offers);
  if (!tab) return;
  _tabsGroup->Select(tab->toggle);
  JumpAfterFrames(delayFramesBeforeScrolling, [this, type = offer->Type()] {
    for (const Ref<IShopPack>& pack : _packs)
      if (auto* cell = dynamic_cast<BaseShopOfferPack*>(pack.Get()); cell && cell->Type() == type)
        return CenterOn(cell->Get<AnchoredRect>(), false);
  });
}

void ShopScreenWithTabs::JumpAfterFrames(int frames, std::function<void()> jump) {
  _isJumpDue = true;
  CoroutineStarter::InvokeAfterFrames(this, frames, [this, jump = std::move(jump)] {
    // Offers that have come in this frame will move the other sections.
    if (_realignment.IsRunning()) return JumpAfterFrames(1, jump);
    _isJumpDue = false;
    if (Object().IsActiveInHierarchy()) return jump();
    _missedJump = jump;  // a waiting box has opened over it
  });
}

// The page before stays in sight until the view stands at its section. The first two frames bring a deep link's context.
Routine ShopScreenWithTabs::AwaitJump(Ref<ShopScreenWithTabs> shop) {
  constexpr int openingFrames = 2;
  for (int frame = 0; frame < openingFrames || (shop && shop->_isJumpDue); frame++) co_await NextFrame();
}

// It starts while the shop is being pushed, and goes on after the shop has taken itself off the stack. So it waits for
// the push to end, and doesn't run on the shop.
Routine ShopScreenWithTabs::ProcessContext() {
  const std::any object = ContextObject();
  SetContextObject({});
  const auto* context = std::any_cast<ContextData>(&object);
  if (!context) co_return;
  co_await NextFrame();

  if (!context->backScreens.empty()) {
    for (const std::string& className : context->backScreens)
      if (const TypeInfo* type = FindType(className)) ScreenController::Instance().PrewarmScreen(*type);
    const Ref<ShopScreenWithTabs> shop = ScreenController::Instance().GetScreen<ShopScreenWithTabs>();
    do co_await NextFrame();
    while (shop && shop->IsRepaint());
    ScreenController::Instance().RemoveScreenFromStack<ShopScreenWithTabs>();
  }
  if (context->centeredOnOfferType)
    Open(*context->centeredOnOfferType);
  else
    Open(context->centeredOn);
}

}  // namespace zr
