#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/content/resources.h"

namespace zr {

class Shader;
class Texture;

// The pictures that flare elements are made of, on one texture.
struct ProFlareAtlas : Asset {
  struct Element {
    std::string name;
    Rect uv{0, 0, 1, 1};
    static void Describe(FieldTable& table);
  };

  std::shared_ptr<Texture> texture;
  std::vector<Element> elementsList;
  std::vector<std::string> elementNameList;

  void UpdateElementNameList();
  void OnRestored() override { UpdateElementNameList(); }
  static void Describe(FieldTable& table);
};

// The settings of the flare batch.
struct ProFlareCommonData : Asset {
  static constexpr int maxQuadCount = 2047;

  std::shared_ptr<ProFlareAtlas> atlas;
  std::shared_ptr<Shader> shader;
  int quadCount = maxQuadCount;  // for all enabled flares together; further ones are not drawn
  bool useBrightnessThreshold = true;
  float brightnessThreshold = 1;  // 0..255; darker quads are left out

  static void Describe(FieldTable& table);
};

}  // namespace zr
