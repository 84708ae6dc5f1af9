/*
 * Describes the player's current car against the demands of a race and paints it beside them. The
 * helper sets the race's condition on the car list service, reads the car's description there and
 * copies both into the model. The view paints that model and sends its two buttons through one
 * handler, which the owner gives with Init() and ResetView() drops.
 */
#include "ui/screens/campaign/race_info/race_info_player_car_view.h"

#include "foundation/objects/object_extensions.h"
#include "meta/features/features_locker.h"
#include "platform/controls/button.h"
#include "server/profile/fleet.h"
#include "server/profile/profile.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/garage/car_cards/car_card_parts.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_labels/stars_view.h"

namespace zr {

template struct Registered<RaceInfoPlayerCarView>;

void RaceInfoPlayerCarViewModelHelper::Set(RaceInfoPlayerCarViewModel& model,
                                           const CarListConditionDesc& condition) {
  const Profile::CarPtr current = Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
  // Without a current car nothing of an earlier one may remain in the model.
  if (!current) return Reset(model);

  // Set before the description is read, so that the car's availability is judged by this race's
  // condition. The service is shared, so the condition stays there afterwards.
  CarListService::Instance().SetCondition(condition);
  const CarListCardDesc car = CarListService::Instance().GetCarDescription(*current);
  // While the car list is locked, both upgrade hints stay off, even for a car that could be
  // upgraded.
  const bool hasCarList = FeaturesLocker::IsUnlocked(Feature::CarListScreen);
  // Replaces the whole model; a field not named here, such as requiredTier, falls back to its
  // default.
  model = {.name = car.name,
           .baseId = car.baseId,
           .carClass = car.carClass,
           .requiredClass = condition.classFilter,
           .isAvailable = car.isAvailable,
           .tier = car.tier,
           .isRare = car.isRare,
           .rank = car.rank,
           .recommendedRank = condition.recommendedCarRank,
           .recommendedCarRankRaceType = condition.recommendedCarRankRaceType,
           .partsHave = car.partsHave,
           .partsStarTarget = car.partsStarTarget,
           .stars = car.stars,
           .canUpgradeStar = hasCarList && car.canUpgradeStar,
           .canUpgrade = hasCarList && car.CanUpgrade()};
}

void RaceInfoPlayerCarView::Init(GoToCars goToCars) {
  // Only the first call after ResetView() stores the handler; a later one leaves it unchanged.
  if (!std::exchange(_isInitialized, true)) _goToCars = std::move(goToCars);
}

void RaceInfoPlayerCarView::ResetView() {
  _goToCars = {};
  _isInitialized = false;
}

void RaceInfoPlayerCarView::Repaint(const RaceInfoPlayerCarViewModel& model) {
  _uiCarSlot->Set(model.name, model.baseId, model.tier, model.isRare);
  _carRankView->Set(
      CarRankView::Numbers{model.rank, model.recommendedRank, model.recommendedCarRankRaceType});
  _recommendedCarRankLabel->text = std::to_string(model.recommendedRank);
  RepaintClass(model);
  // The parts show that an upgrade is possible even when the car doesn't suit this race.
  _carCardPartsView->Set(model.partsHave, model.partsStarTarget, model.canUpgrade);
  _starsView->Repaint(model.stars, false, model.canUpgradeStar);
  SetActiveSafe(_changeCarButtonVisual, FeaturesLocker::IsUnlocked(Feature::CarListScreen));
  // An upgrade is offered only for a car that may enter this race; otherwise the player has to
  // change cars first.
  SetActiveSafe(_upgradeButton, model.canUpgrade && model.isAvailable);
}

void RaceInfoPlayerCarView::RepaintClass(const RaceInfoPlayerCarViewModel& model) {
  // The demand is either a class or a tier, and a tier of None means that the class counts.
  const bool asksForClass = model.requiredTier == schema::CarTier::None;
  _uiCarClassIcon->Set(model.carClass);
  // The icon shows the car's own class, so it gets the invalid colour only when the class is
  // what's wrong. If a tier is asked for, it keeps the valid colour, and just the holder below
  // tells of the demand.
  _uiCarClassIcon->SetColor(!model.isAvailable && asksForClass ? _invalidCarClassColor : _validCarClassColor);
  SetActiveSafe(_requiredCarClassHolder, !model.isAvailable);
  // A suitable car hides the holder, so its label can keep the old text.
  if (!model.isAvailable)
    _requiredCarClassLabel->SetText(
        Localize(asksForClass ? ToText(model.requiredClass) : ToText(model.requiredTier)));
}

// Both buttons lead to Go(); the flag alone tells the car list from the workshop.
void RaceInfoPlayerCarView::OnEnabled() {
  UIHelper::SetAction(_changeCarButton, this, [this] { Go(false); });
  UIHelper::SetAction(_upgradeButton, this, [this] { Go(true); });
}

void RaceInfoPlayerCarView::Go(bool toWorkshop) {
  // A copy, because opening another screen resets this view.
  if (const GoToCars goToCars = _goToCars) goToCars(toWorkshop);
}

void RaceInfoPlayerCarView::Describe(FieldTable& table) {
  using Self = RaceInfoPlayerCarView;
  table.Field("uiCarSlot", &Self::_uiCarSlot).Field("carRankView", &Self::_carRankView);
  table.Field("recommendedCarRankLabel", &Self::_recommendedCarRankLabel);
  table.Field("uiCarClassIcon", &Self::_uiCarClassIcon)
      .Field("validCarClassColor", &Self::_validCarClassColor);
  table.Field("invalidCarClassColor", &Self::_invalidCarClassColor);
  table.Field("requiredCarClassHolder", &Self::_requiredCarClassHolder);
  table.Field("requiredCarClassLabel", &Self::_requiredCarClassLabel);
  table.Field("carCardPartsView", &Self::_carCardPartsView).Field("starsView", &Self::_starsView);
  table.Field("changeCarButton", &Self::_changeCarButton).Field("upgradeButton", &Self::_upgradeButton);
  table.Field("changeCarButtonVisual", &Self::_changeCarButtonVisual);
}

}  // namespace zr
