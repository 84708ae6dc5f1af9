/*
 * Paints the card of one offer and lets the player claim it when it is free. Repaint fills texts,
 * rewards and pictures from the offer, while UpdateTimer also runs on each frame and decides
 * whether the buttons react. A tap sends one request, whose result closes the offer popups, lists
 * the rewards and passes new cars on to be unpacked. RepaintRewards has to run before
 * RepaintCarPicture, which searches the list it fills. The nested pack hands its offer to another
 * pack and paints that.
 */
#include "ui/screens/shop/packs/shop_offer_pack.h"

#include "foundation/localization/localization.h"
#include "foundation/text/reward_strings.h"
#include "foundation/text/text.h"
#include "foundation/time/calendar.h"
#include "meta/leagues/league_manager.h"
#include "meta/offers/offers_helper.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/canvas/quick_taps.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/lootboxes.h"
#include "server/calls/shop_calls.h"
#include "server/facade/behind_wait_popup.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/screens/offers/cars/car_upgrade_reward_popup.h"
#include "ui/screens/offers/notifications/offers_popup.h"
#include "ui/screens/offers/scene/offer_scene_screen.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/screens/shop/items/shop_item_box.h"
#include "ui/screens/unpack/screen/unpack_screen.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"
#include "ui/widgets/prices/cost_labels.h"

namespace zr {

template struct Registered<ShopOfferPack>;
template struct Registered<ShopNestedOfferPack>;

void ShopOfferPack::OnCreated() {
  BaseShopOfferPack::OnCreated();
  // Repaint overwrites the labels, so the template's texts are saved first. They serve as text
  // keys later, for an offer without a name or description of its own.
  if (_title) _saveTitleStr = _title->text;
  if (_subtitle) _saveSubTitleStr = _subtitle->text;
  if (_description) _saveDescrStr = _description->text;
  if (!_button) return;
  for (const Ref<Button>& button : {_button, _purchaseButton})
    if (button) button->onClick.Add(this, &ShopOfferPack::OnClick);
}

// --- taking the offer ---

void ShopOfferPack::OnClick() {
  if (!_offer || _waitForBuy || !_offer->IsFree()) return;  // no call sells an offer
  // A flag guards against a second tap because UpdateTimer sets the buttons' state anew on each
  // frame. It is cleared by OnPurchased and again on completion.
  _waitForBuy = true;
  QuickTaps::End();  // the next offer takes this one's place
  // The new profile replaces the offers, and with them the one that this card shows. It announces no new cars while the
  // collections lie below the shop.
  BehindWaitPopup(server::AddOneTimeReward(_offer->Id()))
      .OnResult(this,
                [this, offer = _offer, parts = RewardsManager::PartsForOwnedCars(_offer->Rewards()),
                 newCars = RewardsManager::CarsToUnpack(_offer->Rewards())] {
                  // The captured offer is used and not the member, which may hold another offer by
                  // now. The parts and new cars were likewise worked out when the request was
                  // made, not from the profile that the answer brings.
                  OnPurchased(offer, parts);
                  if (!newCars.empty()) UnpackScreen::AddNewCar(newCars);
                })
      .OnComplete(this, [this] { _waitForBuy = false; });
}

void ShopOfferPack::OnPurchased(const OfferPtr& offer, ItemList inPlaceOfCars) {
  _waitForBuy = false;
  OffersPopup::Hide();
  OfferSceneScreen::Hide();
  SetInteractable(false);

  // Parts for cars the player owns come first, then the rewards that aren't cars. An offer of a
  // new car and 100 coins lists just the coins here.
  ItemList rewards = std::move(inPlaceOfCars);  // new cars are left to the unboxing
  for (const std::string& reward : offer->Rewards()) {
    if (CarInfo::IsCar(ItemRegistry::GetItemId(reward))) continue;
    LogInfo("{0}", reward);
    rewards.push_back(reward);
  }
  // With nothing to show it calls back at once.
  RewardsScreen::Open({.rewards = rewards, .onCollect = [animator = _animator, offer] {
                         // The callback may run long after this, so it captures the offer and the
                         // animator rather than the card, which may show something else by then.
                         TriggerIfRunning(animator, "success");
                         // The card doesn't tell which car gains the levels.
                         if (offer->Status().upgradeLevels > 0) RewardOfferCarUpgradePopup::Open(offer);
                       }});
}

void ShopOfferPack::SetInteractable(bool isInteractable) {
  for (const Ref<Button>& button : {_button, _purchaseButton})
    if (button) button->interactable = isInteractable;
}

// --- painting ---

void ShopOfferPack::Repaint() {
  if (!_offer) return SetShow(false);
  if (_cost) {
    // An empty price label hides the whole cost widget, so a price from an earlier offer doesn't
    // stay in sight.
    const std::string price =
        _offer->IsFree() ? OffersHelper::FreePriceLocalizedString() : _offer->PriceLabel();
    if (!price.empty()) _cost->Set(price, 0);
    SetActiveSafe(_cost, !price.empty());
  }
  if (_offer->IsFree() && !_freeBuyTextButton.empty())
    SetTextSafe(_purchaseTextButton, Localize(_freeBuyTextButton));
  SetTextSafe(_title, Localize(_offer->Name().empty() ? _saveTitleStr : _offer->Name()));
  SetTextSafe(_subtitle, Localize(_saveSubTitleStr));
  SetTextSafe(_description, Localize(_offer->Description().empty() ? _saveDescrStr : _offer->Description()));

  UpdateTimer();
  RepaintRewards();
  RepaintCarPicture();
  // The league pictures belong to this one type; cards of other types leave these images as they
  // are.
  if (Type() == schema::TOfferType::league_promotion) RepaintLeaguePictures();
  SetTextSafe(_marketingLabel, Localize(_offer->MarketingText()));
  SetShow(true);
  RepaintCarRank();
}

// Three cases: an endless offer has no timer and live buttons, a running one has both, and an
// expired or absent one has neither. A purchased offer locks the buttons in each case.
void ShopOfferPack::UpdateTimer() {
  const float left = _offer ? _offer->GetLeftTimeSeconds() : 0;
  const bool isEndless = _offer && !_offer->HasActivePeriod();
  SetActiveSafe(_timerPanel, !isEndless && left > 0);
  // The order of the test matters: without an offer both sides of the first part are false, so the
  // offer isn't dereferenced.
  SetInteractable((isEndless || left > 0) &&
                  !_offer->IsPurchased());  // some kinds stay after they were taken
  if (!isEndless && left > 0) SetTextSafe(_timeLeft, UITimer::GetText(_timerText, FromSeconds(left), false));
}

void ShopOfferPack::RepaintRewards() {
  _items.clear();
  for (const std::string& reward : _offer->Rewards()) {
    // Rewards past the limit are left out of the preview, and so out of the search for a car
    // picture too.
    if (std::ssize(_items) == _maxItems) break;
    // A reward that can't be parsed still takes a place, with an empty id and a count of 0.
    const RewardItem item = TryToParseIdCountString(reward).value_or(RewardItem{.count = 0});
    _items.push_back({.itemId = item.id, .count = item.count});
  }
  _rewardsPreview->Setup(_items);
}

// The first skin among the rewards, or else the last car that they give or have parts for.
void ShopOfferPack::RepaintCarPicture() {
  // The tier starts hidden, since the exits below leave without a car to rate.
  SetActiveSafe(_tier, false);
  if (!_image) return;
  std::string car;
  for (const DropItemPreview2::Data& item : _items) {
    const DropType type = DropItemsInfo::GetDropItemType(item.itemId);
    const auto model = TryParseIgnoreCase<schema::CarModel>(item.itemId);
    if (type == DropType::Car) car = item.itemId;
    // A part names a car model, which is turned into the id of that model's base car so that its
    // picture can be found.
    if (type == DropType::UpgradePart && model) car = ToText(CarInfo::GetCarBaseId(*model));
    // A skin ends the search, so later rewards can't replace it. Without one, each car or part
    // overwrites the one before: car A followed by parts for B shows B.
    if (DropItemsInfo::IsCarSkin(car)) break;
  }

  // The new picture arrives asynchronously, so the old one is cleared now. The offer's own icon is
  // set or cleared in the same step, and the two don't stand together.
  ShowIcon(_image, nullptr);
  ShowIcon(_offerIcon, car.empty() ? IconManager::GetOfferIcon(_offer->IconId()) : nullptr);
  if (car.empty()) return;
  IconManager::GetCarIconAsync(car, IconInto(_image));
  const CarInfo::DataPtr data = CarInfo::GetDataById(car);
  if (!data || !_tier) return;
  SetActiveSafe(_tier, true);
  IconManager::GetCarTierFlatIconAsync(data->tier, IconInto(_tier));
}

void ShopOfferPack::RepaintLeaguePictures() {
  // With several lootboxes among the rewards, the first one gives the icon.
  const auto boxes = RewardsManager::TryGetRewardLootboxes(_offer->Rewards());
  if (_lootboxIcon && !boxes.empty())
    IconManager::GetLootboxIconAsync(*boxes.front()->iconId, IconInto(_lootboxIcon));
  if (const auto& status = LeagueManager::Instance()->LeagueStatus(); _leagueIcon && status)
    IconManager::GetLeagueIconAsync(*status->leagueId, IconInto(_leagueIcon));
}

// This reads the offer's full reward list and not the shortened preview, so a car past the
// preview's limit still gets its rank. The first base skin that yields a car decides; with none,
// the view is hidden.
void ShopOfferPack::RepaintCarRank() {
  if (!_carRankView) return;
  CarInfo::CarPtr car;
  for (const std::string& reward : _offer->Rewards())
    if (const std::string id = ItemRegistry::GetItemId(reward); !car && CarInfo::IsBaseSkin(id))
      car = CarInfo::GetBaseCarBySkin(id);
  SetActiveSafe(_carRankView, car != nullptr);
  if (car) _carRankView->Set(*car);
}

void ShopOfferPack::Describe(FieldTable& table) {
  using Self = ShopOfferPack;
  // The fields marked "none" may be missing from a template, which is why the code above tests
  // them or goes through helpers that take an empty reference.
  BaseShopOfferPack::Describe(table);
  table.Field("title", &Self::_title, "none").Field("subtitle", &Self::_subtitle, "none");
  table.Field("description", &Self::_description, "none");
  table.Field("image", &Self::_image, "none").Field("tier", &Self::_tier, "none");
  table.Field("offerIcon", &Self::_offerIcon, "none");
  table.Field("marketingLabel", &Self::_marketingLabel).Field("cost", &Self::_cost, "none");
  table.Field("button", &Self::_button).Field("purchaseButton", &Self::_purchaseButton);
  table.Field("purchaseTextButton", &Self::_purchaseTextButton, "none");
  table.Field("freeBuyTextButton", &Self::_freeBuyTextButton);
  table.Field("timerPanel", &Self::_timerPanel).Field("timeLeft", &Self::_timeLeft);
  table.Field("timerText", &Self::_timerText);
  table.Field("rewardsPreview", &Self::_rewardsPreview).Field("maxItems", &Self::_maxItems);
  table.Field("carRankView", &Self::_carRankView, "none");
  table.Field("lootboxIcon", &Self::_lootboxIcon, "none").Field("leagueIcon", &Self::_leagueIcon, "none");
  table.Field("animator", &Self::_animator, "none");
}

// --- the nested pack ---

void ShopNestedOfferPack::Repaint() {
  SetShow(_offer != nullptr);
  if (!_offer) return;
  // The inner pack has to receive the offer before it paints, as it doesn't share this card's
  // member.
  _nestedOfferPack->Init(_offer);
  _nestedOfferPack->Repaint();
}

void ShopNestedOfferPack::Describe(FieldTable& table) {
  BaseShopOfferPack::Describe(table);
  table.Field("nestedOfferPack", &ShopNestedOfferPack::_nestedOfferPack);
}

}  // namespace zr
