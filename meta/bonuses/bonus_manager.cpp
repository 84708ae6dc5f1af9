/*
 * Keeps running sums of granted bonuses in separate tables for all cars, for each model and for
 * each scene, beside the definitions read from the remote prefabs. Init has to come before the
 * grants, because each grant is checked against its definition. Readings add up the scopes they
 * name and only then apply the maximum, so the tables hold unclamped sums. The readings also feed
 * the simulation's list of values, the extra drops in rewards and the car's rank.
 */
#include "meta/bonuses/bonus_manager.h"

#include "foundation/text/enum_parsing.h"
#include "foundation/text/reward_strings.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "race/car/rating/collection_bonuses.h"
#include "schema/enumerations/cars.h"
#include "schema/types/collections.h"
#include "schema/types/prefabs.h"
#include "server/cars/car_info.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/rules/claimed_bonuses.h"

namespace zr {
namespace {

bool IsBonusIdValid(std::string_view id) {
  if (id.empty()) LogError("Invalid id: '{0}' !", id);
  return !id.empty();
}

// Zero, or an empty scope, where the table has no entry.
template <class Table, class Key>
const typename Table::mapped_type& EntryOf(const Table& table, const Key& key) {
  // Being static, it can be returned by reference. An unknown model gives an empty inner table and
  // the lookup in that gives zero, so nested calls need no checks, and reading never inserts an
  // entry.
  static const typename Table::mapped_type none{};
  auto found = table.find(key);
  return found == table.end() ? none : found->second;
}

// Finds a grade's name inside a longer item id. The result is empty if there is none, which
// GetBonusForUpgradePartDrop treats as unsupported.
template <class Grade>
std::string GradeNamedIn(std::string_view itemId) {
  const std::optional<Grade> grade = TryParsePartialEnumFromString<Grade>(itemId);
  return grade ? ToText(*grade) : std::string();
}

}  // namespace

BonusManager& BonusManager::Instance() { return WorldState<BonusManager>(); }

void BonusManager::Init() {
  // Old definitions must go first: the loading keeps the first record of an id, so a reload would
  // otherwise hold on to the old ones.
  Reset();
  InitBonusesData();
}

void BonusManager::Reset() {
  _idToBonusData.clear();
  _commonBonuses.clear();
  _modelBonuses.clear();
  _sceneBonuses.clear();
  _categoryIdToLevel.clear();
}

// A record without an id is left out. An unknown id or category is only logged, and the record is
// stored all the same.
void BonusManager::InitBonusesData() {
  const auto& records = RemotePrefabsManager::Prefabs().collectionBonuses;
  for (size_t index = 0; index < records.size(); index++) {
    const std::shared_ptr<schema::CollectionBonus>& record = records[index];
    if (record->id.empty()) {
      LogError("Bonus data index={0} with empty id in prefabs! Will no effect.", index);
      continue;
    }
    if (!ParseEnum<Type>(record->id)) LogError("Undefined bonus data id='{0}' !", record->id);
    // The record is shared with the prefabs, so this writes None into the loaded configuration
    // itself and not into a copy.
    if (record->categoryId.empty()) record->categoryId = ToText(BonusCategoryType::None);
    if (!ParseEnum<BonusCategoryType>(record->categoryId))
      LogError("Undefined category of bonus data id='{0}' category={1}!", record->id, record->categoryId);
    // The first record of an id wins, and a later one is logged and dropped.
    if (!_idToBonusData.try_emplace(*record->id, record).second)
      LogError("Already containig bonus data '{0}' index={1}! Will no effect.", record->id, index);
  }
}

// --- grants ---

bool BonusManager::Admit(const BonusReward& bonus) {
  // The checks run in order, and the category is counted only after all have passed. A caller must
  // therefore add the value whenever this returns true, or the count and the sums drift apart.
  if (!IsBonusIdValid(bonus.bonusId)) return false;
  // None with a value of zero stands for "no bonus" and is turned away without an error. Any other
  // value of zero or less is logged below.
  if (bonus.bonusValue == 0 && bonus.bonusId == ToText(Type::None)) return false;
  if (bonus.bonusValue <= 0) {
    LogError("Invalid value: anti-bonus '{0}' with value={1} !", bonus.bonusId, bonus.bonusValue);
    return false;
  }
  if (!IsBonusIdEnabled(bonus.bonusId)) return false;
  // Counts grants, not amounts or cars: one bonus for three models raises the level by one.
  _categoryIdToLevel[GetCategoryId(bonus.bonusId)]++;
  return true;
}

void BonusManager::AddBonus(const BonusReward& bonus) {
  if (Admit(bonus)) _commonBonuses[bonus.bonusId] += bonus.bonusValue;
}

void BonusManager::AddBonus(const std::vector<schema::CarModel>& models, const BonusReward& bonus) {
  // The empty list has to be tested before Admit, which would otherwise count a grant that reaches
  // no model.
  if (models.empty() || !Admit(bonus)) return;
  for (schema::CarModel model : models) _modelBonuses[model][bonus.bonusId] += bonus.bonusValue;
}

void BonusManager::AddBonus(SceneName scene, const BonusReward& bonus) {
  if (Admit(bonus)) _sceneBonuses[scene][bonus.bonusId] += bonus.bonusValue;
}

// --- readings ---

float BonusManager::Clamped(std::string_view id, float sum, std::string_view where) const {
  // Only the upper end is limited, and the sum itself stays as it is in the tables. With a maximum
  // of 10, a sum of 13 is logged and read as 10. The last argument serves the log message alone.
  if (!IsBonusIdValid(id)) return 0;
  const float limit = float(GetBonusData(id).maxValue);
  if (sum > limit)
    LogError("Big value: bonus '{0}' with value={1} clamps to max_value={2}{3}!", id, sum, limit, where);
  return std::min(sum, limit);
}

float BonusManager::GetBonusInternal(std::string_view id) const { return EntryOf(_commonBonuses, id); }

float BonusManager::GetBonus(std::string_view id) const { return Clamped(id, GetBonusInternal(id), {}); }

float BonusManager::GetBonus(schema::CarModel model, std::string_view id) const {
  return Clamped(id, GetBonusInternal(id) + EntryOf(EntryOf(_modelBonuses, model), id),
                 Format(" for '{0}'", model));
}

// The three scopes are added before the limit is applied. With 4 for all cars, 5 for the model, 3
// for the scene and a maximum of 10, this returns 10 and not 12.
float BonusManager::GetBonus(schema::CarModel model, SceneName scene, std::string_view id) const {
  const float sum = GetBonusInternal(id) + EntryOf(EntryOf(_modelBonuses, model), id) +
                    EntryOf(EntryOf(_sceneBonuses, scene), id);
  return Clamped(id, sum, Format(" for '{0}' at '{1}'", model, scene));
}

// Admit lets only positive values through, so an entry in the table means that the bonus was
// really granted to all cars.
bool BonusManager::IsCommonBonusSet(std::string_view id) const {
  return IsBonusIdValid(id) && _commonBonuses.contains(id);
}

float BonusManager::GetBonusProduct(schema::CarModel model, SceneName scene, Type type) const {
  return BonusProduct(type, GetBonus(model, scene, ToText(type)));
}

std::vector<float> BonusManager::GetBonusValues(schema::CarModel model, SceneName scene) const {
  std::vector<float> values;
  // The result is positional: each value belongs to the entry at the same index, so readers must
  // go by the same order of entries.
  for (const CollectionBonuses::Entry& entry : CollectionBonuses::entries)
    values.push_back(GetBonusProduct(model, scene, Type(entry.type)));
  return values;
}

// --- definitions ---

const schema::CollectionBonus& BonusManager::GetBonusData(std::string_view id) const {
  // Static, so the reference stays valid after the return. An unknown id leaves a null pointer in
  // the lookup, which is replaced by this one.
  static const schema::CollectionBonus none;
  const auto& record = EntryOf(_idToBonusData, id);
  return record ? *record : none;
}

bool BonusManager::IsBonusIdEnabled(std::string_view id) const { return GetBonusData(id).isEnabled; }

// Falls back to None for an id without a definition, so the result can be used as a key for the
// levels.
std::string BonusManager::GetCategoryId(std::string_view bonusId) const {
  const std::string& category = GetBonusData(bonusId).categoryId;
  return category.empty() ? ToText(BonusCategoryType::None) : category;
}

std::vector<std::string> BonusManager::GetAllCategoryIds() {
  std::vector<std::string> ids;
  for (const EnumInfo::Member& member : EnumOf<BonusCategoryType>().Members()) ids.emplace_back(member.name);
  return ids;
}

int BonusManager::GetCategoryLevel(std::string_view categoryId) const {
  return IsBonusIdValid(categoryId) ? EntryOf(_categoryIdToLevel, categoryId) : 0;
}

// --- rewards ---

float BonusManager::GetBonusForUpgradePartDrop(std::string_view grade) const {
  // The grade is only a part of the bonus type's name, hence the partial match. An empty grade
  // isn't matched at all; it is logged and gives zero.
  const std::optional<Type> type = grade.empty() ? std::nullopt : TryParsePartialNameToEnum<Type>(grade);
  if (!type) LogError("Unsupported drop bonus : {0}", grade);
  return type ? GetBonus(*type) : 0;
}

float BonusManager::GetBonusForDropUpgradeItem(std::string_view itemId, UpgradePartType type) const {
  if (type == UpgradePartType::TierBlueprint)
    return GetBonusForUpgradePartDrop(GradeNamedIn<schema::TierBlueprintType>(itemId));
  if (type == UpgradePartType::ClassMaterial)
    return GetBonusForUpgradePartDrop(GradeNamedIn<schema::ClassMaterialType>(itemId));
  return 0;  // car parts and tools have no such bonus
}

// Works on its own copy of the list and returns it in the same order. Entries that aren't upgrade
// parts, or that can't be parsed, stay as they were.
std::vector<std::string> BonusManager::AddBonusToRewards(std::vector<std::string> rewards) const {
  for (std::string& reward : rewards) {
    if (DropItemsInfo::GetDropItemType(reward) != DropType::UpgradePart) continue;
    const std::optional<RewardDrop> drop = TryToParseIdProbabilityCountString(reward);
    if (!drop) continue;
    const int extra = ToInt(GetBonusForDropUpgradeItem(drop->id, GetItemTypeByName(drop->id)));
    // The extra goes to both ends, so the spread remains: 3 to 5 with an extra of 2 becomes 5 to
    // 7.
    const int min = drop->min.count + extra, max = drop->max.count + extra;
    reward = min == max ? Format("{0}#{1}", drop->id, min)
                        : ComposeIdCountString(drop->id, ToInt(drop->probability), min, max);
  }
  return rewards;
}

// --- rank ---

int BonusManager::GetBonusCarRankGain(std::string_view id, float value) const {
  // Takes the value from the caller and not from the grants, so it also works for bonuses that
  // haven't been claimed yet.
  return BonusRankGain(GetBonusData(id), value);
}

// Goes through all bonus types and rates each one's clamped sum for the model. Bonuses tied to a
// scene are not part of it.
int BonusManager::GetOverallBonusCarRankGain(schema::CarModel model) const {
  int gain = 0;
  for (const EnumInfo::Member& bonus : EnumOf<Type>().Members())
    gain += GetBonusCarRankGain(bonus.name, GetBonus(model, bonus.name));
  return gain;
}

int BonusManager::GetOverallBonusCarRankGain(schema::CarBaseId baseId) const {
  return GetOverallBonusCarRankGain(CarInfo::TryGetModelByBaseId(baseId));
}

}  // namespace zr
