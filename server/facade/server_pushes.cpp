#include "platform/core/log.h"
#include "schema/types/campaign.h"
#include "schema/types/campaign_calls.h"
#include "schema/types/friends.h"
#include "schema/types/friends_calls.h"
#include "schema/types/groups.h"
#include "schema/types/groups_calls.h"
#include "schema/types/lootboxes_calls.h"
#include "schema/types/mail.h"
#include "schema/types/matchmaking.h"
#include "schema/types/offers_calls.h"
#include "schema/types/progress_calls.h"
#include "schema/types/seasons_calls.h"
#include "schema/types/shop_calls.h"
#include "schema/types/tutorial_calls.h"
#include "server/calls/matchmaking_calls.h"
#include "server/facade/network_service_manager.h"

// What the server tells without being asked.

namespace zr {

using schema::TEventType;
using Manager = NetworkServiceManager;

Notification<schema::TStartRaceSearchResponse&> Manager::onRaceSearchResult;
Notification<int> Manager::onRaceSearchTimerUpdate;
Notification<schema::TFriendship&> Manager::onFriendInviteAdded, Manager::onFriendInviteConfirmed,
    Manager::onFriendRemoved;
Notification<schema::TJoinRequestEvent&> Manager::onGroupJoinRequest;
Notification<schema::TInviteEvent&> Manager::onGroupInvite;
Notification<schema::TGroupInfo&> Manager::onGroupChanged;
Notification<schema::TGroupKickedEvent&> Manager::onGroupKicked;
Notification<schema::TLootboxSlotsUpdateEvent&> Manager::onLootboxSlotsUpdate;
Notification<> Manager::onPickUpLootbox;
Notification<schema::Mail&> Manager::onNewMail;
Notification<std::shared_ptr<schema::TCampaignProgress>> Manager::onCampaignProgress;
Notification<schema::TOfferStatusUpdateEvent&> Manager::onOfferStatusUpdate;
Notification<schema::TSeasonProgressUpdateEvent&> Manager::onSeasonProgressUpdate;
Notification<> Manager::onSeasonStatusUpdate;
Notification<std::shared_ptr<schema::TSkinShopSection>> Manager::onShopSkinsUpdate;
Notification<std::shared_ptr<schema::TNewUserTasksState>> Manager::onNewUserTasksState;
Notification<int32_t> Manager::onFeatureUnlock;
Notification<const std::vector<std::string>&> Manager::onTutorialBlocksSkip;
Notification<> Manager::onGetCampaignProgress;
Notification<> Manager::onGetStateFromServer;

void NetworkServiceManager::RegisterServerEvents() {
  auto tell = [](auto& notification) {
    return [&notification](auto& record) { notification.SafetyInvoke(record); };
  };
  _client->RegisterEvent<TEventType::race_search_result>(server::HandleRaceSearchResult);
  _client->RegisterEvent<TEventType::race_search_timer>([](schema::TRaceSearchTimerEvent& event) {
    onRaceSearchTimerUpdate.SafetyInvoke(event.estimatedWaitTime);
  });
  _client->RegisterEvent<TEventType::friend_>([](schema::TFriendEvent& event) {
    auto raise = [&](auto& notification) { notification.SafetyInvoke(event.friendship.Edit()); };
    if (event.type == schema::TFriendEventType::add) raise(onFriendInviteAdded);
    if (event.type == schema::TFriendEventType::confirm) raise(onFriendInviteConfirmed);
    if (event.type == schema::TFriendEventType::remove) raise(onFriendRemoved);
  });
  _client->RegisterEvent<TEventType::group_invite>(tell(onGroupInvite));
  _client->RegisterEvent<TEventType::group_join_request>(tell(onGroupJoinRequest));
  _client->RegisterEvent<TEventType::group_changed>([](schema::TGroupInfo& group) {
    LogInfo("OnGroupChange");
    onGroupChanged.SafetyInvoke(group);
  });
  _client->RegisterEvent<TEventType::group_kicked>(tell(onGroupKicked));
  _client->RegisterEvent<TEventType::campaign_chapter_unlocked>([](schema::TChapterUnlockedEvent& event) {
    event.campaignProgress.Edit().unlocks = event.unlocks;
    onCampaignProgress.SafetyInvoke(event.campaignProgress);
  });
  _client->RegisterEvent<TEventType::offer_status_update>(tell(onOfferStatusUpdate));
  _client->RegisterEvent<TEventType::lootbox_slots_update>(tell(onLootboxSlotsUpdate));
  _client->RegisterEvent<TEventType::season_progress_update>(tell(onSeasonProgressUpdate));
  _client->RegisterEvent<TEventType::season_status_update>(
      [](auto&) { onSeasonStatusUpdate.SafetyInvoke(); });
  _client->RegisterEvent<TEventType::mail_new>(tell(onNewMail));
  _client->RegisterEvent<TEventType::shop_skins_update>(
      [](schema::TShopSkinsUpdateEvent& event) { onShopSkinsUpdate.SafetyInvoke(event.skinShopSection); });
  _client->RegisterEvent<TEventType::feature_unlock>(
      [](schema::TFeatureUnlockEvent& event) { onFeatureUnlock.SafetyInvoke(event.featureUnlock); });
  _client->RegisterEvent<TEventType::tutorial_blocks_skip>(
      [](schema::TTutorialBlocksToSkipEvent& event) { onTutorialBlocksSkip.SafetyInvoke(*event.blockIds); });
}

}  // namespace zr
