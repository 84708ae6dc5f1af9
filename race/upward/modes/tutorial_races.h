#pragma once

#include <memory>
#include <vector>

#include "foundation/upward.h"
#include "schema/enumerations/common.h"

namespace zr {

struct RaceEvent;

// The races that the first-run tutorial owns.
class TutorialRaces {
 public:
  class Absent;
  virtual ~TutorialRaces() = default;

  virtual std::shared_ptr<RaceEvent> IntroRace() const = 0;
  virtual std::vector<std::shared_ptr<RaceEvent>> GetTutorialRaces() const = 0;
  virtual schema::CarBaseId TutorialCarModelVisual() const = 0;  // the car of the intro race
  virtual float FinishAdditionalDelay() const = 0;               // seconds between its end and the garage
};

class TutorialRaces::Absent : public TutorialRaces {
  std::shared_ptr<RaceEvent> IntroRace() const override { return {}; }
  std::vector<std::shared_ptr<RaceEvent>> GetTutorialRaces() const override { return {}; }
  schema::CarBaseId TutorialCarModelVisual() const override { return schema::CarBaseId::None; }
  float FinishAdditionalDelay() const override { return 0; }
};

}  // namespace zr
