#pragma once

#include <span>

#include "graphics/car_factory/car_design.h"
#include "platform/drawing/meshes/mesh.h"

namespace zr {

// Where a car lies in its paint map: a band each for its top, its right and its left side, and a row of plain colours
// for everything that bears no livery.
class PaintMapLayout {
 public:
  explicit PaintMapLayout(const CarDesign& design);

  Vec2 Place(DecalView view, const Vec3& point) const;
  Vec2 MirroredPlace(Vec2 place) const;  // of the point on the other side of the car
  static Vec2 Swatch(CarSurface surface);
  static Rect Band(DecalView view);
  const Bounds& Covered() const { return _covered; }

  // Gives vertices their place in the map, and in their red the index of their paint detail plus 16 times their share
  // of the light, from 0 to 15. Only Paint is laid out by the view.
  void Apply(std::span<Vertex> vertices, CarSurface surface, DecalView view = DecalView::TOP) const;

 private:
  Bounds _covered;
  float _floor;
};

Color TexelAt(const Texture& texture, Vec2 uv);  // the nearest one

// The map of one skin with `paint` as its first colour: the seams of the doors, the livery, and the decals.
std::shared_ptr<Texture> PaintCar(const CarDesign& design, const CarDesign::Skin& skin, const Color& paint,
                                  const CarDecalLayers& decals);

// Leaves the maps that have been painted to the graphics card: for a race, which has one for each car.
void HandOverPaint();

}  // namespace zr
