/*
 * Draws a sprite as one flat quad whose size follows from the picture's pixels and the scale.
 * Prepare gets that size from LocalBounds and rebuilds the quad only when it has changed.
 */
#include "platform/particles/sprite_renderer.h"

#include "platform/canvas/sprites/sprite.h"
#include "platform/drawing/device.h"
#include "platform/drawing/material.h"

namespace zr {

template struct Registered<SpriteRenderer>;

void SpriteRenderer::OnCreated() {
  if (materials.empty() && Device::IsOpen()) materials = {Resources::Load<Material>("materials/sprite")};
}

Bounds SpriteRenderer::LocalBounds() const {
  if (!sprite || pixelsPerUnit <= 0) return {};
  const Vec3 pixels{static_cast<float>(sprite->Width()), static_cast<float>(sprite->Height()), 0};
  // Extents are half sizes: 200 by 100 pixels at 100 per metre give 1 by 0.5, a picture of 2 by 1
  // metres.
  return {{}, pixels / (2 * pixelsPerUnit)};
}

void SpriteRenderer::Prepare(const Camera&) {
  if (!sprite) return;
  properties.Set(Shader::MainTextureId(), sprite->texture);
  const Bounds bounds = LocalBounds();
  // The texture above is set each time, because another sprite of equal size leaves the quad as it
  // is.
  if (bounds == _quad.LocalBounds()) return;
  _quad.Clear();
  _quad.AddQuad({}, Vec3::Right() * bounds.extents.x, Vec3::Up() * bounds.extents.y);
  _quad.Changed(bounds);
}

void SpriteRenderer::Describe(FieldTable& table) {
  Renderer::Describe(table);
  table.Field("sprite", &SpriteRenderer::sprite).Field("pixelsPerUnit", &SpriteRenderer::pixelsPerUnit);
}

}  // namespace zr
