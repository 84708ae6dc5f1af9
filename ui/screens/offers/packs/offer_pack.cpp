/*
 * Paints the title, discount, price, rewards and timer of an offer, and handles what follows a
 * purchase or the end of its time. Repaint reads the stored offer without a null test, so Init
 * must have bound one first. After a purchase the view calls OnBuySuccess, which hides the offer
 * scene and shows the rewards. OfferBonusCampaignPack overrides two steps, to keep the rewards
 * paid at once apart from the bonus still to come.
 */
#include "ui/screens/offers/packs/offer_pack.h"

#include "foundation/objects/animation_extensions.h"
#include "meta/offers/offers_helper.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/animation/animator.h"
#include "platform/controls/button.h"
#include "platform/input/input.h"
#include "ui/screens/offers/info/offer_info_screen.h"
#include "ui/screens/offers/scene/offer_scene_screen.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"
#include "ui/widgets/resources/resource_icons.h"

namespace zr {

template struct Registered<OfferPack>;
template struct Registered<OfferBonusCampaignPack>;

// --- amounts ---

void FillResourceIcons(const std::vector<Ref<UIResourcesIcon>>& icons,
                       const std::vector<UpgradePartDrop>& parts, UpgradePartType kind) {
  // Hiding all icons first also clears those left from an earlier repaint that had more parts.
  SetActiveSafe(icons, false);
  auto icon = icons.begin();
  for (const UpgradePartDrop& part : parts) {
    // With three icons and two parts of this kind, the third icon stays hidden. With five such
    // parts, the last two are not shown.
    if (part.type != kind || icon == icons.end()) continue;
    SetActiveSafe(*icon, true);
    (*icon++)->Repaint(part.id, part.count);
  }
}

void OfferPack::DropLabels::Repaint(const ItemList& rewards) const {
  const auto set = [](const std::vector<Ref<FormatLabel>>& labels, int value) {
    for (const Ref<FormatLabel>& label : labels) SetValue(label, value);
  };
  // Five of the six amounts are currencies and come from one call. The uvp amount is instead a
  // count of the UniversalPart items among the rewards.
  const Currencies amounts = DropItemsInfo::GetCurrencyDrop(rewards);
  set(tickesLabels, amounts.tickets);
  set(glintGoldLabels, amounts.glintgold);
  set(vaziruruLabels, amounts.vaziruru);
  set(steelTokensLabels, amounts.steelTokens);
  set(tarnelTokensLabels, amounts.tarnelTokens);
  set(uvpLabels, DropItemsInfo::GetCountItemsFromDropByType(rewards, DropType::UniversalPart));
}

void OfferPack::DropLabels::SetValue(Ref<FormatLabel> label, int value) {
  SetActiveSafe(label, value > 0);
  FormatSafe(label, value);
}

void OfferPack::DropLabels::Describe(FieldTable& table) {
  using Self = DropLabels;
  table.Field("tickesLabels", &Self::tickesLabels, "none")
      .Field("glintGoldLabels", &Self::glintGoldLabels, "none");
  table.Field("vaziruruLabels", &Self::vaziruruLabels, "none")
      .Field("steelTokensLabels", &Self::steelTokensLabels, "none");
  table.Field("tarnelTokensLabels", &Self::tarnelTokensLabels, "none")
      .Field("uvpLabels", &Self::uvpLabels, "none");
}

// --- painting ---

void OfferPack::Repaint() {
  RepaintTitle();
  RepaintDiscount();
  RepaintPrice();
  RepaintReward();
  RepaintTimer();
}

void OfferPack::RepaintTitle() { SetTextSafe(_titleLabel, Localize(_offer->Name())); }

void OfferPack::RepaintDiscount() {
  if (_offerDiscountView) _offerDiscountView->RepaintPercent(_offer->DiscountPercent());
}

void OfferPack::RepaintPurchaseView(Ref<OfferPurchaseView> view, bool isOptional) {
  // The view keeps a callback bound to this pack and supplies the offer and isOptional itself.
  // OnBuySuccess is virtual, so an override in a derived pack receives the call.
  if (view) view->Repaint(_offer, std::bind_front(&OfferPack::OnBuySuccess, this), isOptional);
}

void OfferPack::RepaintReward() {
  // Only this step can be overridden. Upgrade parts and subscription days are painted from the
  // offer in the same way for each kind of pack.
  RepaintDropReward(*_offer);
  RepaintUpgradePartRewards(*_offer);
  RepaintSubscriptionReward(*_offer);
}

void OfferPack::RepaintDropReward(const Offer& offer) {
  RepaintDropRewardLabels(_dropLabels, offer.Rewards());
}

void OfferPack::RepaintUpgradePartRewards(const Offer& offer) {
  // The parts are fetched once and then filtered by kind for the three rows of icons.
  const std::vector<UpgradePartDrop> parts = DropItemsInfo::GetResourcesDropList(offer.Rewards());
  FillResourceIcons(_materialIcons, parts, UpgradePartType::ClassMaterial);
  FillResourceIcons(_blueprintIcons, parts, UpgradePartType::TierBlueprint);
  FillResourceIcons(_toolIcons, parts, UpgradePartType::Tool);
}

void OfferPack::RepaintSubscriptionReward(const Offer& offer) {
  // An offer with 0 subscription days hides these labels, since SetValue shows only amounts above
  // 0.
  for (const Ref<FormatLabel>& label : _subscriptionLabels)
    DropLabels::SetValue(label, offer.SubscriptionDays());
}

void OfferPack::RepaintTimer() {
  if (!_offerTimer) return;
  // The timer is set up even for an offer without an active period; the next line then merely
  // hides it.
  _offerTimer->Init(_offer->GetLeftTimeSpan(), {}, [this] { OnEndTimer(); });
  SetActiveSafe(_offerTimer, _offer->HasActivePeriod());
}

// --- what happens to the offer ---

void OfferPack::OnEndTimer() {
  // The purchase view is switched off before the update is requested, so that the ended offer
  // cannot be taken here while new data is on its way.
  SetPurchaseViewInteractable(false);
  OffersHelper::TryUpdateOffers();
}

void OfferPack::SetPurchaseViewInteractable(bool value) {
  if (_purchaseView) _purchaseView->SetInteractable(value);
}

// The standard pack shows all rewards whatever the flag says. The campaign pack returns the
// instant rewards that it stored at its last repaint.
ItemList OfferPack::GetRewardsScreenRewards(const Offer& offer, bool) const { return offer.Rewards(); }

void OfferPack::OnBuySuccess(const OfferPtr& offer, bool isOptional) {
  ItemList shown;
  // Splitting by these drop types turns one mixed reward into separate entries for the rewards
  // screen.
  for (const DropItem& item :
       DropItemsInfo::SplitByDropType(GetRewardsScreenRewards(*offer, isOptional),
                                      {DropType::Currency, DropType::UpgradePart, DropType::Lootbox}))
    shown.push_back(item.reward);

  // The offer scene is hidden before the rewards open. If nothing is left to show, it is still
  // hidden, but no empty rewards screen appears.
  OfferSceneScreen::Hide();
  if (!shown.empty())
    RewardsScreen::Open(
        {.rewards = shown, .rewardType = RewardsScreen::RewardType::Congrats, .filterCars = false});
}

// --- help and intro ---

void OfferPack::OnEnabled() {
  if (_helpButton) _helpButton->onClick.Add(this, &OfferPack::OnShowHelp);
  // The routine uses the animation without a null test, so it is started only if there is one.
  if (_startAnim) StartRoutine(CheckSkipAnimation());
}

void OfferPack::OnDisabled() {
  if (_helpButton) _helpButton->onClick.Remove(this, &OfferPack::OnShowHelp);
}

void OfferPack::OnShowHelp() { OfferInfoScreen::Open(_offer); }

Routine OfferPack::CheckSkipAnimation() {
  do {
    // Waiting a frame before the first check means that a key press from the frame of enabling is
    // not taken as a skip. The loop ends by itself once the animation has finished.
    co_await NextFrame();
    if (Input::AnyKeyWentDown() || !Input::Touches().empty()) co_return EndCurrentAnimations(_startAnim);
  } while (_startAnim->IsPlaying());
}

void OfferPack::Describe(FieldTable& table) {
  using Self = OfferPack;
  table.Field("sceneView", &Self::_sceneView, "none").Field("startAnim", &Self::_startAnim, "none");
  table.Field("titleLabel", &Self::_titleLabel, "none").Field("offerTimer", &Self::_offerTimer, "none");
  table.Field("helpButton", &Self::_helpButton, "none")
      .Field("offerDiscountView", &Self::_offerDiscountView, "none");
  table.Field("purchaseView", &Self::_purchaseView, "none").Field("dropLabels", &Self::_dropLabels, "none");
  table.Field("materialIcons", &Self::_materialIcons, "none")
      .Field("blueprintIcons", &Self::_blueprintIcons, "none");
  table.Field("toolIcons", &Self::_toolIcons, "none")
      .Field("subscriptionLabels", &Self::_subscriptionLabels, "none");
}

// --- the campaign bonus ---

ItemList OfferBonusCampaignPack::GetOneBonusRewards(const Offer* offer) {
  return offer ? offer->GetOneBonusRewards() : ItemList();
}

ItemList OfferBonusCampaignPack::GetRemainBonusRewards(const Offer* offer) {
  return offer ? offer->GetRemainBonusRewards() : ItemList();
}

void OfferBonusCampaignPack::InitDropRewards(const Offer& offer) {
  InitInstantRewards(offer);
  InitBonusRewards(offer);
}

void OfferBonusCampaignPack::InitInstantRewards(const Offer& offer) { _instantRewards = offer.Rewards(); }

void OfferBonusCampaignPack::RepaintDropReward(const Offer& offer) {
  // The lists have to be stored first, because the three label steps read only the stored members.
  // GetRewardsScreenRewards relies on them too, so a purchase shows what was last painted.
  InitDropRewards(offer);
  RepaintInstantDropRewardLabels();
  RepaintBonusDropRewardLabels();
  RepaintAllDropRewardLabels();
}

void OfferBonusCampaignPack::RepaintAllDropRewardLabels() {
  const int instant = DropItemsInfo::GetCurrencyDrop(_instantRewards).vaziruru;
  const int bonus = DropItemsInfo::GetCurrencyDrop(_bonusRewardsRemaining).vaziruru;
  // The format must be chosen before SetText fills it. With 100 at once and 50 to come, the normal
  // text gets 100 and 50; with nothing to come, the zero bonus text gets 100 and 0. The label is
  // used without a null test, so a layout of this pack has to supply it.
  _allVaziruruLabel->format = bonus > 0 ? _normalAllVaziruruFormatText : _zeroBonusAllVaziruruFormatText;
  _allVaziruruLabel->SetText(instant, bonus);
}

void OfferBonusCampaignPack::Describe(FieldTable& table) {
  using Self = OfferBonusCampaignPack;
  // The base fields are described too, so a campaign layout can use each part that a standard one
  // has.
  OfferPack::Describe(table);
  table.Field("bonusDropLabels", &Self::_bonusDropLabels, "none")
      .Field("allVaziruruLabel", &Self::_allVaziruruLabel);
  table.Field("normalAllVaziruruFormatText", &Self::_normalAllVaziruruFormatText);
  table.Field("zeroBonusAllVaziruruFormatText", &Self::_zeroBonusAllVaziruruFormatText);
}

}  // namespace zr
