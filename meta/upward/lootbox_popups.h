#pragma once

#include "foundation/upward.h"

namespace zr {

// The popups that remind the player of new vehicle boxes. The lootbox service starts and stops them.
class LootboxPopups {
 public:
  class Absent;
  virtual ~LootboxPopups() = default;

  virtual void Init() = 0;   // does nothing while they are started
  virtual void Reset() = 0;  // does nothing unless they are started
};

class LootboxPopups::Absent : public LootboxPopups {
  void Init() override {}
  void Reset() override {}
};

}  // namespace zr
