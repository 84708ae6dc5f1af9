#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "platform/content/resources.h"

namespace zr {

struct TexturePattern;

// A picture for materials and the interface: content/<path>.png or .jpg, a .json that describes it by patterns, or made
// by code. Rows run from the bottom up.
class Texture : public Asset {
 public:
  enum class Filter { Nearest, Linear, Mipmaps, Trilinear };  // the last blends between two levels
  enum class Wrap { Repeat, Clamp };

  Texture();
  Texture(int width, int height);  // transparent black
  ~Texture() override;

  int Width() const { return _width; }
  int Height() const { return _height; }
  void Resize(int width, int height);  // clears it

  std::vector<uint32_t> pixels;  // 0xAABBGGRR; empty for a render texture
  Filter filter = Filter::Mipmaps;
  Wrap wrap = Wrap::Repeat;
  int anisotropy = 1;  // samples for a surface seen at a flat angle, where the quality allows
  std::string name;    // for people
  void Changed();      // after changing the public data
  void Changed(int x, int y, int width, int height);  // only this part of the pixels

  static const std::shared_ptr<Texture>& White();
  static const std::shared_ptr<Texture>& Black();

  // PNG or JPEG bytes; none when they can't be read.
  static std::shared_ptr<Texture> Decode(std::string_view bytes);
  std::string EncodePng() const;

  void OnRestored() override;
  static void Describe(FieldTable& table);

 protected:
  friend struct Gpu;
  int _width = 0, _height = 0;
  uint32_t _version = 0;
  std::vector<TexturePattern> _patterns;  // until they are painted
  mutable Rect _changed;                  // not yet on the graphics card
  mutable std::shared_ptr<struct DeviceTexture> _device;
};

// A texture that cameras draw into.
class RenderTexture : public Texture {
 public:
  // Depth comes with a stencil. More than one sample for each pixel smooths the edges.
  RenderTexture(int width, int height, bool withDepth = true, int samples = 1);
  bool HasDepth() const { return _withDepth; }
  int Samples() const { return _samples; }
  void SetSize(int width, int height);  // what it showed is lost
  // Whether the graphics card holds it: from its first use until it is resized or released, or the device is lost.
  bool IsCreated() const;
  void Release() { _device = nullptr; }  // what it showed is lost
  // Tells a tiled graphics card that it need not keep or load these.
  void DiscardContents(bool color = true, bool depth = true) const;
  // Waits for the graphics card. Transparent black without one.
  std::shared_ptr<Texture> ReadBack() const;

 private:
  friend struct Gpu;
  bool _withDepth;
  int _samples;
};

}  // namespace zr
