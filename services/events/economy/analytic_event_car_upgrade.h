#pragma once

#include "services/analytics/base_analytic_event.h"

namespace zr::schema {
struct CarUpgradeLevels;
}

namespace zr {

// Sends "car_upgrade" for a level-up or star-up. The upgrade screen calls BeforeUpgrade before it asks the game server,
// and Upgrade with the updated car when that has agreed.
class AnalyticEventCarUpgrade : public BaseAnalyticEvent<AnalyticEventCarUpgrade> {
 public:
  static void BeforeUpgrade(const OwnedCar& car, const schema::CarUpgradeLevels& cost, bool isStarUp);
  static void Upgrade(const OwnedCar& car, bool isStarUp);
};

}  // namespace zr
