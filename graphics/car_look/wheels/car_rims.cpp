/*
 * Turns stored rim assets into meshes and materials that can be drawn, and finds them by id. An
 * asset for races is stored with the path of its texture instead of the texture; when it is
 * restored, the mesh is decoded and the texture loaded again, and CarRimsLibrary::Load hands out
 * the result.
 */
#include "graphics/car_look/wheels/car_rims.h"

#include "graphics/car_look/paint/car_looks.h"
#include "platform/core/log.h"
#include "platform/drawing/textures/texture.h"
#include "rendering/materials/material_setuper.h"
#include "rendering/resources/resources_loader.h"

namespace zr {

template struct Registered<CarRimsAsset>;
template struct Registered<CarRimsLibrary>;
template struct Registered<CarWheel>;
template struct Registered<CarRim>;
template struct Registered<RimStaticData>;

void CarRimsAsset::Init(std::shared_ptr<MaterialSetuperAsset> materialSetuperAsset,
                        CarCompactMesh compactMesh, bool forRace) {
  _materialSetuperAsset = std::move(materialSetuperAsset);
  _compactMesh = std::move(compactMesh);
  if (!forRace || !_materialSetuperAsset || !_materialSetuperAsset->texture) return;
  // The path is made from the texture's name, so this must come before the texture is let go.
  _externalTexturePath = "Rims/Texture/" + _materialSetuperAsset->texture->name;
  _materialSetuperAsset->texture = nullptr;
}

void CarRimsAsset::OnRestored() {
  if (_compactMesh.IsEmpty()) return;
  _compactMesh.PreserveMeshDataForRead();
  _carRimsData = {_compactMesh.GetMesh(), _materialSetuperAsset, path.ends_with(WheelPaintDesc::stockRimId)};
  // _carRimsData already shares this setuper asset, so a texture set here is seen through RimsData
  // as well.
  if (_materialSetuperAsset && !_materialSetuperAsset->texture)
    _materialSetuperAsset->texture = ResourcesLoader::Load<Texture>(_externalTexturePath);
}

CarRimsLibrary& CarRimsLibrary::Instance() {
  if (!_instance) _instance = Copy(Resources::LoadTemplate<CarRimsLibrary>("Rims/RimsLibrary"));
  return *_instance;
}

std::optional<CarRimsData> CarRimsLibrary::Load(const std::string& rimId, bool forRace) {
  // The folder picks the variant. An asset whose compact mesh was empty still gives a result, but
  // one with a null mesh.
  if (const auto asset =
          ResourcesLoader::Load<CarRimsAsset>((forRace ? "Rims/Race/" : "Rims/Garage/") + rimId))
    return asset->RimsData();
  LogError("Failed to load rim: {0}", rimId);
  return {};
}

void CarRimsAsset::Describe(FieldTable& table) {
  using T = CarRimsAsset;
  // _carRimsData is left out because OnRestored builds it from these fields.
  table.Field("materialSetuperAsset", &T::_materialSetuperAsset).Field("compactMesh", &T::_compactMesh);
  table.Field("externalTexturePath", &T::_externalTexturePath);
}

void CarRim::Describe(FieldTable& table) {
  table.Field("geometry", &CarRim::geometry).Field("icon", &CarRim::icon);
}

void RimStaticData::Describe(FieldTable& table) {
  table.Field("rimDragRace", &RimStaticData::rimDragRace).Field("rimGarage", &RimStaticData::rimGarage);
}

}  // namespace zr
