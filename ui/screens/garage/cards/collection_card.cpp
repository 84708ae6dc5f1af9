/*
 * Paints a collection card's face and, for cards in lists, adds the count held and the tap that
 * opens the viewer. The base Repaint fills in the texts and the rarity background at once, while
 * the icons arrive later through callbacks. The list item runs that base repaint first and then
 * corrects its grey state by the display flags. The flags also decide whether the count is shown.
 */
#include "ui/screens/garage/cards/collection_card.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "platform/drawing/shader.h"
#include "schema/types/collections.h"
#include "server/cars/car_info.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/garage/car_cards/car_list_card_view.h"
#include "ui/screens/garage/cards/card_viewer.h"
#include "ui/screens/garage/cards/collections_hub.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<NonSelectableCollectionCard>;
template struct Registered<AllCollectionCardsListItem>;

namespace {

constexpr const char* faceGroup = "face";

}  // namespace

// Faces are reused, so a picture that arrives late is taken only while its card is still shown.
void NonSelectableCollectionCard::Repaint(const CollectionCardPtr& card) {
  // The card is stored before the icons are requested, because the callbacks compare against it.
  _card = card;
  const schema::CarBaseId car = *card->baseCard->carId;
  SetGrayscale(!card->IsObtained());
  SetBackground(int(*card->baseCard->rarity));
  _carNameLabel->text = GetCarTitle(car);
  _carTierLabel->text = Format("T{0}", int(card->tier) + 1);
  IconManager::GetCarIconAsync(ToText(car), OnIcon(this, [this, card](const Icon& icon) {
                                 // A missing car icon is replaced by the stub, so a reused face
                                 // doesn't keep the picture of its former car.
                                 if (card == _card) ShowIcon(_carIcon, icon ? icon : _carIconStub);
                               }));
  _carSeriesName->text = Localize(card->seriesName);
  if (card->seriesName.empty()) return;
  IconManager::GetCollectionIconAsync(card->seriesIconId, OnIcon(this, [this, card](const Icon& icon) {
                                        if (card == _card && icon) ShowIcon(_carSeriesIcon, icon);
                                      }));
}

void NonSelectableCollectionCard::SetGrayscale(bool isGrayscale) {
  _isGrayed = isGrayscale;
  // The controller is built on first use, so SetGrayscale needs no earlier call to SetupGrayscale.
  if (!_grayscale) SetupGrayscale();
  _grayscale->SetGrayscale(faceGroup, _isGrayed);
}

void NonSelectableCollectionCard::SetupGrayscale() {
  // All images and labels of the face form one group, so a single call greys or colours them
  // together.
  _grayscale.emplace().AddGroup(faceGroup, _allImages, _allLables, _shader, 1, true);
  SetGrayscaleSoftness(*_grayscale, faceGroup, _softness);
}

void NonSelectableCollectionCard::SetBackground(int rarity) {
  const int last = int(GameplaySettings::ColorSettings().cardRarityColors.size()) - 1;
  // The rarity is held within the known colours: with five of them, 7 becomes 4 and -1 becomes 0.
  // The lower bound is applied last, so an empty colour list also gives 0 and not -1.
  const int shown = std::max(std::min(rarity, last), 0);
  // Exactly the background at the chosen index is switched on. If the list is shorter than that,
  // the face has none.
  for (size_t i = 0; i < _rarityBackgrounds.size(); i++)
    SetActiveSafe(_rarityBackgrounds[i], int(i) == shown);
}

std::string NonSelectableCollectionCard::GetCarTitle(schema::CarBaseId car) {
  const CarInfo::DataPtr data = CarInfo::GetDataById(car);
  return data ? data->title : std::string();
}

void NonSelectableCollectionCard::Describe(FieldTable& table) {
  using T = NonSelectableCollectionCard;
  table.Field("rarityBackgrounds", &T::_rarityBackgrounds).Field("carIcon", &T::_carIcon);
  table.Field("carNameLabel", &T::_carNameLabel).Field("carTierLabel", &T::_carTierLabel);
  table.Field("carTierBkg", &T::_carTierBkg).Field("carSeriesName", &T::_carSeriesName);
  table.Field("carSeriesIcon", &T::_carSeriesIcon).Field("carIconStub", &T::_carIconStub, "none");
  table.Field("allImages", &T::_allImages).Field("allLables", &T::_allLables);
  table.Field("shader", &T::_shader, "none").Field("softness", &T::_softness);
}

void AllCollectionCardsListItem::OnCreated() {
  UIHelper::SetAction(Get<Button>(), this, [this] {
    SelectCard.SafetyInvoke(Card());
    // The viewer gets all cards in the order of the last filter, so swipes run through the whole
    // collection and not just the block that was tapped.
    ViewNewCardsScreen::Open()->ViewManager()->Init(AllCollectionCardsScroll::CurrentFilter(),
                                                    CardCollectionManager::Instance()->CardsList(), Card());
  });
}

// This hides the base Repaint instead of overriding it, so a call through a reference to the base
// paints the plain face without flags or count.
void AllCollectionCardsListItem::Repaint(const CollectionCardPtr& card, int flags,
                                         Ref<CollectionContainer> container) {
  // The flags must be stored first, since FlagIsSet reads them below.
  _displayFlags = flags;
  NonSelectableCollectionCard::Repaint(card);
  const bool isKnown = card->IsObtained() || (FlagIsSet(AllCardsScreen) && card->everHad);
  // The base has just greyed the card if the player doesn't hold it, so this must come after it. A
  // card once held but gone now is coloured again under AllCardsScreen, while a block without that
  // flag leaves it grey. CantBeGrayed colours any card.
  SetGrayscale(!isKnown && !FlagIsSet(CantBeGrayed));
  SetActiveSafe(std::vector{_selectionFrame, _notification}, false);
  _carTierBkg->color = At(GameplaySettings::ColorSettings().tierColors, int(card->tier));
  // A container is required because the colour of the count comes from it.
  const bool showsCount = FlagIsSet(ShowCount) && card->count > 0 && container;
  SetActiveSafe(_qtyIndicatorBlock, showsCount);
  if (!showsCount) return;
  _qtyIndicatorText->text = std::to_string(card->count);
  _qtyIndicatorBlock->color = container->GetCardCountColor(*card->baseCard->rarity);
}

void AllCollectionCardsListItem::Describe(FieldTable& table) {
  using T = AllCollectionCardsListItem;
  NonSelectableCollectionCard::Describe(table);
  table.Field("selectionFrame", &T::_selectionFrame, "none").Field("notification", &T::_notification, "none");
  table.Field("qtyIndicatorBlock", &T::_qtyIndicatorBlock).Field("qtyIndicatorText", &T::_qtyIndicatorText);
}

}  // namespace zr
