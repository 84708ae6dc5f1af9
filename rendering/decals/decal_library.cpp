/*
 * Finds decals by name or by short number and loads their textures when asked. Init fills maps
 * from ids to positions in the vectors, and the lookups by name depend on them; the lookups by
 * short id search the vectors instead. Loading builds a path from the pack and the decal, stores
 * the textures in the decal and counts the request. Unloading happens for the whole library at
 * once and ignores the counts.
 */
#include "rendering/decals/decal_library.h"

#include <algorithm>
#include <utility>

#include "platform/core/format.h"
#include "rendering/resources/resources_loader.h"

namespace zr {

template struct Registered<DecalLibrary>;

namespace {

// Joins the digits and skips everything between them, so "a1b2" gives 12 and a text without digits
// gives 0. Only the low 16 bits are kept.
uint16_t NumberOfDigits(std::string_view text) {
  uint16_t number = 0;
  for (char c : text)
    if (c >= '0' && c <= '9') number = static_cast<uint16_t>(number * 10 + (c - '0'));
  return number;
}

}  // namespace

// The reference is into the library's own vector. An index outside it throws.
DecalPack& Decal::GetDecalPack() const {
  return DecalLibrary::Instance()._packs.at(static_cast<size_t>(decalPackIndex));
}

// "flag_0312" is cut to "g_0312" and gives 312. The minimum keeps the start from wrapping around
// for an id shorter than six characters.
uint16_t Decal::GetShortDecalId(std::string_view id) {
  constexpr size_t numberLength = 6;
  return NumberOfDigits(id.substr(id.size() - std::min(id.size(), numberLength)));
}

void Decal::SetContent(std::shared_ptr<Texture> tex1, std::shared_ptr<Texture> tex2) {
  _tex1 = std::move(tex1);
  _tex2 = std::move(tex2);
}

// The members are emptied as the textures are handed over, so IsLoaded is false afterwards. All
// earlier requests are forgotten, however many there were.
void Decal::UnloadContent() {
  ResourcesLoader::UnloadAsset(std::exchange(_tex1, {}));
  ResourcesLoader::UnloadAsset(std::exchange(_tex2, {}));
  _refCount = 0;
}

// The textures and the count are left out, as they belong to the running game and not to the
// stored library.
void Decal::Describe(FieldTable& table) {
  table.Field("_decalId", &Decal::decalId).Field("_decalType", &Decal::decalType);
  table.Field("_decalPackIndex", &Decal::decalPackIndex).Field("_fieldSmooth", &Decal::fieldSmooth);
  table.Field("_aspect", &Decal::aspect).Field("_iconPath", &Decal::iconPath);
}

// A short decal id divided by 100 is never negative, so -1 keeps a pack without decals from being
// found.
int DecalPack::ShortPackId() const { return decals.empty() ? -1 : NumberOfDigits(packId); }

Decal* DecalPack::FindDecal(std::string_view decalId) {
  const auto found = _decalIdToDecal.find(decalId);
  return found == _decalIdToDecal.end() ? nullptr : &decals[found->second];
}

void DecalPack::Describe(FieldTable& table) {
  table.Field("_icon", &DecalPack::icon).Field("_packId", &DecalPack::packId);
  table.Field("_displayedName", &DecalPack::displayedName).Field("_decals", &DecalPack::decals);
}

DecalLibrary& DecalLibrary::Instance() {
  // Works on a copy, since loading writes textures and counts into the decals, and the template
  // must not collect them.
  if (!_instance) _instance = Copy(Resources::LoadTemplate<DecalLibrary>("Decals/DecalLibrary"));
  return *_instance;
}

// The maps aren't stored, so they are built here from the packs just read. Init takes its argument
// by value, which lets `_packs` be moved out and back in.
void DecalLibrary::OnCreated() { Init(std::move(_packs)); }

// The maps hold positions, not pointers. With a repeated id, emplace keeps the first entry and the
// later one can't be found by name.
void DecalLibrary::Init(std::vector<DecalPack> packs) {
  _packs = std::move(packs);
  _packIdToPack.clear();
  for (size_t i = 0; i < _packs.size(); ++i) {
    DecalPack& pack = _packs[i];
    _packIdToPack.emplace(pack.packId, i);
    pack._decalIdToDecal.clear();
    for (size_t k = 0; k < pack.decals.size(); ++k) pack._decalIdToDecal.emplace(pack.decals[k].decalId, k);
  }
}

DecalPack* DecalLibrary::FindDecalPack(std::string_view packId) {
  const auto found = _packIdToPack.find(packId);
  return found == _packIdToPack.end() ? nullptr : &_packs[found->second];
}

Decal* DecalLibrary::FindDecal(std::string_view packId, std::string_view decalId) {
  DecalPack* pack = FindDecalPack(packId);
  return pack ? pack->FindDecal(decalId) : nullptr;
}

// Short id 312 belongs to the first pack whose number is 312 / 100 = 3.
const DecalPack* DecalLibrary::FindPackByShortDecalId(uint16_t shortId) const {
  constexpr int idsInPack = 100;
  const auto found = std::ranges::find(_packs, shortId / idsInPack, &DecalPack::ShortPackId);
  return found == _packs.end() ? nullptr : &*found;
}

std::string DecalLibrary::GetPackIdByShortDecalId(uint16_t shortId) const {
  const DecalPack* pack = FindPackByShortDecalId(shortId);
  return pack ? pack->packId : "";
}

// Compares the whole short id, so a decal's own digits must include those of its pack: 312, not
// 12, for number 12 of pack 3.
std::string DecalLibrary::GetDecalIdByShortId(uint16_t shortId) const {
  if (const DecalPack* pack = FindPackByShortDecalId(shortId))
    for (const Decal& decal : pack->decals)
      if (decal.GetShortDecalId() == shortId) return decal.decalId;
  return "";
}

std::string DecalLibrary::PathOf(const Decal& decal, std::string_view ending) const {
  return Format("Decals/{0}/{1}{2}", _packs.at(static_cast<size_t>(decal.decalPackIndex)).packId,
                decal.decalId, ending);
}

// A loaded decal is only counted again. IsLoaded looks at the first texture alone, so a shape,
// which has no second one, counts as loaded too.
void DecalLibrary::LoadContent(Decal& decal) const {
  const auto load = [](const std::string& path) { return ResourcesLoader::Load<Texture>(path); };
  if (!decal.IsLoaded()) {
    if (decal.decalType == DecalDesc::DecalType::Unknown) return;
    if (decal.decalType == DecalDesc::DecalType::Image)
      decal.SetContent(load(GetBitmapPath(decal)), load(GetAlphaPath(decal)));
    else
      decal.SetContent(load(GetShapePath(decal)), nullptr);
  }
  decal.AddRef();
}

// Only brings the textures in; LoadContent then stores them and counts the request. If another
// request has loaded the decal in the meantime, this one is just counted. The routine keeps a
// reference to the decal across frames, so the packs must not be replaced while it runs.
Routine DecalLibrary::LoadContentAsync(Decal& decal) {
  std::vector<std::string> paths;
  if (!decal.IsLoaded() && decal.decalType == DecalDesc::DecalType::Image)
    paths = {GetBitmapPath(decal), GetAlphaPath(decal)};
  else if (!decal.IsLoaded() && decal.decalType != DecalDesc::DecalType::Unknown)
    paths = {GetShapePath(decal)};
  std::vector<std::shared_ptr<ResourceRequest>> textures;  // hold them until LoadContent takes them
  for (const std::string& path : paths)
    co_await For(textures.emplace_back(ResourcesLoader::LoadAsync<Texture>(path)));
  LoadContent(decal);
}

void DecalLibrary::UnloadAll() {
  for (DecalPack& pack : _packs)
    for (Decal& decal : pack.decals)
      if (decal.IsLoaded()) decal.UnloadContent();
}

}  // namespace zr
