#pragma once

#include "foundation/upward.h"
#include "meta/tutorial/blocks/tutorial_initializer.h"

namespace zr {

// The lessons of the block tutorial, which are made of screens.
class TutorialLessons {
 public:
  class Absent;
  virtual ~TutorialLessons() = default;

  // New descriptions of all features' blocks. Among blocks of equal priority the earlier one starts.
  virtual BlockInitializationList GetInitializationLists() const = 0;
  virtual void HidePopup() = 0;
};

class TutorialLessons::Absent : public TutorialLessons {
  BlockInitializationList GetInitializationLists() const override { return {}; }
  void HidePopup() override {}
};

}  // namespace zr
