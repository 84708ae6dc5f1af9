#pragma once

#include <memory>
#include <string>
#include <vector>

#include "meta/global_events/bazaar/event_bazaar.h"
#include "platform/scene/object.h"
#include "schema/enumerations/common.h"
#include "ui/screens/global_events/hub/event_tabs_screen.h"

namespace zr {

class HalloweenBazaarItem;
class HalloweenCarItem;
class OwnedCar;
class UIGlobalEventCarItem;
class UIGlobalEventItem;

// What the bazaar tabs of both kinds of event share: a row of cars, a row of skins, and a block of part cells, which
// are tall or small depending on their number. The cells of cars and skins are made once; those of parts whenever the
// player's tiers change.
template <class Offer, class CarCell, class PartCell>
class BazaarTab : public Component {
 public:
  using OfferPtr = std::shared_ptr<const Offer>;
  using Offers = typename EventBazaar<Offer>::Offers;

  void CreateCars();
  void CreateSkins();
  void CreateParts();
  void RePaint();
  void OnUpdateProfile() { RePaint(); }
  void UpdateCars();
  void UpdateCarSkins();
  void UpdateParts();
  void ClearItems();
  void CreateItemTall(const OfferPtr& offer, bool first);
  void CreateItemSmall(const OfferPtr& offer);
  Routine ForceUpdateLayout();

  static OfferPtr FindItemUVP(const Offers& offers);
  // Counts from 1. The tier None finds what isn't universal parts.
  static OfferPtr FindItemPart(schema::CarTier tier, const Offers& offers, int pos);

  virtual void OnBuyItem(const OfferPtr& offer) = 0;
  void ShowRewardScreen(std::vector<std::string> rewards);

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 protected:
  // The part cells, in their order.
  struct PartsPlan {
    int otherCount = 0;
    std::vector<schema::CarTier> tiers;
    bool hasUVP = false;
  };

  virtual EventBazaar<Offer>* Bazaar() const = 0;  // null while there is none
  virtual bool NeedReInitTiers() = 0;              // they have changed since the last call
  virtual PartsPlan PlanParts(const Offers& offers) const = 0;
  virtual void OnCarClick(const OfferPtr& offer) = 0;

  // The tab on which the player gets more of a currency: the bingo's, if no prize of the roulettes brings it.
  static EventTab SourceOf(const std::string& currency, const std::vector<std::string>& roulettePrizes);
  // In the last days, when the roulettes that pay the event's currencies are closed.
  void SayNotEnough() const;
  static bool OwnsFirstGood(const Offer& offer);
  static std::shared_ptr<OwnedCar> CarToView(const Offer& offer);  // its skin, if it has one
  // False when the offer is something else than universal parts.
  bool TryBuyUniversalParts(const Offer& offer);
  void NoteCarSale(const Offer& offer);
  void OnBought(const Offer& offer);

  std::string _exclusiveCarText = "Get Exclusive T{0} Vehicle";  // a text key
  bool _isBuying = false;                                        // so that a double tap pays once

 private:
  static std::string ShownCarId(const Offer& offer);
  static std::vector<Ref<CarCell>> MakeRow(Ref<CarCell> first, int count);
  Ref<PartCell> MakePartCell(Ref<PartCell> original, const OfferPtr& offer);

  // --- settings ---
  Ref<CarCell> _templateCar, _templateCarSkin;  // each is also the first cell of its row
  Ref<PartCell> _templateItemTall, _templateItemSmall;
  std::string _skinText = "SKIN", _skinAndCarText = "VEHICLE AND SKIN",
              _notEnoughText = "Not enough";  // text keys

  // --- state ---
  bool _hasRows = false;
  std::vector<Ref<CarCell>> _cars, _skins;
  std::vector<Ref<PartCell>> _itemsTall, _itemsSmall;
};

extern template class BazaarTab<schema::TGEShopItem, UIGlobalEventCarItem, UIGlobalEventItem>;
extern template class BazaarTab<schema::THalloweenBazaarItem, HalloweenCarItem, HalloweenBazaarItem>;

}  // namespace zr
