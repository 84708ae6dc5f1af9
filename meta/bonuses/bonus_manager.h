#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/scenes/scene_name.h"
#include "meta/upgrades/upgrade_part_type.h"
#include "race/upward/modes/collection_bonus_source.h"
#include "schema/enumerations/collections.h"
#include "schema/enumerations/common.h"

namespace zr::schema {
struct CollectionBonus;
}

namespace zr {

// The configuration names a bonus's category by these names.
enum class BonusCategoryType { None, Speed, Acceleration, Nitro, Economy, Drift };

struct BonusReward {
  std::string bonusId;  // the name of a TCollectionBonusType
  float bonusValue = 0;

  bool IsSomething() const { return bonusValue != 0 && !bonusId.empty(); }
};

// Adds up the bonuses of everything that the player has claimed in the collections. A bonus holds for every car, for one
// model or in one race scene; a reading sums the scopes that it names and is held to the bonus's maximum. Nothing is
// stored: CollectionsManager enrols all bonuses again whenever it rebuilds.
class BonusManager : public Living, public CollectionBonusSource {
 public:
  using Type = schema::TCollectionBonusType;

  static BonusManager& Instance();  // empty until the collections are built

  void Init();  // forgets all grants and reads the configuration's definitions
  void Reset();

  // --- grants; those of a bonus that is undefined or disabled don't count ---
  void AddBonus(const BonusReward& bonus);
  void AddBonus(schema::CarModel model, const BonusReward& bonus) { AddBonus(std::vector{model}, bonus); }
  void AddBonus(const std::vector<schema::CarModel>& models, const BonusReward& bonus);
  void AddBonus(SceneName scene, const BonusReward& bonus);

  // --- readings ---
  float GetBonus(Type type) const { return GetBonus(ToText(type)); }
  float GetBonus(std::string_view id) const;
  float GetBonus(schema::CarModel model, std::string_view id) const;
  float GetBonus(schema::CarModel model, SceneName scene, std::string_view id) const;
  float GetBonusInternal(std::string_view id) const;  // for every car, without the maximum
  bool IsCommonBonusSet(std::string_view id) const;
  // In the form that the simulation uses: a factor for the percentages that scale something, else the sum itself.
  float GetBonusProduct(schema::CarModel model, SceneName scene, Type type) const;
  std::vector<float> GetBonusValues(schema::CarModel model, SceneName scene) const override;

  // --- definitions ---
  const schema::CollectionBonus& GetBonusData(std::string_view id) const;  // an empty one for an unknown id
  bool IsBonusIdEnabled(std::string_view id) const;
  std::string GetCategoryId(std::string_view bonusId) const;
  static std::vector<std::string> GetAllCategoryIds();
  int GetCategoryLevel(std::string_view categoryId) const;  // how many grants it has had
  int GetCategoryLevel(BonusCategoryType category) const { return GetCategoryLevel(ToText(category)); }

  // --- more materials and blueprints in rewards ---
  float GetBonusForUpgradePartDrop(std::string_view grade) const;  // "Special", "Prototype"
  float GetBonusForDropUpgradeItem(std::string_view itemId, UpgradePartType type) const;
  std::vector<std::string> AddBonusToRewards(std::vector<std::string> rewards) const;

  // --- what bonuses add to a car's rank ---
  int GetBonusCarRankGain(std::string_view id, float value) const;
  int GetOverallBonusCarRankGain(schema::CarModel model) const override;
  int GetOverallBonusCarRankGain(schema::CarBaseId baseId) const;

 private:
  template <class T>
  using ById = std::map<std::string, T, std::less<>>;

  void InitBonusesData();
  bool Admit(const BonusReward& bonus);  // and counts it for its category
  float Clamped(std::string_view id, float sum, std::string_view where) const;

  ById<std::shared_ptr<schema::CollectionBonus>> _idToBonusData;
  ById<float> _commonBonuses;
  std::map<schema::CarModel, ById<float>> _modelBonuses;
  std::map<SceneName, ById<float>> _sceneBonuses;
  ById<int> _categoryIdToLevel;
};

}  // namespace zr
