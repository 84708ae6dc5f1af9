#include "ui/screens/boxes/opening/lootbox_opening_screen.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "meta/leagues/league_manager.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/shop/shop_item_cost.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "schema/types/lootboxes.h"
#include "schema/types/lootboxes_calls.h"
#include "schema/types/prefabs.h"
#include "schema/types/profile.h"
#include "schema/types/settings.h"
#include "server/calls/lootbox_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/economy/analytic_event_income.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/boxes/opening/lootbox_select_reward_screen.h"
#include "ui/screens/boxes/slots/lootbox_platform_carousel.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/widgets/resources/item_movement_launcher.h"
#include "ui/widgets/reward_lists/copied_reward_lists.h"
#include "ui/widgets/reward_views/ui_lootbox.h"

namespace zr {

template struct Registered<LootboxOpeningScreen>;

namespace {

using schema::TLootboxSlotType;

constexpr std::array canBeOpenedFromScreens = {
    "GarageScreen",    "ShopScreenV2",  "LeagueScreenV4",  "ShopScreenWithTabs",
    "WaitPopupScreen", "ProfileScreen", "HalloweenScreen", "GlobalEventScreen",
    "InboxPopup",      "RewardsScreen", "UnpackScreen",    "CollectionsProfileLevelUpAdsScreen"};

// What belongs to the one opening in progress.
struct CurrentOpening {
  static CurrentOpening& Get() { return WorldState<CurrentOpening>(); }

  int number = 0;  // so that the preview of a replaced opening is dropped
  bool disableBuyMore = false;
  std::function<void()> onPickupComplete, onPickupCompleteServer;
  bool isClearingStack = false;
};

// Pages look for a box whenever they are shown, as they are by the end of a popup. They would ask for this one anew.
template <class Action>
void ClearStack(Action close) {
  CurrentOpening::Get().isClearingStack = true;
  close();
  CurrentOpening::Get().isClearingStack = false;
}

// The choice screen picks the box up in place of this one, and calls back once the server has answered.
std::function<void()> AfterChoice() {
  return [opening = CurrentOpening::Get()] {
    for (const auto& action : {opening.onPickupComplete, opening.onPickupCompleteServer})
      if (action) action();
  };
}

std::shared_ptr<schema::LootboxSlot> BoxAt(TLootboxSlotType slotType, int index) {
  const schema::LootboxInventory& inventory = *Profile::Server().lootboxInventory;
  if (slotType == TLootboxSlotType::auxiliary) return inventory.auxiliarySlot;
  return At(slotType == TLootboxSlotType::instant ? *inventory.instantBoxes : *inventory.slots, index);
}

}  // namespace

void LootboxOpeningScreen::Open(int boxIdx, TLootboxSlotType slotType, bool disableBuyMore,
                                std::function<void()> onPickupComplete, std::function<void()> onOpenError) {
  const int number = CurrentOpening::Get().number + 1;
  CurrentOpening::Get() = {number, disableBuyMore, std::move(onPickupComplete), {}};
  ClearStack([&stack = ScreenController::Instance()] {
    for (int left = stack.ActiveScreenCount(); left > 1 && stack.Top()->IsPopUp(); left--) stack.PopScreen();
  });
  WaitPopupScreen::Open(false);

  const auto onAnswer = [=](std::shared_ptr<schema::LootboxInfo> contents) {
    if (number != CurrentOpening::Get().number) return;
    ClearStack(&WaitPopupScreen::Hide);
    if (!contents) return onOpenError ? onOpenError() : void();
    // A player who opens boxes has seen the one that his last race gave: the league needn't announce it any more.
    if (slotType == TLootboxSlotType::delayed) LeagueScreenV4::SetHasNewLootbox(false);
    // The top bar leads from here, and from the choice that follows, to other screens that open boxes. A second entry
    // on the stack would show this box again after it was taken.
    ScreenController& screens = ScreenController::Instance();
    if (InStack()) screens.RemoveScreenFromStack<LootboxOpeningScreen>();
    if (LootboxSelectRewardScreen::InStack()) screens.RemoveScreenFromStack<LootboxSelectRewardScreen>();
    const Ref<LootboxOpeningScreen> screen = screens.GetScreen<LootboxOpeningScreen>();
    // A box from a slot opens where it stands. Others may come over a page behind which only a bare set stands.
    screen->background = slotType == TLootboxSlotType::instant ? GarageState::Garage : GarageState::None;
    SimpleScreen::Open();
    screen->Setup(boxIdx, slotType);
    screen->_lootboxInfo = std::move(contents);
    screen->Repaint();
  };
  server::PreviewLootbox({.boxIdx = boxIdx, .attemptIndex = 0, .slotType = slotType})
      .OnResult([onAnswer](const schema::TGetLootboxPreviewResponse& reply) {
        reply.code == schema::TGetLootboxPreviewResultCode::ok ? onAnswer(reply.firstLootbox)
                                                               : onAnswer(nullptr);
      })
      .OnError([onAnswer] { onAnswer(nullptr); });
}

void LootboxOpeningScreen::OpenIfHaveInstantBox(bool disableBuyMore, std::function<void()> onPickupComplete) {
  if (LootboxService::IsHaveInstantLootbox() && !CurrentOpening::Get().isClearingStack &&
      std::ranges::any_of(canBeOpenedFromScreens, ScreensByName::IsTop))
    Open(0, TLootboxSlotType::instant, disableBuyMore, std::move(onPickupComplete));
}

void LootboxOpeningScreen::OpenIfHaveInstantBoxLoop() {
  if (ScreenController::Instance().IsTop<LootboxOpeningScreen>()) Hide();
  OpenIfHaveInstantBox(true);
  CurrentOpening::Get().onPickupCompleteServer = OpenIfHaveInstantBoxLoop;
}

// --- showing ---

void LootboxOpeningScreen::Setup(int boxIdx, TLootboxSlotType slotType) {
  const bool isInstant = slotType == TLootboxSlotType::instant;
  _bkg->SetActive(isInstant);
  SetActiveSafe(_icons, isInstant);
  SetEnableComponentSafety<Animator>(Object(), isInstant);
  StopAllRoutines();
  _boxIdx = boxIdx;
  _slotType = slotType;
  _lootboxInfo = nullptr;
  _isCollected = _showsAllAtOnce = false;
  _lootboxReward->Clear();
  _adsArea->SetActive(false);
  ShowState({});
}

void LootboxOpeningScreen::ShowState(Ref<SceneObject> state) {
  for (const Ref<SceneObject>& view : {_boxState, _openingState, _openedState})
    view->SetActive(view == state);
}

void LootboxOpeningScreen::Repaint() {
  const bool isTutorial = LeagueManager::Instance()->IsTutorial();
  const bool hasSingleButton = isTutorial || CurrentOpening::Get().disableBuyMore;
  _bottomSingleBtn->SetActive(hasSingleButton);
  _bottomTwoBtns->SetActive(!hasSingleButton);
  ShowState(_boxState);

  const auto box = BoxAt(_slotType, _boxIdx);
  const std::string boxId = box ? *box->type : "";
  _icons->RepaintReward(boxId, true, 1);

  const schema::InitialPrefab& initial = *RemotePrefabsManager::Prefabs().initialPrefab;
  const bool isInstant = _slotType == TLootboxSlotType::instant;
  const bool isTutorialBox = !isInstant && ((isTutorial && boxId == *initial.tutorialBoxMVP) ||
                                            boxId == *initial.tutorialBoxStandard);
  _hasAd = isInstant ? box && *box->previewAvailable : !isTutorialBox;
  _adsArea->SetActive(_hasAd);
  RepaintPrice(isTutorialBox ? "" : boxId);
  if (!isInstant) StartRoutine(Reveal());
}

void LootboxOpeningScreen::RepaintPrice(const std::string& boxId) {
  const auto& items = *RemotePrefabsManager::Prefabs().shopItems;
  const auto seller =
      std::ranges::find_if(items, [&](const auto& item) { return Contains(*item->dropItemsIds, boxId); });
  _shopItem = seller == items.end() ? nullptr : *seller;
  const ShopItemCost cost = _shopItem ? ShopItemCost(_shopItem, ShopSection::Boxes) : ShopItemCost();
  // The button has no price to show for a box that isn't sold for Coin.
  SetActiveSafe(_btnMore, _shopItem && cost.CashType() == schema::TCashType::Coin);
  if (!_shopItem) return;
  _enoughMoney = cost.CanSpend();
  _btnMoreLabel->text =
      Format(Localize(_btnMoreInfoText), _enoughMoney ? UIColor::White : UIColor::Red, cost.PriceLabel());
}

Routine LootboxOpeningScreen::Reveal() {
  constexpr float secondsPerCardInLesson = 2.5f;  // A new player isn't asked for a tap on each.
  const bool isLesson = LeagueManager::Instance()->IsTutorial();
  ShowState(_openingState);
  for (const std::string& item : UIRewardList::GetItemsFromLootbox(*_lootboxInfo)) {
    if (_showsAllAtOnce) break;
    SetActiveSafe(_rewardCard, false);  // The card turns over whenever it appears.
    SetActiveSafe(_rewardCard, true);
    _rewardCard->RepaintReward({item});  // It explains a new item only while it is there to be seen.
    _itemAppearSound.Play();
    for (float shown = 0; !std::exchange(_takeBtnPressed, false) && !_showsAllAtOnce;
         shown += Time::Delta()) {
      if (isLesson && shown > secondsPerCardInLesson) break;
      co_await NextFrame();
    }
  }
  if (_isCollected) co_return;

  // The choice screen takes this one off the stack once it has opened, so that nothing below shows in between.
  if (_hasAd) {
    _isCollected = true;
    co_return LootboxSelectRewardScreen::Show(_boxIdx, _slotType, nullptr, _lootboxInfo, AfterChoice());
  }
  _lootboxReward->RepaintLootbox(_lootboxInfo.get());
  ShowState(_openedState);
  onShowAllItems.SafetyInvoke();
}

// --- acting ---

void LootboxOpeningScreen::Collect(std::function<void()> afterwards) {
  if (!_lootboxInfo || std::exchange(_isCollected, true)) return;
  if (const auto onPickup = std::exchange(CurrentOpening::Get().onPickupComplete, {})) onPickup();
  if (_slotType == TLootboxSlotType::delayed) LootboxPlatformCarousel::DestroyBoxAt(_boxIdx);
  AnalyticEventContentUnlock::BeforePickUpLootbox(*_lootboxInfo);
  server::PickUpLootbox(_boxIdx, _slotType == TLootboxSlotType::instant, false)
      .OnResult([afterwards] {
        ItemMovementLauncher::InstantSetToServerValues();
        if (const auto onAnswered = CurrentOpening::Get().onPickupCompleteServer) onAnswered();
        afterwards();
      })
      .OnError(afterwards);
}

void LootboxOpeningScreen::BuyMore() {
  Collect([enoughMoney = _enoughMoney, item = _shopItem] {
    Hide();
    if (!enoughMoney) return ShopScreenWithTabs::Open(ShopScreens::CenteredOn::Gold);
    if (item) ShopItemCost(item, ShopSection::Boxes).Pay([] { OpenIfHaveInstantBox(false); });
  });
}

void LootboxOpeningScreen::WatchAd() {
  if (_isCollected || !_adClicks.Accept()) return;
  const auto onWatched = [boxIdx = _boxIdx, slotType = _slotType,
                          onPickedUp = AfterChoice()](const AdsManager::Done& done) {
    AnalyticEventIncome::BeforeIncome();
    server::PreviewLootbox({.boxIdx = boxIdx, .attemptIndex = 1, .slotType = slotType})
        .OnResult([=](const schema::TGetLootboxPreviewResponse& reply) {
          done(nullptr);
          if (reply.code != schema::TGetLootboxPreviewResultCode::ok) return Hide();
          LootboxSelectRewardScreen::ReportBonus(reply);
          LootboxSelectRewardScreen::Show(boxIdx, slotType, reply.firstLootbox, reply.secondLootbox,
                                          onPickedUp);
        })
        .OnError([done](const std::exception& error) { done(&error); });
  };
  AdsManager::PlayAd(AdsManager::Placement::LootboxReward, {}, onWatched);
}

void LootboxOpeningScreen::OnCreate() {
  SimpleScreen::OnCreate();
  UIHelper::SetAction(_openBtn, this, [this] { StartRoutine(Reveal()); });
  UIHelper::SetAction({_takeBtn, _proceedBtn}, this, [this] { _takeBtnPressed = true; });
  UIHelper::SetAction(_showAdBtn, this, [this] { WatchAd(); });
  UIHelper::SetAction(_btnMore, this, [this] { BuyMore(); });
  UIHelper::SetAction(_collectBtn, this, [this] { CollectAndHide(); });
}

// A popup or a video above this screen gets the key instead. Nothing is taken before the player has seen it.
void LootboxOpeningScreen::OnBackKey() {
  if (!ScreenController::Instance().IsTop<LootboxOpeningScreen>()) return ScreenController::BackScreen();
  if (IsBoxOpened()) return CollectAndHide();
  _showsAllAtOnce = true;
  if (_boxState->IsActiveInHierarchy()) StartRoutine(Reveal());
}

void LootboxOpeningScreen::HandleBackPressed(OnComplete onComplete) {
  if (onComplete) onComplete();
}

void LootboxOpeningScreen::OnEnabled() {
  CommonScreensManager::Instance()->ClearOnAndroidBackEvent();
  CommonScreensManager::Instance()->onAndroidBackPressed.Add(this, &LootboxOpeningScreen::OnBackKey);
}

void LootboxOpeningScreen::OnDisabled() {
  _isInterrupted = true;
  if (_lootboxReward) _lootboxReward->Clear();
  _takeBtnPressed = false;
  if (const Ref<CommonScreensManager> common = CommonScreensManager::Instance())
    common->onAndroidBackPressed.Remove(this, &LootboxOpeningScreen::OnBackKey);
}

// A screen that has covered this one has ended the reveal and emptied the list. A popup or a lesson's hint has not.
void LootboxOpeningScreen::OnShow(bool backNavigation) {
  const bool wasInterrupted = std::exchange(_isInterrupted, false);
  if (wasInterrupted && backNavigation && _lootboxInfo && !_isCollected) Repaint();
}

void LootboxOpeningScreen::Describe(FieldTable& table) {
  using T = LootboxOpeningScreen;
  BaseScreen::Describe(table);
  table.Field("bkg", &T::_bkg).Field("boxState", &T::_boxState).Field("openingState", &T::_openingState);
  table.Field("openedState", &T::_openedState).Field("adsArea", &T::_adsArea);
  table.Field("bottomSingleBtn", &T::_bottomSingleBtn).Field("bottomTwoBtns", &T::_bottomTwoBtns);
  table.Field("openBtn", &T::_openBtn).Field("takeBtn", &T::_takeBtn).Field("proceedBtn", &T::_proceedBtn);
  table.Field("collectBtn", &T::_collectBtn)
      .Field("showAdBtn", &T::_showAdBtn)
      .Field("btnMore", &T::_btnMore);
  table.Field("btnMoreLabel", &T::_btnMoreLabel).Field("btnMoreInfoText", &T::_btnMoreInfoText);
  table.Field("rewardCard", &T::_rewardCard).Field("lootboxReward", &T::_lootboxReward);
  table.Field("icons", &T::_icons).Field("itemAppearSound", &T::_itemAppearSound);
}

}  // namespace zr
