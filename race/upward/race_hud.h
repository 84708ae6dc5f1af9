#pragma once

#include <string>

#include "foundation/upward.h"

namespace zr {

// The screen that the player sees during a race.
class RaceHud {
 public:
  class Absent;
  virtual ~RaceHud() = default;

  virtual void Show() = 0;
  virtual void EndRace() = 0;                      // hides its content and the controls, and shows the banner
  virtual void ShowWaitingForServerMessage() = 0;  // while the result is being reported
  virtual std::string RandomHelmet() const = 0;    // an icon id for a bot
};

class RaceHud::Absent : public RaceHud {
  void Show() override {}
  void EndRace() override {}
  void ShowWaitingForServerMessage() override {}
  std::string RandomHelmet() const override { return {}; }
};

}  // namespace zr
