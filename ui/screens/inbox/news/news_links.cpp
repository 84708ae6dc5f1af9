/*
 * Carries out what a tapped link on the news page asks for. OnMessage chooses the action by the
 * link's scheme: a reward is requested from the server and shown once granted, a screen is opened
 * if the player has unlocked it, and web addresses go to the browser, directly or behind the
 * parents' gate. The inbox popup is hidden before a screen of the game is opened, but stays up
 * when the player is only told that a screen is locked.
 */
#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/text/text.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/features/features_locker.h"
#include "meta/seasons/seasons_manager.h"
#include "platform/core/application.h"
#include "platform/core/log.h"
#include "schema/find_record.h"
#include "schema/types/leagues.h"
#include "schema/types/prefabs.h"
#include "server/calls/shop_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/economy/analytic_event_income.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/templates/screen_manifest.h"
#include "ui/screens/challenges/hub/event_hub_screen.h"
#include "ui/screens/events/list/events_screen.h"
#include "ui/screens/first_start/parents_gate_popup.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/inbox/deep_linking.h"
#include "ui/screens/inbox/inbox_popup.h"
#include "ui/screens/inbox/news/news_frame.h"
#include "ui/screens/inbox/news/web_page.h"
#include "ui/screens/race_pass/seasons_screen.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"

// The part of NewsFrame that acts on the page's links. Application::OpenWebPage takes only http and https addresses.
namespace zr {

namespace {

constexpr std::string_view racePass = "Seasons_RacePass";

// Runs after the server has granted the reward, so it only logs and presents it. An id without a
// prefab is logged and nothing is shown; an empty pool still closes the inbox.
void ShowNewsReward(const std::string& id) {
  const auto group =
      FindRecord(RemotePrefabsManager::Prefabs().oneTimeRewards, &schema::TLeagueRewardGroup::id, id);
  if (!group) return LogError("TryGiveOneReward -> prefab for not found::{0}", id);
  InboxPopup::Hide();
  if (group->rewardPool.empty()) return;
  AnalyticEventIncome::LogOnReward(AnalyticEventIncome::SourceType::News, id, group->rewardPool);
  RewardsScreen::Open({.rewards = *group->rewardPool, .rewardType = RewardsScreen::RewardType::Events});
}

// Empty if the screen is open, else what the player has to do first. A locked one would be without the lesson that
// introduces it.
std::string TryUnlock(std::string_view screen) {
  // The prefix covers both EventHub_V2 and EventHub_V3.
  const bool isChallenge = screen.starts_with("EventHub");
  // Whoever has a car of the level needn't wait for the announcement of the challenges.
  if (isChallenge && DailyChallengeManager::ModeCanBeUnlocked()) FeaturesLocker::Unlock(Feature::Events);
  // Screens other than the challenges and the race pass have no lock here, so the messages below
  // need to tell just these two apart.
  const bool isOpen = isChallenge          ? FeaturesLocker::IsUnlocked(Feature::Events)
                      : screen == racePass ? SeasonsManager::IsSeasonActiveAndUnlocked()
                                           : true;
  if (isOpen) return {};
  if (isChallenge)
    return Format(Localize("Bring a car to level {0} to enter the challenges"),
                  DailyChallengeManager::Instance()->carLevelToUnlockMode);
  // The pass can be closed with no races left to count, and the text would then promise it after 0
  // races; the lower bound makes that 1.
  return Format(Localize("Races left until the Race Pass opens: {0}"),
                std::max(SeasonsManager::GetRacesLeftToUnlock(), 1));
}

// The name comes from the page, so it is looked up in the manifest before the controller is asked
// for it. A row that yields no screen counts as not found.
void OpenRegisteredScreen(const std::string& name) {
  const auto isNamed = [&](const ScreenManifest::Row& row) { return row.name == name && row.Screen(); };
  if (std::ranges::any_of(ScreenManifest::Instance().Rows(), isNamed))
    ScreenController::PushScreenAsync(ScreenController::Instance().GetScreenByName(name));
  else
    LogError("Can't find screen with name {0}", name);
}

}  // namespace

// A message with any other scheme is ignored.
void NewsFrame::OnMessage(const WebAddress& message) {
  if (message.scheme == schemaReward) {
    ProcessRewardUrl(message);
  } else if (message.scheme == schemaOpenScreen) {
    ProcessOpenScreenUrl(message);
  } else if (message.scheme == schemaHttp || message.scheme == schemaHttps) {
    InboxPopup::Hide();
    Application::OpenWebPage(message.raw);
  } else if (message.scheme == schemaAgeGate) {
    ProcessAgeGateUrl(message);
  }
}

// A link without an address gives no reward either. Otherwise the address opens at once, without
// waiting for the reward and even if it was received before.
void NewsFrame::ProcessRewardUrl(const WebAddress& message) {
  const auto url = message.args.find("url");
  if (url == message.args.end()) return LogError("URL not found");
  TryGiveOneReward(message.path);
  Application::OpenWebPage(url->second);
}

// The profile is asked again after the delay, by when the answer to an earlier tap may have come.
void NewsFrame::TryGiveOneReward(const std::string& id) {
  constexpr float delay = 1;  // seconds
  // Captures the id by value and reads the profile anew at each call, which is what makes the
  // second check in the delayed function worthwhile.
  const auto isReceived = [id] { return Contains(*Profile::Server().achievementRewardReceived, id); };
  if (isReceived()) return;
  // The wait doesn't run as a routine of the frame, which would be stopped when the frame is
  // disabled.
  CoroutineStarter::InvokeAfterDelay(delay, [id, isReceived] {
    if (isReceived()) return;
    AnalyticEventIncome::BeforeIncome();
    server::AddOneTimeReward(id).OnResult([id] { ShowNewsReward(id); });
  });
}

void NewsFrame::ProcessOpenScreenUrl(const WebAddress& message) {
  const std::string& path = message.path;
  const auto baseId = message.args.find("baseId"), centerOn = message.args.find("centerOn");
  const auto none = message.args.end();
  // The next link may be tapped while the answer to the last one is still shown, so each waits for its turn.
  if (const std::string lock = TryUnlock(path); !lock.empty())
    return NotificationService::Instance()->ShowNews(lock);
  // From here on the inbox is closed, even if the link's argument turns out to name no known car
  // or tab and no screen opens.
  InboxPopup::Hide();

  // The argument is part of the condition, so a link without it falls through to the last branch:
  // ShopScreen_V4 with no centerOn is opened by its name from the manifest.
  if (path == "UpgradeScreen_V4" && baseId != none) {
    if (const auto car = FindMemberIgnoringCase<schema::CarBaseId>(baseId->second)) UpgradeScreen::Open(*car);
  } else if (path == "ShopScreen_V4" && centerOn != none) {
    if (const auto tab = FindMemberIgnoringCase<ShopScreenWithTabs::CenteredOn>(centerOn->second))
      ShopScreenWithTabs::Open(*tab);
  } else if (path == "EventHub_V2" && centerOn != none) {
    EventsScreen::Open(centerOn->second);
  } else if (path == "EventHub_V3") {
    EventHUBScreen::Open();
  } else if (path == racePass) {
    SeasonsScreen::Open(SeasonsScreen::Tab::BattlePass);
  } else {
    OpenRegisteredScreen(path);
  }
}

void NewsFrame::ProcessAgeGateUrl(const WebAddress& message) {
  // The raw link is copied because the gate is answered after this call has returned. Everything
  // behind the first "url=" is taken, so an address with its own parameters stays whole:
  // "url=ADDRESS?a=1&b=2" gives "ADDRESS?a=1&b=2".
  const auto onPassed = [raw = message.raw] {
    constexpr std::string_view key = "url=";
    InboxPopup::Hide();
    const size_t start = raw.find(key);
    if (start == std::string::npos)
      return LogError("NewsFrame: ProcessAgeGateUrl - Incorrect url format({0})", raw);
    Application::OpenWebPage(FixLink(raw.substr(start + key.size())));
  };
  // The frame may be gone by the time this is called, so it is checked first.
  ParentsGatePopup::Open(onPassed, [self = Ref(this)] {
    if (self) self->Reload();
  });
}

std::string NewsFrame::FixLink(std::string link) {
  const std::string lower = ToLower(link);
  const size_t start = lower.find(schemaHttp);
  if (start == std::string::npos) return link;
  const size_t next = start + schemaHttp.size();
  if (lower[next] != ':' && lower[next] != 's') link.insert(next, ":");
  return link;
}

}  // namespace zr
