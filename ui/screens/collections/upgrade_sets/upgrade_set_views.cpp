/*
 * Paints the sets and the cars of the upgrade tab from its view model. Each list takes one pooled
 * view per entry, repaints it and binds a callback that tells the tab which entry was clicked. A
 * click does not move the highlight here; the selection is read from the model at each repaint.
 * Since the views are reused, Repaint sets each part for both of its states and does not rely on
 * what was shown before.
 */
#include "ui/screens/collections/upgrade_sets/upgrade_set_views.h"

#include "foundation/localization/localization.h"
#include "platform/animation/animator.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/loading/ui_shader_state.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/kit/car_badges.h"

namespace zr {

template struct Registered<CollectionsUpgradeSetView>;
template struct Registered<CollectionsUpgradeFlowView>;
template struct Registered<CollectionsUpgradeCarItemView>;
template struct Registered<CollectionsUpgradeCarsView>;

// --- the sets ---

void CollectionsUpgradeSetView::Repaint(const UpgradeTabViewModel::SetModel& set,
                                        std::function<void()> onClick) {
  // The icon is requested asynchronously, so the texts below do not wait for it.
  IconManager::GetCollectionIconAsync(set.image, IconInto(_image));
  _titleLabel->text = Localize(set.title);
  // A finished set shows its fixed text; any other shows its total progress, so 0.379 appears as
  // "37%".
  _progressLabel->text = set.maxSetReached ? _completedText : PercentText(set.progressTotal);
  UIHelper::SetAction(_btn, this, std::move(onClick));
  _notification->SetActive(set.canBeClaimed);
}

void CollectionsUpgradeSetView::SetSelected(bool isSelected) {
  _titleLabel->color = isSelected ? _selectionTextColor : _normalTextColor;
  _selectionFrame->SetActive(isSelected);
}

void CollectionsUpgradeSetView::Describe(FieldTable& table) {
  using T = CollectionsUpgradeSetView;
  table.Field("image", &T::_image).Field("titleLabel", &T::_titleLabel);
  table.Field("progressLabel", &T::_progressLabel).Field("selectionFrame", &T::_selectionFrame);
  table.Field("normalTextColor", &T::_normalTextColor).Field("selectionTextColor", &T::_selectionTextColor);
  table.Field("notification", &T::_notification).Field("btn", &T::_btn);
  table.Field("completedText", &T::_completedText);
}

void CollectionsUpgradeFlowView::Repaint(const UpgradeTabViewModel& model,
                                         const std::function<void(int)>& onSelectSet) {
  Object().SetActive(true);
  const auto views = TakeInOrder(_setsViewPool, model.sets.size(), _setsHolder);
  // Highlight and scrolling both use the view picked here, so they cannot disagree about the set.
  // If there is none, no view matches, nothing is highlighted and the scrolling is skipped.
  const Ref<CollectionsUpgradeSetView> selected = NearestItem(views, model.selectedSet);
  for (size_t i = 0; i < views.size(); i++) {
    // bind_front stores copies of the callback and the index, so the click still works after this
    // call has returned.
    views[i]->Repaint(model.sets[i], std::bind_front(onSelectSet, int(i)));
    views[i]->SetSelected(views[i] == selected);
  }
  if (model.scrollToSelectedSet && selected) CenterScrollOnSelectedSet(*selected);
}

void CollectionsUpgradeFlowView::Describe(FieldTable& table) {
  using T = CollectionsUpgradeFlowView;
  table.Field("setsHolder", &T::_setsHolder).Field("setPrototype", &T::_setPrototype);
  table.Field("scroll", &T::_scroll);
}

// --- the cars ---

void CollectionsUpgradeCarItemView::Repaint(const UpgradeTabViewModel::CarViewModel& car, bool isSelected,
                                            std::function<void()> onClick) {
  // At most one of the two is true, and both are false for an owned car. A car that is not owned
  // is boxed if it is new, otherwise locked.
  const bool isBoxed = !car.hasCar && car.isNewCar, isLocked = !car.hasCar && !car.isNewCar;
  SetActiveSafe(_carIcon, !isBoxed);
  // The icon is hidden for a boxed car, so there is no need to load its picture.
  if (!isBoxed) _carIcon->Repaint(car.carBaseId);
  _level->text = car.hasCar ? std::to_string(car.level) : std::string();
  // The lock stands for both states without the car, while the frames below tell boxed and locked
  // apart.
  _lockIcon->SetActive(!car.hasCar);
  _unboxingIcon->SetActive(isBoxed);
  _addFrame->SetActive(isBoxed);
  _lockedFrame->SetActive(isLocked);
  // Only a locked car loses its colour; a boxed one keeps it, as it can already be unpacked.
  ShowInColor(*_shaderStateController, !isLocked);
  _tier->Set(car.tier);
  SetActiveSafe(_progressBar, false);
  _upgradeIcon->SetActive(car.canUpgradeLevel);
  _selectionFrame->SetActive(isSelected);
  // The frame is asked at the moment of the click, and before onClick runs, since that may lead to
  // a repaint that hides the frame. Only a boxed car plays the click animation.
  UIHelper::SetAction(_btn, this, [this, onClick] {
    if (_addFrame->IsActive()) _animator->SetTrigger(clickTrigger);
    onClick();
  });
}

void CollectionsUpgradeCarItemView::Describe(FieldTable& table) {
  using T = CollectionsUpgradeCarItemView;
  table.Field("carIcon", &T::_carIcon).Field("progressBar", &T::_progressBar, "none");
  table.Field("level", &T::_level).Field("tier", &T::_tier).Field("unboxingIcon", &T::_unboxingIcon);
  table.Field("upgradeIcon", &T::_upgradeIcon).Field("lockIcon", &T::_lockIcon);
  table.Field("selectionFrame", &T::_selectionFrame).Field("addFrame", &T::_addFrame);
  table.Field("lockedFrame", &T::_lockedFrame).Field("btn", &T::_btn).Field("animator", &T::_animator);
  table.Field("shaderStateController", &T::_shaderStateController);
}

void CollectionsUpgradeCarsView::Repaint(const UpgradeTabViewModel& model,
                                         const std::function<void(schema::CarModel)>& onSelectCar) {
  Object().SetActive(true);
  const auto views = TakeInOrder(_carsViewPool, model.carSetModels.size(), _carsHolder);
  // Here the index is compared directly, so a selection outside the list highlights no car. The
  // callback passes the car model instead of the index and thus does not depend on the order of
  // the list.
  for (size_t i = 0; i < views.size(); i++)
    views[i]->Repaint(model.carSetModels[i], int(i) == model.selectedCar,
                      std::bind_front(onSelectCar, model.carSetModels[i].carModelId));
}

void CollectionsUpgradeCarsView::Describe(FieldTable& table) {
  using T = CollectionsUpgradeCarsView;
  table.Field("carsHolder", &T::_carsHolder).Field("carPrototype", &T::_carPrototype);
}

}  // namespace zr
