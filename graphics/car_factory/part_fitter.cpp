/*
 * Sets library parts onto a car body whose bare triangles the constructor has sorted by the view
 * that sees them. Fit finds the pieces behind a line's name and the depth at which each repeat
 * meets the body, then hands them to AddPiece, which builds a solid or a patch and appends it to
 * the body or the lamps. The sorted triangles are copies taken once, so parts added later never
 * carry other parts, and the fitter has to be constructed before anything is fitted.
 */
#include "graphics/car_factory/part_fitter.h"

#include <algorithm>

#include "platform/core/log.h"
#include "platform/drawing/meshes/mesh_shape.h"

namespace zr {

namespace {

// The roll about the forward axis is applied last, after the two Euler turns.
Quat TurnOf(const CarPart& part) {
  return Quat::AngleAxis(part.turn.x, Vec3::Forward()) * Quat::Euler(part.turn.y, part.turn.z, 0);
}

Vec2 InView(const Vec3& point) { return {point.x, point.y}; }

}  // namespace

PartFitter::PartFitter(CarMeshes& meshes, const PaintMapLayout& layout, MeshDetail detail)
    : _meshes(meshes), _layout(layout), _isFine(detail == MeshDetail::Fine) {
  for (const View view : {View::Front, View::Rear, View::Side, View::Top}) {
    const Matrix axes = AxesOf(view);  // each is its own inverse
    for (const Mesh* mesh : {&meshes.body, &meshes.windows})
      for (size_t i = 0; i < mesh->indices.size(); i += 3) {
        Triangle triangle;
        for (size_t k = 0; k < 3; ++k) {
          const Vertex& vertex = mesh->vertices[mesh->indices[i + k]];
          triangle[k] = {axes.Point(vertex.position), axes.Direction(vertex.normal)};
        }
        // The three normals are summed, so a rounded triangle counts as facing the view if it does
        // so on the whole.
        if (triangle[0].normal.z + triangle[1].normal.z + triangle[2].normal.z > 0)
          _facing[static_cast<size_t>(view)].push_back(triangle);
      }
  }
}

// In each view z points out of the car towards the onlooker. Side swaps x with z, so (1, 2, 3)
// becomes (3, 2, 1), and Top swaps y with z.
Matrix PartFitter::AxesOf(View view) {
  Matrix axes;
  if (view == View::Rear) axes.m[2][2] = -1;
  if (view == View::Side) std::swap(axes.m[0], axes.m[2]);
  if (view == View::Top) std::swap(axes.m[1], axes.m[2]);
  return axes;
}

Vertex PartFitter::Meet(View view, Vec2 place, Vec2 inside) const {
  constexpr int tries = 10;
  constexpr float seam = -1e-4f;
  // The first share is 0, the place itself. The later ones matter only for a place beside the
  // body.
  for (const float share : EvenSteps(0, 1, tries)) {
    const Vec2 at = Lerp(place, inside, share);
    std::optional<Vertex> outermost;
    for (const auto& [a, b, c] : _facing[static_cast<size_t>(view)]) {
      const Vec3 toB = b.position - a.position, toC = c.position - a.position;
      const Vec2 way = at - InView(a.position);
      const float area = toB.x * toC.y - toB.y * toC.x;
      // u and v are the weights of b and c. An edge-on triangle has no area and makes them
      // infinite or NaN, which the negated test below refuses. The slightly negative seam keeps a
      // place on a shared edge from slipping between two triangles.
      const float u = (way.x * toC.y - way.y * toC.x) / area, v = (toB.x * way.y - toB.y * way.x) / area;
      if (!(u >= seam && v >= seam && 1 - u - v >= seam)) continue;
      const Vec3 point = a.position + toB * u + toC * v;
      if (!outermost || point.z > outermost->position.z)
        outermost = Vertex{point, Normalized(a.normal * (1 - u - v) + b.normal * u + c.normal * v)};
    }
    if (outermost) return *outermost;
  }
  // Nothing was met all the way to `inside`, so the place stays on the view's zero plane and faces
  // the onlooker.
  return {{place.x, place.y, 0}, Vec3::Forward()};
}

void PartFitter::Fit(const CarPart& line) {
  const auto* group = CarPartLibrary::Find(CarPartLibrary::Instance().parts, line.name);
  CarPart alone;  // a line may also name a piece itself
  alone.name = line.name;
  alone.round = line.round;
  for (const CarPart& part : line.Repeated()) {
    Vec3 place = part.at;
    // Under a view, at.z is a distance from the surface, so the depth of the body is added to it.
    // With View::At the place is already in the axes of the car.
    if (part.view != View::At)
      place.z += Meet(part.view, InView(place), InView(AxesOf(part.view).Point(_layout.Covered().center)))
                     .position.z;
    const Matrix pose = Matrix::Pose(place, TurnOf(part), part.size);
    // `alone` has no place or size of its own, since `pose` already holds those of the line and
    // would otherwise count twice.
    for (const CarPart& pieces : group ? group->lines : std::vector{alone})
      for (const CarPart& piece : pieces.Repeated()) {
        AddPiece(part, pose, piece);
        if (piece.pair) AddPiece(part, pose * MirrorInX(), piece);
      }
  }
}

void PartFitter::AddPiece(const CarPart& part, const Matrix& partPose, const CarPart& piece) {
  constexpr float smallestCoarse = 0.105f;  // metres
  const Matrix pose = partPose * Matrix::Pose(piece.at, TurnOf(piece), piece.size);
  const bool isPatch = (piece.name == "patch" || piece.name == "bulge") && part.view != View::At;
  // The middle side decides what is too small from afar. A pipe of 1.2 by 0.05 by 0.05 goes, as
  // its middle side is 0.05, while a plate of 0.5 by 0.3 by 0.01 stays. A patch has no depth, so
  // its narrower side is the middle one.
  std::array<float, 3> sides{Length(pose.Direction(Vec3::Right())), Length(pose.Direction(Vec3::Up())),
                             isPatch ? 0 : Length(pose.Direction(Vec3::Forward()))};
  std::ranges::sort(sides);
  const CarSurface surface = piece.surface.value_or(part.surface.value_or(CarSurface::Paint));
  if (!_isFine && sides[1] < smallestCoarse && !IsGlass(surface)) return;

  Mesh built;
  if (isPatch)
    AddPosed(built, BuildPatch(part.view, pose, piece, piece.at.z + part.at.z * 100), AxesOf(part.view));
  else
    AddPosed(built, BuildSolid(piece), AxesOf(part.view) * pose);
  Mesh& target = IsGlass(surface) ? _meshes.lamps : _meshes.body;
  // Apply has to use the vertices before the next AddPosed, which may move the target's storage.
  _layout.Apply(AddPosed(target, built, {}), surface);
  // In the side view at.x runs along the car, so it says nothing about the middle and the part
  // always has a twin unless it is single. In other views a part at x = 0 would only be doubled in
  // place.
  if (!part.single && (part.view == View::Side || part.at.x != 0))
    _layout.Apply(AddPosed(target, built, MirrorInX()), surface);
}

// `lift` counts layers, each of which covers those below it. A bulge is a patch that swells by its third size.
Mesh PartFitter::BuildPatch(View view, const Matrix& pose, const CarPart& piece, float lift) const {
  // The part's at.z in metres counts 100 layers each: 0.02 gives a lift of 2, and a fine patch
  // floats 0.012 + 0.016 = 0.028 above the body.
  const float cell = _isFine ? 0.17f : 0.5f, height = (_isFine ? 0.012f : 0.025f) + 0.008f * lift;
  const bool isBulge = piece.name == "bulge";
  const Vec2 half = Vec2{Length(pose.Direction(Vec3::Right())), Length(pose.Direction(Vec3::Up()))} / 2;
  const float radius = std::min(half.x, half.y) * (isBulge ? 1 : piece.round);
  const auto stepsAlong = [&](float end) {  // even over the straight part, and closer round the corners
    const float straight = end - radius;
    std::vector<float> steps{0};
    // With an end of 0.5 and a radius of 0.2 the fine steps are -0.3, -0.15, 0, 0.15 and 0.3, and
    // the loop then adds 0.42 and 0.5 on both sides. A full disc has no straight part and starts
    // from the single 0.
    if (straight > 1e-3f) steps = EvenSteps(-straight, straight, ToInt(std::ceil(2 * straight / cell)));
    for (const float share : radius == 0 ? std::vector<float>{}
                             : _isFine   ? std::vector{0.6f, 1.0f}
                                         : std::vector{1.0f}) {
      steps.insert(steps.begin(), -straight - share * radius);
      steps.push_back(straight + share * radius);
    }
    return steps;
  };
  // A rectangle whose corner squares are drawn into quarter discs; z is 0 at its rim and 1 within the straight part.
  const Sheet rounded = [&](float u, float v) {
    const Vec2 inner{Clamp(u, radius - half.x, half.x - radius), Clamp(v, radius - half.y, half.y - radius)};
    const Vec2 way = (Vec2{u, v} - inner) / std::max(radius, 1e-3f);
    // `out` measures the way as a square does, so each square ring becomes a round one: the corner
    // (1, 1) lands at about (0.71, 0.71) of the radius.
    const float out = std::min(std::max(std::fabs(way.x), std::fabs(way.y)), 1.0f);
    const Vec2 point = inner + Normalized(way) * (out * radius);
    return Vec3{point.x / half.x / 2, point.y / half.y / 2, 1 - out * out * out};
  };
  Mesh flat, patch;
  AddSheet(flat, rounded, stepsAlong(half.x), stepsAlong(half.y));
  for (Vertex& vertex : AddPosed(patch, flat, pose)) {
    // Has to be read before Meet replaces the whole vertex. Meet searches towards the patch's
    // centre, so a patch that hangs over the edge of the body is drawn back onto it.
    const float swell = isBulge ? vertex.position.z - pose.Translation().z : 0;
    vertex = Meet(view, InView(vertex.position), InView(pose.Translation()));
    vertex.position += vertex.normal * height + Vec3::Forward() * swell;
  }
  // A flat patch keeps the normals of the body and is shaded like it, but a swollen one has a
  // shape of its own.
  if (isBulge) patch.ComputeNormals(80);
  return patch;
}

// All fill the cube from -0.5 to 0.5.
Mesh PartFitter::BuildSolid(const CarPart& piece) const {
  MeshShape shape;
  shape.segments = _isFine ? 12 : 5;
  shape.smoothing = _isFine ? 50 : 65;
  shape.bevel = _isFine ? piece.round / 4 : 0;
  if (piece.name == "pipe" || piece.name == "drum") {
    shape.kind = MeshShape::Kind::Cylinder;
    if (piece.name == "drum") shape.rotation = {0, 90, 0};
  } else if (piece.name == "ball") {
    // An unknown name is logged below and still yields the same solid as a box.
    shape.kind = MeshShape::Kind::Sphere;
  } else if (piece.name != "box" && piece.name != "wedge" && piece.name != "spike") {
    LogError("content/cars/parts/library.json: there is no part {0}", piece.name);
  }
  Mesh solid;
  shape.AddTo(solid);
  if (piece.name != "wedge" && piece.name != "spike") return solid;
  // A wedge keeps only a short edge at the low end of its second axis, and a spike only a point.
  for (Vertex& vertex : solid.vertices) {
    Vec3& point = vertex.position;
    // Nothing changes at z = -0.5. At z = 0.5 the top of a wedge sinks from 0.5 to -0.25 while its
    // bottom stays, and a spike shrinks from 0.5 to 0.025 in x and y.
    const float kept = Lerp(1, piece.name == "wedge" ? 0.25f : 0.05f, point.z + 0.5f);
    point = piece.name == "wedge" ? Vec3{point.x, (point.y + 0.5f) * kept - 0.5f, point.z}
                                  : Vec3{point.x * kept, point.y * kept, point.z};
  }
  solid.ComputeNormals(30);
  return solid;
}

}  // namespace zr
