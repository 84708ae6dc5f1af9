/*
 * Renders a model into a PixelCanvas without the graphics device. PaintModel creates a
 * ModelPainter, whose constructor does all the work, and takes the picture from it. Triangles are
 * collected first because the camera's distance, zoom and shift follow from their bounds.
 * Rasterising then leaves in each sample a pointer to its nearest triangle, which the lighting
 * reads afterwards. Project and SightLine are inverse to each other and must change together.
 */
#include "ui/framework/icons/model_painter.h"

#include <algorithm>
#include <cmath>

#include "graphics/car_factory/paint_map.h"
#include "graphics/car_look/car_portrait.h"
#include "platform/core/parallel.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"

namespace zr {
namespace {

// 1. The triangles of all renderers are gathered in the root's space.
// 2. Their corners are projected, and the result is scaled to fit the picture.
// 3. A depth buffer with four samples for each pixel finds the nearest triangle.
// 4. The shadow is painted, and over it the lit samples.
class ModelPainter {
 public:
  ModelPainter(const SceneObject& root, const ModelView& view, int width, int height)
      : _picture(width, height),
        _columns(width * samplesAcross),
        _rows(height * samplesAcross),
        _rotation(Quat::Euler(view.pitch, view.yaw, 0)) {
    // Undoing the root's own pose makes the picture independent of where the object stands.
    Gather(root, root.WorldToLocal());
    // Frame reads the first triangle, so a model without any ends here with a clear picture.
    if (_triangles.empty()) return;
    Frame(view);
    _samples.resize(static_cast<size_t>(_columns) * _rows);
    // Each call goes through all triangles but writes only its own rows, so calls don't touch each
    // other's samples.
    ForRows(_columns, _rows, [this](int first, int end) {
      for (const Triangle& triangle : _triangles) Rasterise(triangle, first, end);
    });
    PaintShadow();
    PaintSamples();
  }

  // Moves the picture out, so it can be called just once.
  PixelCanvas Take() { return std::move(_picture); }

 private:
  static constexpr int samplesAcross = 2;

  using Surface = CarPortrait::Finish;
  // Already posed in the root's space, so later steps need neither the meshes nor the renderers'
  // transforms.
  struct Triangle {
    Vec3 corners[3], normals[3];
    Vec2 uvs[3];
    Surface surface;
  };
  // Without a triangle where nothing was hit. The first corner's weight is 1 minus the other two.
  struct Sample {
    const Triangle* triangle = nullptr;
    float nearness = 0;  // one over the depth
    Vec2 weights;        // of the second and the third corner
  };

  void Gather(const SceneObject& object, const Matrix& toRoot) {
    for (const Ref<MeshRenderer>& renderer : object.GetAll<MeshRenderer>())
      if (renderer->IsEnabled()) AddTriangles(*renderer, toRoot);
    // An inactive child hides its whole branch. The root's own state isn't asked.
    for (const SceneObject* child : object.Children())
      if (child->IsActive()) Gather(*child, toRoot);
  }

  void AddTriangles(const MeshRenderer& renderer, const Matrix& toRoot) {
    const std::optional<CarPortrait> car = CarPortrait::Of(renderer);
    if (!car && !renderer.mesh) return;
    const Mesh& mesh = car ? car->GetMesh() : *renderer.mesh;
    for (size_t section = 0; section < mesh.SectionCount(); ++section) {
      const Material& material = *renderer.MaterialAt(section);
      // Holds only for ordinary renderers; sections of a car are kept whatever their blend.
      if (!car && material.blend != Material::Blend::Opaque) continue;
      Surface surface{Tinted(material.MainColor(), renderer.color), material.GetNumber("gloss"),
                      material.GetNumber("reflection"), material.GetNumber("glow")};
      const auto [first, count] = mesh.IndexRange(static_cast<int>(section));
      // Indices left over at the end are dropped: 7 of them give two triangles.
      for (uint32_t index = first; index + 2 < first + count; index += 3) {
        Triangle& triangle = _triangles.emplace_back();
        // The first corner decides pose, finish and vertex colour for the whole triangle; only
        // positions, normals and uvs are read from each corner.
        const Vertex& corner = mesh.vertices[mesh.indices[index]];
        const Matrix pose = toRoot * (car ? car->PoseAt(corner) : renderer.Object().LocalToWorld());
        triangle.surface = car ? car->FinishAt(section, corner) : surface;
        if (!car) triangle.surface.color = Tinted(surface.color, UnpackColor(corner.color));
        for (int i = 0; i < 3; ++i) {
          const Vertex& vertex = mesh.vertices[mesh.indices[index + i]];
          triangle.corners[i] = pose.Point(vertex.position);
          triangle.normals[i] = pose.Direction(vertex.normal);
          triangle.uvs[i] = vertex.uv;
        }
      }
    }
  }

  void Frame(const ModelView& view) {
    constexpr float filledShare = 0.9f;  // the rest is for the shadow
    // Starts at a real corner, since a box begun at the origin would include the origin too.
    _bounds = {_triangles[0].corners[0], {}};
    for (const Triangle& triangle : _triangles)
      for (const Vec3& corner : triangle.corners) _bounds.Include(corner);
    // Backs away from the centre along the view, in box diagonals: a diagonal of 5 and a distance
    // of 3 give 15. The distance must be above 0.5 to keep the whole box in front of the eye, as
    // Project divides by the depth.
    _eye = _bounds.center - _rotation * Vec3::Forward() * (2 * Length(_bounds.extents) * view.distance);

    // Measured while _zoom and _shift still have their initial values, so Frame can run only once
    // for a painter.
    Bounds seen{Project(_triangles[0].corners[0]), {}};
    for (const Triangle& triangle : _triangles)
      for (const Vec3& corner : triangle.corners) seen.Include(Project(corner));
    const Vec2 half = _picture.Size() * (samplesAcross / 2.0f);
    // The tighter direction decides. With half = (200, 100) and extents of 0.2 and 0.05, the
    // limits are 1000 and 2000, so the zoom is 900.
    _zoom = filledShare * std::min(half.x / seen.extents.x, half.y / seen.extents.y);
    // Lifts the model by 5% of the half height to give the shadow room. The top still fits, as 0.9
    // + 0.05 stays below 1.
    _shift = Vec2{half.x, half.y * 1.05f} - Vec2{seen.center.x, seen.center.y} * _zoom;
  }

  // In samples; z is one over the depth.
  Vec3 Project(const Vec3& point) const {
    const Vec3 seen = Inverse(_rotation) * (point - _eye);
    return {seen.x / seen.z * _zoom + _shift.x, seen.y / seen.z * _zoom + _shift.y, 1 / seen.z};
  }
  Vec3 SightLine(Vec2 sample) const {
    const Vec2 slope = (sample - _shift) / _zoom;
    return Normalized(_rotation * Vec3{slope.x, slope.y, 1});
  }

  // Only in these rows.
  void Rasterise(const Triangle& triangle, int firstRow, int endRow) {
    const Vec3 a = Project(triangle.corners[0]), b = Project(triangle.corners[1]),
               c = Project(triangle.corners[2]);
    const Vec3 toB = b - a, toC = c - a, low = Min(a, Min(b, c)), high = Max(a, Max(b, c));
    // Twice the area, with a sign for the winding. Triangles seen edge-on have none and would
    // cause a division by zero.
    const float area = toB.x * toC.y - toB.y * toC.x;
    if (area == 0) return;
    for (int y = std::max(firstRow, ToInt(low.y)); y <= std::min(endRow - 1, ToInt(high.y)); ++y)
      for (int x = std::max(0, ToInt(low.x)); x <= std::min(_columns - 1, ToInt(high.x)); ++x) {
        const Vec2 way{static_cast<float>(x) + 0.5f - a.x, static_cast<float>(y) + 0.5f - a.y};
        // Dividing by the signed area makes the weights positive inside for either winding, so
        // back faces are drawn too. For corners (0, 0), (10, 0) and (0, 10), the point (2.5, 3.5)
        // gets 0.25 and 0.35.
        const Vec2 weights{(way.x * toC.y - way.y * toC.x) / area, (toB.x * way.y - toB.y * way.x) / area};
        if (weights.x < 0 || weights.y < 0 || weights.x + weights.y > 1) continue;
        // One over the depth is linear across the picture, unlike the depth itself, so it can be
        // interpolated with these weights.
        const float nearness = a.z + toB.z * weights.x + toC.z * weights.y;
        Sample& sample = _samples[static_cast<size_t>(y) * _columns + x];
        // Starts from 0, so the first hit always counts. At equal nearness the earlier triangle
        // stays, however the rows are divided.
        if (nearness > sample.nearness) sample = {&triangle, nearness, weights};
      }
  }

  // A blurred box on the ground, which also fades out before the picture's edges.
  void PaintShadow() {
    const Vec2 half{_bounds.extents.x, _bounds.extents.z}, size = _picture.Size();
    const float blur = 0.3f * std::min(half.x, half.y);
    const auto cover = [&](Vec2 pixel) {
      const Vec3 sight = SightLine(pixel * samplesAcross);
      // Such a line doesn't go down and has no point on the ground ahead.
      if (sight.y >= 0) return 0.0f;
      // Follows the sight line to the height of the model's lowest point, then measures from the
      // centre of the bounds.
      const Vec3 ground = _eye + sight * ((_bounds.Min().y - _eye.y) / sight.y) - _bounds.center;
      const float inside = -RoundBoxDistance(pixel - size / 2, size / 2, 0);
      // The first factor is 0.7 at the edge of the footprint, 0 one blur outside and 1 a little
      // inside. The second fades over the outer 5% of the picture's height, 5 pixels at a height
      // of 100.
      return Clamp01(0.7f - RoundBoxDistance({ground.x, ground.z}, half, blur * 2) / blur * 0.7f) *
             Clamp01(inside / (0.05f * size.y));
    };
    _picture.Fill(cover, Color{0.01f, 0.02f, 0.08f, 0.55f});
  }

  void PaintSamples() {
    // Divided by picture rows, not sample rows, so the samples of a pixel stay together and each
    // pixel is blended by one call.
    ForRows(_columns, _picture.Height(), [this](int first, int end) { PaintSamples(first, end); });
  }
  void PaintSamples(int firstRow, int endRow) {
    for (int y = firstRow; y < endRow; ++y)
      for (int x = 0; x < _picture.Width(); ++x) {
        const Vec3 sight = SightLine(Vec2{static_cast<float>(x), static_cast<float>(y)} * samplesAcross);
        Vec3 sum;
        float hits = 0;
        for (int i = 0; i < samplesAcross * samplesAcross; ++i) {
          const int row = y * samplesAcross + i / samplesAcross,
                    column = x * samplesAcross + i % samplesAcross;
          if (const Sample& sample = _samples[static_cast<size_t>(row) * _columns + column];
              sample.triangle) {
            sum += Lit(sample, sight);
            ++hits;
          }
        }
        // The mean is taken over the hits only and the misses lower the cover. Three hits of four
        // give their mean colour at 0.75, so edges don't darken.
        if (hits > 0)
          _picture.Blend(x, y, {sum.x / hits, sum.y / hits, sum.z / hits, 1},
                         hits / (samplesAcross * samplesAcross));
      }
  }

  // Light is added up on the squares of the colours, as the shaders do it. The lamps move with the camera.
  Vec3 Lit(const Sample& sample, const Vec3& sight) const {
    const auto& [corners, normals, uvs, surface] = *sample.triangle;
    // Interpolated normals become shorter, and the products below need length 1.
    const Vec3 normal = Normalized(normals[0] * (1 - sample.weights.x - sample.weights.y) +
                                   normals[1] * sample.weights.x + normals[2] * sample.weights.y);
    const Vec2 uv = uvs[0] + (uvs[1] - uvs[0]) * sample.weights.x + (uvs[2] - uvs[0]) * sample.weights.y;
    const Color color = surface.map ? Tinted(surface.color, TexelAt(*surface.map, uv)) : surface.color;
    const Vec3 base{color.r, color.g, color.b};
    const float diffuse =
        0.3f + 0.14f * normal.y + 0.8f * std::max(0.0f, Dot(normal, _toLamp)) + surface.glow;

    const Vec3 mirrored = Reflect(sight, normal);
    // 0 where the surface faces the viewer, 1 where it is seen at a grazing angle. Its fourth
    // power keeps the extra reflection of glossy paint close to the outline.
    const float rim = 1 - Clamp01(-Dot(normal, sight)), rimSquared = rim * rim;
    // Stands in for surroundings to reflect: dark below, brightest just above the horizon and
    // dimmer towards the top. The change takes place while mirrored.y goes from -0.0625 to 0.0625.
    const Vec3 studio = Lerp(Vec3{0.03f, 0.04f, 0.07f}, Vec3{0.62f, 0.78f, 1} * (1.1f - 0.8f * mirrored.y),
                             Clamp01(mirrored.y * 8 + 0.5f));
    // Begins at a cosine of 0.95 and is full at 0.99.
    const float highlight = Clamp01((Dot(mirrored, _toLamp) - 0.95f) * 25);
    const Vec3 light = Lerp(Scale(base, base) * diffuse, studio,
                            0.6f * surface.reflection + 0.35f * surface.gloss * rimSquared * rimSquared) +
                       Vec3::One() * (0.6f * surface.gloss * highlight * highlight);
    // The root undoes the squaring: 0.5 becomes 0.25 and, at a light of 1, 0.5 again. Clamping
    // first keeps negative values out of the root.
    return {std::sqrt(Clamp01(light.x)), std::sqrt(Clamp01(light.y)), std::sqrt(Clamp01(light.z))};
  }

  PixelCanvas _picture;
  const int _columns, _rows;  // of samples
  const Quat _rotation;       // of the camera
  // Computed from _rotation, which must therefore stay declared before it. In the camera's space
  // the lamp is to the left, above and on the viewer's side.
  const Vec3 _toLamp = _rotation * Normalized(Vec3{-0.45f, 0.7f, -0.55f});
  // Must not grow once Rasterise has run, as the samples point into it.
  std::vector<Triangle> _triangles;
  std::vector<Sample> _samples;
  Bounds _bounds;
  Vec3 _eye;
  float _zoom = 1;  // samples for a slope of 1
  Vec2 _shift;      // samples
};

}  // namespace

PixelCanvas PaintModel(const SceneObject& root, const ModelView& view, int width, int height) {
  return ModelPainter(root, view, width, height).Take();
}

}  // namespace zr
