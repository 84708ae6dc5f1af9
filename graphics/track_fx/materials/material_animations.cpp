/*
 * Writes values that depend on the time into the materials of a list of items. Validate must run
 * first, as it turns the entries' names into the ids that OnFrame writes to; enabling the
 * component does so. In each frame one time is read and handed to the At of the entries, so they
 * stay in step with each other and carry no state from frame to frame.
 */
#include "graphics/track_fx/materials/material_animations.h"

#include "platform/core/time.h"
#include "platform/drawing/material.h"

namespace zr {

template struct Registered<MaterialAnimations>;

namespace {

// The five lists hold different types, so visit has to be generic or take the common base
// Property. The order matters when two entries name the same value: a linear entry is written
// after a curve or gradient and so replaces it.
void ForEachAnimation(MaterialAnimations::Item& item, auto visit) {
  const auto visitAll = [&](auto& entries) {
    for (auto& entry : entries) visit(entry);
  };
  visitAll(item.floatProperies);
  visitAll(item.vectorProperies);
  visitAll(item.colorProperies);
  visitAll(item.floatLinears);
  visitAll(item.vectorLinears);
}

}  // namespace

Vec4 MaterialAnimations::VectorPropery::At(float time) const {
  return {curveX.Evaluate(time), curveY.Evaluate(time), curveZ.Evaluate(time), curveW.Evaluate(time)};
}

Vec4 MaterialAnimations::VectorLinear::At(float time) const {
  // With a start of 1 and a move of 0.5 a part is 2 after 2 seconds; it grows without wrapping
  // round.
  return {start.x + time * move.x, start.y + time * move.y, start.z + time * move.z, start.w + time * move.w};
}

void MaterialAnimations::Validate() {
  for (Item& item : items) {
    // Overwrites whatever label was read from the data.
    item.name = item.material ? item.material->path : "none";
    // The ids aren't in the field tables, so they have to be found again from the names; an entry
    // added later keeps id 0 until the next call.
    ForEachAnimation(item, [](Property& entry) { entry.propertyId = ShaderId(entry.name); });
  }
}

void MaterialAnimations::OnFrame() {
  const auto time = static_cast<float>(Time::Now());
  // An item without a material is skipped, so it may stay in the list.
  for (Item& item : items)
    if (item.material)
      ForEachAnimation(item,
                       [&](const auto& entry) { item.material->Set(entry.propertyId, entry.At(time)); });
}

void MaterialAnimations::Property::Describe(FieldTable& table) { table.Field("Name", &Property::name); }

void MaterialAnimations::FloatPropery::Describe(FieldTable& table) {
  // The base's table comes first because the static Describe of a derived type hides it; without
  // this call the entry would have no name.
  Property::Describe(table);
  table.Field("Curve", &FloatPropery::curve);
}

void MaterialAnimations::VectorPropery::Describe(FieldTable& table) {
  Property::Describe(table);
  table.Field("CurveX", &VectorPropery::curveX).Field("CurveY", &VectorPropery::curveY);
  table.Field("CurveZ", &VectorPropery::curveZ).Field("CurveW", &VectorPropery::curveW);
}

void MaterialAnimations::ColorPropery::Describe(FieldTable& table) {
  Property::Describe(table);
  table.Field("Gradient", &ColorPropery::gradient);
}

void MaterialAnimations::FloatLinear::Describe(FieldTable& table) {
  Property::Describe(table);
  table.Field("Start", &FloatLinear::start).Field("Move", &FloatLinear::move);
}

void MaterialAnimations::VectorLinear::Describe(FieldTable& table) {
  Property::Describe(table);
  table.Field("Start", &VectorLinear::start).Field("Move", &VectorLinear::move);
}

void MaterialAnimations::Item::Describe(FieldTable& table) {
  table.Field("Name", &Item::name).Field("Material", &Item::material);
  table.Field("FloatProperies", &Item::floatProperies).Field("VectorProperies", &Item::vectorProperies);
  table.Field("ColorProperies", &Item::colorProperies).Field("FloatLinears", &Item::floatLinears);
  table.Field("VectorLinears", &Item::vectorLinears);
}

void MaterialAnimations::Describe(FieldTable& table) { table.Field("Items", &MaterialAnimations::items); }

}  // namespace zr
