#pragma once

#include <deque>
#include <string>

#include "platform/animation/tween.h"
#include "platform/scene/object.h"

namespace zr {

class CanvasGroup;
class ClipPlayer;
class Label;

// The countdown of a knock-out race to the next expulsion, which gives way to the names of those who are out.
class HUDKnockout : public Component {
 public:
  Ref<Label> txtKnockout, timerKnockout, playerKnockout;
  Ref<CanvasGroup> knockoutBlink, canvasGroup;
  std::string formatKnockout, formatKnockoutMultiple;     // keys; {0} is a name, or a count
  int multipleKnockoutCount = 4;                          // from so many names on, only their count is told
  float knockoutShowDuration = 3;                         // seconds for all names together
  float alertBlinkDuration = 5, alertBlinkPeriod = 0.5f;  // seconds left at which it blinks, and of one fade
  Ref<ClipPlayer> anim;
  std::string animInName, animOutName;

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void ShowCountdown(bool show) const;
  Routine Announce();

  std::deque<std::string> _expulsionQueue;  // names, safe for rich text
  Routine _showNameRoutine;
  Tween _blinkTweener;
};

}  // namespace zr
