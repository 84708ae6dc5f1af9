#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/content/resources.h"
#include "platform/core/notification.h"
#include "platform/maths/curve.h"

namespace zr {

// A motion: curves over time that write into objects at or below the one that plays it.
class AnimationClip : public Asset {
 public:
  struct Track {
    std::string object;  // path below the player, "" is itself
    // "position", "anchoredPosition", "size", "rotation" (degrees), "scale", each followed by ".x", ".y" or
    // ".z"; "scale" alone, "active", "alpha" of a canvas group or graphic, or "Component.field[.x]" of any
    // number or flag.
    std::string value;
    Curve curve;
    // Added to (scales, alphas: multiplied with) what the object had when playing began.
    bool relative = false;
    static void Describe(FieldTable& table);
  };
  struct Event {
    float time = 0;    // seconds
    std::string name;  // reaches Animator::onEvent
    static void Describe(FieldTable& table);
  };

  static void Describe(FieldTable& table);

  std::string name;
  float length = 0;  // seconds; 0: up to the last key
  bool loop = false;
  bool smooth = false;  // the curves bend through their keys, whatever their tangents
  std::vector<Track> tracks;
  std::vector<Event> events;

  float Length() const;
  void OnRestored() override;
};

// The states of an animator and the ways between them.
class AnimatorController : public Asset {
 public:
  struct Condition {
    enum class Test { Set, NotSet, Greater, Less, Equal, NotEqual };
    std::string parameter;  // a trigger, flag or number
    Test test = Test::Set;
    float value = 0;
    static void Describe(FieldTable& table);
  };
  struct Transition {
    std::string from;  // empty: from any state
    std::string to;
    std::vector<Condition> conditions;
    float exitTime = -1;  // share of the state's clip that has to be played; below 0: at once
    float duration = 0;   // seconds of the blend
    static void Describe(FieldTable& table);
  };
  struct State {
    std::string name;
    std::shared_ptr<AnimationClip> clip;
    float speed = 1;
    std::string speedParameter;  // empty: none
    static void Describe(FieldTable& table);
  };
  // States that run beside the controller's own, which are layer 0. All layers share the parameters, and should move
  // different values.
  struct Layer {
    std::string name;
    std::vector<State> states;
    std::vector<Transition> transitions;
    static void Describe(FieldTable& table);
  };

  static void Describe(FieldTable& table);

  // Parameters that reset themselves once they are used; all others are flags or numbers.
  std::vector<std::string> triggers;
  std::vector<State> states;  // the first state is the initial one
  std::vector<Transition> transitions;
  std::vector<Layer> layers;  // numbered from 1

  // The default controller has no states of its own: every trigger, flag and state name plays the stock clip of that
  // name.
  static std::shared_ptr<AnimatorController> Stock();
  bool stock = false;

  int LayerCount() const { return static_cast<int>(layers.size()) + 1; }
  const std::vector<State>& States(int layer) const;
  const std::vector<Transition>& Transitions(int layer) const;
  const State* Find(std::string_view name, int layer = 0) const;
};

// Generates a clip from a name alone, for templates without hand-made animations: it pops, fades or pulses as the name
// suggests.
std::shared_ptr<AnimationClip> StockClip(std::string_view name);

// Moves its object and what is below it through the states of a controller.
class Animator : public Component {
 public:
  static void Describe(FieldTable& table);
  Animator();
  ~Animator() override;

  std::shared_ptr<AnimatorController> controller;  // null: the stock one
  float speed = 1;
  bool realTime = false;  // keeps running at time scale 0

  void SetTrigger(std::string_view name);
  void ResetTrigger(std::string_view name);
  void SetBool(std::string_view name, bool value);
  void SetInteger(std::string_view name, int value);
  void SetFloat(std::string_view name, float value);
  bool GetBool(std::string_view name) const;
  float GetFloat(std::string_view name) const;

  void Play(std::string_view state, float normalizedTime = 0);  // shows with the next frame, or with Apply
  // Advances by this many seconds and writes the values now.
  void Apply(float seconds = 0);

  int GetLayerIndex(std::string_view name) const;  // -1 when there is none
  const std::string& CurrentState(int layer = 0) const;
  float StateSpeed(int layer = 0) const;  // of the current state
  bool IsInState(std::string_view name) const { return CurrentState() == name; }
  float NormalizedTime(int layer = 0) const;  // of the current state; counts on beyond 1
  std::vector<std::shared_ptr<AnimationClip>> Clips() const;
  float ClipLength(std::string_view clip) const;  // seconds; 0 when there is none of this name

  Notification<std::string> onEvent;
  Notification<std::string> onStateEntered;  // on any layer

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct Run;
  const AnimatorController& Controller() const;
  void EnterFirst();
  void Enter(std::string_view state, float blend, float normalizedTime, int layer = 0);
  bool Holds(const AnimatorController::Transition& transition, int layer) const;
  void ApplyLayer(int layer, float seconds);
  Run& RunOf(int layer) const;
  mutable std::vector<std::unique_ptr<Run>> _runs;  // by layer, each made when it is first needed
  std::map<std::string, float, std::less<>> _parameters;
};

// Plays single clips, or holds one at a time that code sets.
class ClipPlayer : public Component {
 public:
  static void Describe(FieldTable& table);
  ClipPlayer();
  ~ClipPlayer() override;

  std::vector<std::shared_ptr<AnimationClip>> clips;  // the first is the default
  bool playOnEnable = false;
  float speed = 1;        // negative: backwards
  bool realTime = false;  // keeps running at time scale 0

  void Play(std::string_view clip = {});  // nothing without such a clip
  void Stop();
  bool IsPlaying() const { return _playing; }
  std::shared_ptr<AnimationClip> Find(std::string_view clip = {}) const;
  float Length(std::string_view clip = {}) const;  // seconds
  std::shared_ptr<AnimationClip> Current() const;  // the one played or sampled last; null before the first
  float Time() const { return _time; }
  // Samples the clip at that time, whether it is playing or not.
  void SetTime(float seconds, std::string_view clip = {});

  Notification<std::string> onEvent;

  void Advance(float seconds);  // called in every frame while a clip is playing

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct Run;
  void Use(const std::shared_ptr<AnimationClip>& clip);
  std::unique_ptr<Run> _run;
  float _time = 0;
  bool _playing = false;
};

}  // namespace zr
