/*
 * Keeps an active target, and a second one if wanted, between calls and draws to them at once
 * through the current painter. SetTarget only stores the targets; they are bound when Clear or
 * Draw asks for the painter, so a change of target costs nothing until then. Blit combines these
 * steps: it sets the texture, the target and then draws the shared quad.
 */
#include "platform/drawing/immediate.h"

#include <utility>

#include "platform/core/world_state.h"
#include "platform/drawing/backend/painter.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/textures/texture.h"

namespace zr {
namespace {

struct ImmediateState {
  ImmediateState() {
    // A centre of 0.5 and half sides of 0.5 span 0 to 1 in x and y.
    quad.AddQuad({0.5f, 0.5f, 0}, Vec3::Right() / 2, Vec3::Up() / 2);
    quad.Changed();
  }
  std::shared_ptr<RenderTexture> target, second;
  Mesh quad;
  std::shared_ptr<Material> copy;
};

// None without a device.
Painter* PainterOnTarget() {
  Painter* painter = Painter::Current();
  const ImmediateState& state = WorldState<ImmediateState>();
  // Bound again with each call, since something else may have bound its own target in between.
  if (painter) painter->BindTarget(state.target.get(), state.second.get());
  return painter;
}

}  // namespace

void Immediate::SetTarget(std::shared_ptr<RenderTexture> target, std::shared_ptr<RenderTexture> second) {
  ImmediateState& state = WorldState<ImmediateState>();
  state.target = std::move(target);
  state.second = std::move(second);
}

std::shared_ptr<RenderTexture> Immediate::Target() { return WorldState<ImmediateState>().target; }

void Immediate::Upload(const Mesh& mesh) {
  if (Painter::Current()) Gpu::Use(mesh);
}

void Immediate::HandOver(Texture& picture) {
  // The pixels are dropped only once the card has a texture for them. Exchanging them for an empty
  // list also frees their memory, which clear() would not.
  if (Painter::Current() && Gpu::Use(picture)) std::exchange(picture.pixels, {});
}

void Immediate::TakeBack(Texture& picture) {
  if (picture.pixels.empty() && Painter::Current()) picture.pixels = Gpu::PixelsOf(picture);
}

void Immediate::Clear(const Color& color) {
  if (!Painter::Current()) return;
  Gpu::FinishPasses();
  PainterOnTarget();
  Gpu::Clear(&color);
}

void Immediate::SetProjection(const Matrix& worldToClip) {
  if (Painter* painter = Painter::Current()) painter->SetProjection(worldToClip);
}

void Immediate::Draw(const Mesh& mesh, const Material& material, const Options& options) {
  if (Painter* painter = PainterOnTarget()) painter->DrawNow(mesh, material, options);
}

void Immediate::Blit(std::shared_ptr<Texture> source, std::shared_ptr<RenderTexture> destination,
                     Material& material, int pass) {
  material.Set(Shader::MainTextureId(), std::move(source));
  // The destination stays the active target afterwards, and a second target set earlier is
  // dropped.
  SetTarget(std::move(destination));
  Draw(WorldState<ImmediateState>().quad, material, {.pass = pass});
}

void Immediate::Blit(std::shared_ptr<Texture> source, std::shared_ptr<RenderTexture> destination) {
  std::shared_ptr<Material>& copy = WorldState<ImmediateState>().copy;
  if (!copy) copy = Material::ForScreen(Shader::Find("copy"));
  Blit(std::move(source), std::move(destination), *copy);
  // The material outlives this call, so it shouldn't hold on to the source.
  copy->Clear();
}

}  // namespace zr
