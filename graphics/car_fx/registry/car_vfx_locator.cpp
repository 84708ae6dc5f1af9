/*
 * Finds the nodes of a car's model that an effect of a given type hangs on. Enabled locators stand
 * in a list kept with the world state, which GetLocators searches by car and type. A locator
 * without data fills it by node names when created, before it joins the list.
 */
#include "graphics/car_fx/registry/car_vfx_locator.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "race/car/controller/car_controller.h"

namespace zr {

template struct Registered<CarVfxLocator>;

namespace {

struct ActiveLocators {
  std::vector<Ref<CarVfxLocator>> all;  // in the order of their enabling
};

// Empties the list on a change of scene, so that no entries of the old one remain.
[[maybe_unused]] const auto locatorsEndWithTheScene =
    LoadingSceneManager::onClearStaticResources.AddForever(&CarVfxLocator::ClearStaticResources);

}  // namespace

std::span<const Ref<SceneObject>> CarVfxLocator::GetLocators(const CarController& car, Type type) {
  // The first entry that fits wins, and further ones of that type are not merged in. The span
  // points into the locator's own data, so use it at once and don't store it.
  for (const Ref<CarVfxLocator>& locator : WorldState<ActiveLocators>().all)
    if (locator && locator->_car.Get() == &car)
      for (const Data& data : locator->_locatorData)
        if (data.type == type) return data.locators;
  return {};
}

void CarVfxLocator::ClearStaticResources() { WorldState<ActiveLocators>().all.clear(); }

void CarVfxLocator::OnCreated() {
  // A list that was set is taken as it is; types it lacks are not looked up by name.
  if (!_locatorData.empty()) return;
  const std::vector<Ref<SceneObject>> nodes = GetAllChildren(Object());
  for (const auto& [type, name] : {std::pair{Type::Boost, boostLocatorName},
                                   {Type::Shield, shieldLocatorName},
                                   {Type::TrailSmall, trailSmallLocatorName},
                                   {Type::TrailLarge, trailLargeLocatorName},
                                   {Type::CollectNitro, collectNitroLocatorName}}) {
    Data data{type, {}};
    // Every node of the name counts: two called "vfx_nitro" give one Boost entry with two places.
    // A type without nodes gets no entry.
    for (const Ref<SceneObject>& node : nodes)
      if (node->name == name) data.locators.push_back(node);
    if (!data.locators.empty()) _locatorData.push_back(std::move(data));
  }
}

void CarVfxLocator::OnEnabled() {
  if (!_car || _locatorData.empty()) {
    const Ref<CarController> above = Object().GetInParents<CarController>(true);
    LogError("vfx locator data not set up!{0}", above ? above->Name() : Name());
  }
  // Joins the list even after the error. Without a car it matches no search.
  WorldState<ActiveLocators>().all.emplace_back(this);
}

void CarVfxLocator::OnDisabled() { std::erase(WorldState<ActiveLocators>().all, Ref(this)); }

void CarVfxLocator::Data::Describe(FieldTable& table) {
  using T = Data;
  table.Field("type", &T::type);
  table.Field("locators", &T::locators);
}

void CarVfxLocator::Describe(FieldTable& table) {
  using T = CarVfxLocator;
  table.Field("locatorData", &T::_locatorData);
  table.Field("car", &T::_car);
}

}  // namespace zr
