#pragma once

#include <vector>

#include "ui/framework/screens/base_screen.h"

namespace zr {

class CarCard;
class CarStatsTxtContainer;
class Image;
class UICarDestroyer;
class UICarParameterView;
class UICarStarsView;
class UIComplexPriceView;
class UpgradePriceIcon;
class UpgradeScreenCarElements;

// For developers: the shared pieces of content/ui/cars/, filled with the player's selected car and the catalogue.
class CarWidgetsShowcaseScreen : public SimpleScreen<CarWidgetsShowcaseScreen> {
 public:
  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  Ref<CarCard> _cardPrefab;
  Ref<UICarStarsView> _heading;
  Ref<Image> _picture;
  std::vector<Ref<UICarParameterView>> _parameters;
  Ref<CarStatsTxtContainer> _stats;
  Ref<UpgradeScreenCarElements> _parts;
  Ref<UIComplexPriceView> _price;
  Ref<UpgradePriceIcon> _priceIcon;
  Ref<UICarDestroyer> _destroyer;
};

}  // namespace zr
