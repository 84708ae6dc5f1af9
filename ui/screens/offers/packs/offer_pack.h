#pragma once

#include <memory>
#include <string>
#include <vector>

#include "meta/upgrades/upgrade_part_type.h"
#include "server/rules/currencies.h"
#include "ui/screens/offers/packs/base_offer_pack.h"
#include "ui/screens/offers/packs/offer_purchase_view.h"

namespace zr {

class ClipPlayer;
class UIResourcesIcon;
struct UpgradePartDrop;

// Shows the parts of one kind in order, as far as the icons go, and hides the icons that are left over.
void FillResourceIcons(const std::vector<Ref<UIResourcesIcon>>& icons,
                       const std::vector<UpgradePartDrop>& parts, UpgradePartType kind);

// The standard view of an offer: its title, discount, rewards and time left, and the button that takes it. A layout may
// leave out any part.
class OfferPack : public BaseOfferPack {
 public:
  using OfferPtr = std::shared_ptr<Offer>;

  // The labels of each kind of amount. A label is shown while its amount is above 0.
  struct DropLabels {
    std::vector<Ref<FormatLabel>> tickesLabels, glintGoldLabels /* Gear */, vaziruruLabels /* Coin */;
    std::vector<Ref<FormatLabel>> steelTokensLabels, tarnelTokensLabels, uvpLabels;

    void Repaint(const ItemList& rewards) const;
    static void SetValue(Ref<FormatLabel> label, int value);
    static void Describe(FieldTable& table);
  };

  Ref<Image> SceneView() const override { return _sceneView; }
  void Repaint() override;

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 protected:
  virtual void RepaintPrice() { RepaintPurchaseView(_purchaseView, false); }
  virtual void OnBuySuccess(const OfferPtr& offer, bool isOptional);
  virtual ItemList GetRewardsScreenRewards(const Offer& offer, bool isOptional) const;
  virtual void SetPurchaseViewInteractable(bool value);
  virtual void RepaintDropReward(const Offer& offer);

  void RepaintPurchaseView(Ref<OfferPurchaseView> view,
                           bool isOptional);  // for the bound offer; null is skipped
  static void RepaintDropRewardLabels(const DropLabels& labels, const ItemList& rewards) {
    labels.Repaint(rewards);
  }

  DropLabels _dropLabels;

 private:
  void RepaintTitle();
  void RepaintDiscount();
  void RepaintReward();
  void RepaintUpgradePartRewards(const Offer& offer);
  void RepaintSubscriptionReward(const Offer& offer);
  void RepaintTimer();
  void OnEndTimer();
  void OnShowHelp();
  Routine CheckSkipAnimation();

  Ref<Image> _sceneView;
  Ref<ClipPlayer> _startAnim;  // any key or touch skips it
  Ref<Label> _titleLabel;
  Ref<UITimer> _offerTimer;
  Ref<Button> _helpButton;
  Ref<OfferDiscountView> _offerDiscountView;
  Ref<OfferPurchaseView> _purchaseView;
  std::vector<Ref<UIResourcesIcon>> _materialIcons, _blueprintIcons, _toolIcons;
  std::vector<Ref<FormatLabel>> _subscriptionLabels;  // {0} is a number of days
};

// The campaign bonus: some rewards at once, and a bonus that is paid out race by race.
class OfferBonusCampaignPack : public OfferPack {
 public:
  // Empty without an offer.
  static ItemList GetOneBonusRewards(const Offer* offer);
  static ItemList GetRemainBonusRewards(const Offer* offer);

  static void Describe(FieldTable& table);

 private:
  void RepaintDropReward(const Offer& offer) override;
  ItemList GetRewardsScreenRewards(const Offer&, bool) const override { return _instantRewards; }

  void InitDropRewards(const Offer& offer);
  void InitInstantRewards(const Offer& offer);
  void InitBonusRewards(const Offer& offer) { _bonusRewardsRemaining = GetRemainBonusRewards(&offer); }
  void RepaintInstantDropRewardLabels() { RepaintDropRewardLabels(_dropLabels, _instantRewards); }
  void RepaintBonusDropRewardLabels() { RepaintDropRewardLabels(_bonusDropLabels, _bonusRewardsRemaining); }
  void RepaintAllDropRewardLabels();

  // --- settings ---
  DropLabels _bonusDropLabels;
  Ref<FormatLabel> _allVaziruruLabel;
  // Text keys: {0} is the amount at once, {1} the bonus.
  std::string _normalAllVaziruruFormatText, _zeroBonusAllVaziruruFormatText;

  // --- state ---
  ItemList _instantRewards, _bonusRewardsRemaining;
};

}  // namespace zr
