#include "graphics/track_fx/snow/weather_shelter.h"

#include <algorithm>
#include <utility>

#include "graphics/track_fx/snow/snowflakes.h"
#include "platform/drawing/camera.h"
#include "platform/scene/world.h"

namespace zr {

template struct Registered<WeatherShelter>;

void WeatherShelter::OnFrame() {
  const Ref<Camera> camera = Camera::Main();
  const Bounds cube{{}, Vec3::One() / 2};
  const bool isInside = camera && cube.Contains(Object().WorldToLocal().Point(camera->Object().Position()));
  if (std::exchange(_isCameraInside, isInside) == isInside) return;
  // The shelters of two streets overlap where those meet, so leaving one need not lead into the open.
  const bool isCovered =
      std::ranges::any_of(World::Current().FindAll<WeatherShelter>(),
                          [](const Ref<WeatherShelter>& shelter) { return shelter->_isCameraInside; });
  for (const Ref<Snowflakes>& weather : World::Current().FindAll<Snowflakes>())
    weather->intensity = isCovered ? 0 : 1;
}

}  // namespace zr
