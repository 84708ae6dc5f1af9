/*
 * Keeps a list of groups in the world's state and draws them as one mesh. A change to the list
 * raises a flag beside it; the next late frame lowers the flag, joins the groups' vertices, sorts
 * their triangles by texture and gives each texture a section and a material. Positions, scales
 * and colours go to the shader apart from the mesh, in arrays indexed by a group's place in the
 * list. The vertices carry that same number, so whoever changes the list must raise the flag too.
 */
#include "rendering/ui_batching/ui_batch_renderer.h"

#include <utility>

#include "platform/canvas/canvas.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"

namespace zr {

template struct Registered<UIBatchRenderer>;

namespace {

struct UIBatchGroups {
  std::vector<Ref<UIBatch>> all;  // in drawing order
  bool isDirty = false;
};

}  // namespace

void UIBatchRenderer::Add(UIBatch& group) {
  std::vector<Ref<UIBatch>>& groups = WorldState<UIBatchGroups>().all;
  if (std::ranges::count(groups, Ref(group))) return;
  // The arrays in SetMeshRendererPropertyBlock have batchSize elements and are filled by place in
  // this list, so a seventeenth group would be written past their end.
  if (groups.size() == batchSize)
    return LogError("'{0}' is not drawn: a UI batch has room for {1} groups", group.Name(), batchSize);
  groups.push_back(group);
  SetDirty();
}

void UIBatchRenderer::Remove(UIBatch& group) {
  if (std::erase(WorldState<UIBatchGroups>().all, Ref(group))) SetDirty();
}

void UIBatchRenderer::SetDirty() { WorldState<UIBatchGroups>().isDirty = true; }

void UIBatchRenderer::OnEnabled() {
  _meshRenderer = Get<MeshRenderer>();
  if (!_meshRenderer->mesh) _meshRenderer->mesh = std::make_shared<Mesh>();
  SetDirty();
}

Routine UIBatchRenderer::RebuildOnceLaidOut() {
  constexpr int frames = 3;
  for (int i = 0; i < frames; ++i) co_await NextFrame();
  SetDirty();
}

void UIBatchRenderer::OnLateFrame() {
  // The flag is lowered before the rebuild, so a SetDirty that comes during it isn't lost but
  // leads to another one in the next frame.
  if (std::exchange(WorldState<UIBatchGroups>().isDirty, false)) Rebuild();
  if (!WorldState<UIBatchGroups>().all.empty()) SetMeshRendererPropertyBlock();
}

// The number of a vertex's group is written here and not by the group, so it stays right when others come and go.
void UIBatchRenderer::Rebuild() {
  const std::vector<Ref<UIBatch>>& groups = WorldState<UIBatchGroups>().all;
  if (std::ranges::any_of(groups, [](const Ref<UIBatch>& group) { return group->IsDirty(); }))
    Canvas::ForceUpdate();
  Mesh& mesh = *_meshRenderer->mesh;
  mesh.Clear();
  // Only the indices go. The containers stay, so a texture keeps its section and material slot;
  // one that is no longer used gets a section of length zero.
  for (UIBatch::IndexContainer& submesh : _submeshes) submesh.indices.clear();
  for (size_t i = 0; i < groups.size(); ++i) {
    UIBatch& group = *groups[i];
    if (group.IsDirty()) group.Rebuild();
    const auto shift = static_cast<uint32_t>(mesh.vertices.size());
    mesh.vertices.insert(mesh.vertices.end(), group.VertexBuffer().begin(), group.VertexBuffer().end());
    // Only the vertices just added are filled. Those of the third group get 2.1, which still
    // truncates to 2 if it arrives slightly low.
    mesh.uvZw.resize(mesh.vertices.size(), {static_cast<float>(i) + 0.1f, 0});
    for (const UIBatch::IndexContainer& container : group.IndexContainers()) {
      std::vector<uint32_t>& indices = UIBatch::GetIndices(_submeshes, container.texture, container.isText);
      // With 8 vertices already in the mesh, the group's index 3 becomes 11.
      for (uint32_t index : container.indices) indices.push_back(shift + index);
    }
  }
  for (const UIBatch::IndexContainer& submesh : _submeshes) {
    // The start is read before the indices are appended: textures with 12 and 6 indices give
    // sections at 0 and 12.
    mesh.sections.push_back(
        {"", static_cast<uint32_t>(mesh.indices.size()), static_cast<uint32_t>(submesh.indices.size())});
    mesh.indices.insert(mesh.indices.end(), submesh.indices.begin(), submesh.indices.end());
  }
  mesh.Changed(Mesh::neverCulled);
  SetupMaterials();
}

void UIBatchRenderer::SetupMaterials() {
  auto& materials = _meshRenderer->materials;
  materials.resize(std::max(materials.size(), _submeshes.size()));
  for (size_t i = 0; i < _submeshes.size(); ++i) {
    // A slot's material is made once and kept, so tmpGradientScale is read only here; texture and
    // keyword are set at each rebuild.
    if (!materials[i]) {
      materials[i] = Material::ForScreen(shader, Material::Blend::Alpha);
      materials[i]->testsDepth = true;
      materials[i]->Set("_GradientScale", tmpGradientScale);
    }
    materials[i]->Set(Shader::MainTextureId(), _submeshes[i].texture);
    materials[i]->SetKeyword("TEXT", _submeshes[i].isText);
  }
}

void UIBatchRenderer::SetMeshRendererPropertyBlock() {
  static const ShaderId positionsId("_Positions"), scalesId("_Scales"), colorsId("_Colors");
  std::array<Vec4, batchSize> positions, scales, colors;
  const std::vector<Ref<UIBatch>>& groups = WorldState<UIBatchGroups>().all;
  for (size_t i = 0; i < groups.size(); ++i) {
    const Vec3 position = groups[i]->Object().Position(), scale = groups[i]->Object().WorldScale();
    const Color& color = groups[i]->color;
    positions[i] = {position.x, position.y, position.z, 0};
    scales[i] = {scale.x, scale.y, scale.z, 0};
    colors[i] = {color.r, color.g, color.b, color.a};
  }
  _meshRenderer->properties.SetArray(positionsId, positions);
  _meshRenderer->properties.SetArray(scalesId, scales);
  _meshRenderer->properties.SetArray(colorsId, colors);
}

void UIBatchRenderer::Describe(FieldTable& table) {
  table.Priority(Renderer::effectsPriority);  // after the groups have been placed
  table.Field("shader", &UIBatchRenderer::shader)
      .Field("TMPGradientScale", &UIBatchRenderer::tmpGradientScale);
}

}  // namespace zr
