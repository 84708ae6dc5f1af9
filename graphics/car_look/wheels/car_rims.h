#pragma once

#include <optional>
#include <vector>

#include "graphics/car_look/car_compact_mesh.h"

namespace zr {

class Texture;
struct MaterialSetuperAsset;

struct CarRimsData {
  std::shared_ptr<Mesh> mesh;  // of radius 1 about the x axis, its face at x = 0 and turned towards +x
  std::shared_ptr<MaterialSetuperAsset> materialSettingsAsset;
  bool isStock = false;
};

// One rim, in its variant for races or for the garage.
class CarRimsAsset : public Asset {
 public:
  const CarRimsData& RimsData() const { return _carRimsData; }
  // The variant for races lets go of its texture, and loads it by path.
  void Init(std::shared_ptr<MaterialSetuperAsset> materialSetuperAsset, CarCompactMesh compactMesh,
            bool forRace);

  void OnRestored() override;
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<MaterialSetuperAsset> _materialSetuperAsset;
  CarCompactMesh _compactMesh;
  std::string _externalTexturePath;

  CarRimsData _carRimsData;
};

struct CarRimItem {
  std::string rimId, iconPath;

  static void Describe(FieldTable& table) {
    table.Field("rimId", &CarRimItem::rimId).Field("iconPath", &CarRimItem::iconPath);
  }
};

// Lists the rims of the game, in content/Rims/RimsLibrary.json, and loads them.
class CarRimsLibrary : public Component {
 public:
  static CarRimsLibrary& Instance();  // made on first use, in the active scene
  static std::optional<CarRimsData> Load(const std::string& rimId, bool forRace);  // logs an unknown one

  const std::vector<CarRimItem>& Rims() const { return _rims; }
  void Init(std::vector<CarRimItem> rims) { _rims = std::move(rims); }

  static void Describe(FieldTable& table) { table.Field("rims", &CarRimsLibrary::_rims); }

 private:
  static inline Ref<CarRimsLibrary> _instance;
  std::vector<CarRimItem> _rims;
};

// --- wheels and rims as objects of their own, for templates that show them apart from a car ---

struct CarWheel : Component {
  Ref<SceneObject> geometry;

  static void Describe(FieldTable& table) { table.Field("geometry", &CarWheel::geometry); }
};

struct CarRim : Component {
  Ref<SceneObject> geometry;
  std::shared_ptr<Texture> icon;

  static void Describe(FieldTable& table);
};

struct RimStaticData : Component {
  Ref<CarRim> rimDragRace, rimGarage;

  static void Describe(FieldTable& table);
};

}  // namespace zr
