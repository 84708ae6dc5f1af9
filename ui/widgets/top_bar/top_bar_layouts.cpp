/*
 * Chooses which set of objects the top bar shows and swaps the sets behind a slide.
 * LayoutForScreens derives a layout from the open screens, and SelectLayout compares it with the
 * one in world state, which is shared by the bars. A change either takes effect at once or moves
 * the bar to _hideHeight, calls ShowContent there and slides it back to 0.
 */
#include "ui/widgets/top_bar/top_bar_layouts.h"

#include <algorithm>
#include <utility>

#include "foundation/objects/object_extensions.h"
#include "meta/campaign/active_campaign_chapter.h"
#include "meta/challenges/daily_challenge_table.h"
#include "meta/events/active_game_event.h"
#include "platform/canvas/rectangle.h"
#include "ui/framework/screens/menu_selection.h"
#include "ui/framework/screens/screens_by_name.h"

namespace zr {

template struct Registered<TopBarLayoutSwitch>;

namespace {

struct CurrentTopBarLayout {
  TopBarLayouts layout = TopBarLayouts::None;
};

// The event is asked first, and a recommended class is enough for a yes. An event with neither a
// recommendation nor limitations falls through to the chapter and then to the daily race.
bool SelectedRaceAsksForCar() {
  const MenuSelection selected = MenuSelection::Current().OfHighestPage();
  if (const GameEventPtr& event = selected.gameEvent) {
    if (event->ClassRecommendation() != schema::CarClass::None) return true;
    // The first limitation decides alone, and its no is final too: the chapter and the daily race
    // are not asked after it.
    if (!event->CarLimitations().empty()) return event->CarLimitations().front().IsHaveLimitations();
  }
  if (selected.campaignChapter) return selected.campaignChapter->CarLimitation().IsHaveLimitations();
  return selected.dailyChallengeRace && selected.dailyChallengeRace->carLimitation.IsHaveLimitations();
}

}  // namespace

// The first match wins, so the order matters. The shop counts anywhere in the stack, so a car list
// above it still gets the Shop layout. A car list whose race asks for no car goes on to the later
// tests.
TopBarLayouts TopBarLayoutSwitch::LayoutForScreens() {
  if (ScreensByName::InStack("ShopScreenWithTabs")) return TopBarLayouts::Shop;
  if (ScreensByName::IsTop("CarListScreen") && SelectedRaceAsksForCar())
    return TopBarLayouts::RequiredAndRecommendedCar;
  if (ScreensByName::IsActive("DailyChallengeScreen")) return TopBarLayouts::DailyChallenges;
  if (ScreensByName::IsActive("WeeklyChallengeScreen")) return TopBarLayouts::WeeklyChallenges;
  if (ScreensByName::IsActive("CampaignChapterScreen")) return TopBarLayouts::CampaignMap;
  return TopBarLayouts::Default;
}

TopBarLayouts TopBarLayoutSwitch::CurrentLayout() { return WorldState<CurrentTopBarLayout>().layout; }

// The layout outlives the bar, so a new bar has to catch up with it.
void TopBarLayoutSwitch::OnCreated() {
  if (CurrentLayout() != TopBarLayouts::None && !_slide.IsRunning()) ShowContent(CurrentLayout());
}

void TopBarLayoutSwitch::SelectLayout(TopBarLayouts layout) {
  // The new value is stored before the comparison, so repeated calls with the same layout leave a
  // running slide alone.
  const TopBarLayouts before = std::exchange(WorldState<CurrentTopBarLayout>().layout, layout);
  if (before == layout) return;
  // An earlier slide would otherwise end by showing its own, older layout.
  _slide.Kill();
  // Nothing changes for a player who has just arrived, and the usual bar is back together with the page that it is for.
  if (before == TopBarLayouts::None || layout == TopBarLayouts::Default) {
    // The killed slide may have left the bar halfway up.
    Get<AnchoredRect>()->anchoredPosition = {};
    return ShowContent(layout);
  }
  const Ref<BaseScreen> previous = ScreenController::Instance().TransitionData().previous;
  // If the previous screen was no popup and had its bar hidden, there is nothing to slide out. The
  // bar then starts at _hideHeight. With the default settings the change takes 0.5 + 0 + 0.25 =
  // 0.75 seconds instead of 1 + 0.25 + 0.25 = 1.5.
  const bool skipHide =
      previous && !previous->GetWidgetsSetting().TopInfoSettings.IsVisible() && !previous->IsPopUp();
  if (skipHide) Get<AnchoredRect>()->anchoredPosition = {0, _hideHeight};

  _slide = Slide(_hideHeight, skipHide ? 0 : _hideDuration, _hideEase);
  _slide.SetDelay(skipHide ? _effectDelayIfSkipHide : _effectDelay).OnComplete([this, layout] {
    ShowContent(layout);
    // Kept in _slide as well, so that the next SelectLayout can stop the way back too.
    _slide = Slide(0, _showDuration, _showEase);
  });
}

Tween TopBarLayoutSwitch::Slide(float height, float seconds, Ease ease) {
  // Starting from the present height lets a slide that follows a killed one go on without a jump.
  const Ref<AnchoredRect> rect = Get<AnchoredRect>();
  return Tween::Run(this, rect->anchoredPosition.y, height, seconds,
                    [rect](float y) { rect->anchoredPosition.y = y; })
      .SetEase(ease);
}

void TopBarLayoutSwitch::ShowContent(TopBarLayouts layout) {
  // All has to come first: its pass switches its items off, and the second pass switches on those
  // of the layout. For Shop, an item listed under both ends up active. A layout without an entry
  // leaves the items of All hidden.
  for (const TopBarLayouts wanted : {TopBarLayouts::All, layout})
    if (const auto entry = std::ranges::find(_layouts, wanted, &TopBarLayoutItems::layout);
        entry != _layouts.end())
      SetActiveSafe(entry->items, wanted == layout);
}

void TopBarLayoutSwitch::TopBarLayoutItems::Describe(FieldTable& table) {
  table.Field("layout", &TopBarLayoutItems::layout);
  table.Field("items", &TopBarLayoutItems::items);
}

void TopBarLayoutSwitch::Describe(FieldTable& table) {
  table.Field("layouts", &TopBarLayoutSwitch::_layouts);
  table.Field("hideDuration", &TopBarLayoutSwitch::_hideDuration);
  table.Field("showDuration", &TopBarLayoutSwitch::_showDuration);
  table.Field("hideEase", &TopBarLayoutSwitch::_hideEase);
  table.Field("showEase", &TopBarLayoutSwitch::_showEase);
  table.Field("effectDelay", &TopBarLayoutSwitch::_effectDelay);
  table.Field("effectDelayIfSkipHide", &TopBarLayoutSwitch::_effectDelayIfSkipHide);
  table.Field("hideHeight", &TopBarLayoutSwitch::_hideHeight);
}

}  // namespace zr
