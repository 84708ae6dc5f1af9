/*
 * Paints the texture of a whole car on the CPU and gives mesh vertices their places in it. The
 * texture is cut by rows into a band for the top, one for each side and a strip of plain swatches.
 * PaintCar fills it with the paint colour and then draws liveries, decals and doors, each over
 * what is there. PaintMapLayout::Apply sends painted vertices to a band and those of other
 * surfaces to a swatch. Drawing and placing share Band and the covered bounds, which is what makes
 * a mark land where the body shows it.
 */
#include "graphics/car_factory/paint_map.h"

#include <algorithm>

#include "graphics/car_factory/body_shape.h"
#include "platform/core/log.h"
#include "platform/core/parallel.h"
#include "platform/drawing/textures/texture.h"
#include "rendering/decals/decal_library.h"
#include "rendering/quality/quality_manager.h"

namespace zr {

namespace {

constexpr int paintMapSize = QualityManager::paintMapSize;
// The top takes v from 0 to 0.42, the right side up to 0.695 and the left up to 0.97. The swatches
// have what remains.
constexpr float topBandShare = 0.42f, sideBandShare = 0.275f;
// Must not be less than the number of CarSurface values, now 15.
constexpr int swatchCount = 16;

// The paint detail of each opaque surface, as the nodes in content/cars/parts/carbody.json number them.
constexpr int detailOfSurface[] = {0, 1, 1, 2, 4, 3, 2, 1, 4};

Color ColorOfSurface(CarSurface surface, const std::array<Color, 3>& skin) {
  switch (surface) {
    case CarSurface::Paint:
    case CarSurface::Accent:
    case CarSurface::Stripe: return skin[static_cast<size_t>(surface)];
    case CarSurface::Trim: return {0.15f, 0.16f, 0.19f, 1};
    case CarSurface::Chrome: return {0.9f, 0.92f, 0.96f, 1};
    case CarSurface::Steel: return {0.5f, 0.52f, 0.56f, 1};
    case CarSurface::White: return {0.97f, 0.97f, 0.95f, 1};
    case CarSurface::Seat: return {0.55f, 0.36f, 0.24f, 1};
    default: return {0.05f, 0.05f, 0.06f, 1};
  }
}

// Negative inside the polygon. For an open line it is never negative.
float DistanceToOutline(const std::vector<Vec2>& points, Vec2 place, bool isClosed) {
  // Keeps the smallest squared distance to an edge and takes the root once at the end. A closed
  // outline starts with the edge from the last point to the first, which an open line skips.
  // Without points the distance is huge, so nothing is painted.
  float nearest = std::numeric_limits<float>::max();
  bool isInside = false;
  for (size_t i = isClosed ? 0 : 1; i < points.size(); ++i) {
    const Vec2 from = points[i ? i - 1 : points.size() - 1], edge = points[i] - from, way = place - from;
    // The lower bound on the divisor lets two equal points in a row count as a single point
    // instead of dividing by zero.
    nearest = std::min(
        nearest, LengthSquared(way - edge * Clamp01(Dot(way, edge) / std::max(Dot(edge, edge), 1e-9f))));
    // Counts the edges crossed on the way towards greater x; an odd number means inside. The first
    // test also rules out level edges, whose edge.y would be a divisor of zero.
    if ((from.y > place.y) != (points[i].y > place.y) && way.x < edge.x * way.y / edge.y)
      isInside = !isInside;
  }
  return std::sqrt(nearest) * (isClosed && isInside ? -1.0f : 1.0f);
}

// Paints in metres on the views of a car: z and y on a side, z and x on the top.
class LiveryPainter {
 public:
  LiveryPainter(const CarDesign& design, const std::array<Color, 3>& colors)
      : _design(design), _layout(design), _colors(colors) {
    _map->wrap = Texture::Wrap::Clamp;
    std::ranges::fill(_map->pixels, PackColor(colors[0]));
    // Starts a row past the end of the left band, so that the band and the swatches don't touch.
    // At 1024 rows that is row 994, and each swatch is 64 texels wide.
    const auto swatchRow =
        _map->pixels.begin() + ToInt((topBandShare + 2 * sideBandShare) * paintMapSize + 1) * paintMapSize;
    for (int i = 0; swatchRow + i != _map->pixels.end(); ++i)
      swatchRow[i] = PackColor(
          ColorOfSurface(static_cast<CarSurface>(i % paintMapSize * swatchCount / paintMapSize), colors));
  }

  void AddLivery(const std::string& name) {
    const auto* livery = CarPartLibrary::Find(CarPartLibrary::Instance().liveries, name);
    if (!livery) return LogError("content/{0}.json: there is no livery {1}", _design.path, name);
    for (const CarPart& line : livery->lines)
      for (const CarPart& mark : line.Repeated()) {
        // Any view but Top is treated as a side, and its marks go on both sides of the car. A mark
        // on the top gets a mirrored twin only if it lies off the centre line and isn't single.
        const bool isOnTop = mark.view == CarPart::View::Top;
        AddMark(mark, isOnTop ? DecalView::TOP : DecalView::RIGHT, 1);
        if (!isOnTop || (mark.at.x != 0 && !mark.single))
          AddMark(mark, isOnTop ? DecalView::TOP : DecalView::LEFT, -1);
      }
  }

  void AddDecal(const CarDecalDesc& placed, DecalView view) {
    constexpr float fullHeight = 0.4f;  // metres
    Decal* decal = DecalLibrary::Instance().FindDecal(placed.packId, placed.decalId);
    if (decal) DecalLibrary::Instance().LoadContent(*decal);
    // A decal that is unknown or can't be loaded is left out, and the rest of the car is still
    // painted.
    if (!decal || !decal->IsLoaded()) return;
    const Vec2 low = Flat(view, _layout.Covered().Min()), size = Flat(view, _layout.Covered().Max()) - low;
    const Vec2 middle = low + Vec2{size.x * placed.x, size.y * placed.y};
    // At scale 0.5 and aspect 2, a decal is 0.2 high and 0.4 wide. A flipped one has a negative
    // width, which mirrors u around the middle in the brush below.
    const float height = fullHeight * placed.scale,
                width = height * decal->aspect * (placed.flipped ? -1.0f : 1.0f);
    // Turns an offset on the car into the decal's own frame, so an angle of 90 leaves the picture
    // unturned.
    const Quat upright = Quat::AngleAxis(90 - placed.angle, Vec3::Forward());
    // Half the diagonal reaches the corners at any angle: 0.4 by 0.3 gives 0.25. What falls
    // outside the picture is discarded in the brush.
    const Vec2 reach = Vec2{1, 1} * Length(Vec2{width, height} / 2);
    Fill(view, middle - reach, middle + reach, [&](Vec2 place) {
      const Vec3 way = upright * Vec3{place.x - middle.x, place.y - middle.y, 0};
      const Vec2 uv{way.x / width + 0.5f, way.y / height + 0.5f};
      if (!Rect{0, 0, 1, 1}.Contains(uv)) return Color{0, 0, 0, 0};
      // With two textures, the first gives the colour and the red of the second the opacity. With
      // one, its red is an edge ramp: 0.35 and below is clear, 0.5 half covered, 0.65 and above
      // full, all in the placed colour.
      Color color = decal->Tex2() ? Tinted(TexelAt(*decal->Tex1(), uv), placed.color) : placed.color;
      color.a *= decal->Tex2() ? TexelAt(*decal->Tex2(), uv).r
                               : InverseLerp(0.35f, 0.65f, TexelAt(*decal->Tex1(), uv).r);
      return color;
    });
  }

  std::shared_ptr<Texture> Finish() {
    _map->Changed();
    return _map;
  }

 private:
  static Vec2 Flat(DecalView view, const Vec3& point) {
    return {point.z, view == DecalView::TOP ? point.x : point.y};
  }

  // Marks are placed in shares, so that a livery fits every car. On a side, -1 and 1 are the axles, and 0 and 1 the floor
  // and the shoulder. On the top, x is in metres, and -1 and 1 are tail and nose.
  void AddMark(const CarPart& mark, DecalView view, float side) {
    const auto* motif = CarPartLibrary::Find(CarPartLibrary::Instance().motifs, mark.name);
    if (!motif) return LogError("content/cars/parts/library.json: there is no motif {0}", mark.name);
    const bool isOnTop = view == DecalView::TOP;
    const Vec2 ends = isOnTop ? Vec2{_design.Tail(), _design.Nose()} : Vec2{_design.rear.z, _design.front.z};
    // With axles at -1.2 and 1.4, halfLength is 1.3 and middleZ 0.1, so a side mark at x 0.5 sits
    // at z 0.75.
    const float halfLength = (ends.y - ends.x) / 2, middleZ = ends.x + halfLength, floor = _design.body.floor;
    const float height = BodyShape(_design).Body(middleZ, 1.6f).y - floor;
    const Vec2 middle = isOnTop ? Vec2{middleZ + mark.at.y * halfLength, mark.at.x * side}
                                : Vec2{middleZ + mark.at.x * halfLength, floor + mark.at.y * height};
    Vec2 size = isOnTop ? Vec2{mark.size.y * halfLength, mark.size.x * side}
                        : Vec2{mark.size.x * halfLength, mark.size.y * height};
    // Takes one size for both directions. On the left side the lengthwise one turns negative,
    // because z runs the other way for someone looking at that side; a number thus reads correctly
    // on both.
    if (motif->keepsShape) size = {size.y * side, size.y};

    std::vector<Vec2> points;
    const Quat turn = Quat::AngleAxis(mark.turn.x * (isOnTop ? side : 1), Vec3::Forward());
    Bounds box{{middle.x, middle.y, 0}, {}};
    for (size_t i = 0; i + 1 < motif->points.size(); i += 2) {
      // Motif points run from -50 to 50, so dividing by 100 makes `size` the full width: 50 at a
      // size of 0.6 lies 0.3 from the middle.
      const Vec3 way = turn * Vec3{motif->points[i] * size.x / 100, motif->points[i + 1] * size.y / 100, 0};
      points.push_back(middle + Vec2{way.x, way.y});
      box.Include(Vec3{points.back().x, points.back().y, 0});
    }
    constexpr float softness = 0.006f;  // metres: about a texel
    // This is half the line's width: a stroke of 10 on a mark 0.5 high is 0.05 wide and reaches
    // 0.025 to each side. Zero means a filled outline, and the brush then treats the points as
    // closed.
    const float reach = motif->stroke / 200 * std::fabs(size.y), margin = reach + softness;
    const Color color = ColorOfSurface(mark.surface.value_or(CarSurface::Stripe), _colors);
    // Opacity is 0.5 on the edge itself and goes from 1 to 0 over `softness`, half of it on each
    // side. The box is widened by the margin so that this fade isn't cut off.
    Fill(view, {box.Min().x - margin, box.Min().y - margin}, {box.Max().x + margin, box.Max().y + margin},
         [&](Vec2 place) {
           return Color{color.r, color.g, color.b,
                        Clamp01(0.5f - (DistanceToOutline(points, place, reach == 0) - reach) / softness)};
         });
  }

  // Turns a box in metres into texels of the view's band, then maps the centre of each texel back
  // to metres for the brush. Every call of the row function writes just the rows it was given, so
  // a brush should only read what it shares.
  template <class Brush>
  void Fill(DecalView view, Vec2 low, Vec2 high, Brush colorAt) {
    const Rect band = PaintMapLayout::Band(view);
    const Vec2 first = Flat(view, _layout.Covered().Min()), last = Flat(view, _layout.Covered().Max());
    const auto column = [&](float z) { return RoundToInt(InverseLerp(first.x, last.x, z) * paintMapSize); };
    const auto row = [&](float y) {
      return RoundToInt((band.y + InverseLerp(first.y, last.y, y) * band.height) * paintMapSize);
    };
    const int left = column(low.x), right = column(high.x), bottom = row(low.y), top = row(high.y);
    ForRows(right - left, top - bottom, [&](int firstRow, int endRow) {
      for (int y = bottom + firstRow; y < bottom + endRow; ++y)
        for (int x = left; x < right; ++x) {
          const Vec2 uv = Vec2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} / paintMapSize;
          const Color color = colorAt(
              Vec2{Lerp(first.x, last.x, uv.x), Lerp(first.y, last.y, (uv.y - band.y) / band.height)});
          uint32_t& texel = _map->pixels[y * paintMapSize + x];
          // The alpha of the brush is a blend weight and isn't stored: at 0.25 three quarters of
          // the old colour remain, and the map stays opaque.
          if (color.a > 0)
            texel = PackColor(Lerp(UnpackColor(texel), {color.r, color.g, color.b, 1}, color.a));
        }
    });
  }

  const CarDesign& _design;
  const PaintMapLayout _layout;
  const std::array<Color, 3> _colors;
  const std::shared_ptr<Texture> _map = std::make_shared<Texture>(paintMapSize, paintMapSize);
};

}  // namespace

// Takes the nearest texel without filtering. The clamp matters at the far edge, where a share of 1
// on 256 texels would give index 256 instead of 255.
Color TexelAt(const Texture& texture, Vec2 uv) {
  const auto index = [](float share, int count) {
    return std::clamp(ToInt(share * static_cast<float>(count)), 0, count - 1);
  };
  return UnpackColor(
      texture.pixels[index(uv.y, texture.Height()) * texture.Width() + index(uv.x, texture.Width())]);
}

PaintMapLayout::PaintMapLayout(const CarDesign& design)
    : _covered(design.BodyBounds()), _floor(design.body.floor) {
  // Widens the bounds on both ends of each axis, since extents are half sizes. Parts that stand
  // out a little from the body then still have a place of their own.
  _covered.extents += Vec3{0.15f, 0.05f, 0.1f};
}

Rect PaintMapLayout::Band(DecalView view) {
  if (view == DecalView::TOP) return {0, 0, 1, topBandShare};
  return {0, topBandShare + (view == DecalView::LEFT ? sideBandShare : 0), 1, sideBandShare};
}

Vec2 PaintMapLayout::Place(DecalView view, const Vec3& point) const {
  constexpr float margin = 0.01f;  // keeps what sticks out of the car away from the next band
  const Vec3 low = _covered.Min(), high = _covered.Max();
  const float across =
      view == DecalView::TOP ? InverseLerp(low.x, high.x, point.x) : InverseLerp(low.y, high.y, point.y);
  return {InverseLerp(low.z, high.z, point.z),
          Band(view).y + Clamp(across, margin, 1 - margin) * Band(view).height};
}

// Expects a place on the top or the right side: v 0.1 on the top becomes 0.32, and 0.5 on the
// right becomes 0.775 on the left. Places on the left and swatches come back unchanged.
Vec2 PaintMapLayout::MirroredPlace(Vec2 place) const {
  if (place.y < topBandShare) return {place.x, topBandShare - place.y};
  return place.y < topBandShare + sideBandShare ? Vec2{place.x, place.y + sideBandShare} : place;
}

Vec2 PaintMapLayout::Swatch(CarSurface surface) {
  // Aims at the middle of a swatch, away from its neighbours: Trim, with the value 3, gets u 3.5 /
  // 16, about 0.219.
  return {(static_cast<float>(surface) + 0.5f) / swatchCount, 0.99f};
}

// Vertices must already be in the car's own frame, because both the place in a band and the
// shading are taken from their positions.
void PaintMapLayout::Apply(std::span<Vertex> vertices, CarSurface surface, DecalView view) const {
  constexpr int detailCount = 16, lightLevels = 15;
  constexpr float shadedHeight = 0.3f, darkest = 0.55f;  // the road takes light from what is near it
  const int index = static_cast<int>(surface);
  // Glass has a numbering of its own that starts again at Lamp, so Lamp is 0 and Tail is 1.
  const int detail = IsGlass(surface) ? index - static_cast<int>(CarSurface::Lamp) : detailOfSurface[index];
  for (Vertex& vertex : vertices) {
    const float light = Lerp(darkest, 1, (vertex.position.y - _floor) / shadedHeight);
    vertex.uv = surface == CarSurface::Paint ? Place(view, vertex.position) : Swatch(surface);
    // Packs two numbers into one: the detail in the low four bits and the light above them. Detail
    // 2 gives 2 + 16 * 15 = 242 in full light and 2 + 16 * 8 = 130 at the floor. With 16 details
    // and 15 as the top level, the sum stays within 255.
    vertex.color = detail + detailCount * RoundToInt(light * lightLevels);
  }
}

std::shared_ptr<Texture> PaintCar(const CarDesign& design, const CarDesign::Skin& skin, const Color& paint,
                                  const CarDecalLayers& decals) {
  // The chosen paint replaces the skin's first colour; accent and stripe still come from the skin.
  LiveryPainter painter(design, {paint, skin.colors[1], skin.colors[2]});
  for (const std::string& livery : skin.livery) painter.AddLivery(livery);
  for (const DecalView view : {DecalView::LEFT, DecalView::TOP, DecalView::RIGHT})
    for (const CarDecalDesc& decal : decals.GetLayersForView(view)) painter.AddDecal(decal, view);
  // Drawn last, so that the doors show on top of liveries and decals. A car with a canopy has
  // none.
  if (!design.cabin.canopy) painter.AddLivery("doors");
  return painter.Finish();
}

}  // namespace zr
