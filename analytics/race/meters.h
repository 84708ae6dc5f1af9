#pragma once

#include <vector>

#include "platform/core/json.h"
#include "platform/scene/object.h"

namespace zr {

// Takes one sample a frame while its object is active, except while the game is slowed or paused.
class AnalyticsMeter : public Component {
 public:
  void StartMeter();
  void Reset();
  static void Describe(FieldTable& table);

 protected:
  explicit AnalyticsMeter(int tableLength) : _tableLength(tableLength) {}

  static bool IsFullSpeed();
  void AddSample(float value);
  // Writes "<name>_max", "<name>_avg" and "<name>_median", which are 0 without samples.
  void StopAndFill(Json& event, const std::string& name, float average);

  int _frames = 0;
  float _sum = 0;  // what the average is made of

 private:
  int _tableLength;         // larger samples count in the last slot
  std::vector<int> _table;  // how many samples had each whole value
  float _max = 0;
};

// Measures the frame rate of a race. Each sample is the average so far.
class AnalyticsFPSMeter : public AnalyticsMeter {
 public:
  AnalyticsFPSMeter() : AnalyticsMeter(120) {}
  void StopMeterAndFillFPS(Json& event);
  void OnFrame() override;
};

// Measures the round-trip time to the race server, in milliseconds.
class AnalyticsPingMeter : public AnalyticsMeter {
 public:
  AnalyticsPingMeter() : AnalyticsMeter(3000) {}
  void StopMeterAndFillPing(Json& event);
  void OnFrame() override;
};

}  // namespace zr
