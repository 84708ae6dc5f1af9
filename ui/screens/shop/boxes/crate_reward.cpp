/*
 * Paints the crate reward from two sources: the reward itself comes with the discount data, the
 * points come from the profile, and a change in either repaints everything. RepaintReward writes
 * plain texts and RepaintProgressBar then colours them, so the two run in that order. A click
 * reads the reward afresh and either opens the car selection, for parts, or buys the car at once.
 */
#include "ui/screens/shop/boxes/crate_reward.h"

#include "meta/shop/shop_discount_data.h"
#include "schema/types/economy.h"
#include "schema/types/economy_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/shop_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/garage/car_views/car_select_screen.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<ShopItemBoxLootboxCrateReward>;

std::shared_ptr<schema::TCrateRewardInfo> ShopItemBoxLootboxCrateReward::GetInfo() {
  const auto shop = ShopDiscountData::ShopInfo();
  if (!shop) return nullptr;
  return shop->crateRewardInfo;
}

// Paints at once as well as subscribing, because changes that came while the component was
// disabled were not heard.
void ShopItemBoxLootboxCrateReward::OnEnabled() {
  UIHelper::SetAction(_button, this, [this] { OnClick(); });
  ShopDiscountData::onChange.Add(this, &ShopItemBoxLootboxCrateReward::Repaint);
  Profile::onProfileUpdate.Add(this, &ShopItemBoxLootboxCrateReward::Repaint);
  Repaint();
}

void ShopItemBoxLootboxCrateReward::OnDisabled() {
  // Clears the whole click list, not just the action that OnEnabled set, so handlers added
  // elsewhere go too.
  _button->onClick.RemoveAll();
  ShopDiscountData::onChange.Remove(this, &ShopItemBoxLootboxCrateReward::Repaint);
  Profile::onProfileUpdate.Remove(this, &ShopItemBoxLootboxCrateReward::Repaint);
}

void ShopItemBoxLootboxCrateReward::Repaint() {
  const auto info = GetInfo();
  // Without a reward the widget keeps what it showed before; onChange calls again when the data
  // arrives.
  if (!info) return;
  RepaintReward(*info);
  RepaintProgressBar();
}

void ShopItemBoxLootboxCrateReward::RepaintReward(const schema::TCrateRewardInfo& info) {
  const bool isCar = bool(info.carInfo);
  const auto withTier = [&](const std::string& key) {
    // The tier counts from zero and is shown from one: tier 2 becomes "T3", which turns "A {0}
    // car" into "A T3 car".
    return Format(Localize(key), Format("T{0}", int(*info.carTier) + 1));
  };
  _carContainerState->SetActive(isCar);
  _carPartsState->SetActive(!isCar);
  _titleLabel->text = withTier(isCar ? _titleCarText : _titlePartsText);
  _tooltipTitleLabel->text = withTier(isCar ? _tooltipCarTitleText : _tooltipPartsTitleText);
  _tooltipDescLabel->text = withTier(isCar ? _tooltipCarDescText : _tooltipPartsDescText);
  IconManager::GetCarTierFlatIconAsync(info.carTier, IconInto(_tierRewardIcon));
  // The amount is the configured universalPartsCount, not the partsCount of the reward. For a car
  // the text is emptied, so that no earlier amount stays behind.
  _carPartsAmountLabel->text =
      isCar ? "" : Format("x{0}", *RemotePrefabsManager::Prefabs().cratesReward->universalPartsCount);
  if (!isCar) ShowIcon(_carPartsIcon, IconManager::GetSpecialTierIcon(*info.carTier));
}

// It colours the texts that RepaintReward has just written.
void ShopItemBoxLootboxCrateReward::RepaintProgressBar() {
  const int points = Profile::GetCashByType(schema::TCashType::CratePoint);
  const int price = RemotePrefabsManager::Prefabs().cratesReward->rewardPrice;
  // Having exactly the price is enough: 100 points at a price of 100 are ready.
  const bool isReady = points >= price;

  SetActiveSafe(std::vector{_orangeBkg, _orangeCollectLabel, _frameGlow}, isReady);
  _progressBar->SetActive(!isReady);
  // This text and the next are read back from their labels and wrapped in colour, so a call
  // without RepaintReward before it would wrap them a second time.
  _titleLabel->text = UIColor::GetColoredString(_titleLabel->text, UIColor::White);
  _carPartsAmountLabel->text =
      UIColor::GetColoredString(_carPartsAmountLabel->text, isReady ? UIColor::Orange : UIColor::White);
  _button->interactable = isReady;
  // The bar is hidden once the reward is ready, so its number and fill are left alone. Past this
  // line points are below the price.
  if (isReady) return;

  _starsAmountLabel->text = UIColor::GetColoredOswaldString(UIColor::Orange, points) +
                            UIColor::GetColoredOswaldString(UIColor::White, Format("/{0}", price));
  // Both sides are cast because whole numbers would divide to 0: 30 points of 120 fill 0.25 of the
  // bar.
  _starsBar->fillAmount = float(points) / float(price);
}

void ShopItemBoxLootboxCrateReward::OnClick() {
  const auto info = GetInfo();
  if (!info) return;
  // Parts are checked before the car. This branch buys nothing itself; it passes the tier and the
  // number of parts to the screen where a car is picked.
  if (info->partsCount > 0)
    return CarSelectScreen::Open(*info->carTier, info->partsCount, UvpConversionTypes::Crates);
  if (!info->carInfo) return;

  AnalyticEventContentUnlock::BeforePickUpStarCar();
  // The car path has no car to choose, hence CarModel::None. The discount data is updated without
  // a look at the reply's code, while the pick-up event is sent for ok alone.
  server::BuyCrateReward({.carForUVP = schema::CarModel::None})
      .OnResult(&ShopDiscountData::Update)
      .OnResult([](const schema::TBuyCratesRewardResponse& reply) {
        if (reply.code == schema::TBuyResult::ok) AnalyticEventContentUnlock::PickUpStarCar();
      });
}

void ShopItemBoxLootboxCrateReward::Describe(FieldTable& table) {
  using Self = ShopItemBoxLootboxCrateReward;
  table.Field("titleLabel", &Self::_titleLabel).Field("tooltipTitleLabel", &Self::_tooltipTitleLabel);
  table.Field("tooltipDescLabel", &Self::_tooltipDescLabel);
  table.Field("carPartsAmountLabel", &Self::_carPartsAmountLabel);
  table.Field("starsAmountLabel", &Self::_starsAmountLabel);
  table.Field("titleCarText", &Self::_titleCarText).Field("titlePartsText", &Self::_titlePartsText);
  table.Field("tooltipCarTitleText", &Self::_tooltipCarTitleText);
  table.Field("tooltipPartsTitleText", &Self::_tooltipPartsTitleText);
  table.Field("tooltipCarDescText", &Self::_tooltipCarDescText);
  table.Field("tooltipPartsDescText", &Self::_tooltipPartsDescText);
  table.Field("carContainerState", &Self::_carContainerState).Field("carPartsState", &Self::_carPartsState);
  table.Field("orangeBkg", &Self::_orangeBkg).Field("orangeCollectLabel", &Self::_orangeCollectLabel);
  table.Field("frameGlow", &Self::_frameGlow).Field("progressBar", &Self::_progressBar);
  table.Field("tierRewardIcon", &Self::_tierRewardIcon).Field("carPartsIcon", &Self::_carPartsIcon);
  table.Field("starsBar", &Self::_starsBar).Field("button", &Self::_button);
}

}  // namespace zr
