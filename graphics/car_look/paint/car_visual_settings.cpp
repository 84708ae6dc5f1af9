/*
 * Keeps the lists of looks a car can wear and the selected index into each. Loading by car name
 * caches a clone of the asset, so edits stay off the asset itself. Restoring fills empty lists and
 * hands out missing ids, which the selection relies on: it needs at least one paint, wheel paint
 * and decal set. Selecting by id or by reference ends in an index, and presets are compared by the
 * ids of the selected entries.
 */
#include "graphics/car_look/paint/car_visual_settings.h"

#include <algorithm>

#include "foundation/text/text.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "rendering/resources/resources_loader.h"

namespace zr {

template struct Registered<CarVisualSettings>;

namespace {

template <class Entry>
Entry& SelectedLook(std::vector<Entry>& list, int& index) {
  // The corrected index is stored, not just used: 5 in a list of three becomes 2 for good. An
  // empty list gives -1, for which at() throws.
  index = std::min(index, static_cast<int>(list.size()) - 1);
  return list.at(index);
}

template <class Entry>
Entry* FindLook(std::vector<Entry>& list, int id) {
  const auto found = std::ranges::find(list, id, &Entry::id);
  return found == list.end() ? nullptr : &*found;
}

template <class Entry>
int IndexOfLook(const std::vector<Entry>& list, const Entry* wanted) {
  // Compares addresses, not ids. A copy of an entry is therefore not found and yields 0, as does
  // null.
  const auto found = std::ranges::find(list, wanted, [](const Entry& entry) { return &entry; });
  return found == list.end() ? 0 : static_cast<int>(found - list.begin());
}

}  // namespace

std::shared_ptr<CarVisualSettings> CarVisualSettings::LoadSettingsByCarName(const std::string& car) {
  auto& cached = WorldState<Cache>().visualSettings;
  if (cached.contains(car)) return cached[car];
  if (const auto asset =
          ResourcesLoader::Load<CarVisualSettings>(Format("CarVisualSettings/{0}_settings", car)))
    return cached[car] = asset->Clone();
  // The failure isn't cached, so a further call for this car searches and logs again.
  LogError("Can't find CarPaint data for {0}", car);
  return nullptr;
}

void CarVisualSettings::CleanupSettingsCache() {
  // Resources are released first, while the cache still holds the settings that own them.
  for (const auto& [car, settings] : WorldState<Cache>().visualSettings) settings->UnloadResources();
  WorldState<Cache>() = {};
}

std::shared_ptr<CarVisualSettings> CarVisualSettings::Clone() const {
  // A member-wise copy: the lists become the clone's own, but the textures in them stay shared.
  auto clone = std::make_shared<CarVisualSettings>(*this);
  clone->path.clear();
  clone->name += "(Clone)";
  clone->OnRestored();
  return clone;
}

void CarVisualSettings::OnRestored() {
  // Without a slash rfind gives npos, and adding 1 wraps to 0, so the whole path becomes the name.
  if (name.empty()) name = path.substr(path.rfind('/') + 1);
  // The lists are filled first because the search for the highest id below dereferences its
  // result, which needs at least one paint.
  if (paints.empty()) CreateCarPaintDescr();
  if (wheelPaints.empty()) CreateWheelPaintDescr();
  if (decalSets.empty()) CreateDecalSet();
  // Raised before ids are handed out, so a new one can't repeat a paint's: paints with ids 3 and 0
  // and a counter at 0 set it to 3, and the second paint gets 4.
  _nextId = std::max(_nextId, std::ranges::max_element(paints, {}, &CarPaintDesc::id)->id);
  const auto handOutIds = [this](auto& list) {
    for (auto& entry : list)
      if (entry.id == 0) entry.id = GetNextId();
  };
  handOutIds(paints);
  handOutIds(wheelPaints);
  handOutIds(decalSets);
}

std::string CarVisualSettings::AmbientOcclusionPath() const {
  // Lower case comes first, or "(Clone)" wouldn't match. "Foo_settings(Clone)" leads to
  // "CarAmbientOcclusion/foo_ao", so a clone finds the map of its original.
  return "CarAmbientOcclusion/" + ReplaceAll(ReplaceAll(ToLower(name), "_settings", ""), "(clone)", "") +
         "_ao";
}

const std::shared_ptr<Texture>& CarVisualSettings::AmbientOcclusion() {
  const std::string map = AmbientOcclusionPath();
  // Looks for the file before loading, as a car may have no such map. Until one is loaded, each
  // call looks again.
  if (!_ambientOcclusion && (Resources::Exists(map + ".png") || Resources::Exists(map + ".json")))
    _ambientOcclusion = ResourcesLoader::Load<Texture>(map);
  return _ambientOcclusion;
}

void CarVisualSettings::UnloadResources() {
  if (_ambientOcclusion) ResourcesLoader::UnloadAsset(_ambientOcclusion);
  _ambientOcclusion = nullptr;
}

CarPaintDesc& CarVisualSettings::Paint() { return SelectedLook(paints, _paint); }
WheelPaintDesc& CarVisualSettings::WheelPaint() { return SelectedLook(wheelPaints, _wheelPaint); }
int CarVisualSettings::DecalsId() { return SelectedLook(decalSets, _decalsIndex).id; }

CarDecalLayers CarVisualSettings::FullDecalSet() {
  CarDecalLayers set = SelectedLook(decalSets, _decalsIndex);
  // Changes only the returned copy. Preset matching goes through DecalsId(), which still gives the
  // entry's real id.
  if (isPlayerCar) set.id = _decalsIndex;
  return set;
}

void CarVisualSettings::SetPaint(const CarPaintDesc& paint) { _paint = IndexOfLook(paints, &paint); }
void CarVisualSettings::SetWheelPaint(const WheelPaintDesc& paint) {
  _wheelPaint = IndexOfLook(wheelPaints, &paint);
}
void CarVisualSettings::SetDecalSet(const CarDecalLayers& set) {
  _decalsIndex = IndexOfLook(decalSets, &set);
}
// An unknown id gives a null entry, which the index search turns into 0, the first paint.
void CarVisualSettings::SetPaintId(int id) { _paint = IndexOfLook(paints, GetCarPaintById(id)); }
void CarVisualSettings::SetWheelPaintId(int id) {
  _wheelPaint = IndexOfLook(wheelPaints, GetWheelPaintById(id));
}
void CarVisualSettings::SetDecalsId(int id) { _decalsIndex = IndexOfLook(decalSets, GetDecalSetById(id)); }

int CarVisualSettings::GetCurrentPreset() {
  // All three ids have to match, and the first such preset in the list wins.
  for (const CarVisualPreset& preset : presets)
    if (preset.decalSetId == DecalsId() && preset.paintId == PaintId() &&
        preset.wheelPaintId == WheelPaintId())
      return preset.id;
  return customLookId;
}

CarVisualPreset* CarVisualSettings::GetPresetById(int id) { return FindLook(presets, id); }
CarPaintDesc* CarVisualSettings::GetCarPaintById(int id) { return FindLook(paints, id); }
WheelPaintDesc* CarVisualSettings::GetWheelPaintById(int id) { return FindLook(wheelPaints, id); }
CarDecalLayers* CarVisualSettings::GetDecalSetById(int id) { return FindLook(decalSets, id); }

void CarVisualSettings::ChangeCustom(int CarVisualPreset::*field, int id) {
  if (CarVisualPreset* custom = GetPresetById(customLookId)) custom->*field = id;
}

CarPaintDesc& CarVisualSettings::CreateCarPaintDescr(std::optional<int> id) {
  // The counter is read only when no id was given; value_or(GetNextId()) would use up an id each
  // time. A given id, such as customLookId, leaves the counter alone.
  return paints.emplace_back(CarPaintDesc::Create(id ? *id : GetNextId()));
}

WheelPaintDesc& CarVisualSettings::CreateWheelPaintDescr(std::optional<int> id) {
  return wheelPaints.emplace_back(WheelPaintDesc::Create(id ? *id : GetNextId()));
}

CarDecalLayers& CarVisualSettings::CreateDecalSet(std::optional<int> id) {
  return decalSets.emplace_back(CarDecalLayers::Create(id ? *id : GetNextId()));
}

CarVisualPreset& CarVisualSettings::CreatePreset() {
  // Needs an entry in each of the three lists, as at(0) throws otherwise. The flags keep their
  // defaults.
  return presets.emplace_back(
      CarVisualPreset{GetNextId(), paints.at(0).id, wheelPaints.at(0).id, decalSets.at(0).id});
}

void CarVisualSettings::Describe(FieldTable& table) {
  using T = CarVisualSettings;
  table.Field("windows", &T::windows).Field("paints", &T::paints).Field("wheelPaints", &T::wheelPaints);
  table.Field("decals", &T::decalSets).Field("presets", &T::presets).Field("isPlayerCar", &T::isPlayerCar);
  table.Field("paint", &T::_paint)
      .Field("wheelPaint", &T::_wheelPaint)
      .Field("decalsIndex", &T::_decalsIndex);
  // Stored so that the id of a removed entry isn't handed out again after loading. The name and
  // the ambient occlusion map have no field, as both are derived from the path.
  table.Field("nextId", &T::_nextId);
}

}  // namespace zr
