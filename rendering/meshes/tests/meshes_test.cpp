/*
 * Checks shell generation, the containers that store shells and decal meshes, decal lookup and
 * loading, and the projection onto the road. The mesh tests build small squares with chosen
 * texture areas and compare triangle counts and covered area with values worked out by hand. The
 * road test places a collider under a car and steps frames to see the child follow it.
 */
#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"
#include "platform/physics/physics.h"
#include "rendering/decals/decal_library.h"
#include "rendering/decals/decal_mesh_container.h"
#include "rendering/meshes/project_on_road.h"
#include "rendering/meshes/shell_builder.h"
#include "rendering/meshes/shell_mesh_container.h"
#include "testing/world_test.h"

namespace zr {
namespace {

using Shells = WorldTest;
using Decals = WorldTest;
using RoadProjection = WorldTest;

// A square whose texture coordinates cover `area`.
void AddIsland(Mesh& mesh, const Rect& area) {
  mesh.AddQuad({}, Vec3::Right(), Vec3::Up());
  // AddQuad has just appended these four vertices, so earlier islands keep their coordinates.
  for (Vertex& vertex : std::span(mesh.vertices).last(4))
    vertex.uv = {area.x + vertex.uv.x * area.width, area.y + vertex.uv.y * area.height};
  mesh.sections.push_back({"", static_cast<uint32_t>(mesh.indices.size()) - 6, 6});
}

// Sums the triangles' areas regardless of winding. Overlapping triangles count twice, so a
// matching total also speaks against overlaps.
float TextureArea(const Mesh& mesh) {
  float area = 0;
  for (size_t i = 0; i < mesh.indices.size(); i += 3) {
    const auto uv = [&](size_t corner) { return mesh.vertices[mesh.indices[i + corner]].uv; };
    const Vec2 a = uv(1) - uv(0), b = uv(2) - uv(0);
    area += std::fabs(a.x * b.y - a.y * b.x) / 2;
  }
  return area;
}

TEST_F(Shells, SurroundAnIslandButNotItsInnerEdges) {
  Mesh mesh;
  AddIsland(mesh, {0.25f, 0.25f, 0.5f, 0.5f});
  const auto shell = ShellBuilder::GenerateForMeshAndMaterialIndex(mesh, 0, 0.1f);
  // Each of the four sides gives two triangles for its quad and two for the corner after it, 16 in
  // all.
  EXPECT_EQ(shell->indices.size(), 3u * 16);
  // Welding leaves 4 border corners, 8 outer quad corners and 4 tips.
  EXPECT_EQ(shell->vertices.size(), 16u);
  // A band of 0.1 on both sides widens the square from 0.5 to 0.7; the hole in the middle is the
  // island itself.
  EXPECT_NEAR(TextureArea(*shell), 0.7f * 0.7f - 0.5f * 0.5f, 1e-5f);
  // The shell grows in texture space only, so its bounds are still those of the square.
  EXPECT_EQ(shell->LocalBounds(), Bounds::Between({-1, -1, 0}, {1, 1, 0}));

  // The border of a sliver turns back at its tip, which takes three triangles.
  mesh.vertices[0].uv = {0, 0}, mesh.vertices[1].uv = {0, 0.1f}, mesh.vertices[2].uv = {1, 0.05f};
  // Leaves just the first triangle, whose corners were moved above.
  mesh.sections[0].indexCount = 3;
  // Three quads make 6 triangles, the two turns at the short side 2 each, and the tip 3.
  EXPECT_EQ(ShellBuilder::GenerateForMeshAndMaterialIndex(mesh, 0, 0.1f)->indices.size(),
            3u * (6 + 2 + 2 + 3));
  // With every coordinate at its default, the mesh counts as having none.
  for (Vertex& vertex : mesh.vertices) vertex.uv = {};
  EXPECT_FALSE(ShellBuilder::GenerateForMeshAndMaterialIndex(mesh, 0, 0.1f));
}

TEST_F(Shells, ContainersTakeOnlyCarPaintAndSurviveACopy) {
  SceneObject& body = SceneObject::Create("body");
  MeshRenderer& renderer = body.Add<MeshRenderer>();
  renderer.mesh = std::make_shared<Mesh>();
  AddIsland(*renderer.mesh, {0, 0.3f, 0.5f, 0.25f});
  AddIsland(*renderer.mesh, {0, 0.8f, 0.5f, 0.1f});          // not painted
  AddIsland(*renderer.mesh, {0.6f, 0.125f, 0.25f, 0.125f});  // touches the next band
  const auto paint = Resources::Load<Material>("materials/cars/body");
  renderer.materials = {paint, nullptr, paint};
  body.Add<ShellMeshContainer>().Init();
  body.Add<DecalMeshContainer>().Init();

  const Ref<SceneObject> copy = Copy(Ref(body));
  // Read from the copy, so the shells must have come through copying.
  const auto shells = copy->Get<ShellMeshContainer>()->Meshes();
  EXPECT_TRUE(shells.at(0) && !shells.at(1) && shells.at(2));
  DecalMeshContainer& decals = *copy->Get<DecalMeshContainer>();
  EXPECT_FALSE(decals.GetMesh(DecalView::LEFT) || decals.GetMesh(DecalView::RIGHT));
  // The band adds one offset on each of two opposite sides.
  constexpr float rim = 2 * ShellMeshContainer::texelOffset;
  // The expected area is the first island together with its band; the third island must add
  // nothing to it.
  EXPECT_NEAR(TextureArea(*decals.GetMesh(DecalView::TOP)), (0.5f + rim) * (0.25f + rim), 1e-5f);
  EXPECT_EQ(decals.GetMesh(DecalView::TOP)->vertices.size(), 16u);
}

TEST_F(Decals, AreFoundByBothKindsOfIdAndLoadedOnDemand) {
  DecalLibrary& library = DecalLibrary::Instance();
  // The short id is the number at the end, without its leading zero.
  EXPECT_EQ(Decal::GetShortDecalId("7_flame_0312"), 312);
  EXPECT_EQ(library.GetPackIdByShortDecalId(102), "racing_01");
  EXPECT_EQ(library.GetDecalIdByShortId(102), "roundel_0102");
  EXPECT_EQ(library.GetDecalIdByShortId(902), "");
  EXPECT_FALSE(library.FindDecal("racing_01", "none") || library.FindDecal("none", "flag_0101"));

  Decal& image = *library.FindDecal("racing_01", "flag_0101");
  Decal& shape = *image.GetDecalPack().FindDecal("roundel_0102");
  library.StartRoutine(library.LoadContentAsync(image));
  // Starting the routine must not finish the loading at once; the frames below let it proceed.
  EXPECT_FALSE(image.IsLoaded());
  Frames(3);
  library.LoadContent(image);
  library.LoadContent(shape);
  EXPECT_TRUE(image.Tex1() && image.Tex2() && shape.Tex1() && !shape.Tex2());
  // The routine and the direct call each count as one user.
  EXPECT_EQ(image.RefCount(), 2);
  library.UnloadAll();
  // UnloadAll must release the content even though two users were still counted.
  EXPECT_FALSE(image.IsLoaded() || image.RefCount());

  DecalDesc& source = SceneObject::Create("source").Add<DecalDesc>();
  EXPECT_NEAR(source.GetFieldDelta(1), 0.0063f, 1e-4f);
  EXPECT_EQ(source.GetFieldDelta(0.01f), 0.5f);
  DecalPackDesc& pack = SceneObject::Create("racing").Add<DecalPackDesc>();
  pack.info = {{"flag", 4096}};
  // The full id joins the name of the pack's object and that of the decal with a slash.
  EXPECT_EQ(pack.GetDecalIdArray(), std::vector<std::string>{"racing/flag"});
  EXPECT_EQ(pack.GetDecalInfo("flag")->sizeInMemory, 4096);
}

TEST_F(RoadProjection, FollowsTheRoadAndFadesAboveIt) {
  SceneObject& road = SceneObject::Create("road");
  road.layer = Layers::Find("Road");
  road.SetPosition({0, -0.9f, 0});
  road.Add<BoxCollider>();
  SceneObject& car = SceneObject::Create("car");
  SceneObject& glow = SceneObject::Create("glow", car);
  // The projection looks its renderer up when created and enabled, so the renderer is added first.
  const MeshRenderer& renderer = glow.Add<MeshRenderer>();
  const ProjectOnRoad& projection = glow.Add<ProjectOnRoad>();
  Frames(1);
  // The box's top is at -0.9 + 0.5 = -0.4, and the lift of 0.15 brings the object to -0.25.
  EXPECT_NEAR(glow.LocalPosition().y, -0.25f, 1e-3f);
  // -0.25 / 0.5 + 1 = 0.5.
  EXPECT_NEAR(renderer.properties.GetColor("_Color").a, 0.5f, 1e-3f);
  road.SetRotation(Quat::Euler(10, 0, 0));
  Frames(1);
  EXPECT_LT(Angle(glow.Rotation(), road.Rotation()), 0.1f);
  // Moves the car sideways off the box, so the ray misses and the object returns to its rest
  // position, fully faded.
  car.SetPosition({5, 0, 0});
  Frames(1);
  EXPECT_EQ(glow.LocalPosition(), Vec3());
  EXPECT_EQ(projection.alpha, 0);
}

}  // namespace
}  // namespace zr
