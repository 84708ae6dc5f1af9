/*
 * Checks instanced drawing from outside, by the pixels on the screen and by the sizes of the batch
 * meshes drawn in the last frame. The fixture offers one small square and one material that the
 * props share, so that they fall into the same mesh class unless a test changes them. A test sets
 * up its props, adds instancing to them, lets a frame pass and then compares, since batches and
 * picture only change with a frame.
 */
#include "rendering/instancing/combining.h"
#include "rendering/instancing/dynamic_geometry_parent.h"
#include "rendering/instancing/instancing_manager.h"
#include "rendering/instancing/instancing_renderer.h"
#include "rendering/tests/post_processed_test.h"

namespace zr {
namespace {

class Instancing : public PostProcessed {
 protected:
  Instancing() {
    SetEffects(false);
    square->AddQuad({}, Vec3::Right() / 2, Vec3::Up() / 2);
    square->Changed();
  }

  static std::shared_ptr<Material> MaterialAsset(const char* shader) {
    auto made = std::make_shared<Material>(Shader::Find(shader));
    made->path = "materials/test";
    return made;
  }
  MeshRenderer& AddProp(const Vec3& position, Ref<SceneObject> parent = {}) {
    MeshRenderer& renderer = SceneObject::Create("prop", parent ? parent : props).Add<MeshRenderer>();
    renderer.Object().SetPosition(position);
    renderer.mesh = square;
    renderer.materials = {material};
    return renderer;
  }
  // Of the batches of the last frame.
  std::vector<size_t> CopyCounts() const {
    // The drawn mesh repeats the square, so the ratio of the vertices tells how many copies it has
    // room for, which can be more than the objects in it.
    std::vector<size_t> counts;
    for (const Ref<BatchDrawer>& drawer : world.FindAll<BatchDrawer>())
      if (const Mesh* mesh = drawer->DrawnMesh())
        counts.push_back(mesh->vertices.size() / square->vertices.size());
    return counts;
  }

  InstancingManager& manager = SceneObject::Create("manager").Add<InstancingManager>();
  SceneObject& props = SceneObject::Create("props");
  std::shared_ptr<Mesh> square = std::make_shared<Mesh>();
  std::shared_ptr<Material> material = MaterialAsset("unlit");
};

TEST_F(Instancing, EveryKindOfShaderDrawsTheSamePictureInBatches) {
  for (const char* shader : {"unlit", "lit", "lit_cutout", "lit_glass"}) {
    material = MaterialAsset(shader);
    material->Set("glow", 1.0f);
    SceneObject& group = SceneObject::Create(shader);
    for (float i = 0; i < 5; ++i) {
      MeshRenderer& prop = AddProp({3 * i - 6, i / 2 - 1, 8}, group);
      prop.Object().SetRotation(Quat::Euler(10 * i, -8 * i, 70 * i));
      // The widths go from 1 to 2 in steps of 1/4. These are whole multiples of 1/64, so packing
      // the scale into the rotation loses nothing and the pictures can be compared.
      prop.Object().SetLocalScale({1 + i / 4, 2, 1});
      prop.color = {i / 4, 1 - i / 4, 1, 1};
    }
    Frames(1);
    const std::vector<uint32_t> alone = Device::ReadScreen()->pixels;
    group.Add<DynamicGeometryParent>();
    Frames(1);
    // Five props need the next power of two, a mesh with 8 copies.
    EXPECT_EQ(CopyCounts(), std::vector<size_t>{8});
    const std::vector<uint32_t> batched = Device::ReadScreen()->pixels;
    int differing = 0, lit = 0;
    for (size_t i = 0; i < alone.size(); ++i) {
      differing += !Resembles(UnpackColor(alone[i]), UnpackColor(batched[i]));
      lit += !Resembles(UnpackColor(batched[i]), colors::black);
    }
    // A few pixels may differ, for instance along edges. The count of lit pixels rules out that
    // the pictures agree only because both are black.
    EXPECT_LT(differing, 8) << shader;
    EXPECT_GT(lit, 400) << shader;
    // Without this the group would still be in the picture of the next shader.
    DestroyNow(Ref(group));
  }
}

TEST_F(Instancing, BatchesHoldWhatIsVisibleInThisFrame) {
  MeshRenderer& first = AddProp({0, 0, -8});
  first.color = colors::red;
  // With the first prop behind the camera these exactly fill one batch of 32. Once it moves into
  // view there are 33, which takes a second batch with one copy.
  for (int i = 0; i < 32; ++i) AddProp({4, 0, 8});
  props.Add<DynamicGeometryParent>();
  Frames(1);
  EXPECT_EQ(CopyCounts(), std::vector<size_t>{32});
  first.Object().SetPosition({0, 0, 8});
  Frames(1);
  EXPECT_EQ(CopyCounts(), (std::vector<size_t>{32, 1}));
  EXPECT_TRUE(Resembles(Shown(), colors::red));

  // Child 0 is the first prop, so this destroys one of the 32 others. With the first one 32
  // remain, and the second batch has to disappear.
  DestroyNow(Ref(props.Child(1)));
  Frames(1);
  EXPECT_EQ(CopyCounts(), std::vector<size_t>{32});
  first.SetEnabled(false);
  Frames(1);
  EXPECT_TRUE(Resembles(Shown(), colors::black));
  InstancingManager::SetForceDisabled(true);
  Frames(1);
  EXPECT_TRUE(CopyCounts().empty());
}

TEST_F(Instancing, APooledObjectIsDrawnWheneverItIsHandedOut) {
  SceneObject& item = SceneObject::Create("item", props);
  AddProp({0, 0, 8}, item);
  item.SetActive(false);
  DynamicGeometryParent::AddToInitialize(props);
  Frames(1);
  // The second true matters most: the object has left the list by then and has to get into it
  // again.
  for (const bool isHandedOut : {true, false, true}) {
    item.SetActive(isHandedOut);
    Frames(1);
    EXPECT_EQ(CopyCounts().size(), isHandedOut ? 1u : 0u);
    EXPECT_TRUE(Resembles(Shown(), isHandedOut ? colors::white : colors::black));
  }
}

TEST_F(Instancing, AnObjectThatLeavesItsBatchKeepsItsColour) {
  InstancingRenderer& instance = AddProp({0, 0, 8}).Object().Add<InstancingRenderer>();
  instance.color = colors::green;
  // A property of its own means that MeshClass::Fits fails, so the object has to draw itself, with
  // the tint handed over by SetMaterialPropertyBlock.
  instance.Source().properties.Set("glow", 1.0f);
  Frames(1);
  EXPECT_TRUE(CopyCounts().empty());
  EXPECT_TRUE(Resembles(Shown(), colors::green));

  instance.color = colors::white;
  // The renderer still has the values written when the object left its batch, so a new colour
  // shows only after this call.
  instance.SetMaterialPropertyBlock();
  Frames(1);
  EXPECT_TRUE(Resembles(Shown(), colors::white));
}

TEST_F(Instancing, LargeMeshesGetSmallerBatchesOrNone) {
  // 32 copies of 2048 vertices would make 65536, which is just too many, so 31 are left. With 3000
  // vertices 21 copies make 63000, and 22 would make 66000.
  for (auto [vertices, size] : {std::pair{100u, 32}, {2048u, 31}, {3000u, 21}, {40000u, 1}, {70000u, 0}})
    EXPECT_EQ(Combining::CalculateButchSize(32, vertices), size);
  // Has to come before the first InstancingRenderer, since the batch size is worked out when the
  // mesh class is made.
  square->vertices.resize(70000);
  EXPECT_FALSE(AddProp({0, 0, 8}).Object().Add<InstancingRenderer>().IsEnabled());
  EXPECT_EQ(InstancingManager::InvalidBatchCollections(), 1);
}

TEST_F(Instancing, UploadingSendsTheMeshesOfIncludedTemplatesAhead) {
  MeshRenderer& model = AddProp({0, 0, 2}, SceneObject::Create("templates"));
  model.Object().SetActive(false);
  props.Add<DynamicGeometryParent>().includePrefabs = {model.Object()};
  InstancingManager::UploadMeshes();
  for (Vertex& vertex : square->vertices)
    vertex.position = {};  // unannounced, so an uploaded mesh keeps its shape
  model.Object().SetActive(true);
  Frames(1);
  // Had the mesh been uploaded only now, all its corners would lie in one point and the middle of
  // the screen would stay black.
  EXPECT_TRUE(Resembles(Shown(), colors::white));
}

TEST_F(Instancing, TheParentPicksWhatQualifies) {
  SceneObject& inactive = AddProp({}).Object();
  inactive.SetActive(false);
  const MeshRenderer& below = AddProp({}, inactive);
  MeshRenderer& special = AddProp({});
  special.materials = {MaterialAsset("veil")};
  special.Object().Add<InstancingRenderer>();
  const MeshRenderer& twice = AddProp({});
  twice.Object().Add<InstancingRenderer>(), twice.Object().Add<InstancingRenderer>();
  DynamicGeometryParent::AddToInitialize(props);
  DynamicGeometryParent::AddToInitialize(SceneObject::Create("pool"));
  Frames(1);
  EXPECT_EQ(log.Count("2 parents Initialisation took"), 1);
  EXPECT_TRUE(below.Get<InstancingRenderer>());
  // An object that is switched off itself is passed over, yet the search goes on to its children.
  // The one with the unsuitable shader loses the component that it already had.
  EXPECT_FALSE(inactive.Get<InstancingRenderer>() || special.Get<InstancingRenderer>());
  // InstancingRenderer::OnDisabled clears isBatched, so this also checks that dropping the
  // duplicate leaves the object batched.
  EXPECT_TRUE(twice.Object().GetAll<InstancingRenderer>().size() == 1 && twice.isBatched);

  const Color color = DynamicGeometryParent::ColorSettings().GetColor({0.5f, 0.5f, 0.5f, 1}, colors::red);
  // The alpha of 2 is a case that the renderer has to limit to 1 when it tints a copy.
  ExpectVector({color.r, color.g, color.b, color.a}, {0.5f, 0.45f, 0.45f, 2});
}

}  // namespace
}  // namespace zr
