/*
 * Fills the popup for each of its states and carries out what its buttons do. An Open method
 * chooses the picture and the texts, then calls OpenWith, which resets the buttons and the price
 * and opens the popup. Whatever a state adds to that common layout must therefore be set after
 * OpenWith. Most buttons leave through AnimateOut, and their real work runs in its continuation.
 * Opening a box is the exception: it may first need a server call, during which the popup takes no
 * input.
 */
#include "ui/screens/race_entry/before_race_popup.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "schema/types/lootboxes.h"
#include "server/calls/lootbox_calls.h"
#include "server/facade/behind_wait_popup.h"
#include "server/profile/owned_car.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/garage/car_list/car_list_descriptions.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/leagues/modes/league_mode_screen.h"
#include "ui/screens/race_entry/price_text.h"
#include "ui/upward/lootbox_screens.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_labels/stars_view.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<BeforeRacePopupLowRankView>;
template struct Registered<BeforeRacePopup>;

namespace {

// Both the message and the name are localized before they are joined. With a box that has no
// configuration and texts that stay as they are, "Your {0} is ready to be opened." becomes "Your
// Box is ready to be opened."
std::string MessageAbout(const std::string& message, const LootboxStatus::Status& lootbox) {
  return Format(Localize(message), Localize(lootbox.cfg ? *lootbox.cfg->boxName : "Box"));
}

}  // namespace

// Everything shown comes from the card, so a changed car needs a new card and another call. The
// arrow follows CanUpgrade, while the stars get their own flag for an upgrade.
void BeforeRacePopupLowRankView::Repaint(const CarListCardDesc& carDesc) {
  RepaintCarIcon(carDesc.baseId);
  RepaintCarRank(carDesc.rank, carDesc.recommendedRank, carDesc.recommendedRankRaceType);
  _starsView->Repaint(carDesc.stars, carDesc.canUpgradeStar);
  _carCarClassView->Set(carDesc.carClass);
  _levelUpArrow->SetActive(carDesc.CanUpgrade());
}

void BeforeRacePopupLowRankView::RepaintCarIcon(schema::CarBaseId carBaseId) { _uiCarSlot->Set(carBaseId); }

void BeforeRacePopupLowRankView::RepaintCarRank(int rank, int recommendedRank,
                                                RankDeltaSettings::RaceType raceType) {
  _carRankView->Set({.rank = rank, .recommendedRank = recommendedRank, .raceType = raceType});
  _recommendedCarRankLabel->text = std::to_string(recommendedRank);
}

void BeforeRacePopupLowRankView::Describe(FieldTable& table) {
  table.Field("uiCarSlot", &BeforeRacePopupLowRankView::_uiCarSlot);
  table.Field("carRankView", &BeforeRacePopupLowRankView::_carRankView);
  table.Field("recommendedCarRankLabel", &BeforeRacePopupLowRankView::_recommendedCarRankLabel);
  table.Field("starsView", &BeforeRacePopupLowRankView::_starsView);
  table.Field("carCarClassView", &BeforeRacePopupLowRankView::_carCarClassView);
  table.Field("levelUpArrow", &BeforeRacePopupLowRankView::_levelUpArrow);
}

// --- states ---

void BeforeRacePopup::OpenBoxReady(const Lootbox& lootbox, Action onRace) {
  SetupLootboxIcon(lootbox);
  SetupTitleAndMessage(_titleBoxReady, MessageAbout(_messageBoxReady, lootbox));
  OpenWith(std::move(onRace), _boxesStr, [this] { GoToBoxes(); });
}

void BeforeRacePopup::OpenNoEmptySlots(Action onRace) {
  const LootboxStatus::FoundSlot cheapest = LootboxStatus::GetCheapLootbox();
  // The label and the state of the button both use this one reading, so they cannot disagree.
  const int price = cheapest.status.SpeedUpCost();
  SetupLootboxIcon(cheapest.status);
  SetupTitleAndMessage(_titleNoEmptySlots, MessageAbout(_messageNoEmptySlots, cheapest.status));
  // Its state is asked for at the tap, because the box may have become ready meanwhile.
  OpenWith(std::move(onRace), _openStr,
           [this, slot = cheapest.index] { OpenLootbox(LootboxStatus::StatusFor(slot), slot); });
  // This has to follow OpenWith, which hides the second button and the price.
  SetupButton(*_secondBtn, _boxesStr, [this] { GoToBoxes(); });
  SetupPrice(price);
  // With 40 coins and a price of 50, the button stays visible but cannot be pressed. The ways to
  // the boxes and to the race remain open.
  _firstBtn->interactable = Profile::Coins() >= price;
}

void BeforeRacePopup::OpenNewBoxIdx(const Lootbox& lootbox, Action onRace) {
  SetupLootboxIcon(lootbox);
  SetupTitleAndMessage(_titleUnlockingBox, MessageAbout(_messageUnlockingBox, lootbox));
  OpenWith(std::move(onRace), _boxesStr, [this] { GoToBoxes(); });
}

void BeforeRacePopup::OpenNoBoxes(Action onRace) {
  // There is no box whose icon could be used, so the id is fixed.
  SetupLootboxIcon("box_mistique");
  SetupTitleAndMessage(_titleNoBoxes, _messageNoBoxes);
  OpenWith(std::move(onRace), _leaguesText, [this] { GoToLeagues(); });
}

void BeforeRacePopup::OpenLowRank(const CarListCardDesc& carDesc, Action onRace) {
  SetupCarLowRankView(carDesc);
  SetupTitleAndMessage(_titleLowRankCar, Format(Localize(_messageLowRankCar), carDesc.name));
  // This state has nowhere to send the player, so its first button just closes the popup. The race
  // button still starts the race.
  OpenWith(std::move(onRace), _cancelStr, [this] { OnCancel(); });
}

void BeforeRacePopup::OpenUpgrade(const OwnedCar& car, Action onRace) {
  SetupCarIcon(car);
  SetupTitleAndMessage(_titleUpgardeCar, Format(Localize(_messageUpgardeCar), car.data->title));
  // The action keeps the id alone, because the car is passed by reference and may be gone by the
  // time of the tap.
  OpenWith(std::move(onRace), _upgradeCarStr, [this, baseId = car.BaseId()] { CarUpgrade(baseId); });
}

// What all states share: the race button, one other, and no price.
void BeforeRacePopup::OpenWith(Action onRace, const std::string& firstText, Action firstAction) {
  SetupButton(*_firstBtn, firstText, std::move(firstAction));
  // The popup is reused, so a second button left over from an earlier state has to be hidden here.
  SetupButton(*_secondBtn, {}, {});
  // The empty text leaves the button's own label in place.
  SetupButton(*_raceBtn, {}, [this, onRace = std::move(onRace)] { OnRace(onRace); });
  SetupPrice(0);
  Open();
}

void BeforeRacePopup::SetupButton(Button& button, const std::string& text, Action action) {
  // Listeners from an earlier showing must go first, or one tap would run the old action as well
  // as the new one.
  button.onClick.RemoveAll();
  button.Object().SetActive(action != nullptr);
  // OpenNoEmptySlots may have disabled this button at the last showing.
  button.interactable = true;
  if (action) button.onClick.Add(this, std::move(action));
  if (!text.empty()) SetTextSafe(button.Object().GetInChildren<Label>(true), text);
}

void BeforeRacePopup::ShowPicture(const Component& picture) {
  // The areas are compared by address, so the one passed in is shown and the other two are hidden.
  // The argument must be one of these three, or nothing is shown.
  for (const Ref<Component>& area : std::array<Ref<Component>, 3>{_carIcon, _lootboxIcon, _carLowRankView})
    SetActiveSafe(area, area.Get() == &picture);
}

void BeforeRacePopup::SetupLootboxIcon(const std::string& iconId) {
  ShowPicture(*_lootboxIcon);
  // The icon may arrive later than the popup opens, so the area is switched on without waiting for
  // it.
  IconManager::GetLootboxIconAsync(iconId, IconInto(_lootboxIcon));
}

void BeforeRacePopup::SetupLootboxIcon(const Lootbox& lootbox) {
  // Without a configuration, an empty id is passed on instead of reading through a null pointer.
  SetupLootboxIcon(lootbox.cfg ? *lootbox.cfg->iconId : std::string());
}

void BeforeRacePopup::SetupCarIcon(const OwnedCar& car) {
  ShowPicture(*_carIcon);
  IconManager::GetCarIconAsync(car.id, IconInto(_carIcon));
}

void BeforeRacePopup::SetupCarLowRankView(const CarListCardDesc& carDesc) {
  ShowPicture(*_carLowRankView);
  _carLowRankView->Repaint(carDesc);
}

void BeforeRacePopup::SetupTitleAndMessage(const std::string& title, const std::string& message) {
  _title->text = title;
  _text->text = message;
}

void BeforeRacePopup::SetupPrice(int cost) {
  // A cost of 0 hides the label and leaves its old text alone, which is how OpenWith clears the
  // price. A cost of 50 shows the label with a new text.
  SetActiveSafe(_priceLabel, cost > 0);
  if (cost > 0) _priceLabel->text = PriceText(Localize(_priceText), cost);
}

// --- buttons ---

void BeforeRacePopup::OnRace(Action onRace) {
  // The action moves into the continuation, because the animation outlasts this call. The popup
  // closes before the race is started, so it is out of the way by then.
  AnimateOut([onRace = std::move(onRace)] {
    Close();
    onRace();
  });
}

void BeforeRacePopup::OnCancel() {
  AnimateOut([] { Close(); });
}

void BeforeRacePopup::GoToBoxes() {
  AnimateOut([] {
    Close();
    Upward<LootboxScreens>::Get().OpenScene(true);
  });
}

void BeforeRacePopup::GoToLeagues() {
  // The event's details are taken off the stack before the leagues open. Unlike the way to the
  // boxes, this one plays no animation and hides the popup instead of closing it.
  ScreensByName::RemoveFromStack("EventDetailsScreen");
  LeagueModeScreen::Open();
  Hide();
}

void BeforeRacePopup::CarUpgrade(schema::CarBaseId car) {
  AnimateOut([car] {
    UpgradeScreen::Open(car);
    Close();
  });
}

// A new box is started before it is paid for. While another one unlocks, the server starts none, but still sells it.
void BeforeRacePopup::OpenLootbox(const Lootbox& lootbox, int lootboxIdx) {
  // It holds nothing but the index, so it can run long after this method has returned, and it does
  // not depend on the popup's fields.
  const auto toOpening = [lootboxIdx] {
    Close();
    Upward<LootboxScreens>::Get().OpenOpening(lootboxIdx, schema::TLootboxSlotType::delayed, true);
  };
  // The opening is handed over as the step that follows the speed-up, so it is not started from
  // here.
  const auto speedUp = [=] { Upward<LootboxScreens>::Get().SpeedUp(lootboxIdx, toOpening, {}); };
  using enum LootboxStatus::State;
  // A box that is neither new nor in progress has become ready and opens without payment. A box in
  // progress is found by the next line itself and goes straight to the speed-up, as does a new box
  // while another unlocks. Only a new box with no other in progress reaches the server call.
  if (lootbox.state != NewBox && lootbox.state != InProgress) return toOpening();
  if (LootboxStatus::HasLootboxWithState(InProgress)) return speedUp();
  SetAcceptInput(false);  // a second tap would pay again
  // Both outcomes must give the input back, or the popup would stay dead. After an error the
  // speed-up is not requested, and the player can tap again.
  BehindWaitPopup(server::StartOpenLootbox(lootboxIdx))
      .OnResult(this,
                [this, speedUp] {
                  SetAcceptInput(true);
                  speedUp();
                })
      .OnError(this, [this] { SetAcceptInput(true); });
}

void BeforeRacePopup::OnCreated() {
  // Closing counts as a cancel, so the race action does not run.
  UIHelper::SetAction(_closeBtns, this, [this] { OnCancel(); });
}

void BeforeRacePopup::Describe(FieldTable& table) {
  // Adds the animator and the duration on which AnimateOut depends.
  AnimatedPopup::Describe(table);
  table.Field("title", &BeforeRacePopup::_title);
  table.Field("text", &BeforeRacePopup::_text);
  table.Field("carIcon", &BeforeRacePopup::_carIcon);
  table.Field("lootboxIcon", &BeforeRacePopup::_lootboxIcon);
  table.Field("carLowRankView", &BeforeRacePopup::_carLowRankView);
  table.Field("priceLabel", &BeforeRacePopup::_priceLabel);
  table.Field("firstBtn", &BeforeRacePopup::_firstBtn);
  table.Field("secondBtn", &BeforeRacePopup::_secondBtn);
  table.Field("raceBtn", &BeforeRacePopup::_raceBtn);
  table.Field("closeBtns", &BeforeRacePopup::_closeBtns);
  table.Field("openStr", &BeforeRacePopup::_openStr);
  table.Field("boxesStr", &BeforeRacePopup::_boxesStr);
  table.Field("upgradeCarStr", &BeforeRacePopup::_upgradeCarStr);
  table.Field("leaguesText", &BeforeRacePopup::_leaguesText);
  table.Field("cancelStr", &BeforeRacePopup::_cancelStr);
  table.Field("titleNoEmptySlots", &BeforeRacePopup::_titleNoEmptySlots);
  table.Field("messageNoEmptySlots", &BeforeRacePopup::_messageNoEmptySlots);
  table.Field("titleUnlockingBox", &BeforeRacePopup::_titleUnlockingBox);
  table.Field("messageUnlockingBox", &BeforeRacePopup::_messageUnlockingBox);
  table.Field("titleBoxReady", &BeforeRacePopup::_titleBoxReady);
  table.Field("messageBoxReady", &BeforeRacePopup::_messageBoxReady);
  table.Field("titleLowRankCar", &BeforeRacePopup::_titleLowRankCar);
  table.Field("messageLowRankCar", &BeforeRacePopup::_messageLowRankCar);
  table.Field("titleUpgardeCar", &BeforeRacePopup::_titleUpgardeCar);
  table.Field("messageUpgardeCar", &BeforeRacePopup::_messageUpgardeCar);
  table.Field("titleNoBoxes", &BeforeRacePopup::_titleNoBoxes);
  table.Field("messageNoBoxes", &BeforeRacePopup::_messageNoBoxes);
  table.Field("priceText", &BeforeRacePopup::_priceText);
}

}  // namespace zr
