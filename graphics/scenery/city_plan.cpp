/*
 * Finds a city's styles by name and completes them with the parts they borrow, and lists the
 * fields of the plan's records for a field table. FindStyle points into the plan that holds the
 * style, whereas WholeStyle works on a copy, so merging leaves the stored styles unchanged.
 */
#include "graphics/scenery/city_plan.h"

#include "foundation/containers/lists.h"
#include "platform/core/log.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"

namespace zr {

template struct Registered<CityPlan>;

// A plan's own style hides one of the same name in its base. Null means that no plan in the chain
// has it.
const CityPlan::Style* CityPlan::FindStyle(const std::string& name) const {
  const Style* own = FindEntry(styles, &Style::name, name);
  return own || !base ? own : base->FindStyle(name);
}

CityPlan::Style CityPlan::WholeStyle(const std::string& name) const {
  const Style* found = FindStyle(name);
  if (!found && !isAddition) LogError("{0} has no style '{1}'", path, name);
  if (!found) return {.name = name};
  Style whole = *found;
  // Names are looked up from this plan again, even for a style found in the base, so a plan can
  // replace a part that an inherited style borrows. Only the three lists grow; ground, portal and
  // the rest stay those of the style asked for. A part reached in two ways is added twice, and
  // styles must not borrow from each other in a circle, or the recursion wouldn't end.
  for (const std::string& other : found->with) {
    const Style part = WholeStyle(other);
    whole.strips.insert(whole.strips.end(), part.strips.begin(), part.strips.end());
    whole.rows.insert(whole.rows.end(), part.rows.begin(), part.rows.end());
    whole.fills.insert(whole.fills.end(), part.fills.begin(), part.fills.end());
  }
  return whole;
}

void CityPlan::Strip::Describe(FieldTable& table) {
  table.Field("material", &Strip::material).Field("color", &Strip::color);
  table.Field("points", &Strip::points).Field("spans", &Strip::spans);
}

void CityPlan::Stock::Describe(FieldTable& table) {
  table.Field("meshes", &Stock::meshes).Field("colors", &Stock::colors).Field("spacing", &Stock::spacing);
  table.Field("smallest", &Stock::smallest).Field("largest", &Stock::largest);
  table.Field("share", &Stock::share).Field("reach", &Stock::reach);
}

void CityPlan::Row::Describe(FieldTable& table) {
  // The stock's fields go into the same table as the row's own.
  Stock::Describe(table);
  table.Field("object", &Row::object).Field("sides", &Row::sides).Field("offset", &Row::offset);
  table.Field("first", &Row::first).Field("isFurniture", &Row::isFurniture);
}

void CityPlan::Fill::Describe(FieldTable& table) {
  Stock::Describe(table);
  table.Field("nearest", &Fill::nearest).Field("farthest", &Fill::farthest);
}

void CityPlan::Style::Describe(FieldTable& table) {
  table.Field("name", &Style::name).Field("with", &Style::with).Field("strips", &Style::strips);
  table.Field("rows", &Style::rows).Field("fills", &Style::fills).Field("ground", &Style::ground);
  table.Field("isElevated", &Style::isElevated).Field("portal", &Style::portal).Field("zone", &Style::zone);
}

void CityPlan::Replacement::Describe(FieldTable& table) {
  table.Field("name", &Replacement::name).Field("material", &Replacement::material);
}

void CityPlan::Describe(FieldTable& table) {
  table.Field("base", &CityPlan::base)
      .Field("styles", &CityPlan::styles)
      .Field("skyline", &CityPlan::skyline);
  table.Field("materials", &CityPlan::materials).Field("water", &CityPlan::water);
  table.Field("arrowBoard", &CityPlan::arrowBoard).Field("arch", &CityPlan::arch);
  table.Field("isAddition", &CityPlan::isAddition);
}

}  // namespace zr
