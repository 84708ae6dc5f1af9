#pragma once

#include <string>

#include "foundation/time/clock_jump.h"
#include "meta/lootboxes/lootbox_status.h"
#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

class Label;

// Counts down the time that a box in a slot still needs to open. It runs on the frames' time and not on the server's
// clock, so its user gives it a fresh status at every repaint. One is due, too, when the machine has slept.
class LootboxTimer : public Component {
 public:
  static inline Notification<> onFinish;  // any timer has run out, or its time is out of date

  // --- settings; each is optional ---
  Ref<Label> timerLabel;      // on a canvas in the 3D scene
  Ref<Label> timerUILabel;    // on a screen
  std::string timerTemplate;  // the key of a text in which "{0}" stands for the time

  static std::string ShortTimer(const LootboxStatus::Status& status);  // "2h 10m"

  void Init(const LootboxStatus::Status& status);  // it runs only for a box that is opening
  void Activate(bool isActive);                    // stopping clears the time
  void SetText(const std::string& text);

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  LootboxStatus::Status _status;
  ClockJump _clockJump;
  bool _isActive = false;
};

}  // namespace zr
