#pragma once

#include <memory>

#include "platform/maths/maths.h"

namespace zr {

class Material;
class Mesh;
class RenderTexture;
class ShaderValues;
class Texture;

// Drawing at once and by hand, without a camera: the passes of screen effects, and pictures that are baked. Everything
// goes into the active target; a camera that renders makes its own target the active one. Without a device nothing
// is drawn.
class Immediate {
 public:
  // Shaders write a second target through `layout(location = 1) out`. Depth is that of the first one.
  static void SetTarget(std::shared_ptr<RenderTexture> target, std::shared_ptr<RenderTexture> second = {});
  static std::shared_ptr<RenderTexture> Target();  // null: the screen

  static void Upload(const Mesh& mesh);  // now, rather than before its first draw
  // For a large picture that only shaders read from now on: leaves it to the graphics card alone.
  static void HandOver(Texture& picture);
  static void TakeBack(Texture& picture);  // makes its pixels readable again

  static void Clear(const Color& color);  // with depth and stencil
  // What shaders read as `worldToClip`, until the next camera renders.
  static void SetProjection(const Matrix& worldToClip);

  struct Options {
    int pass = 0;
    int section = -1;  // of the mesh; -1: all of it
    Matrix pose;
    const ShaderValues* properties = nullptr;
    bool keepsAlpha = false;  // as a camera's
  };
  static void Draw(const Mesh& mesh, const Material& material) { Draw(mesh, material, Options{}); }
  static void Draw(const Mesh& mesh, const Material& material, const Options& options);

  // Makes `source` the material's "_MainTex" and `destination` the active target, and draws a quad whose positions and
  // texture coordinates both run from 0 to 1.
  static void Blit(std::shared_ptr<Texture> source, std::shared_ptr<RenderTexture> destination,
                   Material& material, int pass = 0);
  // A plain copy.
  static void Blit(std::shared_ptr<Texture> source, std::shared_ptr<RenderTexture> destination);
};

}  // namespace zr
