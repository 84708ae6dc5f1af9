/*
 * Fills a bazaar tab with cells for cars, skins and parts, and follows up a purchase with the
 * stock, the sold marks and the reward screen. It is a template over the offer and cell types, so
 * two bazaars share the logic. Car and skin cells are made once, when the tab is first enabled
 * with a bazaar at hand, and are only updated afterwards; part cells are rebuilt when
 * NeedReInitTiers asks for it. Bazaar() is null while there is none, so OnEnabled, RePaint and the
 * steps after a purchase check it before use.
 */
#include "ui/screens/global_events/bazaar/bazaar_tab.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/text/reward_strings.h"
#include "foundation/text/text.h"
#include "foundation/time/late_callback.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/item_handlers.h"
#include "platform/canvas/layout.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/popups/notifications.h"
#include "ui/screens/global_events/bazaar/halloween_bazaar_cells.h"
#include "ui/screens/global_events/hub/bazaar_cells.h"
#include "ui/screens/rewards/rewards_screen.h"

namespace zr {

template <class Offer, class CarCell, class PartCell>
void BazaarTab<Offer, CarCell, PartCell>::OnEnabled() {
  if (!Bazaar()) return;
  // Here rather than at creation: the screen may be made while no event runs.
  if (!std::exchange(_hasRows, true)) {
    // The exchange sets the flag and returns its old value, so this block runs once. A second run
    // would add another set of copies to the scene.
    CreateCars();
    CreateSkins();
  }
  Bazaar()->UpdateNotification();
  // Profile updates weren't heard while the tab was disabled, so it paints once here before it
  // starts to listen.
  RePaint();
  Profile::onProfileUpdate.Add(this, &BazaarTab::OnUpdateProfile);
}

template <class Offer, class CarCell, class PartCell>
void BazaarTab<Offer, CarCell, PartCell>::OnDisabled() {
  // The counterpart of Add in OnEnabled; a disabled tab needs no updates, since enabling it paints
  // afresh.
  Profile::onProfileUpdate.Remove(this, &BazaarTab::OnUpdateProfile);
}

template <class Offer, class CarCell, class PartCell>
void BazaarTab<Offer, CarCell, PartCell>::RePaint() {
  // Late callbacks also lead here, after a purchase or a reward screen, and the bazaar may be gone
  // by then.
  if (!Bazaar()) return;
  UpdateCars();
  UpdateCarSkins();
  CreateParts();
}

// --- cars and skins ---

template <class Offer, class CarCell, class PartCell>
std::vector<Ref<CarCell>> BazaarTab<Offer, CarCell, PartCell>::MakeRow(Ref<CarCell> first, int count) {
  // The template in the scene serves as the first cell itself. A count of 3 gives the template and
  // two copies; a count of 0 hides it and returns an empty row.
  SetActiveSafe(first, count > 0);
  std::vector<Ref<CarCell>> cells;
  for (int i = 0; i < count; ++i) cells.push_back(i == 0 ? first : Copy(first, first->Object().Parent()));
  return cells;
}

template <class Offer, class CarCell, class PartCell>
void BazaarTab<Offer, CarCell, PartCell>::CreateCars() {
  _cars = MakeRow(_templateCar, int(Bazaar()->Cars().size()));
}

template <class Offer, class CarCell, class PartCell>
void BazaarTab<Offer, CarCell, PartCell>::CreateSkins() {
  // Sized by the count of the bazaar's skins, not by those on offer at the moment. UpdateCarSkins
  // hides the cells that are left over.
  _skins = MakeRow(_templateCarSkin, Bazaar()->CountBazaarSkins());
}

template <class Offer, class CarCell, class PartCell>
void BazaarTab<Offer, CarCell, PartCell>::UpdateCars() {
  const Offers offers = Bazaar()->Cars();
  // The row keeps the size it was made with while the offers are read anew, so the smaller count
  // keeps both indices in range.
  for (size_t i = 0; i < std::min(_cars.size(), offers.size()); ++i) {
    const std::string carId = At(GoodsOf(*offers[i]), 0);
    _cars[i]->Set(offers[i], carId, Bazaar()->HasSold(carId),
                  [this](const OfferPtr& offer) { OnCarClick(offer); });
    // The tier is written one higher than its enum value, so a value of 2 reads as 3. An id
    // without car data gets no description.
    if (const CarInfo::DataPtr car = CarInfo::GetDataById(carId))
      _cars[i]->SetDescription(Format(Localize(_exclusiveCarText), int(car->tier) + 1));
  }
}

template <class Offer, class CarCell, class PartCell>
void BazaarTab<Offer, CarCell, PartCell>::UpdateCarSkins() {
  const Offers offers = Bazaar()->CurrentCarSkins();
  for (size_t i = 0; i < _skins.size(); ++i) {
    // Sets every cell on or off, so one hidden earlier can come back. With 5 cells and 3 offers,
    // cells 0 to 2 show and cells 3 and 4 are hidden.
    SetActiveSafe(_skins[i], i < offers.size());
    if (i >= offers.size()) continue;
    const std::string skinId = ShownCarId(*offers[i]);
    const CarInfo::CarPtr base = CarInfo::GetBaseCarBySkin(skinId);
    _skins[i]->Set(offers[i], skinId, Bazaar()->HasSold(skinId),
                   [this](const OfferPtr& offer) { OnCarClick(offer); });
    // Someone who has the base car gets just the skin text. Without the car, or when no base car
    // is found for the skin, the text for skin and car is used.
    _skins[i]->SetDescription(
        Localize(base && Profile::HasCar(base->BaseId()) ? _skinText : _skinAndCarText));
  }
}

template <class Offer, class CarCell, class PartCell>
std::string BazaarTab<Offer, CarCell, PartCell>::ShownCarId(const Offer& offer) {
  const std::vector<std::string>& goods = GoodsOf(offer);
  // An offer may hold a base car along with a skin. For a base car followed by its skin this picks
  // the skin; if there are only base skins, the first good is taken.
  const auto skin =
      std::ranges::find_if(goods, [](const std::string& id) { return !CarInfo::IsBaseSkin(id); });
  return skin != goods.end() ? *skin : At(goods, 0);
}

template <class Offer, class CarCell, class PartCell>
bool BazaarTab<Offer, CarCell, PartCell>::OwnsFirstGood(const Offer& offer) {
  // Looks at the first good alone, not at the skin that ShownCarId may pick from further down the
  // list.
  return Profile::GetCarById(At(GoodsOf(offer), 0)) != nullptr;
}

template <class Offer, class CarCell, class PartCell>
std::shared_ptr<OwnedCar> BazaarTab<Offer, CarCell, PartCell>::CarToView(const Offer& offer) {
  // Creates a car for viewing instead of taking one from the profile, so the player needn't own
  // it.
  return OwnedCar::CreateServerCar(Profile::Server(), CarItemHandler::GetCarBaseId(ShownCarId(offer)));
}

// --- parts ---

// Up to four cells are all tall. With more, small cells stand in pairs above each other: the cell for parts of every
// tier stays tall unless there are eight, and of six the first is tall as well. More than eight have no arrangement.
template <class Offer, class CarCell, class PartCell>
void BazaarTab<Offer, CarCell, PartCell>::CreateParts() {
  constexpr int mostTall = 4, withTwoTall = 6, most = 8;
  // The templates are there to be copied and, unlike the first car cell, don't take part as cells
  // themselves.
  SetActiveSafe(_templateItemTall, false);
  SetActiveSafe(_templateItemSmall, false);
  if (NeedReInitTiers()) {
    ClearItems();
    const Offers offers = Bazaar()->CarParts();
    const PartsPlan plan = PlanParts(offers);
    std::vector<OfferPtr> cells;
    // Positions count from 1: an otherCount of 2 asks for the first and the second offer that
    // isn't a universal part.
    for (int pos = 1; pos <= plan.otherCount; ++pos)
      cells.push_back(FindItemPart(schema::CarTier::None, offers, pos));
    for (const schema::CarTier tier : plan.tiers) cells.push_back(FindItemPart(tier, offers, 1));
    // Must be added last, because isUVP below recognises this cell by its place at the end.
    if (plan.hasUVP) cells.push_back(FindItemUVP(offers));
    // Has to happen before counting, since the arrangement depends on the cells that really exist.
    std::erase(cells, nullptr);  // what isn't on sale

    const int count = int(cells.size());
    for (int i = 0; i < count && count <= most; ++i) {
      // With a UVP cell, 5 cells give four small and a tall last one; 6 give a tall first, four
      // small and a tall last; 7 give six small and a tall last; 8 are all small. With 9 the loop
      // doesn't run at all.
      const bool isFront = count == withTwoTall && i == 0, isUVP = plan.hasUVP && i == count - 1;
      if (count <= mostTall || isFront || (isUVP && count < most))
        CreateItemTall(cells[size_t(i)], isFront);
      else
        CreateItemSmall(cells[size_t(i)]);
    }
  } else {
    UpdateParts();
  }
  // The layout routine is started only on an active tab, as RePaint can also be reached from a
  // callback that arrives after the tab was left.
  if (IsActiveAndEnabled()) StartRoutine(ForceUpdateLayout());
}

template <class Offer, class CarCell, class PartCell>
void BazaarTab<Offer, CarCell, PartCell>::UpdateParts() {
  // The cells keep their offers and only draw them again, which is enough while the set of parts
  // is unchanged.
  for (const Ref<PartCell>& cell : _itemsSmall) cell->RePaint();
  for (const Ref<PartCell>& cell : _itemsTall) cell->RePaint();
}

template <class Offer, class CarCell, class PartCell>
void BazaarTab<Offer, CarCell, PartCell>::ClearItems() {
  DestroyAndClear(_itemsSmall);
  DestroyAndClear(_itemsTall);
}

template <class Offer, class CarCell, class PartCell>
auto BazaarTab<Offer, CarCell, PartCell>::FindItemUVP(const Offers& offers) -> OfferPtr {
  for (const auto& offer : offers)
    if (const auto item = DropItemsInfo::GetOneDropItemInfo(At(GoodsOf(*offer), 0));
        item && item->IdToEnum(UniversalParts::Unknown) == UniversalParts::UVP)
      return offer;
  return nullptr;
}

template <class Offer, class CarCell, class PartCell>
auto BazaarTab<Offer, CarCell, PartCell>::FindItemPart(schema::CarTier tier, const Offers& offers, int pos)
    -> OfferPtr {
  for (const auto& offer : offers) {
    const auto item = DropItemsInfo::GetOneDropItemInfo(At(GoodsOf(*offer), 0));
    if (!item) continue;
    const bool matches = tier == schema::CarTier::None
                             ? item->type != DropType::UniversalPart
                             : UniversalPartHandler::UniversalPartsTierToRegular(item->id) == tier;
    // The count goes down only on a match, because && skips the decrement otherwise. With pos 2
    // the first match leaves 1 and the second reaches 0 and is returned. With fewer matches the
    // result is null.
    if (matches && --pos == 0) return offer;
  }
  return nullptr;
}

template <class Offer, class CarCell, class PartCell>
Ref<PartCell> BazaarTab<Offer, CarCell, PartCell>::MakePartCell(Ref<PartCell> original,
                                                                const OfferPtr& offer) {
  const Ref<PartCell> cell = Copy(original, original->Object().Parent());
  cell->Set(offer, [this](const OfferPtr& tapped) { OnBuyItem(tapped); });
  return cell;
}

template <class Offer, class CarCell, class PartCell>
void BazaarTab<Offer, CarCell, PartCell>::CreateItemTall(const OfferPtr& offer, bool first) {
  if (!offer) return;
  _itemsTall.push_back(MakePartCell(_templateItemTall, offer));
  // Puts the cell ahead of everything else under the same parent, since a copy isn't made at the
  // front.
  if (first) _itemsTall.back()->Object().SetSiblingIndex(0);
}

template <class Offer, class CarCell, class PartCell>
void BazaarTab<Offer, CarCell, PartCell>::CreateItemSmall(const OfferPtr& offer) {
  if (offer) _itemsSmall.push_back(MakePartCell(_templateItemSmall, offer));
}

template <class Offer, class CarCell, class PartCell>
Routine BazaarTab<Offer, CarCell, PartCell>::ForceUpdateLayout() {
  // Waits for the end of the frame, so that cells made or destroyed during it are settled before
  // the layout is measured.
  co_await EndOfFrame();
  const Ref<SceneObject> smallCells = _templateItemSmall->Object().Parent();
  // An empty group of small cells is switched off, so that it takes up no room beside the tall
  // ones.
  smallCells->SetActive(!_itemsSmall.empty());
  // Starts at the parent of the group, because switching the group on or off changes the space of
  // its neighbours too.
  LayoutGroup::Rebuild(*smallCells->Parent()->Get<AnchoredRect>());
}

// --- buying ---

template <class Offer, class CarCell, class PartCell>
EventTab BazaarTab<Offer, CarCell, PartCell>::SourceOf(const std::string& currency,
                                                       const std::vector<std::string>& roulettePrizes) {
  // The currency is put in lower case once, in the capture, to match the item ids. One prize with
  // that id is enough for the roulette; otherwise the answer is bingo, also for an empty list of
  // prizes.
  const bool isPrize = std::ranges::any_of(roulettePrizes, [id = ToLower(currency)](const auto& prize) {
    const auto item = DropItemsInfo::GetOneDropItemInfo(prize);
    return item && item->id == id;
  });
  return isPrize ? EventTab::Roulette : EventTab::Bingo;
}

template <class Offer, class CarCell, class PartCell>
void BazaarTab<Offer, CarCell, PartCell>::SayNotEnough() const {
  NotificationService::Instance()->ShowMessage(_notEnoughText, true);
}

template <class Offer, class CarCell, class PartCell>
bool BazaarTab<Offer, CarCell, PartCell>::TryBuyUniversalParts(const Offer& offer) {
  // False means that the first good can't be parsed or isn't a universal part, and the offer has
  // to be bought another way. True means only that the purchase has been started; its outcome
  // arrives in onBought.
  const auto item = TryToParseIdCountString(At(GoodsOf(offer), 0));
  if (!item || ItemRegistry::GetDropItemType(item->id) != DropType::UniversalPart) return false;
  const auto onBought = [this](bool success, schema::CarModel) {
    if (success) RePaint();
  };
  Bazaar()->BuyPart(offer.id, item->id, item->count, LateCallback<bool, schema::CarModel>(this, onBought));
  return true;
}

template <class Offer, class CarCell, class PartCell>
void BazaarTab<Offer, CarCell, PartCell>::NoteCarSale(const Offer& offer) {
  // Offers whose first good isn't a car end here, without a note and without a repaint.
  if (!Bazaar() || !CarInfo::GetDataById(At(GoodsOf(offer), 0))) return;
  // Noted under the id that the cell shows. For a skin this is the id that UpdateCarSkins passes
  // to HasSold, so the repaint that follows finds it sold.
  Bazaar()->NoteSale(ShownCarId(offer));
  RePaint();
}

template <class Offer, class CarCell, class PartCell>
void BazaarTab<Offer, CarCell, PartCell>::OnBought(const Offer& offer) {
  // Comes before NoteCarSale, so that its repaint already sees the reduced stock.
  if (Bazaar()) Bazaar()->SubAvailableItem(offer.id);
  NoteCarSale(offer);
  ShowRewardScreen(GoodsOf(offer));
}

template <class Offer, class CarCell, class PartCell>
void BazaarTab<Offer, CarCell, PartCell>::ShowRewardScreen(std::vector<std::string> rewards) {
  // NoteCarSale repaints only for cars, so the repaint on collecting covers the other goods as
  // well.
  RewardsScreen::Open({.rewards = std::move(rewards),
                       .rewardType = RewardsScreen::RewardType::Events,
                       .onCollect = LateCallback<>(this, [this] { RePaint(); })});
}

template <class Offer, class CarCell, class PartCell>
void BazaarTab<Offer, CarCell, PartCell>::Describe(FieldTable& table) {
  using T = BazaarTab;
  table.Field("templateCar", &T::_templateCar).Field("templateCarSkin", &T::_templateCarSkin);
  table.Field("templateItemTall", &T::_templateItemTall).Field("templateItemSmall", &T::_templateItemSmall);
  table.Field("skinText", &T::_skinText).Field("skinAndCarText", &T::_skinAndCarText);
  table.Field("exclusiveCarText", &T::_exclusiveCarText).Field("notEnoughText", &T::_notEnoughText);
}

// The member bodies stand in this source file, so other files can't instantiate them. Another
// bazaar with its own types needs a line here, or it fails to link.
template class BazaarTab<schema::TGEShopItem, UIGlobalEventCarItem, UIGlobalEventItem>;
template class BazaarTab<schema::THalloweenBazaarItem, HalloweenCarItem, HalloweenBazaarItem>;

}  // namespace zr
