/*
 * Runs the collections screen, whose tab objects each supply a part of one view model. Opening or
 * switching a tab stores the choice in the world state, UpdateDescription then builds the whole
 * model with its notification marks, and the view paints it. The view reports the start and end of
 * its painting, which blocks and restores input. A claim also blocks input: BeginClaim sets a
 * flag, and it stays set through any repaint until the claim fails or FinishClaim runs.
 */
#include "ui/screens/collections/main/collections_main_screen.h"

#include "foundation/time/late_callback.h"
#include "meta/achievements/achievement_controller.h"
#include "meta/cards/card_collection_manager.h"
#include "meta/collections/collections_manager.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/types/collections.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/screens/collections/main/collections_main_screen_view.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/screens/garage/enhancement/enhancement_info_popup.h"

namespace zr {

template struct Registered<CollectionsMainScreen>;

namespace {

// Held in the world state and not in the screen, so Open can choose the tab before it asks for the
// screen.
struct CollectionsScreenState {
  CollectorScreenTabs selectedMainTab = CollectorScreenTabs::Profile;
  bool isTutorial = false;
};

}  // namespace

// --- opening ---

void CollectionsMainScreen::Open(CollectorScreenTabs tab, OnScreen onComplete) {
  // Stored first, because both ways below build a model that reads the current tab.
  WorldState<CollectionsScreenState>().selectedMainTab = tab;
  if (IsActive()) {
    ScreenController::Instance().PopScreenTo<CollectionsMainScreen>();  // popups may lie over it
    ScreenController::Instance().GetScreen<CollectionsMainScreen>()->Repaint();
    // Nothing is pushed here, so the callback that OpenAsync would otherwise run is called
    // directly.
    return OnOpened(onComplete);
  }
  // The push builds the first view model before it returns, and that reads these marks.
  const Ref<CollectionsMainScreen> screen = ScreenController::Instance().GetScreen<CollectionsMainScreen>();
  // Cleared just for a fresh opening; a screen that was already active keeps its marks.
  screen->_skinsTab.alreadyOpenSkins = screen->_zrTab.alreadyOpenCars = false;
  OpenAsync([onComplete = std::move(onComplete)] { OnOpened(onComplete); });
}

void CollectionsMainScreen::OnOpened(const OnScreen& onComplete) {
  // Done before the caller's callback, which therefore finds the stack already tidied.
  RemoveScreensFromStackOnOpened();
  if (onComplete) onComplete(*ScreenController::Instance().GetScreen<CollectionsMainScreen>());
}

void CollectionsMainScreen::RemoveScreensFromStackOnOpened() {
  if (EnhancementInfoPopUp::InStack())
    ScreenController::Instance().RemoveScreenFromStack<EnhancementInfoPopUp>();
}

void CollectionsMainScreen::OpenZRTab(schema::CarBaseId car) {
  // The selection is made in the callback, since it needs the opened screen; the car is captured
  // by value because that may happen after this function has returned.
  Open(CollectorScreenTabs::ZR, [car](CollectionsMainScreen& screen) { screen._zrTab.SelectZRTabCar(car); });
}

void CollectionsMainScreen::OpenSkinTab(schema::CarBaseId skin) {
  Open(CollectorScreenTabs::Skins,
       [skin](CollectionsMainScreen& screen) { screen._skinsTab.SelectSkinTabGroup(skin); });
}

void CollectionsMainScreen::OpenUpgradeTab(const std::string& setId, schema::CarModel model, bool showInfo) {
  // Copies the set id as well: it came by reference, and the caller's string may be gone when the
  // screen has opened.
  Open(CollectorScreenTabs::Upgrade, [=](CollectionsMainScreen& screen) {
    screen._upgradeTab.SelectUpgradeTabSet(setId, model, showInfo);
  });
}

void CollectionsMainScreen::OpenAchievementTab(const std::string& achievementId) {
  const AchievementPtr achievement =
      CollectionsManager::Instance().Achievements().GetAchievementById(achievementId);
  // The achievement decides the tab, and the same value serves both to open the screen and to
  // select the achievement in it.
  const CollectorScreenTabs tab = CollectionsAchievementTabs::GetTabForAchievement(achievement.get());
  Open(tab, [=](CollectionsMainScreen& screen) {
    screen._achievementTabs.SelectAchievement(tab, achievement.get());
  });
}

CollectorScreenTabs CollectionsMainScreen::CurrentTab() {
  return WorldState<CollectionsScreenState>().selectedMainTab;
}
bool CollectionsMainScreen::IsTutorial() { return WorldState<CollectionsScreenState>().isTutorial; }
void CollectionsMainScreen::SetIsTutorial(bool runs) {
  WorldState<CollectionsScreenState>().isTutorial = runs;
}

std::string CollectionsMainScreen::CurrentTabName() const {
  // There is no default branch, so a compiler that checks enum switches can report a tab without a
  // name. A value outside the list falls through to its number.
  switch (CurrentTab()) {
    case CollectorScreenTabs::Profile: return "career_leaderboard";
    case CollectorScreenTabs::ZR: return "career_vehicles";
    case CollectorScreenTabs::Skins: return "career_skins";
    case CollectorScreenTabs::Upgrade: return "career_upgrade_sets";
    case CollectorScreenTabs::Coiler: return "career_coiler_achievements";
    case CollectorScreenTabs::Explorer: return "career_explorer_achievements";
    case CollectorScreenTabs::Common: return "career_common_achievements";
  }
  return std::to_string(int(CurrentTab()));
}

void CollectionsMainScreen::OnDisabled() {
  LogInfo("Collection screen disabeld!");
  // Stops a running repaint too, so its closing OnRepaintComplete may not come; the next line
  // makes up for that.
  StopAllRoutines();
  SetIsRepaint(false);  // A repaint that was cut short would keep the screen from being pushed again.
  _profileTab.StopLeaderboardUpdate();
}

// --- repaints ---

Routine CollectionsMainScreen::RepaintAsync() {
  // Needed once, as these three callbacks stay the same; the handlers of the single tabs are set
  // at each full repaint.
  if (!_view->Initialized())
    _view->Init([this](int index) { OnTabSelected(index); }, [this] { OnRepaintStart(); },
                [this] { OnRepaintComplete(); });
  // Started but not awaited, so the first painting doesn't wait for the leaderboard.
  _profileTab.UpdateLeaderboardAsync();
  // Ahead of RepaintCoroutine, so that the tabs describe themselves from the refreshed car list.
  CarListService::Instance().UpdateCars();
  InitTabViews();
  co_await RepaintCoroutine();
}

void CollectionsMainScreen::InitTabViews() {
  // Binds a member function to the address of a tab object. The handlers hold plain pointers into
  // this screen, so they must not be called after it is gone. Handlers passed as bare function
  // addresses need no tab object.
  const auto on = [](auto& tab, auto handler) { return std::bind_front(handler, &tab); };
  using Achievements = CollectionsAchievementTabs;
  // One handler serves the explorer, common and coiler tabs.
  const auto onCollect = on(_achievementTabs, &Achievements::OnCollectAchievement);
  _view->InitExplorerTab(onCollect, on(_achievementTabs, &Achievements::OnSelectCity));
  _view->InitProfileTab({.onAddFriends = &CollectionsProfileTab::OnAddFriends,
                         .onSwitchLeaderboard = on(_profileTab, &CollectionsProfileTab::OnSwitchLeaderboard),
                         .onSelectItem = on(_profileTab, &CollectionsProfileTab::OnSelectLeadrboardItem),
                         .onLevelUp = on(_profileTab, &CollectionsProfileTab::OnLevelUp),
                         .onNextLevel = &CollectionsProfileTab::OnNextLevel});
  _view->InitCommonAchievementsTab(onCollect,
                                   on(_achievementTabs, &Achievements::OnSelectCommonAchievementGroup));
  _view->InitZRCollectionTab(on(_zrTab, &CollectionsZRTab::OnTierSelect),
                             on(_zrTab, &CollectionsZRTab::OnCarSelect));
  _view->InitCoilerAchievementsTab(onCollect,
                                   on(_achievementTabs, &Achievements::OnSelectCoilerAchievementGroup));
  _view->InitSkinsTab({.onSelectSkin = on(_skinsTab, &CollectionsSkinsTab::OnSelectSkin),
                       .onBuySkin = &CollectionsSkinsTab::OnBuySkin,
                       .onSelectTier = on(_skinsTab, &CollectionsSkinsTab::OnSelectSkinsTier),
                       .onScrollToTier = on(_skinsTab, &CollectionsSkinsTab::OnScrollToSkinsTier)});
  _view->InitUpgradeSetTab({.onSelectSet = on(_upgradeTab, &CollectionsUpgradeTab::OnSelectUpgradeSet),
                            .onSelectCar = on(_upgradeTab, &CollectionsUpgradeTab::OnSelectUpgradeCar),
                            .onCollectSet = on(_upgradeTab, &CollectionsUpgradeTab::OnCollectSet),
                            .onInfo = on(_upgradeTab, &CollectionsUpgradeTab::OnInfo)});
}

// Rebuilds the model before painting, whereas RepaintCurrentModelCoroutine paints the one that is
// already there.
Routine CollectionsMainScreen::RepaintCoroutine() {
  UpdateDescription();
  co_await RepaintCurrentModelCoroutine();
}

Routine CollectionsMainScreen::RepaintCurrentModelCoroutine() { co_await _view->Repaint(_currentViewModel); }

Routine CollectionsMainScreen::RepaintCurrentDescriptionAsync(OnComplete onComplete) {
  co_await RepaintCurrentModelCoroutine();
  if (onComplete) onComplete();
}

Routine CollectionsMainScreen::RepaintAndUpdateLeaderboard() {
  // A claim or a new score elsewhere can change the standings, so this variant asks for them again
  // before it rebuilds the model.
  _profileTab.UpdateLeaderboardAsync();
  co_await RepaintCoroutine();
}

void CollectionsMainScreen::Repaint() {
  UpdateDescription();
  RepaintCurrentModel();
}

void CollectionsMainScreen::RepaintCurrentDescription(OnComplete onComplete) {
  // An older repaint must not go on beside the new one. If the object is inactive nothing is
  // started, and onComplete isn't called.
  StopAllRoutines();
  if (Object().IsActiveInHierarchy()) StartRoutine(RepaintCurrentDescriptionAsync(std::move(onComplete)));
}

CollectionsMainScreen::OnComplete CollectionsMainScreen::RepaintLater() {
  // Nothing is painted now: the caller gets a callback to run later, as FinishClaim does when it
  // hands one to a popup.
  return LateCallback<>(this, [this] { Repaint(); });
}

void CollectionsMainScreen::UpdateDescription() {
  // Filled as a new object and put in place at the end, so the current model is replaced as a
  // whole and not changed field by field.
  auto model = std::make_shared<CollectionsMainScreenViewModel>();
  model->profile = _profileTab.GetProfileViewModel();
  model->common = _achievementTabs.GetCommonTabViewModel();
  model->explorer = _achievementTabs.GetExplorerDesc();
  model->zrCollection = _zrTab.GetZRCollectionDesc();
  model->coiler = _achievementTabs.GetCoilerDesc();
  model->upgrade = _upgradeTab.GetUpgradeDesc();
  model->skins = _skinsTab.GetSkinDesc();
  model->selectedMainTab = CurrentTab();
  // Has to follow the tabs' parts, because several marks are derived from them. That is also why
  // the parts of hidden tabs are built.
  SetCollectionNotifications(*model);
  SetCollectionNotificationsCount(*model);
  _currentViewModel = std::move(model);
}

void CollectionsMainScreen::SetCollectionNotifications(CollectionsMainScreenViewModel& model) const {
  model.profileNotification = _profileTab.ProfileTabHasNotification(model.profile);
  model.carsNotification = _zrTab.CarsTabHasNotification(model.zrCollection);
  model.skinsNotification = _skinsTab.SkinsTabHasNotification(model.skins);
  model.upgradesNotification = _upgradeTab.UpgradesTabHasNotification(model.upgrade);
  model.coilerNotification = _achievementTabs.CoilerTabHasNotification();
  model.explorerNotification = _achievementTabs.ExplorerTabHasNotification();
  // One milestone ready to collect is enough. It has a mark of its own and also lights the one of
  // the common tab below.
  model.milestonesNotification =
      std::ranges::any_of(AchievementController::Instance()->GetActivateAchievementList(),
                          [](const auto& milestone) { return milestone->CanBeCollected(); });
  model.commonNotification = _achievementTabs.CommonTabHasNotification() || model.milestonesNotification;

  CardCollectionManager& cards = *CardCollectionManager::Instance();
  // Must precede any reading of the card list.
  cards.InitIfNeeded();
  // A card counts if the player holds it now or has ever had it, so using up the last one doesn't
  // turn this off again.
  model.ownsCards = std::ranges::any_of(cards.CardsList(), [](const auto& card) {
    return card->count > 0 || CardCollectionManager::IsCardEverHad(*card->baseCard->id);
  });
  model.cardsNotification = CardCollectionManager::HasNotClaimedCards() ||
                            cards.HasReadyToCollectCollections(schema::TCollectionType::Grand) ||
                            cards.HasReadyToCollectCollections(schema::TCollectionType::Set);
}

void CollectionsMainScreen::SetCollectionNotificationsCount(CollectionsMainScreenViewModel& model) {
  // Comes from the manager's own count, not from adding up the marks set above.
  model.notificationsCount = CollectionsManager::Instance().NotificationInfo().NotificationCount();
}

void CollectionsMainScreen::OnTabSelected(int index) {
  // A tap on the open tab changes nothing, so it causes no repaint.
  if (CollectorScreenTabs(index) == CurrentTab()) return;
  WorldState<CollectionsScreenState>().selectedMainTab = CollectorScreenTabs(index);
  // CurrentTab already gives the new tab here. The group is chosen before Repaint, so that the new
  // model contains it.
  if (CurrentTab() == CollectorScreenTabs::Common) _achievementTabs.SelectCommonGroupToClaim();
  Repaint();
}

void CollectionsMainScreen::OnRepaintStart() {
  // The view calls this when it starts to paint; taps are refused until OnRepaintComplete.
  SetIsRepaint(true);
  SetAcceptInput(false);
}

void CollectionsMainScreen::OnRepaintComplete() {
  SetIsRepaint(false);
  // Under another screen input is left as it is. During a claim it is set to off, so a repaint
  // that ends in the middle can't let the player claim twice.
  if (ScreenController::Instance().IsTop<CollectionsMainScreen>()) SetAcceptInput(!_isClaimingReward);
}

// --- claims ---

void CollectionsMainScreen::BeginClaim() {
  // The flag is what keeps input off: without it, the end of the next repaint would switch input
  // on again.
  _isClaimingReward = true;
  SetAcceptInput(false);
}

// Success leaves the claiming flag set, since the effect and popup are still to come and
// FinishClaim clears it. onComplete stays empty for ClaimBehindWaitPopup to fill.
ClaimCallbacks CollectionsMainScreen::WhenClaimed(OnComplete onSuccess) {
  return {.onSuccess = LateCallback<>(this,
                                      [this, onSuccess = std::move(onSuccess)] {
                                        _profileTab.UpdateLeaderboardAsync();  // the player may have risen
                                        onSuccess();
                                      }),
          .onFail = LateCallback<>(this,
                                   [this] {
                                     // Cleared before the repaint, whose end reads the flag to
                                     // decide whether input comes back.
                                     _isClaimingReward = false;
                                     Repaint();
                                   }),
          .onComplete = {}};
}

void CollectionsMainScreen::ClaimBehindWaitPopup(const std::function<void(ClaimCallbacks)>& claim,
                                                 OnComplete onSuccess) {
  constexpr float patienceSeconds = 1;
  // Comes before the wait popup, so input is already blocked when the request goes out.
  BeginClaim();
  WaitPopupScreen::TimeoutAware(
      [claim,
       whenClaimed = WhenClaimed(std::move(onSuccess))](std::shared_ptr<WaitPopupScreen::Timeout> timeout) {
        // Passes on both outcomes and adds a completion that tells the popup's timeout the request
        // is over. The lambda holds the shared timeout, which keeps it alive until then.
        claim({whenClaimed.onSuccess, whenClaimed.onFail, [timeout] { timeout->Done(); }});
      },
      patienceSeconds);
}

// A player who has left by the back key meanwhile has the reward, and gets no popup over another screen.
void CollectionsMainScreen::FinishClaim(Ref<IActionWithCallback> effect, OpenPopup openPopup) {
  // Runs after the effect, or at once if there is none to play. The flag is cleared in either
  // case, even when the screen is no longer active; the popup receives the later repaint, which
  // shows the result of the claim and lets input return.
  const LateCallback<> finish(this, [this, openPopup = std::move(openPopup)] {
    _isClaimingReward = false;
    if (IsActive()) openPopup(RepaintLater());
  });
  // An effect is played only on an active screen. Otherwise finish is called directly, as the flag
  // would stay set if nobody called it.
  if (effect && IsActive())
    effect->PlayAction(finish);
  else
    finish();
}

void CollectionsMainScreen::Describe(FieldTable& table) {
  using T = CollectionsMainScreen;
  BaseScreen::Describe(table);
  table.Field("view", &T::_view).Field("sectionsLocalization", &T::_sectionsLocalization);
  table.Field("subSectionsLocalization", &T::_subSectionsLocalization);
}

}  // namespace zr
