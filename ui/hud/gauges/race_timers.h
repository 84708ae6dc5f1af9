#pragma once

#include <string>

#include "platform/animation/tween.h"
#include "platform/scene/object.h"

namespace zr {

class Image;
class Label;

// The time left of the running contest, with hundredths.
class HUDTimer : public Component {
 public:
  enum class RoundType { Floor, Round, Ceil };

  Ref<Label> value;
  RoundType roundType = RoundType::Floor;  // of the seconds

  std::string GetTimeString(float seconds) const;  // "01:15:25"
  void OnFrame() override;
  static void Describe(FieldTable& table);
};

// The base of the clocks that show milliseconds and blink when time runs out.
class HUDClock : public Component {
 public:
  Ref<Label> labelTime;
  float alertBlinkDuration = 0.5f;  // seconds of one fade

  void OnEnabled() override { OnFrame(); }

  static void Describe(FieldTable& table);

 protected:
  static constexpr float usualAlertTime = 10;  // seconds left

  void Show(float seconds) const;
  void SetAlert(bool isAlert);
  void ShowTimeLeft(float alertTime);  // of a race with a time limit; the alert doesn't end
  void ShowRaceTime() const;           // 0 until the start

 private:
  Tween _blinkTweener;
};

// The time left in the gate cups.
class HUDTimerMultiplayer : public HUDClock {
 public:
  void OnFrame() override;
};

// The countdown of a race server, then the race's time, its time left, or the time to the next knock-out.
class HUDTimerRaceV2 : public HUDClock {
 public:
  void OnFrame() override;
};

// The race's time, or its time left. The backgrounds tell which.
class HUDTimerSinglePlayer : public HUDClock {
 public:
  struct Data {
    Color colorBkg, colorBkgSmall;
    static void Describe(FieldTable& table);
  };

  Data countForward, countBack;
  Ref<Image> bkg, bkgSmall;

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
