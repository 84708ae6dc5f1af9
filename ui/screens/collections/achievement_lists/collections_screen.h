#pragma once

#include <any>
#include <vector>

#include "ui/framework/screens/base_screen.h"
#include "ui/screens/collections/achievement_lists/achievement_list_item.h"
#include "ui/screens/garage/cards/all_cards_scroll.h"

namespace zr {

class FleetToggle;

// The older collections screen, which no menu leads to. It opens on the chains of achievements, or on all cards when
// the player comes back from looking at one.
class CollectionsScreen : public SimpleScreen<CollectionsScreen> {
 public:
  enum class TabFilters { Achievements, Collections };

  void SelectView();  // unless it is the one drawn last
  void RepaintCards();
  void RepaintAchievements();
  void OnCardToggle(bool isOn, const std::any& data);
  void OnTabToggle(bool, const std::any&) {}  // The view changes only with the next showing.
  void SelectCard(const CollectionCardPtr& card);

  void OnShow() override;

  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  std::vector<Ref<FleetToggle>> _cardFilters, _tabFilters;
  std::vector<AllCollectionCardsScroll::Filters> _filterTypes;  // of each of those toggles
  std::vector<TabFilters> _tabFilterTypes;
  Ref<AllCollectionCardsScroll> _cardsListScroll;
  Ref<SceneObject> _collectionsBackground, _bottomButtons, _achievementListHolder;
  Ref<AchievementListItem> _achievementListItem;
  Ref<ScrollView> _achievementsScroll;

  // --- state ---
  std::vector<Ref<AchievementListItem>> _achievementItemsPool;
  ChainAchievements _list;
  bool _sort = false;  // The order is taken at each showing and kept until the next.
  int _currentSelection = -1;
  bool _returnToCollections = false;
};

}  // namespace zr
