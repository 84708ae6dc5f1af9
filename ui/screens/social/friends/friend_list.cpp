/*
 * Keeps the player's friendships, open requests and Facebook friends in one list and derives from
 * it what the friend screens, the leaderboard and the badges show. Answers that carry a friend
 * list go through SetList, which rebuilds the list and then raises onChange. The getters hand out
 * copies of the list whose items are shared, so a profile or rank written into an item is seen by
 * whoever holds it, until SetList puts new items in their place. What the player has already
 * looked at is held in the local saves, and the badges compare the list with that.
 */
#include "ui/screens/social/friends/friend_list.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/saves/local_saves.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/leagues/league_manager.h"
#include "meta/registry/player_stats_service.h"
#include "meta/registry/services_manager.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/enumerations/friends.h"
#include "schema/types/friends_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/account_calls.h"
#include "server/calls/social_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/rpc/network_statistic.h"
#include "services/social/social_network_manager.h"
#include "ui/framework/popups/notifications.h"
#include "ui/screens/social/friends/friend_group.h"

namespace zr {

using schema::TFriendshipState;

namespace {

// A type of its own, because WorldState finds its content by type.
struct KnownFriends {
  FriendList::Items list;
};

FriendList::Items& AllFriendItems() { return WorldState<KnownFriends>().list; }

// Filters a copy, so the live list keeps its items, but both point to the same ones.
FriendList::Items ItemsInState(TFriendshipState state) {
  FriendList::Items items = AllFriendItems();
  std::erase_if(items, [state](const auto& item) { return item->friendship.state != state; });
  return items;
}

bool IsSignedInToFacebook() { return SocialNetworkManager::IsLoggedIn(schema::TSocialNetworkType::Facebook); }

// A handler for the answers that carry the new list.
auto TakeListOnSuccess(FriendList::OnOK onOK) {
  // The lambda is generic because each kind of answer has its own result enumeration. The list is
  // set before onOK runs, so the caller already finds the change in it. After any other result the
  // list stays as it was and onOK doesn't run.
  return [onOK](const auto& reply) {
    using Result = std::remove_cvref_t<decltype(*reply.result)>;
    if (reply.result != Result::success) return;
    FriendList::SetList(reply.friendList);
    if (onOK) onOK();
  };
}

}  // namespace

void FriendList::Describe(FieldTable& table) {
  table.Field("tooManyFriendsPopup", &FriendList::tooManyFriendsPopup);
  table.Field("areSureToDeleteYourFriendPopup", &FriendList::areSureToDeleteYourFriendPopup);
  table.Field("inviteSentText", &FriendList::inviteSentText);
  table.Field("alreadyInvitedText", &FriendList::alreadyInvitedText);
  table.Field("inviteFailedText", &FriendList::inviteFailedText);
}
template struct Registered<FriendList>;

void FriendList::Init() {
  SingletonDontdestroy::Init();
  Upward<FriendCount>::Offer(this);
  Upward<FriendNews>::Offer(this);
  Upward<SocialFacts>::Offer(this);
  NetworkServiceManager::onFriendInviteAdded.Add(this, &CheckForUpdate);
  NetworkServiceManager::onFriendInviteConfirmed.Add(this, &CheckForUpdate);
  NetworkServiceManager::onFriendRemoved.Add(this, &CheckForUpdate);
  StartRoutine(KeepAlive());
}

Routine FriendList::KeepAlive() {
  for (;;) {
    // The silence is measured only once a period, so it can outlast itsTimeToSendPing by up to
    // another period before a request goes out. While other calls are being answered, none is
    // sent. The time in the reply isn't used here.
    co_await Seconds(periodForCheckAliveStatus);
    if (NetworkStatistic::TimeSinceLastResponse() > itsTimeToSendPing) server::GetTime({});
  }
}

// --- asking the game server ---

void FriendList::Update(OnOK onOK) {
  // The flag is separate from the ids because an empty list of ids can also come from a signed-in
  // player without Facebook friends. Without the flag SetList gets null and keeps the Facebook
  // friends it had.
  const auto ask = [onOK](const std::vector<std::string>& facebookIds, bool withFacebook) {
    server::GetFriendList({.facebookIds = facebookIds})
        .OnResult([=](const schema::TGetFriendListResponse& reply) {
          const bool hasFacebookList = withFacebook && reply.facebookFriendList.IsSet();
          SetList(reply.friendList, hasFacebookList ? &*reply.facebookFriendList : nullptr);
          // Counted after SetList, as GetFriendsList reads the new list. Open requests don't
          // count.
          LocalSaves::Saves().friendsCount = int(GetFriendsList().size());
          if (onOK) onOK();
        });
  };
  if (!IsSignedInToFacebook()) return ask({}, false);
  SocialNetworkManager::Facebook::GetFriendsIds().Then(
      [ask](const std::vector<std::string>& ids) { ask(ids, true); });
}

Routine FriendList::LoadProfilesForFriends(OnOK onComplete) {
  return CoroutineStarter::StartCoroutine(LoadProfiles(std::move(onComplete)));
}

// Asks for all the profiles at once and goes on when each has been answered or three seconds have
// passed, so onComplete runs in either case. A call that fails doesn't raise the counter: with
// five friends and one failure it stops at four, and the time limit ends the wait.
Routine FriendList::LoadProfiles(OnOK onComplete) {
  constexpr double timeoutSeconds = 3;
  const double deadline = Time::Now() + timeoutSeconds;
  // Shared with the handlers, because an answer may come after the time limit, when this routine's
  // own variables are gone.
  const auto loaded = std::make_shared<size_t>(0);
  for (const ItemPtr& item : AllFriendItems()) GetProfile(item, [loaded](const Preview&) { ++*loaded; });
  while (Time::Now() < deadline && *loaded < AllFriendItems().size()) co_await NextFrame();
  if (onComplete) onComplete();
}

void FriendList::GetProfile(const ProfileId& id, std::function<void(Preview)> onOK) {
  server::GetProfilePreview({.targetProfileId = id})
      .OnResult([onOK](const schema::TGetProfilePreviewResponse& reply) { onOK(reply.preview); });
}

void FriendList::GetProfile(const ItemPtr& item, std::function<void(Preview)> onOK) {
  // The handler holds the item itself, so it stays valid if SetList replaces the list meanwhile.
  // The profile then goes to the old item, and the new one for the same player remains without it.
  GetProfile(item->profileId, [item, onOK](const Preview& preview) {
    item->profile = preview;
    onOK(preview);
  });
}

void FriendList::FindPlayer(const std::string& playerTag, std::function<void(Preview)> onOK, OnOK onFailed) {
  server::GetProfilePreview({.targetPlayerTag = playerTag})
      .OnResult([onOK](const schema::TGetProfilePreviewResponse& reply) { onOK(reply.preview); })
      .OnError([onFailed] {
        if (onFailed) onFailed();
      });
}

// The leaderboard counts the player too, so a player with the most friends allowed has no room.
bool FriendList::CheckRoomForFriend() {
  // With a limit of 50, 49 friends and the player make 50 rows and there is room; 50 friends make
  // 51 and there is none. Building the leaderboard also renumbers the items' ranks.
  if (RemotePrefabsManager::Prefabs().friends->maxFriendsCount >= int(GetFriendsLeaderboard().size()))
    return true;
  MessageBox::Open(Instance()->tooManyFriendsPopup);
  return false;
}

void FriendList::SendInvite(const ProfileId& id, OnOK onOK) {
  // An unconfirmed friendship with this player is confirmed instead of being asked for a second
  // time. AnswerInvite checks for room itself.
  if (Find(GetInvitesList(), id)) return AnswerInvite(id, true, std::move(onOK));
  if (!CheckRoomForFriend()) return;
  server::SendFriendInvite({.targetProfileId = id})
      .OnResult([onOK](const schema::TAddToFriendsResponse& reply) {
        using enum schema::TAddFriendResult;
        NotificationService::Instance()->ShowMessage(reply.result == success ? Instance()->inviteSentText
                                                     : reply.result == already_added
                                                         ? Instance()->alreadyInvitedText
                                                         : Instance()->inviteFailedText,
                                                     true);
        // An invitation that had been sent before counts as no success here, so onOK doesn't run
        // for it.
        if (reply.result != success) return;
        if (onOK) onOK();
      });
}

void FriendList::AnswerInvite(const ProfileId& id, bool accept, OnOK onOK) {
  // Declining takes up no place, so only accepting checks for room.
  if (!accept)
    server::DeclineFriendInvite({.initiatorProfileId = id}).OnResult(TakeListOnSuccess(onOK));
  else if (CheckRoomForFriend())
    server::ConfirmFriendInvite({.initiatorProfileId = id})
        .OnResult([](const schema::TConfirmFriendRequestResponse& reply) {
          // This handler only explains a refusal that is due to the other side's limit. The second
          // handler on the same call takes the new list, and does so only on success.
          if (reply.result == schema::TConfirmFriendResult::max_friends_count_reached)
            NotificationService::Instance()->ShowMessage("This player has no room for more friends.", true);
        })
        .OnResult(TakeListOnSuccess(onOK));
}

void FriendList::OpenRemoveFriendPopup(const ProfileId& id, OnOK onOK) {
  const ItemPtr item = Find(AllFriendItems(), id);
  if (!item) return;  // the other side was faster
  WarningPopup::Desc question = Instance()->areSureToDeleteYourFriendPopup.Localized();
  question.message = Format(question.message, EscapeRichText(GetFriendName(*item)));
  // Keeps the id and not the item, since the list may be rebuilt while the question is open.
  WarningPopup::Open(question, [id, onOK] { RemoveFriend(id, onOK); });
}

void FriendList::RemoveFriend(const ProfileId& id, OnOK onOK) {
  server::RemoveFriend({.friendProfileId = id}).OnResult(TakeListOnSuccess(onOK));
}

// --- the list ---

void FriendList::SetList(const std::vector<std::shared_ptr<schema::TFriendship>>& friendships,
                         const std::vector<std::shared_ptr<schema::TFacebookFriend>>* facebookFriends) {
  Items& list = AllFriendItems();
  // The old items are set aside because the Facebook friends among them may be needed below.
  // Profiles loaded into the others go with them, as each friendship gets a new item.
  const Items old = std::exchange(list, {});
  for (const auto& record : friendships) {
    // The item stands for the other side: the target if the player asked, the initiator if he was
    // asked. A record that names him on neither side is logged and left out.
    const bool isInitiator = *record->initiator == PlayerId();
    if (isInitiator || *record->target == PlayerId())
      list.push_back(
          std::make_shared<Item>(Item{isInitiator ? *record->target : *record->initiator, *record}));
    else
      LogError("Cannot get friend profile");
  }
  // Null means that the answer says nothing of Facebook, while an empty list means that there are
  // no such friends and drops the old ones. Each gets a confirmed friendship made up here, so the
  // views by state and the limit treat him as any other friend.
  if (facebookFriends) {
    for (const auto& other : *facebookFriends)
      list.push_back(std::make_shared<Item>(Item{.profileId = other->profileId,
                                                 .friendship = {.initiator = PlayerId(),
                                                                .target = other->profileId,
                                                                .state = TFriendshipState::confirmed,
                                                                .iconId = other->iconId,
                                                                .name = other->name,
                                                                .generatedName = other->generatedName,
                                                                .lastOnline = other->lastOnline,
                                                                .trophies = other->trophies},
                                                 .facebookId = other->id}));
  } else {
    // Only items made from the Facebook list have a facebookId, so it tells which to carry over.
    // They are the same objects as before and keep their loaded profiles.
    std::ranges::copy_if(old, std::back_inserter(list),
                         [](const ItemPtr& item) { return !item->facebookId.empty(); });
  }
  // Raised last, so that listeners who call the getters find the complete list.
  onChange.SafetyInvoke();
}

// Raises no onChange, unlike SetList.
void FriendList::Clear() { AllFriendItems().clear(); }

const schema::Bytes& FriendList::PlayerId() { return *Profile::Instance()->profile.id; }

FriendList::ItemPtr FriendList::Find(const Items& items, const ProfileId& id) {
  // Null when nobody matches, which callers have to check. The first match wins, and SetList puts
  // friendships before Facebook friends.
  const auto found = std::ranges::find_if(items, [&](const ItemPtr& item) { return item->profileId == id; });
  return found == items.end() ? nullptr : *found;
}

FriendList::Items FriendList::GetInvitesList() { return ItemsInState(TFriendshipState::not_confirmed); }

FriendList::Items FriendList::GetFriendsList() { return ItemsInState(TFriendshipState::confirmed); }

FriendList::Items FriendList::GetOnlineFriends() {
  Items items = GetFriendsList();
  std::erase_if(items, [](const ItemPtr& item) { return !IsOnline(*item); });
  return items;
}

bool FriendList::IsOnline(const Item& item) {
  // The time comes from the last list received, so without an update a friend drops out a minute
  // after it: seen 59 seconds ago is online, 60 is not.
  return UnbiasedTime::Now() - FromUnixTimeStampSeconds(item.friendship.lastOnline) < std::chrono::minutes(1);
}

FriendList::Items FriendList::GetFriendsLeaderboard() {
  Items board = GetFriendsList();
  // A player without friends gets an empty board and not one with himself alone. His item is made
  // for this board and never enters the list.
  if (!board.empty() && !Find(board, PlayerId())) board.push_back(GetPlayerItem());
  // Stable, so equals keep their order and the player, added last, comes after friends with as
  // many trophies. Friends with 300 and 500 and a player with 300 give 500, the friend's 300, then
  // the player.
  std::ranges::stable_sort(board, std::greater(),
                           [](const ItemPtr& item) { return *item->friendship.trophies; });
  // Ranks count from 0 and are written into the shared items, so they hold until the next board is
  // built.
  for (size_t i = 0; i < board.size(); i++) board[i]->index = int(i);
  return board;
}

FriendList::ItemPtr FriendList::GetPlayerItem() {
  // Serves as the last time online too, so the player counts as online on a fresh board.
  const int64_t now = UnbiasedTime::ToUnixSeconds();
  return std::make_shared<Item>(Item{.profileId = PlayerId(),
                                     .friendship = {.initiator = PlayerId(),
                                                    .target = PlayerId(),
                                                    .state = TFriendshipState::confirmed,
                                                    .updated = now,
                                                    .iconId = Profile::Server().iconId,
                                                    .name = "",
                                                    .generatedName = Profile::GeneratedName(),
                                                    .lastOnline = now,
                                                    .trophies = LeagueManager::Cups()},
                                     .facebookId = IsSignedInToFacebook() ? "me" : ""});
}

// A child sees no names that other people have chosen freely.
std::string FriendList::GetFriendName(const Item& item) {
  // Comes before the rule for children, so a child still sees his own name.
  if (item.profileId == PlayerId()) return ServicesManager::GetPlayerStatsService()->PlayerNameForUI();
  const schema::TFriendship& other = item.friendship;
  return other.name.empty() || Profile::IsChild() ? *other.generatedName : *other.name;
}

// Ids are raw bytes, which hexadecimal digits turn into text fit for the saves and for the keys of
// the muted players.
std::string FriendList::IdText(const ProfileId& id) { return CodeToHex(std::string(id.begin(), id.end())); }

std::optional<SocialFacts::Group> FriendList::FriendGroup() const {
  // Qualified with the namespace because this method has the name of the class and hides it here.
  const Ref<zr::FriendGroup> party = zr::FriendGroup::Instance();
  if (!party || !party->IsCreated()) return {};
  Group group{party->groupInfo->id};
  // Sent invites and empty slots have no playerInfo and are passed over: two members and one
  // invite give two ids. Until the first push after a party's creation, GetSlots supplies the
  // player himself, so the group is never without him.
  for (const zr::FriendGroup::Slot& slot : party->GetSlots())
    if (slot.playerInfo) group.playerIds.push_back(slot.playerInfo->playerId);
  return group;
}

std::vector<schema::Bytes> FriendList::FriendIds() const {
  std::vector<ProfileId> ids;
  for (const ItemPtr& item : GetFriendsList()) ids.push_back(item->profileId);
  return ids;
}

// --- badges ---

bool FriendList::HaveUnreadInvites() const {
  return std::ranges::any_of(GetInvitesList(), [](const ItemPtr& item) {
    return !Contains(LocalSaves::Saves().viewedInvites, IdText(item->profileId));
  });
}

void FriendList::MarkInvitesAsViewed() {
  std::vector<std::string>& viewed = LocalSaves::Saves().viewedInvites;
  const Items requests = GetInvitesList();
  // The ids are dropped only once no request is left. A player who asks again after that counts as
  // unread.
  if (requests.empty()) viewed.clear();
  for (const ItemPtr& item : requests) AddOnce(viewed, IdText(item->profileId));
  LocalSaves::Save();
}

// Only growth counts: with 5 known, 7 friends are news and 4 are not.
bool FriendList::HaveNewFriends() const { return CountFriends() > LocalSaves::Saves().knownFriendsCount; }

void FriendList::MarkFriendsAsKnown() {
  LocalSavesData& saves = LocalSaves::Saves();
  saves.friendsCount = int(GetFriendsList().size());
  // The exchange stores the new count and compares the old one, so nothing is written when they
  // are equal. A fall is stored too: after 5 become 4, the next friend is news again.
  if (std::exchange(saves.knownFriendsCount, saves.friendsCount) != saves.friendsCount) LocalSaves::Save();
}

// --- for developers ---

FriendList::Items FriendList::debug_GetFriends(int count) {
  // A negative count would turn into an enormous size.
  Items items(std::max(count, 0));
  std::ranges::generate(items, &debug_GetRandomFriend);
  return items;
}

FriendList::ItemPtr FriendList::debug_GetRandomFriend() {
  static const std::vector<std::string> icons = {
      "black_Helmet", "blue_helmet",   "brown_helmet", "green_helmet", "grey_helmet",  "orange_helmet",
      "pink_helmet",  "purple_helmet", "red_helmet",   "white_helmet", "yellow_helmet"};
  const std::string name = Format("randomFriend-{0}", Random::Shared().Range(1, 999));
  ProfileId id;  // the name in UTF-16
  // The low byte comes first, so "randomFriend-7" with its 14 letters gives 28 bytes. The same
  // number drawn twice gives the same id.
  for (const char letter : name) id.insert(id.end(), {uint8_t(letter), 0});
  return std::make_shared<Item>(Item{id,
                                     {.state = TFriendshipState::confirmed,
                                      .iconId = AtRandom(icons),
                                      .name = "",
                                      .generatedName = name,
                                      .trophies = Random::Shared().Range(0, 10000)}});
}

}  // namespace zr
