#pragma once

#include <map>
#include <memory>
#include <string>

#include "platform/canvas/pointer.h"
#include "platform/canvas/sprites/sprite.h"

namespace zr {

// Keeps the values of a tooltip and shows them in a copy of a template, when it is tapped or told to. Each value goes
// to the template's object of its name. Only one such tooltip is open at a time.
class TooltipTrigger : public Component, public PointerClickHandler {
 public:
  std::string tooltipTemplate = "ui/cars/part_tooltip";
  float secondsAfterTap = 4;

  void SetText(const std::string& name, std::string text) { _texts[name] = std::move(text); }
  void SetImage(const std::string& name, std::shared_ptr<Sprite> sprite) {
    _images[name] = std::move(sprite);
  }
  void Popup(float seconds, SceneObject& anchor);  // above the anchor
  static void HideAll();

  void OnPointerClick(PointerEvent&) override { Popup(secondsAfterTap, Object()); }
  static void Describe(FieldTable& table);

 private:
  std::map<std::string, std::string> _texts;
  std::map<std::string, std::shared_ptr<Sprite>> _images;
};

}  // namespace zr
