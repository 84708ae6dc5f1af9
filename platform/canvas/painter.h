#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "platform/canvas/sprites/texture_atlas.h"
#include "platform/drawing/overlay.h"
#include "platform/maths/maths.h"

namespace zr {

class Material;
class Sprite;

// The geometry of a canvas: triangles in pixels from the lower left corner of the screen.
struct CanvasDrawing {
  std::vector<OverlayVertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<OverlayBatch> batches;
  uint32_t version = 0;  // incremented with every rebuild
};

// Takes what graphics paint, in their local units, and turns it into a drawing.
class CanvasPainter {
 public:
  explicit CanvasPainter(CanvasDrawing& drawing) : _drawing(drawing) {}

  // --- for the canvas: where the next graphic stands ---
  Matrix toPixels;  // of a screen canvas
  // Of a world canvas: world to pixels, after `toPixels` led into the world.
  std::function<Vec2(Vec3)> project;
  Rect area;                 // of the graphic, in its own units
  float alpha = 1;           // of the groups above
  Color tint;                // of the control that it belongs to
  std::optional<Rect> clip;  // pixels
  float pixelsPerUnit = 1;   // texts and pictures are made for this size
  std::shared_ptr<Material> material;

  // --- for graphics: hold for all that one graphic paints ---
  Color lower;      // multiplied with the colours towards the area's lower edge
  float slant = 0;  // how far the area leans to the right, as a share of its height

  const Rect& Area() const { return area; }
  float PixelsPerUnit() const { return pixelsPerUnit; }
  void Fill(const Rect& place, const Color& color);
  // Draws `part` of the sprite, given in normalised coordinates from its lower left. Sprites are stored at the size at
  // which they are shown, unless their parts have to fit each other.
  void Draw(const Sprite& sprite, const Rect& place, const Rect& part, const Color& color,
            bool fullSize = false);
  void Draw(const TextureRegion& region, const Rect& place, const Color& color, float lean = 0);
  void Triangle(const Vec2 (&corners)[3], const Color (&colors)[3]);
  void Triangle(const TextureRegion& region, const Vec2 (&corners)[3], const Vec2 (&uvs)[3],
                const Color& color);
  // Rounds a position to whole pixels, provided that the graphic is neither rotated nor scaled.
  Vec2 Snap(Vec2 place) const;

 private:
  struct Corner {
    Vec2 position, uv;
    Color color;
  };
  Color Shade(const Color& color) const;
  Corner Place(Corner corner) const;
  void Polygon(const TextureRegion& region, const Corner* corners, int count);
  std::shared_ptr<Texture> LastTexture() const;

  CanvasDrawing& _drawing;
};

}  // namespace zr
