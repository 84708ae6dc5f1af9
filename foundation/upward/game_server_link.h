#pragma once

#include "foundation/upward.h"
#include "platform/core/notification.h"
#include "schema/enumerations/common.h"

namespace zr {

// What scene loads, deep links and the choice of a language need of the connection and the profile behind it.
class GameServerLink {
 public:
  class Absent;
  virtual ~GameServerLink() = default;

  virtual bool IsDisconnected() const = 0;
  virtual void SaveProfile() = 0;
  virtual void SaveLanguage(schema::TLanguage language) = 0;  // into the client's half of the profile

  static inline Notification<> onSyncSuccess;  // raised after every successful synchronisation
};

class GameServerLink::Absent : public GameServerLink {
  bool IsDisconnected() const override { return false; }
  void SaveProfile() override {}
  void SaveLanguage(schema::TLanguage) override {}
};

}  // namespace zr
