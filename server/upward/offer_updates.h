#pragma once

#include "foundation/upward.h"

namespace zr::schema {
struct TOfferStatusUpdateEvent;
}

namespace zr {

// Takes the offers that the game server pushes.
class OfferUpdates {
 public:
  class Absent;
  virtual ~OfferUpdates() = default;

  virtual void OnUpdateEvent(const schema::TOfferStatusUpdateEvent& event) = 0;
};

class OfferUpdates::Absent : public OfferUpdates {
  void OnUpdateEvent(const schema::TOfferStatusUpdateEvent&) override {}
};

}  // namespace zr
