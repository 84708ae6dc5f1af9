#pragma once

#include <functional>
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
  virtual bool IsAutoOpenedPerAppStart(const Offer& offer) const = 0;  // it has opened by itself in this run
  // Renders its car; `onReady` may be empty.
  virtual void PrepareWeeklyPack(std::function<void()> onReady) = 0;
};

class OfferScreens::Absent : public OfferScreens {
  void OpenOffersPopup(const std::shared_ptr<Offer>&) override {}
  bool IsAutoOpenedPerAppStart(const Offer&) const override { return false; }
  void PrepareWeeklyPack(std::function<void()> onReady) override {
    if (onReady) onReady();
  }
};

}  // namespace zr
