/*
 * Checks that meshes come back from their compressed blocks closely enough, that the blocks keep
 * an exact byte layout, and that damaged blocks are refused. RandomMesh supplies the source for
 * most tests: it is encoded, sometimes carried through stored fields, decoded and compared vertex
 * by vertex within a tolerance. The later tests go through components instead, and follow which of
 * them has put its mesh on the renderer of a shared object and whether a shared mesh stays
 * untouched.
 */
#include "platform/content/field_io.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "platform/maths/random.h"
#include "rendering/codecs/attribute_codecs.h"
#include "rendering/codecs/index_codec.h"
#include "rendering/codecs/position_codec.h"
#include "rendering/codecs/range_quantizer.h"
#include "rendering/meshes/compact_mesh.h"
#include "rendering/meshes/compact_mesh_container.h"
#include "testing/world_test.h"

namespace zr {
namespace {

using Codecs = WorldTest;

// Needs at least one vertex. The seed is fixed, so the same count gives the same mesh in every
// run, and a failing vertex can be found again.
Mesh RandomMesh(int vertexCount) {
  Random random(7);
  const auto within = [&](float reach) { return random.Range(-reach, reach); };
  Mesh mesh;
  for (int i = 0; i < vertexCount; ++i) {
    mesh.vertices.push_back({{within(3), within(1), within(7)},
                             Normalized(Vec3{within(1), within(1), within(1)}),
                             {within(2), random.Value()},
                             PackColor({random.Value(), random.Value(), random.Value(), random.Value()})});
    mesh.uv2.push_back({random.Value(), random.Value(), 0, 0});
  }
  for (int i = 0; i < 14; ++i) mesh.indices.push_back(static_cast<uint32_t>(random.Range(0, vertexCount)));
  // The last vertex is always used, so the highest index that the count allows has to survive the
  // chosen index width.
  mesh.indices.push_back(static_cast<uint32_t>(vertexCount - 1));
  // The 15 indices make two sections, of three triangles and of two, so the bounds between
  // sections are tested as well.
  mesh.sections = {{"", 0, 9}, {"", 9, 6}};
  mesh.Changed();
  return mesh;
}

TEST_F(Codecs, RangesWidenToPowersOfTwo) {
  // Take -1.5 to 2.3: the bottom goes down to -2, the top needs a spare unit above 2.3, and the
  // next power of two for the length is 8, which ends at 6. A range of no length, 3 to 3, becomes
  // 3 to 4.
  for (auto [min, max, wantedMin, wantedMax] :
       {std::array{-1.5f, 2.3f, -2.0f, 6.0f}, {0.2f, 0.7f, 0, 2}, {3, 3, 3, 4}, {0, 1, 0, 2}}) {
    PatchToPotRange(min, max);
    EXPECT_EQ(Vec2(min, max), Vec2(wantedMin, wantedMax));
  }
}

// These bytes are the stored format. A change that still decodes its own output but fails here can
// no longer read existing content.
TEST_F(Codecs, BlocksHaveTheirStoredLayout) {
  Mesh mesh;
  mesh.vertices = {{{0, 0, 0}, {0, 1, 0}, {0, 0}, 0x80FFFFFF},
                   {{1, 0, 0}, {0, -1, 0}, {1, 0}, 0x800000FF},
                   {{9, -9, 0.5f}, {0, 0, 1}, {0, 0.5f}, 0x80840000}};
  EXPECT_EQ(NormalsCodec::Encode(mesh), (ByteBlock{0, 0x0F, 0xFF, 0, 0, 0, 0x80, 0x08, 0}));
  EXPECT_EQ(ColorsCodec::Encode(mesh, false), (ByteBlock{0, 0xFF, 0xFF, 0, 0xF8, 0x10, 0, 0x80}));
  // 13 bytes are four for each of the three vertices and one more; the other form above takes 8
  // for the same colours.
  EXPECT_EQ(ColorsCodec::Encode(mesh, true).size(), 13u);
  EXPECT_EQ(TexcoordCodec::Encode(mesh, 0), (ByteBlock{0,    0, 0, 0, 0, 0, 0,    0, 0, 0, 0, 0x40, 0,   0, 0,
                                                       0x40, 0, 0, 0, 0, 0, 0x80, 0, 0, 0, 0, 0,    0x40}));
  // The mesh has no uv2, and an absent channel gives an empty block, without even a header.
  EXPECT_TRUE(TexcoordCodec::Encode(mesh, 1).empty());
  // The last vertex lies outside the box, and is moved onto it.
  EXPECT_EQ(PositionCodec::Encode(mesh, {Vec3::One(), Vec3::One()}, PositionCodec::Format::Compressed_48bit),
            (ByteBlock{2, 0, 0, 0, 0, 0, 0, 0, 0x80, 0, 0, 0, 0, 0xFF, 0xFF, 0, 0, 0, 0x40}));

  // 0x1000 vertices are the most whose indices, up to 0xFFF, fit in 12 bits.
  mesh.vertices.resize(0x1000);
  mesh.indices = {0x123, 0xABC, 0x001};
  EXPECT_EQ(IndexCodec::Encode(mesh), (ByteBlock{0, 0x10, 1, 3, 0, 0, 0, 0x3A, 0x12, 0xBC, 0x10, 0, 0}));
  // The indices are still small, so it is the number of vertices alone that makes the codec throw.
  mesh.vertices.resize(0x10000);
  EXPECT_THROW(IndexCodec::Encode(mesh), std::invalid_argument);
}

// The tolerance bounds the distance over three axes together, so it is larger than half a step on
// one axis. The uncompressed format must give the positions back exactly. Encoding and decoding
// need the same box.
TEST_F(Codecs, PositionsSurviveWithinHalfAStep) {
  using enum PositionCodec::Format;
  const Mesh source = RandomMesh(200);
  const Bounds box = PositionCodec::ComputeBoundingVolume(source);
  for (auto [format, tolerance] :
       {std::pair{Uncompressed_96bit, 0.0f}, {Compressed_64bit, 1e-5f}, {Compressed_48bit, 1.5e-4f}}) {
    Mesh decoded;
    PositionCodec::Decode(decoded, PositionCodec::Encode(source, box, format), box);
    ASSERT_EQ(decoded.vertices.size(), source.vertices.size());
    for (size_t i = 0; i < source.vertices.size(); ++i)
      ASSERT_LE(Distance(decoded.vertices[i].position, source.vertices[i].position), tolerance);
  }
  Mesh mesh = source;
  // The mesh still has its 200 vertices here. A block that can't be decoded must clear them rather
  // than leave old positions behind.
  PositionCodec::Decode(mesh, ByteBlock{3, 1, 2, 3, 4, 5, 6}, box);
  EXPECT_TRUE(mesh.vertices.empty());
}

TEST_F(Codecs, MeshesSurviveBeingStoredWithEveryIndexWidth) {
  // The counts lie on both sides of each change of width. 15 indices take one byte each up to 256
  // vertices and two bytes each from 4097. Between these they take 12 bits, where 15 are padded to
  // 16: 16 * 12 / 8 = 24 bytes.
  for (auto [vertexCount, indexBytes] : {std::pair{256, 15u}, {257, 24u}, {4096, 24u}, {4097, 30u}}) {
    const Mesh source = RandomMesh(vertexCount);
    MeshCompressed written, read;
    written.Encode(source);
    // The 11 bytes are what stands before the indices in a block with two sections.
    EXPECT_EQ(written.indices.size(), 11 + indexBytes);
    FieldReader("test").Read(WriteFields(written), read);
    const std::shared_ptr<Mesh> mesh = read.Decode();
    ASSERT_EQ(mesh->vertices.size(), source.vertices.size());
    EXPECT_EQ(mesh->indices, source.indices);
    EXPECT_EQ(mesh->IndexRange(1), source.IndexRange(1));
    for (size_t i = 0; i < source.vertices.size(); ++i) {
      const Vertex &got = mesh->vertices[i], &wanted = source.vertices[i];
      const Color color = UnpackColor(got.color), wantedColor = UnpackColor(wanted.color);
      ASSERT_LT(Distance(got.normal, wanted.normal), 1e-3f);
      ASSERT_LT(Distance(got.uv, wanted.uv), 2e-4f);
      ASSERT_NEAR(mesh->uv2[i].y, source.uv2[i].y, 1e-4f);
      // Channels are bytes, so these limits let red differ by four levels and green by two, while
      // alpha has to match exactly.
      ASSERT_NEAR(color.r, wantedColor.r, 4.1f / 255);
      ASSERT_NEAR(color.g, wantedColor.g, 2.1f / 255);
      ASSERT_EQ(color.a, wantedColor.a);
    }
  }
}

// Cuts each block to every shorter length except zero, and inverts each byte except the first. A
// cut must always be noticed. An inverted byte may still be a valid value, so there a mesh is
// accepted as long as no index points past its vertices.
TEST_F(Codecs, DamagedBlocksGiveAnErrorAndNoMesh) {
  const MeshBlocks whole = MeshBlocks::Encode(RandomMesh(20));
  for (ByteBlock MeshBlocks::*block : {&MeshBlocks::positions, &MeshBlocks::normals, &MeshBlocks::uv,
                                       &MeshBlocks::uv2, &MeshBlocks::colors, &MeshBlocks::indices})
    for (size_t i = 1; i < (whole.*block).size(); ++i) {
      MeshBlocks cut = whole, flipped = whole;
      (cut.*block).resize(i);
      ASSERT_FALSE(cut.Decode("cut"));
      // A count of 1 in every pass also relies on Take removing the messages it finds.
      ASSERT_EQ(log.Take("'cut' is damaged"), 1);
      (flipped.*block)[i] ^= 0xFF;
      if (const auto mesh = flipped.Decode("flipped")) {
        for (uint32_t index : mesh->indices) ASSERT_LT(index, mesh->vertices.size());
      }
      // The count isn't checked, because only some of the inverted bytes give an error. Taking the
      // message keeps it out of the next pass.
      log.Take("'flipped' is damaged");
    }
}

TEST_F(Codecs, ComponentsGiveTheirMeshAndTakeOnlyTheirOwn) {
  SceneObject& object = SceneObject::Create("rock");
  // The object stays inactive until the fields are filled, so the component finds its mesh and
  // colours when it starts.
  object.SetActive(false);
  MeshRenderer& renderer = object.Add<MeshRenderer>();
  GeometryData& data = object.Add<GeometryData>();
  (data.meshCompressed = std::make_shared<MeshCompressed>())->Encode(RandomMesh(3));
  data.colors = {1, 2, 3};
  object.SetActive(true);
  // The separate colours replace those in the compressed mesh, and the compressed form is released
  // once it has been used.
  EXPECT_EQ(renderer.mesh->vertices.at(2).color, 3u);
  EXPECT_FALSE(data.meshCompressed);

  CompactMesh& compact = object.Add<CompactMesh>();
  compact.Compress(RandomMesh(50));
  EXPECT_LT(compact.compressedSize, compact.originalSize / 2);
  compact.Decompress();
  // The renderer shows the mesh of the other component by now, so destroying this one must leave
  // it. Destroying the one that gave the mesh takes it away.
  DestroyNow(Ref(data));
  EXPECT_EQ(renderer.mesh->vertices.size(), 50u);
  DestroyNow(Ref(compact));
  EXPECT_FALSE(renderer.mesh);
}

// Two objects start from one mesh and give it different colours. Writing into the shared mesh
// would change the other object, so each renderer must end up with a copy.
TEST_F(Codecs, ObjectsRecolourOnlyTheirOwnCopyOfASharedMesh) {
  const auto shared = std::make_shared<Mesh>(RandomMesh(3));
  const uint32_t before = shared->vertices[0].color;
  std::vector<MeshRenderer*> renderers;
  for (uint32_t color : {1, 2}) {
    SceneObject& object = SceneObject::Create("rock");
    object.SetActive(false);
    renderers.push_back(&object.Add<MeshRenderer>());
    renderers.back()->mesh = shared;
    object.Add<GeometryData>().colors = {color, color, color};
    object.SetActive(true);
  }
  EXPECT_EQ(shared->vertices[0].color, before);
  EXPECT_EQ(renderers[0]->mesh->vertices[0].color, 1u);
  EXPECT_EQ(renderers[1]->mesh->vertices[0].color, 2u);
}

TEST_F(Codecs, TheLightContainerDecodesOnce) {
  using Container = SerializableCompactMeshContainer;
  // Two values share an int, the first in the low half: 1 and 0xFFFF give 0xFFFF0001, which is
  // -0xFFFF as a signed number. The odd last value stands alone.
  EXPECT_EQ(Container::PackUshortArray(std::array<uint16_t, 3>{1, 0xFFFF, 3}), (std::vector{-0xFFFF, 3}));
  Mesh source = RandomMesh(5);
  source.vertices[0].normal = {1, -1, 0};
  Container container, damaged;
  FieldReader("test").Read(WriteFields(Container(source, true)), container);
  const std::shared_ptr<Mesh> mesh = container.GetMesh();
  // The small z is -1 / 65535: with 65535 steps from -1 to 1, zero falls between two codes and
  // comes back as the lower one.
  EXPECT_LT(Distance(mesh->vertices[0].normal, Vec3{1, -1, -0.0000153f}), 1e-6f);
  // Only the nine indices of the first section are kept.
  EXPECT_EQ(mesh->indices, std::vector(source.indices.begin(), source.indices.begin() + 9));
  // The second call must return the very same mesh, not an equal one decoded again.
  EXPECT_EQ(container.GetMesh(), mesh);

  FieldReader("test").Read(Json::Parse(R"({ "vtxCount": 1, "vertices": [[0, 0, 0]], "idxCount": -3 })"),
                           damaged);
  EXPECT_FALSE(damaged.GetMesh());
  EXPECT_EQ(log.Take("is damaged"), 1);
}

}  // namespace
}  // namespace zr
