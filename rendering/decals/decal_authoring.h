#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/content/resources.h"

// The sources from which tools make the decal library and its atlases.

namespace zr {

class Texture;

// The source of one decal.
class DecalDesc : public Component {
 public:
  enum class DecalType {
    Unknown,
    Image,  // a colour texture and an alpha texture
    Shape,  // one texture with the distance from its outline
  };

  std::shared_ptr<Texture> bitmap, alpha;
  DecalType decalType = DecalType::Unknown;
  int width = 128, height = 128;  // pixels
  bool downscaleAlpha = true;
  int horzBorder = 1, vertBorder = 1;  // pixels
  float fieldRange = 0.2f;
  float fieldSmooth = 0.2f;  // 0..1

  int Bpp() const;                         // bits that each pixel takes in memory
  float GetFieldDelta(float scale) const;  // half the width of the soft edge, 0..0.5
  static void Describe(FieldTable& table);
};

// The source of one pack, whose id is the name of its object.
class DecalPackDesc : public Component {
 public:
  struct DecalInfo {
    std::string name;
    int sizeInMemory = 0;  // bytes
    static void Describe(FieldTable& table);
  };

  std::shared_ptr<Texture> icon;
  std::vector<DecalInfo> info;
  std::string title;

  std::vector<std::string> GetDecalIdArray() const;            // "pack/decal"
  const DecalInfo* GetDecalInfo(std::string_view name) const;  // null when there is none
  static void Describe(FieldTable& table);
};

// Where textures lie in atlases.
struct AtlasInfoData : Asset {
  struct AtlasInfo {
    int atlasIndex = 0;
    Rect rect;
    static void Describe(FieldTable& table);
  };

  std::vector<std::shared_ptr<Texture>> atlases, textures;
  std::vector<AtlasInfo> atlasInfos;  // by texture
  static void Describe(FieldTable& table);
};

}  // namespace zr
