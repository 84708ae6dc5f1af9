/*
 * Lets the player pick which car receives a number of universal parts, then passes the choice to
 * ConversionPopup. Open turns the part id into a tier, asks the controller for suitable cars, and
 * either goes straight to the popup or fills the screen and paints it. The caller's action is held
 * until the screen is left, then moved out: Select gives it to the popup, and closing answers it
 * with a refusal. Repaint relies on the fields and the service's condition that Open sets first.
 */
#include "ui/screens/garage/car_views/car_select_screen.h"

#include "foundation/containers/lists.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "meta/inventory/inventory.h"
#include "meta/rewards/item_handlers.h"
#include "meta/upgrades/upgrade_manager.h"
#include "schema/enumerations/achievements.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/garage/car_cards/car_list_card_view.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/screens/race_entry/conversion_popup.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<CarSelectScreen>;

// Keeps base skins of the wanted tier, drops complete cars unless all are complete, and sorts the
// rest in descending order. Stars count first, then owned parts, then rank: 3 stars with 10 parts
// comes before 3 stars with 4, and both before 2 stars with 50. Equal cars keep the profile's
// order.
std::vector<Profile::CarPtr> CarSelectScreenCtrl::GetCars() const {
  const auto partsOf = [](const Profile::CarPtr& car) {
    return Inventory::Instance()->upgradeParts.GetCount(ToText(car->ModelId()));
  };
  // A local copy, so erasing and sorting leave the profile's own list alone.
  std::vector<Profile::CarPtr> cars = Profile::Instance()->CarList();
  std::erase_if(cars, [&](const Profile::CarPtr& car) {
    return !CarInfo::IsBaseSkin(car->BaseId()) || (tier != schema::CarTier::None && car->data->tier != tier);
  });
  // When all are complete, any will do: then the parts are paid for with money.
  const auto isComplete = [](const Profile::CarPtr& car) {
    return UpgradeManager::GetMaxUpgradePartsCount(*car) <= 0;
  };
  // With two complete cars and one incomplete, only the incomplete one stays. An empty list counts
  // as all complete and stays empty.
  if (!std::ranges::all_of(cars, isComplete)) std::erase_if(cars, isComplete);
  std::ranges::stable_sort(cars, std::greater<>(), [&](const Profile::CarPtr& car) {
    return std::tuple(car->Stars(), partsOf(car), car->Rank());
  });
  return cars;
}

// For callers that need no answer: the action is left empty, and the tier is turned into the id of
// its universal part.
void CarSelectScreen::Open(schema::CarTier tier, int count, UvpConversionTypes conversionType) {
  AnalyticEventContentUnlock::BeforePickUpWildcard(int(tier));
  Open(UniversalPartHandler::GetIdForTier(tier), count, conversionType, {});
}

void CarSelectScreen::Open(const std::string& partId, int count, UvpConversionTypes conversionType,
                           Action action) {
  const CarSelectScreenCtrl controller{UniversalPartHandler::UniversalPartsTierToRegular(partId)};
  // Exactly one car skips the screen. With none, the screen still opens and shows its notice.
  if (const auto cars = controller.GetCars(); cars.size() == 1)
    return ConversionPopup::Open(cars.front(), count, partId, conversionType, std::move(action));
  const Ref<CarSelectScreen> screen = SimpleScreen::Open();
  if (!screen) return;
  // Set before Repaint, which asks the same service for the card descriptions.
  CarListService::Instance().SetCondition({.raceMode = schema::TRaceMode::League, .forConvertation = true});
  screen->_action = std::move(action);
  screen->_partId = partId;
  screen->_partsCount = count;
  screen->_conversionType = conversionType;
  screen->_controller = controller;
  screen->Repaint();
}

void CarSelectScreen::Repaint() {
  const std::vector<Profile::CarPtr> cars = _controller.GetCars();
  SceneObject& list = _carListScroll->content->Object();
  const auto cards = _cardsPool.ReleaseAllExtraAndGetRangeIncludingActive(int(cars.size()), list);
  for (size_t i = 0; i < cars.size(); i++) {
    // Moves each card behind the others in turn, so the cards follow the sorted order whatever
    // order the pool returns them in.
    cards[i]->Object().SetSiblingIndex(list.ChildCount());
    // The callback keeps its own pointer to the car, so it does not need the base id that the card
    // passes.
    cards[i]->Repaint(CarListService::Instance().GetCarDescription(*cars[i]),
                      [this, car = cars[i]](schema::CarBaseId) { Select(car); });
  }
  _noCarsNotice->SetActive(cars.empty());
  const int tier = int(_controller.tier);
  const ColorSettings& colors = GameplaySettings::ColorSettings();
  // The text's places are {0} for the colour, {1} for the tier's name and {2} for the number of
  // parts. A tier value of 2 reads "T3", and a negative one takes the wildcard text.
  _titleLabel->text =
      Format(Localize(_titleText), ToHexRGB(At(colors.tierColors, tier, colors.universalTierColor)),
             Localize(tier < 0 ? _wildCardText : Format("T{0}", tier + 1)), _partsCount);
}

// Moving the action out leaves the screen with none, so a later OnClose cannot answer a second
// time while the popup holds it.
void CarSelectScreen::Select(const Profile::CarPtr& car) {
  Hide();
  ConversionPopup::Open(car, _partsCount, _partId, _conversionType, std::exchange(_action, {}));
}

void CarSelectScreen::OnClose() {
  Hide();
  // The member is emptied before the call, so an action that opens this screen again does not have
  // its new action wiped.
  if (const Action action = std::exchange(_action, {})) action(false, schema::CarModel::None);
}

// The opener waits for an answer, so the back key gives the same one as the close button.
void CarSelectScreen::HandleBackPressed(OnComplete onComplete) {
  OnClose();
  if (onComplete) onComplete();
}

void CarSelectScreen::OnCreate() {
  SimpleScreen::OnCreate();
  _buttonClose->onClick.Add(this, &CarSelectScreen::OnClose);
  _cardsPool.Init(_cardPrefab, _cardPrefab->Object().Parent());
  SetActiveSafe(_cardPrefab, false);
}

void CarSelectScreen::Describe(FieldTable& table) {
  using T = CarSelectScreen;
  BaseScreen::Describe(table);
  table.Field("titleLabel", &T::_titleLabel)
      .Field("titleText", &T::_titleText)
      .Field("wildCardText", &T::_wildCardText);
  table.Field("cardPrefab", &T::_cardPrefab).Field("carListScroll", &T::_carListScroll);
  table.Field("noCarsNotice", &T::_noCarsNotice).Field("buttonClose", &T::_buttonClose);
}

}  // namespace zr
