#pragma once

#include <memory>

#include "foundation/upward.h"

namespace zr::schema {
struct TSkinShopSection;
}

namespace zr {

// Takes the skin shop's new slots, pushed or earned with an ad.
class SkinShopUpdates {
 public:
  class Absent;
  virtual ~SkinShopUpdates() = default;

  virtual void UpdateSection(std::shared_ptr<schema::TSkinShopSection> section) = 0;
};

class SkinShopUpdates::Absent : public SkinShopUpdates {
  void UpdateSection(std::shared_ptr<schema::TSkinShopSection>) override {}
};

}  // namespace zr
