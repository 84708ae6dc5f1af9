#pragma once

#include <optional>

#include "meta/cards/card_collection_manager.h"
#include "platform/canvas/text/label.h"
#include "schema/enumerations/common.h"
#include "ui/framework/loading/ui_grayscale.h"

namespace zr {

class CollectionContainer;

using CollectionCardPtr = CardCollectionManager::CardPtr;

// The face of a collection card: its car, tier and series on the background of its rarity.
class NonSelectableCollectionCard : public Component {
 public:
  void Repaint(const CollectionCardPtr& card);  // grey unless the player holds it
  void SetGrayscale(bool isGrayscale);
  void SetupGrayscale();
  void SetBackground(int rarity);
  static std::string GetCarTitle(schema::CarBaseId car);  // empty when the catalogue lacks it

  static void Describe(FieldTable& table);

 protected:
  const CollectionCardPtr& Card() const { return _card; }

  Ref<Image> _carTierBkg;

 private:
  std::vector<Ref<Image>> _rarityBackgrounds;
  Ref<Image> _carIcon, _carSeriesIcon;
  Ref<Label> _carNameLabel, _carTierLabel, _carSeriesName;
  std::shared_ptr<Sprite> _carIconStub;
  std::vector<Ref<Image>> _allImages;
  std::vector<Ref<Label>> _allLables;
  std::shared_ptr<Shader> _shader;
  Vec4 _softness;  // of the edges: top, bottom, left, right

  std::optional<UIGrayscaleController> _grayscale;
  bool _isGrayed = false;
  CollectionCardPtr _card;
};

// A card in the list of all cards or in a collection's block, where it can also show how many the player holds. A tap
// opens the viewer at it.
class AllCollectionCardsListItem : public NonSelectableCollectionCard {
 public:
  enum CardFlags { None = 0, CantBeGrayed = 1, ShowCount = 2, AllCardsScreen = 4 };

  Notification<const CollectionCardPtr&> SelectCard;  // by a tap, before the viewer opens

  void Repaint(const CollectionCardPtr& card, int flags, Ref<CollectionContainer> container);
  bool FlagIsSet(CardFlags flag) const { return (_displayFlags & flag) != 0; }

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _selectionFrame, _notification;
  Ref<Image> _qtyIndicatorBlock;
  Ref<Label> _qtyIndicatorText;

  int _displayFlags = None;
};

}  // namespace zr
