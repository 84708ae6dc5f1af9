/*
 * Writes reflection map, highlight cubemap, colour and texture into a target material, taking the
 * values from an asset and the current location. Setupers enter a shared list when enabled and
 * leave it when disabled, and RevalidateAll walks that list to write the values again. Highlight
 * cubemaps are counted references in the cache of SpecularCubemapGenerator, so a setuper gives its
 * one back when destroyed. MaterialInstanceCreator replaces the materials of a whole object tree
 * by copies and then points the setupers in it at those copies.
 */
#include "rendering/materials/material_setuper.h"

#include "platform/core/world_state.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "rendering/location/location_render_settings.h"

namespace zr {

template struct Registered<MaterialSetuperAsset>;
template struct Registered<MaterialSetuper>;
template struct Registered<MaterialInstanceCreator>;

namespace {

// Holds plain pointers, so a setuper has to leave the list before it goes.
struct EnabledSetupers {
  std::vector<MaterialSetuper*> all;  // in the order of their enabling
};

const ShaderId emapId("_Emap"), fresnelConstantsId("_FresnelConstants"),
    specularCubemapId("_SpecularCubemap");

}  // namespace

void MaterialSetuper::RevalidateAll() {
  for (MaterialSetuper* setuper : WorldState<EnabledSetupers>().all) setuper->ApplyAll();
}

void MaterialSetuper::ApplyAll() {
  ApplyReflectionMap();
  ApplySpecularCubemap();
  ApplyColor();
  ApplyTexture();
}

// The map comes from the location and the constants from the asset, so a change of either calls
// for another run.
void MaterialSetuper::ApplyReflectionMap() {
  if (!Applies(setupReflection)) return;
  _targetMaterial->Set(emapId, ReflectionSettings::Emap());
  _targetMaterial->Set(fresnelConstantsId, asset->reflectionSettings.FresnelConstants());
}

void MaterialSetuper::ApplySpecularCubemap() {
  if (Applies(setupSpecularCubemap))
    asset->specularSettings.SetSpecularCubemap(*_targetMaterial, specularCubemapId);
}

void MaterialSetuper::ApplyColor() {
  if (Applies(setupColor)) _targetMaterial->Set(Shader::MainColorId(), asset->color);
}

void MaterialSetuper::ApplyTexture() {
  if (Applies(setupTexture)) _targetMaterial->Set(Shader::MainTextureId(), asset->texture);
}

// Goes through the renderer's own materials and not the target; the setup flags play no part here.
void MaterialSetuper::ApplyCubemapsForAllMaterials() {
  const Ref<Renderer> renderer = Get<Renderer>();
  if (!renderer || !asset) return;
  for (const std::shared_ptr<Material>& material : renderer->OwnMaterials()) {
    asset->specularSettings.SetSpecularCubemap(*material, specularCubemapId);
    material->Set(emapId, ReflectionSettings::Emap());
  }
}

// Flags are switched on here but not off, so one set by hand survives a material without that
// value. A null material clears the target and leaves flags and asset alone.
void MaterialSetuper::SetTargetMaterial(std::shared_ptr<Material> material) {
  _targetMaterial = material;
  if (!material) return;
  // Reflection needs both values, since ApplyReflectionMap writes them together.
  setupReflection = setupReflection || (material->Has(emapId) && material->Has(fresnelConstantsId));
  setupSpecularCubemap = setupSpecularCubemap || material->Has(specularCubemapId);
  if (material->Has(Shader::MainColorId())) {
    setupColor = true;
    // A default-constructed colour counts as not set. The adopted one goes into the asset, and so
    // reaches the other setupers that share it.
    if (asset && asset->color == Color()) asset->color = material->MainColor();
  }
  if (material->Has(Shader::MainTextureId())) {
    setupTexture = true;
    const std::shared_ptr<Texture> own = material->MainTexture();
    // The exact type is compared, so that a texture of a derived class, such as a cubemap, isn't
    // adopted.
    if (asset && !asset->texture && own && typeid(*own) == typeid(Texture)) asset->texture = own;
  }
}

// The target and the flags are overwritten, but an asset already present is kept.
void MaterialSetuper::CopyFrom(const MaterialSetuper& source) {
  _targetMaterial = source._targetMaterial;
  setupReflection = source.setupReflection;
  setupSpecularCubemap = source.setupSpecularCubemap;
  setupColor = source.setupColor;
  setupTexture = source.setupTexture;
  if (!asset) asset = source.asset;
}

void MaterialSetuper::PatchMaterialRef(const Remap& remap) {
  if (const auto copy = remap.find(_targetMaterial); copy != remap.end()) _targetMaterial = copy->second;
}

// Without a location nothing is applied yet; being in the list, the setuper gets its values with a
// later RevalidateAll.
void MaterialSetuper::OnEnabled() {
  if (LocationRenderSettings::Instance()) ApplyAll();
  WorldState<EnabledSetupers>().all.push_back(this);
}

void MaterialSetuper::OnDisabled() { std::erase(WorldState<EnabledSetupers>().all, this); }

// Returns the reference that SetSpecularCubemap took. The material keeps its cubemap, which lives
// on while the material holds it.
void MaterialSetuper::OnDestroyed() {
  if (_targetMaterial && setupSpecularCubemap)
    SpecularCubemapGenerator::Instance().RemoveFromCache(_targetMaterial->GetTexture(specularCubemapId));
}

void MaterialInstanceCreator::OnCreated() {
  MaterialSetuper::Remap remap;
  for (const Ref<MeshRenderer>& renderer : Object().GetAllInChildren<MeshRenderer>(true)) {
    // Gives each slot an element of its own, so that the copy can be assigned by index below.
    renderer->materials.resize(renderer->MaterialCount());
    for (size_t i = 0; i < renderer->materials.size(); ++i) {
      const std::shared_ptr<Material> original = renderer->MaterialAt(i);
      if (original == Mesh::PlainMaterial()) continue;  // an empty slot
      // The first slot with a given original creates an empty pointer here and fills it with a
      // clone; later slots find that clone. Two renderers sharing one material thus end up sharing
      // one copy.
      std::shared_ptr<Material>& copy = remap[original];
      if (!copy) copy = newMaterialsArray.emplace_back(original->Clone());
      renderer->materials[i] = copy;
    }
  }
  // Runs after all renderers are done, as a setuper's target may sit on any of them.
  for (const Ref<MaterialSetuper>& setuper : Object().GetAllInChildren<MaterialSetuper>(true))
    setuper->PatchMaterialRef(remap);
}

void MaterialSetuperAsset::Describe(FieldTable& table) {
  using A = MaterialSetuperAsset;
  table.Field("reflectionSettings", &A::reflectionSettings).Field("specularSettings", &A::specularSettings);
  table.Field("color", &A::color).Field("texture", &A::texture);
}

void MaterialSetuper::Describe(FieldTable& table) {
  using S = MaterialSetuper;
  table.Field("_targetMaterial", &S::_targetMaterial).Field("asset", &S::asset);
  table.Field("setupReflection", &S::setupReflection);
  table.Field("setupSpecularCubemap", &S::setupSpecularCubemap).Field("setupColor", &S::setupColor);
  table.Field("setupTexture", &S::setupTexture);
}

}  // namespace zr
