#pragma once

#include <memory>
#include <string>
#include <vector>

#include "schema/enumerations/common.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class OwnedCar;

struct SkinSelectItemViewModel {
  schema::CarBaseId skinCarBaseId = schema::CarBaseId::None;
  int priceVaziruru = 0;  // in Coin
  bool isNonZeroPrice = false, canBuyForVaziruru = false;
  int upgradeParts = 0;  // that come with it
  schema::UniqueEvent uniqueSkinEvent = schema::UniqueEvent::None;
  std::string canBuyInOfferId;
  bool hasSkin = false;
  bool isActiveSkin = false;    // the model wears it
  bool isSelectedSkin = false;  // it is on the platform

  bool CanBuyInOffer() const { return !canBuyInOfferId.empty(); }
  std::string ToString() const { return ToText(skinCarBaseId); }
};

struct SkinSelectViewModel : ScreenViewModel {
  std::string carName;
  schema::CarClass carClass = schema::CarClass::None;
  int stars = 0;
  bool canUpgradeStar = false;
  bool hasBaseSkin = false;  // the player owns the model
  std::vector<SkinSelectItemViewModel> skinButtonViewModels;
  int selectedSkinIdx = 0;
};

// Lists a model's skins once for each opening, and from then on only updates their flags.
class SkinSelectViewModelHelper {
 public:
  void Init(std::shared_ptr<OwnedCar> profileCar);  // counts once until ResetModel
  void UpdateModel(SkinSelectViewModel& model, schema::CarBaseId selectedCarBaseId);
  void ResetModel(SkinSelectViewModel& model);

 private:
  void InitSkinButtonViewModels(SkinSelectViewModel& model) const;

  std::shared_ptr<OwnedCar> _profileCar;
  bool _isInitialized = false, _isModelInitialized = false;
};

}  // namespace zr
