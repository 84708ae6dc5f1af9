/*
 * Paints an event's daily gift and claims it from the server. While enabled, the shared base
 * reacts to profile updates and to midnight by calling UpdateReward, where the derived widget
 * finds its item and passes it to Paint. A tap goes to OnCollect, which disables the button, sends
 * the request, congratulates on an ok reply and calls UpdateReward on completion. The global
 * event's widget claims the gift it painted last, while the seasonal one works out its place from
 * an index in the client profile and a claim time in the server profile.
 */
#include "ui/screens/global_events/widgets/event_daily_rewards.h"

#include "foundation/time/calendar.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "schema/enumerations/rpc.h"
#include "schema/types/global_events.h"
#include "schema/types/global_events_calls.h"
#include "schema/types/prefabs.h"
#include "schema/types/seasonal_event.h"
#include "schema/types/seasonal_event_calls.h"
#include "server/calls/event_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/behind_wait_popup.h"
#include "server/profile/profile.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/resources/resource_icons.h"

namespace zr {

template struct Registered<UIGlobalEventDailyReward>;
template struct Registered<HalloweenHomeDaily>;

void EventDailyReward::OnCreated() { collectBtn->onClick.Add(this, &EventDailyReward::OnCollect); }

// UpdateReward comes last because it may deactivate the object: by then the subscription exists,
// so OnDisabled has something to remove.
void EventDailyReward::OnEnabled() {
  Profile::onProfileUpdate.Add(this, &EventDailyReward::UpdateReward);
  StartRoutine(UpdateAtMidnight());
  UpdateReward();  // may hide it
}

Routine EventDailyReward::UpdateAtMidnight() {
  for (;;) {
    // The extra second puts the wake-up past midnight, when a comparison of days sees the new one:
    // at 23:59:50 the wait is 10 + 1 = 11 seconds. It is computed anew on each round, so errors do
    // not add up.
    co_await RealSeconds(float(TotalSeconds(GetTimeToMidnight())) + 1);
    UpdateReward();
  }
}

void EventDailyReward::OnDisabled() {
  Profile::onProfileUpdate.Remove(this, &EventDailyReward::UpdateReward);
}

// The whole look follows from canCollect: when it is false the button is dead, the picture grey,
// the active objects hidden and the text the collected one.
void EventDailyReward::Paint(const std::string& item, bool canCollect) {
  collectBtn->interactable = canCollect;
  SetActiveSafe(iconReward, !item.empty());
  iconReward->Set(item);
  grayscale->SetGrayscale(canCollect ? 0.0f : 1.0f);
  SetActiveSafe(activeObjects, canCollect);
  SetTextSafe(_textBtn, Localize(canCollect ? _collectText : _collectedText));
}

// Being static, it needs no living widget, only the list of rewards, which it takes over.
void EventDailyReward::Congratulate(std::vector<std::string> rewards) {
  RewardsScreen::Open({.rewards = std::move(rewards), .rewardType = RewardsScreen::RewardType::Congrats});
  AnalyticEventContentUnlock::SpecialEvent::Global::MainScreenRewardPickUp();
}

void EventDailyReward::Describe(FieldTable& table) {
  table.Field("iconReward", &EventDailyReward::iconReward);
  table.Field("collectBtn", &EventDailyReward::collectBtn);
  table.Field("grayscale", &EventDailyReward::grayscale);
  table.Field("activeObjects", &EventDailyReward::activeObjects);
  table.Field("textBtn", &EventDailyReward::_textBtn, "none");
  table.Field("collectText", &EventDailyReward::_collectText);
  table.Field("collectedText", &EventDailyReward::_collectedText);
}

// --- the global event's ---

void UIGlobalEventDailyReward::UpdateReward() {
  const Ref<UniqueGlobalEvent> event = GlobalEventManager::GlobalEvents().FirstActiveEvent();
  // Kept for OnCollect, which sends this gift's id and event. The object is hidden when there is
  // no gift, so a tap finds one here.
  _dailyReward = event ? event->DailyReward() : nullptr;
  if (!_dailyReward) return Object().SetActive(false);
  // Only the first reward becomes the icon, while the congratulation lists them all: a gift of
  // three items shows one here and three there. A gift without rewards is painted with no icon.
  Paint(_dailyReward->rewards.empty() ? std::string() : _dailyReward->rewards[0],
        event->CanCollectDailyReward());
}

void UIGlobalEventDailyReward::OnCollect() {
  // Blocks a second tap until the next repaint sets the button from the event's state.
  collectBtn->interactable = false;
  AnalyticEventContentUnlock::SpecialEvent::Global::BeforePickUp();
  // The reply handler holds its own pointer to the gift, since a profile update may put another
  // one into _dailyReward before the answer comes.
  BehindWaitPopup(server::GEReward({.id = _dailyReward->id, .event = _dailyReward->event}))
      .OnResult(this,
                [item = _dailyReward](const schema::TGERewardResponse& reply) {
                  // Other codes bring no congratulation, but the repaint on completion still shows
                  // the state the event is in now.
                  if (reply.code == schema::TGERewardResponseCode::ok) Congratulate(item->rewards);
                })
      .OnComplete(this, [this] { UpdateReward(); });
}

// --- the seasonal event's ---

int HalloweenHomeDaily::GetRewardIdx() {
  // Steps to the following place and wraps at the end: with 7 rewards, a last index of 5 gives 6,
  // and 6 gives 7, which is outside and becomes 0. A list that has become shorter than the stored
  // place also restarts at 0, and an empty list gives 0, for which GetReward returns an empty
  // string.
  const int next = Profile::Client().halloweenData->lastDailyRewardIdx + 1;
  return next < std::ssize(*RemotePrefabsManager::Prefabs().halloweenSettings->dailyRewards) ? next : 0;
}

std::string HalloweenHomeDaily::GetReward(int index) {
  const std::vector<std::string>& cycle = RemotePrefabsManager::Prefabs().halloweenSettings->dailyRewards;
  // The signed size lets a negative index be compared correctly and end up as an empty string.
  return index >= 0 && index < std::ssize(cycle) ? cycle[index] : std::string();
}

std::string HalloweenHomeDaily::GetCollectedReward() {
  // If the list has shrunk below the stored place, this is empty and Paint hides the icon.
  return GetReward(Profile::Client().halloweenData->lastDailyRewardIdx);
}

bool HalloweenHomeDaily::CanCollect() {
  const DateTime claimed =
      FromUnixTimeStampSeconds(Profile::Server().halloweenInfo->lastDailyRewardTimestampSec);
  // Calendar days are compared, not 24 hours: a gift claimed at 23:50 is followed by the next one
  // ten minutes later. A clock that stands before the day of the claim gives false, and so does an
  // empty list.
  return !GetReward().empty() && StartOfDay(UnbiasedTime::Now()) > StartOfDay(claimed);
}

void HalloweenHomeDaily::OnCollect() {
  collectBtn->interactable = false;
  AnalyticEventContentUnlock::SpecialEvent::Global::BeforePickUp();
  // The index is taken when the request leaves, so the place that is saved and the reward that is
  // shown belong to this tap. Asking GetRewardIdx again after the edit would give the following
  // day's gift.
  server::HalloweenGetDailyReward()
      .OnResult(
          [index = GetRewardIdx(), self = Ref(this)](const schema::THalloweenDailyRewardResponse& reply) {
            // The cycle moves on even if the screen has gone meanwhile, or if this day's reward was collected on another
            // device or by a request whose answer got lost.
            Profile::Client().halloweenData.Edit().lastDailyRewardIdx = index;
            Profile::Instance()->SaveProfile();
            // The place was stored whatever the code says; only the congratulation needs an ok and
            // a living widget.
            if (self && reply.code == schema::THalloweenDailyRewardResponseCode::ok)
              Congratulate({GetReward(index)});
          })
      .OnError([](const std::exception& error) {
        // An error that is no refusal by the server gives null here and is logged as a technical
        // one. The stored index stays as it was, so the next try is for the same gift.
        const schema::TRpcException* refusal = RefusalOf(error);
        LogError("Error HalloweenHomeDaily OnCollect: {0}, {1}!",
                 refusal ? *refusal->errorCode : schema::TRpcErrorCode::TECHNICAL_ERROR, error.what());
      })
      .OnComplete(this, [this] { UpdateReward(); });
}

}  // namespace zr
