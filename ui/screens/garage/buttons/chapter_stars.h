#pragma once

#include "schema/enumerations/campaign.h"
#include "ui/framework/lists/toggles.h"

namespace zr {

// Shows a count of stars through its animator's number "OpenedStars". A count that is set while it is hidden waits.
class ChapterStars : public Component {
 public:
  void SetStarsCount(int count);

  void OnEnabled() override { SetStarsCount(_count); }
  static void Describe(FieldTable& table);

 private:
  Ref<Animator> _animator;

  int _count = 0;
};

class ChapterEnumToggle : public UIEnumToggle<schema::TChapterType> {};
class ChapterEnumToggleGroup : public UIEnumToggleGroup<schema::TChapterType> {};

}  // namespace zr
