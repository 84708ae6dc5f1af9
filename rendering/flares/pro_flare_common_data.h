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
  // Room for the counters of a diagnostics view. The batch doesn't fill them.
  struct Statistics {
    bool gather = false;
    int flares = 0, flareElements = 0, quads = 0, maxQuads = 0, regenerations = 0, frames = 0;
    float time = 0;  // seconds
  };

  static constexpr int maxQuadCount = 2047;

  std::shared_ptr<ProFlareAtlas> atlas;
  std::shared_ptr<Shader> shader;
  int quadCount = maxQuadCount;  // for all enabled flares together; further ones are not drawn
  bool useBrightnessThreshold = true;
  float brightnessThreshold = 1;  // 0..255; darker quads are left out
  bool overdrawDebug = false;     // for tools
  float zPos = 1;  // a flare's extra depth; without effect, since flares are drawn flat over the picture
  Statistics statistics;

  static void Describe(FieldTable& table);
};

}  // namespace zr
