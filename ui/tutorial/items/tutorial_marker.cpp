#include "ui/tutorial/items/tutorial_marker.h"

#include <algorithm>

#include "platform/canvas/canvas.h"
#include "platform/canvas/rectangle.h"
#include "platform/controls/button.h"
#include "platform/core/world_state.h"

namespace zr {

template struct Registered<TutorialMarker>;
template struct Registered<TutorialHintPlacer>;
template struct Registered<DynamicTutorialSkipButton>;

namespace {

struct ShownTutorialMarkers {
  std::vector<Ref<TutorialMarker>> all;
};

// How much of the markers lies under an area of the display, with some room for the finger at those that ask for a tap;
// square pixels.
float CoveredMarkerArea(const Rect& area, const SceneObject& hint, float roomForFinger) {
  float covered = 0;
  for (const Ref<TutorialMarker>& marker : TutorialMarker::Shown()) {
    if (marker->Object().IsChildOf(hint)) continue;
    const float room = marker->asksForTap ? roomForFinger : 0;
    const Rect marked = marker->Get<AnchoredRect>()->ScreenRect();
    const float width = std::min(area.Right(), marked.Right() + room) - std::max(area.x, marked.x - room);
    const float height = std::min(area.Top(), marked.Top() + room) - std::max(area.y, marked.y - room);
    covered += std::max(width, 0.0f) * std::max(height, 0.0f);
  }
  return covered;
}

}  // namespace

const std::vector<Ref<TutorialMarker>>& TutorialMarker::Shown() {
  return WorldState<ShownTutorialMarkers>().all;
}

Ref<TutorialMarker> TutorialMarker::TapTarget() {
  const auto found = std::ranges::find(Shown(), true, [](const auto& marker) { return marker->asksForTap; });
  return found == Shown().end() ? nullptr : *found;
}

void TutorialMarker::OnEnabled() { WorldState<ShownTutorialMarkers>().all.emplace_back(this); }

void TutorialMarker::OnDisabled() {
  std::erase_if(WorldState<ShownTutorialMarkers>().all,
                [this](const Ref<TutorialMarker>& marker) { return !marker || marker.Get() == this; });
}

void TutorialMarker::Describe(FieldTable& table) { table.Field("asksForTap", &TutorialMarker::asksForTap); }

void TutorialHintPlacer::OnLateFrame() {
  // In the order of preference: -1 is at the left or lower edge, 1 at the opposite one.
  constexpr float beyond = 1.3f;  // into the upper and lower margin, where nothing else is free
  constexpr Vec2 places[] = {{0, -1}, {0, 1}, {-1, -1},      {1, -1},      {-1, 1},      {1, 1},     {0, 0},
                             {-1, 0}, {1, 0}, {-1, -beyond}, {1, -beyond}, {-1, beyond}, {1, beyond}};
  constexpr Vec2 margin{30, 120};  // canvas units; the top bar stays free
  constexpr float roomForFinger = 36;

  AnchoredRect& hint = *Get<AnchoredRect>();
  const float scale = hint.NearestCanvas()->PixelsPerUnit();
  const Vec2 middle = hint.ParentRect()->ScreenRect().Center(), size = hint.Size() * scale;
  const Vec2 reach = (hint.ParentRect()->Size() - hint.Size()) / 2 - margin;
  const auto offsetOf = [&](Vec2 place) { return Vec2{place.x * reach.x, place.y * reach.y}; };
  hint.anchoredPosition = offsetOf(std::ranges::min(places, {}, [&](Vec2 place) {
    const Vec2 corner = middle + offsetOf(place) * scale - size / 2;
    return CoveredMarkerArea({corner.x, corner.y, size.x, size.y}, Object(), roomForFinger * scale);
  }));
}

void DynamicTutorialSkipButton::OnDestroyed() {
  if (_button) _button->onClick.RemoveAll();
}

void DynamicTutorialSkipButton::Describe(FieldTable& table) {
  table.Field("button", &DynamicTutorialSkipButton::_button);
}

}  // namespace zr
