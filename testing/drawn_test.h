/*
 * Lets a test draw a scene and check the colours that come out. The fixture opens the device for
 * each test and closes it before the world goes; a test adds squares, lets frames pass and reads
 * the screen back at a place in the picture or at a point of the world.
 */
#pragma once

#include "platform/drawing/camera.h"
#include "platform/drawing/device.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "platform/drawing/textures/texture.h"
#include "testing/world_test.h"

namespace zr {

// A world with a small off-screen picture, and a camera at the origin that looks forward on black.
class DrawnTest : public WorldTest {
 protected:
  static constexpr int width = 128, height = 64;

  DrawnTest() {
    Device::Open({.width = width, .height = height, .window = false, .title = ""});
    camera.Object().tag = "MainCamera";
    camera.clear = Camera::Clear::Color;
  }
  ~DrawnTest() override { Device::Close(); }

  // An unlit square that faces the camera.
  static MeshRenderer& AddSquare(const Vec3& position, float size, const Color& color = {}) {
    MeshRenderer& renderer = SceneObject::Create("square").Add<MeshRenderer>();
    renderer.Object().SetPosition(position);
    renderer.mesh = std::make_shared<Mesh>();
    renderer.mesh->AddQuad({}, Vec3::Right() * (size / 2), Vec3::Up() * (size / 2));
    renderer.mesh->Changed();
    renderer.materials = {std::make_shared<Material>(Shader::Find("unlit"))};
    renderer.color = color;
    return renderer;
  }

  // `place` runs from 0 to 1 across the picture.
  static Color ColorAt(const Texture& picture, Vec2 place) {
    // Both parts of `place` must stay below 1, as 1 would give column 128 of 128. The middle is x
    // 64, y 32, and so pixel 32 * 128 + 64 = 4160.
    const int x = ToInt(place.x * static_cast<float>(picture.Width()));
    const int y = ToInt(place.y * static_cast<float>(picture.Height()));
    return UnpackColor(picture.pixels[static_cast<size_t>(y * picture.Width() + x)]);
  }
  // Reads the whole screen back on each call; for many places in one picture, keep the picture and
  // use ColorAt.
  static Color Shown(Vec2 place = {0.5f, 0.5f}) { return ColorAt(*Device::ReadScreen(), place); }
  Color ShownAt(const Vec3& worldPoint) const {
    const Vec3 place = camera.WorldToViewport(worldPoint);
    return Shown({place.x, place.y});
  }

  // Initialized before the constructor's body, which already uses it.
  Camera& camera = SceneObject::Create("Camera").Add<Camera>();
};

// Compares red, green and blue.
inline testing::AssertionResult Resembles(const Color& color, const Color& wanted, float tolerance = 0.05f) {
  // The distance covers all three channels together: two that are each off by 0.04 make 0.057 and
  // fail.
  if (Distance(Vec3{color.r, color.g, color.b}, Vec3{wanted.r, wanted.g, wanted.b}) <= tolerance)
    return testing::AssertionSuccess();
  return testing::AssertionFailure() << "the colour is " << color.r << " " << color.g << " " << color.b;
}

inline void ExpectVector(const Vec4& vector, const Vec4& wanted, float tolerance = 1e-3f) {
  for (auto part : {&Vec4::x, &Vec4::y, &Vec4::z, &Vec4::w})
    EXPECT_NEAR(vector.*part, wanted.*part, tolerance);
}

namespace colors {
// `white` is the default Color, which AddSquare also uses when it is given none.
inline constexpr Color black{0, 0, 0, 1}, white, red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};
}

}  // namespace zr
