/*
 * Builds the screen of synergy collections by copying prototypes: the screen makes a card for each
 * collection id, and the card makes an item for each car model. Results flow back up the same way,
 * as the items know whether the player owns their car, the cards sum that up, and the screen
 * orders the cards by it. A card's ownership and level difference are therefore valid only after
 * its Repaint. Collecting a stage redraws that card and the synergy panel and then saves the
 * profile.
 */
#include "ui/screens/collections/synergy/bonus_collections_screen.h"

#include <ranges>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/gameplay_settings.h"
#include "meta/synergy/synergy_manager.h"
#include "meta/upgrades/upgrade_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/collections/common/collections_tab_view.h"
#include "ui/screens/collections/synergy/synergy_panel.h"
#include "ui/screens/garage/car_cards/car_list_card_view.h"
#include "ui/screens/garage/platforms/garage_platforms.h"
#include "ui/screens/garage/scene/race_garage_manager.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"

namespace zr {

template struct Registered<BonusCollectionCarItem>;
template struct Registered<BonusCollectionsItem>;
template struct Registered<BonusCollectionsScreen>;

namespace {

constexpr const char* synergyCarGroup = "car";

}  // namespace

// --- a car ---

void BonusCollectionCarItem::Repaint(schema::CarModel model) {
  const Profile::CarPtr owned = FindOwnedCar(model);
  // A model that the player doesn't own is shown with the general car from CarInfo, in grey. If
  // there is neither, the item is hidden and keeps its previous _car.
  const Profile::CarPtr shown = owned ? owned : CarInfo::GetCarByModel(model);
  _haveCar = owned != nullptr;
  Object().SetActive(shown != nullptr);
  if (shown) DrawCar(shown, !_haveCar);
}

void BonusCollectionCarItem::DrawCar(std::shared_ptr<OwnedCar> car, bool isGray) {
  // Stored before anything is drawn, because data below refers into _car, and OnPress later opens
  // this same car.
  _car = std::move(car);
  const CarInfo::Data& data = *_car->data;
  SetGrayscale(isGray);
  _carNameLabel->text = data.title;
  IconManager::GetCarIconAsync(ToText(data.baseId), _carIcon);
  for (const Ref<Image>& icon : _carClassIcons)
    IconManager::GetCarClassIconAsync(ToText(data.carClass), icon);
  _carTierBack->color = At(GameplaySettings::ColorSettings().tierColors, int(data.tier));
  // Tiers count from 0 in the code and from 1 on the label: the value 2 picks colour 2 and reads
  // "T3".
  _carTierLabel->text = Format("T{0}", int(data.tier) + 1);
  _levelLabel->text = std::to_string(_car->Level());
  _carRankLabel->text = std::to_string(_car->Rank());
  _levelUpArrows->SetActive(UpgradeManager::IsAnyUpgradesAvailable(*_car));
}

void BonusCollectionCarItem::SetGrayscale(bool isGray) {
  // The controller is made on first use and then kept, so later repaints only switch the group
  // between grey and colour.
  if (!_grayscale) SetupGrayscale();
  _grayscale->SetGrayscale(synergyCarGroup, isGray);
}

void BonusCollectionCarItem::SetupGrayscale() {
  _grayscale.emplace().AddGroup(synergyCarGroup, _allImages, _allLables, _shader, 1, true);
  SetGrayscaleSoftness(*_grayscale, synergyCarGroup, _softness);
}

void BonusCollectionCarItem::OnEnabled() {
  _btn->interactable = true;
  UIHelper::SetAction(_btn, this, [this] { OnPress(); });
}

// The car goes to the upgrade screen even when there is no garage platform. In the Map state the
// platform turns to the upgrade angle but isn't told to show this car.
void BonusCollectionCarItem::OnPress() {
  if (const Ref<GarageMainPlatform> platform = GarageMainPlatform::Current()) {
    if (RaceGarageManager::Instance()->GetState() != GarageState::Map) platform->ShowOneCar(_car);
    platform->CurrentCarPlatform()->RotateToUpgradeAngle();
  }
  UpgradeScreen::Open(_car);
}

void BonusCollectionCarItem::Describe(FieldTable& table) {
  using T = BonusCollectionCarItem;
  // The fields with "none" are the ones that the header describes as optional.
  table.Field("btn", &T::_btn).Field("carNameLabel", &T::_carNameLabel);
  table.Field("carClassIcons", &T::_carClassIcons).Field("carTierBack", &T::_carTierBack);
  table.Field("carTierLabel", &T::_carTierLabel).Field("carIcon", &T::_carIcon);
  table.Field("levelUpArrows", &T::_levelUpArrows).Field("levelLabel", &T::_levelLabel);
  table.Field("carRankLabel", &T::_carRankLabel).Field("carRankIcon", &T::_carRankIcon, "none");
  table.Field("elStick", &T::_elStick, "none").Field("shader", &T::_shader, "none");
  table.Field("softness", &T::_softness).Field("allImages", &T::_allImages);
  table.Field("allLables", &T::_allLables).Field("defaultMaterial", &T::_defaultMaterial, "none");
}

// --- a collection ---

void BonusCollectionsItem::Repaint(std::string collectionId) {
  // The parameter is a copy, so OnCollect can pass _collectionId itself and the move doesn't empty
  // its own source.
  _collectionId = std::move(collectionId);
  // The old items must go first, or each repaint would add the same cars again.
  Clear();
  const SynergyManager& synergies = *SynergyManager::Instance();
  const SynergyBonus* collection = synergies.GetBonusById(_collectionId);
  // An unknown or empty collection hides its card. The items are already cleared by then, so
  // HaveCars is false.
  if (!collection || collection->models.empty()) return Object().SetActive(false);
  for (schema::CarModel model : collection->models)
    _carItems.emplace_back(Copy(_carPrototype, _carPrototype->Object().Parent()))->Repaint(model);
  _collectionNameLabel->text = Localize(collection->name);

  // When every stage is collected, the last one stays on the card, full and without its button.
  const SynergyCars cars(Profile::Instance()->CarList());
  const int collected = synergies.GetCurrentStage(cars, Profile::Client(), _collectionId);
  // With 3 stages and 1 collected, this is min(2, 3) = 2, the next one to collect. With all 3
  // collected it is min(4, 3) = 3, which equals collected and so marks the collection as complete.
  const int stage = std::min(collected + 1, int(collection->StageLevels().size()));
  const bool isComplete = stage == collected;
  _collectionStageLabel->text = Format("{0} {1}", Localize(_stageText), stage);
  RepaintEffect(stage);

  // Stages count from 1 and the list from 0, hence stage - 1. The lower bound of 1 keeps the share
  // below from having a zero divisor.
  const int need = std::max(1, At(collection->StageLevels(), stage - 1));
  const int have = isComplete ? need : std::max(0, synergies.GetAvailableLevel(cars, _collectionId));
  _collectionProgress->fillAmount = std::min(1.0f, ShareOf(have, need));
  _collectionProgressCountLabel->text = std::to_string(have);
  _collectionProgressMaxCountLabel->text = std::to_string(need);
  // For a need of 10, a level of 7 gives -3 and the button stays off, while 12 gives 2 and turns
  // it on. A complete collection has have equal to need, which would give 0 and look collectable,
  // so it gets -1 instead.
  _levelDelta = isComplete ? -1 : have - need;
  SetActiveSafe(_collectBtn, !isComplete);
  StartRoutine(SetButtonActiveWithDelay(_levelDelta >= 0));
}

void BonusCollectionsItem::RepaintEffect(int stage) {
  // A stage without a known effect counts as one with no gains, and the icon and description then
  // stay as they are.
  const SynergyEffects gains =
      SynergyManager::Instance()->GetDeltaEffectAtStage(_collectionId, stage).value_or(SynergyEffects{});
  // The position in the list is the effect's type: gains of {0, 5, 0} give index 1, so
  // SynergyType(1) is shown. Only the first gain appears on the card, even if a stage raises
  // several.
  const int first = IndexWhere(gains, [](float gain) { return gain > 0; });
  if (first < 0) return;
  const SynergySettings::Data settings = SynergySettingsOf(schema::SynergyType(first));
  IconManager::GetCarSynergyIconAsync(ToText(schema::SynergyType(first)), _bonusIcon);
  _bonusIcon->color = settings.color;
  _synergyDescriptionLabel->text = Localize(settings.description);
}

void BonusCollectionsItem::Clear() { DestroyAndClear(_carItems); }

// Tells about the cars of the last Repaint; a card without items has none.
bool BonusCollectionsItem::HaveCars() const {
  return std::ranges::any_of(_carItems,
                             [](const Ref<BonusCollectionCarItem>& car) { return car->HaveCar(); });
}

Routine BonusCollectionsItem::SetButtonActiveWithDelay(bool active) {
  // The button changes one frame after the repaint, with the value that was passed when the
  // routine started.
  co_await NextFrame();
  _collectBtn->interactable = active;
}

void BonusCollectionsItem::OnEnabled() {
  UIHelper::SetAction(_collectBtn, this, [this] { OnCollect(); });
}

void BonusCollectionsItem::OnCollect() {
  // When nothing could be collected, the card, the panel and the saved profile are left alone.
  // Otherwise the card is redrawn first, moving on to the next stage, and the save comes after the
  // stage has been recorded.
  if (!SynergyManager::Instance()->CollectNextAvailableStage(Profile::Instance()->CarList(),
                                                             Profile::Client(), _collectionId))
    return;
  Repaint(_collectionId);
  _synergyPanel->Repaint();
  Profile::Instance()->ForceSaveProfile();
}

void BonusCollectionsItem::Describe(FieldTable& table) {
  using T = BonusCollectionsItem;
  table.Field("carPrototype", &T::_carPrototype).Field("collectionNameLabel", &T::_collectionNameLabel);
  table.Field("collectionStageLabel", &T::_collectionStageLabel);
  table.Field("collectionStageAddLabel", &T::_collectionStageAddLabel, "none");
  table.Field("synergyDescriptionLabel", &T::_synergyDescriptionLabel).Field("bonusIcon", &T::_bonusIcon);
  table.Field("collectBtn", &T::_collectBtn).Field("collectionProgress", &T::_collectionProgress);
  table.Field("collectionProgressCountLabel", &T::_collectionProgressCountLabel);
  table.Field("collectionProgressMaxCountLabel", &T::_collectionProgressMaxCountLabel);
  table.Field("synergyPanel", &T::_synergyPanel).Field("stageText", &T::_stageText);
}

// --- the screen ---

void BonusCollectionsScreen::Repaint() {
  // OnShow repaints each time, so the cards of the previous showing have to be removed first.
  Clear();
  std::vector<Ref<BonusCollectionsItem>> withCars, withoutCars;
  for (const std::string& id : SynergyManager::Instance()->CollectionIds()) {
    const Ref<BonusCollectionsItem> item =
        _items.emplace_back(Copy(_itemPrototype, _itemPrototype->Object().Parent()));
    // Has to precede Repaint, which may hide the card again when its collection is empty. HaveCars
    // is likewise asked only after Repaint has filled the card.
    item->Object().SetActive(true);
    item->Repaint(id);
    (item->HaveCars() ? withCars : withoutCars).push_back(item);
  }

  // Each goes to the end: first those with cars, the newest collection in front, then the others.
  const int end = _contentHolder->Object().ChildCount();
  // If A, B, C and D come in this order and the player has cars of A and C, the cards end up as C,
  // A, B, D.
  for (const Ref<BonusCollectionsItem>& item : withCars | std::views::reverse)
    item->Object().SetSiblingIndex(end);
  for (const Ref<BonusCollectionsItem>& item : withoutCars) {
    item->Object().SetSiblingIndex(end);
    // Only the first collection without cars stays as the outlook; in the example above B remains
    // and D is hidden.
    if (item != withoutCars.front()) item->Object().SetActive(false);
  }
  // The last of withCars became the front card through the reversed loop. With no such cards there
  // is nothing to collect, and the empty check also guards back().
  _haveCollectionToCollect = !withCars.empty() && withCars.back()->LevelDelta() >= 0;
  _contentHolder->anchoredPosition.x = 0;
}

void BonusCollectionsScreen::Clear() { DestroyAndClear(_items); }

void BonusCollectionsScreen::MoveToFirstCollection() {
  // The glide starts wherever the content stands now and ends at 0, the same position that Repaint
  // sets at once.
  constexpr float glideSeconds = 1;
  Tween::Run(this, _contentHolder->anchoredPosition.x, 0.0f, glideSeconds,
             [this](float x) { _contentHolder->anchoredPosition.x = x; });
}

void BonusCollectionsScreen::Describe(FieldTable& table) {
  using T = BonusCollectionsScreen;
  BaseScreen::Describe(table);
  table.Field("itemPrototype", &T::_itemPrototype).Field("contentHolder", &T::_contentHolder);
  table.Field("layout", &T::_layout, "none");
}

}  // namespace zr
