#pragma once

#include <memory>
#include <span>
#include <vector>

#include "platform/content/resources.h"
#include "platform/maths/curve.h"

namespace zr {

class Texture;

// Makes one texture from another by a queue of colour operations. Materials name the result of the asset
// content/<path>.json, and that of a FurSettings, as the texture "processed/<path>".
class TextureProcessor : public Asset {
 public:
  enum class Target { RGB = -1, R, G, B, A };

  // A step. Lower queue numbers run first.
  struct Processor {
    int queue = 0;
    Target target = Target::RGB;
    virtual ~Processor() = default;
    virtual void Process(std::span<const Color> /*input*/, std::span<Color> /*output*/, Target) const {}
    static void Describe(FieldTable& table);
  };
  struct Adjustments : Processor {
    float saturation = 1, contrast = 0.5f, brightness = 1, gamma = 1;
    void Process(std::span<const Color> input, std::span<Color> output, Target channels) const override;
    static void Describe(FieldTable& table);
  };
  // Maps the input range to the output range; for a single channel the other way round.
  struct Levels : Processor {
    float inputMin = 0, inputMax = 1, outputMin = 0, outputMax = 1;
    void Process(std::span<const Color> input, std::span<Color> output, Target channels) const override;
    static void Describe(FieldTable& table);
  };
  struct GammaCurve : Processor {
    Curve curve;
    void Process(std::span<const Color> input, std::span<Color> output, Target channels) const override;
    static void Describe(FieldTable& table);
  };
  struct AlphaGenerator {
    bool generate = false;
    Vec4 dot;  // weights of red, green and blue, and an offset
    static void Describe(FieldTable& table);
  };

  std::shared_ptr<Texture> inputTexture;
  AlphaGenerator generateAlpha;
  std::vector<Adjustments> adjustments;
  std::vector<Levels> levels;
  std::vector<GammaCurve> gammaCurves;

  const std::shared_ptr<Texture>& GetTexture() const { return _texture; }  // made when the asset is read
  void FillTexture(const Texture& input, Texture& output) const;           // of the same size

  void OnRestored() override;
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<Texture> _texture;
};

// The lookup of a furry material: how bright its rim is, from a surface seen edge-on to one seen from the front.
class FurSettings : public Asset {
 public:
  int length = 8;  // texels, at least 2
  Curve crispRim, smoothRim;

  const std::shared_ptr<Texture>& GetTexture() const { return _texture; }  // made when the asset is read
  void FillTexture(Texture& texture) const;                                // of that length

  void OnRestored() override;
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<Texture> _texture;
};

}  // namespace zr
