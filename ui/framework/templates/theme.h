#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/canvas/rectangle.h"
#include "platform/content/resources.h"
#include "platform/maths/maths.h"

namespace zr {

class Sprite;

// How the whole interface looks: content/ui/theme.json. Templates name its styles; nothing but this file has to change
// for another look.
class Theme : public Asset {
 public:
  // A box with round corners. `lip` is the darker edge below that makes it stand out.
  struct Box {
    std::string name;
    float radius = 20;  // lengths in canvas units
    Color fill, edge;
    float edgeWidth = 0;
    float lip = 0;
    Color lipColor{0, 0, 0, 1};
    float gloss = 0;  // 0..1: how much the upper part shines
    Color lower;      // multiplied with everything towards the lower edge
    float slant = 0;  // leans to the right by this share of its height
    static void Describe(FieldTable& table);
  };
  struct Text {
    std::string name;
    std::string font = "Body";
    float size = 32;  // canvas units
    Color color;
    float outline = 0;
    Color outlineColor{0, 0, 0, 1};
    float shadow = 0;  // downwards
    static void Describe(FieldTable& table);
  };

  static void Describe(FieldTable& table);
  static const Theme& Instance();

  std::vector<Box> boxes;
  std::vector<Text> texts;
  float spacing = 24;    // between controls
  Vec2 button{300, 96};  // sizes of controls
  Vec2 icon{112, 112};
  float header = 120, footer = 130;  // heights of a full screen's bars

  const Box* FindBox(std::string_view name) const;
  const Text* FindText(std::string_view name) const;
  std::shared_ptr<Sprite> SpriteOf(const Box& box) const;

 private:
  mutable std::map<std::string, std::shared_ptr<Sprite>> _sprites;  // by the box's name
};

// Names the theme's style of the image or label on the same object. Applied to templates when they are loaded; copies
// are free to change their looks.
class Styled : public Component {
 public:
  static void Describe(FieldTable& table);
  std::string style;
  float fontSize = 0;       // above 0: in place of a text style's own
  Color color{0, 0, 0, 0};  // unless it is clear: in place of a text style's own

  static void ApplyAll(SceneObject& root);
  void OnCreated() override { Apply(); }  // what came without ResourcesManager

 private:
  void Apply();
  bool _applied = false;
};

}  // namespace zr
