/*
 * Keeps the player's profile in memory and derives from it what the game works with: car objects,
 * fleets, balances and notices of what has changed. LateInit loads the car tables before the
 * profile, because stored cars become objects through the catalogue. RebuildData then makes the
 * cars anew and compares the server half with the previous one, if it is given, to tell of
 * balances, cars and levels. The static getters read through Server and Client, which give an
 * empty half while there is no instance.
 */
#include "server/profile/profile.h"

#include <algorithm>
#include <limits>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/saves/local_saves.h"
#include "foundation/settings/network_settings.h"
#include "foundation/text/text.h"
#include "foundation/upward/screen_stack.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/core/application.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/types/cars.h"
#include "schema/types/common.h"
#include "schema/types/economy.h"
#include "schema/types/leagues.h"
#include "schema/types/prefabs.h"
#include "schema/types/progress.h"
#include "schema/types/shop.h"
#include "server/calls/shop_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/network_service_manager.h"
#include "server/items/item_registry.h"
#include "server/profile/client_profile_initializer.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/player_level_system.h"
#include "server/profile/profile_consent.h"
#include "server/profile/profile_save_load.h"
#include "server/profile/refillable_resource.h"
#include "server/profile/subscription_state.h"
#include "server/rules/generated_name.h"
#include "server/rules/rewards/level_rewards.h"
#include "server/rules/rewards/trophy_tiers.h"
#include "server/upward/car_unpacking.h"
#include "server/upward/collection_updates.h"
#include "server/upward/global_event_updates.h"
#include "server/upward/item_receiver.h"
#include "server/upward/league_state.h"
#include "server/upward/race_facts.h"
#include "server/upward/reward_screens.h"
#include "server/upward/shop_timers.h"
#include "server/upward/start_marks.h"
#include "server/upward/support_session.h"
#include "server/upward/wait_popup.h"

namespace zr {

using schema::CarBaseId;
using schema::TCashType;

template struct Registered<Profile>;

namespace {

// What is kept for this run of the game only.
struct UnsavedProfileState {
  schema::Map<TCashType, int> fictiveCash;
  std::vector<CarBaseId> collectionCarsOpened;
  DateTime freeGachaFinish;  // the device's clock
};

UnsavedProfileState& Unsaved() { return WorldState<UnsavedProfileState>(); }

DateTime DeviceNow() { return std::chrono::time_point_cast<TimeSpan>(std::chrono::system_clock::now()); }

}  // namespace

// --- life ---

Profile::Profile()
    : _playerFleet(std::make_unique<PlayerFleet>()),
      _tickets(std::make_unique<RefillableResource>(RefillableResource::ResourceType::Tickets)) {}
// The members held by unique_ptr need complete types to be destroyed, and those are known here.
Profile::~Profile() = default;

void Profile::Init() {
  SingletonDontdestroy::Init();
  RemotePrefabsManager::onPrefabsUpdated.Add(this, &Profile::OnRemotePrefabUpdated);
  Application::onFocusChanged.Add(this, &Profile::OnFocusChanged);
  if (NetworkSettings::Instance().network) Upward<PlayerConsent>::Offer(&WorldState<ProfileConsent>());
  ItemRegistry::RegisterUniversalParts();
  ItemRegistry::RegisterCurrencies();
}

void Profile::LateInit() {
  SingletonDontdestroy::LateInit();
  // RebuildData leaves out cars that the catalogue doesn't know, so the tables have to come first.
  LoadCarTables();
  LoadProfile();
  // There is no earlier half to compare with, so at the start no balance, car or level is
  // announced as new.
  RebuildData(nullptr);
  PlayerLevelSystem::Instance().Init();
  Upward<LeagueState>::Get().SetPlayerLeague();
}

void Profile::OnRemotePrefabUpdated() {
  LoadCarTables();
  ItemRegistry::RegisterLootboxes();
  ItemRegistry::RegisterBoosters();
  ItemRegistry::RegisterEvents();
  ItemRegistry::RegisterExplicitDropItems();
}

void Profile::LoadCarTables() {
  CarInfo::Instance().Load();
  ItemRegistry::RegisterUpgradeParts();
}

void Profile::LoadProfile() {
  if (std::optional<schema::Profile> stored = ProfileSaveLoad::LoadProfile()) {
    profile = std::move(*stored);
    ClientProfileInitializer::Initialize(profile);
  } else {
    LogStartEvent("Profile_LoadProfile_ERROR_CreateProfile");
    profile = ProfileSaveLoad::CreateProfile();
    Client().tutorialEnabled = false;
  }
  CheckPromoCodes();
  // Either source may come without a server half. A placeholder serves until a real one is set, so
  // that RebuildData has something to build from.
  if (!profile.serverPart) {
    LogStartEvent("Profile_LoadProfile_NEW_ServerProfile");
    profile.serverPart = schema::ServerProfile{.name = "Noname"};
  }
  if (!Server().modelUpgrades.IsSet()) Server().modelUpgrades.Edit();
  onProfileUpdate.SafetyInvoke();
}

void Profile::Reset() {
  Ref<NetworkServiceManager> network = NetworkServiceManager::Instance();
  if (network) network->Disconnect(false);
  Tutorial().Clear();
  Upward<SupportSession>::Get().Logout();
  // Forgotten before the Connect below, so that the new connection doesn't start with the old
  // credentials.
  Authenticator::ForgetCredentials();
  if (network) {
    network->DoReset();
    network->Connect();
  }
  profile.clientPart = schema::ClientProfile{};
  // The new client half is bare; without the defaults, reads such as playerNotSeeYet->unlockedCar
  // would have no record behind them.
  ClientProfileInitializer::Initialize(profile);
  ResetFundsAtSessionStart();
  ForceSaveProfileLocally();
  onReset.SafetyInvoke();
}

// --- what is derived ---

void Profile::RebuildData(const std::shared_ptr<schema::ServerProfile>& old) {
  // The order matters from here on: the cars first, then the fleets that look them up by id, then
  // the balances, and only then onProfileUpdate, so that its listeners see finished data. A null
  // `old` means that there is nothing to compare with.
  _carList.clear();
  _carDict.clear();
  schema::ServerProfile& server = Server();
  if (!server.cars.IsSet()) server.cars.Edit();
  if (server.name.empty()) server.name = GeneratedName().empty() ? "Noname" : GeneratedName();
  if (server.clientValues) _tickets->SetMax(server.clientValues->maxTickets);
  for (const auto& stored : server.cars) {
    CarPtr car = OwnedCar::CreateServerCar(server, stored->baseId);
    // A car that the catalogue doesn't know stays in the server half but gets no object, so
    // GetCarById doesn't find it and no fleet can take it.
    if (!car) {
      LogError("The catalogue has no car {0}", *stored->baseId);
      continue;
    }
    _carList.push_back(car);
    _carDict[car->id] = car;
  }
  // By now _carDict holds the new objects. The fleets fetch their cars from it, so an earlier call
  // would give them outdated cars or none.
  _playerFleet->UpdateFromProfile(Client());
  if (server.league && server.league->leagueId.empty())
    server.league.Edit().leagueId = Upward<LeagueState>::Get().DefaultLeagueId();
  RebuildFund(old);
  CheckPromoCodes();
  SaveProfile();
  onProfileUpdate.SafetyInvoke();
  if (UnbiasedTime::IsInitialized()) Upward<ShopTimers>::Get().LoadTimers();
  if (old) {
    CheckNewCars(*old);
    // The old level counts as at least 1, as in CurrentLevel: going from 0 to 1 announces nothing,
    // going from 1 to 3 tells of levels 2 and 3.
    PlayerLevelSystem::TellOfLevelsSince(std::max(1, int(old->level)));
  }
  Upward<GlobalEventUpdates>::Get().Update();
}

void Profile::RebuildFund(const std::shared_ptr<schema::ServerProfile>& old) {
  // Done before the early return, since the balance getters read the fund and its values without
  // asking whether they exist.
  schema::Map<TCashType, int64_t>& now = Server().fund.Edit().values.Edit();
  if (!old) return;
  const schema::Map<TCashType, int64_t>& before = old->fund->values;
  for (const EnumInfo::Member& member : EnumOf<TCashType>().Members()) {
    auto type = static_cast<TCashType>(member.value);
    const int64_t* was = before.Find(type);
    // Skipped only when both maps hold the type with the same amount: 100 and 100 is silent, 100
    // and 70 is told, and so is a type that either map lacks.
    if (was && now.Find(type) && *was == now[type]) continue;
    now[type];  // a missing balance is 0, and told as well
    onChangedCash.SafetyInvoke(type);
  }
}

// Cars that the player has to see unpacked. Those that a new level brought are shown with the level, and skins that come
// with a subscription aren't announced.
void Profile::CheckNewCars(const schema::ServerProfile& old) {
  const schema::ServerProfile& server = Server();
  const ScreenStack& screens = Upward<ScreenStack>::Get();
  // An unchanged number of cars is taken as nothing new, which spares the comparison of the two
  // lists.
  if (!screens.Exists() || server.cars.size() == old.cars.size()) return;
  std::vector<CarBaseId> shownElsewhere{defaultCarBaseId};
  // Runs only if the level has changed, and then includes the old level: from 4 to 6, the reward
  // cars of 4, 5 and 6 are left out of the unpacking.
  for (int level = old.level; old.level != server.level && level <= server.level; level++) {
    std::shared_ptr<schema::PlayerLevel> info = PlayerLevelSystem::GetLevelInfoByLevel(level);
    if (std::optional<CarBaseId> car = info ? LevelUpRewardCar(*info) : std::nullopt)
      shownElsewhere.push_back(*car);
  }
  std::vector<CarBaseId> newCars;
  for (const auto& car : server.cars) {
    bool known = std::ranges::any_of(*old.cars, [&](const auto& other) { return *other == *car; });
    if (!known && !Contains(shownElsewhere, CarBaseId(car->baseId))) newCars.push_back(car->baseId);
  }
  if (newCars.empty()) return;
  Upward<CollectionUpdates>::Get().OnCarsAdded(newCars);
  // The collections have just been told of the subscription skins too; only the unpacking leaves
  // them out, so this can't move above that call.
  std::erase_if(newCars, &SubscriptionState::IsSubscriptionSkin);
  if (!newCars.empty() && !screens.IsInStack("CollectionsMainScreen"))
    Upward<CarUnpacking>::Get().AddNewCar(newCars);
}

void Profile::AddPromoCodes(const std::vector<std::string>& itemIds) {
  // The codes wait in _promoCodes until LoadProfile or RebuildData calls CheckPromoCodes, which
  // moves them into the client half and saves it.
  _promoCodes.insert(_promoCodes.end(), itemIds.begin(), itemIds.end());
}

void Profile::CheckPromoCodes() {
  if (_promoCodes.empty()) return;
  std::vector<std::string>& stored = Client().playerNotSeeYet.Edit().shopItemsForActivatedPromoCodes.Edit();
  stored.insert(stored.end(), _promoCodes.begin(), _promoCodes.end());
  _promoCodes.clear();
  SaveProfile();
}

// --- the player ---

schema::ServerProfile& Profile::Server() {
  static schema::ServerProfile none;
  // Without an instance the shared empty half is reset at each call. Whatever was written into it
  // is gone at the next call, and a reference kept from an earlier call sees the reset as well.
  return _instance ? _instance->profile.serverPart.Edit() : none = {};
}

schema::ClientProfile& Profile::Client() {
  static schema::ClientProfile none;
  return _instance ? _instance->profile.clientPart.Edit() : none = {};
}

bool Profile::IsServerProfileExists() { return _instance && _instance->profile.serverPart; }
bool Profile::IsAgeChecked() { return Server().accountType != schema::TAccountType::None; }
bool Profile::IsChild() { return Server().accountType == schema::TAccountType::Child; }
bool Profile::IsCCPAAccount() { return ToLower(*Client().country->isoCode) == "us"; }
bool Profile::IsGroupA() {
  // The code of the last character splits the players by parity: an id ending in 4 (code 52) is in
  // the group, one ending in 7 (code 55) isn't. A player without an id is outside it.
  return _instance && !_instance->profile.id.empty() && _instance->profile.id->back() % 2 == 0;
}

std::string Profile::GeneratedName() { return NameText(Server().generatedName); }

// --- cars ---

const SynergyProcessor& Profile::Synergy() { return _playerFleet->CurrentFleet().Synergy(); }

Profile::CarPtr Profile::GetCarById(std::string_view id) {
  if (!_instance) return nullptr;
  // The key is the name of the base id. A rebuild puts a new object in its place, so a pointer
  // kept across one shows the car as it was; look it up again, as Fleet::Renew does.
  auto found = _instance->_carDict.find(std::string(id));
  return found == _instance->_carDict.end() ? nullptr : found->second;
}

bool Profile::HasCarModel(schema::CarModel model) { return HasBaseSkin(model); }

bool Profile::HasBaseSkin(schema::CarModel model) {
  CarBaseId id = CarInfo::GetCarBaseId(model);
  return std::ranges::any_of(*Server().cars, [&](const auto& car) { return car->baseId == id; });
}

bool Profile::HasCarTier(schema::CarTier tier) const {
  return std::ranges::any_of(_carList, [&](const CarPtr& car) {
    return car->data->tier == tier && CarInfo::IsBaseSkin(car->BaseId());
  });
}

bool Profile::HasCarClass(schema::CarClass carClass) const {
  // A class of None sets no condition, so it is met even by a player without cars.
  return carClass == schema::CarClass::None || GetCarIdByClass(carClass) != CarBaseId::None;
}

std::vector<CarBaseId> Profile::OwnedBaseIds() const {
  std::vector<CarBaseId> ids;
  for (const CarPtr& car : _carList)
    if (CarInfo::IsBaseSkin(car->BaseId())) ids.push_back(car->BaseId());
  return ids;
}

CarBaseId Profile::GetCarIdByClass(schema::CarClass carClass) const {
  CarPtr best;
  // Skins don't compete, only base cars. On equal ratings the earlier car stays, because the
  // comparison is strict.
  for (const CarPtr& car : _carList)
    if (car->data->carClass == carClass && CarInfo::IsBaseSkin(car->BaseId()) &&
        (!best || car->Rank() > best->Rank()))
      best = car;
  return best ? best->BaseId() : CarBaseId::None;
}

schema::CarTier Profile::MaxCarTierByCars() const {
  schema::CarTier highest = schema::CarTier::None;
  for (const CarPtr& car : _carList)
    if (CarInfo::IsBaseSkin(car->BaseId())) highest = std::max(highest, car->data->tier);
  return highest;
}

std::vector<Profile::CarPtr> Profile::AvailableCarsList() {
  std::vector<CarPtr> cars;
  // The cars are compared by pointer, which works because the fleet takes its objects from this
  // list; a fleet that wasn't renewed would have its car listed as available.
  for (const CarPtr& car : _carList)
    if (!Contains(_playerFleet->CurrentFleet().SelectedCars(), car)) cars.push_back(car);
  return cars;
}

Profile::CarPtr Profile::GetPlayerSelectedCar() const {
  const schema::ClientProfile& client = *profile.clientPart;
  // This reads the stored fleets, not the live ones, so a change in PlayerFleet shows here once
  // SaveToProfile has run.
  if (client.fleet.empty() || client.fleet->front()->cars.empty()) return nullptr;
  return GetCarById(client.fleet->front()->cars->front());
}

// Hands out the record of the server half itself, so changing it changes the profile. Null means
// that the model has no upgrade record, not that the player lacks the car.
std::shared_ptr<schema::TPlayerModelUpgradeInfo> Profile::GetPlayerModelUpgradeInfo(schema::CarModel model) {
  for (const auto& info : Server().modelUpgrades)
    if (info->carModel == model) return info;
  return nullptr;
}

// Adds the car to the server half in memory and to the derived lists, with no save and no notice.
// It doesn't look for a car with the same id, so the caller asks first, as DebugSetCar does. An id
// that the catalogue lacks gives an empty string.
std::string Profile::AddCar(CarBaseId id) {
  CarInfo::DataPtr data = CarInfo::GetDataById(id);
  if (!data) return {};
  auto stored = data->GetNewThriftModel();
  Server().cars.Edit().push_back(stored);
  // This object and the server half share one record, unlike the cars from CreateServerCar, which
  // get a new one. The upgrade record is the car's own and isn't in the profile.
  auto car = std::make_shared<OwnedCar>(stored, data);
  _carList.push_back(car);
  _carDict[car->id] = car;
  return car->id;
}

void Profile::SetFavorite(std::string_view id, bool favorite) {
  if (CarPtr car = GetCarById(id)) car->SetFavorite(favorite);
}

void Profile::AddCarToSelected(std::string_view id) {
  if (CarPtr car = GetCarById(id)) _playerFleet->CurrentFleet().AddCar(car);
}

void Profile::ChangeCarInTeam(const CarPtr& teamCar, const CarPtr& newCar) {
  if (!_playerFleet->CurrentFleet().ChangeCar(teamCar, newCar)) return;
  _playerFleet->SaveToProfile(Client());
  SaveProfile();
}

void Profile::UpdateOnSelectCar(const CarPtr& selected, bool onlySameModel) {
  CarPtr current = _playerFleet->CurrentFleet().CurrentCar();
  // With onlySameModel a car of another model is ignored, so picking a skin changes the car in use
  // only if it is a skin of that car.
  if (onlySameModel && current && current->ModelId() != selected->ModelId()) return;
  _playerFleet->CurrentFleet().ChangeCar(current, selected);
  SaveSelectedCars();
}

void Profile::RememberSkinsOnSelectCar(const CarPtr& selected) {
  // Both the outgoing car and the chosen one are remembered. The |= below evaluates its right side
  // even when this is already true; with || the second car could be skipped.
  bool changed = false;
  for (const CarPtr& car : {_playerFleet->CurrentFleet().CurrentCar(), selected})
    if (car)
      changed |= LocalSaves::Saves().SetSelectedSkin(CarInfo::GetBaseIdBySkin(car->BaseId()), car->BaseId());
  if (changed) LocalSaves::Save();
}

// The current car keeps the skin that it wears, whichever this device remembers for its model.
CarBaseId Profile::GetWornSkin(schema::CarModel model) const {
  const CarPtr current = _playerFleet->CurrentFleet().CurrentCar();
  return current && current->ModelId() == model
             ? current->BaseId()
             : LocalSaves::Saves().GetSelectedSkin(CarInfo::GetCarBaseId(model));
}

void Profile::SaveSelectedCars() {
  // ForceSaveProfile comes second because the live fleets aren't part of the client half until
  // they are copied into it.
  _playerFleet->SaveToProfile(Client());
  ForceSaveProfile();
}

void Profile::DebugSetCar(CarBaseId id, int level, int stars) {
  if (!HasCar(id)) AddCar(id);
  CarPtr car = GetCarById(ToText(id));
  if (!car) return;
  if (level != 0) car->SetLevel(level);
  // The lower bound keeps the stars from dropping: a car at 4 stays at 4 when 2 is asked for, and
  // 9 becomes 7. That bound is itself held to 7, since std::clamp needs it no higher than the
  // upper one.
  car->SetStars(std::clamp(stars, std::min(car->Stars(), 7), 7));
  _playerFleet->CurrentFleet().ChangeFirstCar(car);
}

bool Profile::IsNewCar(CarBaseId id) { return Contains(*Client().playerNotSeeYet->unlockedCar, id); }

bool Profile::IsNewCarExists() {
  return std::ranges::any_of(*Client().playerNotSeeYet->unlockedCar,
                             [](CarBaseId id) { return CarInfo::IsBaseSkin(id); });
}

CarBaseId Profile::GetFirstNewCar() {
  const std::vector<CarBaseId>& cars = Client().playerNotSeeYet->unlockedCar;
  return cars.empty() ? CarBaseId::None : cars.front();
}

void Profile::AddNewCarMark(CarBaseId id) {
  // Skins get no mark. A car that is marked already causes no second entry and no saving.
  if (CarInfo::IsBaseSkin(id) && AddOnce(Client().playerNotSeeYet.Edit().unlockedCar.Edit(), id))
    SaveProfileOnlyLocal();
}

void Profile::RemoveNewCarMark(CarBaseId id) {
  if (std::erase(Client().playerNotSeeYet.Edit().unlockedCar.Edit(), id) > 0) SaveProfileOnlyLocal();
}

// --- balances ---

int Profile::GetCashByType(TCashType type) { return CapAmount(Server().fund->values[type]); }

// Compared in the full 64 bits and not through GetCashByType, whose int couldn't hold a balance
// such as 3,000,000,000.
bool Profile::CanSpendCash(TCashType type, int64_t amount) { return Server().fund->values[type] >= amount; }

void Profile::ChangeFictiveCash(TCashType type, int amount) {
  // Starts from the real balance each time, so calls don't add up: with 100 in the fund, two calls
  // with 20 both leave 120. The fund itself isn't touched.
  Unsaved().fictiveCash[type] = GetCashByType(type) + amount;
  onProfileUpdate.SafetyInvoke();
  onChangedCash.SafetyInvoke(type);
}

// std::as_const selects the reading access, so that asking for a type doesn't add an entry for it.
int Profile::FictiveCash(TCashType type) { return std::as_const(Unsaved().fictiveCash)[type]; }

void Profile::InitFundsAtSessionStart() {
  // Taken once: later calls find the copy filled and leave it, so it keeps the balances of the
  // beginning while the fund moves on.
  if (_fundsAtSessionStart.empty() && Server().fund) _fundsAtSessionStart = *Server().fund->values;
}

int Profile::GetFundsAtSessionStartByType(TCashType type) const {
  return CapAmount(_fundsAtSessionStart[type]);
}

void Profile::AddDonatableResources(std::string_view itemId, int amount) {
  Upward<ItemReceiver>::Get().Add(itemId, amount, {});
  SaveProfile();
  onProfileUpdate.SafetyInvoke();
}

schema::CarTier Profile::MaxCarTier() {
  return GetCarTierByTrophy(RemotePrefabsManager::Prefabs(), Upward<LeagueState>::Get().RecordCups());
}

bool Profile::HasZODPointsAvailable() { return Server().clientValues->zodPointsAvailable > 0; }

bool Profile::HasFreeDaily() {
  for (const auto& item : Server().dailyItems->generatedItems) {
    // Items that are already purchased or that carry an info record don't count, whatever their
    // price.
    if (item->purchased || item->info) continue;
    const schema::Map<TCashType, int64_t>& price = item->price->values;
    // An item is free with no price at all or with a first price below 1, so 0 counts and 50
    // doesn't.
    if (price.empty() || price.begin()->second < 1) return true;
  }
  return false;
}

// --- boosters, rewards ---

bool Profile::HasBooster(schema::BoosterType type) { return Server().boosters->contains(type); }

std::string Profile::GetBoosterId(schema::BoosterType type) {
  const auto* booster = Server().boosters->Find(type);
  return booster ? *(*booster)->id : std::string();
}

std::shared_ptr<schema::BoosterPrefab> Profile::GetBooster(schema::BoosterType type) {
  if (!HasBooster(type)) return nullptr;
  std::string id = GetBoosterId(type);
  // The profile holds just the id of the booster; its prefab comes from the configuration. Null
  // can therefore also mean that the player has a booster whose id the configuration doesn't list.
  for (const auto& booster : RemotePrefabsManager::Prefabs().boosters)
    if (booster->id == id) return booster;
  return nullptr;
}

int Profile::GetBoosterTimeLeft(schema::BoosterType type) {
  const auto* booster = Server().boosters->Find(type);
  // Both times are in Unix seconds. An end at 1000 gives 60 at 940 and 0 at 1100, so a booster
  // that has run out doesn't show a negative time.
  return booster ? std::max((*booster)->endTime - UnbiasedTime::ToUnixSeconds(), 0) : 0;
}

bool Profile::HasOneTimeReward(std::string_view id) {
  return std::ranges::find(*Server().achievementRewardReceived, id) !=
         Server().achievementRewardReceived.end();
}

// It pays for an explanation that the player has read.
void Profile::CollectOneTimeReward(const std::string& id, std::function<void(bool)> onComplete) {
  // Here onComplete runs before this method returns, while on the other paths it runs after the
  // server's reply. Callers have to cope with both.
  if (HasOneTimeReward(id)) return onComplete(false);
  constexpr float secondsUntilSpinner = 2;
  const std::function<void()> endWait = Upward<WaitPopup>::Get().TimeoutAware(secondsUntilSpinner);
  server::AddOneTimeReward(id)
      .OnResult(this,
                [id, onComplete, endWait] {
                  // The wait is ended on success and on error alike; a path without this call
                  // would leave the spinner to its timeout.
                  endWait();
                  std::vector<std::string> rewards;
                  for (const auto& group : RemotePrefabsManager::Prefabs().oneTimeRewards)
                    if (group->id == id) rewards = group->rewardPool;
                  // Success is reported when the player collects, not when the reply arrives or
                  // the screen opens. An id without a group in the configuration opens the screen
                  // with an empty list.
                  Upward<RewardScreens>::Get().Open({.rewards = rewards,
                                                     .onCollect = [onComplete] { onComplete(true); },
                                                     .reason = Localize("Reading bonus")});
                })
      .OnError(this, [onComplete, endWait] {
        endWait();
        onComplete(false);
      });
}

void Profile::SaveCollectionsCard(CarBaseId id) { AddOnce(Unsaved().collectionCarsOpened, id); }
bool Profile::IsCollectionCardOpened(CarBaseId id) { return Contains(Unsaved().collectionCarsOpened, id); }

void Profile::StartFreeGachaTimer(int hours, int minutes, int seconds) {
  Unsaved().freeGachaFinish =
      DeviceNow() + std::chrono::hours(hours) + std::chrono::minutes(minutes) + std::chrono::seconds(seconds);
}
// Negative once the time is over. Without a started timer the finish is the clock's epoch, so the
// result is far below zero and the gacha counts as ready.
TimeSpan Profile::GetTimerFreeGachaEnd() { return Unsaved().freeGachaFinish - DeviceNow(); }

// --- race statistics ---

void Profile::UpdateStatsOnRaceStart() {
  // Counted at the start, so a race that is left before its end is included.
  Client().stats.Edit().raceCount = Client().stats->raceCount + 1;
  UpdateUsedCarStats();
  SaveProfile();
}

void Profile::UpdateUsedCarStats() {
  CarPtr car = _playerFleet->CurrentFleet().CurrentCar();
  if (!car) return;
  // Counts one use of the current car in a list, adding an entry for its model when there is none.
  // It serves the overall list and the list of today, so skins of one model share an entry in
  // both.
  auto count = [&](std::vector<std::shared_ptr<schema::CarUsageInfo>>& usage) {
    auto entry =
        std::ranges::find_if(usage, [&](const auto& info) { return info->carModel == car->ModelId(); });
    if (entry == usage.end())
      entry = usage.insert(entry, std::make_shared<schema::CarUsageInfo>(schema::CarUsageInfo{
                                      .carModel = car->ModelId(), .timesUsed = int16_t(0)}));
    // Stops at 32767, the largest int16_t; one more would turn the stored count negative.
    if ((*entry)->timesUsed < INT16_MAX) (*entry)->timesUsed = int16_t((*entry)->timesUsed + 1);
  };
  schema::Stats& stats = Client().stats.Edit();
  count(stats.carUsage.Edit());
  constexpr int32_t week = 604'800;  // seconds
  int32_t today = ToUnixTimestamp(StartOfDay(UnbiasedTime::Now()));
  schema::Map<int32_t, std::vector<std::shared_ptr<schema::CarUsageInfo>>> perDay;
  // Days older than a week are dropped by building the map anew. With today as day 10, days 3 to
  // 10 stay and day 2 goes, so at most today and the seven days before it are kept from the past.
  for (const auto& [day, usage] : stats.carUsagePerDay)
    if (day >= today - week) perDay[day] = usage;
  // Today's list is made here if this is the first race of the day. It has to be counted before
  // the new map is stored below.
  count(perDay[today]);
  stats.carUsagePerDay = perDay;
}

void Profile::UpdateStatsOnRaceEnd() {
  const RaceFacts& race = Upward<RaceFacts>::Get();
  if (!race.IsLeague()) return;
  std::optional<RaceFacts::Result> result = race.PlayerResult();
  // Without a settled result nothing is counted or saved, since a missing result can't be told
  // from a defeat.
  if (!result) return LogError("Cant get race result for player! Race stats wont be updated!");
  schema::Stats& stats = Client().stats.Edit();
  // The two counts are independent: one race can raise both, or the second without a win.
  if (result->isWinner) stats.leagueWins = stats.leagueWins + 1;
  if (result->isMvp) stats.leagueMvp = stats.leagueMvp + 1;
  SaveProfile();
}

}  // namespace zr
