/*
 * Shows one of two views, the rows of achievements or the list of cards, and hides the other's
 * holder or background. OnShow picks the tab, wires the toggles and lets SelectView paint. The
 * card filter and the tab live in a WorldState struct that the methods share, so a card toggle
 * writes the filter there and RepaintCards reads it back. SelectCard opens the viewer with the
 * same filter and cards and leaves a flag for the next OnShow.
 */
#include "ui/screens/collections/achievement_lists/collections_screen.h"

#include "platform/core/world_state.h"
#include "ui/screens/garage/cards/card_viewer.h"
#include "ui/widgets/controls/fleet_toggle.h"

namespace zr {

template struct Registered<CollectionsScreen>;

namespace {

// OnShow overwrites the tab, but takes the filter as it stands, so the toggle of the last picked
// filter is the one switched on.
struct CardsAndChainsSelection {
  AllCollectionCardsScroll::Filters selectedCardFilter = AllCollectionCardsScroll::Filters::Tier;
  CollectionsScreen::TabFilters selectedTab = CollectionsScreen::TabFilters::Achievements;
};

}  // namespace

void CollectionsScreen::OnShow() {
  CardsAndChainsSelection& selection = WorldState<CardsAndChainsSelection>();
  _achievementsScroll->content->anchoredPosition.y = 0;
  _sort = true;

  // Generic, because the two sets of toggles carry different enum types. Removing the handler
  // first keeps one subscription per toggle however often the screen is shown. at() throws when
  // there are fewer values than toggles.
  const auto connect = [this](const std::vector<Ref<FleetToggle>>& toggles, const auto& values, auto handler,
                              auto selected) {
    for (size_t i = 0; i < toggles.size(); i++) {
      toggles[i]->OnToggle.Remove(this, handler);
      toggles[i]->OnToggle.Add(this, handler);
      toggles[i]->ToggleData = values.at(i);
      toggles[i]->SetIsOn(values[i] == selected);
    }
  };
  // Entry 0 is the tab for an ordinary showing and entry 1 the one for the way back from a card,
  // so the setting needs both, in that order.
  selection.selectedTab = _tabFilterTypes.at(_returnToCollections ? 1 : 0);
  connect(_cardFilters, _filterTypes, &CollectionsScreen::OnCardToggle, selection.selectedCardFilter);
  connect(_tabFilters, _tabFilterTypes, &CollectionsScreen::OnTabToggle, selection.selectedTab);

  // No tab has the value -1, so SelectView can't return early and paints even the tab that was
  // drawn last.
  _currentSelection = -1;
  SelectView();
  _returnToCollections = false;
}

void CollectionsScreen::SelectView() {
  const TabFilters tab = WorldState<CardsAndChainsSelection>().selectedTab;
  if (int(tab) == _currentSelection) return;
  _achievementListHolder->SetActive(tab != TabFilters::Collections);
  _collectionsBackground->SetActive(tab == TabFilters::Collections);
  if (tab == TabFilters::Collections) {
    RepaintCards();
    _cardsListScroll->Show();
  } else {
    RepaintAchievements();
  }
  _currentSelection = int(tab);
}

void CollectionsScreen::RepaintCards() {
  _cardsListScroll->Rebuild(WorldState<CardsAndChainsSelection>().selectedCardFilter,
                            CardCollectionManager::Instance()->CardsList());
}

void CollectionsScreen::OnCardToggle(bool, const std::any& data) {
  // The cast throws for any other type, so toggles with this handler must carry a Filters value,
  // as OnShow gives them.
  WorldState<CardsAndChainsSelection>().selectedCardFilter =
      std::any_cast<AllCollectionCardsScroll::Filters>(data);
  RepaintCards();
}

void CollectionsScreen::RepaintAchievements() {
  // Clears the flag as it reads it, so a repaint through the callback below reuses _list and the
  // rows keep their places.
  if (std::exchange(_sort, false)) _list = ActiveAchievementsReachedFirst();
  RebuildAchievementRows(_achievementItemsPool, _achievementListItem, _list, this,
                         [this] { RepaintAchievements(); });
}

void CollectionsScreen::SelectCard(const CollectionCardPtr& card) {
  ViewNewCardsScreen::Open()->ViewManager()->Init(WorldState<CardsAndChainsSelection>().selectedCardFilter,
                                                  CardCollectionManager::Instance()->CardsList(), card);
  _returnToCollections = true;
}

void CollectionsScreen::Describe(FieldTable& table) {
  using T = CollectionsScreen;
  BaseScreen::Describe(table);
  table.Field("cardFilters", &T::_cardFilters).Field("tabFilters", &T::_tabFilters);
  table.Field("cardsListScroll", &T::_cardsListScroll).Field("filterTypes", &T::_filterTypes);
  table.Field("tabFilterTypes", &T::_tabFilterTypes);
  table.Field("collectionsBackground", &T::_collectionsBackground);
  table.Field("bottomButtons", &T::_bottomButtons);
  table.Field("achievementListHolder", &T::_achievementListHolder);
  table.Field("achievementListItem", &T::_achievementListItem);
  table.Field("achievementsScroll", &T::_achievementsScroll);
}

}  // namespace zr
