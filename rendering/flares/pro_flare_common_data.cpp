/*
 * Binds the stored field names of the flare atlas and of the batch's shared settings to their
 * members, and derives the atlas's list of picture names.
 */
#include "rendering/flares/pro_flare_common_data.h"

#include "platform/drawing/shader.h"
#include "platform/drawing/textures/texture.h"

namespace zr {

template struct Registered<ProFlareAtlas>;
template struct Registered<ProFlareCommonData>;

// Keeps the order of `elementsList`, so a name's index is also the elementTextureId of its
// picture.
void ProFlareAtlas::UpdateElementNameList() {
  elementNameList.clear();
  for (const Element& element : elementsList) elementNameList.push_back(element.name);
}

void ProFlareAtlas::Element::Describe(FieldTable& table) {
  table.Field("name", &Element::name).Field("UV", &Element::uv);
}

// The name list is left out, since UpdateElementNameList rebuilds it from the elements.
void ProFlareAtlas::Describe(FieldTable& table) {
  table.Field("texture", &ProFlareAtlas::texture).Field("elementsList", &ProFlareAtlas::elementsList);
}

void ProFlareCommonData::Describe(FieldTable& table) {
  using D = ProFlareCommonData;
  table.Field("Atlas", &D::atlas).Field("Shader", &D::shader).Field("QuadCount", &D::quadCount);
  table.Field("UseBrightnessThreshold", &D::useBrightnessThreshold);
  table.Field("BrightnessThreshold", &D::brightnessThreshold);
  table.Field("OverdrawDebug", &D::overdrawDebug).Field("Zpos", &D::zPos);
}

}  // namespace zr
