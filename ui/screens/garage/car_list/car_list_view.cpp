/*
 * Binds the car list's controls to a view model: tier toggles, two filter dropdowns, the scroll of
 * cards and a notice for an empty list. What the player picks leaves through the callbacks given
 * to Init, and new state comes back through Repaint; nothing is filtered here. OnCreated connects
 * the controls once, and a flag set by Init and cleared by ResetView decides whether their events
 * are passed on. Options are known to the dropdowns by index only, so two tables translate between
 * index and value.
 */
#include "ui/screens/garage/car_list/car_list_view.h"

#include "foundation/containers/lists.h"
#include "foundation/text/text.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/popups/context_menu.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<CarListScreenLocalization>;
template struct Registered<CarListTierToggle>;
template struct Registered<CarListFilterDropdown>;
template struct Registered<CarListView>;

namespace {

// The value of each option. The first is also the answer for an index outside the list.
const std::vector<CarListFilter> carLockFilterByOption{CarListFilter::All, CarListFilter::Unlocked,
                                                       CarListFilter::Locked};
// The order is shared with the options and icons that InitDropdowns makes from this table. Option
// 0 is None and stands for all classes; option 2, for example, is Experimental.
const std::vector<schema::CarClass> carClassFilterByOption{
    schema::CarClass::None,   schema::CarClass::Muscle, schema::CarClass::Experimental,
    schema::CarClass::Racing, schema::CarClass::Truck,  schema::CarClass::Sport};

template <class Value>
Value ValueOfOption(const std::vector<Value>& values, int option) {
  return At(values, option, values.front());
}

template <class Value>
void ShowFilterValue(CarListFilterDropdown& dropdown, const std::vector<Value>& values, Value value) {
  const auto found = std::ranges::find(values, value);
  // A value that isn't in the table shows as option 0. Truck is found at position 4, so option 4
  // is shown.
  dropdown.SetValueSilently(found == values.end() ? 0 : int(found - values.begin()));
  dropdown.RefreshShownValue();
}

}  // namespace

void CarListScreenLocalization::Describe(FieldTable& table) {
  using T = CarListScreenLocalization;
  table.Field("filterCarLockAllText", &T::filterCarLockAllText);
  table.Field("filterCarLockUnlockedText", &T::filterCarLockUnlockedText);
  table.Field("filterCarLockLockedText", &T::filterCarLockLockedText);
  table.Field("filterCarClassAllText", &T::filterCarClassAllText);
}

// Passing false for repaint lets a caller change several states and draw once, with the last call.
void CarListTierToggle::SetNotificationNew(bool isActive, bool repaint) {
  _isNotificationNewActive = isActive;
  if (repaint) UpdateView();
}

void CarListTierToggle::SetNotificationCount(int count, bool repaint) {
  _isNotificationCountActive = count > 0;
  // The label is written even for 0, but UpdateView then keeps its object hidden.
  _notificationCountLabel->text = GetDigits(count);
  if (repaint) UpdateView();
}

void CarListTierToggle::SetLocked(bool isLocked, bool repaint) {
  _isLocked = isLocked;
  if (repaint) UpdateView();
}

void CarListTierToggle::UpdateView() {
  // At most one state speaks at a time: a lock hides everything else, and the sign for a new car
  // hides the count. An open tier with a new car and 3 possible upgrades shows only the sign.
  SetActiveSafe(_lockedGo, _isLocked);
  SetActiveSafe(_selectionFrameGo, IsOn() && !_isLocked);
  SetActiveSafe(_notificationNewGo, !_isLocked && _isNotificationNewActive);
  SetActiveSafe(_notificationCountGo, !_isLocked && !_isNotificationNewActive && _isNotificationCountActive);
}

void CarListTierToggle::HandlePointerClick() {
  // A locked toggle swallows the click, so the group never hears of it and the selection stays.
  if (!_isLocked) ToggleBase::HandlePointerClick();
}

void CarListTierToggle::Describe(FieldTable& table) {
  using T = CarListTierToggle;
  // The fields of the base class have to be described as well, since the table is filled by these
  // calls.
  ToggleBase::Describe(table);
  table.Field("selectionFrameGo", &T::_selectionFrameGo).Field("lockedGo", &T::_lockedGo);
  table.Field("notificationNewGo", &T::_notificationNewGo)
      .Field("notificationCountGo", &T::_notificationCountGo);
  table.Field("notificationCountLabel", &T::_notificationCountLabel);
}

// The caption shows the sprite that the option has at this moment, so this must be called again
// when a sprite arrives later.
void CarListFilterDropdown::RefreshShownValue() { ShowIcon(_captionImage, At(options, Value()).sprite); }

void CarListFilterDropdown::OnCreated() {
  Dropdown::OnCreated();
  Get<UIDropdownItemHandler>()->OnStartDropdownItem.Add(this, &CarListFilterDropdown::PaintEntry);
}

void CarListFilterDropdown::PaintEntry(UIDropdownItemHelper& entry) {
  const int option = entry.DropdownOptionIdx;
  // Without a predicate every option can be picked. It is asked each time an entry is painted, so
  // it answers from the latest model.
  entry.GetToggle()->interactable = !isOptionInteractable || isOptionInteractable(option);
  // The entry's template needs a child named "icon" with an Image.
  ShowIcon(entry.Object().Find("icon")->Get<Image>(), At(options, option).sprite);
}

void CarListFilterDropdown::Describe(FieldTable& table) {
  Dropdown::Describe(table);
  table.Field("captionImage", &CarListFilterDropdown::_captionImage);
}

// The controls can only be used while the view is shown, so they stay connected.
void CarListView::OnCreated() {
  for (const Ref<CarListTierToggle>& toggle : _tierToggleByIntTier) toggle->SetGroup(_tierToggleGroup);
  // The group reports a toggle by its index, which is cast straight to a tier below. The toggles
  // must therefore stand in the numeric order of the tiers.
  _tierToggleGroup->SetToggles({_tierToggleByIntTier.begin(), _tierToggleByIntTier.end()});
  _tierToggleGroup->OnSelected.Add(this, [this](int index, const std::any&) {
    // The callbacks are empty before the first Init, and calling an empty std::function throws.
    // The flag also silences the controls between ResetView and the next Init.
    if (_isInitialized) _callbacks.onSelectTier(schema::CarTier(index));
  });
  _carLockFilterDropdown->onValueChanged.Add(this, [this](int option) {
    if (_isInitialized) _callbacks.onSelectCarLockFilter(ValueOfOption(carLockFilterByOption, option));
  });
  _carClassFilterDropdown->onValueChanged.Add(this, [this](int option) {
    if (_isInitialized) _callbacks.onSelectCarClassFilter(ValueOfOption(carClassFilterByOption, option));
  });
  // The predicates read the member lists on each call, so Repaint only has to replace the lists.
  _carLockFilterDropdown->isOptionInteractable = [this](int option) {
    return Contains(_interactableCarLockFilterIntTypes, ValueOfOption(carLockFilterByOption, option));
  };
  _carClassFilterDropdown->isOptionInteractable = [this](int option) {
    return Contains(_interactableCarClassFilterIntTypes, ValueOfOption(carClassFilterByOption, option));
  };
}

void CarListView::Init(const CarListScreenLocalization& localization, Callbacks callbacks) {
  // The scroll view guards itself against a second Init, so it may stand before the check. It also
  // has to come before the move below, which would take its callbacks away.
  _scrollView->Init(callbacks.scroll);
  // A repeated Init without a ResetView in between is ignored, and its callbacks and texts are
  // dropped.
  if (std::exchange(_isInitialized, true)) return;
  _callbacks = std::move(callbacks);
  InitDropdowns(localization);
}

void CarListView::InitDropdowns(const CarListScreenLocalization& localization) {
  _carLockFilterDropdown->SetOptions({{Localize(localization.filterCarLockAllText), nullptr},
                                      {Localize(localization.filterCarLockUnlockedText), nullptr},
                                      {Localize(localization.filterCarLockLockedText), nullptr}});
  std::vector<Dropdown::Option> classes;
  for (const schema::CarClass carClass : carClassFilterByOption)
    classes.push_back(
        {Localize(classes.empty() ? localization.filterCarClassAllText : ToText(carClass)), nullptr});
  _carClassFilterDropdown->SetOptions(std::move(classes));
  // The count starts at 1 because option 0 has no class and so no icon. The index stays right
  // until an icon arrives, as the options keep the order of the table.
  for (size_t i = 1; i < carClassFilterByOption.size(); i++)
    IconManager::GetCarClassIconAsync(ToText(carClassFilterByOption[i]),
                                      OnIcon(this, [this, i](const Icon& icon) {
                                        _carClassFilterDropdown->options.at(i).sprite = icon;
                                        // The icon may belong to the option that is shown right
                                        // now, so the caption is painted again.
                                        _carClassFilterDropdown->RefreshShownValue();
                                      }));
}

void CarListView::Repaint(const CarListViewModel& model) {
  RepaintTierToggles(model.allCarGroupDesc, model.selectedTier);
  _scrollView->Repaint(model);
  // This also holds for a model without any groups, so the notice appears then, too.
  _noCarsNotice->SetActive(std::ranges::all_of(
      model.allCarGroupDesc, [](const CarListGroupDesc& group) { return group.cars.empty(); }));
  _interactableCarLockFilterIntTypes = model.interactableCarLockFilterIntTypes;
  _interactableCarClassFilterIntTypes = model.interactableCarClassFilterIntTypes;
  // A class imposed by the condition is shown in the dropdown and locks it. The player's own
  // choice is left alone in the filter data and appears again once the condition imposes nothing.
  const schema::CarClass imposed = model.listConditionData.classFilter;
  _carClassFilterDropdown->interactable = imposed == schema::CarClass::None;
  ShowFilterValue(*_carLockFilterDropdown, carLockFilterByOption, model.listFilterData.carLockFilter);
  ShowFilterValue(*_carClassFilterDropdown, carClassFilterByOption,
                  imposed == schema::CarClass::None ? model.listFilterData.carClassFilter : imposed);
}

void CarListView::RepaintTierToggles(const CarListService::Groups& groups, schema::CarTier selectedTier) {
  _tierToggleGroup->Select(int(selectedTier));
  for (size_t i = 0; i < _tierToggleByIntTier.size(); i++) {
    // Groups are found by their tier and not by position, because toggles and groups needn't start
    // at the same tier. A toggle without a group gets an empty span and ends up locked.
    const CarListGroupDesc* group = FindEntry(groups, &CarListGroupDesc::tier, schema::CarTier(i));
    const std::span<const CarListCardDesc> cards = group ? group->cars : std::span<const CarListCardDesc>();
    CarListTierToggle& toggle = *_tierToggleByIntTier[i];
    toggle.SetNotificationNew(std::ranges::any_of(cards, &CarListCardDesc::isNewCar), false);
    toggle.SetNotificationCount(int(std::ranges::count_if(cards, &CarListCardDesc::CanUpgrade)), false);
    // Only this last call repaints, after all three states are set. A tier is locked when the
    // current filter leaves it no cards, whether or not the player owns any there.
    toggle.SetLocked(cards.empty(), true);
  }
}

void CarListView::ResetView() {
  _scrollView->ResetView();
  // Init has to be called again before the controls report anything.
  _isInitialized = false;
  // With empty lists no option can be picked until the next Repaint fills them.
  _interactableCarLockFilterIntTypes.clear();
  _interactableCarClassFilterIntTypes.clear();
}

void CarListView::Describe(FieldTable& table) {
  using T = CarListView;
  table.Field("scrollView", &T::_scrollView).Field("tierToggleGroup", &T::_tierToggleGroup);
  table.Field("tierToggleByIntTier", &T::_tierToggleByIntTier).Field("noCarsNotice", &T::_noCarsNotice);
  table.Field("carLockFilterDropdown", &T::_carLockFilterDropdown);
  table.Field("carClassFilterDropdown", &T::_carClassFilterDropdown);
}

}  // namespace zr
