#pragma once

#include <string>

#include "meta/global_events/engine/global_event_controller.h"
#include "platform/scene/object.h"

namespace zr {

class Button;
class Label;
class UIGrayscale;

// The main menu's way to the global event, with a countdown and a dot. It is grey while the event is only announced,
// sets itself up anew at each change of phase, and destroys itself when no event is left to show. Its routines run on
// the shared host, because it is hidden for much of the time.
class UIGlobalEventButton : public Component {
 public:
  static constexpr float DelayForUpdate = 0.5f;  // seconds

  void Init();
  void OnOpen();

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override { StopReInit(); }
  static void Describe(FieldTable& table);

 private:
  void DelayInit();
  static GlobalEventRow GetEvent();
  void UpdateStates();
  float GetTime();  // seconds until the next phase
  void OnProfileUpdate();
  void ReInit(float seconds);
  void StopReInit();
  static Routine InitWhenEngineRuns(Ref<UIGlobalEventButton> self);
  static Routine InitAfter(Ref<UIGlobalEventButton> self, float seconds);
  bool HasNotification() const;

  // --- settings ---
  Ref<UIGrayscale> _gray;
  Ref<SceneObject> _notification;
  Ref<Button> _button;
  Ref<Label> _timeLeft;
  // Text keys.
  std::string _startInText = "Starts:", _endsInText = "Ends:", _shopText = "Bazaar closes:";
  std::string _formatTimerText = "{0} {1}";

  // --- state ---
  Routine _delayInitCoroutine, _reInitCoroutine;
  double _nextUpdate = 0;  // game time
  GlobalEventRow _event;
  bool _isShopOnly = false, _isActive = false, _isVisible = false;
};

}  // namespace zr
