/*
 * Answers which decals the cars wear, which of those the decal library can't find, and which
 * decals of the library are worn by none. Decals are compared by a full name made of pack and id.
 * The cars asked for are loaded first, then the walk goes over the whole settings cache, so cars
 * that were loaded earlier count as well.
 */
#include "graphics/car_look/paint/car_visual_settings.h"
#include "platform/core/world_state.h"
#include "rendering/decals/decal_library.h"

namespace zr {

// Pack "a" and decal "b" give "a/b". The overload for library decals must build the same form,
// because GetUnusedDecals() matches the two as text.
std::string CarVisualSettings::DecalFullName(const CarDecalDesc& decal) {
  return decal.packId + "/" + decal.decalId;
}

std::string CarVisualSettings::DecalFullName(const std::string& packId, const Decal& decal) {
  return packId + "/" + decal.decalId;
}

CarVisualSettings::DecalNames CarVisualSettings::GetUsedDecalsInLayer(
    const std::vector<CarDecalDesc>& layer) {
  DecalNames names;
  for (const CarDecalDesc& decal : layer) names.insert(DecalFullName(decal));
  return names;
}

CarVisualSettings::DecalNames CarVisualSettings::GetWrongDecalsInLayer(
    const std::vector<CarDecalDesc>& layer) {
  DecalNames names;
  for (const CarDecalDesc& decal : layer)
    if (!DecalLibrary::Instance().FindDecal(decal.packId, decal.decalId)) names.insert(DecalFullName(decal));
  return names;
}

// The caller passes the query for a single layer, and this applies it to the left, right and top
// layers of every decal set in the cache. Names that occur more than once are merged into one.
CarVisualSettings::DecalNames CarVisualSettings::CollectDecals(
    const std::vector<std::string>& cars, DecalNames (*ofLayer)(const std::vector<CarDecalDesc>&)) {
  for (const std::string& car : cars) LoadSettingsByCarName(car);
  DecalNames names;
  for (const auto& [car, settings] : WorldState<Cache>().visualSettings)
    for (const CarDecalLayers& set : settings->decalSets)
      for (const DecalView view : {DecalView::LEFT, DecalView::RIGHT, DecalView::TOP})
        names.merge(ofLayer(set.GetLayersForView(view)));
  return names;
}

CarVisualSettings::DecalNames CarVisualSettings::GetUsedDecals(const std::vector<std::string>& cars) {
  return CollectDecals(cars, &GetUsedDecalsInLayer);
}

CarVisualSettings::DecalNames CarVisualSettings::GetWrongDecals(const std::vector<std::string>& cars) {
  return CollectDecals(cars, &GetWrongDecalsInLayer);
}

CarVisualSettings::DecalNames CarVisualSettings::GetUnusedDecals(const std::vector<std::string>& cars) {
  DecalNames names;
  for (const DecalPack& pack : DecalLibrary::Instance().Packs())
    for (const Decal& decal : pack.decals) names.insert(DecalFullName(pack.packId, decal));
  // Starts from the whole library and strikes out what is worn. A worn decal that the library
  // lacks strikes out nothing, and one worn only by a car that isn't in the cache still counts as
  // unused.
  for (const std::string& used : GetUsedDecals(cars)) names.erase(used);
  return names;
}

}  // namespace zr
