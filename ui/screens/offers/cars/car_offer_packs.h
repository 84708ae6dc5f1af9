#pragma once

#include <memory>

#include "ui/screens/offers/packs/offer_pack.h"

namespace zr {

class CarRankView;
class OwnedCar;
class UICarClassIcon;
class UICarSlot;
class UICurrencyCardHolder;
class UIStarsView;

// The pack of an offer that is about one car. It looks the car up once, when it is bound.
class BaseOfferCarPack : public OfferPack {
 public:
  using CarPtr = std::shared_ptr<OwnedCar>;

  // Every part may be missing.
  struct CarView {
    Ref<UICarSlot> slot;
    Ref<UIStarsView> stars;
    Ref<UICarClassIcon> carClass;
    Ref<CarRankView> rank;

    void Repaint(const CarPtr& car) const;  // null changes nothing
    static void Describe(FieldTable& table);
  };

  const CarPtr& Car() const { return _car; }  // null when it wasn't found

  void Init(OfferPtr offer) override;
  void Repaint() override;

  static void Describe(FieldTable& table);

 protected:
  virtual CarPtr GetCar() const = 0;

 private:
  void RepaintCar() const { _carView.Repaint(_car); }

  CarView _carView;
  CarPtr _car;
};

// A new car that comes with some levels already.
class OfferBeginnerCarPack : public BaseOfferCarPack {
 public:
  void Repaint() override;

  static void Describe(FieldTable& table);

 private:
  CarPtr GetCar() const override;  // the last of those with the highest level
  void RepaintRankAnimation();

  Ref<Label> _carRankAnim, _carPlusRankAnim;  // its rank at level 1, and what its levels add
};

// Supplies for the player's first car of a tier.
class OfferNewTierCarObtainedPack : public BaseOfferCarPack {
  CarPtr GetCar() const override;
};

// Levels and stars for a car that the player owns.
class OfferUpgradePack : public BaseOfferCarPack {
 public:
  void Init(OfferPtr offer) override;
  void Repaint() override;

  static void Describe(FieldTable& table);

 private:
  CarPtr GetCar() const override;
  CarPtr GetCarUpgraded() const;
  void RepaintCarUpgraded() const { _carViewUpgraded.Repaint(_carUpgraded); }
  void RepaintUpgradeLabel();
  void RepaintAdditionalReward();

  // --- settings ---
  Ref<FormatLabel> _upgradeLabel;  // {0} levels, {1} stars
  CarView _carViewUpgraded;
  Ref<UICurrencyCardHolder> _additionalReward;  // may be missing
  Ref<SceneObject> _additionalRewardPlusSign;

  // --- state ---
  CarPtr _carUpgraded;
};

// The same for the car that a campaign chapter has brought. Taking it shows the car before and after.
class OfferCampaignNewCarPack : public OfferUpgradePack {
  void OnBuySuccess(const OfferPtr& offer, bool isOptional) override;
};

}  // namespace zr
