#include <epoxy/gl.h>

#include <utility>

#include "platform/drawing/backend/painter.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/frustum.h"
#include "platform/drawing/light.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "platform/input/input.h"

namespace zr {

// The map stays on texture unit 0 for as long as the device is open.
void Painter::FitShadowMap(float pictureHeight) {
  const int size = pictureHeight > 800 ? 2048 : 1024;  // finer than the picture's own pixels would be wasted
  if (size == std::exchange(_shadowSize, size)) return;
  _shadowRefresh.Force();
  if (!_shadowMap) {
    glGenTextures(1, &_shadowMap);
    glGenFramebuffers(1, &_shadowBuffer);
  }
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, _shadowMap);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT16, size, size, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT,
               nullptr);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  glBindFramebuffer(GL_FRAMEBUFFER, _shadowBuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _shadowMap, 0);
}

// Draws what the sun sees around the camera into the shadow map. The map moves in steps of its own pixels, so that
// shadows don't flicker while the camera moves. A map that is only renewed waits until the scene is drawn, for the next
// frames: the scene would have to wait for it.
void Painter::DrawShadows(const Sun& sun, const Camera& camera, bool isSceneDrawn) {
  if (!sun.castsShadows || sun.shadowStrength <= 0) return;
  constexpr float depth = 150;     // metres towards the sun from where things still cast shadows
  constexpr float ahead = 0.85f;   // how far the map's centre lies before the camera, in its radii
  constexpr float mostLag = 0.3f;  // by which a map that is reused may lie elsewhere, in its radii
  FitShadowMap(static_cast<float>(Screen::Height()));
  const float radius = sun.shadowDistance / 2, pixel = 2 * radius / static_cast<float>(_shadowSize);
  const Quat rotation = sun.Object().Rotation();
  Vec3 center =
      Inverse(rotation) * (camera.Object().Position() + camera.Object().Forward() * (radius * ahead));
  center.x = std::floor(center.x / pixel) * pixel;
  center.y = std::floor(center.y / pixel) * pixel;
  _frame.toSun.w = sun.shadowStrength;
  const bool fits = _shadowCamera.Get() == &camera && _shadowVersion == sun.shadowVersion &&
                    Distance(center, _shadowCenter) <= radius * mostLag;
  if (!fits) _shadowRefresh.Force();
  const bool canWait = fits && Device::CurrentQuality().reusesPictures;
  if (canWait != isSceneDrawn || !_shadowRefresh.IsDue()) return;
  ++_shadowDrawings;
  _shadowCamera = camera;
  _shadowCenter = center;
  _shadowVersion = sun.shadowVersion;

  FrameBlock block = _frame;
  block.worldToClip = Matrix::Pose({}, {}, {1 / radius, 1 / radius, 1 / depth}) *
                      Inverse(Matrix::Pose(rotation * center, rotation));
  _frame.worldToShadow = Matrix::Pose(Vec3::One() / 2, {}, Vec3::One() / 2) * block.worldToClip;

  _list.Clear();
  const Frustum frustum(block.worldToClip);
  const Shading plain = Shading::Of(*_shadow);
  const uint64_t plainKeywords = Gpu::KeywordsOf(plain);
  std::vector<Shading> shadings;  // of one caster's sections
  for (const Renderer* renderer : Renderer::All()) {
    if (!renderer->castsShadow || !(camera.layers >> renderer->Object().layer & 1)) continue;
    const Mesh* mesh = renderer->DrawnMesh();
    if (!mesh || !frustum.Sees(renderer->WorldBounds())) continue;
    if (Device::CurrentQuality().reusesPictures && renderer->IsMoving()) continue;
    // Casters share calls across materials, unless a keyword of theirs changes how the shadow is drawn. Most are drawn
    // whole.
    shadings.clear();
    for (size_t i = 0; i < mesh->SectionCount(); ++i) {
      const Material& material = *renderer->MaterialAt(i);
      Shading own = plain;
      own.values = Shading::Of(material, &renderer->properties).values;
      if (Gpu::KeywordsOf(own) == plainKeywords) own = plain;
      if (!material.castsShadow) own.shader = nullptr;
      shadings.push_back(own);
    }
    if (std::ranges::count(shadings, plain) == std::ssize(shadings)) {
      _list.Add(plain, mesh->Coarse(), -1, renderer->Pose());
      continue;
    }
    for (size_t i = 0; i < shadings.size(); ++i)
      _list.Add(shadings[i], mesh->Coarse(), static_cast<int>(i), renderer->Pose());
  }
  _list.Sort();
  UploadFrame(block);
  Gpu::FinishPasses();
  glBindFramebuffer(GL_FRAMEBUFFER, _shadowBuffer);
  glViewport(0, 0, _shadowSize, _shadowSize);
  Gpu::Clear(nullptr);
  _list.Draw({});
  UploadFrame(_frame);
}

}  // namespace zr
