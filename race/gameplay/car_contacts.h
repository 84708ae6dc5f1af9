#pragma once

#include "foundation/upward.h"

namespace zr {

class Collidable;

// The cars and bounce walls that cars touched in the last physics step. Without collision rules nobody touches anybody.
class CarContacts {
 public:
  virtual ~CarContacts() = default;
  virtual bool HasContacts(const Collidable&) const { return false; }

  static CarContacts& Get() { return Upward<CarContacts>::Get(); }
};

}  // namespace zr
