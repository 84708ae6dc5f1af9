#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/content/fields.h"
#include "platform/maths/maths.h"

namespace zr {

// Records how a race performed on this device, with one sample a second. The file holds the header's length as a
// variable-length integer (seven bits a byte, lowest first), the header as JSON, and then the series at the offsets
// that the header gives.
struct PerformanceReport {
  struct BaseData {
    int64_t start = 0;   // bytes from the end of the header
    int32_t length = 0;  // elements
    static void Describe(FieldTable& table);
  };
  template <class T>
  struct Series {
    BaseData baseData;
    std::vector<T> list;  // not in the header
    static void Describe(FieldTable& table) { table.Field("baseData", &Series::baseData); }
  };
  struct Timing {
    Series<float> average, max;  // seconds
    static void Describe(FieldTable& table);
  };
  // What the timings are of.
  enum Work {
    WholeFrame,
    Postprocessor,
    Cameras,
    FixedStep,
    CarPhysics,
    Frame,
    LateFrame,
    Physics,
    Other,
    workCount
  };
  static constexpr int memoryCount = 5;

  std::string fileName;
  std::string operatingSystem, processorType;
  int systemMemorySize = 0;  // megabytes
  std::string deviceName, deviceModel, graphicsDeviceVersion, graphicsDeviceVendor, graphicsDeviceName;
  std::string serverType, gameServerVersion, revisionVersion;
  std::string sceneName, trackCodeName;
  int opponentsCount = 0;
  std::string gameMode;
  bool online = false, isBaked = false;
  int targetFPS = 0;  // 0 no limit, 1 is 60, 2 is 30
  int textureResolutionDownsample = 0;
  float resolutionMultiplier = 1;
  bool useObstacles = true, useVFX = true, useSFX = true;
  std::string dateTime;
  float averageFPS = 0;
  Series<Vec3> positions, rotations;  // of the camera; degrees
  std::vector<Timing> msDatas = std::vector<Timing>(workCount);
  // Quarters of a megabyte.
  std::vector<Series<uint16_t>> memDatasV2 = std::vector<Series<uint16_t>>(memoryCount);
  // Older files have these four series; reading moves them to memDatasV2.
  std::vector<Series<uint16_t>> memDatas;

  void Finish();  // names and dates it
  std::string Serialize();
  static PerformanceReport Deserialize(std::string_view file);  // throws std::exception for a damaged file

  static void Describe(FieldTable& table);
};

}  // namespace zr
