#pragma once

#include <memory>

#include "foundation/upward.h"

namespace zr {

class Offer;

// The screens that show offers.
class OfferScreens {
 public:
  class Absent;
  virtual ~OfferScreens() = default;

  virtual void OpenOffersPopup(const std::shared_ptr<Offer>& offer) = 0;
  virtual bool IsAutoOpenedPerAppStart(const Offer& offer) const = 0;  // it has been shown in this run
  virtual void PrepareWeeklyPack() = 0;  // loads the scene in which its car's picture is taken
};

class OfferScreens::Absent : public OfferScreens {
  void OpenOffersPopup(const std::shared_ptr<Offer>&) override {}
  bool IsAutoOpenedPerAppStart(const Offer&) const override { return false; }
  void PrepareWeeklyPack() override {}
};

}  // namespace zr
