/*
 * Builds rims and whole sets of wheels out of turned profiles and straight spokes. A rim is made
 * with a radius of 1, and BuildWheel later scales it to the seat of the tyre and tints it.
 * BuildWheels makes one wheel for each axle, sets it down on both sides, and merges the pieces
 * into a mesh with a static and a dynamic section. The order of the pieces and of the wheels has
 * to agree with the tables of CarWheels throughout.
 */
#include "graphics/car_factory/wheel_meshes.h"

#include "graphics/car_look/wheels/car_rims.h"
#include "graphics/car_look/wheels/car_wheels.h"

namespace zr {

namespace {

int WheelSegments(MeshDetail detail) { return detail == MeshDetail::Fine ? 20 : 10; }

void ColorAll(std::span<Vertex> vertices, const Color& color) {
  for (Vertex& vertex : vertices) vertex.color = PackColor(color);
}

Color Grey(float value) { return {value, value, value, 1}; }

// The axle is x. The angle starts at the top and grows towards +z.
Vec3 OnWheel(float x, float radius, float radians) {
  return {x, radius * std::cos(radians), radius * std::sin(radians)};
}

// Turns a profile of x and radius about the axle. It faces outwards where x grows, and towards +x where the radius shrinks.
std::span<Vertex> AddLathe(Mesh& mesh, const std::vector<Vec2>& profile, int segments,
                           float radians = 2 * pi) {
  // Whole numbers along the profile are its points, so six points give the rows 0 to 5 and no
  // corner is cut.
  const int last = static_cast<int>(profile.size()) - 1;
  const Sheet turned = [&](float angle, float along) {
    const Vec2 point = AlongPoints(profile, along);
    return OnWheel(point.x, point.y, angle);
  };
  return AddSheet(mesh, turned, EvenSteps(0, radians, segments),
                  EvenSteps(0, static_cast<float>(last), last));
}

void AddSpoke(Mesh& mesh, const CarPartLibrary::Rim& rim, float degrees, float twist, MeshDetail detail) {
  constexpr float depth = 0.14f;
  const Vec2 profile[] = {
      {-depth, 0.5f}, {0, 0.32f}, {0, -0.32f}, {-depth, -0.5f}};  // x, and shares of its width
  // Both ends reach into their neighbours so that no gap shows. With a hub of 0.2 the root lies at
  // 0.14, and with a lip of 0.1 the tip lies at 0.95, while the lip reaches in to 0.9.
  const Vec3 root = OnWheel(-rim.dish, rim.hub * 0.7f, degrees * radiansPerDegree);
  const Vec3 tip = OnWheel(-0.03f, 1 - rim.lip / 2, (degrees + twist) * radiansPerDegree);
  // At right angles to both the axle and the spoke, so a twisted spoke keeps its width.
  const Vec3 sideways = Normalized(Cross(Vec3::Right(), tip - root));
  const Sheet spoke = [&](float across, float out) {
    const Vec2 point = AlongPoints(profile, across);
    return LerpUnclamped(root, tip, out) + Vec3::Right() * point.x +
           sideways * (point.y * LerpUnclamped(rim.width.x, rim.width.y, out));
  };
  // The coarse spoke is only the front face, between points 1 and 2, without its flanks.
  AddSheet(mesh, spoke,
           detail == MeshDetail::Fine ? std::vector<float>{0, 1, 2, 3} : std::vector<float>{1, 2}, {0, 1});
}

// The right wheel of an axle about its own centre, one mesh for each piece.
std::array<Mesh, CarWheels::DetailCount> BuildWheel(const CarDesign& design, const CarDesign::Skin& skin,
                                                    const CarDesign::Axle& axle, const Mesh& rimMesh,
                                                    MeshDetail detail) {
  std::array<Mesh, CarWheels::DetailCount> pieces;
  // These names follow the order of the pieces in CarWheels, and BuildWheels looks up their
  // materials by the same index.
  auto& [brake, support, tire, rim] = pieces;
  const bool isFine = detail == MeshDetail::Fine;
  const int segments = WheelSegments(detail);
  // With a radius of 0.35 and a rim share of 0.6 the seat is 0.21 and the wall 0.14.
  const float half = axle.width / 2, radius = axle.radius, seat = radius * design.rimShare,
              wall = radius - seat;
  const float back = half - seat * 0.42f;

  // Runs from the inner side over the tread to the outer side, which is +x. It ends just within
  // the seat, where the lip of the rim, at 1.03 times the seat, covers the edge.
  const std::vector<Vec2> round = {
      {-half, 0.01f},         {-half, radius - wall * 0.3f}, {-half * 0.72f, radius},
      {half * 0.72f, radius}, {half, radius - wall * 0.4f},  {half - 0.015f, seat * 0.98f}};
  const std::vector<Vec2> square = {{-half, 0.01f}, {-half, radius}, {half, radius}, {half, seat * 0.98f}};
  ColorAll(AddLathe(tire, isFine ? round : square, segments), Grey(0.17f));
  if (design.offRoad && isFine)
    for (const float angle : EvenSteps(0, 360 - 360.0f / 14, 13)) {
      Mesh lug;
      AddLathe(lug,
               {{-half, radius - 0.05f},
                {-half * 0.8f, radius + 0.025f},
                {half * 0.9f, radius + 0.025f},
                {half + 0.012f, radius - wall * 0.45f}},
               1, pi / 13);
      ColorAll(AddPosed(tire, lug, Matrix::Pose({}, Quat::AngleAxis(angle, Vec3::Right()))), Grey(0.24f));
    }

  // The greys of the rim are shades for the skin's colour. An empty rim mesh adds nothing here.
  for (Vertex& vertex : AddPosed(rim, rimMesh, Matrix::Pose({half - 0.005f, 0, 0}, {}, Vec3::One() * seat)))
    vertex.color = PackColor(Tinted(UnpackColor(vertex.color), skin.rimColor));

  // A dark bowl that faces outwards and closes the view between the spokes.
  ColorAll(
      AddLathe(support, {{half - 0.04f, seat * 1.02f}, {back, seat * 0.9f}, {back, 0.01f}}, segments / 2),
      Grey(0.06f));
  // The brake stays an empty mesh, which BuildWheels can add like the others.
  if (!isFine) return pieces;
  // The disc stands 0.01 before the bottom of the bowl and the caliper 0.02 before the disc, so
  // that none lie in the same plane. The caliper spans 1.2 radians, about 69 degrees, and reaches
  // over the edge of the disc.
  ColorAll(AddLathe(brake, {{back + 0.01f, seat * 0.68f}, {back + 0.01f, 0.01f}}, 12), Grey(0.36f));
  ColorAll(AddLathe(brake, {{back + 0.03f, seat * 0.78f}, {back + 0.03f, seat * 0.48f}}, 3, 1.2f),
           {0.9f, 0.12f, 0.08f, 1});
  return pieces;
}

}  // namespace

Mesh BuildRim(const CarPartLibrary::Rim& rim, MeshDetail detail) {
  const int segments = WheelSegments(detail);
  Mesh mesh;
  std::vector<Vec2> lip{{-0.04f, 1.03f}, {0.03f, 1 - rim.lip * 0.4f}, {-0.06f, 1 - rim.lip}};
  // Without its middle point the lip is a single slope.
  if (detail == MeshDetail::Coarse) lip.erase(lip.begin() + 1);
  AddLathe(mesh, lip, segments);
  AddLathe(mesh,
           {{-rim.dish - 0.05f, rim.hub}, {0.04f - rim.dish, rim.hub * 0.8f}, {0.08f - rim.dish, 0.01f}},
           rim.hub > 0.4f ? segments : segments / 2);
  for (int i = 0; i < rim.spokes; ++i) {
    // Five spokes stand 72 degrees apart. A forked one is two bars that share a root and twist
    // apart.
    const float degrees = 360 * static_cast<float>(i) / static_cast<float>(rim.spokes);
    AddSpoke(mesh, rim, degrees, rim.twist, detail);
    if (rim.forked) AddSpoke(mesh, rim, degrees, -rim.twist, detail);
  }
  mesh.Changed();
  return mesh;
}

std::array<Vec3, 4> WheelPlaces(const CarDesign& design) {
  const Vec3 front = design.front.RightWheel(), rear = design.rear.RightWheel();
  // Front before rear, and the mirrored wheel before the right one. BuildWheels relies on it when
  // it takes the first two for the front axle.
  return {MirrorInX().Point(front), front, MirrorInX().Point(rear), rear};
}

Mesh BuildWheels(const CarDesign& design, const CarDesign::Skin& skin, MeshDetail detail) {
  const std::optional<CarRimsData> rim =
      CarRimsLibrary::Load(skin.rim.empty() ? design.rim : skin.rim, detail == MeshDetail::Coarse);
  // If the rim does not load, the wheels are built without one.
  const Mesh rimMesh = rim ? *rim->mesh : Mesh();
  const auto front = BuildWheel(design, skin, design.front, rimMesh, detail),
             rear = BuildWheel(design, skin, design.rear, rimMesh, detail);
  Mesh mesh;
  uint32_t staticIndices = 0;
  for (size_t piece = 0; piece < CarWheels::DetailCount; ++piece) {
    // From afar nobody sees that the supports turn with the tyres, and it saves a draw call for each car.
    const bool isFixed = CarWheels::detailToMaterialIndex[piece] == 0;
    const bool turnsAsTyre = isFixed && detail == MeshDetail::Coarse;
    const int id = turnsAsTyre ? 0 : CarWheels::detailToMaterialID[piece];
    for (size_t wheel = 0; wheel < CarWheels::WheelCount; ++wheel) {
      // A wheel is flipped by half a turn and not by mirroring, so its triangles keep their
      // winding.
      const Matrix pose = Matrix::Pose(WheelPlaces(design)[wheel],
                                       Quat::Euler(0, CarWheels::wheelToFlip[wheel] ? 180 : 0, 0));
      for (Vertex& vertex : AddPosed(mesh, (wheel < 2 ? front : rear)[piece], pose))
        vertex.uv = {static_cast<float>(wheel), static_cast<float>(id)};
    }
    // The static section is everything up to here, so the pieces with material index 0 have to
    // come before all others. In the coarse mesh none stay fixed, and the section is empty.
    if (isFixed && !turnsAsTyre) staticIndices = static_cast<uint32_t>(mesh.indices.size());
  }
  mesh.sections = {
      {"cars/wheel_static", 0, staticIndices},
      {"cars/wheel_dynamic", staticIndices, static_cast<uint32_t>(mesh.indices.size()) - staticIndices}};
  mesh.Changed();
  return mesh;
}

}  // namespace zr
