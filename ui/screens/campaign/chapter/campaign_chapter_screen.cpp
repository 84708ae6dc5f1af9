/*
 * Opens a chapter's map and runs what follows each repaint of it. The chapter's id and data live
 * outside the screen, and the static functions work on them. A fresh show first takes over the
 * race that has just ended, if there is one. RepaintAsync then prepares the reward sequence,
 * paints the view and processes rewards; once the sequence is finished, the screen waits for
 * current offers, opens one or lets new content be announced, and may at last open the next race.
 * Each step after a wait checks again that the screen may still act.
 */
#include "ui/screens/campaign/chapter/campaign_chapter_screen.h"

#include "foundation/dev/automatic_popups.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/offers/offers_helper.h"
#include "meta/tutorial/tutorial_manager.h"
#include "platform/core/world_state.h"
#include "ui/features/feature_handlers.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/campaign/chapter/campaign_chapter_progress_animator.h"
#include "ui/screens/campaign/chapter/campaign_chapter_screen_view.h"
#include "ui/screens/campaign/race_info/campaign_race_info_popup.h"
#include "ui/screens/offers/scene/offer_scene_screen.h"
#include "ui/screens/unlock/unlock_content_manager.h"

namespace zr {

template struct Registered<CampaignChapterScreen>;

namespace {

// It outlasts the screen, so that the map comes back after a race.
struct OpenedCampaignChapter {
  std::string id;
  // May be null; both RepaintAsync and the view model allow for that.
  CampaignChapterPtr chapter;
};

OpenedCampaignChapter& Opened() { return WorldState<OpenedCampaignChapter>(); }

CampaignRacePtr JustFinishedRace() {
  // The pointer form of any_cast gives null for an empty context or one of another type, where the
  // reference form would throw.
  const auto* race = std::any_cast<CampaignRacePtr>(&BaseScreen::ContextObject());
  return race ? *race : nullptr;
}

// Who repeats a race has other plans than the next one.
bool WasWonForTheFirstTime(const ActiveCampaignRace& race) {
  const auto& result = race.resultResponse;
  return result && (result->oneStarReached || result->additionalReached) && race.Progress().replaysToday == 0;
}

}  // namespace

void CampaignChapterScreen::Open(const std::string& chapterId) {
  Opened().id = chapterId;
  UpdateChapterData();
  ScreenController::Instance().GetScreen<CampaignChapterScreen>()->_rewardSequence.Reset();
  CampaignUnlocks::AddChapterToVisited(chapterId);
  OpenAsync();
}

void CampaignChapterScreen::Open(const std::string& chapterId, const std::string& raceId) {
  // This goes first, because RaceCanBeStarted looks the race up in the opened chapter, which would
  // otherwise still be the previous one.
  Open(chapterId);
  if (RaceCanBeStarted(raceId)) CampaignRaceInfoPopUp::Open(chapterId, raceId);
}

bool CampaignChapterScreen::RaceCanBeStarted(const std::string& raceId) {
  return CampaignManager::RaceCanBeStarted(raceId, Opened().chapter);
}

void CampaignChapterScreen::UpdateChapterData() {
  Opened().chapter = CampaignManager::Instance()->GetChapterById(Opened().id);
}

bool CampaignChapterScreen::IsActiveAndShowingSequence() {
  return IsActiveAndShowingRewardSequence() ||
         (IsActive() &&
          ScreenController::Instance().GetScreen<CampaignChapterScreen>()->IsShowingOfferSequence());
}

bool CampaignChapterScreen::IsActiveAndShowingRewardSequence() {
  // IsActive is tested first, so the screen is not fetched and asked while it isn't active.
  return IsActive() &&
         ScreenController::Instance().GetScreen<CampaignChapterScreen>()->IsShowingRewardSequence();
}

bool CampaignChapterScreen::IsShowingOfferSequence() const {
  // These are the stages an offer passes through: waiting for the answer, held by the processor,
  // counting down its delay, and on top as a screen or popup. Leaving one out would let a waiting
  // popup slip in between two stages.
  return _awaitsOffers || _offersShowProcessor.IsOfferExists() || _pendingOffer.IsRunning() ||
         ScreenController::Instance().IsTop<OfferSceneScreen>() ||
         ScreensByName::IsTop("RewardOfferCarUpgradePopup");
}

void CampaignChapterScreen::OnShow(bool backNavigation) {
  SimpleScreen::OnShow(backNavigation);
  if (backNavigation) return;

  // The race decides which chapter is shown, even if another was opened before it. This must
  // happen before OpenFromDeepLink, which clears the context that holds the race.
  if (const CampaignRacePtr race = JustFinishedRace(); race && race->Chapter())
    Opened().id = race->Chapter()->Id();
  UpdateChapterData();
  OpenFromDeepLink();
}

void CampaignChapterScreen::OpenFromDeepLink() {
  const CampaignRacePtr race = JustFinishedRace();
  if (!TutorialManager::IsRunning())
    _offersShowProcessor.Init(race ? std::optional(race->Id()) : std::nullopt);
  _wonRace = race && WasWonForTheFirstTime(*race) && AutomaticPopups::AreOn() ? race : nullptr;
  // The race is used up here, so that a later show of the screen doesn't treat it as just finished
  // again.
  SetContextObject({});
}

void CampaignChapterScreen::OnSelectRace(const std::string& raceId) {
  // A lesson's popup takes the screen's input, and lets through the tap on the race that it points at.
  const bool takesTaps = AcceptInput() || ScreensByName::IsTop("DynamicTutorialPopup");
  if (!RaceCanBeStarted(raceId) || !takesTaps) return;
  // The player has chosen a race, so OpenNextRace, which may still be waiting, must not open
  // another popup over it.
  _wonRace = nullptr;
  CampaignRaceInfoPopUp::Open(Opened().id, raceId);
}

void CampaignChapterScreen::OnSelectReward() {
  if (IsActiveAndShowingSequence()) return;
  CampaignRewardSequence::OfferDeclinedAgain(Opened().id);
  _rewardSequence.Reset();
  UpdateModelAndRepaint();
}

Routine CampaignChapterScreen::RepaintAsync() {
  UpdateChapterData();  // a login may have rebuilt the campaign while other screens were on top
  const CampaignChapterPtr chapter = Opened().chapter;
  // Init has to come before the repaint below, which ends by processing the sequence. The callback
  // lets the sequence ask for another repaint.
  _rewardSequence.Init(
      this, chapter, chapter ? chapter->Tier() : nullptr, [this] { UpdateModelAndRepaint(); },
      CampaignRewardSequence::Mode::ChapterAndTierRewards);
  _view->Init(std::bind_front(&CampaignChapterScreen::OnSelectRace, this), [this] { OnSelectReward(); });

  co_await UpdateModelAndRepaintAsync();
  _progressPanel->SetChapter(chapter);
}

void CampaignChapterScreen::UpdateModelAndRepaint() {
  if (ScreenController::Instance().Top().Get() == this && !IsRepaint())
    StartRoutine(UpdateModelAndRepaintAsync());
}

Routine CampaignChapterScreen::UpdateModelAndRepaintAsync() {
  UpdateChapterData();
  _model = CampaignChapterScreenViewModelHelper::GetViewModel(Opened().chapter, Opened().id);
  co_await _view->Repaint(_model);
  if (!Object().IsActiveInHierarchy())
    co_return;  // another screen has covered the map; coming back repaints it

  // A repaint that the sequence asks for through its callback leads back here, so offers wait for
  // the pass in which it reports that it is finished.
  _rewardSequence.ProcessNextReward(_model);
  if (_rewardSequence.Status().isFinished) StartRoutine(RunPostRewardActionsOnFreshOffers());
}

// After a race the map is there before the server has answered which offers the race has opened. They go before other
// announcements, and don't cover a popup that the player has opened meanwhile.
Routine CampaignChapterScreen::RunPostRewardActionsOnFreshOffers() {
  const Ref<OffersHelper> offers = OffersHelper::Instance();
  const auto areFresh = [&] {
    return !offers || offers->RequestState() == OffersHelper::UpdateRequestState::ResponseProcessed;
  };
  // Kept in a member and not in a local, because IsShowingOfferSequence reads it to hold back
  // other popups during the wait. Without an OffersHelper there is nothing to wait for.
  _awaitsOffers = !areFresh();
  while (_awaitsOffers) {
    co_await NextFrame();
    // Both conditions must hold in the same frame: if the answer arrives while a popup is on top,
    // the wait goes on until the popup is closed.
    _awaitsOffers = !areFresh() || ScreenController::Instance().Top().Get() != this;
  }
  RunPostRewardActions();
}

void CampaignChapterScreen::RunPostRewardActions() {
  constexpr float offerDelay = 0.5f;  // seconds
  const CampaignOffers::RewardSequenceStatus status{
      _rewardSequence.Status().chapterCompleteRewardStatus.isClaimed};
  _offersShowProcessor.Process(&status);

  // An offer that the player has put off doesn't come back on the same day, and new content goes first.
  const OfferPtr offer = _offersShowProcessor.IsOfferExists()
                             ? OffersHelper::GetOfferByType(_offersShowProcessor.OfferType())
                             : nullptr;
  // TryTakeTurn stands last, so that no turn is asked for on behalf of an offer that the earlier
  // tests have ruled out.
  if (offer && !offer->IsAutoOpenedPerDay() && !UnlockContentManager::Instance()->IsAnyUnlockAvailable() &&
      AutomaticPopups::TryTakeTurn(offer->Id())) {
    OffersHelper::OnOfferAutoOpening(offer);
    // Another repaint within the delay can lead here again; stopping the earlier countdown keeps
    // the two from both opening a scene. The type is captured by value, as the countdown ends
    // after Done has been called on the processor.
    _pendingOffer.Stop();
    _pendingOffer = CoroutineStarter::InvokeAfterDelay(
        this, offerDelay, [type = _offersShowProcessor.OfferType()] { OfferSceneScreen::Open(type); });
  } else {
    UnlockContentManager::Instance()->TryUnlockContent();
  }
  _offersShowProcessor.Done();
  if (_wonRace) StartRoutine(OpenNextRace());
}

Routine CampaignChapterScreen::OpenNextRace() {
  constexpr float timeForTheMap = 1.2f;  // seconds, in which lessons and announcements begin
  co_await Seconds(timeForTheMap);
  // The wait is longer than the 0.5 seconds given to an offer, so an offer chosen in the same pass
  // has been told to open by now. The player may also have picked a race meanwhile, which clears
  // _wonRace.
  if (!_wonRace || ScreenController::Instance().Top().Get() != this || IsShowingOfferSequence() ||
      TutorialManager::IsRunning() || UnlockContentManager::Instance()->IsAnyUnlockAvailable())
    co_return;

  const CampaignRacePtr race = CampaignFeatureHandler::FindUnlockedRace(
      [](const ActiveCampaignChapter& chapter) { return chapter.Id() == Opened().id; },
      [this](const ActiveCampaignRace& later) {
        // After main race 3 this accepts an unwon race 4 but not an unwon race 2, so the player is
        // led forward and not back to a race left out.
        return !later.AlreadyWon() && later.MainRaceNumber() > _wonRace->MainRaceNumber();
      },
      true);
  if (race) OnSelectRace(race->Id());
}

void CampaignChapterScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &CampaignChapterScreen::_view)
      .Field("progressPanel", &CampaignChapterScreen::_progressPanel);
}

}  // namespace zr
