#pragma once

#include <array>
#include <string>

#include "foundation/dev/dev_panel.h"
#include "foundation/dev/game_profiler.h"
#include "foundation/dev/performance_report.h"

namespace zr {

// Records how a race runs and sends the report when it ends. Off unless the address is set: then the component removes
// itself. Needs a GameProfiler in the scene.
class PerformanceReporter : public Component {
 public:
  // Where reports are stored: an https address to which the file's name is added.
  static std::string uploadAddress;

  static void Send();  // ends the report and says so on the screen; called after every race
  static void StopShowingNotification();

  void OnCreated() override;
  void OnLateFrame() override;
  void OnDestroyed() override;
  static void Describe(FieldTable&) {}

 private:
  struct MsAccum {
    float value = 0;    // seconds, of this frame
    float average = 0;  // sum since the last sample
    float max = 0;
  };
  void OnSampleReceived(const std::string& name, GameProfiler::GroupType type, float seconds);
  void CollectMemory();
  void AddSample();
  void BeginSample();
  Routine ShowNotification();
  void HideNotification();

  static Ref<PerformanceReporter> _instance;

  PerformanceReport _report;
  DevPanel _notification;
  bool _turnedOn = false;
  std::array<MsAccum, PerformanceReport::workCount> _accums;
  std::array<size_t, PerformanceReport::memoryCount> _memory = {};  // bytes, the most since the last sample
  // Sums since the last sample. Rotations are summed as axis and angle, because Euler angles such as 359 and 1 degrees
  // can't be averaged.
  Vec3 _positions, _axes;
  float _angles = 0;
  float _frames = 0;
};

}  // namespace zr
