#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/dev/dev_panel.h"
#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "platform/scene/world.h"

namespace zr {

class Camera;

// Measures how the real time of each frame is spent, and shows it as bars, or hands it to a listener. Add it to any
// object of a scene. Work that should have a bar of its own stands between BeginGroup and EndGroup, which cost one test
// while there is no profiler.
//
// In freeze mode the game nearly stands still, and classes of work can be switched off to see what they cost.
class GameProfiler : public Component {
 public:
  enum class GroupType { Render, FixedStep, Frame, LateFrame, Physics, Other };

  static void BeginGroup(std::string_view name, GroupType type, std::string_view id = {}) {
    if (_instance) _instance->Begin(name, type, id);
  }
  static void EndGroup() {
    if (_instance) _instance->End();
  }

  // The time of each group, without that of groups inside it, at the end of every frame. Nothing is drawn meanwhile.
  Notification<const std::string& /*name*/, GroupType, float /*seconds*/> onSampleReceived;

  void Freeze();
  void UnFreeze();
  // Registers a kind of work that freeze mode can switch off. The layer that does the work calls this once.
  static void AddSwitch(std::string word, std::function<void(bool on)> apply, bool on = true);
  // The same for a kind of component. Those that it has switched off come back.
  template <class T>
  static void AddSwitch(std::string word) {
    AddSwitch(std::move(word), [off = std::vector<Ref<T>>()](bool on) mutable {
      if (!on) off = World::Current().FindAll<T>();
      std::erase_if(off,
                    [on](const Ref<T>& component) { return !component || component->IsEnabled() == on; });
      for (const Ref<T>& component : off) component->SetEnabled(on);
    });
  }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable&) {}

 private:
  friend class GameProfilerFirstHandler;
  friend class GameProfilerLastHandler;

  struct Group {
    std::string id, name;
    GroupType type = GroupType::Other;
    double begin = 0;       // the timestamp at which the group was last opened or resumed
    double time = 0;        // seconds in this frame
    int64_t lastFrame = 0;  // in which it was opened
  };
  struct Entry {
    std::string name;
    GroupType type;
    float seconds;
  };
  struct Switch {
    std::string word;
    std::function<void(bool)> apply;
    bool on;
  };

  void Begin(std::string_view name, GroupType type, std::string_view id = {});
  void End();
  void EndPhysics();  // the physics group stays open until the next step or frame begins
  Routine CollectAtEndOfFrames();
  void Draw();

  static Ref<GameProfiler> _instance;
  static std::vector<Switch>& Switches();

  std::vector<Group> _groups;   // in the order of their first appearance
  std::vector<size_t> _stack;   // open ones, the innermost last
  std::vector<Entry> _entries;  // of the last frame
  bool _isPhysicsOpen = false, _isOtherOpen = false;
  bool _freezeMode = false;
  float _timeScaleBeforeFreeze = 1;
  DevPanel _panel;
};

}  // namespace zr
