#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/maths/curve.h"
#include "platform/particles/gradient.h"
#include "platform/scene/object.h"

namespace zr {

class Material;

// Animates values of shared materials by the game's time in seconds, so that everything drawn with them scrolls,
// pulses or changes colour.
class MaterialAnimations : public Component {
 public:
  struct Property {
    std::string name;  // of the shader's value
    int propertyId = 0;
    static void Describe(FieldTable& table);
  };
  struct FloatPropery : Property {
    Curve curve;
    float At(float time) const { return curve.Evaluate(time); }
    static void Describe(FieldTable& table);
  };
  struct VectorPropery : Property {
    Curve curveX, curveY, curveZ, curveW;
    Vec4 At(float time) const;
    static void Describe(FieldTable& table);
  };
  struct ColorPropery : Property {
    Gradient gradient;  // repeats every second
    Color At(float time) const { return gradient.Evaluate(time - std::trunc(time)); }
    static void Describe(FieldTable& table);
  };
  struct FloatLinear : Property {
    float start = 0, move = 0;
    float At(float time) const { return start + move * time; }
    static void Describe(FieldTable& table);
  };
  struct VectorLinear : Property {
    Vec4 start, move;
    Vec4 At(float time) const;
    static void Describe(FieldTable& table);
  };
  struct Item {        // of two entries for one value the later one counts
    std::string name;  // a label
    std::shared_ptr<Material> material;
    std::vector<FloatPropery> floatProperies;
    std::vector<VectorPropery> vectorProperies;
    std::vector<ColorPropery> colorProperies;
    std::vector<FloatLinear> floatLinears;
    std::vector<VectorLinear> vectorLinears;
    static void Describe(FieldTable& table);
  };

  std::vector<Item> items;

  void Validate();  // after a change of the items: labels them and looks their values up

  void OnEnabled() override { Validate(); }
  void OnFrame() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
