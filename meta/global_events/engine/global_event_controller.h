#pragma once

#include <memory>

namespace zr::schema {
struct TGlobalEvent;
}

namespace zr {

// A row of the schedule. It is shared, so it stays valid when the configuration is replaced.
using GlobalEventRow = std::shared_ptr<const schema::TGlobalEvent>;

// How a running event drives its investment and its roulettes.
class IGlobalEventController {
 public:
  virtual ~IGlobalEventController() = default;

  virtual void Update() = 0;
  virtual void SetEventType(GlobalEventRow event) = 0;  // once, right after creation
  virtual void Stop() = 0;
  virtual bool HasNotification() const = 0;
};

}  // namespace zr
