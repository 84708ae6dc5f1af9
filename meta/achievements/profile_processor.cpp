// The mechanics of the collections' achievements that follow the profile.
#include <algorithm>

#include "foundation/saves/local_saves.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/achievements/achievement_processor.h"
#include "meta/achievements/collection_achievement.h"
#include "meta/achievements/counted_events.h"
#include "meta/upgrades/upgrade_display.h"
#include "meta/upgrades/upgrade_manager.h"
#include "schema/types/achievements.h"
#include "schema/types/cars.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "server/upward/league_state.h"

namespace zr {
namespace {

// Level and stars belong to a model, so sums over them take each model once, by its base car.
template <class Amount>
int SumOverBaseCars(Amount amount) {
  int sum = 0;
  for (const Profile::CarPtr& car : Profile::Instance()->CarList())
    if (CarInfo::IsBaseSkin(car->BaseId())) sum += amount(*car);
  return sum;
}

// Levels start at 1, so a car at level 5 has had 4 upgrades.
int CountLevelUps() {
  return SumOverBaseCars([](const OwnedCar& car) { return car.Level() - 1; });
}

int CountSoftCurrencySpentOnLevels() {
  return SumOverBaseCars([](const OwnedCar& car) {
    int spent = 0;
    // Adds up what the cost table holds for the levels already left behind: for a car at level 4
    // those of 1, 2 and 3. A level without a row adds nothing. Nothing is recorded when the player
    // pays, so a changed table changes the sum.
    for (int level = 1; level < car.Level(); level++)
      if (auto cost = UpgradeManager::GetCostCarUpgradeByLevel(car.ModelId(), car.data->tier, level))
        spent += cost->levelUpSoftCurrency;
    return spent;
  });
}

int CountPartsSpentOnStars() {
  return SumOverBaseCars([](const OwnedCar& car) {
    int spent = 0;
    // Stars that the model starts with cost nothing. From 2 base stars to 4 it takes the parts for
    // the steps from 2 and from 3. A negative answer is taken as 0, so it can't lower the sum.
    for (int stars = car.BaseStars(); stars < car.Stars(); stars++)
      spent += std::max(0, UpgradeManager::GetPartsForNextStar(stars));
    return spent;
  });
}

// The parts in hand over all models. The total falls when parts are spent, which is why
// FollowModelParts adds its rises and doesn't set the count to it.
int CountHeldModelParts() {
  int total = 0;
  for (const auto& [model, count] : Profile::Server().upgradeModelParts) total += count;
  return total;
}

// The list has an entry for each skin, while CarsCount takes a car once: five entries of three
// cars make 2 skins.
int CountOwnedSkins() {
  return int(Profile::Instance()->CarList().size()) - Profile::Instance()->CarsCount();
}

// Friends can be lost, but the count goes by the highest number seen, which is kept in the local
// saves. They are written only when that number rises, as this runs on profile updates.
int MostFriendsEver() {
  LocalSavesData& saves = LocalSaves::Saves();
  if (saves.maxFriendsCount < saves.friendsCount) {
    saves.maxFriendsCount = saves.friendsCount;
    LocalSaves::Save();
  }
  return saves.maxFriendsCount;
}

// Here the filter describes the cars to count, not the player's current one. Rarity matters only without class and tier.
bool IsCanEarnPoints(const OwnedCar& car, const schema::AchievementFilter* filter) {
  if (!filter) return true;
  const bool anyClass = filter->carClass == schema::CarClass::None,
             anyTier = filter->carTier == schema::CarTier::None;
  if (car.Level() < filter->carLevel) return false;
  // A filter for trucks without a tier takes trucks of any tier and doesn't look at `isRareCar`.
  // One with neither class nor tier takes every car of the required level, or just the rare ones
  // if it asks for them.
  if (anyClass && anyTier) return !filter->isRareCar || car.Rarity() == schema::CarRarity::Rare;
  return (anyClass || car.data->carClass == filter->carClass) &&
         (anyTier || car.data->tier == filter->carTier);
}

// Ties one achievement to the profile events of its mechanic. Some sources report amounts, which
// are added; the others recompute a whole value on an update and set it, so a repeated update
// doesn't count twice. The subscriptions have this object as their listener and end with it, so
// their callbacks may hold `this`.
class ProfileProcessor : public BaseAchievementProcessor {
 public:
  explicit ProfileProcessor(CollectionAchievement& achievement) : BaseAchievementProcessor(achievement) {}

  // False for a mechanic that isn't of this kind.
  bool Listen() {
    using enum schema::AchievementMechanicType;
    auto add = [this](int amount) { _achievement.IncreaseCount(amount); };
    auto passes = [this] { return Passes(); };
    switch (_achievement.MechanicType()) {
      case GEARS_COUNT: counted_events::CashGains(schema::TCashType::Gear, this, add, passes); break;
      case VAZIRURU_COUNT: counted_events::CashGains(schema::TCashType::Coin, this, add, passes); break;
      case OPEN_BOX_COUNT: counted_events::LootboxPickUps(this, add, passes); break;
      case COLLECTION_COUNT: SetOnUpdate([] { return Profile::Instance()->CarsCount(); }); break;
      case COLLECT_SKINS: SetOnUpdate(CountOwnedSkins); break;
      case CAR_UPGRADE: SetOnUpdate(CountLevelUps); break;
      case GLINTGOLD_ON_UPGRADES: SetOnUpdate(CountSoftCurrencySpentOnLevels); break;
      case CAR_PARTS_SPENT: SetOnUpdate(CountPartsSpentOnStars); break;
      case FRIENDS_COUNT: SetOnUpdate(MostFriendsEver); break;
      case TROPHY_COUNT: SetOnUpdate([] { return Upward<LeagueState>::Get().RecordCups(); }); break;
      case UPGRADE_SPEED: FollowParameter(schema::UpgradeParameter::MaxSpeed); break;
      case UPGRADE_ACCELERATION: FollowParameter(schema::UpgradeParameter::Acceleration); break;
      case COLLECT_CAR_CARDS: FollowModelParts(); break;
      case CARS_COUNT: FollowMatchingCars(); break;
      default: return false;
    }
    return true;
  }

 private:
  // The number given to the shared filter is that of friends here; in a race it is that of the
  // party's occupied slots.
  bool Passes() const { return IsPassFilter(LocalSaves::Saves().friendsCount); }

  // Nothing is computed at the subscription: the count is first set by the next profile update.
  // While the filter doesn't pass, the count stays as it was.
  void SetOnUpdate(std::function<int()> value) {
    Profile::onProfileUpdate.Add(this, [this, value] {
      if (Passes()) _achievement.SetCount(value());
    });
  }

  // 1 when a car reaches the current stage's value. It waits a frame for the bonus of the claim that caused the update.
  void FollowParameter(schema::UpgradeParameter parameter) {
    auto check = [this, parameter] {
      if (!Passes()) return;
      // The yes or no becomes 1 or 0. The stage is looked up at each check, so after a claim the
      // cars are measured against the next stage's value, and the count is set to 0 if none
      // reaches it. After the last stage, Stage() stays at that one.
      _achievement.SetCount(
          std::ranges::any_of(Profile::Instance()->CarList(), [&](const Profile::CarPtr& car) {
            return UpgradeDisplay::GetCarUpgradeParameter(*car, parameter) >=
                   _achievement.Stage().mechanicValue;
          }));
    };
    Profile::onProfileUpdate.Add(this,
                                 [this, check] { CoroutineStarter::InvokeAfterFrames(this, 1, check); });
  }

  void FollowModelParts() {
    // Parts held at the subscription are the starting point and don't count. Spending lowers
    // `last`: from 10 to 6 adds 0, and from there to 9 adds 3.
    Profile::onProfileUpdate.Add(this, [this, last = CountHeldModelParts()]() mutable {
      if (!Passes()) return;
      const int now = CountHeldModelParts();
      _achievement.IncreaseCount(std::max(0, now - std::exchange(last, now)));
    });
  }

  void FollowMatchingCars() {
    // Passes() isn't asked here, because this filter is applied to each car in the list. A car
    // that matches adds 1, its yes being summed as a number.
    Profile::onProfileUpdate.Add(this, [this] {
      _achievement.SetCount(SumOverBaseCars(
          [this](const OwnedCar& car) { return IsCanEarnPoints(car, _achievement.Filter()); }));
    });
  }
};

}  // namespace

std::unique_ptr<BaseAchievementProcessor> BaseAchievementProcessor::CreateForProfile(
    CollectionAchievement& achievement) {
  // The processor must exist before it can subscribe, as it is the listener itself. For a mechanic
  // that Listen doesn't know it is dropped again with nothing subscribed, and the caller gets
  // none.
  auto processor = std::make_unique<ProfileProcessor>(achievement);
  return processor->Listen() ? std::move(processor) : nullptr;
}

}  // namespace zr
