/*
 * Paints the grid of cars and the panel of the selected one from a ZRCollectionTabViewModel. Init
 * has to come before Repaint, which hands the stored tap handler to each icon it takes from the
 * pool. A tap goes from an icon's button through that handler to the owner, along with the icon
 * itself as an IActionWithCallback, so that the owner can later call PlayAction on it and let the
 * collector points fly. Icons are reused for other cars, so what they know of a car holds only
 * until the next Repaint.
 */
#include "ui/screens/collections/cars/zr_tab_view.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "ui/framework/lists/toggles.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/loading/ui_shader_state.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

// These explicit instantiations emit the members of Registered for both views, although no other
// code here uses them.
template struct Registered<CollectionsZRCarIconView>;
template struct Registered<CollectionsZRTabView>;

// --- a car ---

void CollectionsZRCarIconView::Init(OnCarClicked onClick) {
  // _baseId is read at the tap, not captured here. Init runs before Repaint has set the car, and a
  // reused icon would otherwise report its former one.
  UIHelper::SetAction(_btn, this, [this, onClick] {
    if (onClick) onClick(_baseId, Ref<IActionWithCallback>(this, Life()));
  });
}

void CollectionsZRCarIconView::Repaint(const ZRCollectionTabViewModel::CarIcon& car,
                                       schema::CarBaseId selectedCar, int collectorPoints) {
  // A selected car that waits for its claim shows only the add frame, never both frames.
  _selectionFrame->SetActive(selectedCar == car.carBaseId && !car.canClaimReward);
  // The add frame stays on in the repaint right after the claim, the same one that sets the
  // trigger below, even if canClaimReward is already false.
  _addFrame->SetActive(car.canClaimReward || car.fadeOutAddFrame);
  if (_selectionAnim && car.fadeOutAddFrame) _selectionAnim->SetTrigger(clickTrigger);
  // The tile and the icon follow different rules: a car that is owned but not claimed has a grey
  // tile and an untinted icon, while one that isn't owned has a grey tile and the locked colour.
  ShowInColor(*_shaderStateController, car.hasCar && !car.canClaimReward);
  IconManager::GetCarIconAsync(ToText(car.carBaseId), IconInto(_icon), true);
  _icon->color = car.hasCar ? Color{1, 1, 1, 1} : _lockedColor;
  _model = car.carModel;
  _baseId = car.carBaseId;
  _collectorPoints = collectorPoints;
  SetActiveSafe(_notification, car.notification);
}

void CollectionsZRCarIconView::PlayAction(std::function<void()> onComplete) {
  // Must be stored before the launch: for 0 points LaunchFrom calls its onEnd at once, before it
  // returns.
  _onDropEffectCompleted = std::move(onComplete);
  LaunchFrom(*_rewardIcon, collectorPointType, _collectorPoints,
             LateCallback<>(this, [this] { OnCompleteDropEffect(); }));
}

void CollectionsZRCarIconView::OnCompleteDropEffect() {
  // The field is emptied before the call, so a second completion does nothing, and a callback that
  // starts PlayAction again doesn't lose its new callback.
  if (const auto onComplete = std::exchange(_onDropEffectCompleted, {})) onComplete();
}

void CollectionsZRCarIconView::Describe(FieldTable& table) {
  using T = CollectionsZRCarIconView;
  // The four entries with "none" are the parts a layout may leave out. Of these, Repaint uses only
  // the animator, which it tests, and the notification, which goes through SetActiveSafe.
  table.Field("selectionFrame", &T::_selectionFrame).Field("addFrame", &T::_addFrame);
  table.Field("unboxingIcon", &T::_unboxingIcon, "none").Field("btn", &T::_btn).Field("icon", &T::_icon);
  table.Field("shaderStateController", &T::_shaderStateController);
  table.Field("progressBar", &T::_progressBar, "none").Field("lockedColor", &T::_lockedColor);
  table.Field("selectionAnim", &T::_selectionAnim, "none").Field("rewardIcon", &T::_rewardIcon);
  table.Field("notification", &T::_notification, "none");
}

// --- the tab ---

void CollectionsZRTabView::Init(std::function<void(int)> onTierSelect, OnCarClicked onCarItemClicked) {
  // Forgets the last scroll target, so the next Repaint scrolls to its target even if it's the
  // same as before.
  ResetView();
  if (!_carIconsViewPool.IsInitialized()) _carIconsViewPool.Init(_carIconProto, _carIconCache);
  // Init may run again on the same view. Without this, the former handler would stay and a tier
  // would be reported twice.
  _tierToggleGroup->OnSelected.RemoveAll();
  _tierToggleGroup->OnSelected.Add(this, [onTierSelect](int index, const std::any&) { onTierSelect(index); });
  _onCarItemClicked = std::move(onCarItemClicked);
}

Routine CollectionsZRTabView::Repaint(const ZRCollectionTabViewModel& model) {
  // Takes one icon per car, so that icons[i] and model.cars[i] belong together in the loop below.
  const auto icons = TakeInOrder(_carIconsViewPool, model.cars.size(), _gridContent);
  int collected = 0;
  for (size_t i = 0; i < icons.size(); i++) {
    icons[i]->Init(_onCarItemClicked);
    icons[i]->Repaint(model.cars[i], model.selectedCar, model.collectorPointsForClaim);
    // A car that is owned but still waits for its claim isn't counted: with 10 cars, 4 owned and 1
    // of those waiting, the label gets 3 and 10.
    if (model.cars[i].hasCar && !model.cars[i].canClaimReward) collected++;
  }
  _vehicleCountLabel->text = Format(Localize(_vehicleCountText), collected, icons.size());
  _tierToggleGroup->Select(int(model.selectedFilter));
  // The model has five tier flags, and at() throws for a sixth toggle.
  for (size_t i = 0; i < _tierToggles.size(); i++)
    _tierToggles[i]->ShowNotification(model.tierNotifications.at(i));
  RepaintSelectedCar(model);

  // The exchange stores the new target and yields the old one. After ResetView a target of 7
  // compares -1 with 7 and scrolls; the next repaint compares 7 with 7 and leaves the list where
  // the player has moved it.
  if (std::exchange(_prevTargetItem, model.scrollTargetItem) != model.scrollTargetItem)
    if (const Ref<CollectionsZRCarIconView> target = At(icons, model.scrollTargetItem))
      CenterScrollOnTargetItem(*target);
  co_await NextFrame();
}

// An empty description switches the panel from the description block to the reward block, so
// exactly one of them shows. Both labels are filled either way.
void CollectionsZRTabView::RepaintSelectedCar(const ZRCollectionTabViewModel& model) {
  _selectedCar->Set(model.selectedCar);
  _bonusView->Repaint(model.bonus);
  _descriptionBlock->SetActive(!model.carDescription.empty());
  _rewardBlock->SetActive(model.carDescription.empty());
  _descriptionLabel->text = Localize(model.carDescription);
  _rewardLabel->text = Format(Localize(_rewardText), model.collectorPointsForClaim);
}

void CollectionsZRTabView::Describe(FieldTable& table) {
  using T = CollectionsZRTabView;
  table.Field("gridContent", &T::_gridContent).Field("carIconCache", &T::_carIconCache);
  table.Field("carIconProto", &T::_carIconProto).Field("scroll", &T::_scroll);
  table.Field("vehicleCountLabel", &T::_vehicleCountLabel).Field("vehicleCountText", &T::_vehicleCountText);
  table.Field("tierToggleGroup", &T::_tierToggleGroup).Field("tierToggles", &T::_tierToggles);
  table.Field("selectedCar", &T::_selectedCar).Field("descriptionBlock", &T::_descriptionBlock);
  table.Field("descriptionLabel", &T::_descriptionLabel).Field("rewardBlock", &T::_rewardBlock);
  table.Field("rewardIcon", &T::_rewardIcon).Field("rewardLabel", &T::_rewardLabel);
  table.Field("rewardText", &T::_rewardText).Field("bonusView", &T::_bonusView);
}

}  // namespace zr
