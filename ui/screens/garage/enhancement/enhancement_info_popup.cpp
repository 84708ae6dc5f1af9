/*
 * Collects what the popup is about and shows it. The static Show methods meet in ShowInfo, which
 * stores the subject and the selection in the popup. RepaintAsync waits a frame, then builds a new
 * view model from those fields and hands it to the view. Clicks return as callbacks: choosing a
 * bonus stores its indices and repaints, while the others lead to collection, skin or shop
 * screens.
 */
#include "ui/screens/garage/enhancement/enhancement_info_popup.h"

#include "foundation/upward/tutorial_state.h"
#include "meta/tutorial/tutorial_manager.h"
#include "platform/controls/button.h"
#include "race/session/scene/race.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/screens/collections/main/collections_main_screen.h"
#include "ui/screens/garage/enhancement/enhancement_views.h"
#include "ui/screens/garage/skins/skin_select_screen.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"

namespace zr {

template struct Registered<EnhancementInfoPopUpLocalization>;
template struct Registered<EnhancementInfoPopUp>;
template struct Registered<EnhancementInfoPopUpButton>;

namespace {

void OpenCollections() { CollectionsMainScreen::Open(); }

void LeaveBonusesForShop(ShopScreens::CenteredOn tab) {
  EnhancementInfoPopUp::Hide();
  ShopScreenWithTabs::Open(tab);
}

}  // namespace

void EnhancementInfoPopUpLocalization::Describe(FieldTable& table) {
  table.Field("titleFormat", &EnhancementInfoPopUpLocalization::titleFormat);
  table.Field("titleEconomy", &EnhancementInfoPopUpLocalization::titleEconomy);
}

// The car's data must be set, because the view model reads its title and base id for this type.
void EnhancementInfoPopUp::ShowCarInfo(const OwnedCar& car) { ShowInfo(Type::Vehicles, car.data, {}); }

void EnhancementInfoPopUp::ShowEconomyInfo() { ShowInfo(Type::Economy, nullptr, {}); }

void EnhancementInfoPopUp::ShowCityInfo(const std::string& sceneName) {
  ShowInfo(Type::City, nullptr, sceneName);
}

void EnhancementInfoPopUp::ShowInfo(Type type, CarInfo::DataPtr car, const std::string& sceneName) {
  const Ref<EnhancementInfoPopUp> popup = OpenAsync();
  if (!popup) return;
  // The selection survives only if the same model is shown twice in a row; the economy or a city
  // in between resets it, as they store no car. This test must run before _carData is replaced
  // below.
  if (!car || !popup->_carData || popup->_carData->model != car->model) {
    popup->_selectedGroup = popup->_selectedSubGroup = 0;
    popup->_view->ResetScrollPosition();
  }
  popup->_typeOfPopup = type;
  popup->_carData = std::move(car);
  popup->_sceneName = sceneName;
}

// The buttons lead to menus of the garage, and from those there is no way back into a race.
bool EnhancementInfoPopUp::AreEnhanceButtonsEnabled() {
  if (Race::Instance()) return false;
  return !Tutorial().EnableTutorial() ||
         TutorialManager::IsBlockComplete(DynamicTutorialBlockType::CampaignSimple);
}

void EnhancementInfoPopUp::OnShow(bool backNavigation) {
  // Bonuses may have changed on the screen the player returns from, so the model is built again.
  if (backNavigation && !IsRepaint()) StartRepaintAsync();
}

Routine EnhancementInfoPopUp::RepaintAsync() {
  co_await NextFrame();
  const auto unlockSet = [this](const std::string& setId, bool showInfo) {
    // The economy and cities have no car, hence the None.
    CollectionsMainScreen::OpenUpgradeTab(setId, _carData ? _carData->model : schema::CarModel::None,
                                          showInfo);
  };
  _view->Init(
      [] { Hide(); }, [this](int group, int subGroup) { OnSelectBonus(group, subGroup); },
      {.onClickClaimJob = &OpenCollections,
       .onClickUnlockLevel = &OpenCollections,
       .onClickBuySkin =
           [](schema::CarBaseId skin) {  // which the shop may not offer today
             // This handler and the car one hide the popup before opening the next screen; the
             // collections handlers don't.
             Hide();
             SkinSelectScreen::Open(OwnedCar::CreateServerCar(Profile::Server(), skin));
           },
       .onClickUnlockCar =
           [](schema::CarBaseId) { LeaveBonusesForShop(ShopScreens::CenteredOn::VehicleLootbox); },
       .onClickUnlockSet = unlockSet,
       .onClickUnlockAchieve = [](const std::string& id) { CollectionsMainScreen::OpenAchievementTab(id); }});
  _model.Init(_typeOfPopup, _carData, _sceneName, _selectedGroup, _selectedSubGroup);
  _view->Repaint(_model, *_localization);
  co_await NextFrame();
}

void EnhancementInfoPopUp::OnSelectBonus(int group, int subGroup) {
  // The group index counts only categories that have rows: with just Speed and Nitro present,
  // Nitro is 1.
  _selectedGroup = group;
  _selectedSubGroup = subGroup;
  StartRepaintAsync();
}

void EnhancementInfoPopUp::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &EnhancementInfoPopUp::_view)
      .Field("localization", &EnhancementInfoPopUp::_localization);
}

void EnhancementInfoPopUpButton::OnCreated() {
  Get<Button>()->onClick.Add(this, &EnhancementInfoPopUp::ShowEconomyInfo);
}

}  // namespace zr
