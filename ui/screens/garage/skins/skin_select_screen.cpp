/*
 * Lets the player look through the skins of one car model on the garage's main platform, and wear
 * or buy one. The shown skin is kept in world state and not in the screen, so Open can set it
 * before the screen appears and purchase callbacks can test it later. A tap replaces it, puts it
 * on the platform and starts a repaint; selecting or buying passes it to the profile. Going back
 * clears it.
 */
#include "ui/screens/garage/skins/skin_select_screen.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "graphics/cameras/menu/camera_state.h"
#include "meta/shop/shop_items.h"
#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/screens/garage/platforms/garage_platforms.h"
#include "ui/screens/garage/skins/skin_select_view.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/purchase/shop_approve_popup.h"

namespace zr {

template struct Registered<SkinSelectScreen>;

namespace {

struct SkinPreview {
  Profile::CarPtr selectedProfileCar;
};

Profile::CarPtr& ShownSkin() { return WorldState<SkinPreview>().selectedProfileCar; }

void PutShownSkinOnPlatform() {
  const Ref<GarageMainPlatform> platform = GarageMainPlatform::Current();
  // A tap puts the skin on the platform, and the repaint that follows comes here again. Finding
  // the same car, it leaves the car and its angle alone.
  if (!platform || platform->CurrentCar() == ShownSkin()) return;
  platform->SetCar(ShownSkin());  // turns it as for the main menu
  platform->CurrentCarPlatform()->RotateToUpgradeAngle();
}

}  // namespace

void SkinSelectScreen::Open(std::shared_ptr<OwnedCar> profileCar) {
  // Has to be set before the screen opens, because the first repaint reads it.
  ShownSkin() = std::move(profileCar);
  OpenAsync();
}

void SkinSelectScreen::ResetOpenedData() { ShownSkin() = nullptr; }

void SkinSelectScreen::OnShow(bool backNavigation) {
  if (const Ref<CameraState> state = Get<CameraState>()) state->MoveToState(Camera::Main());
  GarageMainPlatform::Current()->CurrentCarPlatform()->SetUpgradeAngle();
  if (backNavigation && !IsRepaint()) StartRepaintAsync();
}

void SkinSelectScreen::OnHide() {
  // A purchase that was not yet celebrated must not be celebrated at the next opening.
  _isSkinSuccessBought = false;
  _view->ResetView();
  _viewModelHelper.ResetModel(_model);
}

Routine SkinSelectScreen::RepaintAsync() {
  PutShownSkinOnPlatform();
  _view->Init([this] { OnClickSelect(); }, [this] { OnClickBuy(); });
  _viewModelHelper.Init(ShownSkin());
  _viewModelHelper.UpdateModel(_model, ShownSkin() ? ShownSkin()->BaseId() : schema::CarBaseId::None);
  // Without a shown skin the model is updated with None and the view is not painted.
  if (!ShownSkin()) co_return;
  _view->Repaint(
      _model, *_localication, [this](schema::CarBaseId skin) { OnClickSkin(skin); },
      std::exchange(_isSkinSuccessBought, false));
}

void SkinSelectScreen::HandleBackPressed(OnComplete onComplete) {
  ResetOpenedData();
  SimpleScreen::HandleBackPressed(std::move(onComplete));
}

void SkinSelectScreen::OnClickSkin(schema::CarBaseId skin) {
  // Ignores a tap on the skin already shown, and one on a skin that is not among the model's
  // buttons.
  if (skin == ShownSkin()->BaseId() ||
      !FindEntry(_model.skinButtonViewModels, &SkinSelectItemViewModel::skinCarBaseId, skin))
    return;
  // Only the preview changes here. The choice reaches the profile in MakeSkinSelected.
  ShownSkin() = OwnedCar::CreateServerCar(Profile::Server(), skin);
  PutShownSkinOnPlatform();
  GarageMainPlatform::Current()->ShowChangeSkinVfx();
  StartRepaintAsync();
}

void SkinSelectScreen::OnClickSelect() {
  MakeSkinSelected();
  Hide();
}

void SkinSelectScreen::OnClickBuy() {
  // Copied now, so that the popup and the purchase keep to the skin that was shown at the click,
  // even if the preview changes meanwhile.
  const schema::CarBaseId skin = ShownSkin()->BaseId();
  const CarSkinDesc onSale = CarListService::GetCarSkinDesc(skin);
  ShopApproveItem item;
  item.name = ShopItems::GetItem(onSale.shopItemId)->name;
  // 20 parts give "+20 parts", while a skin without parts gets no description.
  if (onSale.upgradeParts > 0) item.description = Format(Localize("+{0} parts"), onSale.upgradeParts);
  item.imageId = "CarIcons/" + ToText(skin);
  item.count = 1;
  item.cashAmount = onSale.price;
  const auto onSuccess = [self = Ref(this)] {
    // The purchase may finish after the screen is destroyed or the player has gone back, which
    // clears the shown skin. Then there is nothing to select or celebrate here.
    if (self && ShownSkin()) self->OnBuySuccess();
  };
  ShopApprovePopUp::Approve(std::move(item), [skin, onSuccess] {
    CarListService::BuyCarSkin(skin, &PutShownSkinOnPlatform, onSuccess, {});
  });
}

void SkinSelectScreen::OnBuySuccess() {
  // Set before the repaint is started, since the repaint consumes it.
  _isSkinSuccessBought = true;
  MakeSkinSelected();
  GarageMainPlatform::Current()->ShowUpgradeVfx();
  if (IsActive()) StartRepaintAsync();
}

// The upgrade screen gets the skin after a purchase too. Otherwise its select button would take the skin off again.
void SkinSelectScreen::MakeSkinSelected() {
  Profile::Instance()->UpdateOnSelectCar(ShownSkin(), true);
  Profile::Instance()->RememberSkinsOnSelectCar(ShownSkin());
  UpgradeScreen::SetCar(ShownSkin());
}

void SkinSelectScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &SkinSelectScreen::_view).Field("localication", &SkinSelectScreen::_localication);
}

}  // namespace zr
