/*
 * Implements developer windows and tools on top of DevPanel, and a check for objects that outlive
 * their scene. A text window lets its subclass produce a text once per frame and draws it in a
 * draggable box; the subclasses keep their own counters and decide when the text changes. The leak
 * check stands apart from the panels: objects are watched by life id, and the survivors are
 * counted when a scene has been unloaded.
 */
#include "foundation/dev/monitors.h"

#include <algorithm>
#include <chrono>

#include "foundation/time/unbiased_time.h"
#include "platform/core/format.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/input/input.h"
#include "platform/physics/physics.h"
#include "platform/scene/world.h"

namespace zr {

void TextWindow::OnCreated() {
  Object().SurviveSceneLoads();
  _panel.fontSize = 28;
}

void TextWindow::OnFrame() {
  // Dragging comes first, so the box and text are already drawn at the new place in this frame.
  if (allowDrag) _panel.Drag(startRect);
  _panel.Begin();
  _panel.Box(startRect, {0, 0, 0, 0.5f});
  _panel.Text(startRect, Text(), updateColor ? TextColor() : Color{}, Anchor::MiddleCenter);
  _panel.End();
}
void TextWindow::Describe(FieldTable& table) {
  table.Field("startRect", &TextWindow::startRect).Field("allowDrag", &TextWindow::allowDrag);
  table.Field("updateColor", &TextWindow::updateColor);
}

// Gathers frames until frequency seconds have passed and returns the old text meanwhile. With a
// frequency of 2, 120 frames in 2 seconds make 60 per second, a green text and 2 * 1000 / 120 =
// 16.7 ms.
std::string FpsMeter::Text() {
  _accum += Time::RealDelta();
  _frames++;
  if (_accum < frequency) return _text;
  const double perSecond = _frames / _accum;
  _color = perSecond >= 30 ? Color{0, 1, 0, 1} : perSecond > 10 ? Color{1, 0, 0, 1} : Color{1, 1, 0, 1};
  // The inner Format builds the pattern for the outer one: its doubled braces become single, so
  // one decimal gives "{0:F1} ms". The clamp keeps the number of decimals within 0 to 10.
  _text = Format(Format("{{0:F{0}}} ms", std::clamp(nbDecimal, 0, 10)), _accum * 1000 / _frames);
  _accum = 0;
  _frames = 0;
  return _text;
}
void FpsMeter::Describe(FieldTable& table) {
  TextWindow::Describe(table);
  table.Field("frequency", &FpsMeter::frequency).Field("nbDecimal", &FpsMeter::nbDecimal);
}
template struct Registered<FpsMeter>;

// Each call adds the frame's time, so a second call in the same frame would count it twice.
std::string SceneTimer::Text() { return Format("{0:0.0}", _time += Time::Delta()); }
template struct Registered<SceneTimer>;

std::string DeviceTime::Text() {
  if (Time::RealNow() < _nextUpdate) return _text;
  // Counted from now rather than from the missed moment, so a long pause is not followed by a
  // burst of updates.
  _nextUpdate = Time::RealNow() + frequency;
  const std::tm now = ToLocalTime(FromUnixTimeStampSeconds(std::time(nullptr)));
  return _text = Format("{0:00}:{1:00}:{2:00}", now.tm_hour, now.tm_min, now.tm_sec);
}
void DeviceTime::Describe(FieldTable& table) {
  TextWindow::Describe(table);
  table.Field("frequency", &DeviceTime::frequency);
}
template struct Registered<DeviceTime>;

void PhysicsDebugger::OnFrame() {
  _panel.Begin();
  if (_panel.Button({10, 50, 160, 50}, _show ? "HIDE" : "SHOW")) {
    _show = !_show;
    Time::SetScale(_show ? 0.01f : 1);
    // The step shrinks with the scale, so about as many physics steps run per real second as
    // before. It reads the scale just set, so the order of these two calls matters.
    Time::SetStep(Time::defaultStep * Time::Scale());
  }
  if (_show) {
    constexpr float gap = 10;
    const Rect first{10, 120, 400, 40};
    Rect row = first;
    for (Ref<Body> body : World::Current().FindAll<Body>()) {
      if (_panel.Button(row, "Disable: " + body->Name())) body->Object().SetActive(false);
      row.y += row.height + gap;
      // A column that has run past the screen height goes on at the first row's y, 400 + 10 pixels
      // further right.
      if (row.Top() <= static_cast<float>(Screen::Height())) continue;
      row.x += row.width + gap;  // another column
      row.y = first.y;
    }
  }
  _panel.End();
}
template struct Registered<PhysicsDebugger>;

void CpuBoundEmulator::OnFrame() {
  using Clock = std::chrono::steady_clock;
  const Clock::time_point end = Clock::now() + std::chrono::microseconds(ToInt(millisecondsToWait * 1000));
  // Spins instead of sleeping, because a sleeping thread would leave the processor free. With zero
  // or a negative time the end is not ahead and the loop does not run.
  while (Clock::now() < end) {
  }
}
void CpuBoundEmulator::Describe(FieldTable& table) {
  table.Field("millisecondsToWait", &CpuBoundEmulator::millisecondsToWait);
}
template struct Registered<CpuBoundEmulator>;

namespace {

struct WatchedObject {
  // An id does not keep the object alive, so watching cannot itself cause a leak.
  LifeId life;
  std::string label;
};
struct Leaks {
  std::vector<WatchedObject> watched;
  std::vector<std::string> reports;
  std::string lastScene = "Init";
};
Leaks& KnownLeaks() { return WorldState<Leaks>(); }

}  // namespace

void LeakDetector::Watch(const Living& object, std::string label) {
  KnownLeaks().watched.push_back({object.Life(), std::move(label)});
}

// Call this once the old scene's objects are destroyed, as whatever still lives counts as a leak.
// Three survivors labelled "Car" and one labelled "Track" give the scene's name followed by the
// lines "Car 3X" and "Track".
void LeakDetector::AfterUnloaded(std::string_view nextScene) {
  std::vector<std::pair<std::string, int>> counts;  // in the order of first appearance
  for (const WatchedObject& object : KnownLeaks().watched) {
    if (!IsAlive(object.life)) continue;
    auto count = std::ranges::find(counts, object.label, &std::pair<std::string, int>::first);
    if (count == counts.end())
      counts.emplace_back(object.label, 1);
    else
      count->second++;
  }
  // Survivors are forgotten too, so an object is not reported again after later scenes unless it
  // is watched anew.
  KnownLeaks().watched.clear();
  if (!counts.empty()) {
    std::string report = KnownLeaks().lastScene;
    for (const auto& [label, count] : counts) {
      report += "\n\t" + label;
      if (count >= 2) report += Format(" {0}X", count);
    }
    LogWarning("Objects that outlived their scene: {0}", report);
    KnownLeaks().reports.push_back(std::move(report));
  }
  // Changed last, because the report above names the scene that was left.
  KnownLeaks().lastScene = nextScene;
}

const std::vector<std::string>& LeakDetector::Reports() { return KnownLeaks().reports; }

}  // namespace zr
