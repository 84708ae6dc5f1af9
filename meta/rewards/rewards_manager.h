#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "meta/rewards/drop_items_info.h"
#include "schema/enumerations/common.h"
#include "server/upward/item_receiver.h"

namespace zr::schema {
struct Mail;
struct TConvertibleItem;
struct TGameEventPrefab;
struct TGameEventRaceGoal;
struct TLootbox;
}  // namespace zr::schema

namespace zr {

struct RewardCar {
  schema::CarModel model = schema::CarModel::None;
  schema::CarBaseId baseId = schema::CarBaseId::None;
  int level = 1;
  bool operator==(const RewardCar&) const = default;
};

struct CarModelParts {
  schema::CarModel model = schema::CarModel::None;
  int count = 0;
  bool operator==(const CarModelParts&) const = default;
};

// What an entry of a list of random drops promises.
template <class What>
struct RandomDrop {
  What what;
  float probability = 100;  // percent
  int minCount = 1, maxCount = 1;
  bool operator==(const RandomDrop&) const = default;
};

// Reads lists of rewards for the screens that show them: which cars, parts, boxes and currencies they hold. Items that
// are something else are left out of each answer. It changes nothing in the profile.
class RewardsManager : public SingletonDontdestroy<RewardsManager>, public ItemReceiver {
 public:
  static constexpr size_t rewardsPerScreen = 4;

  // --- cars. An item names a base id or a model; a model stands for its default base id if that is asked for. ---
  static std::optional<RewardCar> TryGetRewardCar(std::string_view item, bool useDefaultBaseId);
  static std::vector<RewardCar> TryGetRewardCars(const ItemList& items, bool useDefaultBaseId);
  static schema::CarBaseId GetRewardCarBaseId(std::string_view item);  // None for another item
  static std::vector<schema::CarBaseId> TryGetRewardCarBaseIds(const ItemList& items);
  // The models of which the list gives the car itself, not only parts or another skin.
  static std::vector<schema::CarModel> GetWholeCars(const ItemList& items);
  static std::vector<schema::CarTier> TryGetRewardCarTiers(const ItemList& items);
  static bool IsSkin(std::string_view itemId);        // a car that is not the base car of its model
  static ItemList FilterCars(const ItemList& items);  // without the cars

  // --- upgrade parts ---
  static std::vector<UpgradePartDrop> TryGetRewardUpgradeParts(const ItemList& items);
  // Of type Unknown for another item.
  static UpgradePartDrop TryGetRewardUpgradePart(const std::string& item);
  static std::vector<CarModelParts> TryGetRewardCarParts(const ItemList& items);
  static std::optional<CarModelParts> IsCarPartReward(std::string_view item);
  static std::vector<CarModelParts> GetMailUpgradeParts(const schema::Mail& mail);

  // --- what the player will get. Ask before it is claimed. ---
  // For a model's parts: as many as his car can use, and money for the rest.
  static ItemList GetGainedParts(schema::CarModel model, int count);
  static std::vector<schema::CarBaseId> CarsToUnpack(const ItemList& items);  // those that he hasn't yet
  static ItemList PartsForOwnedCars(const ItemList& items);  // in place of those of the cars that he has
  // Universal parts become what the car gets for them.
  static ItemList ConvertRevardsWithUVP(const ItemList& items, schema::CarModel model);

  // --- random drops ---
  static std::optional<RandomDrop<schema::CarModel>> TryGetDropRewardCar(std::string_view entry);
  static std::vector<RandomDrop<schema::CarModel>> TryGetDropRewardCars(const ItemList& entries);
  static std::vector<RandomDrop<std::string>> TryGetDropRewardUpgradeParts(const ItemList& entries);
  // Logs other entries.
  static std::vector<RandomDrop<std::string>> TryGetDropRewardCurrency(const ItemList& entries);

  // --- lootboxes ---
  static std::vector<std::shared_ptr<schema::TLootbox>> TryGetRewardLootboxes(const ItemList& items);
  static bool IsMvp(std::string_view lootboxId);

  // --- showing rewards ---
  struct TextView {
    std::string spriteTag;
    int count = 0;
  };
  static std::optional<TextView> TryGetRewardTextView(std::string_view item);
  // What it was converted to, or itself.
  static ItemList GetGainedItems(const schema::TConvertibleItem& reward);
  static ItemList StackRewards(const ItemList& items);  // one item for each id, which is then in lower case
  static bool IsRewardValid(DropType type);             // the rewards screen can show it
  // Shows what can be shown, stacked, a few at a time. Calls back at once when there is nothing.
  void ShowManyRewards(const ItemList& items, std::function<void()> onComplete);
  static void ShowRewardSequenceScreen(const ItemList& items, std::function<void()> onComplete);

  // --- goals of game events ---
  static std::vector<std::shared_ptr<schema::TGameEventRaceGoal>> GetEventRaceGoals(
      const schema::TGameEventPrefab& event);
  static std::string GetEventChampionshipGoalText(bool isPlace, bool isSpecific, int value);
  static std::string GetEnding(int place);  // the "st" of "1st"

  void Add(std::string_view itemId, int amount, std::string_view productId) override;
  void Init() override;

 private:
  Routine ShowInBatches(ItemList items, std::function<void()> onComplete);
};

}  // namespace zr
