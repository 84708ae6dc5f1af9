#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/localization/localization.h"
#include "platform/content/fields.h"
#include "schema/enumerations/common.h"

namespace zr {

// What matters only on this device: the language, what the player has seen already, filters, the skin last chosen for
// each car. Features change the members directly and call LocalSaves::Save. Timestamps are Unix seconds.
struct LocalSavesData {
  enum class CarListFilter { All, Unlocked, Locked };
  struct EventState {
    enum class State { Disabled, Started, Viewed, Finished };
    std::string id;
    State state = State::Disabled;  // in which the player last saw the event
    static void Describe(FieldTable& table);
  };
  struct EventStateList {
    std::vector<EventState> events;
    static void Describe(FieldTable& table);
  };
  struct LootboxIndex {
    std::string stringId;
    int index = 0;
    static void Describe(FieldTable& table);
  };
  struct SignInUser {
    std::string userId, email, localizedName;
    static void Describe(FieldTable& table);
  };
  struct CarSkin {
    std::string baseId, skinBaseId;  // names of CarBaseId
    static void Describe(FieldTable& table);
  };

  Lang selectedLanguage = Lang::None;  // None: not chosen yet
  int lastSessionTimestamp = 0;
  int lastShownNewsTimestamp = 0;
  int64_t nextUpdateVehicleBoxTimestamp = 0;  // milliseconds; the rotation that the player was told about
  CarListFilter carListFilter = CarListFilter::All;
  std::string carListClassFilter;  // empty: none
  EventStateList eventStates;
  std::vector<std::string> startedEvents;  // shown as started
  LootboxIndex viewedLootboxPopup;
  int lootboxPopupLoginCounter = 0;
  std::vector<LootboxIndex> templateIndexesByLootbox;
  int dailyDelasViewedTimestamp = 0;
  int weeklyPackViewedTimestamp = 0;
  std::vector<std::string> viewedInvites;
  std::vector<std::string> startedOffers;  // seen active
  std::vector<std::string> shownShopOffers;
  std::vector<std::string> unlockedCampaignChapters, visitedCampaignChapters;
  std::vector<std::string> unlockedCampaignTiers, visitedCampaignTiers;
  std::vector<std::string> openedTooltipsList;
  int knownFriendsCount = 0;  // seen by the player
  int friendsCount = 0, maxFriendsCount = 0;
  bool isTarnelTokenInfoPopupShown = false;
  SignInUser appleSignInData;
  // For each league slot, the timestamp of its next rotation; 0 while a reward is waiting.
  std::vector<int> slotsCacheData;
  std::vector<CarSkin> allCarSkinData;

  // Choosing the car's own base id removes the stored choice. Returns true if anything changed.
  bool SetSelectedSkin(schema::CarBaseId baseId, schema::CarBaseId skinBaseId);
  schema::CarBaseId GetSelectedSkin(schema::CarBaseId baseId) const;

  bool IsShopOfferShown(const std::string& id) const;
  void UpdateShownShopOffers(const std::string& id);   // saves a change
  void UpdateIsTarnelTokenInfoPopupShown(bool value);  // saves a change

  // Forgets what belongs to the account; the caller saves.
  void ClearDataOnProfileReset();

  static void Describe(FieldTable& table);
};

// The one record of the process, stored as JSON in the preferences.
class LocalSaves {
 public:
  static LocalSavesData& Saves();  // read on first use
  static void Save();
  static void Delete();  // the next use makes a new one
};

}  // namespace zr
