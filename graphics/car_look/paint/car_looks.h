#pragma once

#include <array>
#include <future>
#include <memory>
#include <string>
#include <vector>

#include "graphics/car_look/paint/clear_coat.h"
#include "rendering/decals/decal_mesh_container.h"

namespace zr {

// The entries of a car's visual settings. Their ids are positive and unique within the car; 0 is one that is still to
// be handed out.

inline constexpr int customLookId = -1;  // of the entries that the player has put together

enum class CarPaintDetail { DOORS, FRONT_BUMPER, REAR_BUMPER, HOOD, MAIN, MIRRORS, SPOILER, TOP, TRUNK, ALL };
struct CarPaintDetailHelper {
  static constexpr size_t DetailCount = static_cast<size_t>(CarPaintDetail::ALL);
};
struct CarCustomizationData {
  static constexpr size_t DecalViewCount = static_cast<size_t>(DecalView::Count);
};

struct CarPaintDesc {
  int id = 0;
  std::array<int, CarPaintDetailHelper::DetailCount> detailIndexToColorIndex{};  // into the palette
  std::vector<Color> palette{Color()};
  std::shared_ptr<Texture> decalsMap;  // the whole body with its stripes and decals
  // Stands in for that map. It is painted when it is first asked for, and shared by all copies.
  std::shared_future<std::shared_ptr<Texture>> deferredDecalsMap;
  std::shared_ptr<Texture> staticDecalMap;  // a fixed layer over it
  Color staticDecalColor;
  ClearCoatType clearCoatType = ClearCoatType::GLOSS;

  static CarPaintDesc Create(int id) { return {.id = id}; }
  std::shared_ptr<Texture> DecalsMap() const;  // whichever of the two there is
  Color Item(CarPaintDetail detail) const;     // white, and an error, where the palette has no such colour

  static void Describe(FieldTable& table);
};

struct WheelPaintDesc {
  static constexpr const char* stockRimId = "Stock";

  int id = 0;
  Color color{0.5f, 0.5f, 0.5f, 1};
  std::string rimId = stockRimId;

  static WheelPaintDesc Create(int id) { return {.id = id}; }

  static void Describe(FieldTable& table);
};

// A decal of the library, placed on one view of a car.
struct CarDecalDesc {
  Color color;
  float angle = 90;  // degrees; 90 stands upright
  float scale = 1;
  float x = 0.7f, y = 0.5f;  // shares of the view, from the tail and from below
  bool flipped = false;
  std::string packId, decalId;

  static void Describe(FieldTable& table);
};

struct CarDecalLayers {
  int id = 0;
  std::vector<CarDecalDesc> viewLeft, viewTop, viewRight;

  static CarDecalLayers Create(int id) { return {.id = id}; }
  const std::vector<CarDecalDesc>& GetLayersForView(DecalView view) const;
  void Add(const CarDecalLayers* other);

  static void Describe(FieldTable& table);
};

// A paint, a wheel paint and a decal set that go together.
struct CarVisualPreset {
  int id = 0, paintId = 0, wheelPaintId = 0, decalSetId = 0;
  bool useInRandom = true, raceOnly = false, special = false;  // notes for those who edit them

  static void Describe(FieldTable& table);
};

struct CarWindowsSettings {
  Color tint{0, 0, 0, 0.5f};

  static void Describe(FieldTable& table) { table.Field("tint", &CarWindowsSettings::tint); }
};

}  // namespace zr
