/*
 * Builds the skin screen's model from the profile, the shop, the offers and the season. The first
 * UpdateModel after Init lists the skins with their fixed data, and each call refreshes what can
 * change, such as ownership, offers and selection. The helper remembers that the list exists, so
 * the same model has to be passed until ResetModel.
 */
#include "ui/screens/garage/skins/skin_select_view_model.h"

#include <algorithm>

#include "meta/cars/car_skin_disable_manager.h"
#include "meta/offers/offers_helper.h"
#include "meta/seasons/seasons_manager.h"
#include "platform/core/log.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "server/profile/subscription_state.h"
#include "ui/screens/garage/car_list/car_list_service.h"

namespace zr {

void SkinSelectViewModelHelper::Init(std::shared_ptr<OwnedCar> profileCar) {
  // The flag is raised before the car is looked at, so later calls are ignored whatever the first
  // one brought. After a null car UpdateModel returns a blank model.
  if (std::exchange(_isInitialized, true)) return;
  _profileCar = std::move(profileCar);
  if (!_profileCar) LogError("[SkinSelectViewModelHelper] Init - _profileCar is null!");
}

void SkinSelectViewModelHelper::UpdateModel(SkinSelectViewModel& model, schema::CarBaseId selectedCarBaseId) {
  if (!_profileCar) {
    model = {};
    return;
  }
  if (!std::exchange(_isModelInitialized, true)) InitSkinButtonViewModels(model);
  const CarListCardDesc desc = CarListService::Instance().GetCarDescription(*_profileCar);
  model.carName = desc.name;
  model.carClass = desc.carClass;
  model.stars = desc.stars;
  model.canUpgradeStar = desc.canUpgradeStar;
  model.hasBaseSkin = Profile::HasBaseSkin(desc.carModel);
  // Stays 0, the first skin, if the selected car isn't in the list.
  model.selectedSkinIdx = 0;
  for (SkinSelectItemViewModel& skin : model.skinButtonViewModels) {
    skin.hasSkin = Profile::HasCar(skin.skinCarBaseId);
    // Offers are looked up just for skins the player lacks, so an owned skin can't appear as on
    // offer.
    skin.canBuyInOfferId = skin.hasSkin ? std::string() : OffersHelper::GetOfferForBuyCar(skin.skinCarBaseId);
    skin.canBuyForVaziruru =
        model.hasBaseSkin && skin.priceVaziruru > 0 &&
        (SubscriptionState::IsActive() || !SubscriptionState::IsSubscriptionSkin(skin.skinCarBaseId));
    // Without the model no skin counts as worn, whatever the description names.
    skin.isActiveSkin = model.hasBaseSkin && skin.skinCarBaseId == desc.skinBaseId;
    skin.isSelectedSkin = skin.skinCarBaseId == selectedCarBaseId;
    // The distance from the vector's start is the index: the third skin gives 2.
    if (skin.isSelectedSkin) model.selectedSkinIdx = int(&skin - model.skinButtonViewModels.data());
  }
}

void SkinSelectViewModelHelper::InitSkinButtonViewModels(SkinSelectViewModel& model) const {
  std::vector<SkinSelectItemViewModel>& skins = model.skinButtonViewModels;
  skins.clear();
  const schema::CarBaseId baseCar = CarInfo::GetCarBaseId(_profileCar->ModelId());
  for (const schema::CarBaseId id : CarInfo::GetBaseIdsByModel(_profileCar->ModelId())) {
    // Comes before the ownership test, so a disabled skin is left out even if the player has it.
    if (CarSkinDisableManager::IsDisabledSkin(id)) continue;
    // The base skin passes; another one has to be owned, in the current season or part of the
    // subscription.
    if (id != baseCar && !Profile::HasCar(id) && !SeasonsManager::IsCurrentSeasonCar(id) &&
        !SubscriptionState::IsSubscriptionSkin(id))
      continue;
    const CarSkinDesc offer = CarListService::GetCarSkinDesc(id);
    SkinSelectItemViewModel& skin = skins.emplace_back();
    skin.skinCarBaseId = id;
    skin.priceVaziruru = offer.price;
    skin.isNonZeroPrice = ShopItemPrice::IsNonZeroPrice(ShopItems::GetItem(offer.shopItemId));
    skin.upgradeParts = offer.upgradeParts;
    skin.uniqueSkinEvent = CarListService::GetUniqueEventOfSkin(id);
  }
  // Sorts by price, then by event. Prices of 300, 0 and 300 become 0, 300, 300, and full ties keep
  // the order of GetBaseIdsByModel.
  std::ranges::stable_sort(skins, {}, [](const SkinSelectItemViewModel& skin) {
    return std::pair(skin.priceVaziruru, skin.uniqueSkinEvent);
  });
}

void SkinSelectViewModelHelper::ResetModel(SkinSelectViewModel& model) {
  // Clearing the helper as well lowers both flags, so the next Init counts and the list is built
  // afresh.
  model = {};
  *this = {};
}

}  // namespace zr
