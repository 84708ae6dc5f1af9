/*
 * Splits the real time of a frame among named groups and shows the result as bars with buttons.
 * Groups form a stack in which only the innermost one collects time, so nested work is not counted
 * twice. Two helper components with extreme priorities bracket the work of the other components,
 * and camera events bracket rendering. At the end of each frame a coroutine gathers and resets the
 * times, then opens a catch-all group for the next frame. OnFrame draws the gathered entries,
 * unless a listener receives the samples instead.
 */
#include "foundation/dev/game_profiler.h"

#include <algorithm>
#include <chrono>
#include <limits>
#include <utility>

#include "platform/core/format.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/video_player.h"
#include "platform/particles/particle_system.h"

namespace zr {

namespace {

double Seconds() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

constexpr int cameraOrder = std::numeric_limits<int>::max();
constexpr float rowHeight = 30;
constexpr float fullBar = 300;             // pixels,
constexpr float fullBarMilliseconds = 30;  // which stand for these
// The buttons of freeze mode; others follow them.
constexpr std::string_view switchOrder[] = {"video",     "particles", "cars",      "instancing",
                                            "statscene", "water",     "downsample"};

// Registers the switches during static initialisation; the comma expression exists for its calls
// and its value is not used. Switches() holds its list in a function-local static, so the list
// exists whenever the first registration comes.
[[maybe_unused]] const bool hasSwitches = (GameProfiler::AddSwitch<VideoPlayer>("video"),
                                           GameProfiler::AddSwitch<ParticleSystem>("particles"), true);

}  // namespace

// Run before and after all other components, and so enclose their work.
class GameProfilerFirstHandler : public Component {
 public:
  Ref<GameProfiler> profiler;

  void OnStep() override {
    // Closes the physics group of the step before, if several steps run in one frame. The last
    // step's group is closed by OnFrame below.
    profiler->EndPhysics();
    profiler->Begin("FixedStep", GameProfiler::GroupType::FixedStep);
  }
  void OnFrame() override {
    profiler->EndPhysics();
    profiler->Begin("Frame", GameProfiler::GroupType::Frame);
  }
  void OnLateFrame() override { profiler->Begin("LateFrame", GameProfiler::GroupType::LateFrame); }
  static void Describe(FieldTable& table) { table.Priority(std::numeric_limits<int>::min()); }
};

class GameProfilerLastHandler : public Component {
 public:
  Ref<GameProfiler> profiler;

  void OnStep() override {
    profiler->End();
    // Physics has no component callback of its own here, so its group is opened when the last
    // component has finished the step.
    profiler->Begin("Physics", GameProfiler::GroupType::Physics);
    profiler->_isPhysicsOpen = true;
  }
  void OnFrame() override { profiler->End(); }
  void OnLateFrame() override { profiler->End(); }
  static void Describe(FieldTable& table) { table.Priority(std::numeric_limits<int>::max()); }
};

Ref<GameProfiler> GameProfiler::_instance;

void GameProfiler::OnEnabled() {
  if (_instance) {
    LogError("Only 1 instance of GameProfiler is allowed");
    Destroy(Ref<SceneObject>(Object()));
    return;
  }
  _instance = this;
  // With the lowest order before culling and the highest after rendering, the group also encloses
  // the other handlers of these events. The slot in the id keeps two cameras of the same name in
  // separate groups.
  Camera::BeforeCull().Add(this, -cameraOrder, [this](Camera& camera) {
    Begin(camera.Name(), GroupType::Render, Format("{0}#{1}", camera.Name(), camera.Life().slot));
  });
  Camera::AfterRender().Add(this, cameraOrder, [this](Camera&) { End(); });
}

void GameProfiler::OnDisabled() {
  // A rejected second profiler is disabled too, and must not clear the instance or touch the
  // handlers of the first.
  if (_instance != Ref(this)) return;
  _instance = {};
  Camera::BeforeCull().Remove(this);
  Camera::AfterRender().Remove(this);
}

void GameProfiler::OnCreated() {
  if (_instance) return;  // is sent away when it is enabled
  Object().SurviveSceneLoads();
  Object().Add<GameProfilerFirstHandler>().profiler = this;
  Object().Add<GameProfilerLastHandler>().profiler = this;
  StartRoutine(CollectAtEndOfFrames());
}

// Pauses the enclosing group and starts this one. If Frame opens at 0 ms and an inner group runs
// from 4 to 9 ms, then Frame ending at 12 ms gets 4 + 3 = 7 ms and the inner one 5 ms. Each Begin
// needs its End, or later times go to the wrong group.
void GameProfiler::Begin(std::string_view name, GroupType type, std::string_view id) {
  const double now = Seconds();
  if (!_stack.empty()) {
    Group& outer = _groups[_stack.back()];
    outer.time += now - outer.begin;
  }
  if (id.empty()) id = name;
  auto group = std::ranges::find(_groups, id, &Group::id);
  // New groups go to the end, so the indices on the stack stay valid even when the vector
  // reallocates; references to groups would not.
  if (group == _groups.end()) group = _groups.insert(group, {.id = std::string(id)});
  group->name = name;
  group->type = type;
  group->begin = now;
  group->lastFrame = Time::Frame();
  _stack.push_back(static_cast<size_t>(group - _groups.begin()));
}

void GameProfiler::End() {
  if (_stack.empty()) return;
  const double now = Seconds();
  Group& inner = _groups[_stack.back()];
  inner.time += now - inner.begin;
  _stack.pop_back();
  // The enclosing group resumes from now, which leaves out the time just given to the inner one.
  if (!_stack.empty()) _groups[_stack.back()].begin = now;
}

void GameProfiler::EndPhysics() {
  // The flag guards End, which would otherwise close whatever group happens to be innermost.
  if (std::exchange(_isPhysicsOpen, false)) End();
}

Routine GameProfiler::CollectAtEndOfFrames() {
  for (;;) {
    co_await EndOfFrame();
    if (_isOtherOpen) End();
    _entries.clear();
    // Erasing shifts the indices, so it has to wait until no group is open. A group last opened in
    // frame 100 stays through frame 120 and goes in 121; until then it is listed with zero time,
    // which keeps the rows steady.
    if (_stack.empty())
      std::erase_if(_groups, [](const Group& group) { return group.lastFrame + 20 < Time::Frame(); });
    for (Group& group : _groups) {
      // Reading and resetting in one step starts the next frame's sum at zero.
      const auto seconds = static_cast<float>(std::exchange(group.time, 0.0));
      if (onSampleReceived.IsEmpty())
        _entries.push_back({group.name, group.type, seconds});
      else
        onSampleReceived.SafetyInvoke(group.name, group.type, seconds);
    }
    Begin("Other", GroupType::Other);  // takes all time of the next frame that no other group claims
    _isOtherOpen = true;
  }
}

void GameProfiler::OnFrame() {
  // Set again in every frame, so that game code which changes the scale does not end the freeze.
  if (_freezeMode) Time::SetScale(0.001f);
  if (onSampleReceived.IsEmpty()) Draw();
}

void GameProfiler::Freeze() {
  // A second call would store the frozen scale as the one to return to.
  if (_freezeMode) return;
  _timeScaleBeforeFreeze = Time::Scale();
  _freezeMode = true;
}

void GameProfiler::UnFreeze() {
  if (!_freezeMode) return;
  Time::SetScale(_timeScaleBeforeFreeze);
  _freezeMode = false;
}

std::vector<GameProfiler::Switch>& GameProfiler::Switches() {
  static std::vector<Switch> switches;
  return switches;
}

void GameProfiler::AddSwitch(std::string word, std::function<void(bool)> apply, bool on) {
  Switches().push_back({std::move(word), std::move(apply), on});
  // Words missing from switchOrder all get the index past its end, and the stable sort keeps those
  // in order of registration.
  std::ranges::stable_sort(Switches(), {}, [](const Switch& each) {
    return std::ranges::find(switchOrder, each.word) - std::begin(switchOrder);
  });
}

void GameProfiler::Draw() {
  auto row = [](size_t index, float width, float height, float x, float y) {
    return Rect{x + 20, static_cast<float>(index) * rowHeight + y + 20, width, height};
  };
  _panel.Begin();
  for (size_t i = 0; i < _entries.size(); i++) {
    const Entry& entry = _entries[i];
    const float milliseconds = entry.seconds * 1000;
    // A time of 15 ms gives 300 * 15 / 30 = 150 pixels, and from 30 ms on the bar is full.
    const float bar = Clamp(fullBar * milliseconds / fullBarMilliseconds, 0, fullBar);
    Color color{0, 1, 0, 0.5f};
    if (entry.type == GroupType::Render && milliseconds >= 10) color = {0, 0, 1, 0.5f};
    if (entry.type == GroupType::Render && milliseconds >= 20) color = {1, 0, 0, 0.5f};
    _panel.Box(row(i, 800, rowHeight, 0, 0), {0, 0, 0, 0.5f});
    _panel.Box(row(i, fullBar, 20, 300, 5), {1, 1, 1, 0.5f});
    // One that is too short to show has its place all the same, or the buttons would change theirs under the finger.
    _panel.Box(row(i, bar > 10 ? bar : 0, 20, 300, 5), color);
    _panel.Text(row(i, 300, rowHeight, 0, 0), entry.name + ": ", {}, Anchor::MiddleRight);
    _panel.Text(row(i, 200, rowHeight, 600, 0), Format(" {0:0.00} ms", milliseconds));
  }
  if (_panel.Button(row(0, 120, 90, 680, 0), _freezeMode ? "Unfreeze" : "Freeze")) {
    if (_freezeMode)
      UnFreeze();
    else
      Freeze();
  }
  if (_freezeMode)
    for (size_t k = 0; k < Switches().size(); k++) {
      Switch& work = Switches()[k];
      // Seven buttons fit in a line, and a line takes three rows of 30 pixels, the height of a
      // button. Switch 8 therefore sits in the second line at x = 1 * 120 + 20 = 140.
      const Rect area = row(_entries.size() + k / 7 * 3, 120, 90, static_cast<float>(k % 7) * 120, 0);
      if (!_panel.Button(area, work.word + (work.on ? " off" : " on"))) continue;
      // The new state stays after UnFreeze, which restores only the time scale.
      work.on = !work.on;
      work.apply(work.on);
    }
  _panel.End();
}

template struct Registered<GameProfiler>;

}  // namespace zr
