/*
 * Keeps the device's own record in memory and stores it as one JSON text in the preferences. The
 * first call of Saves fills a record with defaults, reads the stored text over it and drops skins
 * with unknown names. Later calls return the same record, and changes to it last only once Save
 * has written the whole of it. The skin methods and the profile reset leave saving to their
 * caller.
 */
#include "foundation/saves/local_saves.h"

#include <optional>

#include "foundation/containers/lists.h"
#include "foundation/upward/friend_count.h"
#include "platform/content/field_io.h"
#include "platform/content/storage.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"

namespace zr {

namespace {

constexpr std::string_view savesKey = "localsaves";

// Empty until the first use and again after Delete; that is how Saves knows when to read.
std::optional<LocalSavesData>& LoadedSaves() { return WorldState<std::optional<LocalSavesData>>(); }

// A text that can't be read would be overwritten with the next save: it is kept beside it.
bool ReadSaves(LocalSavesData& data) {
  std::string text = Preferences::GetText(savesKey);
  // Nothing stored is the normal case of a first start: no error is logged and no text is set
  // aside.
  if (text.empty()) return false;
  try {
    Json json = Json::Parse(text);
    if (json.IsObject()) {
      FieldReader(std::string(savesKey)).Read(json, data);
      return true;
    }
    LogError("Preference '{0}' is not a JSON object", savesKey);
  } catch (const JsonError& error) {
    LogError("Preference '{0}' can't be read: {1}", savesKey, error.what());
  }
  // Both kinds of failure end here. It has to happen before returning, since Saves then writes
  // defaults under the main key. There is one such place, so a later unreadable text replaces an
  // earlier one.
  Preferences::Set("localsaves.unreadable", text);
  return false;
}

}  // namespace

LocalSavesData& LocalSaves::Saves() {
  if (!LoadedSaves()) {
    // The record is in place before it is read, so that Save below finds something to write.
    // References to it hold until Delete.
    LocalSavesData& data = LoadedSaves().emplace();
    // The friends of a player whose saves don't count them yet are no news.
    data.knownFriendsCount = data.friendsCount = Upward<FriendCount>::Get().CountFriends();
    if (ReadSaves(data)) {
      // Names that are no longer a CarBaseId go, whether they stand for the car or for the skin.
      // The stored text keeps them until the next Save.
      std::erase_if(data.allCarSkinData, [](const LocalSavesData::CarSkin& skin) {
        return !ParseEnum<schema::CarBaseId>(skin.baseId) || !ParseEnum<schema::CarBaseId>(skin.skinBaseId);
      });
    } else {
      Save();
    }
  }
  return *LoadedSaves();
}

void LocalSaves::Save() {
  // Does nothing while no record is loaded, so a Save right after Delete doesn't bring the text
  // back. Enumerations are stored as numbers: reordering the values of CarListFilter or State
  // would change the meaning of existing saves.
  if (LoadedSaves()) Preferences::Set(savesKey, WriteFields(*LoadedSaves(), EnumsAs::Numbers).Write());
}

void LocalSaves::Delete() {
  Preferences::Remove(savesKey);
  LoadedSaves().reset();
}

bool LocalSavesData::SetSelectedSkin(schema::CarBaseId baseId, schema::CarBaseId skinBaseId) {
  const std::string base = ToText(baseId), skin = ToText(skinBaseId);
  auto entry = std::ranges::find(allCarSkinData, base, &CarSkin::baseId);
  // No entry means the car's own look. For car A, choosing skin B adds an entry, choosing B again
  // returns false, and choosing A removes the entry and returns true.
  if (baseId == skinBaseId) {
    if (entry == allCarSkinData.end()) return false;
    allCarSkinData.erase(entry);
  } else if (entry == allCarSkinData.end()) {
    allCarSkinData.push_back({base, skin});
  } else {
    if (entry->skinBaseId == skin) return false;
    entry->skinBaseId = skin;
  }
  return true;
}

schema::CarBaseId LocalSavesData::GetSelectedSkin(schema::CarBaseId baseId) const {
  const CarSkin* entry = FindEntry(allCarSkinData, &CarSkin::baseId, ToText(baseId));
  // A car without an entry, or with a skin name that can't be parsed, shows its own look.
  return entry ? ParseEnum<schema::CarBaseId>(entry->skinBaseId).value_or(baseId) : baseId;
}

bool LocalSavesData::IsShopOfferShown(const std::string& id) const { return Contains(shownShopOffers, id); }

void LocalSavesData::UpdateShownShopOffers(const std::string& id) {
  // Save writes the process's loaded record, not this object, so the call has an effect on storage
  // only for the one from LocalSaves::Saves.
  if (AddOnce(shownShopOffers, id)) LocalSaves::Save();
}

void LocalSavesData::UpdateIsTarnelTokenInfoPopupShown(bool value) {
  if (value == isTarnelTokenInfoPopupShown) return;
  isTarnelTokenInfoPopupShown = value;
  LocalSaves::Save();
}

void LocalSavesData::ClearDataOnProfileReset() {
  // Starts from defaults and carries over only what is listed, so a new member is forgotten on a
  // reset unless it is added here.
  LocalSavesData fresh;
  fresh.selectedLanguage = selectedLanguage;
  fresh.lastSessionTimestamp = lastSessionTimestamp;
  fresh.lastShownNewsTimestamp = lastShownNewsTimestamp;
  fresh.nextUpdateVehicleBoxTimestamp = nextUpdateVehicleBoxTimestamp;
  fresh.dailyDelasViewedTimestamp = dailyDelasViewedTimestamp;
  fresh.weeklyPackViewedTimestamp = weeklyPackViewedTimestamp;
  // Moving is enough, as the whole old record is replaced at the end.
  fresh.eventStates = std::move(eventStates);
  fresh.appleSignInData = std::move(appleSignInData);
  fresh.viewedLootboxPopup.index = -1;
  *this = std::move(fresh);
}

// The names are those of the stored text.
void LocalSavesData::EventState::Describe(FieldTable& table) {
  table.Field("Id", &EventState::id).Field("State", &EventState::state);
}
void LocalSavesData::EventStateList::Describe(FieldTable& table) {
  table.Field("Events", &EventStateList::events);
}
void LocalSavesData::LootboxIndex::Describe(FieldTable& table) {
  table.Field("StringId", &LootboxIndex::stringId).Field("Index", &LootboxIndex::index);
}
void LocalSavesData::SignInUser::Describe(FieldTable& table) {
  table.Field("userId", &SignInUser::userId).Field("email", &SignInUser::email);
  table.Field("localizedName", &SignInUser::localizedName);
}
void LocalSavesData::CarSkin::Describe(FieldTable& table) {
  table.Field("BaseId", &CarSkin::baseId).Field("SkinBaseId", &CarSkin::skinBaseId);
}
// A member without a line here is neither written nor read. The names have to stay exactly as they
// are, including the leading underscores and the spelling of "DailyDelasViewedTimestamp"; under a
// changed name the stored value would no longer be found.
void LocalSavesData::Describe(FieldTable& table) {
  using Data = LocalSavesData;
  table.Field("SelectedLanguage", &Data::selectedLanguage);
  table.Field("LastSessionTimestamp", &Data::lastSessionTimestamp);
  table.Field("LastShownNewsTimestamp", &Data::lastShownNewsTimestamp);
  table.Field("NextUpdateVehicleBoxTimestamp", &Data::nextUpdateVehicleBoxTimestamp);
  table.Field("CarListFilter", &Data::carListFilter);
  table.Field("CarListClassFilter", &Data::carListClassFilter);
  table.Field("EventStates", &Data::eventStates);
  table.Field("StartedEvents", &Data::startedEvents);
  table.Field("ViewedLootboxPopup", &Data::viewedLootboxPopup);
  table.Field("LootboxPopupLoginCounter", &Data::lootboxPopupLoginCounter);
  table.Field("TemplateIndexesByLootbox", &Data::templateIndexesByLootbox);
  table.Field("DailyDelasViewedTimestamp", &Data::dailyDelasViewedTimestamp);
  table.Field("WeeklyPackViewedTimestamp", &Data::weeklyPackViewedTimestamp);
  table.Field("ViewedInvites", &Data::viewedInvites);
  table.Field("_startedOffers", &Data::startedOffers);
  table.Field("_shownShopOffers", &Data::shownShopOffers);
  table.Field("UnlockedCampaignChapters", &Data::unlockedCampaignChapters);
  table.Field("VisitedCampaignChapters", &Data::visitedCampaignChapters);
  table.Field("UnlockedCampaignTiers", &Data::unlockedCampaignTiers);
  table.Field("VisitedCampaignTiers", &Data::visitedCampaignTiers);
  table.Field("OpenedTooltipsList", &Data::openedTooltipsList);
  table.Field("KnownFriendsCount", &Data::knownFriendsCount);
  table.Field("FriendsCount", &Data::friendsCount);
  table.Field("MaxFriendsCount", &Data::maxFriendsCount);
  table.Field("_isTarnelTokenInfoPopupShown", &Data::isTarnelTokenInfoPopupShown);
  table.Field("appleSignInData", &Data::appleSignInData);
  table.Field("SlotsCacheData", &Data::slotsCacheData);
  table.Field("_allCarSkinData", &Data::allCarSkinData);
}

}  // namespace zr
