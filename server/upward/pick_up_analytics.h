#pragma once

#include "foundation/upward.h"
#include "schema/enumerations/common.h"

namespace zr::schema {
struct TFund;
}

namespace zr {

// The pick-ups that the server calls themselves report as "content_unlock" events.
class PickUpAnalytics {
 public:
  class Absent;
  virtual ~PickUpAnalytics() = default;
  virtual void BeforePickUpCar() = 0;
  virtual void PickUpCar(schema::CarBaseId carId, int xpGained) = 0;
  virtual void PickUpLootbox(const schema::TFund& paid, int boxIdx) = 0;  // -1: the box was in no slot
};

class PickUpAnalytics::Absent : public PickUpAnalytics {
  void BeforePickUpCar() override {}
  void PickUpCar(schema::CarBaseId, int) override {}
  void PickUpLootbox(const schema::TFund&, int) override {}
};

}  // namespace zr
