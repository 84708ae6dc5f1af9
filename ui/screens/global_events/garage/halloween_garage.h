#pragma once

#include <string>

#include "platform/scene/object.h"

namespace zr {

class Button;
class ClipPlayer;

// The main menu's way to the seasonal event. It is hidden until the event starts, and destroys itself once the event's
// shop has closed.
class HalloweenIconButton : public Component {
 public:
  static constexpr float DelayForUpdate = 1;  // seconds

  void Init();
  void StopStartEvent() { _startEvent.Stop(); }
  void OnOpenHalloween();

  void OnCreated() override { Init(); }
  void OnFrame() override;
  void OnDestroyed() override { StopStartEvent(); }
  static void Describe(FieldTable& table);

 private:
  static Routine InitAfter(Ref<HalloweenIconButton> self, float seconds);

  Ref<SceneObject> _notification;
  Ref<Button> _button;

  Routine _startEvent;     // on the shared host, since the button may be hidden
  double _nextUpdate = 0;  // game time
};

// The spider of the seasonal garage. Now and then it lets itself down, somewhere between two poses.
class HaloweenSpiderController : public Component {
 public:
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::string AnimName = "GarageSpider";
  Ref<ClipPlayer> _anim;
  int _showPeriodMin = 8, _showPeriodMax = 16;  // seconds; the maximum is never drawn
  Vec3 _positionMin, _positionMax;
  Vec3 _rotationMin, _rotationMax;  // degrees

  float _timer = 0;  // seconds until it shows again
};

}  // namespace zr
