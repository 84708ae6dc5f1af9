/*
 * Hunts for details on an unboxed car by comparing the camera's position with each item's viewing
 * cone. TreasureManager::SetCar picks the current entry, and OnFrame then asks that entry's locked
 * items to check themselves. An item or group flips its own unlocked state, while the manager
 * counts the finds, tells its listeners and plays the effects. The count and the completed flag
 * belong to the current car and start anew with each SetCar.
 */
#include "ui/screens/unpack/gift/treasures.h"

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "platform/canvas/text/label.h"
#include "platform/core/log.h"
#include "platform/particles/particle_system.h"
#include "ui/screens/unpack/gift/gift_manager.h"

namespace zr {

template struct Registered<TreasureItem>;
template struct Registered<TreasureItemGroup>;
template struct Registered<TreasureCarItems>;
template struct Registered<TreasureManager>;
template struct Registered<TreasureLabelActivator>;
template struct Registered<TreasureEngineStartSFX>;

namespace {

// A missing effect is skipped. Without a place the effect plays wherever it already stands, as the
// final one does.
void PlayFindEffect(Ref<ParticleSystem> effect, Ref<SceneObject> place) {
  if (!effect) return;
  effect->Object().SetActive(true);
  if (place) effect->Object().SetPosition(place->Position());
  effect->Play();
}

}  // namespace

void TreasureItemBase::Describe(FieldTable& table) {
  table.Field("coneColor", &TreasureItemBase::_coneColor)
      .Field("showWithVFX", &TreasureItemBase::_showWithVFX);
}

// --- one treasure ---

void TreasureItem::OnCreated() {
  // Direction and angle are taken once, so turning the object later does not turn its cone, though
  // its position is read at each check.
  _normal = Object().Up();
  _angelCosine = std::cos(_angelForUnlock * radiansPerDegree);
  Lock();
}

void TreasureItem::ActivateDecals(bool unlocked) {
  SetActiveSafe(_unlockedObjects, unlocked);
  SetActiveSafe(_lockedObjects, !unlocked);
}

bool TreasureItem::CheckForUnlock(const Vec3& cameraPosition) {
  // Normalizing makes distance irrelevant. With 15 degrees the limit is about 0.966: a camera 10
  // degrees off the normal gives 0.985 and unlocks, one 20 degrees off gives 0.940 and does not.
  // Once unlocked, the item stays found wherever the camera goes.
  if (!_isUnlocked && Dot(Normalized(cameraPosition - Object().Position()), _normal) > _angelCosine) Unlock();
  return _isUnlocked;
}

void TreasureItem::Describe(FieldTable& table) {
  using T = TreasureItem;
  TreasureItemBase::Describe(table);
  table.Field("angelForUnlock", &T::_angelForUnlock).Field("viewFocusTransform", &T::_viewFocusTransform);
  table.Field("lockedObjects", &T::_lockedObjects).Field("unlockedObjects", &T::_unlockedObjects);
}

// --- a group ---

bool TreasureItemGroup::CheckForUnlock(const Vec3& cameraPosition) {
  for (const Ref<TreasureItem>& item : _items) {
    // The flag is tested first, so after one find the remaining items are not checked and only
    // that one is marked as first.
    if (_isUnlocked || !item->CheckForUnlock(cameraPosition)) continue;
    item->wasUnlockedFirst = true;
    ForceUnlock();
  }
  return _isUnlocked;
}

void TreasureItemGroup::ForceUnlock() {
  _isUnlocked = true;
  for (const Ref<TreasureItem>& item : _items) item->ForceUnlock();
}

// Gives null when the group was opened by ForceUnlock alone, since no item was marked then.
Ref<SceneObject> TreasureItemGroup::GetViewFocusTransform() const {
  for (const Ref<TreasureItem>& item : _items)
    if (item->wasUnlockedFirst) return item->GetViewFocusTransform();
  return {};
}

void TreasureItemGroup::Describe(FieldTable& table) {
  TreasureItemBase::Describe(table);
  table.Field("items", &TreasureItemGroup::_items);
}

// --- a car ---

void TreasureCarItems::ResetLabelsText() {
  if (_carName.label) _carName.label->text = _carName.text;
  for (const auto& [label, text] : _decalsNames)
    if (label) label->text = text;
}

void TreasureCarItems::LabelTextPair::Describe(FieldTable& table) {
  table.Field("label", &LabelTextPair::label).Field("text", &LabelTextPair::text);
}

void TreasureCarItems::Describe(FieldTable& table) {
  using T = TreasureCarItems;
  table.Field("carInfoName", &T::_carInfoName).Field("carName", &T::_carName);
  table.Field("items", &T::_items).Field("decalsNames", &T::_decalsNames);
}

// --- the hunt ---

void TreasureManager::OnCreated() {
  // A second entry for the same car is logged, and the map keeps the first.
  for (const Ref<TreasureCarItems>& entry : _cars)
    if (!_carByCarInfoName.emplace(entry->CarInfoName(), entry).second)
      LogError("Cars allready contain settings for the {0}", entry->CarInfoName());
}

void TreasureManager::SetCar(schema::CarBaseId car) {
  // Starting from -1 switches off the entries before the match as well; a car without an entry
  // leaves the index at -1 and everything hidden.
  _currentCarIndex = -1;
  for (int i = 0; i < int(_cars.size()); i++) {
    TreasureCarItems& entry = *_cars[size_t(i)];
    if (entry.CarInfoName() == car) _currentCarIndex = i;
    entry.Object().SetActive(i == _currentCarIndex);
    if (i == _currentCarIndex) entry.ResetLabelsText();
  }
  // Recounted, not zeroed: items stay unlocked, so a car chosen again starts with its earlier
  // finds.
  _unlockedItemsCount = TreasuresOpenedCount();
  _isComplete = false;
}

void TreasureManager::SetRandomCar() {
  if (!_cars.empty()) SetCar(_cars[size_t(Random::Shared().Range(0, int(_cars.size())))]->CarInfoName());
}

Ref<TreasureCarItems> TreasureManager::GetTreasureCarItems() const { return At(_cars, _currentCarIndex); }

std::vector<Ref<TreasureItemBase>> TreasureManager::Items() const {
  return GetTreasureCarItems() ? GetTreasureCarItems()->Items() : std::vector<Ref<TreasureItemBase>>();
}

int TreasureManager::TreasuresOpenedCount() const {
  return int(std::ranges::count_if(Items(), [](const auto& item) { return item->IsUnlocked(); }));
}

void TreasureManager::OnFrame() {
  if (!isEnable || _isComplete) return;
  for (const Ref<TreasureItemBase>& item : Items()) {
    // Skipping unlocked items makes each find be reported and counted once.
    if (item->IsUnlocked() || !item->CheckForUnlock(_cameraTransform->Position())) continue;
    onUnlockItem.SafetyInvoke(item->GetViewFocusTransform());
    if (item->HasVFXOnFind()) PlayFindEffect(_vfxOnUnLock, item->GetViewFocusTransform());
    _unlockedItemsCount++;
  }
  // A car with no treasures completes on its first enabled frame, because 0 >= 0.
  _isComplete = _unlockedItemsCount >= TreasuresAllCount();
  if (!_isComplete) return;
  PlayFindEffect(_vfxOnUnLockAll, {});
  onUnlockAllItems.SafetyInvoke();
}

void TreasureManager::Describe(FieldTable& table) {
  using T = TreasureManager;
  table.Field("isEnable", &T::isEnable)
      .Field("vfxOnUnLock", &T::_vfxOnUnLock)
      .Field("vfxOnUnLockAll", &T::_vfxOnUnLockAll);
  table.Field("cameraTransform", &T::_cameraTransform).Field("cars", &T::_cars);
}

void TreasureLabelActivator::OnFrame() {
  if (const Ref<GiftManager> gift = GiftManager::Instance())
    Object().SetActive(gift->TreasuresAllCount() >= _minItemsToActivate);
}

}  // namespace zr
