#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "foundation/startup/singletons.h"
#include "foundation/time/unbiased_time.h"
#include "schema/enumerations/cars.h"
#include "schema/enumerations/common.h"
#include "schema/types/profile.h"

namespace zr::schema {
struct BoosterPrefab;
}

namespace zr {

class OwnedCar;
class PlayerFleet;
class RefillableResource;
class SynergyProcessor;
enum class RaceStatsType;

// The player's profile. Its client half is the game's: features change it and call SaveProfile. Its server half changes
// only by what the game server sends, whole each time; the cars, fleets and tickets that the game works with are then
// made anew, so nobody may keep them over onProfileUpdate but by their shared pointer.
class Profile : public SingletonDontdestroy<Profile> {
 public:
  using Car = OwnedCar;
  using CarPtr = std::shared_ptr<OwnedCar>;

  schema::Profile profile;
  // Of the local player, whose id is "Player", without a server.
  static inline std::string playerName = "Racer";

  static inline Notification<> onProfileUpdate;  // after every change of what is derived
  static inline Notification<> onReset;          // whoever remembers the old account forgets it
  static inline Notification<schema::TCashType> onChangedCash;  // for each balance that the server changed
  static inline schema::Map<RaceStatsType, int> averageRaceStatsPerGame;  // for the result screens

  // Both halves, empty while there is none.
  static schema::ServerProfile& Server();
  static schema::ClientProfile& Client();

  // --- the player ---
  static bool IsServerProfileExists();
  static bool IsAgeChecked();
  static bool IsServerProfileLoaded() { return IsAgeChecked(); }  // an account is complete once it has an age
  static bool IsChild();
  static bool IsCCPAAccount();
  static bool IsGroupA();
  static std::string GeneratedName();

  // --- cars. A skin is a car of its own in the list, but without its base car it counts for nothing. ---
  const std::vector<CarPtr>& CarList() const { return _carList; }  // in the order of the server half
  PlayerFleet& Fleets() { return *_playerFleet; }
  const SynergyProcessor& Synergy();  // of the current fleet
  static bool HasCar(schema::CarBaseId id) { return GetCarById(ToText(id)) != nullptr; }
  static CarPtr GetCarById(std::string_view id);
  static bool HasCarModel(schema::CarModel model);
  static bool HasBaseSkin(schema::CarModel model);
  bool HasCarTier(schema::CarTier tier) const;
  bool HasCarClass(schema::CarClass carClass) const;    // also true for None
  std::vector<schema::CarBaseId> OwnedBaseIds() const;  // of base skins
  int CarsCount() const { return int(OwnedBaseIds().size()); }
  schema::CarBaseId GetCarIdByClass(schema::CarClass carClass) const;  // the strongest
  schema::CarTier MaxCarTierByCars() const;
  std::vector<CarPtr> AvailableCarsList();  // not in the current fleet
  CarPtr GetPlayerSelectedCar() const;      // as the client half has it
  static std::shared_ptr<schema::TPlayerModelUpgradeInfo> GetPlayerModelUpgradeInfo(schema::CarModel model);
  static constexpr schema::CarBaseId defaultCarBaseId = schema::CarBaseId::Slugward_V02;
  std::string AddCar(schema::CarBaseId id);  // for developers: the server knows nothing of it
  void SetFavorite(std::string_view id, bool favorite);
  void AddCarToSelected(std::string_view id);
  void ChangeCarInTeam(const CarPtr& teamCar, const CarPtr& newCar);
  void UpdateOnSelectCar(const CarPtr& selected, bool onlySameModel);
  // This device shows the models of the current and the selected car with these skins from now on.
  void RememberSkinsOnSelectCar(const CarPtr& selected);
  schema::CarBaseId GetWornSkin(schema::CarModel model) const;  // in which the player's own car is shown
  void SaveSelectedCars();
  void DebugSetCar(schema::CarBaseId id, int level, int stars);

  // Cars that the player hasn't looked at yet.
  static bool IsNewCar(schema::CarBaseId id);
  static schema::CarBaseId GetFirstNewCar();  // None when there is none
  static bool IsNewCarExists();
  void AddNewCarMark(schema::CarBaseId id);
  void RemoveNewCarMark(schema::CarBaseId id);

  // --- balances; beyond 32 bits they are shown as the largest number ---
  static int GetCashByType(schema::TCashType type);
  static int Coins() { return GetCashByType(schema::TCashType::Coin); }
  static int Gears() { return GetCashByType(schema::TCashType::Gear); }
  static bool CanSpendCash(schema::TCashType type, int64_t amount);
  static void ChangeFictiveCash(schema::TCashType type, int amount);  // only shown
  static int FictiveCash(schema::TCashType type);
  void InitFundsAtSessionStart();  // only the first synchronisation of a session counts
  void ResetFundsAtSessionStart() { _fundsAtSessionStart.clear(); }
  int GetFundsAtSessionStartByType(schema::TCashType type) const;
  void AddDonatableResources(std::string_view itemId, int amount);
  RefillableResource& Tickets() { return *_tickets; }
  static schema::CarTier MaxCarTier();  // by trophies
  static bool HasZODPointsAvailable();
  static bool HasFreeDaily();

  // --- boosters, rewards, promo codes ---
  static bool HasBooster(schema::BoosterType type);
  static std::string GetBoosterId(schema::BoosterType type);
  static std::shared_ptr<schema::BoosterPrefab> GetBooster(schema::BoosterType type);
  static int GetBoosterTimeLeft(schema::BoosterType type);  // seconds; 0 unless it runs
  static bool HasActiveBooster(schema::BoosterType type) { return GetBoosterTimeLeft(type) > 0; }
  static bool HasOneTimeReward(std::string_view id);
  void CollectOneTimeReward(const std::string& id, std::function<void(bool collected)> onComplete);
  static void SaveCollectionsCard(schema::CarBaseId id);  // for this session
  static bool IsCollectionCardOpened(schema::CarBaseId id);
  void AddPromoCodes(const std::vector<std::string>& itemIds);

  // --- the timer of the free lootbox, on the device's clock ---
  static void StartFreeGachaTimer(int hours, int minutes, int seconds);
  static TimeSpan GetTimerFreeGachaEnd();
  static bool IsFreeTimerGachaFinish() { return GetTimerFreeGachaEnd() < TimeSpan(0); }

  // --- race statistics ---
  void UpdateStatsOnRaceStart();
  void UpdateStatsOnRaceEnd();

  // --- saving: requests, carried out by the next frames ---
  void SaveProfile();  // file and upload; only the file while offline, nothing before the first login
  void SaveProfileOnlyLocal() { _saveLocalRequest = true; }
  void ForceSaveProfileLocally();       // now
  void ForceSaveProfile();              // now, and uploads as soon as it is allowed
  void SetSavingAllowed(bool allowed);  // no uploads and writes otherwise; a waiting write is made first
  bool SavingAllowed() const { return _savingAllowed; }
  bool Saved() const { return !_saveRemoteRequest; }

  // --- what the server sends ---
  void SetServerProfileFromServer(std::shared_ptr<schema::ServerProfile> serverProfile);
  void SetProfileFromServer(std::shared_ptr<schema::Profile> fromServer);  // the answer to a login
  // Whether the server's copy of the client half is to replace the device's.
  bool NeedToUseClientProfileFromServer(const schema::Profile& fromServer) const;

  void Reset();  // forgets the account of this device and makes a new one

  Profile();
  ~Profile() override;
  void Init() override;
  void LateInit() override;
  void OnFrame() override;

 private:
  void LoadProfile();
  void OnRemotePrefabUpdated();
  static void LoadCarTables();
  void OnFocusChanged(bool hasFocus);
  void RebuildData(const std::shared_ptr<schema::ServerProfile>& old);
  void RebuildFund(const std::shared_ptr<schema::ServerProfile>& old);
  void CheckNewCars(const schema::ServerProfile& old);
  void CheckPromoCodes();
  void StoreClientVersion();
  void UpdateProfileBeforeSaving();
  void UploadProfile();
  Routine UploadWhenAllowed();
  void UpdateUsedCarStats();

  std::vector<CarPtr> _carList;
  std::unordered_map<std::string, CarPtr> _carDict;  // by car id
  const std::unique_ptr<PlayerFleet> _playerFleet;
  const std::unique_ptr<RefillableResource> _tickets;
  std::vector<std::string> _promoCodes;  // not yet in the client half
  schema::Map<schema::TCashType, int64_t> _fundsAtSessionStart;

  bool _saveLocalRequest = false;
  bool _saveRemoteRequest = false;
  bool _savingAllowed = true;               // false while an upload is on its way
  double _nextUploadClientProfileTime = 0;  // real time
};

}  // namespace zr
