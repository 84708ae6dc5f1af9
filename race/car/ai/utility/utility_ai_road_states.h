#pragma once

#include <array>
#include <vector>

#include "platform/maths/curve.h"
#include "race/car/ai/utility/utility_ai_state.h"

namespace zr {

class CarJumpVolume;

// Drives along the road.
class UtilityAIStateRace : public UtilityAIState {
 public:
  struct Settings : UtilityStateSettings {
    Settings() { cooldown = 0.1f; }
    float weight = 0.5f;
    static void Describe(FieldTable& table);
  };
  UtilityAIStateRace(CarController& car, const Settings& settings)
      : UtilityAIState(car, settings, UtilityAIType::Race, 1), _settings(settings) {}

  float EstimateWeight() override;
  void Process() override;
  void ProcessNetwork(CarClientInput& input, int frameOffset) override;

 private:
  const Settings& _settings;
};

// Slides through fast bends.
class UtilityAIStateDrift : public UtilityAIState {
 public:
  struct Settings : UtilityStateSettings {
    Settings() { cooldown = 0.1f; }
    float weight = 1;
    float angle = 10;                      // bend of the road that gives the full weight, degrees
    float minSpeed = 125, maxSpeed = 235;  // km/h that give no weight and the full one
    static void Describe(FieldTable& table);
  };
  UtilityAIStateDrift(CarController& car, const Settings& settings)
      : UtilityAIState(car, settings, UtilityAIType::Drift, 1), _settings(settings) {}

  float EstimateWeight() override;
  void Process() override;
  void ProcessNetwork(CarClientInput& input, int frameOffset) override;

 private:
  const Settings& _settings;
};

// Takes one of the branches at a fork, by chance, and steers into it.
class UtilityAIStateBranch : public UtilityAIState {
 public:
  struct Settings : UtilityStateSettings {
    Settings() { cooldown = 2; }
    float checkDistance = 100;  // metres before the fork
    static void Describe(FieldTable& table);
  };
  UtilityAIStateBranch(CarController& car, const Settings& settings)
      : UtilityAIState(car, settings, UtilityAIType::Branch, 3), _settings(settings) {}

  bool IsBusy() const override { return _desiredSegment.segmentId > 0; }
  float EstimateWeight() override;
  void Process() override;
  void ProcessNetwork(CarClientInput& input, int frameOffset) override;

 private:
  // Where the old segment ends and the new one starts, as the means of their two lanes.
  struct Entry {
    std::array<Vec3, 2> starts;  // of the new segment's lanes
    Vec3 forward, up;            // of the road there
    float angle = 0;             // from the old segment to the new one, degrees, to the right positive
    Vec3 Middle() const { return (starts[0] + starts[1]) / 2; }
    float Width() const { return Distance(starts[0], starts[1]); }  // metres
  };
  Entry FindEntry() const;
  float SteerAtBend(const Entry& entry) const;

  const Settings& _settings;
  float _weight = 0;
  RoadSegmentRef _initialSegment, _desiredSegment;
};

// Aims for a jump ramp.
class UtilityAIStateRamp : public UtilityAITargetState<CarJumpVolume> {
 public:
  struct Settings : UtilityStateSettings {
    float maxTargetDistance = 50;                                     // metres
    float maxTargetAngle = 30;                                        // degrees
    float applyRandomization = 1;                                     // chance that ramps count at all
    std::vector<float> weightOverEnergyBarCount{0.65f, 0.6f, 0.55f};  // by nitro charges, from one on
    static void Describe(FieldTable& table);
  };
  UtilityAIStateRamp(CarController& car, const Settings& settings)
      : UtilityAITargetState(car, settings, UtilityAIType::Ramp, 4), _settings(settings) {}

  float EstimateWeight() override;
  void Process() override;
  void ProcessNetwork(CarClientInput& input, int frameOffset) override;

 private:
  const Settings& _settings;
};

}  // namespace zr
