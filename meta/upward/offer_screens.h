#pragma once

#include <functional>
#include <memory>

#include "foundation/upward.h"
#include "platform/scene/routine.h"
#include "schema/types/enumerations.h"

namespace zr {

class Offer;

// The screens that show offers.
class OfferScreens {
 public:
  class Absent;
  virtual ~OfferScreens() = default;

  virtual void OpenOffersPopup(const std::shared_ptr<Offer>& offer) = 0;
  virtual bool IsAutoOpenedPerAppStart(const Offer& offer) const = 0;  // it has opened by itself in this run
  virtual void OpenOfferScene(schema::TOfferType type) = 0;

  // For the caller to run. Opens the offer once nothing else is going on, and tells whether it has.
  virtual Routine TryAutoOpenCoroutine(std::shared_ptr<Offer> offer, std::function<void(bool)> onEnd) = 0;

  // Renders its car; `onReady` may be empty.
  virtual void PrepareWeeklyPack(std::function<void()> onReady) = 0;
};

class OfferScreens::Absent : public OfferScreens {
  void OpenOffersPopup(const std::shared_ptr<Offer>&) override {}
  bool IsAutoOpenedPerAppStart(const Offer&) const override { return false; }
  void OpenOfferScene(schema::TOfferType) override {}
  Routine TryAutoOpenCoroutine(std::shared_ptr<Offer>, std::function<void(bool)> onEnd) override {
    if (onEnd) onEnd(false);
    co_return;
  }
  void PrepareWeeklyPack(std::function<void()> onReady) override {
    if (onReady) onReady();
  }
};

}  // namespace zr
