/*
 * Works out and paints the row of restart, ad and next buttons below a challenge's result. The
 * helper writes ticket cost, ad offer and captions into a ChallengeResultButtonsModel, and the
 * view reads that model without changing it. Init on both comes first, then UpdateModel and
 * Repaint as a pair whenever something has changed. Between showings the helper's Reset and the
 * view's ResetView clear the flags that make some steps run once.
 */
#include "ui/screens/results/challenges/challenge_result_buttons.h"

#include "foundation/localization/label_localizator.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/controls/button.h"
#include "schema/types/ads.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "ui/framework/rewards/drop_items_utils.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

// The explicit instantiation gives Registered its members for this type here, even if no other
// code names them.
template struct Registered<ChallengeResultScreenLocalization>;
template struct Registered<ChallengeResultButtonsView>;

void ChallengeResultScreenLocalization::Describe(FieldTable& table) {
  table.Field("adClaimText", &ChallengeResultScreenLocalization::adClaimText);
  table.Field("adClaimedText", &ChallengeResultScreenLocalization::adClaimedText);
}

// --- the helper ---

void ChallengeResultButtonsModelHelper::Init(int costInTickets) {
  if (!std::exchange(_isInitialized, true)) _costInTickets = costInTickets;
}

void ChallengeResultButtonsModelHelper::InitModel(ChallengeResultButtonsModel& model) {
  // Runs once per reset for two reasons. A second InitAds would wipe isAdSuccessShown after a
  // claim, and it would refill an adsReward that the caller has cleared between InitModel and
  // UpdateModel, as the daily challenge does for a lost lesson.
  if (!std::exchange(_isModelInitialized, true)) InitAds(model);
}

void ChallengeResultButtonsModelHelper::UpdateModel(ChallengeResultButtonsModel& model,
                                                    bool isChallengeActive,
                                                    const ChallengeResultScreenLocalization& localization) {
  InitModel(model);
  UpdateTickets(model);
  model.isChallengeActive = isChallengeActive;
  UpdateAds(model, localization);
}

void ChallengeResultButtonsModelHelper::InitAds(ChallengeResultButtonsModel& model) {
  const schema::TAdsRewardsSettings& settings = *RemotePrefabsManager::Prefabs().adsRewardsSettings;
  model.adsReward = settings.eventRaceRewardItemId;
  model.raceBtnsAdsFadeDelaySeconds = settings.eventRaceBtnsFadeDelaySeconds;
  model.isAdSuccessShown = false;
}

void ChallengeResultButtonsModelHelper::UpdateTickets(ChallengeResultButtonsModel& model) const {
  model.costInTickets = _costInTickets;
  // The balance is read afresh at each update, so tickets gained meanwhile count. An exact match
  // suffices: 2 tickets pay a cost of 2.
  model.isEnoughTickets = Profile::Instance()->Tickets().Current() >= _costInTickets;
}

void ChallengeResultButtonsModelHelper::UpdateAds(ChallengeResultButtonsModel& model,
                                                  const ChallengeResultScreenLocalization& localization) {
  // A claimed ad and a reward that yields no item both end as nullopt, which disables the button.
  // The caption is set first as a fallback; the reward's own text replaces it only if that text
  // has a sprite.
  const std::optional<DropItem> reward =
      model.isAdSuccessShown ? std::nullopt : DropItemsInfo::GetOneDropItemInfo(model.adsReward);
  model.isAdsBtnInteractable = reward.has_value();
  model.adsBtnLabel = model.isAdSuccessShown ? localization.adClaimedText : localization.adClaimText;
  if (!reward) return;
  if (const DropItemsUtils::CountLabel label = DropItemsUtils::TryGetUIStringForDropItem(*reward, true);
      label.hasSprite)
    model.adsBtnLabel = label.text;
}

// --- the view ---

void ChallengeResultButtonsView::Init(std::function<void()> onRestart, std::function<void()> onNext,
                                      WatchAdActionButton::Actions adActions) {
  UIHelper::SetAction(_restartBtn, this, std::move(onRestart));
  UIHelper::SetAction(_nextBtn, this, std::move(onNext));
  _watchAdActionBtn->Init(std::move(adActions));
}

void ChallengeResultButtonsView::Repaint(const ChallengeResultButtonsModel& model) {
  SetActiveSafe(_restartBtn, model.isChallengeActive);
  RepaintTickets(model);
  RepaintWatchAdButton(model);
}

void ChallengeResultButtonsView::RepaintTickets(const ChallengeResultButtonsModel& model) {
  // The colour goes into the text as hex, so an unaffordable cost changes colour inside the same
  // label.
  _ticketsLabel->SetText(model.costInTickets,
                         ToHexRGB(model.isEnoughTickets ? Color() : _notEnoughTicketsColor));
}

void ChallengeResultButtonsView::RepaintWatchAdButton(const ChallengeResultButtonsModel& model) {
  _watchAdActionBtn->Object().SetActive(!model.adsReward.empty());
  _watchAdActionBtn->SetActionButtonLabel(model.adsBtnLabel, false);
  _watchAdActionBtn->SetInteractable(model.isAdsBtnInteractable);
  // After a claim the other buttons are left alone: a delay still running from the first paint may
  // finish and enable them. With no ad to press there is nothing to wait for, so they are enabled
  // at once.
  if (!model.isAdSuccessShown) AnimateNonAdButtonsInteractable(model, !model.isAdsBtnInteractable);
}

// Holds restart and next back once per showing. With a delay of 3, the first paint with a usable
// ad disables both and starts a timer that enables them 3 seconds later. A second call stops that
// timer, finds the flag set and enables them immediately, so a repaint can shorten the wait but
// not restart it.
void ChallengeResultButtonsView::AnimateNonAdButtonsInteractable(const ChallengeResultButtonsModel& model,
                                                                 bool instant) {
  StopNonAdButtonsAnimate();
  const bool holdsBack = !std::exchange(_isNonAdButtonsAnimated, true) && !instant;
  SetNonAdButtonsInteractable(!holdsBack);
  if (holdsBack)
    _nonAdButtonsAnimateTween = CoroutineStarter::InvokeAfterDelay(
        this, float(model.raceBtnsAdsFadeDelaySeconds), [this] { SetNonAdButtonsInteractable(true); });
}

void ChallengeResultButtonsView::SetNonAdButtonsInteractable(bool value) {
  _nextBtn->interactable = value;
  _restartBtn->interactable = value;
}

// The timer is stopped so that it can't fire into the next showing, and the cleared flag lets that
// showing hold the buttons back again.
void ChallengeResultButtonsView::ResetView() {
  _watchAdActionBtn->ResetView();
  StopNonAdButtonsAnimate();
  _isNonAdButtonsAnimated = false;
}

void ChallengeResultButtonsView::Describe(FieldTable& table) {
  table.Field("ticketsLabel", &ChallengeResultButtonsView::_ticketsLabel);
  table.Field("notEnoughTicketsColor", &ChallengeResultButtonsView::_notEnoughTicketsColor);
  table.Field("restartBtn", &ChallengeResultButtonsView::_restartBtn);
  table.Field("nextBtn", &ChallengeResultButtonsView::_nextBtn);
  table.Field("watchAdActionBtn", &ChallengeResultButtonsView::_watchAdActionBtn);
}

}  // namespace zr
