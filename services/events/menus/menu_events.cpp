/*
 * Turns single actions in the menus into analytics events. Most entries build their event from the
 * arguments and the current screen and send it in the same call. The rating and consent events
 * take two calls: the first opens a pending event with what is known when the window appears, the
 * second adds the answer and sends it, or does nothing if no pending event is found. The social
 * and reset events have no entry to call, as they subscribe to notifications in OnCreated.
 */
#include "services/events/menus/menu_events.h"

#include "foundation/time/calendar.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/types/common.h"
#include "schema/types/mail.h"
#include "services/social/social_network_manager.h"
#include "services/upward/reward_item_facts.h"
#include "services/upward/screen_facts.h"

namespace zr {

// --- element interaction ---

namespace {

// The initializer runs whenever a ScreenClock is made, so assigning an empty value in
// RestartScreenTime sets the clock to the current time.
struct ScreenClock {
  DateTime lastScreenEnterTime = UnbiasedTime::Now();
};

}  // namespace

void AnalyticEventElementInteraction::RestartScreenTime() { WorldState<ScreenClock>() = {}; }

// The result keeps fractions of a second. Before the first RestartScreenTime it counts from the
// moment the clock object was made.
double AnalyticEventElementInteraction::SecondsOnScreen() {
  const DateTime entered = WorldState<ScreenClock>().lastScreenEnterTime;
  return TotalSeconds(UnbiasedTime::Now() - entered);
}

void AnalyticEventElementInteraction::Log(std::string_view elementName) {
  Log(Upward<ScreenFacts>::Get().TopName(), elementName);
}

void AnalyticEventElementInteraction::Log(std::string_view screenName, std::string_view elementName) {
  if (!Instance()) return;
  LogAtOnce("element_interaction", {{"event_end_screen", screenName},
                                    {"time_spent", SecondsOnScreen()},
                                    {"ui_element_name", elementName}});
}

// --- inbox ---

void AnalyticEventInbox::OnReadMailZeroRewards(const schema::Mail& mail,
                                               const std::vector<std::string>& items) {
  if (!Instance()) return;
  if (!items.empty()) return LogError("Can't send event 'inbox' with rewards!");
  Send(mail, items);
}

// The counterpart of OnReadMailZeroRewards: each accepts just its own kind of mail, and a mismatch
// is logged as an error and sends no event.
void AnalyticEventInbox::OnReadMailWithRewards(const schema::Mail& mail,
                                               const std::vector<std::string>& items) {
  if (!Instance()) return;
  if (items.empty()) return LogError("Can't send event 'inbox'. Need rewards!");
  Send(mail, items);
}

// Each item string becomes one object with its type, id and count, so a mail with three items
// sends three entries, and one without rewards an empty list.
void AnalyticEventInbox::Send(const schema::Mail& mail, const std::vector<std::string>& items) {
  Json::Array rewards;
  for (const std::string& text : items) {
    const RewardItemFacts::Item item = Upward<RewardItemFacts>::Get().GetOneDropItemInfo(text);
    rewards.push_back(
        Json::Object{{"reward_type", ToText(item.dropType)}, {"reward_id", item.id}, {"val", item.count}});
  }
  LogAtOnce("inbox", {{"mail_type", ToText(mail.type)},
                      {"create_time", *mail.createdAt},
                      {"read_time", UnbiasedTime::ToUnixSeconds()},
                      {"reward_list", Analytics::JsonArray(std::move(rewards))}});
}

// --- social networks ---

void AnalyticEventSocial::OnCreated() {
  // The inner lambda outlives this call and holds `type` as a view, not a copy. That works because
  // the names passed below are literals; a string built at run time would be gone when the handler
  // runs.
  auto reporter = [](std::string_view type) {
    return [type](const schema::TSocialNetwork& network) {
      LogAtOnce("social", {{"event_type", type}, {"social_network", ToText(network.type)}});
    };
  };
  SocialNetworkManager::onLogin.Add(this, reporter("login"));
  SocialNetworkManager::onLogout.Add(this, reporter("logout"));
}

// --- rating ---

void AnalyticEventRate::CompleteBefore(ShowReason reason) {
  // The reason is both a field of the event and the key of the pending one, so windows shown for
  // different reasons don't mix. Complete must get the same reason: an Offer window can't be
  // finished as Race.
  if (!Instance()) return;
  const std::string key = ToText(reason);
  Instance()->FillBeforeAndGetEventParams(key).Set("reason", key);
  Instance()->Cache(key).SaveStartTime();
}

void AnalyticEventRate::Complete(ShowReason reason, ShowResult result) {
  if (!Instance()) return;
  const std::string key = ToText(reason);
  std::optional<Json> event = Instance()->TryFillCompleteAndGetEventParams(key);
  if (!event) return;
  event->Set("result", ToText(result));
  // Uses the start time that CompleteBefore saved under the same key.
  Instance()->Cache(key).FillTimeSpent(*event);
  Instance()->LogEvent("rate_us", *event, key);
}

// --- notifications ---

void AnalyticEventNotifications::Notification(NotificationType type, int id, bool accepted,
                                              std::string_view name) {
  if (!Instance()) return;
  LogAtOnce("notifications", {{"type", ToText(type)},
                              {"id", std::to_string(id)},
                              {"action", accepted ? "accept" : "send"},
                              {"name", name}});
}

// --- consent ---

void AnalyticEventCCPA::OnBeforeSelectGdpr() {
  // The location is noted when the popup asks, and it is the name below the top one. By the time
  // of the answer the screens may have changed.
  if (Instance())
    Instance()->FillBeforeAndGetEventParams().Set("location", Upward<ScreenFacts>::Get().UnderTopName());
}

void AnalyticEventCCPA::OnSelectGdprConsent(schema::TBoolWithNone consent) {
  if (!Instance()) return;
  std::optional<Json> event = Instance()->TryFillCompleteAndGetEventParams();
  if (!event) return;
  using enum schema::TBoolWithNone;
  // An answer that is neither True nor False is still sent, with an empty status.
  event->Set("status", consent == True ? "tailored_ads" : consent == False ? "non_tailored_ads" : "");
  Instance()->LogEvent("ccpa_setting", *event);
}

// --- erasing the account ---

void AnalyticEventProgressionReset::OnCreated() {
  // The belongings are collected inside the handler, at the moment the notification is raised;
  // collected after the erase they would no longer show what was lost. No Instance() check is
  // needed, since the component itself subscribes.
  onProgressReset.Add(this, [] {
    Json fields;
    FillBelongings(fields);
    LogAtOnce("progression_reset", fields.Members());
  });
}

// --- offer wall ---

void AnalyticEventOfferWall::OfferWallOpen() {
  if (Instance()) Analytics::LogEvent("tapjoy_open");
}

// Mails of other types are ignored, so a caller may pass any claimed mail.
void AnalyticEventOfferWall::OnAttachmentClaim(const schema::Mail& mail) {
  if (Instance() && mail.type == schema::MailType::TapjoyRewards) Analytics::LogEvent("tapjoy_reward");
}

// These explicit instantiations compile the members of Registered for each event class here,
// although nothing else in the file refers to them. A new event class needs its own line.
template struct Registered<AnalyticEventElementInteraction>;
template struct Registered<AnalyticEventInbox>;
template struct Registered<AnalyticEventSocial>;
template struct Registered<AnalyticEventRate>;
template struct Registered<AnalyticEventNotifications>;
template struct Registered<AnalyticEventCCPA>;
template struct Registered<AnalyticEventProgressionReset>;
template struct Registered<AnalyticEventOfferWall>;

}  // namespace zr
