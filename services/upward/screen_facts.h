#pragma once

#include <string>

#include "foundation/upward.h"

namespace zr {

// The names by which analytics know the screens on the stack. A missing screen or tab has an empty name.
class ScreenFacts {
 public:
  class Absent;
  virtual ~ScreenFacts() = default;
  virtual std::string TopName() const = 0;
  virtual std::string TopTabName() const = 0;
  virtual std::string UnderTopName() const = 0;
  virtual std::string PreviousName() const = 0;  // of the screen that the last transition left
  virtual bool IsGarageScreenTop() const = 0;
  virtual bool IsOfferScreenTop() const = 0;
};

class ScreenFacts::Absent : public ScreenFacts {
  std::string TopName() const override { return {}; }
  std::string TopTabName() const override { return {}; }
  std::string UnderTopName() const override { return {}; }
  std::string PreviousName() const override { return {}; }
  bool IsGarageScreenTop() const override { return false; }
  bool IsOfferScreenTop() const override { return false; }
};

}  // namespace zr
