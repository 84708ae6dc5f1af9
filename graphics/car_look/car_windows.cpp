/*
 * Shows a car's windows with one of four meshes, chosen by the side from which the camera looks.
 * Compress packs the meshes into compact ones, and Init unpacks them again and puts the front one
 * on the renderer. From then on OnBeforeRender swaps meshes as the camera moves round the car. The
 * tint takes its own path, through the material setuper.
 */
#include "graphics/car_look/car_windows.h"

#include "graphics/car_look/paint/car_visual_settings.h"
#include "platform/core/format.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "rendering/materials/material_setuper.h"

namespace zr {

template struct Registered<CarWindows>;

void CarWindows::OnCreated() {
  // The names are set before Init below asks the compact meshes for their contents.
  for (size_t i = 0; _settings && i < SectorCount; ++i)
    _compactMeshes[i].SetCacheName(Format("{0}.windows{1}(decompressed)", _settings->name, i));
  Init();
}

// Running this again is harmless to what is already found: an empty compact mesh leaves its slot
// alone, and the renderer and setuper are looked up only while missing.
void CarWindows::Init() {
  for (size_t i = 0; i < SectorCount; ++i)
    if (!_compactMeshes[i].IsEmpty()) _meshes[i] = _compactMeshes[i].GetMesh();
  if (!_renderer && (_renderer = Get<MeshRenderer>())) _renderer->mesh = _meshes[_selectedMesh = Front];
  if (!_materialSetuper) _materialSetuper = Get<MaterialSetuper>();
}

void CarWindows::ApplySettings() {
  if (!_materialSetuper || !_materialSetuper->asset) return;
  // Other cars share the asset, and a new location applies it again.
  std::shared_ptr<MaterialSetuperAsset>& asset = _materialSetuper->asset;
  // A path marks the shared asset. The copy loses it, so later calls recolour that same copy
  // instead of making another.
  if (!asset->path.empty()) {
    asset = std::make_shared<MaterialSetuperAsset>(*asset);
    asset->path.clear();
  }
  asset->color = _settings->windows.tint;
  _materialSetuper->ApplyAll();
}

void CarWindows::OnBeforeRender(Camera& camera) {
  const Matrix& pose = Object().LocalToWorld();
  const Vec3 toCamera = camera.Object().Position() - pose.Translation();
  const float x = Dot(pose.Direction(Vec3::Right()), toCamera),
              z = Dot(pose.Direction(Vec3::Forward()), toCamera);
  // The slopes bound the sectors in the car's frame. With 1 and -1 in both pairs, a camera at x =
  // 1, z = 3 sees Front, at x = 1, z = -3 Back, and at x = 3, z = 1 Right.
  const Sector sector = z > _k1 * x && z > _k2 * x   ? Front
                        : z < _k3 * x && z < _k4 * x ? Back
                        : x > 0                      ? Right
                                                     : Left;
  // `_selectedMesh` must change together with the renderer's mesh, or this test would skip a swap
  // that is due.
  if (sector != _selectedMesh) _renderer->mesh = _meshes[_selectedMesh = sector];
}

void CarWindows::Compress(const Bounds& box) {
  for (size_t i = 0; i < SectorCount; ++i)
    if (_meshes[i]) _compactMeshes[i] = CarCompactMesh(*_meshes[i], box, false);
  // The plain meshes are let go once packed, so Init must run before they can be drawn again.
  _meshes = {};
}

void CarWindows::CopyFrom(const CarWindows& source) {
  _compactMeshes = source._compactMeshes;
  // The slopes belong to the meshes and travel with them, whereas settings that are already set
  // stay.
  _k1 = source._k1, _k2 = source._k2, _k3 = source._k3, _k4 = source._k4;
  if (!_settings) _settings = source._settings;
}

void CarWindows::Describe(FieldTable& table) {
  using T = CarWindows;
  table.Field("settings", &T::_settings)
      .Field("meshes", &T::_meshes)
      .Field("compactMeshes", &T::_compactMeshes);
  table.Field("k1", &T::_k1).Field("k2", &T::_k2).Field("k3", &T::_k3).Field("k4", &T::_k4);
}

}  // namespace zr
