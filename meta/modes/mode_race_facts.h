#pragma once

#include "foundation/startup/singletons.h"
#include "race/upward/modes/campaign_hidden_object.h"
#include "race/upward/race_springs.h"

namespace zr {

// Answers what a race scene asks about the record of the campaign, event or challenge race that it runs.
class ModeRaceFacts : public SingletonDontdestroy<ModeRaceFacts>,
                      public RaceSprings,
                      public CampaignHiddenObject {
 public:
  Choice CurrentSpring() const override;
  bool HasCurrentRace() const override;
  bool IsMainRace() const override;
  bool IsHiddenObjecGoalAlreadyCompleted() const override;

  void Init() override;
};

}  // namespace zr
