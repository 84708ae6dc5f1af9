#include "ui/screens/events/list/events_list_item.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/pools/scene_object_pool.h"
#include "foundation/saves/local_saves.h"
#include "foundation/time/unbiased_time.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_events_manager.h"
#include "meta/modes/mode_race.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/content/fields.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "schema/rows.h"
#include "schema/types/events.h"
#include "schema/types/events_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/race_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/rules/currencies.h"
#include "services/events/progress/analytic_event_objective.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/screens/screen_controller.h"
#include "ui/screens/events/common/event_goals.h"
#include "ui/screens/events/common/event_images.h"
#include "ui/screens/events/details/event_details_screen.h"
#include "ui/screens/events/list/events_screen.h"
#include "ui/screens/inbox/mailing_screen.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"
#include "ui/widgets/resources/item_movement_launcher.h"

namespace zr {

namespace {

void SetEventsScreenInput(bool accept) {
  if (const Ref<EventsScreen> screen = ScreenController::Instance().GetScreen<EventsScreen>(false))
    screen->SetAcceptInput(accept);
}

bool BelongsToGlobalEvent(const ActiveGameEvent& event) {
  return event.EventPrefab()->globalEvent != schema::UniqueEvent::None;
}

}  // namespace

// --- painting ---

void EventsListItem::Init(GameEventPtr event) {
  if (event->requirePlayChangeAnimationFrom) {
    _gameEvent = event->requirePlayChangeAnimationFrom;
    Repaint();
    StartRoutine(ChangeTo(std::move(event)));
    return;
  }
  _gameEvent = std::move(event);
  Repaint();
  if (BelongsToGlobalEvent(*_gameEvent) && !_gameEvent->IsViewed()) MarkViewed(nullptr, false);
}

Routine EventsListItem::ChangeTo(GameEventPtr event) {
  constexpr float showOldSeconds = 1.2f, dissolveSeconds = 0.1f, emptySeconds = 1;
  co_await Seconds(showOldSeconds);
  _effects->SetTrigger("Dissolve");
  co_await Seconds(dissolveSeconds);
  SetActiveSafe(std::vector{_newEventHolder, _cardHolder}, false);
  co_await Seconds(emptySeconds);
  _effects->SetTrigger("Finished");
  event->requirePlayChangeAnimationFrom = nullptr;
  Init(event);
  _cardHolder->SetActive(true);
}

bool EventsListItem::IsViewed() const {
  return _gameEvent->IsViewed() || BelongsToGlobalEvent(*_gameEvent) ||
         (_gameEvent->EventPrefab()->initialEvent &&
          TutorialProcessor::Utils::IsTutorialFakeEventOpenRewardReceived());
}

void EventsListItem::SetSelected(bool isSelected) {
  _isSelected = isSelected;
  Repaint();
}

void EventsListItem::Repaint() {
  Activate();
  if (!_gameEvent) return;
  UpdateTime();
  UpdateProgress();
  SetTextSafe(_nameLabel, Localize(*_gameEvent->EventPrefab()->nameInGame));

  const bool isViewed = IsViewed(), isWrapped = !isViewed && _gameEvent->IsStarted();
  SetActiveSafe(std::vector<Ref<Component>>{_imageCar, _imageIcon, _imageClass, _imageRibbon}, !isWrapped);
  _campaignTierHolder->SetActive(false);
  if (isWrapped)
    _imageBack->SetAsNew();
  else
    RepaintPictures();
  if (_gameEvent->EventPrefab()->eventType != schema::TGameEventType::Campaign) {
    _timerHolder->SetActive(isViewed);
    _infoHolder->SetActive(isViewed && !_gameEvent->IsChampionship());
  }
  _positionHolder->SetActive(isViewed && _gameEvent->IsChampionship());
  _newEventHolder->SetActive(isWrapped);
}

void EventsListItem::RepaintPictures() {
  const schema::TGameEventPrefab& record = *_gameEvent->EventPrefab();
  const schema::TGameEventType type = record.eventType;
  _imageCar->Repaint(record);
  _imageBack->Repaint(record);
  _imageIcon->Repaint(type);
  _imageRibbon->Repaint(type);
  _imageClass->Repaint(type);
  // A ribbon that has no picture yet shows itself when that arrives.
  SetActiveSafe(_imageRibbon,
                type != schema::TGameEventType::VIPTrial && type != schema::TGameEventType::VIPChampionship);
  _finishedHolder->SetActive(_gameEvent->IsFinished());
  if (type == schema::TGameEventType::Campaign)
    _campaignTierHolder->SetActive(
        EventGoals::PaintTier(*_gameEvent, *_campaignTierImage, *_campaignTierText));
}

void EventsListItem::UpdateTime() {
  constexpr float lockedGray = 0.95f;
  const int now = UnbiasedTime::ToUnixSeconds();
  const auto timerText = [now](const std::string& key, int until) {
    return UITimer::GetText(key, std::chrono::seconds(until - now), true);
  };
  _isGrayed = _gameEvent->StartsAtSeconds() > now;
  _lockedState->SetActive(_isGrayed);
  _grayscale->SetGrayscale(_isGrayed ? lockedGray : 0.0f);
  if (_isGrayed)
    _lockedTimerLabel->text = timerText(_lockedTimerString, _gameEvent->StartsAtSeconds());
  else if (_gameEvent->EndsAtSeconds() < now)
    _championshipIcon->SetActive(false);
  else
    _timerText->text = timerText(_timerString, _gameEvent->EndsAtSeconds());
}

void EventsListItem::UpdateProgress() {
  _championshipIcon->SetActive(_gameEvent->IsChampionship());
  _progressBarContainer->SetActive(!_gameEvent->IsChampionship());
  if (_gameEvent->IsChampionship()) {
    // Who has not raced yet has no place, and "top 0%" would flatter.
    _championshipLabel->text =
        _gameEvent->score == 0 ? Localize("N/A") : Format(Localize(_championshipString), _gameEvent->place);
    return;
  }
  const float progress = _gameEvent->GoalsProgress();
  const int percent = RoundToInt(progress * 100);
  _progressBarGold->fillAmount = _progressBarPink->fillAmount = progress;
  SetActiveSafe(_progressBarPink, progress >= 1);
  SetActiveSafe(_progressBarGold, progress < 1);
  _completedFrame->SetActive(percent > 99 && !_isGrayed);
  _rewardText->text = Format(Localize(_rewardsString), percent);
}

void EventsListItem::OnFrame() {
  _updateElapsedTime += Time::Delta();
  if (_updateElapsedTime <= _updateTimeInterval || !_gameEvent) return;
  _updateElapsedTime = 0;
  UpdateTime();
  PlayRequestedAnimations();
}

void EventsListItem::PlayRequestedAnimations() {
  if (std::exchange(_gameEvent->requirePlayFinishedAnim, false)) _effects->SetTrigger("Finished");
  if (!std::exchange(_gameEvent->requirePlayNewEventAnim, false)) return;
  _effects->SetTrigger("NewEvent");
  auto& stored = LocalSaves::Saves().eventStates.events;
  const auto entry = std::ranges::find(stored, _gameEvent->Id(), &LocalSavesData::EventState::id);
  if (entry == stored.end()) return;
  entry->state = _gameEvent->GetCurrentState();
  LocalSaves::Save();
}

// --- taps ---

void EventsListItem::OnEnabled() {
  _button->interactable = true;
  _button->onClick.Add(this, &EventsListItem::OnClick);
}

void EventsListItem::OnDisabled() {
  if (_button) _button->onClick.Remove(this, &EventsListItem::OnClick);
}

void EventsListItem::Deactivate() {
  if (const Ref<SceneObjectPool> pool = SceneObjectPool::Instance())
    Object().SetParent(pool->Object(), false);
  Object().SetActive(false);
}

void EventsListItem::OnClick() {
  if (_isGrayed) return;
  if (!IsViewed())
    TryCollectViewReward();
  else if (!_gameEvent->IsFinished())
    EventDetailsScreen::Open(_gameEvent);
  else if (mail)
    StartRoutine(DissolveAndOpenMail());
}

Routine EventsListItem::DissolveAndOpenMail() {
  SetEventsScreenInput(false);
  _effects->SetTrigger("Dissolve");
  SetActiveSafe(std::vector{_cardHolder, _infoHolder, _timerHolder, _positionHolder, _finishedHolder,
                            _campaignTierHolder},
                false);
  co_await Seconds(_getFinishedEffectDuration);
  SetEventsScreenInput(true);
  MailingScreen::Open(mail);
}

void EventsListItem::TryCollectViewReward() {
  constexpr float patienceSeconds = 0.5f;
  if (_isGrayed || IsViewed()) return;
  WaitPopupScreen::TimeoutAware(
      [this](std::shared_ptr<WaitPopupScreen::Timeout> wait) {
        SetEventsScreenInput(false);
        MarkViewed(std::move(wait), true);
      },
      patienceSeconds);
}

// The row may be rebuilt before the answer comes, so only the effects depend on this card.
void EventsListItem::MarkViewed(std::shared_ptr<WaitPopupScreen::Timeout> wait, bool flyCurrencies) {
  constexpr auto objective = AnalyticEventObjective::ObjectiveType::ChallengeFirstOpen;
  AnalyticEventObjective::CompleteBefore(objective);
  const auto endWait = [wait] {
    if (wait) wait->Done();
    SetEventsScreenInput(true);
  };
  server::MarkEventViewed({.eventId = _gameEvent->Id()})
      .OnResult([endWait, flyCurrencies, card = Ref(this),
                 event = _gameEvent](const schema::TMarkEventViewedResponse& reply) {
        endWait();
        if (BelongsToGlobalEvent(*event)) return;
        if (card) card->_effects->SetTrigger("Open");
        if (reply.serverProfile) Profile::Instance()->SetServerProfileFromServer(reply.serverProfile);
        GameEventsManager::Instance()->GetEventsFromServer([] {
          if (const auto screen = ScreenController::Instance().GetScreen<EventsScreen>(false))
            screen->Repaint(false);
        });
        // A second tap may have been sent before the card was repainted, and has paid nothing.
        if (card && flyCurrencies && reply.code == schema::TMarkEventViewedCode::ok)
          card->FlyViewReward(event->EventPrefab()->id);
        AnalyticEventObjective::Complete(objective);
      })
      .OnError([endWait](const std::exception& error) {
        endWait();
        LogError("Can't mark the event as viewed: {0}", FailureReason(error));
      });
}

void EventsListItem::FlyViewReward(const std::string& recordId) {
  const auto record =
      FindRow(RemotePrefabsManager::Prefabs().gameEventPrefabs, &schema::TGameEventPrefab::id, recordId);
  if (!record) return;
  const Currencies cash = DropItemsInfo::GetCurrencyDrop(record->rewardsOnView);
  if (cash.glintgold > 0)
    ItemMovementLauncher::Launch<EventsScreen>(Object(), schema::TCashType::Gear, cash.glintgold, {});
  if (cash.vaziruru > 0)
    ItemMovementLauncher::Launch<EventsScreen>(Object(), schema::TCashType::Coin, cash.vaziruru, {});
}

void EventsListItem::Describe(FieldTable& table) {
  using T = EventsListItem;
  table.Field("button", &T::_button).Field("progressBarContainer", &T::_progressBarContainer);
  table.Field("championshipIcon", &T::_championshipIcon).Field("lockedState", &T::_lockedState);
  table.Field("completedFrame", &T::_completedFrame).Field("progressBarGold", &T::_progressBarGold);
  table.Field("progressBarPink", &T::_progressBarPink).Field("campaignTierImage", &T::_campaignTierImage);
  table.Field("rewardText", &T::_rewardText).Field("championshipLabel", &T::_championshipLabel);
  table.Field("timerText", &T::_timerText).Field("lockedTimerLabel", &T::_lockedTimerLabel);
  table.Field("campaignTierText", &T::_campaignTierText).Field("nameLabel", &T::_nameLabel, "none");
  table.Field("rewardsString", &T::_rewardsString).Field("championshipString", &T::_championshipString);
  table.Field("timerString", &T::_timerString).Field("lockedTimerString", &T::_lockedTimerString);
  table.Field("newEventHolder", &T::_newEventHolder).Field("timerHolder", &T::_timerHolder);
  table.Field("infoHolder", &T::_infoHolder).Field("finishedHolder", &T::_finishedHolder);
  table.Field("positionHolder", &T::_positionHolder).Field("cardHolder", &T::_cardHolder);
  table.Field("campaignTierHolder", &T::_campaignTierHolder).Field("effects", &T::_effects);
  table.Field("getFinishedEffectDuration", &T::_getFinishedEffectDuration);
  table.Field("updateTimeInterval", &T::_updateTimeInterval).Field("grayscale", &T::_grayscale);
  table.Field("imageBack", &T::_imageBack).Field("imageCar", &T::_imageCar);
  table.Field("imageIcon", &T::_imageIcon).Field("imageClass", &T::_imageClass);
  table.Field("imageRibbon", &T::_imageRibbon);
}
template struct Registered<EventsListItem>;

}  // namespace zr
