#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/maths.h"
#include "platform/resources.h"

namespace zr {

// A picture for the interface: Resources::Load<Sprite>("Icons/Tier/Tier1") reads the .png of that name. Small
// ones are gathered on shared textures while they are shown, so that a canvas needs few draw calls.
class Sprite : public Asset {
 public:
  static void Describe(FieldTable& table);
  static std::shared_ptr<Sprite> FromPixels(std::string name, int width, int height,
                                            std::vector<uint32_t> rgba);
  static std::shared_ptr<Sprite> FromFile(std::string_view bytes);  // PNG or JPEG; none when it is neither

  const std::string& Name() const { return _name; }
  int Width() const { return _width; }  // pixels
  int Height() const { return _height; }
  const std::vector<uint32_t>& Pixels() const { return _rgba; }  // top row first, red in the lowest byte

  Vec4 border;  // pixels from the left, bottom, right and top edge that a sliced image doesn't stretch

 private:
  std::string _name;
  int _width = 0, _height = 0;
  std::vector<uint32_t> _rgba;
};

// Named sprites for texts: the tag <sprite="atlas" name="star"> finds content/atlases/<atlas>/<name>.png.
std::shared_ptr<Sprite> FindTextSprite(std::string_view atlas, std::string_view name);

}  // namespace zr
