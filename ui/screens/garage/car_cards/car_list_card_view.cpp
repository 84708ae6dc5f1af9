/*
 * Paints one card of the car list from a CarListCardDesc, which already holds all the decisions
 * about the car. Repaint fills the parts that the layout has, then leaves the rank, the colours
 * and the way to unlock to helpers, and last binds the button to what a tap should do. One state,
 * worked out by StateOf, drives the offer picture, the colours and the grey look together. A card
 * can be repainted for another car at any time, so each repaint also switches off what the new car
 * doesn't need.
 */
#include "ui/screens/garage/car_cards/car_list_card_view.h"

#include "platform/drawing/shader.h"
#include "schema/enumerations/common.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/garage/car_cards/car_card_parts.h"
#include "ui/screens/profile/profile_screen.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_labels/stars_view.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"
#include "ui/widgets/kit/tooltip_rank_view.h"

namespace zr {

template struct Registered<CarListCardLocalization>;
template struct Registered<CarListCardWayToUnlockView>;
template struct Registered<CarListCardView>;

// The four components are read in the order top, bottom, left, right, which isn't clockwise. Both
// callers add the group to the controller before they call this. The separators of the scroll view
// use it too.
void SetGrayscaleSoftness(UIGrayscaleController& controller, std::string_view group, const Vec4& softness) {
  controller.SetGroupMaterialFloat(group, "_SoftnessTop", softness.x);
  controller.SetGroupMaterialFloat(group, "_SoftnessBottom", softness.y);
  controller.SetGroupMaterialFloat(group, "_SoftnessLeft", softness.z);
  controller.SetGroupMaterialFloat(group, "_SoftnessRight", softness.w);
}

void CarListCardLocalization::Describe(FieldTable& table) {
  using T = CarListCardLocalization;
  table.Field("wayToUnlockGetTrophyText", &T::wayToUnlockGetTrophyText);
  table.Field("wayToUnlockStartsInText", &T::wayToUnlockStartsInText);
  table.Field("wayToUnlockGetEventText", &T::wayToUnlockGetEventText);
}

// The sign of the missing trophies picks the case: above 0 the car is on the trophy road, below 0
// it may come from an event, and exactly 0 shows nothing here, because the card then offers the
// claim instead. An owned car is given 0 as well, so it also hides the view.
void CarListCardWayToUnlockView::Repaint(const CarListCardDesc& desc,
                                         std::shared_ptr<CarListCardLocalization> localization) {
  // Both are kept for the timer, which repaints the view after this call has returned and the
  // caller's description may be gone.
  _carCardDesc = desc;
  _localization = std::move(localization);
  const int trophiesMissing = desc.haveCar ? 0 : desc.trophyRoadDesc.trophyToUnlockCount;
  const CarListCardUniqueEventDesc& event = desc.uniqueEventDesc;
  const bool isOnRoad = trophiesMissing > 0;
  const bool isInEvent = trophiesMissing < 0 && event.uniqueEvent != schema::UniqueEvent::None;
  // A start at 1000 seen at 940 leaves 60 seconds and shows the timer. The default start of -1
  // gives a large negative number, so the event counts as running.
  const int secondsLeft = event.startsAtTimestamp - UnbiasedTime::ToUnixSeconds();

  Object().SetActive(isOnRoad || isInEvent);
  SetActiveSafe(_iconlessLabel, isOnRoad);
  SetActiveSafe(_iconLabel, isInEvent && secondsLeft <= 0);
  SetActiveSafe(_uniqueEventTimer, isInEvent && secondsLeft > 0);
  // This stands before the early return, so the icon is also reset for a car on the trophy road
  // and for an event without a label icon, not just ahead of a new load.
  ShowIcon(_iconImage, nullptr);
  if (isOnRoad)
    _iconlessLabel->text =
        Format(Localize(_localization->wayToUnlockGetTrophyText), desc.trophyRoadDesc.milestoneTrophyCount);
  if (!isInEvent) return;
  if (!event.labelIconId.empty()) IconManager::GetLabelIconAsync(event.labelIconId, IconInto(_iconImage));
  _iconLabel->text = Format(Localize(_localization->wayToUnlockGetEventText), Localize(event.name));
  // When the time is up the same description is painted again, and the clock alone moves it from
  // the timer to the event label. The description is copied first, so that Repaint doesn't read
  // from the member it is assigning to.
  if (secondsLeft > 0)
    _uniqueEventTimer->Init(TimeSpan(std::chrono::seconds(secondsLeft)),
                            _localization->wayToUnlockStartsInText,
                            [this] { Repaint(CarListCardDesc(_carCardDesc), _localization); });
}

void CarListCardWayToUnlockView::Describe(FieldTable& table) {
  using T = CarListCardWayToUnlockView;
  table.Field("iconlessLabel", &T::_iconlessLabel).Field("iconLabel", &T::_iconLabel);
  table.Field("iconImage", &T::_iconImage).Field("uniqueEventTimer", &T::_uniqueEventTimer);
}

// The description is used directly while painting, but the button keeps its own copy. An empty
// onClickSelectCar is allowed and makes a tap do nothing, unless the car can be claimed.
void CarListCardView::Repaint(const CarListCardDesc& desc, OnSelectCar onClickSelectCar) {
  _carModel = desc.carModel;
  if (_starsView) _starsView->Repaint(desc.stars, false, desc.canUpgradeStar);
  SetActiveSafe(_partsProgressGo, desc.isForConvertation);
  // The target is -1 for a car without a next star, and then the label shows the bare count and
  // the bar is full.
  if (desc.isForConvertation && _partsAmountView)
    _partsAmountView->Set(desc.partsHave, desc.partsStarTarget, false);
  if (desc.isForConvertation && _partsProgressView)
    _partsProgressView->Set(desc.partsHave, desc.partsStarTarget);
  if (_slot) {
    _slot->Set(desc.name, desc.skinBaseId, desc.tier, desc.isRare, desc.stars);
    _slot->SetLevel(desc.level);
  }
  RepaintRank(desc);
  if (_classIcon) _classIcon->Set(desc.carClass);
  SetActiveSafe(_notificationNewGo, desc.isNewCar && !desc.isForConvertation);
  SetActiveSafe(_notificationUpgradeGo, desc.CanUpgrade());
  RepaintState(desc);

  // A count of 0 means that the trophies are reached but the car is not yet taken; -1 means that
  // no milestone awards it. A layout without the claim mark never counts as claimable, so its taps
  // go on to onClickSelectCar.
  const bool isClaimable =
      _claimInTrophyRoadGo && desc.trophyRoadDesc.trophyToUnlockCount == 0 && !desc.haveCar;
  SetActiveSafe(_claimInTrophyRoadGo, isClaimable);
  if (_wayToUnlockView) _wayToUnlockView->Repaint(desc, _localization);
  // Everything is captured by value, because a tap comes long after the caller's list may have
  // been replaced.
  UIHelper::SetAction(_button, this, [desc, isClaimable, onClickSelectCar] {
    if (isClaimable)
      ProfileScreen::OpenAndCenterOnTracker(desc.trophyRoadDesc.milestoneTrophyCount);
    else if (onClickSelectCar)
      onClickSelectCar(desc.skinBaseId);
  });
}

// The tooltip puts itself above its screen when it opens.
void CarListCardView::RepaintRank(const CarListCardDesc& desc) {
  // The handler that opens the tooltip is of use only with a rank to explain, so it goes off
  // together with a missing rank view.
  SetActiveSafe(_tooltipRankHandlerGo, bool(_rankView));
  if (!_rankView) return;
  _rankView->Set({.rank = desc.rank,
                  .recommendedRank = desc.recommendedRank,
                  .raceType = desc.recommendedRankRaceType,
                  .delta = desc.rankDelta});
  // A tooltip left open would still belong to the car that the card showed before.
  SetActiveSafe(_tooltipRankView, false);
  // The collector bonus is passed separately and so is taken out of the current rank, while the
  // class bonus stays in it: a rank of 620 with a class bonus of 50 and a collector bonus of 20
  // gives a current rank of 600.
  if (_tooltipRankHandlerGo && _tooltipRankView)
    _tooltipRankView->SetDefaultRank({.current = desc.rank - desc.rankCollectorBonus,
                                      .max = desc.maxRank,
                                      .bonus = desc.rankClassBonus,
                                      .delta = desc.rankDelta,
                                      .collector = desc.rankCollectorBonus});
}

// The order of the tests is the priority. A selected car stays Selected even with an offer, and an
// offer hides that the car is locked. While parts are being converted offers don't count, so a car
// that the player lacks is Locked there. An owned car is Locked too if it isn't available for the
// race.
CarListCardView::State CarListCardView::StateOf(const CarListCardDesc& desc) {
  if (desc.isSelected) return State::Selected;
  if (desc.CanBuyInOffer() && !desc.isForConvertation) return State::Offer;
  return desc.isAvailable && desc.haveCar ? State::Normal : State::Locked;
}

void CarListCardView::RepaintState(const CarListCardDesc& desc) {
  const State state = StateOf(desc);
  SetActiveSafe(_offerView, state == State::Offer);
  if (_offerView && state == State::Offer) _offerView->Repaint(desc.canBuyInOfferId);
  // The list holds pointers, so the elements and their vectors of graphics aren't copied on each
  // repaint. A new painted element must be added here as well as in Describe.
  for (const PaintedElement* element :
       {&_backgroundMain, &_backgroundClass, &_glowTopRight, &_glowLeftBottom, &_frameMain, &_frameRank,
        &_frameLevel, &_backgroundStars, &_backgroundLevel})
    for (const Ref<Graphic>& graphic : element->graphics)
      SetColorSafe(graphic, state == State::Selected ? element->selectedColor
                            : state == State::Offer  ? element->offerColor
                                                     : element->normalColor);
  SetGrayscale(state == State::Locked);
}

// The group is built at the first use after the card was enabled, since OnDisabled resets the
// flag. The controller may still hold the group from before, so it is cleared first.
void CarListCardView::SetGrayscale(bool isGray) {
  constexpr const char* group = "all";
  if (!std::exchange(_isGrayscaleControllerInitialized, true)) {
    _grayscaleController.Clear();
    _grayscaleController.AddGroup(group, _grayscaleAllImages, _grayscaleAllLabels, _grayscaleShader, 1,
                                  false);
    SetGrayscaleSoftness(_grayscaleController, group, _grayscaleSoftness);
  }
  _grayscaleController.SetGrayscale(group, isGray);
}

void CarListCardView::PaintedElement::Describe(FieldTable& table) {
  using T = PaintedElement;
  table.Field("graphics", &T::graphics).Field("normalColor", &T::normalColor);
  table.Field("selectedColor", &T::selectedColor).Field("offerColor", &T::offerColor);
}

// The views that the painting code tests before use are described with "none". Keep the two in
// step: a view that becomes optional here needs a test wherever it is used.
void CarListCardView::Describe(FieldTable& table) {
  using T = CarListCardView;
  table.Field("button", &T::_button)
      .Field("starsView", &T::_starsView, "none")
      .Field("slot", &T::_slot, "none");
  table.Field("classIcon", &T::_classIcon, "none").Field("partsProgressGo", &T::_partsProgressGo, "none");
  table.Field("partsAmountView", &T::_partsAmountView, "none")
      .Field("partsProgressView", &T::_partsProgressView, "none");
  table.Field("rankView", &T::_rankView, "none")
      .Field("tooltipRankHandlerGo", &T::_tooltipRankHandlerGo, "none");
  table.Field("tooltipRankView", &T::_tooltipRankView, "none").Field("offerView", &T::_offerView, "none");
  table.Field("notificationNewGo", &T::_notificationNewGo, "none");
  table.Field("notificationUpgradeGo", &T::_notificationUpgradeGo, "none");
  table.Field("claimInTrophyRoadGo", &T::_claimInTrophyRoadGo, "none");
  table.Field("wayToUnlockView", &T::_wayToUnlockView, "none").Field("localization", &T::_localization);
  table.Field("backgroundMain", &T::_backgroundMain).Field("backgroundClass", &T::_backgroundClass);
  table.Field("glowTopRight", &T::_glowTopRight).Field("glowLeftBottom", &T::_glowLeftBottom);
  table.Field("frameMain", &T::_frameMain)
      .Field("frameRank", &T::_frameRank)
      .Field("frameLevel", &T::_frameLevel);
  table.Field("backgroundStars", &T::_backgroundStars).Field("backgroundLevel", &T::_backgroundLevel);
  table.Field("grayscaleShader", &T::_grayscaleShader, "none")
      .Field("grayscaleSoftness", &T::_grayscaleSoftness);
  table.Field("grayscaleAllImages", &T::_grayscaleAllImages)
      .Field("grayscaleAllLabels", &T::_grayscaleAllLabels);
}

}  // namespace zr
