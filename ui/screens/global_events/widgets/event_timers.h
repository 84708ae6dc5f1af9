#pragma once

#include <optional>
#include <string>

#include "platform/scene/object.h"

namespace zr {

class Label;

// A countdown of one of the limited-time events.
class EventCountdown : public Component {
 public:
  // Seconds between two refreshes: while it counts, and while there is nothing to count.
  static constexpr float DelayForUpdate = 0.5f, BigDelayForUpdate = 5;

  void OnFrame() override;
  static void Describe(FieldTable& table);

 protected:
  virtual std::optional<float> SecondsLeft() const = 0;  // none leaves the text as it is
  virtual std::string TimeFormat() const { return _timeFormat; }

 private:
  Ref<Label> _timeLeft;
  std::string _timeFormat;  // a text key with {0}; empty: the time behind a clock icon

  double _nextUpdate = 0;  // game time
};

// Until the global event's present phase ends.
class UIGlobalEventTimer : public EventCountdown {
  std::optional<float> SecondsLeft() const override;
  std::string TimeFormat() const override;
};

// Until the seasonal event's present phase ends.
class HalloweenTimer : public EventCountdown {
  std::optional<float> SecondsLeft() const override;
  std::string TimeFormat() const override;
};

// Until the next bingo card, which both kinds of event draw at midnight. The last one ends with the event.
class UIGlobalEventBingoTaskTimer : public EventCountdown {
  std::optional<float> SecondsLeft() const override;
  std::string TimeFormat() const override;
  virtual float EventSecondsLeft() const;
};
class HalloweenTaskTimer : public UIGlobalEventBingoTaskTimer {
  float EventSecondsLeft() const override;
};

}  // namespace zr
