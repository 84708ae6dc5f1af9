#pragma once

#include <string>
#include <string_view>

#include "foundation/dev/dev_panel.h"
#include "foundation/startup/singletons.h"

// Small windows and tools with which developers watch a running game. Add them to any object of a scene.

namespace zr {

// A text in a window that can be dragged.
class TextWindow : public Component {
 public:
  Rect startRect{10, 10, 75, 50};  // pixels from the upper left corner
  bool allowDrag = true;
  bool updateColor = true;  // each window's own colour; otherwise always white

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 protected:
  virtual std::string Text() = 0;  // once a frame
  virtual Color TextColor() const { return {}; }

 private:
  DevPanel _panel;
};

// The mean time of a frame.
class FpsMeter : public TextWindow {
 public:
  float frequency = 2;  // seconds between updates
  int nbDecimal = 1;
  static void Describe(FieldTable& table);

 protected:
  std::string Text() override;
  Color TextColor() const override { return _color; }

 private:
  double _accum = 0;  // seconds of the frames counted
  int _frames = 0;
  Color _color;  // green, red and yellow by the speed
  std::string _text = "...";
};

// Seconds of game time since the scene began.
class SceneTimer : public TextWindow {
 public:
  SceneTimer() { startRect.y = 60; }
  static void Describe(FieldTable& table) { TextWindow::Describe(table); }

 protected:
  std::string Text() override;
  Color TextColor() const override { return {0, 1, 1, 1}; }

 private:
  float _time = 0;
};

// The device's own clock.
class DeviceTime : public TextWindow {
 public:
  float frequency = 2;  // real seconds between updates

  DeviceTime() { startRect.width = 120; }
  static void Describe(FieldTable& table);

 protected:
  std::string Text() override;

 private:
  double _nextUpdate = 0;  // by the real clock
  std::string _text;
};

// Slows time down and lets physics bodies be switched off one by one.
class PhysicsDebugger : public Component {
 public:
  void OnCreated() override { Object().SurviveSceneLoads(); }
  void OnFrame() override;
  static void Describe(FieldTable&) {}

 private:
  bool _show = false;
  DevPanel _panel;
};

// Burns a fixed time of every frame.
class CpuBoundEmulator : public Component {
 public:
  float millisecondsToWait = 10;
  void OnFrame() override;
  static void Describe(FieldTable& table);
};

// Tells which objects outlive the scenes in which they were watched, each time old scenes have been cleared away.
class LeakDetector {
 public:
  static void Watch(const Living& object, std::string label);
  static void AfterUnloaded(std::string_view nextScene);
  static const std::vector<std::string>& Reports();
};

}  // namespace zr
