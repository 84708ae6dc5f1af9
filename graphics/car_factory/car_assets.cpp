#include <algorithm>
#include <chrono>
#include <functional>
#include <map>

#include "foundation/scenes/loading_scene_manager.h"
#include "graphics/car_factory/car_meshes.h"
#include "graphics/car_factory/car_path.h"
#include "graphics/car_factory/paint_map.h"
#include "graphics/car_factory/wheel_meshes.h"
#include "graphics/car_look/paint/car_visual_settings.h"
#include "graphics/car_look/wheels/car_rims.h"
#include "platform/core/format.h"
#include "platform/core/world_state.h"
#include "platform/drawing/immediate.h"
#include "race/car/physics/chassis_settings.h"
#include "race/car/rating/car_tuning.h"
#include "rendering/codecs/position_codec.h"

namespace zr {

// Makes the assets that a car's template names, from its design.
namespace {

using MadeAsset = std::optional<std::shared_ptr<Asset>>;

// What all skins of a model share.
struct ModelMeshes {
  std::shared_ptr<CarCompactMeshData> body, lamps;
  Mesh windows;
};

struct BuiltModels {
  std::map<std::string, ModelMeshes> byModel;
};

CarCompactMesh Compacted(const Mesh& mesh) {
  return mesh.vertices.empty() ? CarCompactMesh()
                               : CarCompactMesh(mesh, PositionCodec::ComputeBoundingVolume(mesh), true);
}

// The body's bounds without any triangle.
std::shared_ptr<Mesh> HullOf(const CarDesign& design) {
  auto hull = std::make_shared<Mesh>();
  hull->vertices = {{design.BodyBounds().Min()}, {design.BodyBounds().Max()}};
  hull->Changed();
  return hull;
}

const ModelMeshes& MeshesOf(const CarPath& car) {
  ModelMeshes& built = WorldState<BuiltModels>().byModel[car.model];
  if (built.body) return built;
  CarMeshes fine = CarMeshes::Build(*car.design, MeshDetail::Fine);
  const CarMeshes coarse = CarMeshes::Build(*car.design, MeshDetail::Coarse);
  const auto shared = [](CarCompactMesh near, const Mesh& far) {
    auto data = std::make_shared<CarCompactMeshData>();
    data->compactMesh = std::move(near);
    data->coarseMesh = Compacted(far);
    return data;
  };
  // The physics measures the body, and must find the same bounds on a race server, which has only the hull.
  const Bounds box = PositionCodec::ComputeBoundingVolume(fine.body);
  fine.body.Changed(HullOf(*car.design)->LocalBounds());
  built = {shared({fine.body, box, true}, coarse.body), shared(Compacted(fine.lamps), coarse.lamps),
           fine.windows};
  return built;
}

// Its triangles from far to near for a camera in that direction.
std::shared_ptr<Mesh> SortedFor(const Mesh& source, const Vec3& toCamera) {
  std::vector<std::array<uint32_t, 3>> triangles;
  for (size_t i = 0; i < source.indices.size(); i += 3)
    triangles.push_back({source.indices[i], source.indices[i + 1], source.indices[i + 2]});
  std::ranges::stable_sort(triangles, {}, [&](const auto& corners) {
    return Dot(source.vertices[corners[0]].position, toCamera);
  });
  auto sorted = std::make_shared<Mesh>(source);
  sorted->indices.clear();
  for (const auto& corners : triangles)
    sorted->indices.insert(sorted->indices.end(), corners.begin(), corners.end());
  return sorted;
}

MadeAsset MakeCarMesh(std::string_view path) {
  const std::optional<CarPath> car = CarPath::Parse(path);
  if (!car) return {};
  if (car->piece == "hull") return HullOf(*car->design);
  if (car->piece == "wheels") {
    auto wheels = std::make_shared<Mesh>(BuildWheels(*car->design, *car->skin, MeshDetail::Fine));
    wheels->SetCoarse(std::make_shared<Mesh>(BuildWheels(*car->design, *car->skin, MeshDetail::Coarse)));
    return wheels;
  }
  const Vec3 sectors[] = {Vec3::Forward(), -Vec3::Forward(), -Vec3::Right(),
                          Vec3::Right()};  // as in CarWindows
  for (size_t i = 0; i < std::size(sectors); ++i)
    if (car->piece == Format("windows{0}", i)) return SortedFor(MeshesOf(*car).windows, sectors[i]);
  return {};
}

MadeAsset MakeCompactMesh(std::string_view path) {
  const std::optional<CarPath> car = CarPath::Parse(path);
  if (!car || (car->piece != "body" && car->piece != "lamps")) return {};
  return car->piece == "body" ? MeshesOf(*car).body : MeshesOf(*car).lamps;
}

// A larger wheel hangs as much higher on its spring, so that every car's centre rides at the same height.
MadeAsset MakeSuspension(std::string_view path) {
  const std::optional<CarPath> car = CarPath::Parse(path);
  if (!car) return {};
  auto settings = std::make_shared<WheelSettings>(*Resources::Load<WheelSettings>("settings/cars/wheels"));
  const auto fit = [](WheelSettings::Settings& wheel, const CarDesign::Axle& axle) {
    wheel.springOffset += axle.radius - wheel.radius;
    wheel.radius = axle.radius;
    wheel.width = axle.width;
  };
  fit(settings->frontWheelSettings, car->design->front);
  fit(settings->rearWheelSettings, car->design->rear);
  return settings;
}

struct PaintedCar {
  std::weak_ptr<CarVisualSettings> settings;
  std::function<void(CarPaintDesc&)> deferPaint;
};
using PaintedCars = std::vector<PaintedCar>;

// The templates of cars outlive their race, and a player meets nearly every car sooner or later. Their paint, 4 MB for
// each map, is made anew for the next race.
void ForgetPaint() {
  std::erase_if(WorldState<PaintedCars>(), [](const PaintedCar& car) {
    const std::shared_ptr<CarVisualSettings> settings = car.settings.lock();
    if (settings) std::ranges::for_each(settings->paints, car.deferPaint);
    return !settings;
  });
}
[[maybe_unused]] const auto paintEndsWithTheScene =
    LoadingSceneManager::onClearStaticResources.AddForever(&ForgetPaint);

// A car that is only looked at needs no paint but its skin's.
MadeAsset MakeVisualSettings(std::string_view path) {
  constexpr std::string_view ending = "_settings";
  if (!path.ends_with(ending)) return {};
  const std::optional<CarPath> car =
      CarPath::Parse(path.substr(0, path.size() - ending.size()), "CarVisualSettings");
  if (!car) return {};
  const CarDesign::Skin& skin = *car->skin;
  auto settings = std::make_shared<CarVisualSettings>();
  settings->windows.tint = skin.tint;
  WheelPaintDesc& wheels = settings->CreateWheelPaintDescr();
  wheels.color = skin.rimColor;
  wheels.rimId = skin.rim.empty() ? car->design->rim : skin.rim;
  CarDecalLayers& decals = settings->CreateDecalSet();
  decals.viewLeft = decals.viewRight = skin.decals;

  std::vector<Color> colors{skin.colors[0]};
  if (car->piece != "look") colors.insert(colors.end(), skin.otherPaints.begin(), skin.otherPaints.end());
  for (const Color& color : colors) {
    CarPaintDesc& paint = settings->CreateCarPaintDescr();
    paint.palette = {color, skin.colors[1], skin.colors[2]};
    if (car->design->cabin.paint == CarSurface::Accent)
      paint.detailIndexToColorIndex[static_cast<size_t>(CarPaintDetail::TOP)] = 1;
    paint.clearCoatType = skin.finish;
    settings->CreatePreset().paintId = paint.id;
  }
  const auto deferPaint = [design = car->design, &skin, decals](CarPaintDesc& paint) {
    paint.deferredDecalsMap = std::async(std::launch::deferred, [=, &skin, color = paint.palette[0]] {
                                return PaintCar(*design, skin, color, decals);
                              }).share();
  };
  std::ranges::for_each(settings->paints, deferPaint);
  if (car->design->chassis == "traffic")
    settings->paints.front().DecalsMap();  // at once, since it appears in the middle of a race
  else
    WorldState<PaintedCars>().push_back({settings, deferPaint});
  std::ranges::reverse(settings->presets);  // a race hands out the last one first
  return settings;
}

// The variant for races is the one for the distance; near the camera a race shows the garage's.
MadeAsset MakeRim(std::string_view path) {
  const bool forRace = path.starts_with("Rims/Race/");
  const auto* rim = CarPartLibrary::Find(CarPartLibrary::Instance().rims, path.substr(path.rfind('/') + 1));
  if (!rim || (!forRace && !path.starts_with("Rims/Garage/"))) return {};
  auto asset = std::make_shared<CarRimsAsset>();
  asset->Init(nullptr, Compacted(BuildRim(*rim, forRace ? MeshDetail::Coarse : MeshDetail::Fine)), forRace);
  return asset;
}

[[maybe_unused]] const bool makesCarAssets = Resources::AddMaker<Mesh>(&MakeCarMesh) &&
                                             Resources::AddMaker<CarCompactMeshData>(&MakeCompactMesh) &&
                                             Resources::AddMaker<WheelSettings>(&MakeSuspension) &&
                                             Resources::AddMaker<CarVisualSettings>(&MakeVisualSettings) &&
                                             Resources::AddMaker<CarRimsAsset>(&MakeRim);

}  // namespace

void HandOverPaint() {
  for (const PaintedCar& car : WorldState<PaintedCars>())
    if (const std::shared_ptr<CarVisualSettings> settings = car.settings.lock())
      for (const CarPaintDesc& paint : settings->paints)
        if (paint.deferredDecalsMap.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
          Immediate::HandOver(*paint.DecalsMap());
}

}  // namespace zr
