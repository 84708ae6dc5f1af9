#include "rendering/instancing/instancing_renderer.h"

#include "foundation/scenes/destroy_for_server.h"
#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"
#include "rendering/instancing/instancing_manager.h"
#include "rendering/materials/color_maths.h"

namespace zr {

template struct Registered<InstancingRenderer>;

namespace {

// Spline shading can raise alpha above 1, which must not make blended objects denser.
Color WithAlphaLimited(Color color) {
  color.a = std::min(color.a, 1.0f);
  return color;
}

}  // namespace

void InstancingRenderer::Register() {
  _renderer = Get<MeshRenderer>();
  // The triangles of a mirrored object turn the other way, so it can't share a draw call with the others.
  const Vec3 scale = Object().WorldScale();
  if (!_renderer || !_renderer->mesh || scale.x * scale.y * scale.z < 0) return;
  MaterialSet materials;
  for (size_t i = 0; i < _renderer->MaterialCount(); ++i) materials.push_back(_renderer->MaterialAt(i));
  _meshClass = InstancingManager::GetMeshClass(_renderer->mesh, std::move(materials), Object().layer);
}

void InstancingRenderer::OnEnabled() {
  if (DestroyForServer(*this)) return;
  if (!_renderer) Register();
  if (!IsValid() || !_renderer) return SetEnabled(false);
  _renderer->isBatched = true;
  if (IsSourceVisible()) OnVisible();
}

void InstancingRenderer::OnDisabled() {
  OnInvisible();
  if (!_renderer) return;
  _renderer->isBatched = false;
  SetMaterialPropertyBlock();
}

void InstancingRenderer::OnVisible() {
  if (const auto meshClass = _meshClass.lock(); meshClass && listHandle < 0) meshClass->list.Add(*this);
}

void InstancingRenderer::OnInvisible() {
  if (const auto meshClass = _meshClass.lock(); meshClass && listHandle >= 0)
    meshClass->list.Remove(listHandle);
  listHandle = -1;
}

bool InstancingRenderer::IsSourceVisible() const { return _renderer && _renderer->IsVisible(); }

Color InstancingRenderer::Tint() const { return WithAlphaLimited(color) * _renderer->color; }

void InstancingRenderer::SetMaterialPropertyBlock() {
  // Without a block it shares draw calls with its like.
  if (color == Color()) return _renderer->sectionProperties.clear();
  _renderer->sectionProperties.resize(_renderer->MaterialCount());
  for (size_t i = 0; i < _renderer->MaterialCount(); ++i)
    _renderer->sectionProperties[i].Set(Shader::MainColorId(),
                                        WithAlphaLimited(color) * _renderer->MaterialAt(i)->MainColor());
}

}  // namespace zr
