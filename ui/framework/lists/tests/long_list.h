/*
 * Supplies a ready-made list of a thousand entries on a sheet of its own. OpenLongList fills the
 * scroll controller with shared entries, and a row takes its texts from whichever entry it is
 * given in Repaint, so one row can serve many places.
 */
#pragma once

#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "ui/examples/sheet.h"
#include "ui/framework/lists/ui_scroll_controller.h"

namespace zr {

struct LongListEntry : UIScrollItemData {
  int place = 0;
};

struct LongListRow : Component, IUIScrollItem {
  Ref<Label> place, player;

  void Repaint(const UIScrollItemData& data) override {
    // The cast to a reference throws if the list holds another kind of entry.
    const int shown = dynamic_cast<const LongListEntry&>(data).place;
    place->text = Format("{0}", shown);
    // Spreads the numbers without chance, so runs are alike: place 1 gives 7919 and place 2 gives
    // 5831.
    player->text = Format("Player {0}", 7919 * shown % 10007);
  }
  Component& ItemComponent() override { return *this; }
  static void Describe(FieldTable& table) {
    table.Field("place", &LongListRow::place).Field("player", &LongListRow::player);
  }
};
template struct Registered<LongListRow>;

// A leaderboard of a thousand players, for the tests and the benchmark of long lists.
inline UIScrollController& OpenLongList() {
  const Ref<BaseScreen> sheet = OpenSheet(
      R"(  scroll at=center size=1200,560 +UIScrollController useLayoutElement=true minHoldersCount=8 autoScrollAnchor=-0.5
    row @itemPrefab card h=112 wide pad=30,0 hidden +LongListRow
      text @place number w=140 nowrap
      text @player wide align=left nowrap
)");
  UIScrollController& list = *sheet->Object().GetInChildren<UIScrollController>();
  std::vector<UIScrollController::Entry> entries;
  // Places start at 1, so the entry at index 0 shows place 1.
  for (int place = 1; place <= 1000; ++place) {
    auto entry = std::make_shared<LongListEntry>();
    entry->place = place;
    entries.push_back(std::move(entry));
  }
  list.AddRange(entries);
  return list;
}

}  // namespace zr
