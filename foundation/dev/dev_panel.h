#pragma once

#include <string_view>
#include <vector>

#include "platform/canvas/rectangle.h"

namespace zr {

class Image;
class Label;

// An immediate-mode overlay of boxes, texts and buttons for developers: its owner describes it again in every frame, and
// it is hidden as soon as the owner stops.
// Areas are pixels from the upper left corner, y down.
//
//   _panel.Begin();
//   _panel.Text({10, 10, 200, 30}, "Cars: 8");
//   if (_panel.Button({10, 50, 120, 60}, "Freeze")) Freeze();
//   _panel.End();
class DevPanel {
 public:
  float fontSize = 20;  // pixels; set before the first Begin

  DevPanel() = default;
  DevPanel(const DevPanel&) = delete;
  ~DevPanel();

  void Begin() { _used = 0; }
  void Box(const Rect& area, const Color& color);
  void Text(const Rect& area, std::string_view text, const Color& color = {},
            Anchor alignment = Anchor::MiddleLeft);
  bool Button(const Rect& area, std::string_view text);  // true once after a tap
  void Drag(Rect& area);                                 // moves it with a finger that lies on it
  void End();                                            // hides what was not described again

 private:
  struct Item {
    Ref<AnchoredRect> area;
    Ref<Image> image;
    Ref<Label> label;
    bool clicked = false;
  };
  Item& Next(const Rect& area, const Color& background, std::string_view text);

  Ref<SceneObject> _root;
  std::vector<Item> _items;
  size_t _used = 0;
};

}  // namespace zr
