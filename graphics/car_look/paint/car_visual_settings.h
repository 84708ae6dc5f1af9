#pragma once

#include <map>
#include <set>

#include "graphics/car_look/paint/car_looks.h"

namespace zr {

class Decal;

// The looks that one car can wear, and which of them it wears now. References into its lists hold until a list changes.
class CarVisualSettings : public Asset {
 public:
  std::string name;  // the last part of its path; a clone's ends with "(Clone)"
  CarWindowsSettings windows;
  std::vector<CarPaintDesc> paints;
  std::vector<WheelPaintDesc> wheelPaints;
  std::vector<CarDecalLayers> decalSets;
  std::vector<CarVisualPreset> presets;
  bool isPlayerCar = true;

  // A clone that is kept until the cache is cleaned up. Null, and an error, for an unknown car.
  static std::shared_ptr<CarVisualSettings> LoadSettingsByCarName(const std::string& car);
  static void CleanupSettingsCache();
  std::shared_ptr<CarVisualSettings> Clone() const;

  const std::shared_ptr<Texture>& AmbientOcclusion();  // null for a car without such a map
  std::string AmbientOcclusionPath() const;
  void UnloadResources();

  // --- the selection: a stored index beyond its list becomes the last one, an unknown entry or id the first ---
  CarPaintDesc& Paint();
  WheelPaintDesc& WheelPaint();
  CarDecalLayers FullDecalSet();  // for a player's car its id is the selected index
  CarDecalLayers DecalSet() { return FullDecalSet(); }
  void SetPaint(const CarPaintDesc& paint);
  void SetWheelPaint(const WheelPaintDesc& paint);
  void SetDecalSet(const CarDecalLayers& set);
  int PaintId() { return Paint().id; }
  int WheelPaintId() { return WheelPaint().id; }
  int DecalsId();
  void SetPaintId(int id);
  void SetWheelPaintId(int id);
  void SetDecalsId(int id);
  int GetCurrentPreset();  // customLookId when none has the selected entries

  // --- by id; null when there is none ---
  CarVisualPreset* GetPresetById(int id);
  CarPaintDesc* GetCarPaintById(int id);
  WheelPaintDesc* GetWheelPaintById(int id);
  CarDecalLayers* GetDecalSetById(int id);
  CarDecalLayers* CustomDecalSet() { return GetDecalSetById(customLookId); }

  // --- editing; without a custom preset the first three do nothing ---
  void ChangeCustomPaint(int id) { ChangeCustom(&CarVisualPreset::paintId, id); }
  void ChangeCustomWheelPaint(int id) { ChangeCustom(&CarVisualPreset::wheelPaintId, id); }
  void ChangeCustomDecalSet(int id) { ChangeCustom(&CarVisualPreset::decalSetId, id); }
  int NextId() const { return _nextId; }
  int GetNextId() { return ++_nextId; }
  CarPaintDesc& CreateCarPaintDescr(std::optional<int> id = {});
  WheelPaintDesc& CreateWheelPaintDescr(std::optional<int> id = {});
  CarDecalLayers& CreateDecalSet(std::optional<int> id = {});
  CarVisualPreset& CreatePreset();  // of the first entry of each list

  // --- checks of the content, over these cars and all others in the cache: decal_queries.cpp ---
  using DecalNames = std::set<std::string>;
  static std::string DecalFullName(const CarDecalDesc& decal);
  static std::string DecalFullName(const std::string& packId, const Decal& decal);
  static DecalNames GetUsedDecalsInLayer(const std::vector<CarDecalDesc>& layer);
  static DecalNames GetWrongDecalsInLayer(const std::vector<CarDecalDesc>& layer);  // that the library lacks
  static DecalNames GetUsedDecals(const std::vector<std::string>& cars);
  static DecalNames GetWrongDecals(const std::vector<std::string>& cars);
  static DecalNames GetUnusedDecals(const std::vector<std::string>& cars);

  void OnRestored() override;
  static void Describe(FieldTable& table);

 private:
  struct Cache {
    std::map<std::string, std::shared_ptr<CarVisualSettings>> visualSettings;  // by car name
  };

  void ChangeCustom(int CarVisualPreset::*field, int id);
  static DecalNames CollectDecals(const std::vector<std::string>& cars,
                                  DecalNames (*ofLayer)(const std::vector<CarDecalDesc>&));

  std::shared_ptr<Texture> _ambientOcclusion;
  int _paint = 0, _wheelPaint = 0, _decalsIndex = 0;
  int _nextId = 0;  // the last one that was handed out
};

}  // namespace zr
