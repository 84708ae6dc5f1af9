/*
 * Points a lesson at a card in a list that is filled at run time. SetActive holds or frees the
 * list and looks for the card, and OnLateFrame repeats the search while the item is on. When the
 * result changes, PointAt moves the lift and the marker over to the new card. Derived items say
 * how to find the card, and where needed how to hold the list or where the marker goes. Cars and
 * skins are found by a value of their card, campaign tiers and achievements by the name of a
 * prototype.
 */
#include "ui/tutorial/items/list_items.h"

#include "foundation/objects/object_extensions.h"
#include "platform/canvas/canvas.h"
#include "platform/controls/button.h"
#include "platform/controls/scroll_view.h"
#include "server/cars/car_info.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/screens/collections/cars/zr_tab_view.h"
#include "ui/screens/collections/skins/skin_group_views.h"
#include "ui/screens/events/list/events_list_item.h"
#include "ui/screens/garage/car_cards/car_list_card_view.h"
#include "ui/tutorial/popup/tutorial_layer_controller.h"

namespace zr {

template struct Registered<DynamicTutorialCustomUICarListItem>;
template struct Registered<DynamicTutorialCustomUIEventsListItem>;
template struct Registered<DynamicTutorialCustomUICollectionsVehicleItem>;
template struct Registered<DynamicTutorialCustomUICollectionsSkinItem>;
template struct Registered<DynamicTutorialUICampaignChapterListItem>;
template struct Registered<DynamicTutorialUICampaignSubchapterListItem>;
template struct Registered<DynamicTutorialUICollectionsListItem>;

namespace {

Ref<SceneObject> ObjectOfCard(Ref<Component> card) {
  // Passes an empty reference on, so a failed search needs no check by the caller.
  return card ? Ref<SceneObject>(card->Object()) : nullptr;
}

// The first card in the list that has this value.
template <class Card, class Value>
Ref<Component> FindCardWith(const SceneObject& list, Value (Card::*property)() const, Value value) {
  for (const Ref<Card>& card : list.GetAllInChildren<Card>())
    if ((*card.*property)() == value) return card;
  return {};
}

Ref<SceneObject> FindShownCopy(const SceneObject& list, const SceneObject& prototype) {
  // Goes by part of the name, so the objects in the list must keep their prototype's name within
  // their own.
  return GetFirstChildByNamePart(list, prototype.name, false);
}

void HoldScroller(ScrollView& scroller, bool isHeld) {
  // Disabling the scroll view stops the scrolling; disabling the raycaster on its object also
  // stops presses from arriving through it.
  scroller.SetEnabled(!isHeld);
  SetEnableComponentSafety<Raycaster>(scroller.Object(), !isHeld);
}

std::unique_ptr<DynamicTutorialUILayerController> MakeLayerAbovePopup(SceneObject& object) {
  return std::make_unique<DynamicTutorialUILayerController>(object, true, -1);
}

}  // namespace

// --- any card ---

DynamicTutorialUICardItem::DynamicTutorialUICardItem() = default;
DynamicTutorialUICardItem::~DynamicTutorialUICardItem() = default;

void DynamicTutorialUICardItem::SetActive(bool state) {
  _isOn = state;
  HoldList(state);
  // Switching off hands over an empty card, which lowers the old one and hides the marker.
  PointAt(state ? FindCard() : nullptr);
}

void DynamicTutorialUICardItem::OnLateFrame() {
  if (_isOn) PointAt(FindCard());
}

void DynamicTutorialUICardItem::PointAt(Ref<SceneObject> card) {
  // The search runs every frame, so an unchanged result has to end here. Otherwise the controller
  // would be rebuilt and OnCardChanged called each time.
  if (card == _card) return;
  // The old controller has to let go of its card before it is replaced below.
  if (_layerController) _layerController->SetActive(false);
  // Set before SetItem, which asks ItemPrototypeParent for the marker's parent and so reads this
  // field.
  _card = card;
  _layerController = card ? MakeLayerAbovePopup(*card) : nullptr;
  if (_layerController) _layerController->SetActive(true);
  SetItem(bool(card));
  // Comes last, so that an override finds the new card, its lift and its marker in place.
  OnCardChanged();
}

void DynamicTutorialUICardItem::HoldList(bool isHeld) {
  const Ref<ScrollView> scrollRect = Get<ScrollView>();
  // Position 1 is the top of the list. The jump happens only when the hold begins; letting go
  // leaves the list where it is.
  if (isHeld && scrollRect->vertical) scrollRect->SetNormalizedPosition(Axis::Vertical, 1);
  scrollRect->SetEnabled(!isHeld);
}

void DynamicTutorialUICardItem::Describe(FieldTable& table) {
  DynamicTutorialUITaggedItem::Describe(table);
  // Stores the inherited prototype under a name of its own. The line above calls the tagged item's
  // Describe and skips the one in between, so the field isn't listed twice.
  table.Field("markerPrototype", &DynamicTutorialUICardItem::_itemPrototype, "none");
}

// --- cars and events ---

Ref<SceneObject> DynamicTutorialCustomUICarListItem::FindCard() const {
  const Profile::CarPtr car = Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
  // Without a current car there is nothing to look for, and the item points at nothing.
  return car ? ObjectOfCard(FindCardWith(Object(), &CarListCardView::GetCarModel, car->ModelId())) : nullptr;
}

Ref<SceneObject> DynamicTutorialCustomUIEventsListItem::FindCard() const {
  return ObjectOfCard(Object().GetInChildren<EventsListItem>());
}

Ref<SceneObject> DynamicTutorialCustomUICollectionsCarItemAbstract::FindCard() const {
  return ObjectOfCard(CarItemCard());
}

Ref<Component> DynamicTutorialCustomUICollectionsVehicleItem::CarItemCard() const {
  return FindCardWith(Object(), &CollectionsZRCarIconView::Model, _carModel);
}

void DynamicTutorialCustomUICollectionsVehicleItem::Describe(FieldTable& table) {
  DynamicTutorialUICardItem::Describe(table);
  table.Field("carModel", &DynamicTutorialCustomUICollectionsVehicleItem::_carModel);
}

Ref<Component> DynamicTutorialCustomUICollectionsSkinItem::CarItemCard() const {
  // The cards carry the id of the base car, so the configured model is turned into its base id
  // before the comparison.
  return FindCardWith(Object(), &CollectionsSkinsGroupItemView::CarBaseId,
                      CarInfo::GetCarBaseId(_baseSkinCarModel));
}

void DynamicTutorialCustomUICollectionsSkinItem::HoldList(bool isHeld) {
  Get<ScrollView>()->SetEnabled(!isHeld);
}

void DynamicTutorialCustomUICollectionsSkinItem::Describe(FieldTable& table) {
  DynamicTutorialUICardItem::Describe(table);
  table.Field("baseSkinCarModel", &DynamicTutorialCustomUICollectionsSkinItem::_baseSkinCarModel);
}

// --- cards with a button ---

void DynamicTutorialUICardButtonItem::Initialize() {
  // Cuts the card's path and the separator after it from the button's path. With the card at
  // Root/List/Card and the button at Root/List/Card/Footer/Buy, 14 + 1 characters go and
  // Footer/Buy remains. The button prototype must therefore lie inside the card prototype. A path
  // from the settings is kept as it is.
  if (_relativeButtonPath.empty())
    _relativeButtonPath =
        GetFullPath(_buttonPrototype->Object()).substr(GetFullPath(*_cardPrototype).size() + 1);
}

Ref<Button> DynamicTutorialUICardButtonItem::ButtonOf(Ref<SceneObject> card) const {
  // Each step may come up empty: no card, no object at the path, or no button on it. All of them
  // give no button.
  const Ref<SceneObject> object = card ? card->Find(_relativeButtonPath) : nullptr;
  const Ref<Button> button = object ? object->Get<Button>() : nullptr;
  return button && button->IsActiveAndEnabled() ? button : nullptr;
}

Ref<SceneObject> DynamicTutorialUICardButtonItem::ItemPrototypeParent() const {
  // Puts the marker under the button instead of the card. Without a usable button the parent is
  // empty and SetItem hides the marker.
  return ObjectOfCard(ButtonOf(Card()));
}

void DynamicTutorialUICardButtonItem::Describe(FieldTable& table) {
  using Self = DynamicTutorialUICardButtonItem;
  DynamicTutorialUICardItem::Describe(table);
  table.Field("cardPrototype", &Self::_cardPrototype).Field("buttonPrototype", &Self::_buttonPrototype);
  table.Field("relativeButtonPath", &Self::_relativeButtonPath);
}

// --- the campaign ---

Ref<SceneObject> DynamicTutorialUICampaignChapterListItem::FindCard() const {
  return FindShownCopy(_scroller->Object(), *_cardPrototype);
}

void DynamicTutorialUICampaignChapterListItem::HoldList(bool isHeld) { HoldScroller(*_scroller, isHeld); }

void DynamicTutorialUICampaignChapterListItem::Describe(FieldTable& table) {
  DynamicTutorialUICardButtonItem::Describe(table);
  table.Field("scroller", &DynamicTutorialUICampaignChapterListItem::_scroller);
}

Ref<SceneObject> DynamicTutorialUICampaignSubchapterListItem::FindCard() const {
  // Finds the tier first and searches only inside it, so a chapter of another tier can't be taken.
  const Ref<SceneObject> tier = FindShownCopy(_scroller->Object(), *_cardPrototype);
  return tier ? FindShownCopy(*tier, *_subChapterPrototype) : nullptr;
}

void DynamicTutorialUICampaignSubchapterListItem::HoldList(bool isHeld) { HoldScroller(*_scroller, isHeld); }

void DynamicTutorialUICampaignSubchapterListItem::Describe(FieldTable& table) {
  using Self = DynamicTutorialUICampaignSubchapterListItem;
  DynamicTutorialUICardItem::Describe(table);
  table.Field("cardPrototype", &Self::_cardPrototype)
      .Field("subChapterPrototype", &Self::_subChapterPrototype);
  table.Field("scroller", &Self::_scroller);
}

// --- achievements ---

DynamicTutorialUICollectionsListItem::DynamicTutorialUICollectionsListItem() = default;
DynamicTutorialUICollectionsListItem::~DynamicTutorialUICollectionsListItem() = default;

Ref<SceneObject> DynamicTutorialUICollectionsListItem::FindCard() const {
  // This copy only serves to reach the parent that holds the cards. It need not be the card that
  // is returned.
  const Ref<SceneObject> first = FindShownCopy(_descriptionScroller->Object(), *_cardPrototype);
  if (!first) return {};
  // Takes the first sibling with a usable button: if only the third of three cards has one, the
  // third is returned.
  for (SceneObject* card : first->Parent()->Children())
    if (ButtonOf(card)) return card;
  return {};
}

void DynamicTutorialUICollectionsListItem::HoldList(bool isHeld) {
  // Made on the first call and kept, so that the same controller which lifted the categories also
  // lowers them.
  if (!_categoryLayerController) _categoryLayerController = MakeLayerAbovePopup(_categoryScroller->Object());
  _categoryLayerController->SetActive(isHeld);
  HoldScroller(*_categoryScroller, isHeld);
  // Only the scrolling stops here. The raycaster of this list is left alone, unlike that of the
  // categories, because the player has to press a button in it.
  _descriptionScroller->SetEnabled(!isHeld);
}

// Lifting may bring the categories' raycaster a frame late.
void DynamicTutorialUICollectionsListItem::OnLateFrame() {
  DynamicTutorialUICardButtonItem::OnLateFrame();
  // Runs only while the item is on, or it would undo the release made by HoldList.
  if (IsOn()) HoldScroller(*_categoryScroller, true);
}

void DynamicTutorialUICollectionsListItem::OnCardChanged() {
  // Also called when the card is gone; ButtonOf then gives no button and nothing is subscribed.
  if (const Ref<Button> button = ButtonOf(Card()))
    button->onClick.Add(this, &DynamicTutorialUICollectionsListItem::OnCollect);
}

void DynamicTutorialUICollectionsListItem::OnCollect() {
  // The marker goes at the press itself, without waiting for the list to change. The card stays
  // lifted until PointAt gets another one.
  SetItem(false);
  if (const Ref<Button> button = CollectButton())
    button->onClick.Remove(this, &DynamicTutorialUICollectionsListItem::OnCollect);
}

void DynamicTutorialUICollectionsListItem::Describe(FieldTable& table) {
  using Self = DynamicTutorialUICollectionsListItem;
  DynamicTutorialUICardButtonItem::Describe(table);
  table.Field("categoryScroller", &Self::_categoryScroller)
      .Field("descriptionScroller", &Self::_descriptionScroller);
}

}  // namespace zr
