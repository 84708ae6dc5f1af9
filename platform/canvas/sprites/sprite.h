#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/content/resources.h"
#include "platform/maths/maths.h"

namespace zr {

class Texture;

// A picture for the interface. Resources::Load<Sprite>("Icons/Tier/Tier1") reads the .png of that name; a texture that
// a camera draws into makes one as well. Small pictures are gathered on shared textures while they are shown, so that a
// canvas needs few draw calls.
class Sprite : public Asset {
 public:
  static void Describe(FieldTable& table);

  Sprite() = default;
  explicit Sprite(std::shared_ptr<Texture> texture, Vec4 border = {});

  std::shared_ptr<Texture> texture;
  Vec4 border;  // pixels from the left, bottom, right and top edge that a sliced image doesn't stretch

  int Width() const;  // pixels
  int Height() const;
};

// Named sprites for texts: the tag <sprite="atlas" name="star"> finds content/atlases/<atlas>/<name>.
std::shared_ptr<Sprite> FindTextSprite(std::string_view atlas, std::string_view name);

}  // namespace zr
