#pragma once

#include <functional>
#include <string>

#include "foundation/time/clock_jump.h"
#include "platform/canvas/text/label.h"

namespace zr {

// A countdown label. It counts game time, so it stands still while the game is paused. A child reads when something
// happens instead: "Ends at 18:30". What writes such a text by itself has the three functions for it.
class UITimer : public Component {
 public:
  // An empty template keeps the current one. A time in the past counts as zero and never calls back.
  void Init(TimeSpan span, const std::string& timeTemplate = {}, std::function<void()> onComplete = {});
  void Init(int64_t endUnixSeconds, const std::string& timeTemplate = {},
            std::function<void()> onComplete = {});
  void SetTime(TimeSpan span) { Init(span, {}, _onComplete); }
  void SetTime(int seconds) { SetTime(std::chrono::seconds(seconds)); }
  void SetCompleteAction(std::function<void()> onComplete) { _onComplete = std::move(onComplete); }
  void Repaint();
  void UseMainLabel() { ShowHeader(true); }
  void UseLabel2() { ShowHeader(false); }

  static std::string GetFormatForTimer(TimeSpan span, bool isShort);      // the time alone
  static std::string LocalizeTemplate(const std::string& timerTemplate);  // a text key such as "Ends in {0}"
  static std::string GetText(const std::string& timerTemplate, TimeSpan span, bool isShort);

  void OnCreated() override { UseMainLabel(); }
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void ShowHeader(bool main);

  // --- settings ---
  Ref<Label> _timerLabel;
  Ref<SceneObject> _mainHeader, _alternativeHeader;
  bool _shortTimeFormat = false;
  std::string _timerTemplate;  // a text key; {0} is the time

  // --- state ---
  TimeSpan _timeRemains{};
  ClockJump _clockJump;
  std::function<void()> _onComplete;
  float _dt = 0;  // seconds towards the next tick
};

}  // namespace zr
