/*
 * Shows what a league race has brought and leads the player on to the next race, the league's
 * page, the trophy road or the purchase of lost trophies. Open puts the mail and the starting
 * trophies into a shared record, and OnShow paints from it; a later league status repaints only
 * the header, the road and the bottom bar. Play again and the add button leave through AnimateOut,
 * which blocks a second start until ComeBack or OnShow lifts the block. With a mail, the next race
 * starts only after the server has marked it as read.
 */
#include "ui/screens/league_results/reward/league_reward_screen.h"

#include <algorithm>

#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/time/late_callback.h"
#include "meta/leagues/league_manager.h"
#include "meta/leagues/trophy_road.h"
#include "meta/lootboxes/lootbox_status.h"
#include "meta/mail/inbox_manager.h"
#include "meta/registry/player_stats_service.h"
#include "meta/registry/services_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/rewards_manager.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/animation/animator.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/find_record.h"
#include "schema/types/groups.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/lootboxes.h"
#include "schema/types/mail.h"
#include "schema/types/mail_calls.h"
#include "schema/types/prefabs.h"
#include "schema/types/progress_calls.h"
#include "server/calls/league_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/behind_wait_popup.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "server/upward/reward_screens.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/league_results/reward/league_reward_bars.h"
#include "ui/screens/league_results/reward/reward_trophy_road.h"
#include "ui/screens/league_results/reward/save_trophies_screen.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/screens/leagues/party/league_group_play.h"
#include "ui/screens/leagues/party/result_screen_friend_ready_card.h"
#include "ui/screens/race_entry/no_free_slot_popups.h"
#include "ui/screens/shop/boosters/boosters_helper.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/upward/lootbox_screens.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<LeaguesRewardScreen_V2>;

namespace {

// From one Open to the next.
struct LeagueRaceReward {
  // Null after the first league race, so the ways out check it before they claim anything.
  std::shared_ptr<schema::Mail> mail;
  bool afterRaceOpen = false;  // until the player goes on to the next race
  bool isBoxAnnounced = false;
  // Where the road's next animation begins. RepaintTrophyRoad moves it on to the count it has just
  // painted.
  int trophyRoadStartCups = 0;
  // Empty until RepaintLootbox has shown a box; OnInfo reads it.
  std::string lootboxId = {};
  bool lootboxPickedUp = false;
};

// The record lives outside the screen, so static methods such as OnInfo and SetLootboxPickedUp can
// reach it without an instance.
LeagueRaceReward& ShownReward() { return WorldState<LeagueRaceReward>(); }
// Of one who is left alone, nobody is to be waited for.
bool IsInParty() { return LeagueGroupPlay::HaveEnoughPlayersForGame(); }

// Only the first item id is looked up as a box. An empty list gives null, which callers take as a
// race without a box.
std::shared_ptr<schema::TLootbox> LootboxOf(const schema::Mail& mail) {
  if (mail.attachment->itemIds.empty()) return nullptr;
  return FindRecord(RemotePrefabsManager::Prefabs().lootboxTemplates, &schema::TLootbox::boxId,
                    mail.attachment->itemIds->front());
}

// What the race pays beside the box.
std::string GearsText(const schema::Mail& mail) {
  // The gears are counted over all attached items, unlike the box, and none gives an empty text
  // instead of a zero.
  const int gears =
      DropItemsInfo::GetCurrencyDrop(mail.attachment->itemIds).GetByCashType(schema::TCashType::Gear);
  return gears > 0 ? UIFontSprite::CurrencyString("Gear", gears) : std::string();
}

// The shown prize takes its slot only when the next race begins.
bool HasSlotForNextBox() {
  // With three of four slots filled and a box still to come, 3 + 1 < 4 is false and there is no
  // room. Without a box, 3 + 0 < 4 is true.
  const LeagueRaceReward& reward = ShownReward();
  const bool needsSlot = reward.afterRaceOpen && reward.mail && LootboxOf(*reward.mail);
  return LootboxStatus::GetFilledSlotsCount() + int(needsSlot) < LootboxStatus::GetMaxAvailableSlotsCount();
}

}  // namespace

Ref<LeaguesRewardScreen_V2> LeaguesRewardScreen_V2::Open(std::shared_ptr<schema::Mail> mail) {
  // The race may have begun in an earlier run of the game, and the ways on need one that is chosen.
  if (LeagueSlotManager& slots = LeagueManager::Instance()->GetLeagueSlotManager(); !slots.IsSlotSelected())
    slots.SelectSlot(1);
  // The whole record is replaced, so the box's id and both of its flags fall back to their
  // defaults for the new race. This has to come before the screen opens, because painting reads
  // the record.
  ShownReward() = {.mail = std::move(mail),
                   .afterRaceOpen = true,
                   .trophyRoadStartCups = LeagueManager::Instance()->LeagueRaceStartTrophies()};
  return SimpleScreen::Open();
}

bool LeaguesRewardScreen_V2::LootboxPickedUp() { return ShownReward().lootboxPickedUp; }
void LeaguesRewardScreen_V2::SetLootboxPickedUp(bool isPickedUp) {
  ShownReward().lootboxPickedUp = isPickedUp;
}

// Party changes are listened to only if there is a party at this moment. The handlers added here
// are removed in OnDisabled.
void LeaguesRewardScreen_V2::OnEnabled() {
  RaceResultScreen::OnEnabled();
  UIHelper::SetAction(_btnPlayAgain, this, [this] { PlayAgainPressed(); });
  UIHelper::SetAction(_btnNext, this, [this] { Next(); });
  UIHelper::SetAction(_btnAdd, this, [this] { ShowMeOrTrophyRoad(); });
  UIHelper::SetAction(_btnInfo, this, OnInfo);
  LeagueManager::onUpdateLeagueStatus.Add(this, &LeaguesRewardScreen_V2::OnUpdateLeagueStatus);
  NetworkServiceManager::onNewMail.Add(this, &LeaguesRewardScreen_V2::OnNewMail);
  _btnPlayAgain->interactable = true;
  // A flag left over from an earlier stay would make OnShow return without painting.
  _isTakingReward = false;
  if (!IsInParty()) return;
  FriendGroup::onChanged.Add(this, &LeaguesRewardScreen_V2::RepaintFriendsStatus);
  // Whoever was cut off from his race opens its reward in the garage, and the party takes him for a visitor of its menus.
  FriendGroup& party = *FriendGroup::Instance();
  using enum schema::TGroupPlayerReadyState;
  // A player who is ready already keeps that state; setting result_screen again would withdraw it.
  if (const FriendGroup::Member me = party.GetMyInfo(); me && me->state != result_screen_ready)
    party.SetReady(result_screen);
}

// The party handler is removed without asking IsInParty, because the party may have ended since
// OnEnabled added it.
void LeaguesRewardScreen_V2::OnDisabled() {
  RaceResultScreen::OnDisabled();
  LeagueManager::onUpdateLeagueStatus.Remove(this, &LeaguesRewardScreen_V2::OnUpdateLeagueStatus);
  NetworkServiceManager::onNewMail.Remove(this, &LeaguesRewardScreen_V2::OnNewMail);
  FriendGroup::onChanged.Remove(this, &LeaguesRewardScreen_V2::RepaintFriendsStatus);
}

void LeaguesRewardScreen_V2::OnFrame() {
  // The count is set to 0 within the call, so the bar is repainted once when the time runs out and
  // not in each frame after that. A pointer to the trophy road stays.
  if (_trophiesRecoverCount > 0 && !LeagueManager::CanRestoreTrophies())
    _bottom->Reapint(false, _trophiesRecoverCount = 0, _gotoProfile);
}

// An earlier race, which the player has left, may end only now.
void LeaguesRewardScreen_V2::OnNewMail(schema::Mail& mail) {
  if (mail.type != schema::MailType::OnlineRaceReward) return;
  InboxManager::Utils::GetOnlineRaceReward().OnResult(this, [](const schema::TUnreadMailResponse& reply) {
    // The profile goes in before the status is refreshed. A status update repaints the bottom bar,
    // which reads lastTrophyChange from the profile and would otherwise still count the earlier
    // race.
    if (reply.serverProfile) Profile::Instance()->SetServerProfileFromServer(reply.serverProfile);
    LeagueManager::Instance()->UpdateStatus();
  });
}

void LeaguesRewardScreen_V2::OnShow() {
  constexpr float patience = 5;  // seconds
  // Only the wait popup has gone. Shown anew, it would start the party's next race twice.
  if (_isTakingReward) return;
  // Showing the screen ends any departure that was under way, so its buttons can start a new one.
  _isLeaving = false;
  _animator->SetTrigger("in");
  Repaint();
  const auto hideWaitPopup = [] {
    if (WaitPopupScreen::InStack()) WaitPopupScreen::Hide();
  };
  // Repaint has just hidden the canvas for its layout, so the wait popup covers the screen until
  // the canvas is back and nothing is being repainted. After five seconds the popup goes in any
  // case. The check of self keeps the condition from touching a screen that is gone.
  CoroutineStarter::WaitForCondition(
      [self = Ref(this)] { return self && self->EnableCanvas() && !self->IsRepaint(); }, hideWaitPopup,
      patience, hideWaitPopup);
}

// --- painting ---

void LeaguesRewardScreen_V2::Repaint() {
  // The first league race is left to RepaintTutorial, since it has no mail and would end in the
  // error below.
  if (TutorialProcessor::Utils::IsFirstLeagueRace()) return;
  if (LeagueManager::Instance()->IsTutorial()) SetActiveSafe(_btnPlayAgain, false);
  SetActiveSafe(_boosterHolder, false);
  SetActiveSafe(_btnInfo, false);
  // Trophies and party are painted before the mail is checked, so they appear even without one;
  // gears and box need it. If the whole party is ready, RepaintFriendsStatus may already start the
  // next race from here.
  RepaintCurrentStatus();
  RepaintFriendsStatus();
  if (!ShownReward().mail) return LogError("Race finish mail is null");
  HideUntilLaidOut();
  _gearsLabel->text = GearsText(*ShownReward().mail);
  RepaintMVPContainerOrInfo();
}

void LeaguesRewardScreen_V2::RepaintTutorial(bool isMvp) {
  // From 0 the road runs through all the trophies the player has after the first race.
  ShownReward().trophyRoadStartCups = 0;
  SetActiveSafe(std::vector<Ref<Component>>{_btnAdd, _addButtonLabel}, false);
  SetActiveSafe(_btnInfo, false);  // without a mail there is no box to tell about
  SetActiveSafe(_boosterHolder, false);
  RepaintCurrentStatus();
  RepaintFriendsStatus();
  HideUntilLaidOut();
  SetActiveSafe(std::vector{_winOrBecomeMVPContainer, _nomoreEmptySlots}, false);
  // No mail names the box here, so its icon is taken from the first slot.
  ShowLootbox(LootboxStatus::LootboxIconAt(0), isMvp);
  LeagueScreenV4::SetHasNewLootbox(true);
}

// The canvas is off while the new contents find their places, so no half-arranged page is seen.
// OnShow waits for it to come back.
void LeaguesRewardScreen_V2::HideUntilLaidOut() {
  constexpr float layoutTime = 0.1f;  // seconds
  SetEnableCanvas(false);
  CoroutineStarter::InvokeAfterDelay(this, layoutTime, [this] { SetEnableCanvas(true); });
}

void LeaguesRewardScreen_V2::RepaintCurrentStatus() {
  if (const auto status = LeagueManager::Instance()->LeagueStatus()) RepaintLeagueStatus(*status);
}

// The result is the difference between the trophies now and those at the race's start, not a
// number from the mail. A start of 500 and a current 470 give -30; if the status later returns to
// 500, the same race shows 0 and the bottom bar may point to the road.
void LeaguesRewardScreen_V2::RepaintLeagueStatus(const schema::TLeagueStatusResponse& status) {
  const int current = CapAmount(status.trophies);
  const int delta = current - LeagueManager::Instance()->LeagueRaceStartTrophies();
  RepaintHeader(delta);
  RepaintTrophyRoad(current);
  RepaintBottom(delta);
}

void LeaguesRewardScreen_V2::RepaintHeader(int delta) { _header->Repaint(delta, _isTrophiesRecovered); }

void LeaguesRewardScreen_V2::RepaintTrophyRoad(int currentCups) {
  // The exchange hands over the old start and stores the new count. With 500 at the start and 530
  // now, the first paint runs from 500 to 530 and a repeated one stands at 530.
  _trophyRoad->RepaintTrophyRoad(std::exchange(ShownReward().trophyRoadStartCups, currentCups), currentCups,
                                 _isTrophiesRecovered);
}

void LeaguesRewardScreen_V2::RepaintBottom(int delta) {
  // The game server gives back what the last race has cost, and once. Another one may have ended since this one began.
  const int lost = -int(*Profile::Server().league->lastTrophyChange);
  // A last change of -30 gives 30 to recover; a gain of 12 gives -12, which max turns into 0. Once
  // the time for restoring is over the count is 0 as well, and OnFrame has nothing left to watch.
  _trophiesRecoverCount = LeagueManager::CanRestoreTrophies() ? std::max(0, lost) : 0;
  // The road is offered only if the race has cost nothing, so it doesn't push aside the offer to
  // recover a loss.
  _gotoProfile = delta >= 0 && Roadmap::CanCollectAnyReward(true);
  _bottom->Reapint(delta < 0 && !_isTrophiesRecovered, _trophiesRecoverCount, _gotoProfile);
}

void LeaguesRewardScreen_V2::RepaintMVPContainerOrInfo() {
  const auto& status = LeagueManager::Instance()->LeagueStatus();
  const bool hasGained = status && status->trophies > ShownReward().trophyRoadStartCups;
  const std::shared_ptr<schema::TLootbox> lootbox = LootboxOf(*ShownReward().mail);
  // Both are hidden first, and ShowLootbox brings them back only for a race with a box. The mail
  // must not be null here; Repaint has checked it.
  SetActiveSafe(std::vector{_lootboxContainer, _rewardsLabel}, false);
  _winOrBecomeMVPContainer->SetActive(!lootbox && !hasGained);
  // The prize that was opened at once needs none.
  _nomoreEmptySlots->SetActive(!LootboxStatus::HasFreeSlots() && !ShownReward().lootboxPickedUp);
  if (lootbox) RepaintLootbox(lootbox);
}

void LeaguesRewardScreen_V2::RepaintLootbox(const std::shared_ptr<schema::TLootbox>& lootbox) {
  LeagueRaceReward& reward = ShownReward();
  reward.lootboxId = lootbox->boxId;
  ShowLootbox(lootbox->iconId, RewardsManager::IsMvp(lootbox->boxId));
  SetActiveSafe(_btnInfo, true);
  CoroutineStarter::InvokeAfterDelay(this, _lootboxAnimDelay, [this] { _lootboxAnimation->Play(); });

  // Opening at once is offered only while it can still save the box: the race has just ended, the
  // box isn't opened yet, no slot is empty, and the auxiliary slot holds this very type.
  const bool offersToOpen = reward.afterRaceOpen && !reward.lootboxPickedUp &&
                            !LootboxStatus::HasLootboxWithState(LootboxStatus::State::Empty) &&
                            Profile::Server().lootboxInventory->auxiliarySlot->type == lootbox->boxId;
  // The exchange lets this run once for each Open, so a repaint doesn't set the mark again after
  // the league's screen has dealt with it. A box that can be opened right here isn't marked as
  // new.
  if (!std::exchange(reward.isBoxAnnounced, true)) LeagueScreenV4::SetHasNewLootbox(!offersToOpen);
  SetActiveSafe(_openNowButton, offersToOpen);
  _openNowText->SetActive(offersToOpen);
  _openedMark->SetActive(reward.lootboxPickedUp);
  // The handler holds its own share of the box's record, so the record outlives this call.
  UIHelper::SetAction(_openNowButton, this, [lootbox] { OnOpenNow(lootbox); });

  using Rules = BoostersHelper::BoosterManager;
  SetActiveSafe(_boosterHolder, Rules::IsBoosterActivated(schema::BoosterType::Vaziruru) ||
                                    Rules::IsBoosterCanBePurchased(schema::BoosterType::Vaziruru));
}

// Needs just an icon and a flag, because the tutorial has no box record to pass. The icon arrives
// later than the rest.
void LeaguesRewardScreen_V2::ShowLootbox(const std::string& iconId, bool isMvp) {
  SetActiveSafe(std::vector{_lootboxContainer, _rewardsLabel}, true);
  IconManager::GetLootboxIconAsync(iconId, IconInto(_lootboxIcon));
  _mvpIcon->SetActive(isMvp);
}

// Runs at each paint and at each change of the party. Besides the cards it decides which buttons
// work, and it is the place where a party's next race begins.
void LeaguesRewardScreen_V2::RepaintFriendsStatus() {
  using enum schema::TGroupPlayerReadyState;
  FriendGroup& party = *FriendGroup::Instance();
  if (!IsInParty()) {
    _btnPlayAgain->interactable = _btnAdd->interactable = true;  // the party may just have ended
    return SetActiveSafe(_friendsReadyState, false);
  }
  // Further changes may arrive while the screen is leaving; AnimateOut then ignores the repeated
  // call.
  if (party.ReadyToRestartMatch()) return PlayAgain();

  const std::vector<FriendGroup::Slot> slots = party.GetSlots();
  // Cards beyond the party's slots get a default slot, so they don't keep a friend who has left.
  for (size_t i = 0; i < _friendsReadyState.size(); i++)
    _friendsReadyState[i]->Repaint(i < slots.size() ? slots[i] : FriendGroup::Slot());
  const FriendGroup::Member me = party.GetMyInfo();
  // Looks for a friend who can't answer from where he is. Slots without a player and the player's
  // own are passed over. A friend on the result screen or already ready doesn't hold up the
  // button, but one in some other state, apart from the league screen, does.
  const bool isFriendAway = std::ranges::any_of(slots, [&me](const FriendGroup::Slot& slot) {
    if (slot.type != FriendGroup::Slot::Type::PlayerInfo || (me && slot.playerInfo->playerId == me->playerId))
      return false;
    const schema::TGroupPlayerReadyState state = slot.playerInfo->state;
    // A friend who is on the league screen already can get ready there.
    return !FriendGroup::IsReady(state) && state != result_screen && state != league_screen;
  });
  // Lost trophies come back only for some minutes, whatever a friend does.
  _btnAdd->interactable = !me || me->state != result_screen_ready;
  // Locked once the player is ready, and also while a friend is away.
  _btnPlayAgain->interactable = _btnAdd->interactable && !isFriendAway;
}

// --- leaving ---

void LeaguesRewardScreen_V2::AnimateOut(std::function<void()> then) {
  if (std::exchange(_isLeaving, true)) return;
  SetAcceptInput(false);
  _animator->SetTrigger("out");
  CoroutineStarter::InvokeAfterDelay(this, _exitAnimDuration, std::move(then));
}

void LeaguesRewardScreen_V2::ComeBack() {
  _isLeaving = false;
  _animator->SetTrigger("in");
  SetAcceptInput(true);
}

// In a party the press only reports this player as ready. The race starts from
// RepaintFriendsStatus when the whole party is.
void LeaguesRewardScreen_V2::PlayAgainPressed() {
  IsInParty() ? FriendGroup::Instance()->SetReady(schema::TGroupPlayerReadyState::result_screen_ready)
              : PlayAgain();
}

void LeaguesRewardScreen_V2::PlayAgain() {
  AnimateOut([this] {
    // The order matters, as the flag is touched only when a player without a party has no slot.
    // The first such try finds false, sets it and shows the popup; the next finds true and starts
    // the race despite the full slots.
    if (HasSlotForNextBox() || IsInParty() ||
        std::exchange(ServicesManager::GetPlayerStatsService()->isRaceRestarted, true))
      return StartNextRace();
    // Input has to be back before the popup opens, or the screen would stay locked once it closes.
    ComeBack();
    NoFreeSlotBeforeRacePopup::Show();
  });
}

// Claims the race's mail and then goes to the match. The start is kept in a lambda because it runs
// either at once, without a mail, or after the server's answer.
void LeaguesRewardScreen_V2::StartNextRace() {
  const auto start = [this] {
    SetAcceptInput(false);  // a wait popup that has closed above has given it back
    LeagueScreenV4::GoToMatch(IsInParty());
    // The next page needs some frames to cover this one, which would flash up once more. It comes back if no race starts.
    constexpr float coverSeconds = 0.5f;
    CoroutineStarter::InvokeAfterDelay(this, coverSeconds, [this] {
      if (!_isLeaving) return;  // it has been shown again meanwhile
      ComeBack();
      // In a party the block in AnimateOut thus stays until the screen is shown again, while Next
      // doesn't pass through it and still works.
      _isLeaving = IsInParty();  // every further change of the party would start it again
    });
  };
  ShownReward().afterRaceOpen = false;
  if (!ShownReward().mail) return start();
  // Has to be set before the wait popup opens, since its closing shows this screen again.
  _isTakingReward = true;
  // On failure no race starts. A party member first takes back his readiness, or the party would
  // still count as ready; ComeBack follows, so a change reported during that step still finds the
  // block in place. The flag is cleared after success and failure alike.
  BehindWaitPopup(InboxManager::Utils::MarkMailAsRead(ShownReward().mail->id))
      .OnResult(this, start)
      .OnError(this,
               [this](const std::exception& error) {
                 LogError("{0}", error.what());
                 if (IsInParty())
                   FriendGroup::Instance()->SetReady(schema::TGroupPlayerReadyState::result_screen);
                 ComeBack();
               })
      .OnComplete(this, [this] { _isTakingReward = false; });
}

// Also what the back key does. The tutorial and a race without a mail leave at once; otherwise the
// screen is left only after the mail is marked as read. On failure the popup goes and the player
// stays, free to press again.
void LeaguesRewardScreen_V2::Next() {
  if (LeagueManager::Instance()->IsTutorial()) {
    // No wait popup covers the tutorial's way out, so the button itself is locked against a second
    // press.
    _btnNext->interactable = false;
    return LeaveForGarage();
  }
  if (!ShownReward().mail) return LeaveForGarage("LeagueScreenV4");
  WaitPopupScreen::Open(false);
  InboxManager::Utils::MarkMailAsRead(ShownReward().mail->id)
      .OnResult(this, [this] { LeaveForGarage("LeagueScreenV4"); })
      .OnError(this, [](const std::exception& error) {
        WaitPopupScreen::Hide();
        LogError("{0}", error.what());
      });
}

void LeaguesRewardScreen_V2::ShowMeOrTrophyRoad() {
  // Whoever follows the road's "A reward is waiting for you!" doesn't mean to give up the box.
  if (_gotoProfile && _openNowButton->Object().IsActiveInHierarchy()) {
    // The visible open button stands for a box on display; mail and box are used here without a
    // check.
    const int price = LootboxStatus::GetBoxSpeedUpCost(*LootboxOf(*ShownReward().mail));
    // With a price of 50 and 20 coins, the road is asked for a waiting reward that could help.
    // With 80 coins it isn't, and the box's own button is clicked if its popup can open. If
    // neither way is open, the code goes on to the road.
    const auto coins = Profile::Coins() < price ? TrophyRoad::FirstWaiting(1) : nullptr;
    if (coins) return ClaimCoinsFromRoad(*coins);
    if (NoFreeSlotAfterRacePopup::CanOpen()) return _openNowButton->Click();
  }
  AnimateOut([this] {
    if (_gotoProfile) {
      // A garage that starts would claim it, but this screen may stand in the garage.
      InboxManager::Utils::ValidateOnlineRaceReward([] {});
      return LeaveForGarage("ProfileScreen", true);
    }
    // The screen returns to its normal state first, because it stays beneath the one that opens.
    ComeBack();
    // The callback only notes the recovery. Later paints of header, road and bottom bar read the
    // flag, and the last of them stops offering the purchase.
    SaveTrophiesScreen::Open(_trophiesRecoverCount,
                             LateCallback<>(this, [this] { _isTrophiesRecovered = true; }));
  });
}

// The box may need them, and is lost on the way to the road.
void LeaguesRewardScreen_V2::ClaimCoinsFromRoad(const schema::TTrophyRoadMilestone& milestone) {
  // Keeps the player from leaving or claiming twice while the request runs. OnComplete gives input
  // back, whatever the answer.
  SetAcceptInput(false);
  AnalyticEventContentUnlock::BeforePickUpTrophyRoadReward();
  // The milestone is captured by value, since the answer comes after the caller's pointer has gone
  // out of scope.
  BehindWaitPopup(server::GetTrophyRoadReward({.trophyRoadMilestone = *milestone.trophy}))
      .OnResult(this,
                [this, milestone](const schema::TGetTrophyRoadRewardResponse& reply) {
                  // A refusal by the server ends here without a message, and the player can try
                  // again.
                  if (reply.code != schema::TGetTrophyRoadRewardResult::success) return;
                  AnalyticEventContentUnlock::PickUpTrophyRoadReward(milestone);
                  // Collecting the reward clicks the open button for the player, so the coins go
                  // straight to the box for which they were fetched.
                  Upward<RewardScreens>::Get().Open(
                      {.rewards = reply.rewards,
                       .onCollect = LateCallback<>(this, [this] { _openNowButton->Click(); })});
                })
      .OnError([](const std::exception& error) { LogError("{0}", error.what()); })
      .OnComplete(this, [this] { SetAcceptInput(true); });
}

// Relies on RepaintLootbox, which stores the id and then shows the info button; Repaint and
// RepaintTutorial hide that button first.
void LeaguesRewardScreen_V2::OnInfo() {
  Upward<LootboxScreens>::Get().OpenInfo(ShownReward().lootboxId, false, true);
}

void LeaguesRewardScreen_V2::OnOpenNow(std::shared_ptr<schema::TLootbox> lootbox) {
  NoFreeSlotAfterRacePopup::Open(std::move(lootbox));
}

// The base screen's fields are described first. A field marked "none" may be missing and is
// handled through SetActiveSafe, whereas others, such as the animator and the bars, are used
// without a check and have to be set.
void LeaguesRewardScreen_V2::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("btnPlayAgain", &LeaguesRewardScreen_V2::_btnPlayAgain);
  table.Field("btnNext", &LeaguesRewardScreen_V2::_btnNext);
  table.Field("btnAdd", &LeaguesRewardScreen_V2::_btnAdd);
  table.Field("btnInfo", &LeaguesRewardScreen_V2::_btnInfo);
  table.Field("openNowButton", &LeaguesRewardScreen_V2::_openNowButton);
  table.Field("header", &LeaguesRewardScreen_V2::_header);
  table.Field("trophyRoad", &LeaguesRewardScreen_V2::_trophyRoad);
  table.Field("bottom", &LeaguesRewardScreen_V2::_bottom);
  table.Field("lootboxIcon", &LeaguesRewardScreen_V2::_lootboxIcon);
  table.Field("mvpIcon", &LeaguesRewardScreen_V2::_mvpIcon);
  table.Field("nomoreEmptySlots", &LeaguesRewardScreen_V2::_nomoreEmptySlots);
  table.Field("rewardsLabel", &LeaguesRewardScreen_V2::_rewardsLabel);
  table.Field("lootboxContainer", &LeaguesRewardScreen_V2::_lootboxContainer);
  table.Field("winOrBecomeMVPContainer", &LeaguesRewardScreen_V2::_winOrBecomeMVPContainer);
  table.Field("openNowText", &LeaguesRewardScreen_V2::_openNowText);
  table.Field("openedMark", &LeaguesRewardScreen_V2::_openedMark);
  table.Field("boosterHolder", &LeaguesRewardScreen_V2::_boosterHolder, "none");
  table.Field("gearsLabel", &LeaguesRewardScreen_V2::_gearsLabel);
  table.Field("addButtonLabel", &LeaguesRewardScreen_V2::_addButtonLabel);
  table.Field("animator", &LeaguesRewardScreen_V2::_animator);
  table.Field("lootboxAnimation", &LeaguesRewardScreen_V2::_lootboxAnimation);
  table.Field("exitAnimDuration", &LeaguesRewardScreen_V2::_exitAnimDuration);
  table.Field("lootboxAnimDelay", &LeaguesRewardScreen_V2::_lootboxAnimDelay);
  table.Field("friendsReadyState", &LeaguesRewardScreen_V2::_friendsReadyState);
}

}  // namespace zr
