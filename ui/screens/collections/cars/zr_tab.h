#pragma once

#include <vector>

#include "ui/screens/collections/common/collections_tab_view.h"
#include "ui/screens/collections/common/collections_view_model.h"

namespace zr {

class CollectionsMainScreen;
struct CarListCardDesc;

// The collections' tab of cars. A tap selects a car, and claims it when the player owns it and hasn't claimed it yet.
class CollectionsZRTab {
 public:
  using Cards = std::vector<CarListCardDesc>;

  explicit CollectionsZRTab(CollectionsMainScreen& screen) : _screen(screen) {}

  bool alreadyOpenCars =
      false;  // Until the player picks a tier, the list scrolls to the first car that waits.

  ZRCollectionTabViewModel GetZRCollectionDesc();
  static bool CarsTabHasNotification(const ZRCollectionTabViewModel& model);
  void SelectZRTabCar(schema::CarBaseId car);

  void OnTierSelect(int index);  // The selected tier is switched off.
  void OnCarSelect(schema::CarBaseId car, Ref<IActionWithCallback> icon);

 private:
  static Cards GetCarDescriptionList();
  static int GetZRcollectionNewCarIndex(const Cards& cards);  // -1 when no car waits
  static ZRCollectionTabViewModel::CarIcon GetCarIcon(const CarListCardDesc& card);
  void UpdateZRCollectionDescSelectedCar(ZRCollectionTabViewModel& model, bool hasCar, bool isClaiming) const;
  void OnCarClaimed(Ref<IActionWithCallback> icon);

  CollectionsMainScreen& _screen;
  schema::CarBaseId _selectedCar = schema::CarBaseId::None;
  schema::CarTier _selectedCarTier = schema::CarTier::Tier1;
};

}  // namespace zr
