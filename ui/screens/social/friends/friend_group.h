#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "schema/types/groups.h"
#include "server/facade/server_call.h"
#include "server/upward/friend_party.h"
#include "ui/screens/social/friends/friend_list.h"

namespace zr::schema {
struct TGroupCreateResponse;
struct TGroupKickedEvent;
struct TInviteEvent;
struct TJoinRequestEvent;
}  // namespace zr::schema

namespace zr {

class WidgetsTopInfoController;

// The party of up to four friends who queue together for team league races. The game server owns it and pushes the whole
// record on every change. This keeps the last record and the invites that the player has sent, builds the slots that
// every party view draws, and holds invitations back until the player is on a screen where a popup doesn't disturb.
class FriendGroup : public SingletonDontdestroy<FriendGroup>, public FriendParty {
 public:
  using ProfileId = schema::Bytes;
  using Member = std::shared_ptr<schema::TGroupPlayerInfo>;
  using ReadyState = schema::TGroupPlayerReadyState;
  using OnOK = std::function<void()>;  // runs only after success

  struct Invite {
    FriendList::ItemPtr friendItem;
    DateTime validUntil;
  };

  struct Slot {
    enum class Type { Empty, PlayerInfo, SentInvite, SuggestedFriend };

    Type type = Type::Empty;
    FriendList::ItemPtr friendItem;  // null for the player and for a member who is no friend
    Member playerInfo;               // of a PlayerInfo slot
    std::optional<Invite> invite;    // of a SentInvite slot

    // Empty slots are equal, and those of one member. A slot without a member equals no other.
    bool operator==(const Slot& other) const;
  };

  static constexpr int maxCapacity = 4;
  static constexpr std::chrono::minutes muteTime{15};
  static inline Notification<> onChanged;  // the party or its invites

  std::shared_ptr<schema::TGroupInfo> groupInfo;       // null outside a party
  WarningPopup::Desc raceStartWarning;                 // for the league screens; localisation keys
  MessageBox::Desc joinTeamFailed, wrongVersionPopup;  // likewise

  // --- the party ---
  bool IsCreated() const override { return groupInfo != nullptr; }
  std::vector<Slot>
  GetSlots();  // members, then sent invites, then empty ones; outside a party the player alone
  std::optional<Slot> GetMe() { return SlotOf(FriendList::PlayerId()); }
  Member GetMyInfo();  // null when the player isn't among the members
  static Member GetMyInitialStatus();
  int GetGroupSize();  // members and sent invites
  bool PlayerInTeam(const ProfileId& id) { return SlotOf(id).has_value(); }
  bool ThisPlayerIsOwner() const;
  static bool IsReady(ReadyState state);
  // The player is ready on the league screen, or on his last race's reward, and each of the others on one of the two.
  bool ReadyToStartMatch() const { return AreAllReady(ReadyState::league_screen_ready); }
  bool ReadyToRestartMatch() const { return AreAllReady(ReadyState::result_screen_ready); }
  const std::vector<Invite>& GetInvites();  // that have neither expired nor been accepted
  std::optional<Invite> InviteFor(const FriendList::Item& item);
  static std::string GetPlayerName(const schema::TGroupPlayerInfo& member);
  // The same for a list of players, in which a child sees no names that other people have chosen freely.
  static std::string GetNameForList(const schema::TGroupPlayerInfo& member);

  // --- asking the game server; the change comes with its next push ---
  void SetReady(ReadyState state, std::function<void()> onAnswered = {});  // also after a failure
  ReadyState LastSetState() const { return _lastSetState; }                // may still be on its way
  void CreateGroup(OnOK onOK);
  void SendInvite(FriendList::ItemPtr item, OnOK onOK = {});  // creates the party if need be
  static void AskToJoinTo(const ProfileId& id);
  static void ChangeOwner(const schema::TGroupPlayerInfo& member, OnOK onOK = {});
  void OpenKickPopup(const schema::TGroupPlayerInfo& member, OnOK onOK = {}) const;
  static void KickPlayer(const ProfileId& id, OnOK onOK = {});
  void NotifyOtherPlayers(OnOK onOK = {});  // nothing happens without another member
  void LeaveGroup();
  void ShowLeaveGroupPopUp();
  // A tap on the top bar, and the back key, then lead back to the league screen and from there out of the party.
  void SetBlocker(WidgetsTopInfoController& topBar);

  // --- invitations from others ---
  void MutePlayer(const ProfileId& id);
  bool PlayerIsMuted(const ProfileId& id) const;
  static bool CanShowPopupFromFriend();
  void DoInGarage(std::function<void()> action);          // later for who is in a race
  void DoOnceUndisturbing(std::function<void()> action);  // where a popup from a friend may open
  static void ShowLeagueScreen();                         // closes what was opened from it

  static void UpdateState() { onChanged.SafetyInvoke(); }
  void Clear();  // raises nothing

  void Init() override;
  static void Describe(FieldTable& table);

 private:
  int OccupiedSlots() const override;
  int RaceSlot() const override;
  bool AreAllReady(ReadyState own) const;  // and there are at least two
  Member Owner() const;
  std::optional<Slot> SlotOf(const ProfileId& id);
  void Forget();                         // with the invites, and tells the views
  void ForgetAndTell(const char* what);  // when there were others in the party
  void CheckMembership();
  void TellWhoHasLeft(const schema::TGroupInfo& now) const;
  void OnGroupChanged(const schema::TGroupInfo& info);
  void OnGroupKicked(const schema::TGroupKickedEvent& event);
  void OnGroupInvite(const schema::TInviteEvent& event);
  void OnGroupJoinRequest(const schema::TJoinRequestEvent& event);
  // `action` gets the profile of a sender who isn't in the friend list.
  void DelayAndCheckTimeout(const ProfileId& sender,
                            std::function<void(DateTime validUntil, FriendList::Preview)> action);
  void ScreenChanged();
  void OnBlockerTapped();

  // --- settings: localisation keys ---
  MessageBox::Desc clickUnreadyToProceedPopup;
  MessageBox::Desc youAreKickedPopup;  // {0} is the owner's name
  WarningPopup::Desc clickLeaveToProceedPopup;
  WarningPopup::Desc areYouSureToKickPopup;  // {0} is the member's name
  std::string inviteSentText;

  // --- state ---
  ReadyState _lastSetState = ReadyState::league_screen;
  std::optional<ServerCall<schema::TGroupCreateResponse>> _creation;  // on its way, for all who want a party
  std::vector<Member> playerInfos;
  std::vector<Invite> invites;
  std::vector<std::function<void()>> delayedEvents;
  std::map<std::string, DateTime> mutedPlayers;  // until when
};

}  // namespace zr
