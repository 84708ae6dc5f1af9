#pragma once

#include <map>

#include "foundation/containers/lists.h"
#include "ui/framework/lists/loop_scroll.h"
#include "ui/screens/garage/cards/collection_card.h"

namespace zr {

// One cell of the list of all cards: a column of one or two cards, or the separator that opens a group.
struct CollectionColumnData {
  CollectionCardPtr TopCard, BottomCard;
  bool IsSeparator = false;
  std::string GroupName;
  Color SeparatorColor;
  float Width = 22;  // canvas units
};
using CollectionColumnPtr = std::shared_ptr<CollectionColumnData>;

// Every collection card in one sideways list, grouped by tier or by rarity.
class AllCollectionCardsScroll : public LoopScrollDataProviderOf<CollectionColumnPtr> {
 public:
  enum class Filters { Tier, Rarity, Class, Level };  // The last two group by tier as well.
  using Cards = std::vector<CollectionCardPtr>;
  struct CardsGroup {
    Cards GroupCards;
    std::string GroupName;
    Color GroupColor;
  };
  using Groups = std::map<int, CardsGroup>;

  static Filters CurrentFilter();  // of the last rebuild of any such list

  void Rebuild(Filters filter, Cards cards);
  void Repaint() { _loopScrollRect->RefillCells(); }
  void Show() {}
  void FillCardColumnsList(Filters filter);
  Groups SortGroups(Filters filter) const;
  Groups GetCardGroupsByTier() const;
  static Groups GetCardGroupsByRarity(const Cards& cards);

  bool IsWidthProvider() const override { return true; }
  CollectionColumnPtr GetData(int index) override { return At(_cardColumnsList, index); }
  float GetWidth(int index) const override { return _cardColumnsList.at(size_t(index))->Width; }
  static void Describe(FieldTable& table);

 private:
  std::string _tierText = "Tier {0}";
  Ref<LoopScrollList> _loopScrollRect;
  float _separatorWidth = 90, _cardWidth = 290;  // canvas units

  Cards _cards;
  std::vector<CollectionColumnPtr> _cardColumnsList;
};

class AllCollectionGroupSeparator : public Component {
 public:
  void Repaint(const std::string& groupName, const Color& color);
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _label;
  Ref<Image> _back, _line;
  Color _brightColor, _darkColor;  // of the label, on a dark and on a bright back
};

class CardColumnItem : public LoopScrollItemOf<CollectionColumnPtr> {
 public:
  using LoopScrollItemOf::ScrollCellIndex;
  void ScrollCellIndex(const LoopScrollData<CollectionColumnPtr>& cell) override;
  static void Describe(FieldTable& table);

 private:
  Ref<AllCollectionGroupSeparator> _separator;
  Ref<SceneObject> _cardColumn;
  Ref<AllCollectionCardsListItem> _topCard, _bottomCard;
};

// Shows the list's cells from its first one on.
void RefillFromStart(LoopScrollList& list, size_t count);

}  // namespace zr
