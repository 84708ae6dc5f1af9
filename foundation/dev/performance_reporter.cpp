/*
 * While a race is driven, each late frame adds the camera's pose, the frame's times and the heap's
 * peaks to running sums, and once these cover more than a second they become one sample in the
 * report. The profiler's callback supplies the times of the groups between late frames. Send
 * closes the report, uploads it in a coroutine and starts an empty one. The static functions reach
 * the live component through _instance, which stays null while no valid address is set.
 */
#include "foundation/dev/performance_reporter.h"

#include <malloc.h>

#include <algorithm>
#include <cctype>
#include <cmath>
#include <utility>

#include "foundation/scenes/race_role.h"
#include "foundation/settings/network_settings.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/upward/performance_report_facts.h"
#include "platform/core/application.h"
#include "platform/core/log.h"
#include "platform/core/system_info.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/device.h"
#include "platform/network/http.h"
#include "platform/scene/world.h"

namespace zr {

std::string PerformanceReporter::uploadAddress;
Ref<PerformanceReporter> PerformanceReporter::_instance;

namespace {

// Takes both strings by value, because the coroutine outlives the temporaries that Send passes. A
// failed upload is logged and not repeated.
Routine UploadReport(std::string address, std::string file) {
  auto call = SendHttp({.url = std::move(address), .method = "PUT", .body = std::move(file)});
  co_await For(call);
  if (!call->Response().IsSuccess())
    LogError("PerformanceReporter: upload failed {0}", call->Response().error);
}

// Percent-encodes the bytes outside letters, digits and ". - _", so that a space becomes %20 and a
// slash %2F, which keeps the name a single part of the path. The loop variable is unsigned because
// std::isalnum doesn't accept negative values.
std::string UrlEncoded(std::string_view text) {
  std::string encoded;
  for (unsigned char c : text)
    encoded += std::isalnum(c) || c == '.' || c == '-' || c == '_' ? std::string(1, static_cast<char>(c))
                                                                   : Format("%{0:X2}", static_cast<int>(c));
  return encoded;
}

}  // namespace

void PerformanceReporter::OnCreated() {
  // An empty address fails this test too. Returning before _instance is set is what makes Send do
  // nothing later.
  if (!uploadAddress.starts_with("https://")) {
    LogInfo("PerformanceReporter:  report is disabled;  Destroing");
    Destroy(Ref<Component>(this));
    return;
  }
  _instance = this;
  if (Ref<GameProfiler> profiler = World::Current().FindAny<GameProfiler>())
    profiler->onSampleReceived.Add(this, &PerformanceReporter::OnSampleReceived);
}

void PerformanceReporter::OnDestroyed() {
  // Another reporter may have taken the place since, and its registration must stay.
  if (_instance == Ref(this)) _instance = {};
}

void PerformanceReporter::BeginSample() {
  _accums = {};
  _memory = {};
  _positions = _axes = {};
  _angles = _frames = 0;
}

void PerformanceReporter::OnLateFrame() {
  Ref<Camera> camera = Camera::Main();
  const PerformanceReportFacts& facts = Upward<PerformanceReportFacts>::Get();
  if (!facts.IsBeingDriven() || !camera) {
    // The report is kept for Send, but the next driven frame replaces it, so Send has to come
    // between two races.
    _turnedOn = false;
    return;
  }
  if (!std::exchange(_turnedOn, true)) {
    _report = {};
    BeginSample();
    _report.serverType = NetworkSettings::Instance().GetServerType();
    _report.online = RaceRole::Current().isConnected;
    _report.operatingSystem = SystemInfo::OperatingSystem();
    _report.processorType = _report.deviceModel = SystemInfo::DeviceModel();
    _report.systemMemorySize = SystemInfo::SystemMemoryMegabytes();
    _report.graphicsDeviceName = Device::Info().renderer;
    _report.revisionVersion = Application::version;
    facts.FillIn(_report);
  }
  _frames++;
  _positions += camera->Object().Position();
  float angle;
  Vec3 axis;
  camera->Object().Rotation().ToAngleAxis(angle, axis);
  _angles += angle;
  _axes += axis;
  _accums[PerformanceReport::WholeFrame].value = Time::RealDelta();
  // A group can report several times in a frame, so value gathers them first: two cameras of 4 and
  // 3 ms count as one frame of 7 ms. Clearing it makes a group that is missing from the next frame
  // count as zero.
  for (MsAccum& accum : _accums) {
    accum.average += accum.value;
    accum.max = std::max(accum.max, accum.value);
    accum.value = 0;
  }
  CollectMemory();
  // With frames of 0.3 s the sum passes 1 at the fourth, 1.2 s, and the average is 0.3 s.
  if (_accums[PerformanceReport::WholeFrame].average > 1) AddSample();
}

void PerformanceReporter::CollectMemory() {
  const struct mallinfo2 heap = mallinfo2();
  // The order is that of the series in memDatasV2, and the last 0 gives the array as many entries
  // as _memory, whose size bounds the loop.
  const size_t now[] = {heap.arena + heap.hblkhd, heap.uordblks, heap.uordblks + heap.hblkhd, heap.arena, 0};
  for (size_t i = 0; i < _memory.size(); i++) _memory[i] = std::max(_memory[i], now[i]);
}

void PerformanceReporter::AddSample() {
  _report.positions.list.push_back(_positions / _frames);
  // The sum of the axes already has the mean direction; dividing it would change only its length.
  _report.rotations.list.push_back(Quat::AngleAxis(_angles / _frames, _axes).EulerAngles());
  for (size_t i = 0; i < _accums.size(); i++) {
    _report.msDatas[i].average.list.push_back(_accums[i].average / _frames);
    _report.msDatas[i].max.list.push_back(_accums[i].max);
  }
  // A shift by 18 divides by 262144 bytes, a quarter of a megabyte: 100 MB are stored as 400. That
  // lets 16 bits reach almost 16 GB.
  for (size_t i = 0; i < _memory.size(); i++)
    _report.memDatasV2[i].list.push_back(static_cast<uint16_t>(_memory[i] >> 18));
  BeginSample();
}

void PerformanceReporter::OnSampleReceived(const std::string& name, GameProfiler::GroupType type,
                                           float seconds) {
  using Type = GameProfiler::GroupType;
  if (!_turnedOn) return;
  PerformanceReport::Work work = PerformanceReport::Other;
  switch (type) {
    case Type::Render:
      work = name == "Postprocessor" ? PerformanceReport::Postprocessor : PerformanceReport::Cameras;
      break;
    case Type::FixedStep:
      if (name != "CarPhysics" && name != "FixedStep") return;  // has no series
      work = name == "CarPhysics" ? PerformanceReport::CarPhysics : PerformanceReport::FixedStep;
      break;
    case Type::Frame: work = PerformanceReport::Frame; break;
    case Type::LateFrame: work = PerformanceReport::LateFrame; break;
    case Type::Physics: work = PerformanceReport::Physics; break;
    case Type::Other: break;
  }
  _accums[work].value += seconds;
}

void PerformanceReporter::Send() {
  if (!_instance) {
    LogInfo("PerformanceReporter: _instance is null ");
    LogInfo("PerformanceReporter: report is disabled");
    return;
  }
  PerformanceReport& report = _instance->_report;
  report.Finish();
  // Finish must come first, since it sets the file name used here. The upload doesn't run as a
  // routine of the component, because StopShowingNotification stops all of those.
  CoroutineStarter::StartCoroutine(
      UploadReport(uploadAddress + "/" + UrlEncoded(report.fileName), report.Serialize()));
  report = {};
  _instance->BeginSample();
  StopShowingNotification();
  _instance->StartRoutine(_instance->ShowNotification());
}

// Pulses between white and pink.
Routine PerformanceReporter::ShowNotification() {
  constexpr double duration = 20;  // seconds
  for (const double end = Time::Now() + duration; Time::Now() < end; co_await NextFrame()) {
    // Swings between 0.5 and 1 about once a second. It scales green and blue while red stays full.
    const float pulse = 0.75f + 0.25f * std::sin(6 * static_cast<float>(Time::Now()));
    _notification.Begin();
    _notification.Text({10, 10, 800, 40}, Format("Performance report sent to {0}", uploadAddress),
                       {1, pulse, pulse, 1});
    _notification.End();
  }
  HideNotification();
}

void PerformanceReporter::HideNotification() {
  _notification.Begin();
  _notification.End();
}

void PerformanceReporter::StopShowingNotification() {
  if (!_instance) return;
  _instance->StopAllRoutines();
  // A stopped routine never reaches its own call of HideNotification, so the panel is emptied
  // here.
  _instance->HideNotification();
}

template struct Registered<PerformanceReporter>;

}  // namespace zr
