/*
 * Works out what a decal source costs in memory and how soft its edge is, lists and finds the
 * decals of a pack, and ties the members of the source types to the names under which they are
 * stored. The Describe functions only fill a table; the other methods read the public fields
 * directly and change nothing.
 */
#include "rendering/decals/decal_authoring.h"

#include <algorithm>

#include "platform/drawing/textures/texture.h"

namespace zr {

template struct Registered<DecalDesc>;
template struct Registered<DecalPackDesc>;
template struct Registered<AtlasInfoData>;

// An image of 128 by 128 pixels takes 128 * 128 * 6 / 8 = 12288 bytes with a downscaled alpha and
// twice that without. An unknown type counts as 0.
int DecalDesc::Bpp() const {
  if (decalType == DecalType::Image) return downscaleAlpha ? 6 : 12;
  return decalType == DecalType::Shape ? 8 : 0;
}

// The exponent, not the width, follows fieldSmooth, so each 0.25 more makes the edge ten times as
// wide. At 0.2 it is 10^-2.2, about 0.0063, for a scale of 1; a scale of 0.01 would give 0.63,
// which is limited to 0.5.
float DecalDesc::GetFieldDelta(float scale) const {
  return Clamp(std::pow(10.0f, Lerp(-3.0f, 1.0f, fieldSmooth)) / scale, 0, 0.5f);
}

void DecalDesc::Describe(FieldTable& table) {
  using D = DecalDesc;
  table.Field("_bitmap", &D::bitmap).Field("_alpha", &D::alpha).Field("_decalType", &D::decalType);
  table.Field("_width", &D::width).Field("_height", &D::height).Field("_downscaleAlpha", &D::downscaleAlpha);
  table.Field("_horzBorder", &D::horzBorder).Field("_vertBorder", &D::vertBorder);
  table.Field("_fieldRange", &D::fieldRange).Field("_fieldSmooth", &D::fieldSmooth);
}

std::vector<std::string> DecalPackDesc::GetDecalIdArray() const {
  std::vector<std::string> ids;
  for (const DecalInfo& decal : info) ids.push_back(Name() + "/" + decal.name);
  return ids;
}

// The first of several equal names wins. The pointer leads into `info` and is good only until that
// vector changes.
const DecalPackDesc::DecalInfo* DecalPackDesc::GetDecalInfo(std::string_view name) const {
  const auto found = std::ranges::find(info, name, &DecalInfo::name);
  return found == info.end() ? nullptr : &*found;
}

void DecalPackDesc::DecalInfo::Describe(FieldTable& table) {
  table.Field("name", &DecalInfo::name).Field("sizeInMemory", &DecalInfo::sizeInMemory);
}

void DecalPackDesc::Describe(FieldTable& table) {
  table.Field("_icon", &DecalPackDesc::icon).Field("_info", &DecalPackDesc::info);
  table.Field("_title", &DecalPackDesc::title);
}

void AtlasInfoData::AtlasInfo::Describe(FieldTable& table) {
  table.Field("_atlasIndex", &AtlasInfo::atlasIndex).Field("_rect", &AtlasInfo::rect);
}

void AtlasInfoData::Describe(FieldTable& table) {
  table.Field("_atlases", &AtlasInfoData::atlases).Field("_textures", &AtlasInfoData::textures);
  table.Field("_atlasInfos", &AtlasInfoData::atlasInfos);
}

}  // namespace zr
