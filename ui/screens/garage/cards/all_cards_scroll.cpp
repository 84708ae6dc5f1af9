/*
 * Turns a flat list of cards into the cells of a sideways looping list, grouped by tier or by
 * rarity. Rebuild stores the cards, groups them into a map by key, and flattens the map into
 * separators and two-row columns. The loop list then asks for the width and data of each cell, and
 * CardColumnItem paints it as one or the other. The filter of the last rebuild is kept in the
 * world state, where the card viewer finds it to put its cards in a matching order.
 */
#include "ui/screens/garage/cards/all_cards_scroll.h"

#include "foundation/localization/localization.h"
#include "foundation/maths/math_utils.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "platform/controls/scroll_view.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/types/collections.h"
#include "ui/screens/garage/cards/collections_hub.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<AllCollectionCardsScroll>;
template struct Registered<AllCollectionGroupSeparator>;
template struct Registered<CardColumnItem>;

namespace {

struct LastCardsFilter {
  AllCollectionCardsScroll::Filters filter = AllCollectionCardsScroll::Filters::Tier;
};

// The key is both the place of the group in the ordered map and the index of its colour, so a key
// without a colour drops the card with a log entry. Each card writes the group's name and colour
// again, which changes nothing as they depend on the key alone.
void AddToGroup(AllCollectionCardsScroll::Groups& groups, const CollectionCardPtr& card,
                std::string_view keyName, int key, const std::vector<Color>& colors,
                const std::string& name) {
  if (key < 0 || key >= int(colors.size()))
    return LogError("Wrong {0} ({1}) for card {2}. Skipping", keyName, key, *card->baseCard->id);
  AllCollectionCardsScroll::CardsGroup& group = groups[key];
  group.GroupCards.push_back(card);
  group.GroupName = name;
  group.GroupColor = colors[size_t(key)];
}

}  // namespace

void RefillFromStart(LoopScrollList& list, size_t count) {
  list.totalCount = int(count);
  // The content goes back to its start before the refill, since the old scroll offset belongs to
  // the former cells.
  list.Get<ScrollView>()->content->anchoredPosition.x = 0;
  list.RefillCells();
}

AllCollectionCardsScroll::Filters AllCollectionCardsScroll::CurrentFilter() {
  return WorldState<LastCardsFilter>().filter;
}

void AllCollectionCardsScroll::Rebuild(Filters filter, Cards cards) {
  WorldState<LastCardsFilter>().filter = filter;
  _cards = std::move(cards);
  // The columns must be ready before the refill, because the list's cells read their data and
  // widths from them.
  FillCardColumnsList(filter);
  RefillFromStart(*_loopScrollRect, _cardColumnsList.size());
}

void AllCollectionCardsScroll::FillCardColumnsList(Filters filter) {
  // The reference points to the heap object held by the shared pointer, so it stays valid when the
  // vector grows.
  const auto add = [this](float width) -> CollectionColumnData& {
    CollectionColumnData& cell = *_cardColumnsList.emplace_back(std::make_shared<CollectionColumnData>());
    cell.Width = width;
    return cell;
  };
  _cardColumnsList.clear();
  for (const auto& [key, group] : SortGroups(filter)) {
    CollectionColumnData& separator = add(_separatorWidth);
    separator.IsSeparator = true;
    separator.GroupName = group.GroupName;
    separator.SeparatorColor = group.GroupColor;
    // Cards fill the columns from top to bottom, then sideways. Five cards give tops 0, 2 and 4,
    // and the third column has no bottom card.
    for (int top = 0; top < int(group.GroupCards.size()); top += 2) {
      CollectionColumnData& column = add(_cardWidth);
      column.TopCard = At(group.GroupCards, top);
      column.BottomCard = At(group.GroupCards, top + 1);
    }
  }
}

AllCollectionCardsScroll::Groups AllCollectionCardsScroll::SortGroups(Filters filter) const {
  return filter == Filters::Rarity ? GetCardGroupsByRarity(_cards) : GetCardGroupsByTier();
}

AllCollectionCardsScroll::Groups AllCollectionCardsScroll::GetCardGroupsByTier() const {
  Groups groups;
  // Tiers count from zero in the data and from one on the screen, so tier 0 is titled with 1.
  for (const CollectionCardPtr& card : _cards)
    AddToGroup(groups, card, "tier", int(card->tier), GameplaySettings::ColorSettings().tierColors,
               Format(Localize(_tierText), int(card->tier) + 1));
  return groups;
}

AllCollectionCardsScroll::Groups AllCollectionCardsScroll::GetCardGroupsByRarity(const Cards& cards) {
  Groups groups;
  for (const CollectionCardPtr& card : cards)
    AddToGroup(groups, card, "rarity", int(*card->baseCard->rarity),
               GameplaySettings::ColorSettings().cardRarityColors, ToText(*card->baseCard->rarity));
  return groups;
}

void AllCollectionCardsScroll::Describe(FieldTable& table) {
  using T = AllCollectionCardsScroll;
  table.Field("tierText", &T::_tierText).Field("loopScrollRect", &T::_loopScrollRect);
  table.Field("separatorWidth", &T::_separatorWidth).Field("cardWidth", &T::_cardWidth);
}

void AllCollectionGroupSeparator::Repaint(const std::string& groupName, const Color& color) {
  _label->text = Localize(groupName);
  // A back whose grey value is above one half gets the dark label colour, others the bright one,
  // to keep the text readable.
  _label->color = ToGrayscale(color).r > 0.5f ? _darkColor : _brightColor;
  _back->color = _line->color = color;
}

void AllCollectionGroupSeparator::Describe(FieldTable& table) {
  using T = AllCollectionGroupSeparator;
  table.Field("label", &T::_label).Field("back", &T::_back).Field("line", &T::_line);
  table.Field("brightColor", &T::_brightColor).Field("darkColor", &T::_darkColor);
}

void CardColumnItem::ScrollCellIndex(const LoopScrollData<CollectionColumnPtr>& cell) {
  if (!cell.data) return LogError("Column data is null!");
  const CollectionColumnData& column = *cell.data;
  // Cells are reused for both kinds of data, so each fill has to switch one part on and the other
  // off.
  _cardColumn->SetActive(!column.IsSeparator);
  SetActiveSafe(_separator, column.IsSeparator);
  if (column.IsSeparator) return _separator->Repaint(column.GroupName, column.SeparatorColor);
  if (!column.TopCard && !column.BottomCard) LogError("Both cards are null in CardColumnItem!");
  for (const auto& [view, card] :
       {std::pair(_bottomCard, column.BottomCard), std::pair(_topCard, column.TopCard)}) {
    SetActiveSafe(view, bool(card));
    // No container is passed and ShowCount isn't set, so the number held stays hidden.
    // AllCardsScreen keeps a card in colour if the player once had it.
    if (card) view->Repaint(card, AllCollectionCardsListItem::AllCardsScreen, {});
  }
}

void CardColumnItem::Describe(FieldTable& table) {
  using T = CardColumnItem;
  table.Field("separator", &T::_separator).Field("cardColumn", &T::_cardColumn);
  table.Field("topCard", &T::_topCard).Field("bottomCard", &T::_bottomCard);
}

}  // namespace zr
