#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "ui/screens/collections/common/collections_view_model.h"

namespace zr {

class CollectionsMainScreen;

// The collections' tab of upgrade sets. Sets without levels are left out, so the selection is kept by id, and every
// index here is a place in the list that is shown.
class CollectionsUpgradeTab {
 public:
  explicit CollectionsUpgradeTab(CollectionsMainScreen& screen) : _screen(screen) {}

  UpgradeTabViewModel GetUpgradeDesc() const;
  static UpgradeTabViewModel::SetModel CreateUpgradeSetModel(const CarsSet& set);
  static bool UpgradesTabHasNotification(const UpgradeTabViewModel& model);
  void SelectUpgradeTabSet(const std::string& setId, schema::CarModel car, bool showInfo);

  void OnSelectUpgradeSet(int index);
  void OnSelectUpgradeCar(schema::CarModel car);
  void OnCollectSet(std::function<void()> playDropEffect);
  void OnInfo() const;

 private:
  static std::vector<std::shared_ptr<CarsSet>> ShownSets();
  int SelectedIndex() const;  // the first set for an unknown id
  void SelectSet(const std::string& setId);
  static float CountLevelProgress(const CarsSet& set);
  static float CountLevelProgressAtCurrentLevel(const CarsSet& set);
  static std::vector<UpgradeTabViewModel::CarViewModel> GetCarsForSelectedUpgradeSet(int index);

  CollectionsMainScreen& _screen;
  std::string _selectedUpgradeSet;
};

}  // namespace zr
