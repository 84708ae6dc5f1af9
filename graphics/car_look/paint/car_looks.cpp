/*
 * Answers lookups on a car's paint and decal entries and tells the field table which members make
 * up each entry. A paint reaches a colour in two hops, from body detail to palette index to
 * colour, and picks between a ready decal map and one still being painted. Decal sets keep a list
 * for each view and can be merged.
 */
#include "graphics/car_look/paint/car_looks.h"

#include "platform/core/log.h"
#include "platform/drawing/textures/texture.h"

namespace zr {

// A ready map wins. Otherwise get() waits until the deferred one has been painted, so the first
// caller may block. With neither, the result is null.
std::shared_ptr<Texture> CarPaintDesc::DecalsMap() const {
  return decalsMap || !deferredDecalsMap.valid() ? decalsMap : deferredDecalsMap.get();
}

Color CarPaintDesc::Item(CarPaintDetail detail) const {
  const auto slot = static_cast<size_t>(detail);
  // The casts to size_t turn a negative index into a huge one, so one comparison rejects both
  // ends. ALL equals the array's size, 9, and ends in the error too.
  if (slot < detailIndexToColorIndex.size())
    if (const auto color = static_cast<size_t>(detailIndexToColorIndex[slot]); color < palette.size())
      return palette[color];
  LogError("The paint {0} has no colour for {1}", id, ToText(detail));
  return {};
}

// Whatever is neither TOP nor LEFT gets the right side's list.
const std::vector<CarDecalDesc>& CarDecalLayers::GetLayersForView(DecalView view) const {
  return view == DecalView::TOP ? viewTop : view == DecalView::LEFT ? viewLeft : viewRight;
}

void CarDecalLayers::Add(const CarDecalLayers* other) {
  if (!other) return;
  // Each view is appended to its own counterpart, behind the decals already there: 3 plus 2 gives
  // 5. The id stays.
  for (const auto view : {&CarDecalLayers::viewLeft, &CarDecalLayers::viewRight, &CarDecalLayers::viewTop}) {
    const std::vector<CarDecalDesc> added = other->*view;  // a copy, because a set may be added to itself
    (this->*view).insert((this->*view).end(), added.begin(), added.end());
  }
}

void CarPaintDesc::Describe(FieldTable& table) {
  using T = CarPaintDesc;
  table.Field("id", &T::id)
      .Field("detailIndexToColorIndex", &T::detailIndexToColorIndex)
      .Field("palette", &T::palette);
  table.Field("decalsMap", &T::decalsMap).Field("staticDecalMap", &T::staticDecalMap);
  table.Field("staticDecalColor", &T::staticDecalColor).Field("clearCoatType", &T::clearCoatType);
}

void WheelPaintDesc::Describe(FieldTable& table) {
  using T = WheelPaintDesc;
  table.Field("id", &T::id).Field("color", &T::color).Field("rimId", &T::rimId);
}

void CarDecalDesc::Describe(FieldTable& table) {
  using T = CarDecalDesc;
  table.Field("color", &T::color).Field("angle", &T::angle).Field("scale", &T::scale);
  table.Field("x", &T::x).Field("y", &T::y).Field("flipped", &T::flipped);
  table.Field("packId", &T::packId).Field("decalId", &T::decalId);
}

void CarDecalLayers::Describe(FieldTable& table) {
  using T = CarDecalLayers;
  table.Field("id", &T::id)
      .Field("viewLeft", &T::viewLeft)
      .Field("viewTop", &T::viewTop)
      .Field("viewRight", &T::viewRight);
}

void CarVisualPreset::Describe(FieldTable& table) {
  using T = CarVisualPreset;
  table.Field("id", &T::id).Field("paintId", &T::paintId).Field("wheelPaintId", &T::wheelPaintId);
  table.Field("decalSetId", &T::decalSetId).Field("useInRandom", &T::useInRandom);
  table.Field("raceOnly", &T::raceOnly).Field("special", &T::special);
}

}  // namespace zr
