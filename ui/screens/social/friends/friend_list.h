#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "foundation/upward/friend_count.h"
#include "schema/types/friends.h"
#include "services/upward/social_facts.h"
#include "ui/framework/popups/message_box.h"
#include "ui/framework/popups/warning_popup.h"
#include "ui/upward/friend_news.h"

namespace zr {

// The player's friends as the game server reports them: confirmed ones, requests that others have sent, and the social
// network's friends who also play. Every answer and push replaces the list whole; the client never edits an entry's
// state. It also keeps the connection alive while the player idles.
//
// Callbacks run only after success. They may come late, so they must not capture objects without a Ref.
class FriendList : public SingletonDontdestroy<FriendList>,
                   public FriendCount,
                   public FriendNews,
                   public SocialFacts {
 public:
  using ProfileId = schema::Bytes;
  using Preview = std::shared_ptr<schema::TProfilePreview>;  // null for a player whom the server doesn't know
  using OnOK = std::function<void()>;

  struct Item {
    ProfileId profileId;  // of the other player
    schema::TFriendship friendship;
    Preview profile;         // null until it has been loaded
    std::string facebookId;  // empty unless the entry came from there
    int index = 0;           // the place in the last leaderboard, from 0
  };
  using ItemPtr =
      std::shared_ptr<Item>;  // invites, slots and popups keep entries after the list was replaced
  using Items = std::vector<ItemPtr>;
  struct ItemViewModel;  // a row of the community screen

  static inline Notification<> onChange;  // the list has been rebuilt

  // --- asking the game server ---
  static void Update(OnOK onOK = {});
  static void CheckForUpdate(const schema::TFriendship&) { Update(); }
  static Routine LoadProfilesForFriends(OnOK onComplete);  // completes after 3 seconds at the latest
  static void GetProfile(const ProfileId& id, std::function<void(Preview)> onOK);
  static void GetProfile(const ItemPtr& item,
                         std::function<void(Preview)> onOK);  // also stores it in the item
  static void FindPlayer(const std::string& playerTag, std::function<void(Preview)> onOK, OnOK onFailed = {});
  static void SendInvite(const ProfileId& id,
                         OnOK onOK = {});  // accepts that player's request if there is one
  static void AnswerInvite(const ProfileId& id, bool accept, OnOK onOK = {});
  static void OpenRemoveFriendPopup(const ProfileId& id, OnOK onOK = {});
  static void RemoveFriend(const ProfileId& id, OnOK onOK = {});

  // --- the list ---
  static Items GetInvitesList();
  static Items GetFriendsList();
  static Items GetOnlineFriends();
  static Items GetFriendsLeaderboard();  // by trophies, with the player among them; empty without friends
  static ItemPtr GetFriendByProfileId(const ProfileId& id) { return Find(GetFriendsLeaderboard(), id); }
  static ItemPtr Find(const Items& items, const ProfileId& id);  // null when there is none
  static ItemPtr GetPlayerItem();
  static const ProfileId& PlayerId();
  static std::string IdText(const ProfileId& id);  // as local data keeps it
  static bool IsOnline(const Item& item);
  static std::string GetFriendName(const Item& item);  // pass it through EscapeRichText before showing it
  // Without the social network's list, its friends are kept from the list before.
  static void SetList(const std::vector<std::shared_ptr<schema::TFriendship>>& friendships,
                      const std::vector<std::shared_ptr<schema::TFacebookFriend>>* facebookFriends = nullptr);
  static void Clear();  // raises nothing

  // --- badges ---
  bool HaveUnreadInvites() const override;
  bool HaveNewFriends() const override;
  static void MarkInvitesAsViewed();
  static void MarkFriendsAsKnown();

  // --- for developers: made-up friends ---
  static Items debug_GetFriends(int count);
  static ItemPtr debug_GetRandomFriend();

  void Init() override;
  static void Describe(FieldTable& table);

 private:
  static constexpr float periodForCheckAliveStatus = 60;        // seconds
  static constexpr std::chrono::seconds itsTimeToSendPing{60};  // without any response

  int CountFriends() const override { return int(GetFriendsList().size()); }
  std::optional<Group> FriendGroup() const override;
  std::vector<ProfileId> FriendIds() const override;
  static bool CheckRoomForFriend();  // tells the player when there is none
  static Routine KeepAlive();
  static Routine LoadProfiles(OnOK onComplete);

  MessageBox::Desc tooManyFriendsPopup;
  WarningPopup::Desc areSureToDeleteYourFriendPopup;  // {0} in its message is the friend's name
  std::string inviteSentText, alreadyInvitedText, inviteFailedText;
};

}  // namespace zr
