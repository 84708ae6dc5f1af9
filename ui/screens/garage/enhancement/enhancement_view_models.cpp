/*
 * Turns a flat list of bonus lines into the two sides of the bonuses popup. The popup's Init
 * collects the lines for a car, the economy or a city, and FillBonusGroups sums them into rows by
 * category. The selected row's bonus id then picks the lines from which the ways to improve are
 * chosen, with a different rule for each tab, and sorted. The selection is a pair of indices into
 * the finished groups, so the groups have to be filled first.
 */
#include "ui/screens/garage/enhancement/enhancement_view_models.h"

#include "foundation/containers/lists.h"
#include "foundation/text/text.h"
#include "meta/bonuses/bonus_texts.h"
#include "meta/collections/skins_collection.h"
#include "meta/inventory/inventory.h"
#include "schema/types/collections.h"
#include "ui/screens/garage/car_list/car_list_service.h"

namespace zr {
namespace {

// Takes the list by value, so the caller's lines stay as they are; the order is kept.
template <class Test>
BonusItems LinesWhere(BonusItems lines, Test test) {
  std::erase_if(lines, std::not_fn(test));
  return lines;
}

// The cast throws std::bad_cast on another type, so callers check the line's tab first.
template <class Entry>
const Entry& SourceOf(const BonusItem& line) {
  return dynamic_cast<const Entry&>(*line.collectionObject.item);
}

int LevelOfLine(const BonusItem& line) { return line.collectionObject.level; }

// Among equal bonuses. A tab that is not listed goes first.
int PlaceOfTab(BonusTab tab) {
  constexpr std::array order{BonusTab::Levels,      BonusTab::Skins, BonusTab::AchievementsCoiler,
                             BonusTab::UpgradeSets, BonusTab::Cars,  BonusTab::AchievemntsCities};
  const auto found = std::ranges::find(order, tab);
  // Levels gives 0 and Cars 4, so the -1 of an unlisted tab sorts ahead of both.
  return found == order.end() ? -1 : int(found - order.begin());
}

}  // namespace

void EnhancementInfoPopUpBonusesViewModel::FillBonusGroups(const BonusItems& lines) {
  using Category = BonusCategoryType;
  bonusGroups.clear();
  // This order is the order of the groups. A line of a category not listed here gets no row.
  for (const Category category :
       {Category::Speed, Category::Acceleration, Category::Nitro, Category::Economy, Category::Drift}) {
    std::vector<BonusItem> rows;
    for (const zr::BonusItem& line : lines) {
      if (line.category != category) continue;
      auto row = std::ranges::find(rows, line.bonusId, &BonusItem::id);
      // Inserting can move the vector's storage, so the iterator is taken anew from the result.
      if (row == rows.end())
        row = rows.insert(
            row, {line.bonusId, Localize(BonusManager::Instance().GetBonusData(line.bonusId).name), {}});
      // Each line counts towards the maximum, but only claimed ones add value. Lines of 2, 3 and 5
      // with the first two claimed give 2 of 3 collected and a value of 5.
      row->maxCollect++;
      if (line.isClaimed) row->currentCollect++, row->value += line.bonusValue;
    }
    for (BonusItem& row : rows) row.valueStr = BonusTexts::GetUIStringForBonus(row.id, row.value);
    std::ranges::stable_sort(rows, {}, [](const BonusItem& row) { return ToLower(row.name); });
    // Empty categories are left out, so a group's index is not its place in the category list.
    if (!rows.empty()) bonusGroups.push_back({category, std::move(rows)});
  }
}

std::optional<EnhancementInfoPopUpBonusesViewModel::BonusItem>
EnhancementInfoPopUpBonusesViewModel::GetSelectedBonusItem() const {
  const std::vector<BonusItem> rows = At(bonusGroups, selectedGroup).bonuses;
  // A kept selection may not fit the new rows: with three rows only 0 to 2 pass, and otherwise
  // nothing is selected.
  if (selectedSubGroup < 0 || selectedSubGroup >= int(rows.size())) return {};
  return rows[size_t(selectedSubGroup)];
}

void EnhancementInfoPopUpWaysToImproveViewModel::Init(
    std::optional<EnhancementInfoPopUpBonusesViewModel::BonusItem> selected, const BonusItems& lines) {
  Reset();
  if (!selected) return;
  selectedBonusItem = selected;
  const BonusItems ofBonus =
      LinesWhere(lines, [&](const BonusItem& line) { return line.bonusId == selected->id; });
  FillLevelsToImprove(ofBonus);
  FillCarsToImprove(ofBonus);
  FillSkinsToImprove(ofBonus);
  FillUpgradesToImprove(ofBonus);
  FiilCoilerAchievementsToImprove(ofBonus);
  FiilCitiesAchievementsToImprove(ofBonus);
  SortItemsToImprove();
}

bool EnhancementInfoPopUpWaysToImproveViewModel::CanUnlcokSkin(const SkinsCollectionItem& skin) {
  // A skin counts only if it has a shop item and the player already has the car it belongs to.
  return !skin.isOwned && !CarListService::GetCarSkinDesc(skin.carBaseId).shopItemId.empty() &&
         CarListService::IsHaveCar(CarInfo::GetBaseIdBySkin(skin.carBaseId));
}

bool EnhancementInfoPopUpWaysToImproveViewModel::CanUnlockCar(const OwnableCollectionItem& car) {
  return !car.isOwned;
}

void EnhancementInfoPopUpWaysToImproveViewModel::FillLevelsToImprove(const BonusItems& lines) {
  const BonusItems levels = LinesWhere(
      lines, [](const BonusItem& line) { return line.tab == BonusTab::Levels && !line.isClaimed; });
  // Only the lowest unclaimed level is offered: of 4, 7 and 9 it is 4. The check for empty is
  // required, as std::ranges::min needs at least one element.
  if (!levels.empty()) collectionBonusItemsToImprove.push_back(std::ranges::min(levels, {}, LevelOfLine));
}

void EnhancementInfoPopUpWaysToImproveViewModel::FillCarsToImprove(const BonusItems& lines) {
  const BonusItems cars = LinesWhere(lines, [](const BonusItem& line) {
    return line.tab == BonusTab::Cars && !line.isOwned && CanUnlockCar(SourceOf<OwnableCollectionItem>(line));
  });
  const auto missingParts = [](const BonusItem& line) {
    const schema::CarModel model = SourceOf<CarsCollection::CollectionItem>(line).carModel;
    return CarInfo::CostCarParts(model) - Inventory::Instance()->upgradeParts.GetCount(ToText(model));
  };
  // Offers the one car with the fewest parts still to get. A car costing 50 with 20 held lacks 30,
  // so one costing 80 with 70 held wins, lacking 10.
  if (!cars.empty()) collectionBonusItemsToImprove.push_back(std::ranges::min(cars, {}, missingParts));
}

void EnhancementInfoPopUpWaysToImproveViewModel::FillSkinsToImprove(const BonusItems& lines) {
  for (const BonusItem& line : lines)
    if (line.tab == BonusTab::Skins && !line.isOwned && CanUnlcokSkin(SourceOf<SkinsCollectionItem>(line)))
      collectionBonusItemsToImprove.push_back(line);
}

// Of each set or achievement, the line of its lowest stage.
void EnhancementInfoPopUpWaysToImproveViewModel::FillStageItemsToImprove(const BonusItems& lines,
                                                                         BonusTab tab) {
  BonusItems& found = collectionBonusItemsToImprove;
  for (const BonusItem& line : lines) {
    if (line.tab != tab) continue;
    // Lines belong together when they point to the same item. Stages 3, 1 and 2 arriving in that
    // order leave one entry: 3 is added, 1 replaces it in place, and 2 is passed over.
    const auto same = std::ranges::find(found, line.collectionObject.item,
                                        [](const BonusItem& each) { return each.collectionObject.item; });
    if (same == found.end())
      found.push_back(line);
    else if (LevelOfLine(line) < LevelOfLine(*same))
      *same = line;
  }
}

void EnhancementInfoPopUpWaysToImproveViewModel::SortItemsToImprove() {
  std::ranges::stable_sort(collectionBonusItemsToImprove, {}, [](const BonusItem& line) {
    // The negated value puts the largest bonus first; ties go by tab, then by name regardless of
    // case. A car worth 8 precedes a level worth 5, which precedes a skin worth 5.
    return std::tuple(-line.bonusValue, PlaceOfTab(line.tab), ToLower(line.collectionObject.name));
  });
}

void EnhancementInfoPopUpViewModel::Init(TypeEnhancementPopUp type, const CarInfo::DataPtr& car,
                                         const std::string& sceneName, int selectedGroup,
                                         int selectedSubGroup) {
  *this = {};
  popupType = type;
  switch (type) {
    case TypeEnhancementPopUp::Vehicles:
      formatTitleText = Localize(car->title);
      CollectionsUtils::FillBonusesByCar(collectionBonusItems, car->baseId, true);
      break;
    case TypeEnhancementPopUp::Economy:
      CollectionsUtils::FillBonusesByCategory(collectionBonusItems, BonusCategoryType::Economy);
      break;
    case TypeEnhancementPopUp::City:
      formatTitleText = Localize(sceneName);
      CollectionsUtils::FillBonusesBySceneName(collectionBonusItems, sceneName);
      break;
  }
  // The indices must be set before GetSelectedBonusItem reads them below, since the reset at the
  // top has cleared them.
  bonusesViewModel.selectedGroup = selectedGroup;
  bonusesViewModel.selectedSubGroup = selectedSubGroup;
  bonusesViewModel.FillBonusGroups(collectionBonusItems);
  waysToImproveViewModel.Init(bonusesViewModel.GetSelectedBonusItem(), collectionBonusItems);
}

}  // namespace zr
