#pragma once

#include "foundation/upward.h"

namespace zr {

// CampaignChapterScreen, for popups that must not interrupt its reward sequence.
class CampaignSequence {
 public:
  class Absent;
  virtual ~CampaignSequence() = default;

  virtual bool IsActiveAndShowingSequence() const = 0;
};

class CampaignSequence::Absent : public CampaignSequence {
  bool IsActiveAndShowingSequence() const override { return false; }
};

}  // namespace zr
