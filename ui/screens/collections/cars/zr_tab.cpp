/*
 * Builds the tab of collectable cars and runs the claim of a car's reward. The selected car and
 * tier are kept between repaints, and each model is made from a newly fetched list of cards. A tap
 * on a claimable car begins the claim, asks the manager for it, repaints the tab with the icon
 * fading, and only then finishes the claim with the rewards popup. Other taps only move the
 * selection.
 */
#include "ui/screens/collections/cars/zr_tab.h"

#include "foundation/containers/lists.h"
#include "foundation/time/late_callback.h"
#include "meta/collections/collections_manager.h"
#include "schema/rows.h"
#include "schema/types/collections.h"
#include "schema/types/prefabs.h"
#include "server/cars/car_info.h"
#include "server/config/remote_prefabs_manager.h"
#include "ui/screens/collections/main/collections_main_screen.h"
#include "ui/screens/collections/main/collections_main_screen_view.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/screens/rewards/receiving_rewards_popup.h"

namespace zr {

namespace {

// Null when the car is not in the collection, which each caller has to check.
CarsCollection::ItemPtr CollectionItemOf(schema::CarBaseId car) {
  return CollectionsManager::Instance().Cars().Find(CarInfo::TryGetModelByBaseId(car));
}

}  // namespace

CollectionsZRTab::Cards CollectionsZRTab::GetCarDescriptionList() {
  CarListService& service = CarListService::Instance();
  // The service is a shared instance, so a condition set by another user is replaced and the list
  // updated before it is read.
  service.SetCondition({});
  service.Update();
  Cards cards;
  for (const CarListGroupDesc& group : service.GetCarListDesc(CarListFilter::All, schema::CarClass::None))
    for (const CarListCardDesc& card : group.cars)
      if (FindRow(RemotePrefabsManager::Prefabs().carsCollection, &schema::CarCollectionItem::carModel,
                  CarInfo::TryGetModelByBaseId(card.baseId)))
        cards.push_back(card);
  // Sorted by tier, then by the text of the base id, so the order doesn't depend on the service's
  // groups and an index stays valid between two calls over the same cars.
  std::ranges::stable_sort(
      cards, {}, [](const CarListCardDesc& card) { return std::pair(card.tier, ToText(card.baseId)); });
  return cards;
}

// Takes the first claimable car in the collection's order, not the cards'. The result is -1 when
// there is none.
int CollectionsZRTab::GetZRcollectionNewCarIndex(const Cards& cards) {
  for (const CarsCollection::ItemPtr& item : CollectionsManager::Instance().Cars().Collection())
    if (item->CanBeClaimed()) return IndexOf(cards, &CarListCardDesc::carModel, item->carModel);
  return -1;
}

ZRCollectionTabViewModel::CarIcon CollectionsZRTab::GetCarIcon(const CarListCardDesc& card) {
  const CarsCollection::ItemPtr item = CollectionItemOf(card.baseId);
  // An owned car counts as fully unlocked whatever its parts; otherwise 15 parts of 60 give 0.25.
  return {.carModel = card.carModel,
          .carBaseId = card.baseId,
          .canClaimReward = item && !item->isClaimed && card.haveCar,
          .hasCar = card.haveCar,
          .progressToUnlock = card.haveCar ? 1 : ShareOf(card.partsHave, card.partsStarTarget),
          .carTier = card.tier,
          .notification = card.canUpgradeLevel};
}

ZRCollectionTabViewModel CollectionsZRTab::GetZRCollectionDesc() {
  ZRCollectionTabViewModel model;
  model.selectedFilter = _selectedCarTier;
  const Cards cards = GetCarDescriptionList();
  // Kept apart from the scroll target, which may be replaced below, because the choice of the
  // selected car needs it too.
  const int newCar = model.scrollTargetItem = GetZRcollectionNewCarIndex(cards);
  // With no new car, or once a tier has been tapped, the grid goes to the first card of the
  // selected tier; a tier without cards gives -1, raised to 0, the top.
  if (model.scrollTargetItem < 0 || alreadyOpenCars)
    model.scrollTargetItem = std::max(0, IndexOf(cards, &CarListCardDesc::tier, _selectedCarTier));

  for (const CarListCardDesc& card : cards)
    if (model.cars.emplace_back(GetCarIcon(card)).canClaimReward)
      model.tierNotifications.at(size_t(card.tier)) = true;

  // A selected car that is still listed is kept. Otherwise the new car is taken, or the first card
  // if there is none; an empty list changes nothing.
  if (!cards.empty() && !FindEntry(cards, &CarListCardDesc::baseId, _selectedCar))
    _selectedCar = cards[size_t(std::max(0, newCar))].baseId;
  const CarListCardDesc* selected = FindEntry(cards, &CarListCardDesc::baseId, _selectedCar);
  UpdateZRCollectionDescSelectedCar(model, selected && selected->haveCar, false);
  return model;
}

void CollectionsZRTab::UpdateZRCollectionDescSelectedCar(ZRCollectionTabViewModel& model, bool hasCar,
                                                         bool isClaiming) const {
  // Cleared first because the model may be the one on screen, still holding the details of the car
  // selected before.
  model.carDescription.clear();
  model.collectorPointsForClaim = 0;
  model.bonus.reset();
  model.selectedCar = _selectedCar;
  const CarsCollection::ItemPtr item = CollectionItemOf(_selectedCar);
  // A car outside the collection is still marked as selected, but without points or bonus.
  if (!item) return;
  // The description appears only after the reward has been claimed, and not during the claim
  // itself.
  if (hasCar && item->isClaimed && !isClaiming) {
    model.carDescription = CarInfo::GetCarDescription(_selectedCar);
    if (model.carDescription.empty()) model.carDescription = "[[Car description]]";
  }
  model.collectorPointsForClaim = item->collectorPoints;
  model.bonus = GetBonusModel(*item);
}

bool CollectionsZRTab::CarsTabHasNotification(const ZRCollectionTabViewModel& model) {
  return std::ranges::any_of(model.cars, &ZRCollectionTabViewModel::CarIcon::canClaimReward);
}

void CollectionsZRTab::SelectZRTabCar(schema::CarBaseId car) {
  _screen.View().ResetZRCollectionTab();
  ZRCollectionTabViewModel& model = _screen.CurrentViewModel()->zrCollection;
  const Cards cards = GetCarDescriptionList();
  const int carIndex = IndexOf(cards, &CarListCardDesc::baseId, car);
  const int newCarIndex = IndexOf(cards, &CarListCardDesc::isNewCar, true);
  _selectedCar = car;
  model.selectedFilter = _selectedCarTier = CarInfo::GetTierByCarBaseId(car);
  // A car marked as new takes precedence as the scroll target even over the car asked for, which
  // is still the one selected.
  model.scrollTargetItem = newCarIndex >= 0 ? newCarIndex : std::max(0, carIndex);
  UpdateZRCollectionDescSelectedCar(model, At(cards, carIndex).haveCar, false);
  _screen.RepaintCurrentDescription();
}

void CollectionsZRTab::OnTierSelect(int index) {
  // From now on GetZRCollectionDesc follows the tapped tier instead of going to a new car.
  alreadyOpenCars = true;
  // A second tap on the same tier takes the filter off.
  _selectedCarTier =
      schema::CarTier(index) == _selectedCarTier ? schema::CarTier::None : schema::CarTier(index);
  _screen.Repaint();
}

void CollectionsZRTab::OnCarSelect(schema::CarBaseId car, Ref<IActionWithCallback> icon) {
  if (_screen.IsClaimingReward()) return;
  const Cards cards = GetCarDescriptionList();
  const CarListCardDesc* card = FindEntry(cards, &CarListCardDesc::baseId, car);
  const CarsCollection::ItemPtr item = CollectionItemOf(car);
  // Stored before the claim, since OnCarClaimed finds the claimed car through it.
  _selectedCar = car;
  // A car that is not owned or has nothing to claim is only selected and shown.
  if (!card || !card->haveCar || !item || !item->CanBeClaimed()) return _screen.Repaint();
  _screen.BeginClaim();
  CollectionsManager::Instance().Cars().ClaimCar(item->carModel,
                                                 _screen.WhenClaimed([this, icon] { OnCarClaimed(icon); }));
}

// The grid keeps its icons through this repaint, so the tapped one still shows the claimed car. The repaint runs on the
// shared host: were it stopped with the screen's routines, the claim would never end.
void CollectionsZRTab::OnCarClaimed(Ref<IActionWithCallback> icon) {
  ZRCollectionTabViewModel& model = _screen.CurrentViewModel()->zrCollection;
  // Treated as owned and still being claimed: points and bonus stay visible and the description is
  // held back.
  UpdateZRCollectionDescSelectedCar(model, true, true);
  // Written for every icon, so a mark left from an earlier claim goes away.
  for (ZRCollectionTabViewModel::CarIcon& car : model.cars)
    car.fadeOutAddFrame = car.carBaseId == _selectedCar;
  // The item is looked up here and kept by the callback, so a later change of selection can't
  // alter which rewards the popup shows.
  const LateCallback<> celebrate(&_screen, [this, icon, item = CollectionItemOf(_selectedCar)] {
    _screen.FinishClaim(
        icon, [item](std::function<void()> onClose) { ReceivingRewardsPopup::Open(*item, onClose); });
  });
  CoroutineStarter::StartCoroutine(_screen.RepaintCurrentDescriptionAsync(celebrate));
}

}  // namespace zr
