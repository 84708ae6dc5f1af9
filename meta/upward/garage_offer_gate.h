#pragma once

#include "foundation/upward.h"

namespace zr {

// The garage holds most offers back until the player has unlocked them and come back to it.
class GarageOfferGate {
 public:
  class Absent;
  virtual ~GarageOfferGate() = default;

  virtual bool CanShowOffers() const = 0;
};

class GarageOfferGate::Absent : public GarageOfferGate {
  bool CanShowOffers() const override { return true; }
};

}  // namespace zr
