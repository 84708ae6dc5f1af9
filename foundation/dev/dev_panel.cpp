/*
 * Draws a panel that its owner describes anew with `Box`, `Text` and `Button` calls, closed by
 * `End`. Calls are matched to scene objects by their order alone: each takes the next item through
 * `Next`, which creates one only when none is left. `End` hides the items not used this time and
 * marks the panel as fresh, without which it soon disappears.
 */
#include "foundation/dev/dev_panel.h"

#include <utility>

#include "platform/canvas/canvas.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/core/time.h"
#include "platform/input/input.h"

namespace zr {

namespace {

constexpr Color invisible{0, 0, 0, 0};
constexpr Color buttonColor{0.15f, 0.2f, 0.3f, 0.9f};

// Hides the panel of an owner that has stopped describing it, for instance because it was disabled.
struct PanelExpiry : Component {
  int64_t lastFrame = 0;  // in which the panel was described

  void OnLateFrame() override {
    // A panel last described in frame 10 stays through frame 11 and goes in 12. The spare frame
    // allows for owners that describe it after this has run.
    if (Time::Frame() > lastFrame + 1) Object().SetActive(false);
  }
};

}  // namespace

DevPanel::~DevPanel() {
  // The root survives scene loads, so it has to be destroyed here. The click handlers, which hold
  // `this`, hang on its children.
  if (_root) Destroy(_root);
}

DevPanel::Item& DevPanel::Next(const Rect& area, const Color& background, std::string_view text) {
  if (!_root) {
    // The items were children of the former root and are of no use without it.
    _items.clear();
    _root = SceneObject::Create("DevPanel");
    _root->SurviveSceneLoads();
    _root->Add<AnchoredRect>();
    _root->Add<Raycaster>();
    _root->Add<Canvas>().sortingOrder = 30000;
    _root->Add<PanelExpiry>();
  }
  if (_used == _items.size()) {
    SceneObject& object = SceneObject::Create("item", _root);
    Item item{object.Add<AnchoredRect>()};
    item.area->SetAnchors({0, 1}, {0, 1});
    item.area->pivot = {0, 1};
    item.image = object.Add<Image>();
    // Captures the index and not the item's address, which changes when `_items` grows.
    object.Add<zr::Button>().onClick.Add(&object, [this, index = _used] { _items[index].clicked = true; });
    SceneObject& textObject = SceneObject::Create("text", object);
    textObject.Add<AnchoredRect>().Stretch(6, 0, 6, 0);
    item.label = textObject.Add<Label>();
    item.label->fontSize = fontSize;
    item.label->wrap = false;
    item.label->richText = false;
    _items.push_back(item);
  }
  Item& item = _items[_used++];
  item.area->Object().SetActive(true);
  // `area` counts y downwards from the top, the canvas upwards: a y of 20 becomes -20 below the
  // top left anchor.
  item.area->anchoredPosition = {area.x, -area.y};
  item.area->sizeDelta = {area.width, area.height};
  item.image->color = background;
  // The item may have been a button in the last description. `Button` switches this on again, so
  // boxes and texts let touches through.
  item.image->raycastTarget = false;
  item.label->text = text;
  return item;
}

void DevPanel::Box(const Rect& area, const Color& color) { Next(area, color, ""); }

void DevPanel::Text(const Rect& area, std::string_view text, const Color& color, Anchor alignment) {
  Item& item = Next(area, invisible, text);
  item.label->color = color;
  item.label->alignment = alignment;
}

bool DevPanel::Button(const Rect& area, std::string_view text) {
  Item& item = Next(area, buttonColor, text);
  item.image->raycastTarget = true;
  item.label->color = {};
  item.label->alignment = Anchor::MiddleCenter;
  // A click arrives between descriptions and is reported once, by the next `Button` call that gets
  // the same item. The calls before it should therefore keep their number.
  return std::exchange(item.clicked, false);
}

void DevPanel::Drag(Rect& area) {
  for (const Touch& touch : Input::Touches()) {
    // Testing the position before the movement keeps hold of a touch that has left the area within
    // one frame. Touches count y from the bottom: on a screen 1000 high, 900 is 100 in `area`.
    const Vec2 before = touch.position - touch.delta;
    if (touch.phase != Touch::Phase::Moved ||
        !area.Contains({before.x, static_cast<float>(Screen::Height()) - before.y}))
      continue;
    area.x += touch.delta.x;
    area.y -= touch.delta.y;
  }
}

void DevPanel::End() {
  for (size_t i = _used; i < _items.size(); i++)
    if (_items[i].area) _items[i].area->Object().SetActive(false);
  if (!_root) return;
  // Brings back a panel that `PanelExpiry` has hidden.
  _root->SetActive(true);
  _root->Get<PanelExpiry>()->lastFrame = Time::Frame();
}

}  // namespace zr
