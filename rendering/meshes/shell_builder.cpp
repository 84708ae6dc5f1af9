/*
 * Finds the triangle edges of a section that have no partner in texture space, links them into
 * chains and lays a band of triangles along each chain. FindBorderRibs collects and filters the
 * edges, TakeChain orders them, and AddBand emits a quad for each edge plus the filling at each
 * turn. Only texture coordinates are moved outwards; positions and normals stay those of the
 * border, averaged at the turns. CheckEdge relies on the ribs being sorted by the u of their
 * start.
 */
#include "rendering/meshes/shell_builder.h"

#include "rendering/meshes/mesh_attributes.h"

namespace zr {
namespace {

using Rib = ShellBuilder::Rib;

// The limit is a squared length, so points less than 0.00001 apart count as equal.
template <class V>
bool IsSamePoint(const V& a, const V& b) {
  return LengthSquared(a - b) < 1e-10f;
}

float StartU(const Rib& rib) { return rib.start.uv.x; }

// An edge inside an island occurs once in each of its two triangles, in either direction, so a rib
// is on the border when no other rib joins the same two points.
std::vector<Rib> FindBorderRibs(const Mesh& mesh, int section) {
  std::vector<Rib> ribs;
  const auto [first, count] = mesh.IndexRange(section);
  for (size_t i = first; i + 2 < first + count; i += 3) {
    const Vertex &a = mesh.vertices[mesh.indices[i]], &b = mesh.vertices[mesh.indices[i + 1]],
                 &c = mesh.vertices[mesh.indices[i + 2]];
    // The third argument is the corner opposite the edge, from which Rib learns which side is
    // outside.
    ribs.insert(ribs.end(), {{a, b, c.uv}, {c, a, b.uv}, {b, c, a.uv}});
  }
  std::ranges::stable_sort(ribs, {}, StartU);
  std::vector<Rib> border;
  // This has to be a reference: CheckEdge recognises the ignored rib by its address, and a copy
  // would be taken for a second edge.
  for (const Rib& rib : ribs)
    if (ShellBuilder::CheckEdge(rib.start.uv, rib.end.uv, ribs, rib) &&
        ShellBuilder::CheckEdge(rib.end.uv, rib.start.uv, ribs, rib))
      border.push_back(rib);
  return border;
}

// Removes the first rib and those that continue it, and gives them in their order, all pointing the same way.
std::vector<Rib> TakeChain(std::vector<Rib>& ribs) {
  std::vector<Rib> chain;
  for (auto next = ribs.begin(); next != ribs.end();) {
    chain.push_back(*next);
    ribs.erase(next);
    const Vec2 end = chain.back().end.uv;
    next = std::ranges::find_if(
        ribs, [&](const Rib& rib) { return IsSamePoint(rib.start.uv, end) || IsSamePoint(rib.end.uv, end); });
    // Swapping the ends leaves the normal and axis valid, since they depend on where the triangle
    // lies and not on the rib's direction.
    if (next != ribs.end() && !IsSamePoint(next->start.uv, end)) next->Swap();
  }
  return chain;
}

// Only the most recent vertices are searched for an equal one: that finds those of the neighbouring triangles.
void AddWelded(Mesh& mesh, std::initializer_list<Vertex> corners) {
  constexpr size_t window = 32;
  for (const Vertex& corner : corners) {
    const auto isEqual = [&](const Vertex& old) {
      return IsSamePoint(old.position, corner.position) && IsSamePoint(old.normal, corner.normal) &&
             IsSamePoint(old.uv, corner.uv);
    };
    size_t index = mesh.vertices.size() - std::min(window, mesh.vertices.size());
    while (index < mesh.vertices.size() && !isEqual(mesh.vertices[index])) ++index;
    // A search without a match ends at the size of the list, which is then the index of the vertex
    // added here.
    if (index == mesh.vertices.size()) mesh.vertices.push_back({corner.position, corner.normal, corner.uv});
    mesh.indices.push_back(static_cast<uint32_t>(index));
  }
}

// The quad along a rib, and the fan that fills the gap to the next rib's quad where the border turns.
void AddBand(Mesh& mesh, const Rib& rib, const Rib& next, float offset) {
  const auto pushed = [offset](Vertex vertex, Vec2 direction) {
    vertex.uv += direction * offset;
    return vertex;
  };
  const Vec2 axis = rib.tcPrimaryAxis, nextAxis = next.tcPrimaryAxis;
  const Vertex outerEnd = pushed(rib.end, axis), nextOuterStart = pushed(next.start, nextAxis);
  AddWelded(mesh, {rib.start, outerEnd, pushed(rib.start, axis), rib.start, rib.end, outerEnd});

  // The two ribs meet in texture space but may come from different vertices, so the turn uses the
  // mean of their positions and normals.
  const Vertex corner{(next.start.position + rib.end.position) / 2, (next.start.normal + rib.end.normal) / 2,
                      rib.end.uv};
  // For ribs with some length, both axes are unit vectors along u or v. The result is 1 when the
  // quads already meet, 0 for a quarter turn, which takes two triangles, and -1 when the border
  // doubles back, which takes three.
  const float alignment = Dot(axis, nextAxis);
  if (std::fabs(alignment) < 0.5f) {
    const Vertex tip = pushed(corner, axis + nextAxis);
    AddWelded(mesh, {corner, outerEnd, tip, corner, tip, nextOuterStart});
  } else if (alignment < -0.5f) {
    Vec2 around{axis.y, -axis.x};
    // The sideways step must lead past the tip, which is the side that both normals lean towards;
    // the chain's direction may have given the opposite one.
    if (Dot(around, rib.tcNormal) < 0 || Dot(around, next.tcNormal) < 0) around = -around;
    const Vertex firstTip = pushed(corner, axis + around);
    const Vertex secondTip = pushed({corner.position, corner.normal, next.start.uv}, nextAxis + around);
    AddWelded(mesh,
              {corner, outerEnd, firstTip, corner, firstTip, secondTip, corner, secondTip, nextOuterStart});
  }
}

}  // namespace

ShellBuilder::Rib::Rib(const Vertex& start, const Vertex& end, Vec2 opposite) : start(start), end(end) {
  const Vec2 along = end.uv - start.uv, across{-along.y, along.x};
  // For an edge from (0, 0) to (1, 0) with the opposite corner at (0, 1), across is (0, 1). It
  // points into the triangle, so the normal becomes (0, -1).
  tcNormal = Normalized(Dot(across, opposite - start.uv) > 0 ? -across : across);
  tcPrimaryAxis =
      Normalized(std::fabs(tcNormal.x) > std::fabs(tcNormal.y) ? Vec2{tcNormal.x, 0} : Vec2{0, tcNormal.y});
}

bool ShellBuilder::CheckEdge(Vec2 tc1, Vec2 tc2, std::span<const Rib> ribs, const Rib& ignored) {
  return std::ranges::none_of(std::ranges::equal_range(ribs, tc1.x, {}, StartU), [&](const Rib& rib) {
    return &rib != &ignored && IsSamePoint(rib.start.uv, tc1) && IsSamePoint(rib.end.uv, tc2);
  });
}

std::shared_ptr<Mesh> ShellBuilder::GenerateForMeshAndMaterialIndex(const Mesh& mesh, int materialIndex,
                                                                    float texelOffset) {
  if (!HasAttribute(mesh, &Vertex::uv)) return nullptr;
  auto shell = std::make_shared<Mesh>();
  // Each pass takes at least one rib out of the border, so the loop ends. A section without
  // triangles gives an empty mesh, not null.
  for (std::vector<Rib> border = FindBorderRibs(mesh, materialIndex); !border.empty();) {
    const std::vector<Rib> chain = TakeChain(border);
    for (size_t i = 0; i < chain.size(); ++i)
      AddBand(*shell, chain[i], chain[(i + 1) % chain.size()], texelOffset);
  }
  shell->Changed();
  return shell;
}

}  // namespace zr
