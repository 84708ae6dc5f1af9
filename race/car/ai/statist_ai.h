#pragma once

#include <memory>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class CarController;

// Simple behaviours of a background car, asked in turn. The one that there is leaves the driving to the car's route.
class StatistAI : public Component {
 public:
  class SimpleAI {
   public:
    virtual ~SimpleAI() = default;
    virtual void Init(CarController& car) = 0;
    virtual bool Validate() = 0;  // it has something to do
    virtual bool Process() = 0;   // true ends the step for those behind it
  };
  class StatistAIRace : public SimpleAI {
   public:
    void Init(CarController& car) override;
    bool Validate() override { return true; }
    bool Process() override { return true; }

   private:
    Ref<CarController> _car;
    float _desiredFLane = 0.5f;  // lane index and the way to the next lane
  };

  void Init(CarController& car);
  void UpdateTick();

 private:
  std::vector<std::unique_ptr<SimpleAI>> _ai;
};

}  // namespace zr
