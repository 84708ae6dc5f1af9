#pragma once

#include <optional>

#include "foundation/upward.h"
#include "schema/enumerations/common.h"

namespace zr {

// What analytics read of the limited-time global events.
class GlobalEventFacts {
 public:
  class Absent;
  virtual ~GlobalEventFacts() = default;
  // The first event of the configuration that is visible now.
  virtual std::optional<schema::UniqueEvent> FirstVisibleEvent() const = 0;
};

class GlobalEventFacts::Absent : public GlobalEventFacts {
  std::optional<schema::UniqueEvent> FirstVisibleEvent() const override { return {}; }
};

}  // namespace zr
