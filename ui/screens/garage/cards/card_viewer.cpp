/*
 * Shows a chosen card large above a strip of its neighbours and moves along the cards by swipes.
 * CardsViewManager owns the sorted cards and the selected index, and each change of the index goes
 * through its Repaint, which rebuilds the strip and the large card. CardsViewCardsList builds the
 * strip from pooled cells that wander between an active and a cached list.
 */
#include "ui/screens/garage/cards/card_viewer.h"

#include "platform/input/input.h"
#include "schema/types/collections.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<CardPlaceholder>;
template struct Registered<CardsViewCardsList>;
template struct Registered<CardsViewManager>;
template struct Registered<ViewNewCardsScreen>;

void CardsViewCardsList::Rebuild(const AllCollectionCardsScroll::Cards& sortedCards, int selectedIndex) {
  // The cells of the last strip return to the cache first, so that this one can take them again.
  Clear(false);
  // With 5 visible cells the half is 2, so index 0 asks for -2 to 2: two placeholders, then three
  // cards. An even setting shows one cell more, as 4 also gives 5.
  const int half = _numVisibleCards / 2;
  for (int i = selectedIndex - half; i <= selectedIndex + half; i++) {
    if (const CollectionCardPtr card = At(sortedCards, i))
      AddCell(_cardPrefab->Object(), _activeCards, _cachedCards)
          .Get<NonSelectableCollectionCard>()
          ->Repaint(card);
    else
      AddCell(_placeholderPrefab->Object(), _activePlaceholders, _cachedPlaceholders);
  }
}

SceneObject& CardsViewCardsList::AddCell(SceneObject& prefab, Cells& active, Cells& cached) {
  // A copy is made only when the cache is empty, so the pool grows to the largest number of cells
  // used at once.
  if (cached.empty()) cached.push_back(Copy(Ref<SceneObject>(prefab), _parent));
  SceneObject& cell = *active.emplace_back(cached.back());
  cached.pop_back();
  cell.SetParent(Object(), false);
  cell.SetActive(true);
  return cell;
}

void CardsViewCardsList::Clear(bool isDeactivating) {
  const auto putAway = [&](Cells& active, Cells& cached) {
    for (const Ref<SceneObject>& cell : std::exchange(active, {})) {
      if (!cell) continue;
      cell->SetActive(false);
      // While the strip is being destroyed the cells are only put into the cache, without moving
      // them to another parent.
      if (!isDeactivating) cell->SetParent(_parent, false);
      cached.push_back(cell);
    }
  };
  putAway(_activePlaceholders, _cachedPlaceholders);
  putAway(_activeCards, _cachedCards);
}

void CardsViewCardsList::OnDestroyed() {
  // This gathers the active cells into the caches, so the loop below reaches both kinds.
  Clear(true);
  for (const Cells& cached : {_cachedPlaceholders, _cachedCards})
    for (const Ref<SceneObject>& cell : cached)
      if (cell) Destroy(cell);
}

void CardsViewCardsList::Describe(FieldTable& table) {
  using T = CardsViewCardsList;
  table.Field("placeholderPrefab", &T::_placeholderPrefab).Field("cardPrefab", &T::_cardPrefab);
  table.Field("parent", &T::_parent).Field("numVisibleCards", &T::_numVisibleCards);
}

// A tapped card that the grouping leaves out selects the first one.
void CardsViewManager::Init(AllCollectionCardsScroll::Filters filter, AllCollectionCardsScroll::Cards cards,
                            const CollectionCardPtr& tapped) {
  _allCards = std::move(cards);
  _sortedCards.clear();
  if (filter == AllCollectionCardsScroll::Filters::Rarity) {
    for (const auto& [rarity, group] : AllCollectionCardsScroll::GetCardGroupsByRarity(_allCards))
      _sortedCards.insert(_sortedCards.end(), group.GroupCards.begin(), group.GroupCards.end());
  } else {
    _sortedCards = _allCards;
    // A stable sort keeps the given order within a tier, just as the groups of the list of all
    // cards do.
    std::ranges::stable_sort(_sortedCards, {}, [](const CollectionCardPtr& card) { return card->tier; });
  }
  _selectedCardIndex = 0;
  // Cards are matched by id, not by pointer, so another object for the same card is found as well.
  for (size_t i = 0; i < _sortedCards.size(); i++)
    if (*_sortedCards[i]->baseCard->id == *tapped->baseCard->id) _selectedCardIndex = int(i);
  SetActiveSafe(_centerCard, !_sortedCards.empty());
  Repaint();
}

void CardsViewManager::Scroll(bool right) {
  const int next = _selectedCardIndex + (right ? 1 : -1);
  // At either end there is no next card, and the selection stays where it is.
  if (At(_sortedCards, next)) _selectedCardIndex = next;
  Repaint();
}

void CardsViewManager::Repaint() {
  _cardsViewList->Rebuild(_sortedCards, _selectedCardIndex);
  const CollectionCardPtr card = At(_sortedCards, _selectedCardIndex);
  if (!card) return;
  _centerCard->Repaint(card);
  // Being shown large is what makes a card count as seen.
  card->isNew = false;
}

void CardsViewManager::OnEndDrag(PointerEvent& event) {
  // A drag from 800 to 200 on a screen 1000 wide gives 2 * 600 / 1000 = 1.2. It passes the default
  // threshold of 0.5, which is a quarter of the width, and being positive it leads to the next
  // card.
  const float halfWidths = 2 * (event.pressPosition.x - event.position.x) / float(Screen::Width());
  if (std::fabs(halfWidths) >= _swipeDelta) Scroll(halfWidths > 0);
}

void CardsViewManager::Describe(FieldTable& table) {
  using T = CardsViewManager;
  table.Field("cardsViewList", &T::_cardsViewList)
      .Field("centerCard", &T::_centerCard)
      .Field("swipeDelta", &T::_swipeDelta);
}

void ViewNewCardsScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("cardsViewManager", &ViewNewCardsScreen::_cardsViewManager);
}

}  // namespace zr
