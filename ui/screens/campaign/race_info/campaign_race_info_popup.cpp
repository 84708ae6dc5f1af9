/*
 * Shows one campaign race over its chapter's map and leads from there to driving it, auto racing
 * it or changing cars. Open() looks up chapter and race, stores them in MenuSelection and pushes
 * the popup; each repaint then renews that selection, has the helper fill the view model and lets
 * the view paint it. Taps come back through the lambdas given to the view. A flag in WorldState
 * blocks race and car taps while another screen or check is busy with the player. Disabling resets
 * view, model and helper but keeps the selection, so the popup can return to the same race.
 */
#include "ui/screens/campaign/race_info/campaign_race_info_popup.h"

#include "foundation/time/coroutine_starter.h"
#include "foundation/time/late_callback.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/features/features_locker.h"
#include "meta/modes/start_request.h"
#include "meta/offers/offers_helper.h"
#include "meta/upgrades/upgrade_manager.h"
#include "schema/types/ads_calls.h"
#include "schema/types/campaign.h"
#include "schema/types/campaign_calls.h"
#include "server/calls/race_calls.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "ui/framework/screens/menu_selection.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/campaign/chapter/campaign_chapter_screen.h"
#include "ui/screens/campaign/race_info/campaign_race_info_popup_view.h"
#include "ui/screens/garage/car_list/car_list_screen.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/race_entry/before_race_popup.h"
#include "ui/screens/race_entry/fuel_popup.h"
#include "ui/screens/race_entry/start_page.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"

namespace zr {

template struct Registered<CampaignRaceInfoPopUp>;

namespace {

// Kept in WorldState and not in the popup, because the static functions read and write it without
// an instance.
struct CampaignCarChoice {
  bool isAwaited = false;
};

void SetWaitForCarSelect(bool waits) { WorldState<CampaignCarChoice>().isAwaited = waits; }

// Also drops the wait flag, so that it can't block the taps for the next race that is opened.
void ClearSelection() {
  MenuSelection::Current().campaignChapter = nullptr;
  MenuSelection::Current().campaignRace = nullptr;
  SetWaitForCarSelect(false);
}

// A login builds the campaign anew, and the old objects no longer follow the progress.
void RenewSelection() {
  // Replaces chapter and race together or not at all, so the pair stays consistent. If either id
  // is no longer found, the old selection stays.
  MenuSelection& selection = MenuSelection::Current();
  if (!selection.campaignChapter || !selection.campaignRace) return;

  const CampaignChapterPtr chapter =
      CampaignManager::Instance()->GetChapterById(selection.campaignChapter->Id());
  if (const CampaignRacePtr race = chapter ? chapter->GetRaceById(selection.campaignRace->Id()) : nullptr) {
    selection.campaignChapter = chapter;
    selection.campaignRace = race;
  }
}

// The stack refuses a screen for as long as its last push is still repainting it.
Routine PushAgain(Ref<CampaignRaceInfoPopUp> popup) {
  while (popup && popup->IsRepaint()) co_await NextFrame();
  // Asked again after the wait, because the popup may be gone or the selection cleared by then,
  // and there would be no race to show.
  if (popup && CampaignRaceInfoPopUp::SelectedCampaignRace()) CampaignRaceInfoPopUp::OpenAsync();
}

// Claims the rewards of the ad for the current race. Both callbacks are copied into the handlers,
// since the answer comes after this function has returned.
void OnAutoRaceAdSuccessShown(std::function<void(const ItemList&)> onClaimSuccess,
                              std::function<void(const std::exception*)> onDone) {
  server::ClaimRaceAdRewards({.raceId = CampaignManager::Instance()->CurrentRace()->Id()})
      .OnResult([=](const schema::TClaimRaceAdRewardsResponse& response) {
        // Any answer ends the call without an error, even one whose code is not ok; only ok also
        // hands out rewards. A failed call passes its exception instead, by a pointer to the
        // handler's own argument, so it must not be kept.
        onDone(nullptr);
        if (response.code == schema::TClaimRaceAdRewardsResponseCode::ok) onClaimSuccess(response.rewards);
      })
      .OnError([onDone](const std::exception& error) { onDone(&error); });
}

}  // namespace

CampaignRaceInfoPopUp::CampaignRaceInfoPopUp()
    : _viewModelHelper(std::make_unique<CampaignRaceInfoPopUpViewModelHelper>()) {
  viewModel = std::make_unique<CampaignRaceInfoPopUpViewModel>();
}

// Defined here because the header only declares the helper's type, and unique_ptr needs the full
// type to delete it.
CampaignRaceInfoPopUp::~CampaignRaceInfoPopUp() = default;

// The unchecked cast relies on viewModel holding the type that the constructor put there.
CampaignRaceInfoPopUpViewModel& CampaignRaceInfoPopUp::Model() const {
  return static_cast<CampaignRaceInfoPopUpViewModel&>(*viewModel);
}

// Returns a reference to the slot in MenuSelection, null when nothing is selected. Copy the
// pointer if it has to survive a ClearSelection().
const CampaignChapterPtr& CampaignRaceInfoPopUp::SelectedCampaignChapter() {
  return MenuSelection::Current().campaignChapter;
}

const CampaignRacePtr& CampaignRaceInfoPopUp::SelectedCampaignRace() {
  return MenuSelection::Current().campaignRace;
}

bool CampaignRaceInfoPopUp::WaitForCarSelect() { return WorldState<CampaignCarChoice>().isAwaited; }

// Answers from the model of the last repaint, not from the car as it is now.
bool CampaignRaceInfoPopUp::IsRaceAvailable() const { return Model().carViewModel.isAvailable; }

// --- opening and closing ---

void CampaignRaceInfoPopUp::Open(const std::string& chapterId, const std::string& raceId) {
  // Cleared first, so that a failed lookup leaves no selection instead of the race opened before.
  ClearSelection();
  const CampaignChapterPtr chapter = CampaignManager::Instance()->GetChapterById(chapterId);
  if (!chapter)
    return LogError("[CampaignRaceInfoPopUp] Init - campaign chapter '{0}' not found!", chapterId);
  const CampaignRacePtr race = chapter->GetRaceById(raceId);
  if (!race)
    return LogError("[CampaignRaceInfoPopUp] Init - campaign race '{0}' of chapter '{1}' not found!", raceId,
                    chapterId);

  MenuSelection::Current().campaignChapter = chapter;
  MenuSelection::Current().campaignRace = race;
  OpenAsync();
}

void CampaignRaceInfoPopUp::OnShow(bool backNavigation) {
  SetWaitForCarSelect(false);  // not with a repaint, which may come while a popup with advice is open
  SimpleScreen::OnShow(backNavigation);
  // Skipped when a repaint is already running or when the popup has closed itself in the meantime.
  if (!IsRepaint() && IsActive()) StartRepaintAsync();
}

// A full screen that lay on top has hidden the map too, and going back shows only this popup again. Closing it brings
// the map back.
void CampaignRaceInfoPopUp::OnShow() {
  if (CampaignChapterScreen::IsActive()) return;

  Close();
  // The map is opened by hand only if closing the popup did not bring it back. The popup is pushed
  // again after that, so it ends up on top of the map.
  if (SelectedCampaignChapter() && !CampaignChapterScreen::IsActive()) {
    ScreensByName::RemoveFromStack("UpgradeScreen");
    CampaignChapterScreen::Open(SelectedCampaignChapter()->Id());
  }
  CoroutineStarter::StartCoroutine(PushAgain(this));
}

void CampaignRaceInfoPopUp::OnClickClose() {
  StartRequest::Current().GiveUp();  // or the wait popup would stay and take the map's taps
  Close();
  ClearSelection();
}

// With the selection gone, a late offer update starts no repaint and PushAgain does not bring the
// popup back.
void CampaignRaceInfoPopUp::HandleBackPressed(OnComplete onComplete) {
  ClearSelection();
  SimpleScreen::HandleBackPressed(std::move(onComplete));
}

void CampaignRaceInfoPopUp::OnEnabled() {
  FeaturesLocker::onNewUnlock.Add(this, &CampaignRaceInfoPopUp::OnNewUnlock);
  OffersHelper::onUpdateOffers.Add(this, &CampaignRaceInfoPopUp::OnUpdateOffers);
}

// View and helper accept only the first Init after a reset, so without these resets the next
// showing would keep the old handlers and the old race.
void CampaignRaceInfoPopUp::OnDisabled() {
  FeaturesLocker::onNewUnlock.Remove(this, &CampaignRaceInfoPopUp::OnNewUnlock);
  OffersHelper::onUpdateOffers.Remove(this, &CampaignRaceInfoPopUp::OnUpdateOffers);
  if (_view) _view->ResetView();
  // Must come before Reset(), because ResetModel() works through the goals helper that Reset()
  // replaces.
  _viewModelHelper->ResetModel(Model());
  _viewModelHelper->Reset();
}

void CampaignRaceInfoPopUp::OnDestroyed() { ClearSelection(); }

// The car view offers changing and upgrading cars only once the car list is unlocked, so an open
// popup has to be painted again.
void CampaignRaceInfoPopUp::OnNewUnlock(Feature feature) {
  if (feature == Feature::CarListScreen) StartRepaintAsync();
}

// An offer can add bonus rewards to a first completion. Without a selected race there is nothing
// to paint.
void CampaignRaceInfoPopUp::OnUpdateOffers() {
  if (SelectedCampaignRace()) StartRepaintAsync();
}

Routine CampaignRaceInfoPopUp::RepaintAsync() {
  if (!IsActive()) co_return;  // it has closed itself, and is about to be pushed again

  _view->Init({.goToCars = [this](bool toWorkshop) { GoToCars(toWorkshop); },
               .onTodayTriesRefreshTimerElapsed = [this] { OnTodayTriesRefreshTimerElapsed(); },
               .onClickRace = [this] { OnClickRace(); },
               .onClickAutoRace = [this] { OnClickAutoRace(); },
               .onClickClose = [this] { OnClickClose(); }});
  // Has to precede the helper's Init, which copies the two pointers and ignores later calls until
  // it is reset.
  RenewSelection();
  _viewModelHelper->Init(SelectedCampaignChapter(), SelectedCampaignRace());
  _viewModelHelper->UpdateModel(Model());
  co_await _view->RepaintAsync(Model());
}

// --- racing ---

bool CampaignRaceInfoPopUp::AcceptRaceClick() {
  if (WaitForCarSelect() || !SelectedCampaignRace() ||
      Time::Now() - _onRaceLastTimeCalled < OnRaceClickCooldown)
    return false;
  _onRaceLastTimeCalled = Time::Now();
  return true;
}

void CampaignRaceInfoPopUp::OnClickRace() {
  if (!AcceptRaceClick()) return;
  if (Profile::Instance()->Tickets().Current() >=
      Model().costInTickets)  // one may have come since the last repaint
    CheckAndStartRace();
  else
    FuelPopup::Open(true);
}

// The flag is set before the checks, which may open popups of their own. If they never call back,
// it stays set until the popup is shown again or the selection is cleared. The lambda holds its
// own copy of the race, so a cleared selection does not matter to it.
void CampaignRaceInfoPopUp::CheckAndStartRace() {
  SetWaitForCarSelect(true);
  SetStartPage(*this);
  BeforeRacePopup::CheckCampaignRace(*SelectedCampaignRace(), [race = SelectedCampaignRace()] {
    SetWaitForCarSelect(false);
    CampaignManager::Instance()->StartRace(race, false);
  });
}

// The cooldown has already started when the tap leads to the shop. Unlike OnClickRace, this goes
// by the ticket flag of the last repaint.
void CampaignRaceInfoPopUp::OnClickAutoRace() {
  if (!AcceptRaceClick()) return;
  if (!Model().isEnoughAutoTickets) return ShopScreenWithTabs::Open(ShopScreens::CenteredOn::Tickets);

  CampaignManager::Instance()->CompleteCampaignAutoRace(
      SelectedCampaignRace(), LateCallback<>(this, [this] { ShowAutoRaceResult(); }));
}

void CampaignRaceInfoPopUp::ShowAutoRaceResult() {
  // Read from the current race, not from the selection. Without a response the rewards screen
  // opens with an empty list.
  const auto response = CampaignManager::Instance()->CurrentRace()->autoResultResponse;
  // Tickets, tries and stars may differ after the auto race. The popup may also be closed or
  // repainting when the rewards are collected.
  const auto repaint = [this] {
    if (IsActive() && !IsRepaint()) StartRepaintAsync();
  };
  RewardsScreen::Open({.rewards = response ? *response->rewards : ItemList(),
                       .rewardType = RewardsScreen::RewardType::AdsX2,
                       .onCollect = LateCallback<>(this, repaint),
                       .onAdSuccessShown = &OnAutoRaceAdSuccessShown,
                       .filterCars = false});
}

void CampaignRaceInfoPopUp::GoToCars(bool toWorkshop) {
  // The wait flag stops a second tap from opening another screen over the first; OnShow(bool)
  // lowers it when the player returns.
  if (!FeaturesLocker::IsUnlocked(Feature::CarListScreen) || WaitForCarSelect() || !SelectedCampaignRace())
    return;
  SetWaitForCarSelect(true);
  if (toWorkshop || UpgradeManager::Instance()->isTutorial)  // the lesson is about this car
    return void(UpgradeScreen::Open(server::CurrentCarBaseId()));

  CarListScreen::OpenForEvents(schema::CarClass::None, *SelectedCampaignRace()->Prefab().recommendedRank,
                               RankDeltaSettings::RaceType::Campaign, SelectedCampaignChapter()->Class(), {},
                               {});
  CarListScreen::SetCarChangeRequired(true);
}

void CampaignRaceInfoPopUp::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &CampaignRaceInfoPopUp::_view);
}

}  // namespace zr
