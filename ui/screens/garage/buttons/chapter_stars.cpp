/*
 * Passes a count of stars to an animator and keeps it, so that it can be sent again later.
 */
#include "ui/screens/garage/buttons/chapter_stars.h"

namespace zr {

template struct Registered<ChapterStars>;
template struct Registered<ChapterEnumToggle>;
template struct Registered<ChapterEnumToggleGroup>;

void ChapterStars::SetStarsCount(int count) {
  _count = count;
  // A hidden object skips this; OnEnabled then sends the kept count.
  if (Object().IsActiveInHierarchy()) _animator->SetInteger("OpenedStars", count);
}

void ChapterStars::Describe(FieldTable& table) { table.Field("animator", &ChapterStars::_animator); }

}  // namespace zr
