#pragma once

#include "platform/canvas/pointer.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/garage/cards/all_cards_scroll.h"

namespace zr {

// An empty cell at an end of the viewer's strip.
class CardPlaceholder : public Component {};

// The strip of the viewer: the selected card in the middle of its neighbours.
class CardsViewCardsList : public Component {
 public:
  void Rebuild(const AllCollectionCardsScroll::Cards& sortedCards, int selectedIndex);
  void Clear(bool isDeactivating);

  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  using Cells = std::vector<Ref<SceneObject>>;

  SceneObject& AddCell(SceneObject& prefab, Cells& active, Cells& cached);

  Ref<CardPlaceholder> _placeholderPrefab;
  Ref<NonSelectableCollectionCard> _cardPrefab;
  Ref<SceneObject> _parent;  // of the cells that are not in use
  int _numVisibleCards = 5;

  Cells _activePlaceholders, _cachedPlaceholders, _activeCards, _cachedCards;
};

// Shows one card large. A sideways swipe leads to its neighbour.
class CardsViewManager : public Component, public DragHandler {
 public:
  void Init(AllCollectionCardsScroll::Filters filter, AllCollectionCardsScroll::Cards cards,
            const CollectionCardPtr& tapped);
  void Scroll(bool right);
  void Repaint();

  void OnBeginDrag(PointerEvent&) override {}
  void OnDrag(PointerEvent&) override {}
  void OnEndDrag(PointerEvent& event) override;
  static void Describe(FieldTable& table);

 private:
  Ref<CardsViewCardsList> _cardsViewList;
  Ref<NonSelectableCollectionCard> _centerCard;
  float _swipeDelta = 0.5f;  // share of half the screen's width

  AllCollectionCardsScroll::Cards _allCards, _sortedCards;
  int _selectedCardIndex = 0;
};

class ViewNewCardsScreen : public SimpleScreen<ViewNewCardsScreen> {
 public:
  Ref<CardsViewManager> ViewManager() const { return _cardsViewManager; }
  static void Describe(FieldTable& table);

 private:
  Ref<CardsViewManager> _cardsViewManager;
};

}  // namespace zr
