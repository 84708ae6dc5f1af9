/*
 * Loads car designs on demand, keeps them by model name and answers questions about their size and
 * skins. Find checks that a design has the lists that Tail, Nose and BodyBounds read unchecked, so
 * these can be called on any design it returns, but not on an empty one. The Describe functions
 * pair field names with members, and a design's table reaches its axles, body, cabin and skins
 * through theirs.
 */
#include "graphics/car_factory/car_design.h"

#include <algorithm>
#include <map>

#include "foundation/text/text.h"
#include "platform/core/format.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"

namespace zr {

template struct Registered<CarDesign>;

namespace {

constexpr const char* designFolder = "cars/models";

// A null entry stands for a model that was asked for and has no usable design.
struct LoadedDesigns {
  std::map<std::string, std::shared_ptr<const CarDesign>> byModel;
};

}  // namespace

// The first request for a model adds a null entry before the file is looked for, so a missing or
// rejected design is not tried again while the entry lasts. The key is in lower case, and names
// the file too, so requests that differ only in case share one design.
std::shared_ptr<const CarDesign> CarDesign::Find(std::string_view model) {
  const auto [known, isNew] = WorldState<LoadedDesigns>().byModel.try_emplace(ToLower(model));
  const std::string file = Format("{0}/{1}", designFolder, known->first);
  if (!isNew || !Resources::Exists(file + ".json")) return known->second;
  const std::shared_ptr<CarDesign> design = Resources::Load<CarDesign>(file);
  // Two points are the least that give the body a length, from the first one's z to the last
  // one's.
  if (design && design->body.top.size() > 1 && !design->body.width.empty() && !design->skins.empty())
    known->second = design;
  else
    LogError("content/{0}.json needs the body's top and width, and a skin", file);
  return known->second;
}

std::vector<std::string> CarDesign::Models() { return Resources::List(designFolder); }

Bounds CarDesign::BodyBounds() const {
  const float side = std::max(front.outer, rear.outer);
  const float top = std::max({cabin.height.x, cabin.height.y, std::ranges::max(body.top, {}, &Vec2::y).y});
  return Bounds::Between({-side, body.floor, Tail() - body.bow.x}, {side, top, Nose() + body.bow.y});
}

// The result points into this design's own list, so it must not outlive the design. Of several
// skins with the same id the first wins.
const CarDesign::Skin* CarDesign::FindSkin(std::string_view baseId) const {
  const auto found = std::ranges::find(skins, ToLower(baseId),
                                       [](const Skin& skin) { return ToLower(ToText(skin.baseId)); });
  return found == skins.end() ? nullptr : &*found;
}

void CarDesign::Axle::Describe(FieldTable& table) {
  table.Field("z", &Axle::z)
      .Field("outer", &Axle::outer)
      .Field("radius", &Axle::radius)
      .Field("width", &Axle::width);
}

void CarDesign::Body::Describe(FieldTable& table) {
  table.Field("top", &Body::top)
      .Field("width", &Body::width)
      .Field("floor", &Body::floor)
      .Field("crown", &Body::crown);
  table.Field("corner", &Body::corner)
      .Field("tuck", &Body::tuck)
      .Field("flare", &Body::flare)
      .Field("waist", &Body::waist);
  table.Field("bevel", &Body::bevel)
      .Field("bow", &Body::bow)
      .Field("rake", &Body::rake)
      .Field("arches", &Body::arches);
}

void CarDesign::Cabin::Describe(FieldTable& table) {
  table.Field("base", &Cabin::base)
      .Field("roof", &Cabin::roof)
      .Field("height", &Cabin::height)
      .Field("width", &Cabin::width);
  table.Field("corner", &Cabin::corner)
      .Field("fillet", &Cabin::fillet)
      .Field("bow", &Cabin::bow)
      .Field("panel", &Cabin::panel);
  table.Field("post", &Cabin::post).Field("canopy", &Cabin::canopy).Field("paint", &Cabin::paint);
}

void CarDesign::Skin::Describe(FieldTable& table) {
  table.Field("baseId", &Skin::baseId)
      .Field("colors", &Skin::colors)
      .Field("otherPaints", &Skin::otherPaints);
  table.Field("finish", &Skin::finish).Field("livery", &Skin::livery).Field("decals", &Skin::decals);
  table.Field("rim", &Skin::rim).Field("rimColor", &Skin::rimColor).Field("tint", &Skin::tint);
}

void CarDesign::Describe(FieldTable& table) {
  using T = CarDesign;
  table.Field("chassis", &T::chassis)
      .Field("hasOwnSize", &T::hasOwnSize)
      .Field("rear", &T::rear)
      .Field("front", &T::front);
  table.Field("rim", &T::rim).Field("rimShare", &T::rimShare).Field("offRoad", &T::offRoad);
  table.Field("body", &T::body).Field("cabin", &T::cabin).Field("parts", &T::parts);
  table.Field("exhausts", &T::exhausts).Field("skins", &T::skins);
}

}  // namespace zr
