#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/maths/curve.h"
#include "platform/scene/object.h"

namespace zr {

class HalloweenRouletteCellGlow;

// The light that runs round a roulette's eight outer cells and stops on the prize.
struct GlobalEventRouletteAnimation {
  struct CellData {
    Ref<HalloweenRouletteCellGlow> glow;
    std::string reward;
  };
  using Ring = std::vector<CellData>;  // clockwise from the top left

  // Only stored: each cell's own clip decides how its flash looks.
  struct Glow {
    Color color;
    float duration = 0;  // seconds
    Curve curve;
  };

  class IRouletteAnimation {
   public:
    virtual ~IRouletteAnimation() = default;
    virtual bool IsFinished() const = 0;
    virtual void Process(float seconds) = 0;
    virtual void ProcessFinal() = 0;  // when the player skips the rest
  };

  // Calls back at most once for each Process. The callback gives the seconds until its next call.
  class Timer {
   public:
    explicit Timer(std::function<float()> onTimer) : _onTimer(std::move(onTimer)) {}
    void Process(float seconds);

   private:
    float _timeToTrigger = 0;  // seconds
    std::function<float()> _onTimer;
  };

  // Runs one timer for its states and one for the steps of the light.
  class RewardAnimation : public IRouletteAnimation {
   public:
    enum class State { Initial, Main, Final, Finished };

    RewardAnimation(Ring cells, std::vector<std::string> rewards, Glow glow);
    RewardAnimation(const RewardAnimation&) = delete;

    bool IsFinished() const override { return _state == State::Finished; }
    void Process(float seconds) override;

   protected:
    virtual float OnTimerImpl() = 0;
    virtual float OnStateTimerImpl() = 0;

    Ring _cells;
    Glow _glow;
    std::vector<std::string> _rewards;
    State _state = State::Initial;

   private:
    Timer _stateTimer{[this] { return OnStateTimerImpl(); }}, _timer{[this] { return OnTimerImpl(); }};
  };

  // Some fast laps, then a slowing lap and the way to the first prize. A prize that isn't on the board stops the light
  // on the first cell.
  class SingleRewardAnimation : public RewardAnimation {
   public:
    struct Settings {
      int mainCyclesCount = 3;
      float mainCycleTime = 0.8f;  // seconds of a fast lap
      float finalIterTime = 0.3f;  // seconds of the last step
      static void Describe(FieldTable& table);
    };

    SingleRewardAnimation(Ring cells, std::vector<std::string> rewards, Glow glow, Settings settings);
    void ProcessFinal() override {}

   private:
    float OnTimerImpl() override;
    float OnStateTimerImpl() override;
    void LightAndAdvance();

    Settings _settings;
    int _currentCellIndex = 0;  // the next to be lit
    int _prizeCellIndex = 0;
    int _finalIterationIndex = 0, _finalIterationCount = 0;  // slowing steps
  };
};

using HelloweenRouletteAnimation = GlobalEventRouletteAnimation;

}  // namespace zr
