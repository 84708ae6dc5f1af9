#include "ui/screens/social/friends/friend_group.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/time/late_callback.h"
#include "foundation/upward/game_server_link.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/features/features_locker.h"
#include "meta/leagues/league_manager.h"
#include "meta/registry/player_stats_service.h"
#include "meta/registry/services_manager.h"
#include "meta/tutorial/tutorial_manager.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"
#include "schema/find_record.h"
#include "schema/types/groups_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/social_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "server/rules/generated_name.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/boxes/slots/lootbox_scene_screen.h"
#include "ui/screens/leagues/party/league_group_popups.h"
#include "ui/screens/unlock/unlock_screen.h"
#include "ui/widgets/top_bar/top_info_controller.h"

namespace zr {

namespace {

constexpr std::string_view canBeOpenedFromScreens[] = {
    "GarageScreen",      "LeagueScreenV4",        "ProfileScreen",         "HalloweenScreen",
    "CarListScreen",     "EventsScreen",          "CommunityScreen",       "LeagueGroupSelectFriendToInvite",
    "LeagueModeScreen",  "CollectionsMainScreen", "ShopScreenWithTabs",    "SeasonsScreen",
    "EventHUBScreen",    "DailyChallengeScreen",  "WeeklyChallengeScreen", "GlobalEventScreen",
    "UpgradeScreen",     "CampaignMainScreen",    "CampaignChapterScreen", "LootboxSceneScreen",
    "SkinSelectScreen",  "CarView3DScreen",       "LeaderboardsScreen",    "EventDetailsScreen",
    "NewUserTasksScreen"};

DateTime EndOfNewInvite() {
  return UnbiasedTime::Now() +
         std::chrono::seconds(*RemotePrefabsManager::Prefabs().friends->inviteTimeoutSeconds);
}

void TellRefusal() {
  NotificationService::Instance()->ShowMessage(
      "That didn't work: your friend is offline, or the team is full", true);
}

// The box's contents take the place of any popup.
bool IsBoxOpening() {
  return ScreensByName::IsTop("LootboxSceneScreen") && !LootboxSceneScreen::HasControls();
}

// Its race is for one, so whoever joined a party as it begins would then drive off alone.
bool IsLeaguesLessonNext() {
  return FeaturesLocker::IsNewUnlock(Feature::Leagues) && FriendGroup::Instance()->GetGroupSize() < 2 &&
         (ScreensByName::IsTop("LeagueModeScreen") ||
          (ScreensByName::IsTop("GarageScreen") && !UnlockScreen::WasPutOff()));
}

// Where the party waits. The player may have been put out of it, or left alone in it, while he was on his way there. A
// lesson that is running would wait below for what doesn't come, or send him into its own race; broken off, it comes again
// later. If the next invitation is open already, he answers it first. If he has gone on from this page to another, such as
// that of his friends, he first closes any popup there.
void OpenLeagueScreen() {
  const auto isAwaited = [] { return FriendGroup::Instance()->GetGroupSize() > 1; };
  if (!isAwaited()) return;
  TutorialManager::InitActiveBlocks();
  if (!ScreensByName::InStack("LeagueScreenV4") && !ScreensByName::IsTop("LeagueGroupInvitePopup"))
    return FriendGroup::ShowLeagueScreen();
  FriendGroup::Instance()->DoOnceUndisturbing([isAwaited] {
    if (isAwaited()) FriendGroup::ShowLeagueScreen();
  });
}

// A toast disturbs nobody, also on a race's result, but whoever drives or waits for a page would miss it.
Routine TellOnceSeen(std::string text) {
  while (!LoadingSceneManager::IsLoaded() || RaceEndController::IsRaceActive() ||
         !(Race::Instance() || ScreensByName::InStack("GarageScreen")))
    co_await NextFrame();
  NotificationService::Instance()->ShowNews(text);
}

// A handler for the answers that carry only a code. The player hears of a refusal.
auto CallIfOk(FriendGroup::OnOK onOK) {
  return [onOK](const auto& reply) {
    using Code = std::remove_cvref_t<decltype(*reply.code)>;
    if (reply.code != Code::ok) return TellRefusal();
    if (onOK) onOK();
  };
}

}  // namespace

void FriendGroup::Describe(FieldTable& table) {
  table.Field("raceStartWarning", &FriendGroup::raceStartWarning);
  table.Field("joinTeamFailed", &FriendGroup::joinTeamFailed);
  table.Field("clickUnreadyToProceedPopup", &FriendGroup::clickUnreadyToProceedPopup);
  table.Field("clickLeaveToProceedPopup", &FriendGroup::clickLeaveToProceedPopup);
  table.Field("wrongVersionPopup", &FriendGroup::wrongVersionPopup);
  table.Field("youAreKickedPopup", &FriendGroup::youAreKickedPopup);
  table.Field("areYouSureToKickPopup", &FriendGroup::areYouSureToKickPopup);
  table.Field("inviteSentText", &FriendGroup::inviteSentText);
}
template struct Registered<FriendGroup>;

void FriendGroup::Init() {
  SingletonDontdestroy::Init();
  Upward<FriendParty>::Offer(this);
  NetworkServiceManager::onGroupChanged.Add(this, &FriendGroup::OnGroupChanged);
  NetworkServiceManager::onGroupKicked.Add(this, &FriendGroup::OnGroupKicked);
  NetworkServiceManager::onGroupInvite.Add(this, &FriendGroup::OnGroupInvite);
  NetworkServiceManager::onGroupJoinRequest.Add(this, &FriendGroup::OnGroupJoinRequest);
  RaceEndController::onRaceStart.Add(this, [this] { SetReady(ReadyState::result_screen); });
  // The others must not begin a search while this player is on his way to the garage, where he wouldn't notice it.
  LoadingSceneManager::onLoadStart.Add(this, [this] {
    if (!LoadingSceneManager::loadingRace) SetReady(ReadyState::result_screen);
  });
  // A push tells of its beginning before its screen is shown, which couldn't be closed yet.
  ScreenController::Instance().onScreenStackChangedAndRepainted.Add(this, &FriendGroup::ScreenChanged);
  GameServerLink::onSyncSuccess.Add(this, &FriendGroup::CheckMembership);
}

void FriendGroup::Clear() {
  groupInfo = nullptr;
  playerInfos.clear();
}

// --- the party ---

bool FriendGroup::Slot::operator==(const Slot& other) const {
  if (type != other.type) return false;
  return type == Type::Empty ||
         (playerInfo && other.playerInfo && *playerInfo->playerId == *other.playerInfo->playerId);
}

std::vector<FriendGroup::Slot> FriendGroup::GetSlots() {
  if (!IsCreated()) {
    playerInfos.clear();
    invites.clear();
  }
  std::vector<Slot> slots;
  if (playerInfos.empty()) slots.push_back({Slot::Type::PlayerInfo, nullptr, GetMyInitialStatus()});
  const FriendList::Items friends = FriendList::GetFriendsList();
  for (const Member& member : playerInfos)
    slots.push_back({Slot::Type::PlayerInfo, FriendList::Find(friends, member->playerId), member});
  for (const Invite& invite : GetInvites())
    slots.push_back({Slot::Type::SentInvite, invite.friendItem, nullptr, invite});
  if (slots.size() < maxCapacity) slots.resize(maxCapacity);
  return slots;
}

FriendGroup::Member FriendGroup::GetMyInitialStatus() {
  Profile& me = *Profile::Instance();
  const Profile::CarPtr car = me.Fleets().CurrentFleet().CurrentCar();
  return std::make_shared<schema::TGroupPlayerInfo>(
      schema::TGroupPlayerInfo{.playerTag = me.profile.playerTag,
                               .name = ServicesManager::GetPlayerStatsService()->PlayerNameForUI(),
                               .generatedName = Profile::Server().generatedName,
                               .icon = Profile::Server().iconId,
                               .trophies = LeagueManager::Cups(),
                               .car = car ? car->id : "",
                               .owner = true,
                               .playerId = me.profile.id,
                               .state = ReadyState::league_screen});
}

std::optional<FriendGroup::Slot> FriendGroup::SlotOf(const ProfileId& id) {
  for (const Slot& slot : GetSlots())
    if (slot.playerInfo && *slot.playerInfo->playerId == id) return slot;
  return {};
}

FriendGroup::Member FriendGroup::GetMyInfo() { return GetMe().value_or(Slot()).playerInfo; }

int FriendGroup::GetGroupSize() {
  return int(
      std::ranges::count_if(GetSlots(), [](const Slot& slot) { return slot.playerInfo || slot.invite; }));
}

int FriendGroup::OccupiedSlots() const { return Instance()->GetGroupSize(); }

int FriendGroup::RaceSlot() const { return groupInfo ? *groupInfo->groupRace->slotIdx : -1; }

FriendGroup::Member FriendGroup::Owner() const {
  const auto owner = std::ranges::find_if(playerInfos, [](const Member& member) { return *member->owner; });
  return owner == playerInfos.end() ? nullptr : *owner;
}

bool FriendGroup::ThisPlayerIsOwner() const {
  return Owner() && *Owner()->playerId == FriendList::PlayerId();
}

bool FriendGroup::IsReady(ReadyState state) {
  return state == ReadyState::league_screen_ready || state == ReadyState::result_screen_ready;
}

// Whoever has just said that he isn't ready is no longer so, although the party may not have heard it yet.
bool FriendGroup::AreAllReady(ReadyState own) const {
  return playerInfos.size() > 1 && _lastSetState == own &&
         std::ranges::all_of(playerInfos, [own](const Member& member) {
           return *member->playerId == FriendList::PlayerId() ? member->state == own : IsReady(member->state);
         });
}

const std::vector<FriendGroup::Invite>& FriendGroup::GetInvites() {
  std::erase_if(invites, [this](const Invite& invite) {
    const auto isInvited = [&](const Member& member) {
      return *member->playerId == invite.friendItem->profileId;
    };
    return invite.validUntil < UnbiasedTime::Now() || std::ranges::any_of(playerInfos, isInvited);
  });
  return invites;
}

std::optional<FriendGroup::Invite> FriendGroup::InviteFor(const FriendList::Item& item) {
  for (const Invite& invite : GetInvites())
    if (invite.friendItem->profileId == item.profileId) return invite;
  return {};
}

std::string FriendGroup::GetPlayerName(const schema::TGroupPlayerInfo& member) {
  return member.name.empty() ? NameText(member.generatedName) : *member.name;
}

std::string FriendGroup::GetNameForList(const schema::TGroupPlayerInfo& member) {
  return Profile::IsChild() ? NameText(member.generatedName) : GetPlayerName(member);
}

// --- asking the game server ---

void FriendGroup::SetReady(ReadyState state, std::function<void()> onAnswered) {
  if (!IsCreated()) return;
  _lastSetState = state;
  server::GroupSetReady({.state = state})
      .OnResult(this,
                [this](const schema::TGroupSetReadyResponse& reply) {
                  if (reply.code == schema::TGroupSetReadyResponseCode::wrong_version)
                    MessageBox::Open(wrongVersionPopup);
                })
      .OnComplete([onAnswered = std::move(onAnswered)] {
        if (onAnswered) onAnswered();
      });
}

void FriendGroup::CreateGroup(OnOK onOK) {
  if (IsCreated()) return onOK();
  if (!_creation) {
    _creation = server::GroupCreate(
        {.groupRace = schema::TGroupRace{.slotIdx = LeagueManager::Instance()->GetSelectedSlot()}});
    _creation
        ->OnResult(this, [this](const schema::TGroupCreateResponse& reply) { groupInfo = reply.groupInfo; })
        .OnComplete(this, [this] { _creation.reset(); });
  }
  _creation->OnResult(this, std::move(onOK));
}

void FriendGroup::SendInvite(FriendList::ItemPtr item, OnOK onOK) {
  const auto remember = [this, item, onOK] {
    invites.push_back({item, EndOfNewInvite()});
    if (onOK) onOK();
    onChanged.SafetyInvoke();
    NotificationService::Instance()->ShowMessage(inviteSentText, true);
  };
  CreateGroup([this, item, remember] {
    server::GroupInvite({.player = item->profileId}).OnResult(this, CallIfOk(remember));
  });
}

void FriendGroup::AskToJoinTo(const ProfileId& id) {
  server::GroupAddPlayer({.player = id}).OnResult(CallIfOk([] {
    NotificationService::Instance()->ShowMessage("Request sent", true);
  }));
}

void FriendGroup::ChangeOwner(const schema::TGroupPlayerInfo& member, OnOK onOK) {
  server::GroupChangeOwner({.playerId = member.playerId}).OnResult(CallIfOk(onOK));
}

void FriendGroup::OpenKickPopup(const schema::TGroupPlayerInfo& member, OnOK onOK) const {
  WarningPopup::Desc question = areYouSureToKickPopup.Localized();
  question.message = Format(question.message, EscapeRichText(GetPlayerName(member)));
  WarningPopup::Open(question, [id = *member.playerId, onOK] { KickPlayer(id, onOK); });
}

void FriendGroup::KickPlayer(const ProfileId& id, OnOK onOK) {
  server::GroupKickPlayer({.playerId = id}).OnResult(CallIfOk(onOK));
}

void FriendGroup::NotifyOtherPlayers(OnOK onOK) {
  if (IsCreated() && playerInfos.size() > 1) server::GroupNotify({}).OnResult(CallIfOk(onOK));
}

void FriendGroup::LeaveGroup() {
  if (!IsCreated()) return;
  server::GroupRemove({}).OnResult(this, [this] { ForgetAndTell("You have left the party"); });
}

void FriendGroup::Forget() {
  Clear();
  invites.clear();
  onChanged.SafetyInvoke();
}

void FriendGroup::ForgetAndTell(const char* what) {
  const bool hadFriends = playerInfos.size() > 1;
  Forget();
  if (hadFriends) CoroutineStarter::StartCoroutine(TellOnceSeen(Localize(what)));
}

// A party keeps the place of a player whose connection was lost, or whose game was started anew, for a while. He has missed
// what it did meanwhile.
void FriendGroup::CheckMembership() {
  // Such a game shows the garage next, and not where the others wait.
  const bool isStarting = !Race::Instance() && !ScreensByName::InStack("GarageScreen");
  server::GroupNotify({}).OnResult(this, [this, isStarting](const schema::TGroupSendUpdateResponse& reply) {
    if (!IsCreated()) return;
    if (reply.code == schema::TGroupSendUpdateResponseCode::no_group)
      ForgetAndTell("You are no longer in the party");
    else if (isStarting)
      DoInGarage(OpenLeagueScreen);
  });
}

void FriendGroup::ShowLeaveGroupPopUp() {
  WarningPopup::Open(clickLeaveToProceedPopup.Localized(), [] { Instance()->LeaveGroup(); });
}

void FriendGroup::SetBlocker(WidgetsTopInfoController& topBar) {
  topBar.SetBlocker(true, this, [this] { OnBlockerTapped(); });
}

void FriendGroup::OnBlockerTapped() {
  if (!ScreensByName::IsTop("LeagueScreenV4") && !ScreensByName::IsTop("LeagueModeScreen"))
    ScreenController::Instance().PopScreen();
  else if (const Member me = GetMyInfo(); me && me->state == ReadyState::league_screen_ready)
    MessageBox::Open(clickUnreadyToProceedPopup);
  else
    ShowLeaveGroupPopUp();
}

// --- what the game server pushes ---

void FriendGroup::TellWhoHasLeft(const schema::TGroupInfo& now) const {
  if (!IsCreated() || groupInfo->id != now.id) return;
  for (const Member& member : playerInfos)
    if (!FindRecord(now.players, &schema::TGroupPlayerInfo::playerId, member->playerId))
      NotificationService::Instance()->ShowNews(
          Format(Localize("{0} has left the party"), EscapeRichText(GetNameForList(*member))));
}

void FriendGroup::OnGroupChanged(const schema::TGroupInfo& info) {
  TellWhoHasLeft(info);
  // A newcomer who was left alone may have begun the leagues' lesson, whose race is for one. The lessons that follow it go on
  // beside a party.
  const bool isInLeaguesLesson =
      LeagueManager::Instance()->IsTutorial() && FeaturesLocker::IsNewUnlock(Feature::Leagues);
  const bool isOtherParty = !IsCreated() || groupInfo->id != info.id;
  const bool hasJoined = isOtherParty || (playerInfos.size() < 2 && isInLeaguesLesson);
  if (isOtherParty) invites.clear();
  groupInfo = std::make_shared<schema::TGroupInfo>(info);
  playerInfos = *info.players;
  if (hasJoined) DoInGarage(OpenLeagueScreen);
  LeagueManager::Instance()->GetLeagueSlotManager().SelectSlot(info.groupRace->slotIdx);
  // Nobody is left to be ready with.
  if (playerInfos.size() == 1 && playerInfos.front()->state == ReadyState::league_screen_ready)
    SetReady(ReadyState::league_screen);
  onChanged.SafetyInvoke();
}

void FriendGroup::OnGroupKicked(const schema::TGroupKickedEvent&) {
  if (!CanShowPopupFromFriend()) return ForgetAndTell("You are no longer in the party");
  MessageBox::Desc notice = youAreKickedPopup;
  notice.message = Format(Localize(notice.message), Owner() ? EscapeRichText(GetPlayerName(*Owner())) : "");
  MessageBox::Open(notice);
  Forget();
}

void FriendGroup::OnGroupInvite(const schema::TInviteEvent& event) {
  DelayAndCheckTimeout(event.inviterId, [event](DateTime validUntil, const FriendList::Preview& profile) {
    LeagueGroupInvitePopup::Open(event, validUntil, profile);
    onChanged.SafetyInvoke();
  });
}

void FriendGroup::OnGroupJoinRequest(const schema::TJoinRequestEvent& event) {
  DelayAndCheckTimeout(event.requestPlayerId,
                       [event](DateTime validUntil, const FriendList::Preview& profile) {
                         LeagueGroupRequestPopup::Open(event, validUntil, profile);
                         onChanged.SafetyInvoke();
                       });
}

// A game that has only just started doesn't know its player's friends yet, nor one whose player has just made a new one. And
// whoever asks to join may be the friend of another member.
void FriendGroup::DelayAndCheckTimeout(const ProfileId& sender,
                                       std::function<void(DateTime, FriendList::Preview)> action) {
  if (PlayerIsMuted(sender)) return;
  const auto show = [this, sender, action,
                     validUntil = EndOfNewInvite()](const FriendList::Preview& profile) {
    if (!PlayerIsMuted(sender) && UnbiasedTime::Now() <= validUntil) action(validUntil, profile);
  };
  DoOnceUndisturbing([this, sender, show] {
    if (FriendList::Find(FriendList::GetFriendsList(), sender)) return show(nullptr);
    FriendList::GetProfile(
        sender, LateCallback<FriendList::Preview>(this, [this, show](const FriendList::Preview& profile) {
          DoOnceUndisturbing([show, profile] { show(profile); });
        }));
  });
}

void FriendGroup::DoOnceUndisturbing(std::function<void()> action) {
  if (CanShowPopupFromFriend())
    action();
  else
    delayedEvents.push_back(std::move(action));
}

// At once, or when a game that is only starting or coming back has got there. While a race loads, the garage is still there.
void FriendGroup::DoInGarage(std::function<void()> action) {
  if (ScreensByName::InStack("GarageScreen") && !LoadingSceneManager::loadingRace)
    action();
  else
    delayedEvents.push_back(std::move(action));
}

void FriendGroup::ShowLeagueScreen() {
  if (ScreensByName::InStack("LeagueScreenV4")) return ScreensByName::PopTo("LeagueScreenV4");
  ScreensByName::Push("LeagueScreenV4");
}

// The first popup that opens holds the others back again.
void FriendGroup::ScreenChanged() {
  for (auto& action : std::exchange(delayedEvents, {})) DoOnceUndisturbing(std::move(action));
}

bool FriendGroup::CanShowPopupFromFriend() {
  // A new player may join a party as soon as the leagues are open, but not in the middle of their lesson.
  const bool isTooEarly =
      Tutorial().EnableTutorial() && (!FeaturesLocker::IsUnlocked(Feature::Leagues) || IsLeaguesLessonNext());
  return !Race::Instance() && !isTooEarly && !LeagueManager::Instance()->IsTutorial() && !IsBoxOpening() &&
         std::ranges::any_of(canBeOpenedFromScreens, &ScreensByName::IsTop);
}

void FriendGroup::MutePlayer(const ProfileId& id) {
  mutedPlayers[FriendList::IdText(id)] = UnbiasedTime::Now() + muteTime;
}

bool FriendGroup::PlayerIsMuted(const ProfileId& id) const {
  const auto muted = mutedPlayers.find(FriendList::IdText(id));
  return muted != mutedPlayers.end() && UnbiasedTime::Now() <= muted->second;
}

}  // namespace zr
