#pragma once

#include <string>

#include "foundation/upward.h"
#include "platform/core/notification.h"

namespace zr {

// GiftManager and its camera: the scene in which a new car's gift box is opened and searched for treasures.
class GiftOpening {
 public:
  class Absent;

  static inline Notification<> onOpenGift, onFindTreasure, onFinishCameraResettingAfterBoxOpen,
      onCarRotationFirstTime;
  static inline Notification<const std::string& /*carName*/> onFinishCameraLastMove;

  virtual ~GiftOpening() = default;

  virtual void SetCar(const std::string& name, bool isSkin) = 0;
  virtual int TreasuresOpenedCount() const = 0;
  virtual int TreasuresAllCount() const = 0;
  virtual void SetCameraInputEnabled(bool on) = 0;
};

class GiftOpening::Absent : public GiftOpening {
  void SetCar(const std::string&, bool) override {}
  int TreasuresOpenedCount() const override { return 0; }
  int TreasuresAllCount() const override { return 0; }
  void SetCameraInputEnabled(bool) override {}
};

}  // namespace zr
