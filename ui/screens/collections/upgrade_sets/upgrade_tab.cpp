/*
 * Turns the upgrade sets into a view model for the collections screen and answers the taps on it.
 * The sets are fetched from the manager at each call, while the tab itself keeps just the selected
 * id, from which the index is worked out anew. Selecting rewrites the screen's current view model
 * in place and then asks for a repaint. A claim runs behind the screen's wait popup, plays the
 * drop effect once confirmed and, after a delay, opens the rewards popup.
 */
#include "ui/screens/collections/upgrade_sets/upgrade_tab.h"

#include "foundation/containers/lists.h"
#include "meta/collections/collections_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/screens/collections/main/collections_main_screen.h"
#include "ui/screens/collections/upgrade_sets/collection_bonus_popup.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/rewards/receiving_rewards_popup.h"

namespace zr {

namespace {

constexpr float dropEffectSeconds = 1.5f;  // from a confirmed claim to its popup

UpgradesCollection& UpgradeSets() { return CollectionsManager::Instance().Upgrades(); }

}  // namespace

// --- the view model ---

std::vector<std::shared_ptr<CarsSet>> CollectionsUpgradeTab::ShownSets() {
  // Filters a copy, so the manager's own list keeps the sets without levels.
  std::vector<std::shared_ptr<CarsSet>> sets = UpgradeSets().Sets();
  std::erase_if(sets, [](const auto& set) { return set->levels.empty(); });
  return sets;
}

// With no sets at all this is still 0, so callers must check what they find at that place.
int CollectionsUpgradeTab::SelectedIndex() const {
  return std::max(0, IndexOf(ShownSets(), &CarsSet::id, _selectedUpgradeSet));
}

UpgradeTabViewModel CollectionsUpgradeTab::GetUpgradeDesc() const {
  UpgradeTabViewModel model;
  // Drops the same sets as ShownSets and keeps the same order, so that selectedSet fits
  // model.sets; this loop also logs those dropped.
  for (const auto& set : UpgradeSets().Sets()) {
    if (set->levels.empty())
      LogError("Not valid levels for upgrade set collections {0}!", set->name);
    else
      model.sets.push_back(CreateUpgradeSetModel(*set));
  }
  model.selectedSet = SelectedIndex();
  model.carSetModels = GetCarsForSelectedUpgradeSet(model.selectedSet);
  return model;
}

UpgradeTabViewModel::SetModel CollectionsUpgradeTab::CreateUpgradeSetModel(const CarsSet& set) {
  const int index = set.NextIndexLevel();
  const CarsSet::CarSetLevel& level = set.levels.at(size_t(index));
  // Full means that the last level's goal is met: with goals 10 and 30, that takes index 1 and 30
  // points. While the set can still be claimed, maxSetReached stays false, so the collect button
  // can show.
  const bool isFull = index == int(set.levels.size()) - 1 && set.currentPoints >= level.pointsToGain;
  return {.title = set.name,
          .progressStage = index + 1,
          .image = set.iconId,
          .progressTotal = isFull ? 1 : CountLevelProgress(set),
          .progressAtLevel = isFull ? 1 : CountLevelProgressAtCurrentLevel(set),
          .currentPoints = set.currentPoints,
          .countPoints = level.pointsToGain,
          .rewardPoints = level.collectorPoints,
          .canBeClaimed = set.CanBeClaimed(),
          .maxSetReached = isFull && !set.CanBeClaimed(),
          .bonus = GetBonusModel(set)};
}

float CollectionsUpgradeTab::CountLevelProgress(const CarsSet& set) {
  return ShareOf(set.currentPoints, set.levels.back().pointsToGain);
}

float CollectionsUpgradeTab::CountLevelProgressAtCurrentLevel(const CarsSet& set) {
  const int index = set.claimedLevel - 1;
  if (index < 0 || index >= int(set.levels.size())) return 0;
  // Measures from the previous goal: with goals 10 and 30, index 1 and 20 points, 10 of a span of
  // 20 are gained. For the first level, At is asked for place -1.
  const int previous = At(set.levels, index - 1).pointsToGain;
  const int span = set.levels[size_t(index)].pointsToGain - previous, gained = set.currentPoints - previous;
  return gained < span ? ShareOf(gained, span) : 1;
}

std::vector<UpgradeTabViewModel::CarViewModel> CollectionsUpgradeTab::GetCarsForSelectedUpgradeSet(
    int index) {
  std::vector<UpgradeTabViewModel::CarViewModel> cars;
  const std::shared_ptr<CarsSet> set = At(ShownSets(), index);
  if (!set) return cars;
  for (const CarsSet::CarFromSet& member : set->cars) {
    // An owned car is described as the player has it, any other by its CarInfo entry; a model
    // found in neither is skipped, so places here can differ from those in set->cars.
    Profile::CarPtr car = member.isOwned ? FindOwnedCar(member.carModel) : nullptr;
    if (!car) car = CarInfo::GetCarByModel(member.carModel);
    if (!car) continue;
    const CarListCardDesc card = CarListService::Instance().GetCarDescription(*car);
    cars.push_back({card.carModel, card.baseId, card.level, card.tier, card.isNewCar, card.canUpgradeLevel,
                    card.haveCar});
  }
  return cars;
}

bool CollectionsUpgradeTab::UpgradesTabHasNotification(const UpgradeTabViewModel& model) {
  return std::ranges::any_of(model.sets, &UpgradeTabViewModel::SetModel::canBeClaimed);
}

// --- selecting ---

void CollectionsUpgradeTab::SelectSet(const std::string& setId) {
  UpgradeTabViewModel& model = _screen.CurrentViewModel()->upgrade;
  // The id must be stored before SelectedIndex reads it.
  _selectedUpgradeSet = setId;
  model.selectedSet = SelectedIndex();
  model.carSetModels = GetCarsForSelectedUpgradeSet(model.selectedSet);
  // The old index pointed into the former set's cars.
  model.selectedCar = -1;
}

void CollectionsUpgradeTab::SelectUpgradeTabSet(const std::string& setId, schema::CarModel car,
                                                bool showInfo) {
  // The shared pointer keeps this model alive for the callback, which clears the flag on the same
  // object even if the screen has a new model by then.
  const std::shared_ptr<CollectionsMainScreenViewModel> model = _screen.CurrentViewModel();
  SelectSet(setId);
  model->upgrade.scrollToSelectedSet = true;
  model->upgrade.selectedCar =
      IndexOf(model->upgrade.carSetModels, &UpgradeTabViewModel::CarViewModel::carModelId, car);
  _screen.RepaintCurrentDescription();
  CoroutineStarter::InvokeAfterFrames(&_screen, 1, [this, model, showInfo] {
    model->upgrade.scrollToSelectedSet = false;
    if (showInfo) OnInfo();
  });
}

void CollectionsUpgradeTab::OnSelectUpgradeSet(int index) {
  const auto sets = ShownSets();
  if (sets.empty()) return;
  // Clamping needs a list that is not empty, as std::clamp with an upper bound of -1 is undefined.
  index = std::clamp(index, 0, int(sets.size()) - 1);
  if (index == SelectedIndex()) return;
  SelectSet(sets[size_t(index)]->id);
  _screen.RepaintCurrentDescription();
}

void CollectionsUpgradeTab::OnSelectUpgradeCar(schema::CarModel car) {
  UpgradeTabViewModel& model = _screen.CurrentViewModel()->upgrade;
  const int index = IndexOf(model.carSetModels, &UpgradeTabViewModel::CarViewModel::carModelId, car);
  if (const UpgradeTabViewModel::CarViewModel tapped = At(model.carSetModels, index);
      tapped.canUpgradeLevel) {
    const Profile::CarPtr driven = Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
    // The car being driven goes before another owned car of the same model.
    UpgradeScreen::Open(driven && driven->ModelId() == car ? driven->BaseId() : tapped.carBaseId);
  } else if (std::exchange(model.selectedCar, index) != index) {
    // The exchange has already stored the index; a second tap on the same car repaints nothing.
    _screen.RepaintCurrentDescription();
  }
}

void CollectionsUpgradeTab::OnCollectSet(std::function<void()> playDropEffect) {
  if (_screen.IsClaimingReward()) return;
  const std::shared_ptr<CarsSet> set = At(ShownSets(), SelectedIndex());
  // The view has disabled its button on the tap, and a repaint enables it again.
  if (!set || !set->CanBeClaimed()) return _screen.Repaint();
  _screen.ClaimBehindWaitPopup(
      [set](ClaimCallbacks callbacks) {
        // ClaimLevel gets the place in the manager's full list: if a set without levels comes
        // first there, the first shown set is at 1.
        UpgradeSets().ClaimLevel(IndexOf(UpgradeSets().Sets(), &CarsSet::id, set->id), std::move(callbacks));
      },
      [this, set, playDropEffect] {
        playDropEffect();
        CoroutineStarter::InvokeAfterDelay(&_screen, dropEffectSeconds, [this, set] {
          _screen.FinishClaim({}, [set](std::function<void()> onClose) {
            // Only the successor of a set that a login has replaced knows of the claim.
            const std::shared_ptr<CarsSet> successor = UpgradeSets().Find(set->id);
            ReceivingRewardsPopup::Open(successor ? *successor : *set, onClose);
          });
        });
      });
}

void CollectionsUpgradeTab::OnInfo() const {
  if (std::shared_ptr<CarsSet> set = At(ShownSets(), SelectedIndex()))
    CollectionBonusPopup::Open(std::move(set));
}

}  // namespace zr
