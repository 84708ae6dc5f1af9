#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/canvas/sprites/sprite.h"
#include "platform/scene/object.h"

namespace zr {

class AnchoredRect;
class CanvasPainter;
class Fingerprint;
class Material;

// Something visible in a canvas; the rectangle stands on the same object. Members may be changed at any time:
// the canvas notices.
class Graphic : public Component {
 public:
  static void Describe(FieldTable& table);

  Color color;
  bool raycastTarget = true;           // catches touches
  std::shared_ptr<Material> material;  // null: the plain one

  AnchoredRect& Area() const;
  void SetAlpha(float alpha) { color.a = alpha; }

  // --- for kinds of graphics ---
  virtual void Paint(CanvasPainter& painter) = 0;
  // Hashes everything that Paint depends on, apart from colour, material, size and position.
  virtual void Sign(Fingerprint& fingerprint) const = 0;
  // The size that layouts should give it. A negative value means no preference.
  virtual Vec2 PreferredSize(float /*width: when it is given*/) const { return {-1, -1}; }
  virtual bool Catches(Vec2 /*local point inside the rectangle*/) const { return true; }
};

// A picture, or a plain rectangle without one.
class Image : public Graphic {
 public:
  enum class Type { Simple, Sliced, Tiled, Filled };
  enum class Fill { Horizontal, Vertical, Radial };

  static void Describe(FieldTable& table);

  std::shared_ptr<Sprite> sprite;
  Type type = Type::Simple;
  bool preserveAspect = false;
  Fill fill = Fill::Horizontal;
  float fillAmount = 1;       // 0..1 of a filled image
  bool fillReversed = false;  // from the right, the top, or counter-clockwise
  float fillOrigin = 0;       // degrees clockwise from the top, where a radial fill starts
  float pixelsPerUnit = 1;    // of the borders of a sliced image: 2 halves their size
  Color lower;                // multiplied with the colour towards the lower edge
  float slant = 0;            // leans to the right by this share of its height

  void Paint(CanvasPainter& painter) override;
  void Sign(Fingerprint& fingerprint) const override;
  Vec2 PreferredSize(float width) const override;
};

// Draws nothing and catches touches.
class EmptyGraphic : public Graphic {
 public:
  static void Describe(FieldTable& table);
  void Paint(CanvasPainter&) override {}
  void Sign(Fingerprint&) const override {}
};

// Lines and filled shapes made by code, for charts, maps and bars.
class ShapeGraphic : public Graphic {
 public:
  static void Describe(FieldTable& table);

  struct Triangle {
    Vec2 corners[3];  // local units
    Color colors[3];
  };
  std::vector<Triangle> triangles;

  void Paint(CanvasPainter& painter) override;
  void Sign(Fingerprint& fingerprint) const override;
};

}  // namespace zr
