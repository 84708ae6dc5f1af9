/*
 * Tests cameras, meshes and drawing from small scenes built in code. Each test that needs a scene
 * makes its own World, fills it with the Make functions and calls Frame() to run it. The camera
 * tests open no device: they compare projected points, or a text log to which components and
 * callbacks add in the order in which they are called. The mesh tests measure shapes by volume.
 * The last test opens a device without a window and compares single pixels.
 */
#include <gtest/gtest.h>

#include "platform/drawing/camera.h"
#include "platform/drawing/device.h"
#include "platform/drawing/light.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/meshes/mesh_shape.h"
#include "platform/drawing/overlay.h"
#include "platform/drawing/renderer.h"
#include "platform/drawing/textures/texture.h"
#include "platform/input/input.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

void ExpectPoint(const Vec3& a, const Vec3& b, float tolerance = 1e-3f) {
  EXPECT_LT(Distance(a, b), tolerance)
      << a.x << " " << a.y << " " << a.z << " instead of " << b.x << " " << b.y << " " << b.z;
}

std::shared_ptr<Mesh> MakeMesh(const MeshShape& shape) {
  auto mesh = std::make_shared<Mesh>();
  shape.AddTo(*mesh);
  mesh->Changed();
  return mesh;
}

MeshRenderer& MakeBox(std::string name, const Vec3& position) {
  // One mesh serves all boxes and, being static, outlives the worlds of the single tests.
  static const std::shared_ptr<Mesh> box = MakeMesh({});
  SceneObject& object = SceneObject::Create(std::move(name));
  object.SetPosition(position);
  MeshRenderer& renderer = object.Add<MeshRenderer>();
  renderer.mesh = box;
  return renderer;
}

Camera& MakeCamera(const Vec3& position = {0, 0, -5}) {
  SceneObject& object = SceneObject::Create("Camera");
  object.SetPosition(position);
  return object.Add<Camera>();
}

TEST(Camera, TurnsWorldIntoScreenAndBack) {
  World world;
  // Twice as wide as high, so the view reaches twice as far sideways as upwards.
  Screen::Set(200, 100);
  Camera& camera = MakeCamera({1, 2, 3});
  camera.fieldOfView = 90;
  for (bool orthographic : {false, true}) {
    camera.orthographic = orthographic;
    camera.orthographicSize = 10;
    camera.Object().SetRotation(Quat::Euler(0, 90, 0));  // looks to the right: x
    // The point lies 10 in front, so it falls on the middle of the screen. At that distance a
    // field of view of 90 degrees reaches 10 up, just like the orthographic size of 10, so both
    // projections must give the same numbers.
    ExpectPoint(camera.WorldToScreen({11, 2, 3}), {100, 50, 10});
    ExpectPoint(camera.WorldToScreen({11, 12, 3}), {100, 100, 10});  // up is up
    // 10 to the right, of the 20 that half the width shows: 100 + 100 * 10 / 20 = 150.
    ExpectPoint(camera.WorldToScreen({11, 2, -7}), {150, 50, 10});   // its right is our back
    camera.Object().SetRotation(Quat::Euler(20, -130, 5));
    const Vec3 screen{37, 81, 6};
    ExpectPoint(camera.WorldToScreen(camera.ScreenToWorld(screen)), screen, 0.01f);
    // The ray has to pass through the same pixel at any depth, so only x and y are compared.
    const Ray ray = camera.ScreenToRay({37, 81});
    const Vec3 seen = camera.WorldToScreen(ray.At(20));
    ExpectPoint({seen.x, seen.y, 0}, {37, 81, 0}, 0.01f);
  }
  // A point behind the camera has a negative depth.
  EXPECT_LT(camera.WorldToScreen(camera.Object().Position() - camera.Object().Forward()).z, 0);
}

struct VisibilityLog : Component {
  static inline std::string log;
  void OnVisible() override { log += Name() + "+ "; }
  void OnInvisible() override { log += Name() + "- "; }
  void OnBeforeRender(Camera&) override { log += Name() + " "; }
};

TEST(Camera, CullsAndTellsObjectsWithoutADevice) {
  World world;
  Camera& camera = MakeCamera();
  MeshRenderer& box = MakeBox("box", {});
  box.Object().Add<VisibilityLog>();
  MakeBox("behind", {0, 0, -20}).Object().Add<VisibilityLog>();
  MakeBox("hidden", {}).Object().Add<VisibilityLog>();
  // The third renderer, "hidden", stands in full view, so that only the layer mask can keep it out
  // of the log.
  world.FindAll<MeshRenderer>()[2]->Object().layer = 5;
  camera.layers = ~(1u << 5);

  Living owner;
  // Added in the wrong order, so that the log shows that the number decides: 1 runs before 2.
  Camera::BeforeRender().Add(&owner, 2, [](Camera&) { VisibilityLog::log += "second "; });
  Camera::BeforeRender().Add(&owner, 1, [](Camera&) {
    VisibilityLog::log += "first ";
    // The callback after it and the rendering must go on all the same.
    throw std::runtime_error("ends only itself");
  });
  Camera::BeforeCull().Add(&owner, 0, [](Camera& c) { VisibilityLog::log += c.Name() + ": "; });
  world.Frame();
  world.Frame();
  // Out of view: the third frame must log "box-" and no longer call the box before rendering.
  box.Object().SetPosition({100, 0, 0});
  world.Frame();
  EXPECT_EQ(std::exchange(VisibilityLog::log, ""),
            "Camera: box+ first second box Camera: first second box Camera: first second box- ");
}

struct Mirror : Component {
  Ref<Camera> camera;
  void OnBeforeRender(Camera& seenBy) override {
    // Rendering the reflection calls this again for the mirrors that it sees. Without the check
    // that camera would render itself without end.
    if (camera != &seenBy) camera->Render();
  }
};

TEST(Camera, RendersWhileAnotherOneDoes) {
  World world;
  MakeCamera();
  Camera& reflection = MakeCamera({0, 0, 5});
  reflection.Object().SetRotation(Quat::Euler(0, 180, 0));
  // Disabled, so that it draws only when a mirror asks for it.
  reflection.SetEnabled(false);
  for (int i = 0; i < 3; ++i) {
    SceneObject& object = MakeBox("mirror", {static_cast<float>(i) - 1, 0, 0}).Object();
    object.Add<Mirror>().camera = reflection;
    object.Add<VisibilityLog>();
  }
  world.Frame();
  // Each mirror is seen once by the camera, and three times by the reflection.
  const std::string log = std::exchange(VisibilityLog::log, "");
  // Becoming visible is told once for each mirror, although two cameras see it.
  EXPECT_EQ(std::ranges::count(log, '+'), 3);
  // Each of the 3 mirrors is called 1 + 3 times, which makes 12. The length is 3 * 8 + 12 * 7 =
  // 108, which leaves no room for a "mirror- ".
  EXPECT_EQ(log.size(), 3 * std::string("mirror+ ").size() + 12 * std::string("mirror ").size());
}

// Volume inside the triangles: positive when they all face outwards and leave no gap.
float Volume(const Mesh& mesh) {
  float volume = 0;
  for (size_t i = 0; i < mesh.indices.size(); i += 3) {
    const Vec3 *corner[3], *normal[3];
    for (size_t k = 0; k < 3; ++k) {
      corner[k] = &mesh.vertices[mesh.indices[i + k]].position;
      normal[k] = &mesh.vertices[mesh.indices[i + k]].normal;
      EXPECT_NEAR(Length(*normal[k]), 1, 1e-3f);
    }
    // The order of the corners gives this vector its side, which must agree with the normals.
    const Vec3 face = Cross(*corner[1] - *corner[0], *corner[2] - *corner[0]);
    EXPECT_GT(Dot(face, *normal[0] + *normal[1] + *normal[2]), 0);
    // The signed volume of the tetrahedron between the triangle and the origin. In a closed mesh
    // the parts outside cancel out, so it may stand anywhere.
    volume += Dot(*corner[0], face) / 6;
  }
  return volume;
}

TEST(Mesh, ShapesAreClosedAndFaceOutwards) {
  using Kind = MeshShape::Kind;
  // The rings have the sizes 0, 1, 1 and 0, which closes both ends. Their points all have x >= 0;
  // mirroring adds the other half.
  MeshShape skin{.kind = Kind::Skin, .smoothness = 3, .mirrored = true};
  for (float z : {-1.0f, 1.0f})  // ends in a line at both ends
    for (float size : {z < 0 ? 0.0f : 1.0f, z < 0 ? 1.0f : 0.0f})
      skin.rings.push_back({z, {{0, size}, {size, 0}, {0, -size}}});
  // A bevel of 0.1 cuts a prism of 0.1 * 0.1 / 2 * 2 = 0.01 from each of the 12 edges. The overlap
  // at the corners and the flat segments of round shapes stay within the tolerance of 2 percent.
  const struct {
    MeshShape shape;
    float volume;
  } cases[] = {
      {{.size = {1, 2, 3}}, 6},
      {{.size = {2, 2, 2}, .bevel = 0.1f}, 8 - 12 * 0.01f},
      {{.kind = Kind::Cylinder, .size = {2, 1, 1}, .segments = 64}, 2 * pi / 4},
      {{.kind = Kind::Sphere, .size = {2, 2, 2}, .segments = 64}, 4 * pi / 3},
      {{.position = {3, 0, 0}, .rotation = {10, 20, 30}, .mirrored = true}, 2},
      {{.kind = Kind::Triangles,
        .points = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}},
        .indices = {0, 2, 1, 0, 3, 2, 0, 1, 3, 1, 2, 3}},
       1 / 6.0f},
  };
  for (const auto& each : cases)
    EXPECT_NEAR(Volume(*MakeMesh(each.shape)), each.volume, each.volume * 0.02f) << ToText(each.shape.kind);
  // No exact volume is given for the smoothed skin; a clearly positive one is enough.
  EXPECT_GT(Volume(*MakeMesh(skin)), 0.5f);
}

TEST(Mesh, FilesGiveAFineAndACoarseForm) {
  World world;
  const std::shared_ptr<Mesh> car = Resources::Load<Mesh>("meshes/boxes/large_box");
  const Mesh& coarse = car->Coarse();
  EXPECT_LT(coarse.indices.size(), car->indices.size() * 0.8f);
  // The sections must match one to one, since the loop below compares them by index.
  ASSERT_EQ(coarse.sections.size(), car->sections.size());
  for (size_t i = 0; i < car->sections.size(); ++i)
    EXPECT_EQ(coarse.sections[i].material, car->sections[i].material);
  EXPECT_LT(Distance(coarse.LocalBounds().extents, car->LocalBounds().extents), 0.05f);
}

uint32_t PixelAt(const Texture& picture, int x, int y) {
  // Rows run from the bottom up. A pixel holds red in its lowest byte, then green, blue and alpha.
  return picture.pixels[static_cast<size_t>(y * picture.Width() + x)];
}

TEST(Drawing, ShowsALitSceneWithoutADisplay) {
  Device::Open({.width = 64, .height = 48, .window = false, .title = ""});
  {
    // The inner block ends the world, the picture and the target before the device is closed.
    World world;
    Camera& camera = MakeCamera();
    camera.clear = Camera::Clear::Color;
    camera.background = {0, 0, 1, 1};
    SceneObject::Create("Sun").Add<Sun>();  // shines forward
    MakeBox("red", {}).color = {1, 0, 0, 1};
    MakeBox("green", {-1.5f, 0, 0}).color = {0, 1, 0, 1};
    const uint32_t half = 0x80FFFFFF;
    // A half transparent white square from (56, 40) to (64, 48), of which the clip leaves the part
    // from (60, 44) on.
    Overlay::Submit(0,
                    {{{56, 40}, {}, half}, {{56, 48}, {}, half}, {{64, 48}, {}, half}, {{64, 40}, {}, half}},
                    {0, 1, 2, 0, 2, 3}, {{.indexCount = 6, .clipped = true, .clip = {60, 44, 4, 4}}});
    world.Frame();

    EXPECT_EQ(Device::LastFrame().renderers, 2);
    const std::shared_ptr<Texture> picture = Device::ReadScreen();
    ASSERT_EQ(picture->Width(), 64);
    auto isMostly = [&](int x, int y, int shift) {
      const uint32_t pixel = PixelAt(*picture, x, y);
      // Both other channels must be at least 60 lower than the one at `shift`; alpha isn't looked
      // at.
      for (int other : {0, 8, 16})
        if (other != shift && (pixel >> other & 255) + 60 > (pixel >> shift & 255)) return false;
      return true;
    };
    EXPECT_TRUE(isMostly(32, 24, 0));
    EXPECT_TRUE(isMostly(18, 24, 8));  // to the left of the red one
    EXPECT_EQ(PixelAt(*picture, 2, 2), 0xFFFF0000);
    // Half white over blue: red and green rise from 0 to 0x80, blue stays at 0xFF.
    EXPECT_EQ(PixelAt(*picture, 62, 46), 0xFFFF8080);
    EXPECT_EQ(PixelAt(*picture, 58, 46), 0xFFFF0000);  // clipped away

    const std::string png = picture->EncodePng();
    // PNG loses nothing, and both directions turn the rows over, so the pixels must come back the
    // same.
    EXPECT_EQ(Texture::Decode(png)->pixels, picture->pixels);
    // A file that is cut off gives null and doesn't throw.
    EXPECT_EQ(Texture::Decode(png.substr(0, 60)), nullptr);

    // Into a texture, which another camera then shows.
    auto target = std::make_shared<RenderTexture>(16, 16);
    camera.target = target;
    world.Frame();
    EXPECT_EQ(PixelAt(*target->ReadBack(), 0, 0), 0xFFFF0000);
  }
  Device::Close();
}

}  // namespace
}  // namespace zr
