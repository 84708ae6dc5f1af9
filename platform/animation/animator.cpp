/*
 * Moves properties of scene objects along the curves of clips, frame by frame. An Animator runs a
 * state machine with one current state per layer; a ClipPlayer plays one clip at a time. Both rest
 * on ClipRun, which binds a clip's tracks to properties at the start and then writes their values
 * for a given time. Enabled components are listed, and RunAnimators steps them: time advances, the
 * picture is written, passed events are reported, and an Animator then looks for a transition.
 * With the stock controller a trigger or changed flag enters its state at once instead.
 */
#include "platform/animation/animator.h"

#include <algorithm>
#include <cmath>

#include "platform/animation/animated_property.h"
#include "platform/animation/stock_clips.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/scene/frame.h"
#include "platform/scene/object_tree.h"
#include "platform/scene/world.h"

namespace zr {

template struct Registered<AnimationClip>;
template struct Registered<AnimatorController>;
template struct Registered<Animator>;
template struct Registered<ClipPlayer>;

void AnimationClip::Track::Describe(FieldTable& table) {
  table.Field("object", &Track::object);
  table.Field("value", &Track::value);
  table.Field("curve", &Track::curve);
  table.Field("relative", &Track::relative);
}

void AnimationClip::Event::Describe(FieldTable& table) {
  table.Field("time", &Event::time);
  table.Field("name", &Event::name);
}

void AnimationClip::Describe(FieldTable& table) {
  table.Field("name", &AnimationClip::name);
  table.Field("length", &AnimationClip::length);
  table.Field("loop", &AnimationClip::loop);
  table.Field("smooth", &AnimationClip::smooth);
  table.Field("tracks", &AnimationClip::tracks);
  table.Field("events", &AnimationClip::events);
}

// Only the time and value of each key go into the smoothing, so tangents stored with the keys are
// replaced.
void AnimationClip::OnRestored() {
  if (!smooth) return;
  for (Track& track : tracks) {
    std::vector<Vec2> points;
    for (const CurveKey& key : track.curve.Keys()) points.push_back({key.time, key.value});
    // Values 0, 1, 3 give the middle key steps of 1 and 2; their product is positive, so it keeps
    // its slope. With 0, 2, 1 the product is -2 and with 0, 1, 1 it is 0, and the key is levelled.
    std::vector<CurveKey> keys = Curve::Smooth(std::move(points)).Keys();
    // A key at which the motion turns round or rests is level, so that the curve doesn't overshoot it.
    for (size_t i = 0; i < keys.size(); ++i)
      if (i == 0 || i + 1 == keys.size() ||
          (keys[i].value - keys[i - 1].value) * (keys[i + 1].value - keys[i].value) <= 0)
        keys[i].inTangent = keys[i].outTangent = 0;
    track.curve.SetKeys(std::move(keys));
  }
}

// A positive `length` wins over the keys. Otherwise the latest last key of all tracks counts,
// which relies on keys being in order of time. Without keys it is 0, so test it before dividing by
// it.
float AnimationClip::Length() const {
  if (length > 0) return length;
  float last = 0;
  for (const Track& track : tracks)
    if (!track.curve.Keys().empty()) last = std::max(last, track.curve.Keys().back().time);
  return last;
}

void AnimatorController::Condition::Describe(FieldTable& table) {
  table.Field("parameter", &Condition::parameter);
  table.Field("test", &Condition::test);
  table.Field("value", &Condition::value);
}

void AnimatorController::Transition::Describe(FieldTable& table) {
  table.Field("from", &Transition::from);
  table.Field("to", &Transition::to);
  table.Field("conditions", &Transition::conditions);
  table.Field("exitTime", &Transition::exitTime);
  table.Field("duration", &Transition::duration);
}

void AnimatorController::State::Describe(FieldTable& table) {
  table.Field("name", &State::name);
  table.Field("clip", &State::clip);
  table.Field("speed", &State::speed);
  table.Field("speedParameter", &State::speedParameter);
}

void AnimatorController::Layer::Describe(FieldTable& table) {
  table.Field("name", &Layer::name).Field("states", &Layer::states).Field("transitions", &Layer::transitions);
}

void AnimatorController::Describe(FieldTable& table) {
  table.Field("triggers", &AnimatorController::triggers);
  table.Field("states", &AnimatorController::states);
  table.Field("transitions", &AnimatorController::transitions);
  table.Field("layers", &AnimatorController::layers);
}

// Layer 0 is the controller's own `states`, and layer n above it is layers[n - 1]. An index beyond
// them makes at() throw.
const std::vector<AnimatorController::State>& AnimatorController::States(int layer) const {
  return layer == 0 ? states : layers.at(static_cast<size_t>(layer - 1)).states;
}

const std::vector<AnimatorController::Transition>& AnimatorController::Transitions(int layer) const {
  return layer == 0 ? transitions : layers.at(static_cast<size_t>(layer - 1)).transitions;
}

const AnimatorController::State* AnimatorController::Find(std::string_view name, int layer) const {
  const auto found = std::ranges::find(States(layer), name, &State::name);
  return found == States(layer).end() ? nullptr : &*found;
}

namespace {

std::vector<Ref<Animator>> enabledAnimators;
std::vector<Ref<ClipPlayer>> enabledPlayers;

// Plays one clip on one object: what it writes to, and what stood there before.
class ClipRun {
 public:
  struct Bound {
    AnimatedProperty property;
    // Points into the clip that ClipRun holds. The shared pointer keeps it alive, but the clip's
    // tracks mustn't be added or removed while it is bound.
    const AnimationClip::Track* track;
    float base;  // for relative tracks
    float from;  // when the blend began
  };

  // The values found now become both base and blend start, so whatever an earlier clip moved has
  // to be put back before this call if it mustn't count as the base.
  void Start(SceneObject& root, std::shared_ptr<AnimationClip> clip) {
    _clip = std::move(clip);
    _bound.clear();
    if (!_clip) return;
    for (const AnimationClip::Track& track : _clip->tracks) {
      AnimatedProperty property = AnimatedProperty::Find(root, track.object, track.value);
      if (!property) {
        if (!_clip->path.empty())
          LogWarning("Clip '{0}': '{1}' has no '{2}'", _clip->name, root.name + "/" + track.object,
                     track.value);
        continue;
      }
      float now = property.Get();
      _bound.push_back({std::move(property), &track, now, now});
    }
  }

  // At blend 0 the picture is the one from which the blend began, at 1 the clip's own. A relative
  // track with base 2 and curve value 1.5 gives 3 for a scale, which multiplies, and 3.5 for a
  // position, which adds.
  void Show(float time, float blend = 1) {
    for (Bound& bound : _bound) {
      float value = bound.track->curve.Evaluate(time);
      if (bound.track->relative)
        value = bound.property.Multiplies() ? bound.base * value : bound.base + value;
      // Angles blend the shorter way round.
      const float from = bound.property.IsAngle() ? value + DeltaAngle(value, bound.from) : bound.from;
      // An angle that blends from 10 to 350 starts at 350 + 20 = 370, so halfway it stands at 360
      // and not at 180.
      bound.property.Set(blend >= 1 ? value : Lerp(from, value, blend));
    }
  }

  const std::shared_ptr<AnimationClip>& Clip() const { return _clip; }
  std::vector<Bound>& Values() { return _bound; }

 private:
  std::shared_ptr<AnimationClip> _clip;
  std::vector<Bound> _bound;
};

// The events that lie in (from, to], over all rounds of a loop.
std::vector<std::string> EventsBetween(const AnimationClip& clip, float from, float to) {
  std::vector<std::string> names;
  float length = clip.Length();
  const bool repeats = clip.loop && length > 0;
  for (const AnimationClip::Event& event : clip.events) {
    // Skips rounds that lie before `from`. With length 2, an event at 0.5 and a step from 3.9 to
    // 4.6, floor(3.4 / 2) = 1 makes 2.5 the first try, which is too early; 4.5 is reported and 6.5
    // ends the loop.
    float rounds = repeats ? std::max(std::floor((from - event.time) / length), 0.0f) : 0;  // over before
    for (float time = event.time + rounds * length; time <= to; time += length) {
      // `from` is excluded because the step before has reported it. Time 0 has no step before it,
      // so it is let in when play begins there.
      if (time > from || (from == 0 && time == 0)) names.push_back(event.name);
      if (!repeats) break;
    }
  }
  return names;
}

float TimeIn(const AnimationClip& clip, float time) {
  float length = clip.Length();
  return clip.loop && length > 0 ? Repeat(time, length) : Clamp(time, 0, length);
}

}  // namespace

struct Animator::Run {
  std::string state;
  ClipRun clip;
  float time = 0;  // seconds
  float speed = 1;
  float blend = 0, blended = 0;                              // seconds
  std::vector<std::pair<AnimatedProperty, float>> defaults;  // what states left behind goes back to
};

Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::Describe(FieldTable& table) {
  table.Field("controller", &Animator::controller);
  table.Field("speed", &Animator::speed);
  table.Field("realTime", &Animator::realTime);
}

const AnimatorController& Animator::Controller() const {
  static const std::shared_ptr<AnimatorController> stock = AnimatorController::Stock();
  return controller ? *controller : *stock;
}

// With a controller of its own, the trigger is stored as a parameter of value 1 and waits until a
// transition that tests it is taken or ResetTrigger clears it.
void Animator::SetTrigger(std::string_view name) {
  if (Controller().stock) return Enter(name, 0, 0);
  _parameters.insert_or_assign(std::string(name), 1.0f);
}

void Animator::ResetTrigger(std::string_view name) { SetFloat(name, 0); }

// The old value is read before the new one is stored: under the stock controller, setting the same
// flag again mustn't restart its clip.
void Animator::SetBool(std::string_view name, bool value) {
  bool changes = GetBool(name) != value;
  SetFloat(name, value ? 1 : 0);
  // Without states of its own, a flag that is set is a state.
  if (Controller().stock && changes) Enter(value ? name : "Idle", 0, 0);
}

void Animator::SetInteger(std::string_view name, int value) { SetFloat(name, static_cast<float>(value)); }
void Animator::SetFloat(std::string_view name, float value) {
  _parameters.insert_or_assign(std::string(name), value);
}
bool Animator::GetBool(std::string_view name) const { return GetFloat(name) != 0; }

float Animator::GetFloat(std::string_view name) const {
  auto found = _parameters.find(name);
  return found == _parameters.end() ? 0 : found->second;
}

void Animator::Play(std::string_view state, float normalizedTime) { Enter(state, 0, normalizedTime); }

// Makes missing runs on demand, even for const methods. They are held by pointer so that a Run&
// stays valid while the vector grows.
Animator::Run& Animator::RunOf(int layer) const {
  while (std::ssize(_runs) <= layer) _runs.push_back(std::make_unique<Run>());
  return *_runs.at(static_cast<size_t>(layer));
}

int Animator::GetLayerIndex(std::string_view name) const {
  const auto& layers = Controller().layers;
  const auto found = std::ranges::find(layers, name, &AnimatorController::Layer::name);
  return found == layers.end() ? -1 : static_cast<int>(found - layers.begin()) + 1;
}

const std::string& Animator::CurrentState(int layer) const { return RunOf(layer).state; }

float Animator::StateSpeed(int layer) const {
  const Run& run = RunOf(layer);
  const AnimatorController::State* state = Controller().Find(run.state, layer);
  return run.speed * (state && !state->speedParameter.empty() ? GetFloat(state->speedParameter) : 1);
}

// Not wrapped: after two and a half rounds of a loop it is 2.5. Without a clip, or with one of
// length 0, it is 1, so exit times up to 1 don't hold such a state back.
float Animator::NormalizedTime(int layer) const {
  const Run& run = RunOf(layer);
  float length = run.clip.Clip() ? run.clip.Clip()->Length() : 0;
  return length > 0 ? run.time / length : 1;
}

std::vector<std::shared_ptr<AnimationClip>> Animator::Clips() const {
  std::vector<std::shared_ptr<AnimationClip>> clips;
  for (int layer = 0; layer < Controller().LayerCount(); ++layer)
    for (const AnimatorController::State& state : Controller().States(layer))
      if (state.clip && std::find(clips.begin(), clips.end(), state.clip) == clips.end())
        clips.push_back(state.clip);
  return clips;
}

float Animator::ClipLength(std::string_view clip) const {
  if (Controller().stock) return StockClip(clip)->Length();
  for (const auto& candidate : Clips())
    if (candidate->name == clip) return candidate->Length();
  return 0;
}

void Animator::OnDisabled() { std::erase(enabledAnimators, Ref<Animator>(this)); }

// Layers that already have a state keep it, so an animator that is switched off and on again goes
// on where it was.
void Animator::OnEnabled() {
  enabledAnimators.push_back(this);
  EnterFirst();
}

// On each layer that has no state yet.
void Animator::EnterFirst() {
  for (int layer = 0; layer < Controller().LayerCount(); ++layer) {
    const auto& states = Controller().States(layer);
    if (RunOf(layer).state.empty())
      Enter(Controller().stock ? "Idle" : states.empty() ? "" : states.front().name, 0, 0, layer);
  }
}

// The order matters: put the old picture back, bind the new clip, correct its bases, show it, then
// tell the listeners. With a controller of its own, an unknown name leaves the running state
// untouched.
void Animator::Enter(std::string_view name, float blend, float normalizedTime, int layer) {
  Run& run = RunOf(layer);
  const AnimatorController& states = Controller();
  const AnimatorController::State* state = states.Find(name, layer);
  if (!state && !states.stock) {
    if (!name.empty()) LogWarning("Animator '{0}' has no state '{1}'", Object().name, name);
    return;
  }
  // Everything that was moved goes back first, so that each state starts from the same picture.
  if (blend <= 0)
    for (auto& [property, value] : run.defaults) property.Set(value);
  run.state = name;
  run.clip.Start(Object(), state ? state->clip : StockClip(name));
  run.speed = state ? state->speed : 1;
  run.blend = blend;
  run.blended = 0;
  // With a blend nothing was put back, so the values just read may be in mid-motion. If a
  // property's remembered default is 0 and it now stands at 40, its base becomes 0 while `from`
  // stays 40, where the blend starts.
  for (ClipRun::Bound& bound : run.clip.Values()) {
    auto known = std::find_if(run.defaults.begin(), run.defaults.end(),
                              [&](auto& entry) { return entry.first == bound.property; });
    if (known == run.defaults.end())
      run.defaults.emplace_back(bound.property, bound.base);
    else
      bound.base = known->second;
  }
  const auto& clip = run.clip.Clip();
  run.time = clip ? normalizedTime * clip->Length() : 0;
  if (clip) run.clip.Show(TimeIn(*clip, run.time), blend > 0 ? 0 : 1);
  onStateEntered.SafetyInvoke(run.state);
}

// An empty `from` fits any state but the target, which would otherwise restart at each step while
// the conditions hold. A negative `exitTime` means no waiting. All conditions must be met, and an
// empty list counts as met.
bool Animator::Holds(const AnimatorController::Transition& transition, int layer) const {
  const Run& run = RunOf(layer);
  if (!transition.from.empty() && transition.from != run.state) return false;
  if (transition.from.empty() && transition.to == run.state) return false;
  if (transition.exitTime >= 0 && NormalizedTime(layer) < transition.exitTime) return false;
  using Test = AnimatorController::Condition::Test;
  for (const AnimatorController::Condition& condition : transition.conditions) {
    float value = GetFloat(condition.parameter);
    bool holds = condition.test == Test::Set       ? value != 0
                 : condition.test == Test::NotSet  ? value == 0
                 : condition.test == Test::Greater ? value > condition.value
                 : condition.test == Test::Less    ? value < condition.value
                 : condition.test == Test::Equal   ? value == condition.value
                                                   : value != condition.value;
    if (!holds) return false;
  }
  return true;
}

void Animator::Apply(float seconds) {
  EnterFirst();
  for (int layer = 0; layer < Controller().LayerCount(); ++layer) ApplyLayer(layer, seconds);
}

void Animator::ApplyLayer(int layer, float seconds) {
  Run& run = RunOf(layer);
  // A copy of the pointer, because an event listener may enter another state while this clip is
  // still needed below.
  const std::shared_ptr<AnimationClip> clip = run.clip.Clip();
  if (clip) {
    float from = run.time;
    run.time += seconds * speed * StateSpeed(layer);
    run.blended += seconds;
    run.clip.Show(TimeIn(*clip, run.time), run.blend > 0 ? run.blended / run.blend : 1);
    // A step of 0 seconds reports nothing; otherwise an event at time 0 would come again in each
    // frame of a pause.
    if (seconds > 0)
      for (const std::string& event : EventsBetween(*clip, from, run.time)) onEvent.SafetyInvoke(event);
  }
  const AnimatorController& states = Controller();
  if (states.stock) {
    if (clip && !clip->loop && run.time >= clip->Length() && !IsLastingStockState(run.state))
      Enter("Idle", 0, 0);
    return;
  }
  // The first transition that holds wins, at most one per layer and step. Only parameters listed
  // in `triggers` are cleared, and before Enter, so that a listener told of the new state can set
  // them again.
  for (const AnimatorController::Transition& transition : states.Transitions(layer)) {
    if (!Holds(transition, layer)) continue;
    for (const AnimatorController::Condition& condition : transition.conditions)
      if (std::find(states.triggers.begin(), states.triggers.end(), condition.parameter) !=
          states.triggers.end())
        ResetTrigger(condition.parameter);
    Enter(transition.to, transition.duration, 0, layer);
    break;
  }
}

// ---------------------------------------------------------------------------------------------------------------------

struct ClipPlayer::Run {
  ClipRun clip;
};

ClipPlayer::ClipPlayer() : _run(std::make_unique<Run>()) {}
ClipPlayer::~ClipPlayer() = default;

void ClipPlayer::Describe(FieldTable& table) {
  table.Field("clips", &ClipPlayer::clips);
  table.Field("playOnEnable", &ClipPlayer::playOnEnable);
  table.Field("realTime", &ClipPlayer::realTime);
  table.Field("speed", &ClipPlayer::speed);
}

// An empty name takes the first clip there is. Stock clips serve only a player whose list is
// empty; an unknown name in a filled list gives null.
std::shared_ptr<AnimationClip> ClipPlayer::Find(std::string_view clip) const {
  for (const auto& candidate : clips)
    if (candidate && (clip.empty() || candidate->name == clip)) return candidate;
  return clips.empty() ? StockClip(clip.empty() ? "show" : clip) : nullptr;
}

float ClipPlayer::Length(std::string_view clip) const {
  std::shared_ptr<AnimationClip> found = Find(clip);
  return found ? found->Length() : 0;
}

std::shared_ptr<AnimationClip> ClipPlayer::Current() const { return _run->clip.Clip(); }

// The same clip isn't bound again, since that would take the moved values as the new base: a
// relative track that adds 10 would climb by 10 with each replay.
void ClipPlayer::Use(const std::shared_ptr<AnimationClip>& clip) {
  if (_run->clip.Clip() != clip) _run->clip.Start(Object(), clip);
}

void ClipPlayer::Play(std::string_view name) {
  std::shared_ptr<AnimationClip> clip = Find(name);
  if (!clip) return;
  Use(clip);
  _playing = true;
  _time = speed < 0 ? clip->Length() : 0;
  // Shown without TimeIn: a loop played backwards starts at its full length, which wrapping would
  // turn into 0.
  _run->clip.Show(_time);
}

void ClipPlayer::Stop() { _playing = false; }

void ClipPlayer::SetTime(float seconds, std::string_view name) {
  std::shared_ptr<AnimationClip> clip = name.empty() && _run->clip.Clip() ? _run->clip.Clip() : Find(name);
  if (!clip) return;
  Use(clip);
  _time = seconds;
  _run->clip.Show(TimeIn(*clip, _time));
}

void ClipPlayer::OnDisabled() { std::erase(enabledPlayers, Ref<ClipPlayer>(this)); }

void ClipPlayer::OnEnabled() {
  enabledPlayers.push_back(this);
  if (playOnEnable) Play();
}

void ClipPlayer::Advance(float seconds) {
  const std::shared_ptr<AnimationClip> clip = _run->clip.Clip();
  if (!_playing || !clip) return;
  float from = _time;
  _time += seconds * speed;
  _run->clip.Show(TimeIn(*clip, _time));
  bool over = !clip->loop && (speed < 0 ? _time <= 0 : _time >= clip->Length());
  // Cleared before the events go out, so that a listener can call Play again without the new run
  // being stopped here.
  if (over) _playing = false;
  for (const std::string& event : EventsBetween(*clip, from, _time)) onEvent.SafetyInvoke(event);
}

// ---------------------------------------------------------------------------------------------------------------------

namespace {

// An exception stays with the component that caused it: it is logged, and the others still get
// their step.
template <class Step>
void Guard(const Component& component, Step step) {
  try {
    step();
  } catch (...) {
    LogHookError(component, "animation");
  }
}

// Players are copied after the animators have run, so a player that an animator's step switches on
// moves in the same frame. Each reference is tested right before its turn, as an earlier step may
// have ended or disabled it.
void RunAnimators(World&) {
  // Copies: what plays may switch others on and off. They keep their memory from frame to frame.
  static std::vector<Ref<Animator>> animators;
  static std::vector<Ref<ClipPlayer>> players;
  animators = enabledAnimators;
  for (const Ref<Animator>& animator : animators)
    if (animator && animator->IsActiveAndEnabled())
      Guard(*animator, [&] { animator->Apply(animator->realTime ? Time::RealDelta() : Time::Delta()); });
  players = enabledPlayers;
  for (const Ref<ClipPlayer>& player : players)
    if (player && player->IsActiveAndEnabled())
      Guard(*player, [&] { player->Advance(player->realTime ? Time::RealDelta() : Time::Delta()); });
}

[[maybe_unused]] const bool animatorsJoined = JoinFrame(FramePhase::Animators, &RunAnimators);

}  // namespace

}  // namespace zr
