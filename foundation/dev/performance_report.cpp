/*
 * Finishes performance reports and converts them to and from a binary file. The file holds the
 * header's length in a variable number of bytes, then a JSON header with the plain fields, then
 * the raw values of the series. Each series' baseData links the two parts: a start in bytes from
 * the beginning of the raw part, and a length in values. Finish is to be called when the
 * measurements and the device and scene names are in place, as it derives the averages and the
 * file name from them.
 */
#include "foundation/dev/performance_report.h"

#include <cstring>
#include <ctime>
#include <numeric>
#include <stdexcept>
#include <utility>

#include "foundation/text/text.h"
#include "foundation/time/unbiased_time.h"
#include "platform/content/field_io.h"
#include "platform/core/format.h"

namespace zr {

namespace {

// Calls `use` with every series that new files have, in their order.
template <class Use>
void ForEachSeries(PerformanceReport& report, Use use) {
  use(report.positions);
  use(report.rotations);
  for (PerformanceReport::Timing& timing : report.msDatas) {
    use(timing.average);
    use(timing.max);
  }
  for (auto& series : report.memDatasV2) use(series);
}

template <class T>
void ReadSeries(std::string_view blocks, PerformanceReport::Series<T>& series) {
  const auto [start, length] = series.baseData;
  // The start is tested first, so the subtraction cannot wrap, and dividing avoids an overflow
  // that multiplying the length could cause. With 100 bytes and a start of 92, a series of 4-byte
  // values may have at most 8 / 4 = 2 of them.
  if (start < 0 || length < 0 || static_cast<uint64_t>(start) > blocks.size() ||
      static_cast<uint64_t>(length) > (blocks.size() - static_cast<uint64_t>(start)) / sizeof(T))
    throw std::runtime_error("A series of the report lies outside the file");
  series.list.resize(static_cast<size_t>(length));
  // Copied bytewise, because a block may start at an address that does not suit T.
  if (length > 0) std::memcpy(series.list.data(), blocks.data() + start, series.list.size() * sizeof(T));
}

}  // namespace

void PerformanceReport::Finish() {
  const std::vector<float>& frames = msDatas[WholeFrame].average.list;
  // Number of frames divided by their sum, which is a rate per second when the list holds seconds:
  // 0.02, 0.02 and 0.02 give 3 / 0.06 = 50. It needs at least one frame.
  averageFPS = static_cast<float>(frames.size()) / std::accumulate(frames.begin(), frames.end(), 0.0f);
  // The clock is read once, so the seconds and the milliseconds in the file name belong to the
  // same moment.
  const int64_t now =
      ToUnixTimestampMilliseconds(std::chrono::time_point_cast<TimeSpan>(std::chrono::system_clock::now()));
  const std::tm local = ToLocalTime(FromUnixTimeStampMilliseconds(now));
  dateTime = Format("{0:00}.{1:00}.{2} {3:00}:{4:00}", local.tm_mon + 1, local.tm_mday, local.tm_year + 1900,
                    local.tm_hour, local.tm_min);
  // Uses averageFPS and dateTime, so both must be set before it. Underscores keep the device model
  // in one word between the spaces that separate the parts.
  fileName = Format("{0} {1} {2:0}FPS  {3}:{4}.{5:000}.perfrep2", ReplaceAll(deviceModel, " ", "_"),
                    sceneName, averageFPS, dateTime, local.tm_sec, now % 1000);
}

std::string PerformanceReport::Serialize() {
  std::string blocks;
  // The blocks are built before the header, because the header records where each series begins.
  // This changes baseData in the report itself.
  ForEachSeries(*this, [&](auto& series) {
    series.baseData = {static_cast<int64_t>(blocks.size()), static_cast<int32_t>(series.list.size())};
    blocks.append(reinterpret_cast<const char*>(series.list.data()),
                  series.list.size() * sizeof(series.list[0]));
  });
  const std::string header = WriteFields(*this, EnumsAs::Numbers).Write();
  std::string file;
  size_t length = header.size();
  // Seven bits per byte, lowest first, with the high bit set while more follow. A length of 300
  // becomes the bytes 0xAC and 0x02.
  for (; length >= 0x80; length >>= 7) file += static_cast<char>(length | 0x80);
  file += static_cast<char>(length);
  return file + header + blocks;
}

PerformanceReport PerformanceReport::Deserialize(std::string_view file) {
  size_t length = 0, at = 0;
  for (int shift = 0;; shift += 7) {
    // Accepts at most five bytes, with shifts of 0 to 28. The bytes 0xAC and 0x02 give 44 + (2 <<
    // 7) = 300.
    if (at >= file.size() || shift > 28) throw std::runtime_error("The report has no header");
    const auto byte = static_cast<unsigned char>(file[at++]);
    length |= static_cast<size_t>(byte & 0x7F) << shift;
    if (!(byte & 0x80)) break;
  }
  // Since at is not beyond the end of the file, the subtraction cannot wrap.
  if (length > file.size() - at) throw std::runtime_error("The report's header is cut off");
  PerformanceReport report;
  FieldReader("performance report").Read(Json::Parse(file.substr(at, length)), report);
  const std::string_view blocks = file.substr(at + length);
  ForEachSeries(report, [&](auto& series) { ReadSeries(blocks, series); });

  // Takes over files that keep their memory series under memDatas: when that has data and the
  // first series of memDatasV2 is empty, the old ones are read and moved across.
  if (!report.memDatas.empty() && report.memDatas[0].baseData.length >= 1 && !report.memDatasV2.empty() &&
      report.memDatasV2[0].list.empty()) {
    for (Series<uint16_t>& series : report.memDatas) ReadSeries(blocks, series);
    report.memDatasV2 = std::exchange(report.memDatas, {});
    // Brings the number of series to memoryCount, then makes the last one as long as the first;
    // values added to it are zero.
    report.memDatasV2.resize(memoryCount);
    report.memDatasV2.back().list.resize(report.memDatasV2[0].list.size());
  }
  return report;
}

void PerformanceReport::BaseData::Describe(FieldTable& table) {
  // These names are the keys in the header, so renaming one would keep existing files from being
  // read as before.
  table.Field("start", &BaseData::start).Field("length", &BaseData::length);
}
void PerformanceReport::Timing::Describe(FieldTable& table) {
  table.Field("average", &Timing::average).Field("max", &Timing::max);
}

// In the order in which readers of these files know the fields.
void PerformanceReport::Describe(FieldTable& table) {
  using Report = PerformanceReport;
  table.Field("fileName", &Report::fileName).Field("operatingSystem", &Report::operatingSystem);
  table.Field("processorType", &Report::processorType).Field("systemMemorySize", &Report::systemMemorySize);
  table.Field("deviceName", &Report::deviceName).Field("deviceModel", &Report::deviceModel);
  table.Field("graphicsDeviceVersion", &Report::graphicsDeviceVersion);
  table.Field("graphicsDeviceVendor", &Report::graphicsDeviceVendor);
  table.Field("graphicsDeviceName", &Report::graphicsDeviceName).Field("serverType", &Report::serverType);
  table.Field("gameServerVersion", &Report::gameServerVersion)
      .Field("revisionVersion", &Report::revisionVersion);
  table.Field("sceneName", &Report::sceneName).Field("trackCodeName", &Report::trackCodeName);
  table.Field("opponentsCount", &Report::opponentsCount).Field("gameMode", &Report::gameMode);
  table.Field("online", &Report::online)
      .Field("isBaked", &Report::isBaked)
      .Field("targetFPS", &Report::targetFPS);
  table.Field("TextureResolutionDownsample", &Report::textureResolutionDownsample);
  table.Field("ResolutionMultiplier", &Report::resolutionMultiplier)
      .Field("UseObstacles", &Report::useObstacles);
  table.Field("UseVFX", &Report::useVFX)
      .Field("UseSFX", &Report::useSFX)
      .Field("dateTime", &Report::dateTime);
  table.Field("AverageFPS", &Report::averageFPS).Field("positions", &Report::positions);
  table.Field("rotations", &Report::rotations).Field("msDatas", &Report::msDatas);
  // memDatas stays described because Deserialize needs its positions to read the older layout.
  table.Field("memDatasV2", &Report::memDatasV2).Field("memDatas", &Report::memDatas);
}

}  // namespace zr
