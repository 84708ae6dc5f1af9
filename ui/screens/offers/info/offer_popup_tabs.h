#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/offers.h"

namespace zr {

class FormatLabel;
class Label;
class Offer;
class UICarIcon;
class UICarTierLabel;
class UIResourcesIcon;

// The page of OfferInfoScreen for one type of offer. Every label may be missing, and is shown while its amount is above 0.
class OfferPopupTab : public Component {
 public:
  struct DropLabelCollection {
    Ref<FormatLabel> tickesLabel, glintGoldLabel /* Gear */, vaziruruLabel /* Coin */;
    Ref<FormatLabel> steelTokensLabel, tarnelTokensLabel, uvpLabel;

    static void Describe(FieldTable& table);
  };

  schema::TOfferType Type() const { return _type; }

  virtual void Repaint(const Offer* offer);  // null changes nothing

  static void Describe(FieldTable& table);

 protected:
  virtual void RepaintReward(const Offer& offer);
  virtual void RepaintDropRewardLabels(const DropLabelCollection& labels, const Offer& offer);
  static void SetLabel(Ref<FormatLabel> label, int value);

 private:
  void RepaintTitle(const Offer& offer);
  void RepaintDropReward(const Offer& offer) { RepaintDropRewardLabels(_dropLabels, offer); }
  void RepaintUpgradePartReward(const Offer& offer);
  void RepaintSubscriptionReward(const Offer& offer);

  schema::TOfferType _type = {};
  Ref<FormatLabel> _titleLabel;
  DropLabelCollection _dropLabels;
  Ref<FormatLabel> _subscriptionLabel, _blueprintsLabel, _toolsLabel;
};

// Explains the campaign bonus in three texts, which become the three values of the Coin label.
class OfferBonusCampaignPopupTab : public OfferPopupTab {
 public:
  static void Describe(FieldTable& table);

 private:
  void RepaintDropRewardLabels(const DropLabelCollection& labels, const Offer& offer) override;

  // Text keys.
  std::string _instantRewardsText;  // {0} at once, {1} of that without the bonus received, {2} that bonus
  std::string
      _bonusRewardsRemainingText;  // {0} the bonus to come, {1} the whole bonus, {2} what was received
  std::string _allRewardsText;     // {0} at once and to come
};

class OfferCarPopupTab : public OfferPopupTab {
 public:
  // Of several the last one counts.
  struct CarsData {
    std::optional<schema::CarBaseId> baseCar;
    int baseCarLevel = 0;
    std::optional<schema::CarBaseId> skin;
  };

  static CarsData GetCarsData(const Offer& offer);

  static void Describe(FieldTable& table);

 private:
  void RepaintReward(const Offer& offer) override;

  Ref<FormatLabel> _carNameLabel;  // {0} name, {1} level
  Ref<Label> _carLevelLabel;
  Ref<UICarTierLabel> _carTierLabel;
  Ref<FormatLabel> _skinNameLabel;
  Ref<UICarIcon> _skinIcon;
};

// Also shows the class materials and the first blueprint by their pictures.
class OfferNewTierCarPopupTab : public OfferPopupTab {
 public:
  static void Describe(FieldTable& table);

 private:
  void RepaintReward(const Offer& offer) override;

  std::vector<Ref<UIResourcesIcon>> _materialIcons;  // the unused ones are hidden
  Ref<UIResourcesIcon> _blueprintsIcon;
};

}  // namespace zr
