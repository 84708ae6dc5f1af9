#pragma once

#include <cstdint>

namespace zr {

// The clocks of the running world. Scaled time stands still at scale 0; then there are no physics steps and scaled
// waits hold, while frames, touches, real waits and drawing go on.
class Time {
 public:
  static double Now();       // scaled seconds since the start; inside a physics step the step's time
  static float Delta();      // scaled seconds of this frame; inside a physics step the step's length
  static double RealNow();   // real seconds since the start
  static float RealDelta();  // real seconds of this frame
  static int64_t Frame();

  static float Scale();                // starts at 1
  static void SetScale(float scale);   // not negative
  static float Step();                 // length of a physics step in scaled seconds, starts at 0.02
  static void SetStep(float seconds);  // 0 and less are refused: the step stays as it was
  static double StepNow();             // scaled time at the last physics step
  // The next step comes later by this much, and so do all that follow. Whoever does it in each step slows the simulation down.
  static void DelayNextStep(float seconds);

  static constexpr float defaultStep = 0.02f;
  static constexpr float longestFrame = 0.33f;  // a longer frame is cut to this many scaled seconds

 private:
  friend class PhysicsWorld;
  friend class World;
  struct State {
    double now = 0, realNow = 0, stepNow = 0, stepDelay = 0;
    float delta = 0, realDelta = 0;
    float scale = 1, step = defaultStep;
    int64_t frame = 0;
    bool inStep = false;
  };
  static State state;
};

}  // namespace zr
