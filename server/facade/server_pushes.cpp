/*
 * Binds the server's push events to the parts of the game that react to them. RegisterServerEvents
 * gives the client one handler per event type, and the handler gets the record that came with the
 * event. Some handlers raise one of the static notifications, to which listeners subscribe on
 * their own. Others pass the record to a state object, which they look up through Upward only when
 * the event arrives.
 */
#include "foundation/upward/features.h"
#include "platform/core/log.h"
#include "schema/enumerations/rpc.h"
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
#include "server/upward/campaign_state.h"
#include "server/upward/offer_updates.h"
#include "server/upward/season_state.h"
#include "server/upward/skin_shop_updates.h"
#include "server/upward/tutorial_blocks.h"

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

void NetworkServiceManager::RegisterServerEvents() {
  // Makes a handler that passes the record on unchanged. The captured reference stays valid after
  // this function returns because the notifications are static members. The handler is generic, so
  // one helper serves notifications with different record types.
  auto tell = [](auto& notification) {
    return [&notification](auto& record) { notification.SafetyInvoke(record); };
  };
  // Goes through a function instead of straight to onRaceSearchResult, because the result may
  // change on the way: a completed search whose address can't be read reaches the listeners as
  // failed.
  _client->RegisterEvent<TEventType::race_search_result>(server::HandleRaceSearchResult);
  _client->RegisterEvent<TEventType::race_search_timer>([](schema::TRaceSearchTimerEvent& event) {
    onRaceSearchTimerUpdate.SafetyInvoke(event.estimatedWaitTime);
  });
  // One event type covers three changes to a friendship, and its type field picks the
  // notification. Another value raises nothing.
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
    // Without progress there is nothing to put the unlocks into, and the campaign keeps what it
    // has.
    if (!event.campaignProgress) return;
    // The unlocks travel beside the progress, so they replace those inside it before the campaign
    // is told.
    event.campaignProgress.Edit().unlocks = event.unlocks;
    Upward<CampaignState>::Get().SetProgress(event.campaignProgress);
  });
  _client->RegisterEvent<TEventType::offer_status_update>(
      [](auto& event) { Upward<OfferUpdates>::Get().OnUpdateEvent(event); });
  _client->RegisterEvent<TEventType::lootbox_slots_update>(tell(onLootboxSlotsUpdate));
  _client->RegisterEvent<TEventType::season_progress_update>(
      [](auto& event) { Upward<SeasonState>::Get().OnUpdateEvent(event); });
  // The record is ignored: the event is only a signal to fetch the season's state anew.
  _client->RegisterEvent<TEventType::season_status_update>(
      [](auto&) { Upward<SeasonState>::Get().GetStateFromServer(); });
  _client->RegisterEvent<TEventType::mail_new>(tell(onNewMail));
  _client->RegisterEvent<TEventType::shop_skins_update>([](schema::TShopSkinsUpdateEvent& event) {
    Upward<SkinShopUpdates>::Get().UpdateSection(event.skinShopSection);
  });
  _client->RegisterEvent<TEventType::feature_unlock>(
      [](schema::TFeatureUnlockEvent& event) { Features().UnlockFeatures(event.featureUnlock); });
  _client->RegisterEvent<TEventType::tutorial_blocks_skip>([](schema::TTutorialBlocksToSkipEvent& event) {
    Upward<TutorialBlocks>::Get().SkipBlocks(*event.blockIds);
  });
}

}  // namespace zr
