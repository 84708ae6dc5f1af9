#pragma once

#include "foundation/upward.h"

namespace zr {

// Swaps the scene's post-processor for the one with the crash look, and back. RaceGarageManager answers.
class CrashPostProcessor {
 public:
  class Absent;
  virtual ~CrashPostProcessor() = default;

  virtual void ActivateCrashPostProcessor() = 0;
  virtual void DeactivateCrashPostProcessor() = 0;
};

class CrashPostProcessor::Absent : public CrashPostProcessor {
  void ActivateCrashPostProcessor() override {}
  void DeactivateCrashPostProcessor() override {}
};

}  // namespace zr
