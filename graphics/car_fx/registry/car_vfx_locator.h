#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class CarController;

// The places on a car's model at which effects hang. Without a list of its own it takes the nodes of the usual names.
class CarVfxLocator : public Component {
 public:
  enum class Type { None, Boost, Shield, TrailSmall, TrailLarge, CollectNitro };

  struct Data {
    Type type = Type::None;
    std::vector<Ref<SceneObject>> locators;

    static void Describe(FieldTable& table);
  };

  static constexpr std::string_view boostLocatorName = "vfx_nitro", shieldLocatorName = "vfx_shield",
                                    trailSmallLocatorName = "vfx_trail_small",
                                    trailLargeLocatorName = "vfx_trail_large",
                                    collectNitroLocatorName = "vfx_collect_nitro";

  static std::span<const Ref<SceneObject>> GetLocators(const CarController& car, Type type);  // may be empty
  static void ClearStaticResources();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<Data> _locatorData;
  Ref<CarController> _car;
};

}  // namespace zr
