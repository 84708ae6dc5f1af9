/*
 * Keeps the running season in step with the game server and answers questions about its pass, cars
 * and art. A status reply names the season; UpdateStateFromProfile then refreshes the progress,
 * the new-season checker, the levels, the saved art preference and the unavailable cars, in that
 * order. The same refresh follows pushes and claims. An end checker asks the server again after an
 * error or when the season's time is up. The last level announced is held outside the manager, so
 * that a level-up missed by push can be made up for at the next status.
 */
#include "meta/seasons/seasons_manager.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/dev/automatic_popups.h"
#include "foundation/localization/localization.h"
#include "meta/features/features_locker.h"
#include "meta/registry/backend_activity_end_checker.h"
#include "meta/rewards/rewards_manager.h"
#include "meta/seasons/season_art.h"
#include "meta/tutorial/tutorial_manager.h"
#include "meta/upward/item_icons.h"
#include "meta/upward/season_screens.h"
#include "platform/content/storage.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "schema/enumerations/seasons_calls.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/calls/league_calls.h"
#include "server/cars/car_info.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/economy/analytic_event_income.h"

namespace zr {

using schema::CarBaseId;

template struct Registered<SeasonsManager>;

namespace {

// UpdateStateFromProfile saves it and the static IsSeasonsArtUsed reads it, so the last saved
// answer is there even without an instance.
constexpr std::string_view seasonArtPreference = "IsSeasonsEnabled";

// Of the race pass, as far as the player has heard of it.
struct AnnouncedLevel {
  // With both parts in the key, a level is never compared with that of another account or season.
  std::string pass;  // its account and season; empty while it is locked
  int level = 0;
};

struct ComingSeason {
  DateTime start;
  SeasonsManager::Config config;
};

// In the order of the configuration.
std::vector<ComingSeason> GetComingSeasons() {
  std::vector<ComingSeason> seasons;
  for (const SeasonsManager::Config& config : RemotePrefabsManager::Prefabs().seasonsConfig) {
    const std::optional<DateTime> start = ParseDateTime(config->startTime);
    if (!start) LogError("The season '{0}' has no valid start: '{1}'", *config->seasonId, *config->startTime);
    // A season that starts at this very moment is no longer coming. One without a valid start is
    // logged and left out.
    if (start && *start > UnbiasedTime::Now()) seasons.push_back({*start, config});
  }
  return seasons;
}

CarBaseId GetPremiumCarOfLevel(const SeasonLevels::Level& level) {
  for (const SeasonLevels::Reward& reward : level.rewards)
    if (const CarBaseId car = RewardsManager::GetRewardCarBaseId(reward.reward);
        reward.premium && car != CarBaseId::None)
      return car;
  return CarBaseId::None;
}

}  // namespace

void SeasonsManager::Describe(FieldTable& table) {
  table.Field("seasonEndChecker", &SeasonsManager::_seasonEndChecker);
  table.Field("visual", &SeasonsManager::_visual);
}

void SeasonsManager::Init() {
  SingletonDontdestroy::Init();
  Upward<SeasonState>::Offer(this);
  Upward<SeasonScenes>::Offer(this);
}

// Runs again for every new account.
void SeasonsManager::LateInit() {
  // Removed first, so that the handler is registered once however often this runs.
  FeatureLock::onNewUnlock.Remove(this, &SeasonsManager::OnNewUnlock);
  FeatureLock::onNewUnlock.Add(this, &SeasonsManager::OnNewUnlock);
}

void SeasonsManager::OnNewUnlock(Feature feature) {
  if (feature == Feature::Seasons) GetStateFromServer();
}

void SeasonsManager::OnFrame() {
  constexpr double secondsBetweenTicks = 0.5;
  if (Time::Now() <= _nextUpdateTickTime) return;
  _updates.Tick();
  // Counted from the end of the tick, so time lost in a slow frame isn't caught up. After a tick
  // at 10.0 the next comes with the first frame later than 10.5.
  _nextUpdateTickTime = Time::Now() + secondsBetweenTicks;
}

void SeasonsManager::Reset() {
  _progress.Reset();
  // Updates of the profile are ignored from here until the next status arrives and registers the
  // handler again.
  Profile::onProfileUpdate.Remove(this, &SeasonsManager::OnProfileUpdate);
}

// --- following the game server ---

void SeasonsManager::GetStateFromServer() {
  const auto call = server::GetSeasonStatus();
  // The retry calls this same method, so a lasting failure leads from one wait to the next.
  call.OnError(this, [this] { _seasonEndChecker->WaitAgain([this] { GetStateFromServer(); }); });
  call.OnResult(this, [this](const schema::TGetSeasonStatusResponse& status) {
    // The profile matters from the first status on, and again for the account that follows a reset.
    Profile::onProfileUpdate.Remove(this, &SeasonsManager::OnProfileUpdate);
    Profile::onProfileUpdate.Add(this, &SeasonsManager::OnProfileUpdate);
    // The id must be set before the profile is read: the progress is looked up by it, and the
    // new-season checker is skipped until there has been a status.
    _progress.SetSeason(status.seasonId);
    UpdateStateFromProfile();
    const AnnouncedLevel now{
        IsSeasonUnlocked() ? *Profile::Instance()->profile.playerTag + _progress.SeasonId() : "",
        PassLevel()};
    // The new level is stored even if nothing is announced, and so becomes the base for the next
    // status. With 4 stored and 6 reported for the same pass, one level-up is queued, not two. If
    // a push has already raised the stored level to 6, nothing is.
    const AnnouncedLevel before = std::exchange(WorldState<AnnouncedLevel>(), now);
    // The push may have got lost with a connection.
    if (AutomaticPopups::AreOn() && !now.pass.empty() && now.pass == before.pass && now.level > before.level)
      _updates.EnqueueUpdate(
          {.type = schema::TSeasonProgressUpdateEventType::LevelUp, .seasonId = _progress.SeasonId()});
    if (status.seasonId.empty())
      _seasonEndChecker->Clear();
    else
      _seasonEndChecker->StartWaitingForActivityEnd(status.startTime, status.endTime,
                                                    [this] { GetStateFromServer(); });
    onUpdateState.SafetyInvoke();
  });
}

void SeasonsManager::OnProfileUpdate() {
  if (!IsSeasonActiveAndUnlocked()) return;
  // The levels take their claimed and locked flags from the progress, so it has to be refreshed
  // first.
  _progress.Init(Profile::Server().seasonProgressList);
  _levels.UpdateLevelsSeason();
}

void SeasonsManager::OnUpdateEvent(const schema::TSeasonProgressUpdateEvent& event) {
  // Done before the event is queued and the listeners are called, so that they find the refreshed
  // progress and levels.
  UpdateStateFromProfile();
  _updates.EnqueueUpdate(event);
  if (event.type != schema::TSeasonProgressUpdateEventType::LevelUp) return;
  // Marks the pushed level as announced. From 4 it becomes 5, and a status that reports 5 then
  // queues no second level-up.
  WorldState<AnnouncedLevel>().level++;
  onLevelUp.SafetyInvoke();
}

void SeasonsManager::UpdateStateFromProfile() {
  LogInfo("[SEASONSMANAGER] ====== Update State From Profile =====");
  _progress.Init(Profile::Server().seasonProgressList);
  // Before the first status no season counts as active, which doesn't mean that the player's has ended.
  if (_progress.HasStatus()) _newSeasonChecker.UpdateState(_progress);
  if (_newSeasonChecker.IsSeasonFinished()) {
    // The listeners get the checker's own string by reference, so it may be cleared only after
    // they have run.
    onFinishSeason.SafetyInvoke(_newSeasonChecker.FinishedSeasonId());
    _newSeasonChecker.ClearFinishStatus();
  }
  _levels.UpdateLevelsSeason();
  Preferences::Set(seasonArtPreference, int(IsSeasonActiveAndUnlocked()));
  Preferences::Save();
  UpdateCurrentlyUnavailableCarsList();
}

// --- the season ---

bool SeasonsManager::IsSeasonUnlocked() { return FeaturesLocker::IsUnlocked(Feature::Seasons); }

bool SeasonsManager::IsSeasonTutorialComplete() {
  return TutorialManager::IsBlockComplete(DynamicTutorialBlockType::SeasonsPass);
}

int SeasonsManager::GetRacesLeftToUnlock() {
  // With a setting of 10 and 7 races done, 3 are left. After 12 races it is 0 and not -2.
  return std::max(0, RemotePrefabsManager::GetCustomSettingInt("Seasons") - Profile::Server().completedRaces);
}

SeasonsManager::Config SeasonsManager::GetConfig(std::string_view seasonId) {
  return FindRecord(RemotePrefabsManager::Prefabs().seasonsConfig, &schema::TSeasonConfig::seasonId,
                    seasonId);
}

std::string SeasonsManager::GetSeasonName(std::string_view seasonId) {
  // The id serves as the text key too: GetNextSeasonInfo localises it directly. An id that isn't
  // configured gives an empty name.
  return GetConfig(seasonId) ? std::string(seasonId) : std::string();
}

int SeasonsManager::StartOfSeasonTimeStamp() const { return _seasonEndChecker->StartTimestamp(); }

int SeasonsManager::EndOfSeasonTimeStamp() const { return _seasonEndChecker->EndTimestamp(); }

TimeSpan SeasonsManager::EndOfSeasonTimeSpan() const {
  return FromUnixTimeStampSeconds(EndOfSeasonTimeStamp()) - UnbiasedTime::Now();
}

SeasonInfo SeasonsManager::GetCurrentSeasonInfo() const {
  return {Localize(CurrentSeasonName()), StartOfSeasonTimeStamp(), EndOfSeasonTimeStamp()};
}

std::optional<SeasonInfo> SeasonsManager::GetNextSeasonInfo() {
  const std::vector<ComingSeason> seasons = GetComingSeasons();
  if (seasons.empty()) return std::nullopt;
  // The seasons are in the order of the configuration, not by date, so the first one needn't be
  // the nearest.
  const ComingSeason next = std::ranges::min(seasons, {}, &ComingSeason::start);
  // The end stays 0 here, so of the waiting times only the one till the start means something.
  return SeasonInfo{Localize(next.config->seasonId), ToUnixTimestamp(next.start)};
}

void SeasonsManager::CheckForNewSeason() {
  if (!_newSeasonChecker.IsNewSeason() || !IsSeasonActiveAndUnlocked()) return;
  SetSeasonIsSeen();
  // The popup waits for the tutorial, but onStartNewSeason goes out either way.
  if (IsSeasonTutorialComplete()) Upward<SeasonScreens>::Get().OpenDescriptionPopup();
  UpdateCurrentlyUnavailableCarsList();
  onStartNewSeason.SafetyInvoke();
}

// --- the race pass ---

int SeasonsManager::MaxLevelBeforePlus() const {
  return _levels.Levels().empty() ? 0 : _levels.Levels().back().level;
}

// The caller chooses which of the season's item ids to look up by passing a pointer to that field.
// Null when the season has no configuration.
ShopItemPtr SeasonsManager::GetPassShopItem(schema::Field<std::string> schema::TSeasonConfig::*id) const {
  const Config config = CurrentConfig();
  return config ? ShopItems::GetItem((*config).*id) : nullptr;
}

void SeasonsManager::ClaimSeasonPassLevelRewards(int level, int rewardIndex,
                                                 std::function<void()> onSuccess) {
  const Ref<SeasonsManager> self = Instance();
  if (!self) return;
  // A copy, which the reply handler captures by value. The levels may be rebuilt before the reply
  // comes, and a reference into them would then dangle.
  const std::optional<SeasonLevels::Reward> reward = self->_levels.GetRewardById(level, rewardIndex);
  if (!reward) return LogError("The race pass has no reward {0} at level {1}", rewardIndex, level);
  AnalyticEventIncome::BeforeIncome();
  server::ClaimSeasonPassLevelRewards({.level = level, .reward = reward->reward, .premium = reward->premium})
      .OnResult(self.Get(), [=](const schema::TClaimSeasonLevelRewardResponse& reply) {
        // With another code nothing is shown or refreshed, and onSuccess isn't called.
        if (reply.code != schema::TClaimSeasonLevelRewardResponseCode::ok) return;
        AnalyticEventIncome::LogOnSeasonRoadReward(level, reward->premium, reply.rewards);
        // A car is presented by its unboxing. Whoever has it gets what its cell hasn't named.
        if (std::ranges::none_of(*reply.rewards, [](const std::string& item) {
              return ParseEnum<CarBaseId>(item).has_value();
            }))
          Upward<SeasonScreens>::Get().OpenRewardPopup(reply.rewards,
                                                       *reply.rewards == ItemList{reward->reward});
        // Refreshed before onSuccess, so that the callback reads the rebuilt levels.
        self->UpdateStateFromProfile();
        if (onSuccess) onSuccess();
      });
}

void SeasonsManager::LevelIsUpdated() {
  if (!Instance()) return;
  Instance()->UpdateStateFromProfile();
  Instance()->onLevelUpdated.SafetyInvoke();
}

// --- the season's cars ---

CarBaseId SeasonsManager::GetFirstPremiumCar() const { return GetPremiumCarOfLevel(At(_levels.Levels(), 0)); }

// Looks only at the last configured level. A premium car on an earlier one doesn't count.
CarBaseId SeasonsManager::GetLastPremiumCar() const {
  return GetPremiumCarOfLevel(At(_levels.Levels(), int(_levels.Levels().size()) - 1));
}

CarBaseId SeasonsManager::GetVipPremiumCar() const {
  const Config config = CurrentConfig();
  // If the reward holds several cars, the first one is taken.
  return config ? At(RewardsManager::TryGetRewardCarBaseIds(config->vipReward), 0, CarBaseId::None)
                : CarBaseId::None;
}

CarBaseId SeasonsManager::GetUniqueSkinCar() const {
  for (const SeasonLevels::Level& level : _levels.Levels()) {
    for (const SeasonLevels::Reward& reward : level.rewards) {
      const CarBaseId car = RewardsManager::GetRewardCarBaseId(reward.reward);
      // Passes over premium cars and base skins, so the result is the earliest free car that is a
      // skin of its own.
      if (!reward.premium && car != CarBaseId::None && !CarInfo::IsBaseSkin(car)) return car;
    }
  }
  return CarBaseId::None;
}

bool SeasonsManager::IsCurrentSeasonCar(CarBaseId car) {
  const Config config = Instance() ? Instance()->CurrentConfig() : nullptr;
  return config && Contains(*config->carsList, car);
}

bool SeasonsManager::IsCarUnavailable(CarBaseId car) {
  return Contains(GetCurrentlyUnavailableCarIds(), car);
}

std::vector<CarBaseId> SeasonsManager::GetCurrentlyUnavailableCarIds() {
  const Ref<SeasonsManager> self = Instance();
  if (!self) return {};
  // Built at the first request if no refresh has done it yet. The caller gets a copy, which a
  // later rebuild doesn't change.
  if (!self->_currentlyUnavailableCarIds) self->UpdateCurrentlyUnavailableCarsList();
  return *self->_currentlyUnavailableCarIds;
}

// Seasons come round again with the same cars. Those of a season that has begun are available, even before the server
// has named it: the collections are built first.
void SeasonsManager::UpdateCurrentlyUnavailableCarsList() {
  std::vector<ComingSeason> coming = GetComingSeasons();
  // The season that the server has named is taken out even if its configured start still lies
  // ahead by this clock. It then counts among the others below and frees its cars.
  std::erase_if(coming,
                [&](const ComingSeason& season) { return *season.config->seasonId == _progress.SeasonId(); });
  std::vector<CarBaseId>& cars = _currentlyUnavailableCarIds.emplace();
  for (const ComingSeason& season : coming)
    cars.insert(cars.end(), season.config->carsList.begin(), season.config->carsList.end());
  // A car stays unavailable only if no season outside the coming ones has it. If a coming season
  // lists cars A and B and a past one lists B, only A remains.
  for (const Config& config : RemotePrefabsManager::Prefabs().seasonsConfig)
    if (std::ranges::count(coming, config, &ComingSeason::config) == 0)
      std::erase_if(cars, [&](CarBaseId car) { return Contains(*config->carsList, car); });
}

// --- the season's art ---

bool SeasonsManager::IsSeasonsArtUsed() { return Preferences::GetInteger(seasonArtPreference) != 0; }

Ref<SeasonsCustomVisual> SeasonsManager::Visual() { return Instance() ? Instance()->_visual : nullptr; }

std::vector<std::string> SeasonsManager::GetSliderImages(bool small) const {
  std::vector<std::string> names;
  // The uneven underscores are part of the names and have to match the pictures. For a season "s1"
  // the first small one is "Slider_s1_Car1_small".
  for (const char* picture : {"_Car1", "_Car_2", "_Skin", "_Unlock", "_LevelUp"})
    names.push_back("Slider_" + _progress.SeasonId() + picture + (small ? "_small" : ""));
  return names;
}

std::vector<std::shared_ptr<Sprite>> SeasonsManager::GetSliderSprites(const std::vector<std::string>& names) {
  std::vector<std::shared_ptr<Sprite>> sprites;
  for (const std::string& name : names) sprites.push_back(Upward<ItemIcons>::Get().GetSeasonSlider(name));
  return sprites;
}

SceneName SeasonsManager::TrySwitchScene(SceneName scene) const {
  if (!IsSeasonActiveAndUnlocked()) return scene;
  const auto switches = SeasonsResourcesSwitchAsset::Load();
  if (!switches) {
    LogError("GlobalEventSceneSwitchAsset not found");
    return scene;
  }
  const auto* pair = FindEntry(switches->switchScenePairs,
                               &SeasonsResourcesSwitchAsset::SwitchScenePair::seasonId, _progress.SeasonId());
  // A season's pair replaces one scene only. Other scenes come back unchanged.
  return pair && pair->prevScene == scene ? pair->newScene : scene;
}

std::string SeasonsManager::TrySwitchResourceBySeason(std::string_view seasonId,
                                                      std::string_view resourceName) {
  // The season comes from the caller, and whether it is running isn't checked. Without the asset
  // the name comes back as it was.
  const auto switches = SeasonsResourcesSwitchAsset::Load();
  return switches ? switches->GetSwitchResourceName(std::string(seasonId), std::string(resourceName))
                  : std::string(resourceName);
}

}  // namespace zr
