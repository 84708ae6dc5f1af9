/*
 * Gives buttons their action, scrolls a list to an item and opens links that are tapped in labels.
 * CenterOn takes its positions from GetScrollCenterPosition and then moves the content over
 * several frames, while UILink passes the address under the finger to OpenWebView. The helpers
 * keep no state of their own between calls.
 */
#include "ui/framework/rewards/ui_helper.h"

#include <algorithm>

#include "foundation/text/text.h"
#include "platform/animation/tween.h"
#include "platform/canvas/rectangle.h"
#include "platform/core/log.h"
#include "ui/framework/popups/web_view_screen.h"

namespace zr {

template struct Registered<UILink>;
template struct Registered<UIIP>;

// RemoveAll comes first and also drops listeners that other code added. The button must exist; the
// overload for lists skips empty entries.
void UIHelper::SetAction(Ref<Button> button, const Living* owner, std::function<void()> action) {
  button->onClick.RemoveAll();
  button->onClick.Add(owner, std::move(action));
}

// The action is copied for each button, so values captured by copy aren't shared between them.
void UIHelper::SetAction(const std::vector<Ref<Button>>& buttons, const Living* owner,
                         const std::function<void()>& action) {
  for (const Ref<Button>& button : buttons)
    if (button) SetAction(button, owner, action);
}

Vec2 UIHelper::GetScrollCenterPosition(Ref<AnchoredRect> item, Ref<ScrollView> scroll, float anchor,
                                       bool isHorizontal, Vec2 shift, bool clampToContent) {
  if (!scroll) return {};
  AnchoredRect& content = *scroll->content;
  content.Place();
  // Both positions are taken into the view's local space, so that their difference can be added to
  // sizes whatever the scale of the canvas.
  const Matrix toView = scroll->Object().WorldToLocal();
  const Vec2 view = scroll->Get<AnchoredRect>()->Size(), size = content.Size();
  const Vec3 place = toView.Point(content.Object().Position());
  if (item) item->Place();
  // Without an item the distance is zero, which leaves the start position plus the shift.
  const Vec3 target = item ? toView.Point(item->Object().Position()) : place;
  auto along = [&](float viewSize, float contentSize, float way, float moved) {
    // With a view of 400, content of 1000 and anchor 0.5, start is -200 and limit -800. An item
    // 300 further along gives -500; one at 900 gives -1100, clamped to -800. Content of 300 puts
    // limit at -100, above start, hence the min and max.
    float start = -viewSize * anchor, limit = Sign(start) * (contentSize - viewSize) + start;
    float position = start + way + moved;
    return clampToContent ? Clamp(position, std::min(start, limit), std::max(start, limit)) : position;
  };
  const Vec2 now = content.anchoredPosition;
  return isHorizontal ? Vec2{along(view.x, size.x, place.x - target.x, shift.x), now.y}
                      : Vec2{now.x, along(view.y, size.y, place.y - target.y, shift.y)};
}

Routine UIHelper::CenterOn(Ref<ScrollView> scroll, Ref<AnchoredRect> item, CenterOnOptions options) {
  for (int i = 0; i < options.skipFrames; ++i) co_await NextFrame();
  auto positionFor = [&](Ref<AnchoredRect> target) {
    return GetScrollCenterPosition(target, scroll, options.anchor, options.isHorizontal, options.shift,
                                   options.clampToContent);
  };
  if (!scroll) co_return;
  // Fixed before the delay: layout changes during the wait or the glide don't move the goal.
  const Vec2 goal = positionFor(item);
  if (options.startItem) scroll->content->anchoredPosition = positionFor(options.startItem);
  co_await Seconds(options.delay);
  // The scroll view may be destroyed during a wait, so it is checked again.
  if (!scroll) co_return;
  Tween glide = Tween::Run(scroll.Get(), 0.0f, 1.0f, options.duration, [scroll, goal](float way) {
    Vec2& position = scroll->content->anchoredPosition;
    // Starts from the current position, not from the first one, so the content runs ahead of the
    // ease: from 0 to 100, steps of 0.5 and 0.75 give 50 and then 87.5. At 1 it stands on the
    // goal.
    position = Lerp(position, goal, way);
  });
  glide.SetEase(options.ease);
  co_await glide.End();
  if (scroll && options.onComplete) options.onComplete();
}

void UILink::OnCreated() { Get<Label>()->raycastTarget = true; }  // other texts let touches through

void UILink::OnPointerClick(PointerEvent& event) {
  std::string address = Get<Label>()->LinkAt(event.position);
  if (!address.empty()) OpenWebView(address);
}

void UILink::OpenWebView(std::string_view address) {
  const std::string_view page = Trim(address);
  // Lower case serves the comparison only; the page opens with its own spelling, since paths can
  // depend on case. The shipped prefix must itself be in lower case to match.
  const std::string lower = ToLower(page);
  if (lower.starts_with("https://") || lower.starts_with("http://") ||
      lower.starts_with(WebViewScreen::shippedText))
    WebViewScreen::Open(page);
  else
    LogWarning("Not a web address: {0}", address);
}

}  // namespace zr
