/*
 * Builds the list of player levels anew whenever the screen is enabled and scrolls it to the
 * player's own. The screen copies a template row for each level from the second on; the row then
 * paints its title, how the level stands to the player's, and its rewards. Clear has to run before
 * Repaint, which only adds rows and would otherwise double them. Centring follows a frame later,
 * because new rows have no final position until the layout has run.
 */
#include "ui/screens/levels/level_progression_screen.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/scroll_view.h"
#include "platform/input/input.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/player_level_system.h"

namespace zr {

template struct Registered<LevelProgressionItem>;
template struct Registered<LevelProgressionScreen>;

// The index counts from 0, so 1 stands for level 2. The level has to be in the config, as its
// record is dereferenced below.
void LevelProgressionItem::Repaint(int levelIndex) {
  const int level = levelIndex + 1;
  _levelTitle->text = Format(Localize("Level {0:00}"), level);
  RepaintStanding(level);
  RepaintRewards(*PlayerLevelSystem::GetLevelInfoByLevel(level));
}

// There are four cases. For a player on level 5, row 4 is reached, 5 is current, 6 shows the
// experience still missing, and 7 says that 6 comes first.
void LevelProgressionItem::RepaintStanding(int level) {
  const int current = PlayerLevelSystem::CurrentLevel();
  const bool isNext = level == current + 1;
  // Kept because the screen asks for it after painting, to find the row to centre.
  _isCurrentLevel = level == current;
  SetActiveSafe(_levelDescription, !isNext);
  SetActiveSafe(_getMoreXpHolder, isNext);

  if (level <= current) {
    _levelDescription->text = Localize(_isCurrentLevel ? _currentLevelText : _reachedLevelText);
    _levelDescription->color = _isCurrentLevel ? _currentLevelColor : _reachedLevelColor;
  } else if (isNext) {
    // If the next level needs 500 and the player has 420, this shows 80.
    _getMoreXpLabel->text = std::to_string(PlayerLevelSystem::GetPlayerLevelInfo().next.experience -
                                           PlayerLevelSystem::CurrentExp());
  } else {
    std::string text;
    // Puts the level before this one in place of each percent sign: in the row of level 7 it
    // becomes 6.
    for (const char sign : Localize(_reachBeforeLevelText))
      text += sign == '%' ? std::to_string(level - 1) : std::string(1, sign);
    _levelDescription->text = text;
  }
}

void LevelProgressionItem::RepaintRewards(const schema::PlayerLevel& record) {
  _ticketsItem->Repaint(record);
  _carItem->Repaint(record);
  _goldItem->Repaint(record);
  _vaziruruItem->Repaint(record);
  SetActiveSafe(_eventsItem, LevelUnlocksEvents(record));

  // Runs after the rewards are painted, as only active ones take a place. With room for three on
  // top, five active items split into three above and two below.
  int placed = 0;
  for (const Ref<SceneObject>& item : _items)
    if (item->IsActive())
      item->SetParent(placed++ < _maxLayoutItemsCount ? _layoutTop : _layoutBottom, false);
}

void LevelProgressionItem::Describe(FieldTable& table) {
  using Self = LevelProgressionItem;
  table.Field("levelTitle", &Self::_levelTitle).Field("levelDescription", &Self::_levelDescription);
  table.Field("getMoreXpHolder", &Self::_getMoreXpHolder).Field("getMoreXpLabel", &Self::_getMoreXpLabel);
  table.Field("currentLevelText", &Self::_currentLevelText)
      .Field("reachedLevelText", &Self::_reachedLevelText);
  table.Field("reachBeforeLevelText", &Self::_reachBeforeLevelText);
  table.Field("currentLevelColor", &Self::_currentLevelColor)
      .Field("reachedLevelColor", &Self::_reachedLevelColor);
  table.Field("maxLayoutItemsCount", &Self::_maxLayoutItemsCount);
  table.Field("layoutTop", &Self::_layoutTop).Field("layoutBottom", &Self::_layoutBottom);
  table.Field("ticketsItem", &Self::_ticketsItem)
      .Field("tierItem", &Self::_tierItem)
      .Field("carItem", &Self::_carItem);
  table.Field("goldItem", &Self::_goldItem).Field("vaziruruItem", &Self::_vaziruruItem);
  table.Field("eventsItem", &Self::_eventsItem).Field("items", &Self::_items);
}

void LevelProgressionScreen::OnEnabled() {
  Clear();
  Repaint();
}

void LevelProgressionScreen::Clear() { DestroyAndClear(_items); }

void LevelProgressionScreen::Repaint() {
  const auto& levels = *RemotePrefabsManager::Prefabs().playerLevels;
  // Takes the last record's number as the highest, so the config has to list the levels in
  // ascending order.
  const int highest = levels.empty() ? 0 : *levels.back()->number;

  Ref<AnchoredRect> current;
  // Level 1 gets no row: a highest level of 10 gives the rows 2 to 10. For a player on level 1,
  // current therefore stays empty.
  for (int i = 1; i < highest; ++i) {
    const Ref<LevelProgressionItem> row = _items.emplace_back(Copy(_item, _item->Object().Parent()));
    SetActiveSafe(row, true);
    row->Repaint(i);
    if (row->IsCurretnLevel()) current = row->Get<AnchoredRect>();
  }
  CoroutineStarter::InvokeAfterFrames(this, 1, [this, current] { CenterOn(current); });
}

void LevelProgressionScreen::CenterOn(Ref<AnchoredRect> target) {
  constexpr float rowWidthsPerAspect = 0.65f;  // by which the row stands from the left edge
  // Without a row for the current level the list stays where it is.
  if (!target) return;

  // Both positions are brought into the scroll view's own space, so their distance is in its
  // units.
  const Matrix toView = _scrollRect->Object().WorldToLocal();
  const float distance =
      toView.Point(_layout->Object().Position()).x - toView.Point(target->Object().Position()).x;
  const float aspect = float(Screen::Width()) / float(Screen::Height());
  // The wider the screen, the further the row stands from the left edge: at 16:9 a row 200 wide
  // gets 200 * 0.65 * 1.78, about 231.
  _layout->anchoredPosition.x = _item->Get<AnchoredRect>()->Size().x * rowWidthsPerAspect * aspect + distance;
}

void LevelProgressionScreen::Describe(FieldTable& table) {
  using Self = LevelProgressionScreen;
  BaseScreen::Describe(table);
  table.Field("item", &Self::_item).Field("scrollRect", &Self::_scrollRect).Field("layout", &Self::_layout);
}

}  // namespace zr
