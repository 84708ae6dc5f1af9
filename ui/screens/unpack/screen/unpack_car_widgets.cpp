/*
 * Fills the parts of the unboxing screen that describe the car, and shares a picture of that
 * screen. The title canvas and the parameter rows are filled from an OwnedCar on each Repaint, and
 * the canvas also asks GiftManager for the car in the scene to set its height. Sharing goes
 * through ObjectsDisabler, which hides the listed objects before the screenshot and brings them
 * back in its callback.
 */
#include "ui/screens/unpack/screen/unpack_car_widgets.h"

#include <utility>

#include "foundation/dev/dev_tools.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "meta/upgrades/upgrade_display.h"
#include "platform/drawing/textures/jpeg.h"
#include "platform/input/input.h"
#include "platform/physics/physics.h"
#include "server/profile/owned_car.h"
#include "services/social/native_share_service.h"
#include "ui/screens/unpack/gift/gift_manager.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_upgrade/upgrade_screen_widgets.h"

namespace zr {

template struct Registered<UnpackScreenCarHUD>;
template struct Registered<CarParametersPanel>;
template struct Registered<NewCarUnlockedShareLogic>;

void UnpackScreenCarHUD::Repaint(const OwnedCar& car, bool isSkin) {
  constexpr float lowestHeight = 1.55f;  // metres; it rises by up to one more over a tall car
  _tier->Set(car.data->tier);
  _carClass->Set(car.data->carClass);
  _carNameLabel->text = car.data->title;
  _carNameHolder->SetActive(true);
  _carSkinLabelHolder->SetActive(isSkin);
  _carClassHolder->SetActive(!isSkin);

  // The car must already stand in the scene when this runs; without one, or without a collider,
  // the canvas takes the lowest height.
  const Ref<SceneObject> shown = GiftManager::Instance() ? GiftManager::Instance()->CurrentCar() : nullptr;
  const Ref<BoxCollider> body = shown ? shown->GetInChildren<BoxCollider>(true) : nullptr;
  const Vec3 place = Object().LocalPosition();
  // A collider centre at 0.8 adds nothing and gives 1.55, one at 1.4 gives 1.95, and from 2
  // upwards the height stays at 2.55.
  Object().SetLocalPosition({place.x, lowestHeight + (body ? Clamp01(body->center.y - 1) : 0), place.z});
}

void UnpackScreenCarHUD::OnDisabled() {
  SetActiveSafe(std::vector{_carSkinLabelHolder, _carNameHolder, _carClassHolder}, false);
}

void UnpackScreenCarHUD::Describe(FieldTable& table) {
  using T = UnpackScreenCarHUD;
  table.Field("tier", &T::_tier).Field("carClass", &T::_carClass).Field("rank", &T::_rank, "none");
  table.Field("carNameLabel", &T::_carNameLabel).Field("carSkinLabelHolder", &T::_carSkinLabelHolder);
  table.Field("carNameHolder", &T::_carNameHolder).Field("carClassHolder", &T::_carClassHolder);
}

void CarParametersPanel::Repaint(const OwnedCar& car, bool) {
  // Old rows go first, or every repaint would add another set.
  DestroyAndClear(_parameters);
  for (const CarUpgradeSettings::CarStatData& stat : GameplaySettings::CarUpgrade().data) {
    if (!stat.visible) continue;
    const auto row =
        _parameters.emplace_back(Copy(_upgradeScreenParameter, _upgradeScreenParameter->Object().Parent()));
    // The copy is switched on explicitly, so the template itself can stay hidden.
    SetActiveSafe(row, true);
    const float value = UpgradeDisplay::GetCarUpgradeParameter(car, stat.statType);
    // With a view range of 100 to 300, a value of 150 fills a quarter of the bar.
    row->bar->fillAmount = InverseLerp(stat.viewMin, stat.viewMax, value);
    row->addBar->fillAmount = 0;
    row->parameterNameLabel->text = Localize(stat.stateName);
    row->parameterValueLabel->text = UpgradeDisplay::ValueText(stat.statType, value);
    row->parameterAddValueLabel->text.clear();
    row->Repaint(false);
  }
}

void CarParametersPanel::Describe(FieldTable& table) {
  table.Field("upgradeScreenParameter", &CarParametersPanel::_upgradeScreenParameter);
}

// --- sharing ---

void ObjectsDisabler::Disable(const std::vector<Ref<SceneObject>>& objects) {
  // Without this, a second Disable would record the hidden objects as inactive, and Restore would
  // then leave them hidden.
  Restore();
  for (const Ref<SceneObject>& object : objects)
    _savedState.emplace_back(object, object && object->IsActive());
  SetActiveSafe(objects, false);
}

void ObjectsDisabler::Restore() {
  // The list is emptied as it is taken, so another Restore does nothing.
  for (const auto& [object, wasActive] : std::exchange(_savedState, {})) SetActiveSafe(object, wasActive);
}

void NewCarUnlockedShareLogic::Share() {
  _excludedObjectsDisabler.Disable(_excludeFromScreenshot);
  Screenshot::TakeScreenshot({0, 0, float(Screen::Width()), float(Screen::Height())}, this,
                             [this](const std::shared_ptr<Texture>& picture) {
                               // Restoring waits for the callback, since the picture may not be
                               // taken yet when TakeScreenshot returns. It comes before the null
                               // check, so a failed screenshot brings the objects back too.
                               _excludedObjectsDisabler.Restore();
                               if (picture) NativeShareService::ShareFile("image.jpg", EncodeJpeg(*picture));
                             });
}

void NewCarUnlockedShareLogic::Describe(FieldTable& table) {
  table.Field("excludeFromScreenshot", &NewCarUnlockedShareLogic::_excludeFromScreenshot);
}

}  // namespace zr
