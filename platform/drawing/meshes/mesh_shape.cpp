/*
 * Turns described shapes into triangles. AddTo builds a shape in a mesh of its own, by its kind,
 * lets ComputeNormals derive the normals from the winding, packs colour and glow, and then appends
 * that part once for each copy. The builders of round, drawn and skinned shapes lay out points row
 * by row for AddGrid, and the order of rows and columns decides which side faces outwards.
 * Builders expect an empty mesh, as some rewrite all vertices or count from zero. Bad input throws
 * before the target mesh is touched.
 */
#include "platform/drawing/meshes/mesh_shape.h"

#include "platform/drawing/meshes/mesh.h"
#include "platform/maths/catmull_rom.h"

namespace zr {

namespace {

// Adds a quad with its corners clockwise seen from the front.
void AddQuad(Mesh& mesh, const Vec3& a, const Vec3& b, const Vec3& c, const Vec3& d) {
  const auto first = static_cast<uint32_t>(mesh.vertices.size());
  // The sum over both triangles also serves a bent quad, or one with a collapsed half. For a box,
  // MapBox reads this normal before ComputeNormals replaces it.
  const Vec3 normal = Normalized(Cross(b - a, c - a) + Cross(c - a, d - a));
  const Vec2 uvs[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  const Vec3 corners[] = {a, b, c, d};
  for (int i = 0; i < 4; ++i) mesh.vertices.push_back({corners[i], normal, uvs[i]});
  for (uint32_t i : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(first + i);
}

// Quads over a grid of columns by rows points, row after row. Collapsed quads are left out.
void AddGrid(Mesh& mesh, const std::vector<Vec3>& points, int columns, int rows) {
  // Both counts must be at least 2, since the texture coordinates are divided by one less.
  const auto first = static_cast<uint32_t>(mesh.vertices.size());
  for (int row = 0; row < rows; ++row)
    for (int column = 0; column < columns; ++column)
      mesh.vertices.push_back({points[static_cast<size_t>(row * columns + column)],
                               {},
                               {static_cast<float>(column) / static_cast<float>(columns - 1),
                                static_cast<float>(row) / static_cast<float>(rows - 1)}});
  auto add = [&](uint32_t a, uint32_t b, uint32_t c) {
    const Vec3 &pa = mesh.vertices[a].position, &pb = mesh.vertices[b].position,
               &pc = mesh.vertices[c].position;
    // The cross product is twice the area long, so triangles below about 5e-7 are dropped. At a
    // pole, where a whole row is one point, one triangle of each quad goes.
    if (LengthSquared(Cross(pb - pa, pc - pa)) > 1e-12f) mesh.indices.insert(mesh.indices.end(), {a, b, c});
  };
  for (int row = 0; row + 1 < rows; ++row)
    for (int column = 0; column + 1 < columns; ++column) {
      const uint32_t a = first + static_cast<uint32_t>(row * columns + column),
                     b = a + static_cast<uint32_t>(columns);
      add(a, b, b + 1);
      add(a, b + 1, a + 1);
    }
}

// Closes the end of a tube: the ring of points that starts at `first`.
void AddCap(Mesh& mesh, uint32_t first, uint32_t count, float facing) {
  // The last point of the ring repeats the first, so `count` points have count - 1 edges between
  // them.
  Vec3 middle;
  for (uint32_t i = 0; i < count; ++i)
    middle += mesh.vertices[first + i].position / static_cast<float>(count);
  const auto center = static_cast<uint32_t>(mesh.vertices.size());
  mesh.vertices.push_back({middle, {}, {}});
  for (uint32_t i = first; i + 1 < first + count; ++i) {
    const Vec3 &a = mesh.vertices[i].position, &b = mesh.vertices[i + 1].position;
    // The sign of each turn picks the order of its two points, so the cap faces +z for a `facing`
    // of 1, whichever way the ring runs.
    const float turn = Cross(a - middle, b - middle).z * facing;
    if (std::fabs(turn) < 1e-9f) continue;
    mesh.indices.insert(mesh.indices.end(), {center, turn > 0 ? i : i + 1, turn > 0 ? i + 1 : i});
  }
}

// Metres along the faces, so that textures keep their size.
void MapBox(Mesh& mesh) {
  for (Vertex& vertex : mesh.vertices) {
    const Vec3 &p = vertex.position, &n = vertex.normal;
    const float x = std::fabs(n.x), y = std::fabs(n.y), z = std::fabs(n.z);
    // The texture is projected along the largest part of the normal, with ties going to x, then y.
    // A top face takes {x, z}.
    vertex.uv = x >= y && x >= z ? Vec2{p.z, p.y} : y >= z ? Vec2{p.x, p.z} : Vec2{p.x, p.y};
  }
}

// A box whose edges and corners are cut: 6 faces, 12 strips, 8 triangles, found by the signs of their normals.
void AddBox(Mesh& mesh, const Vec3& size, float bevel) {
  const Vec3 half = size / 2;
  const float cut = std::min({bevel, half.x, half.y, half.z});
  auto corner = [&](const Vec3& sign, int axis) {  // the corner's point that lies on the face of the axis
    // For a size of 2 and a cut of 0.1, the corner (1, 1, 1) has the point (1, 0.9, 0.9) on its x
    // face. Indexing from &x relies on x, y and z lying next to each other.
    Vec3 inset = half - Vec3{cut, cut, cut};
    (&inset.x)[axis] += cut;
    return Scale(sign, inset);
  };
  for (int axis = 0; axis < 3; ++axis) {
    const int u = (axis + 1) % 3, v = (axis + 2) % 3;
    for (float side : {-1.0f, 1.0f}) {
      auto sign = [&](float su, float sv) {
        Vec3 s;
        (&s.x)[axis] = side, (&s.x)[u] = su, (&s.x)[v] = sv;
        return s;
      };
      // Starting at -side reverses the order for the negative face, so that both faces wind
      // clockwise seen from outside.
      AddQuad(mesh, corner(sign(-side, -1), axis), corner(sign(side, -1), axis), corner(sign(side, 1), axis),
              corner(sign(-side, 1), axis));
      if (cut <= 0) continue;
      // Each face adds just the strips towards the next axis, so each of the 12 edges is made
      // once. `turn` reverses a strip when exactly one of its two signs is negative.
      for (float other : {-1.0f, 1.0f}) {  // the strip between the faces of `axis` and `u`
        const float turn = side * other;
        const Vec3 low = sign(other, -turn), high = sign(other, turn);
        AddQuad(mesh, corner(low, axis), corner(low, u), corner(high, u), corner(high, axis));
      }
    }
  }
  if (cut <= 0) return;
  for (int i = 0; i < 8; ++i) {
    const Vec3 s{i & 1 ? 1.0f : -1.0f, i & 2 ? 1.0f : -1.0f, i & 4 ? 1.0f : -1.0f};
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    // An odd number of negative signs mirrors the corner, so two points change places to keep the
    // triangle facing outwards.
    const bool turned = s.x * s.y * s.z < 0;
    for (int axis : {0, turned ? 2 : 1, turned ? 1 : 2})
      mesh.vertices.push_back({corner(s, axis), Normalized(s), {}});
    for (uint32_t k : {0, 1, 2}) mesh.indices.push_back(first + k);
  }
}

// Turns a profile in the (x, radius) plane about the x axis.
void AddTurned(Mesh& mesh, const std::vector<Vec2>& profile, const Vec3& size, int segments) {
  // The profile must run from +x to -x for the faces to point outwards. The last column wraps to
  // angle 0 and repeats the first points exactly, so ComputeNormals can smooth the seam while u
  // still reaches 1.
  std::vector<Vec3> points;
  for (const Vec2& p : profile)
    for (int i = 0; i <= segments; ++i) {
      const float angle = static_cast<float>(i % segments) / static_cast<float>(segments) * 2 * pi;
      points.push_back(Scale({p.x, p.y * std::cos(angle), p.y * std::sin(angle)}, size));
    }
  AddGrid(mesh, points, segments + 1, static_cast<int>(profile.size()));
}

// Draws a closed outline of unit size upwards through levels, each a width, a height and a depth, and closes both ends.
// Texture coordinates are metres around the lowest level, and upwards.
void AddUpright(Mesh& mesh, std::vector<Vec3> levels, const std::vector<Vec2>& outline) {
  if (levels.size() < 2) throw std::invalid_argument("An upright shape needs two points");
  // The girth is read before a level of zero width comes to the front. The two extra levels
  // collapse to a point and so close the ends. Levels must go upwards, or the sides face inwards.
  const float girth = levels.front().x * pi;
  levels.insert(levels.begin(), {0, levels.front().y, 0});
  levels.push_back({0, levels.back().y, 0});
  std::vector<Vec3> points;
  for (const Vec3& level : levels)
    for (size_t i = 0; i <= outline.size(); ++i)
      points.push_back(
          {outline[i % outline.size()].x * level.x, level.y, outline[i % outline.size()].y * level.z});
  AddGrid(mesh, points, static_cast<int>(outline.size()) + 1, static_cast<int>(levels.size()));
  for (Vertex& vertex : mesh.vertices) vertex.uv = {vertex.uv.x * girth, vertex.position.y};
}

std::vector<Vec2> UnitCircle(int segments) {
  std::vector<Vec2> outline;
  for (int i = 0; i < segments; ++i) {
    // The half step turns a flat side towards -z: with 4 segments the first point is at 45
    // degrees, about (0.35, -0.35).
    const float angle = (static_cast<float>(i) + 0.5f) / static_cast<float>(segments) * 2 * pi;
    outline.push_back({std::sin(angle) / 2, -std::cos(angle) / 2});
  }
  return outline;
}

void AddBeam(Mesh& mesh, const std::vector<Vec3>& line, float thickness) {
  // Each stretch of the line is a square tube of its own with open ends. Its first corner comes
  // twice to close it all round.
  for (size_t i = 0; i + 1 < line.size(); ++i) {
    const Quat along = Quat::FromTo(Vec3::Up(), line[i + 1] - line[i]);
    std::vector<Vec3> points;
    for (const Vec3& end : {line[i], line[i + 1]})
      for (const Vec3& corner : {Vec3{-1, 0, -1}, {1, 0, -1}, {1, 0, 1}, {-1, 0, 1}, {-1, 0, -1}})
        points.push_back(end + along * corner * (thickness / 2));
    AddGrid(mesh, points, 5, 2);
  }
}

// Puts `steps` points on each stretch of a curve through the given ones: 4 points and 3 steps give
// 3 * 3 + 1 = 10. It needs at least two points, because the neighbours beyond the ends are
// extrapolated from the outermost two.
template <class V>
std::vector<V> Smooth(const std::vector<V>& points, int steps) {
  std::vector<V> result;
  const auto last = static_cast<int>(points.size()) - 1;
  auto at = [&](int i) {
    return i < 0 ? points[0] * 2 - points[1] : i > last ? points[last] * 2 - points[last - 1] : points[i];
  };
  for (int i = 0; i < last; ++i)
    for (int step = 0; step < steps; ++step)
      result.push_back(CatmullRom<V>(at(i - 1), at(i), at(i + 1), at(i + 2),
                                     static_cast<float>(step) / static_cast<float>(steps)));
  result.push_back(points.back());
  return result;
}

void AddSkin(Mesh& mesh, const std::vector<MeshShape::Ring>& rings, int steps, bool mirrored) {
  if (rings.size() < 2) throw std::invalid_argument("A skin needs two rings");
  const size_t count = rings[0].points.size();
  std::vector<std::vector<Vec3>> lines(count);  // lengthwise
  for (const MeshShape::Ring& ring : rings) {
    if (ring.points.size() != count || count < 2)
      throw std::invalid_argument("All rings of a skin need equally many points");
    for (size_t i = 0; i < count; ++i) lines[i].push_back({ring.points[i].x, ring.points[i].y, ring.z});
  }
  // Smoothing lengthwise first creates the additional rows, each of which is then smoothed across.
  for (std::vector<Vec3>& line : lines) line = Smooth(line, steps);
  std::vector<Vec3> points;
  int columns = 0;
  for (size_t row = 0; row < lines[0].size(); ++row) {
    std::vector<Vec3> across;
    for (const std::vector<Vec3>& line : lines) across.push_back(line[row]);
    across = Smooth(across, steps);
    if (mirrored) {
      const size_t half = across.size();
      std::vector<Vec3> whole;
      // Point 0 isn't repeated, so it has to lie on the mirror plane x = 0 for the halves to
      // match. 4 points become 7: 3, 2, 1 mirrored, then 0 to 3.
      for (size_t i = half; i-- > 1;) whole.push_back(Scale(across[i], {-1, 1, 1}));
      whole.insert(whole.end(), across.begin(), across.end());
      across = std::move(whole);
    }
    columns = static_cast<int>(across.size());
    points.insert(points.end(), across.begin(), across.end());
  }
  const auto rows = static_cast<int>(lines[0].size());
  AddGrid(mesh, points, columns, rows);
  // A skin whose first row doesn't end where it starts is an open sheet and gets no caps.
  if (points[0] != points[static_cast<size_t>(columns - 1)]) return;
  // Each cap looks away from the other end, whether z rises or falls along the rings.
  const float facing = Sign(rings.back().z - rings.front().z);
  AddCap(mesh, 0, static_cast<uint32_t>(columns), -facing);
  AddCap(mesh, static_cast<uint32_t>(columns * (rows - 1)), static_cast<uint32_t>(columns), facing);
}

}  // namespace

void MeshShape::AddTo(Mesh& mesh) const {
  Mesh part;
  const int around = std::max(segments, 3);
  switch (kind) {
    case Kind::Box:
      AddBox(part, size, bevel);
      MapBox(part);
      break;
    case Kind::Cylinder: {
      // The profile has unit size, so the bevel is divided by each side. Size (2, 1, 1) and bevel
      // 0.1 give an edge of 0.45 and a radius of 0.4. Without a bevel the extra rows coincide and
      // AddGrid leaves their quads out.
      const float cut = std::min(bevel, 0.5f * std::min(size.x, size.y));
      const float edge = 0.5f - cut / size.x, radius = 0.5f - cut / size.y;
      AddTurned(part, {{0.5f, 0}, {0.5f, radius}, {edge, 0.5f}, {-edge, 0.5f}, {-0.5f, radius}, {-0.5f, 0}},
                size, around);
      break;
    }
    case Kind::Sphere: {
      std::vector<Vec2> profile;
      for (int i = 0; i <= around / 2; ++i) {
        const float angle = static_cast<float>(i) / static_cast<float>(around / 2) * pi;
        profile.push_back({std::cos(angle) / 2, std::sin(angle) / 2});
      }
      AddTurned(part, profile, size, around);
      break;
    }
    case Kind::Plane: {
      const Vec3 half = size / 2;
      AddQuad(part, {-half.x, 0, -half.z}, {-half.x, 0, half.z}, {half.x, 0, half.z}, {half.x, 0, -half.z});
      for (Vertex& vertex : part.vertices) vertex.uv = {vertex.position.x, vertex.position.z};
      break;
    }
    case Kind::Skin: AddSkin(part, rings, std::max(smoothness, 1), mirrored); break;
    case Kind::Triangles:
      for (const Vec3& point : points) part.vertices.push_back({point, {}, {point.x, point.z}});
      for (int32_t index : indices) {
        if (index < 0 || static_cast<size_t>(index) >= points.size())
          throw std::invalid_argument("An index has no point");
        part.indices.push_back(static_cast<uint32_t>(index));
      }
      if (indices.size() % 3) throw std::invalid_argument("Indices come in threes");
      break;
    case Kind::Stack:
      AddUpright(part, points, {{-0.5f, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}, {-0.5f, 0.5f}});
      break;
    case Kind::Lathe: AddUpright(part, points, UnitCircle(around)); break;
    case Kind::Beam: AddBeam(part, points, size.x); break;
    case Kind::Picture:
      part.AddQuad({}, {size.x / 2, 0, 0}, {0, size.y / 2, 0});
      // A region with x 0.5 and width 0.25 maps u from 0..1 to 0.5..0.75.
      for (Vertex& vertex : part.vertices)
        vertex.uv = {region.x + vertex.uv.x * region.width, region.y + vertex.uv.y * region.height};
      break;
  }
  part.ComputeNormals(smoothing);
  // The grid of a stack has no normals until ComputeNormals has run, so its mapping has to wait.
  // The quads of a box bring theirs along.
  if (kind == Kind::Stack) MapBox(part);
  constexpr float mostGlow = 2;
  // Alpha also carries the glow: 0 leaves it unchanged, 1 halves it, and 2 or more gives 0, as
  // PackColor clamps.
  const uint32_t packed = PackColor({color.r, color.g, color.b, color.a * (1 - glow / mostGlow)});
  for (Vertex& vertex : part.vertices) vertex.color = packed;
  part.sections = {{material, 0, static_cast<uint32_t>(part.indices.size())}};

  // The first copy lies at position and rotation alone, since its `times` is 0. The third uses
  // twice the step and twice the turn. A count of 0 adds nothing.
  for (int copy = 0; copy < count; ++copy) {
    const auto times = static_cast<float>(copy);
    const Matrix pose =
        Matrix::Pose(step * times, Quat::Euler(turn * times)) * Matrix::Pose(position, Quat::Euler(rotation));
    mesh.Append(part, pose);
    // A mirrored skin already contains both halves.
    if (mirrored && kind != Kind::Skin) mesh.Append(part, Matrix::Pose({}, {}, {-1, 1, 1}) * pose);
  }
}

bool MeshShape::MakeCoarser() {
  const bool isRound = kind == Kind::Cylinder || kind == Kind::Sphere || kind == Kind::Lathe;
  // This must be decided before the fields change. Repeated calls take 16 segments to 8 and then
  // 6, where they stay; 5 stay 5.
  const bool can = bevel > 0 || (isRound && segments > 6) || (kind == Kind::Skin && smoothness > 1);
  bevel = 0;
  segments = std::max(segments / 2, std::min(segments, 6));
  smoothness = std::max(smoothness / 2, 1);
  return can;
}

void MeshShape::Ring::Describe(FieldTable& table) {
  table.Field("z", &Ring::z);
  table.Field("points", &Ring::points);
}

void MeshShape::Describe(FieldTable& table) {
  table.Field("kind", &MeshShape::kind);
  table.Field("material", &MeshShape::material);
  table.Field("color", &MeshShape::color).Field("glow", &MeshShape::glow);
  table.Field("position", &MeshShape::position);
  table.Field("rotation", &MeshShape::rotation);
  table.Field("size", &MeshShape::size);
  table.Field("bevel", &MeshShape::bevel);
  table.Field("segments", &MeshShape::segments);
  table.Field("smoothness", &MeshShape::smoothness);
  table.Field("smoothing", &MeshShape::smoothing);
  table.Field("mirrored", &MeshShape::mirrored);
  table.Field("rings", &MeshShape::rings);
  table.Field("points", &MeshShape::points);
  table.Field("indices", &MeshShape::indices);
  table.Field("region", &MeshShape::region);
  table.Field("count", &MeshShape::count).Field("step", &MeshShape::step).Field("turn", &MeshShape::turn);
}

}  // namespace zr
