/*
 * Fills the shared car widgets with real data: a card for each car of the catalogue, and the other
 * widgets from the player's selected car. Everything is set in OnStarted, except the picture,
 * which is drawn by a callback handed to the car renderer's preparation.
 */
#include "ui/widgets/car_upgrade/car_widgets_showcase.h"

#include "meta/upgrades/upgrade_display.h"
#include "meta/upgrades/upgrade_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/widgets/car_render/ui_car_render.h"
#include "ui/widgets/car_upgrade/car_card.h"
#include "ui/widgets/car_upgrade/car_destroyer.h"
#include "ui/widgets/car_upgrade/car_parameter_views.h"
#include "ui/widgets/car_upgrade/car_stars_view.h"
#include "ui/widgets/car_upgrade/complex_price_view.h"
#include "ui/widgets/car_upgrade/upgrade_screen_widgets.h"

namespace zr {

template struct Registered<CarWidgetsShowcaseScreen>;

void CarWidgetsShowcaseScreen::OnStarted() {
  for (const CarInfo::CarPtr& listed : CarInfo::CarAllList()) {
    // The copies go under the prefab's own parent and are switched on one by one, so the prefab
    // itself can stay hidden.
    const Ref<CarCard> card = Copy(_cardPrefab, _cardPrefab->Object().Parent());
    card->Object().SetActive(true);
    card->Set(*listed);
  }

  const Profile::CarPtr car = Profile::Instance()->GetPlayerSelectedCar();
  _heading->Repaint(car->data->title, car->data->carClass, car->Stars(), true, true);
  // The rows are asked for one level up with the stars unchanged: a car at level 4 passes 5.
  const auto rows = UpgradeDisplay::GetParametersViewModel(*car, car->Level() + 1, car->Stars(), true);
  // The layout's widgets set the count, so there must be a row for each of them; further rows are
  // not shown.
  for (size_t i = 0; i < _parameters.size(); ++i) _parameters[i]->Repaint(rows.at(i));
  _stats->Repaint(*car);
  _parts->Repaint(*car);
  _price->Repaint(UpgradeManager::GetLevelUpPrice(car->ModelId(), car->Level()), {});
  const int price = car->data->upgradePrice;
  _priceIcon->Repaint(static_cast<float>(price), Profile::Gears() >= price);
  _destroyer->Repaint(*car);
  // The car is captured by copy because the callback may run after this method's locals are gone.
  const auto takePicture = [this, car] {
    UICarRender::RenderCar(0, car->BaseId(), WheelsOrientation::Left, *_picture);
  };
  UICarRender::Prepare("CarRenderWeeklyPack", {this, takePicture});
}

void CarWidgetsShowcaseScreen::Describe(FieldTable& table) {
  using Self = CarWidgetsShowcaseScreen;
  BaseScreen::Describe(table);
  table.Field("cardPrefab", &Self::_cardPrefab)
      .Field("heading", &Self::_heading)
      .Field("picture", &Self::_picture);
  table.Field("parameters", &Self::_parameters).Field("stats", &Self::_stats).Field("parts", &Self::_parts);
  table.Field("price", &Self::_price)
      .Field("priceIcon", &Self::_priceIcon)
      .Field("destroyer", &Self::_destroyer);
}

}  // namespace zr
