/*
 * Turns events posted on scene objects into layered voices, and reshapes those voices each frame
 * from parameters, switches and buses. Loaded banks are indexed by lower-case name, and a play
 * event adds an instance of the sound it finds there. Once a frame Update computes the bus levels
 * and then advances the instances: it moves their fades, works out the level of each layer, starts
 * the voices on the first pass and removes what is over. Stop and pause requests set a state that
 * the next update acts on. Everything is kept in one EngineState, which refuses events until
 * Initialize has given it a project.
 */
#include "platform/sound/audio_engine.h"

#include <algorithm>
#include <cctype>
#include <map>
#include <ranges>
#include <set>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/maths/random.h"
#include "platform/scene/frame.h"
#include "platform/sound/sound.h"
#include "platform/sound/sound_bank.h"

namespace zr {
namespace {

constexpr float shortestFade = 0.03f;     // seconds; an abrupt stop would click
constexpr float dopplerSmoothing = 0.1f;  // seconds

// A few values by name. Setting one that exists allocates nothing.
template <class Value>
class NamedValues {
 public:
  // The pointer holds until Set adds a name, which may move the entries. Null tells an unset value
  // from one set to 0.
  const Value* Find(std::string_view name) const {
    const auto found = std::ranges::find(_entries, name, &Entry::first);
    return found == _entries.end() ? nullptr : &found->second;
  }
  void Set(std::string_view name, const auto& value) {
    const auto found = std::ranges::find(_entries, name, &Entry::first);
    if (found == _entries.end())
      _entries.emplace_back(name, value);
    else
      found->second = value;
  }

 private:
  using Entry = std::pair<std::string, Value>;
  std::vector<Entry> _entries;
};

// Made by the first SetParameter or SetSwitch on the object; one that merely plays sounds has
// none.
struct Emitter {
  Ref<SceneObject> object;
  NamedValues<float> parameters;
  NamedValues<std::string> switches;
};

struct Level {
  float volume = 1, pitch = 1;
};

struct LayerVoice {
  const SoundLayer* layer;
  Voice voice;
  Level level;
};

struct NamedSound {
  std::shared_ptr<SoundBank> bank;  // owns the definition
  const SoundDefinition* definition;
  // The same definition can be listed under plain and placed names, so it is the name that decides
  // whether the sound has a position.
  bool isPlaced;
};

struct EventInstance {
  enum class State { Playing, Paused, Stopping };

  PlayingId id;
  std::string name;
  NamedSound sound;
  Ref<SceneObject> object;
  Vec3 position;
  AudioEngine::EndCallback onEnd;
  std::vector<LayerVoice> voices;
  NamedValues<float> parameters;
  State state = State::Playing;
  bool hasStarted = false;
  float fade = 1, fadeOut = 0;  // 0..1, and the seconds in which it falls
  float detune = 1, doppler = 1;

  bool IsLoop() const {
    return std::ranges::any_of(voices, [](const LayerVoice& voice) { return voice.layer->loop; });
  }
  // Stopping is final: later requests neither revive the instance nor change the length of its
  // fade. The minimum also keeps Advance from dividing by 0. The seconds are those of a full fade:
  // with 2 s and `fade` at 0.5, silence comes after 1 s.
  void Leave(State next, float seconds) {
    if (state != State::Stopping) state = next, fadeOut = std::max(seconds, shortestFade);
  }
  // A one-shot gets the shortest fade here, whereas a stop event calls Leave itself and applies
  // the definition's fade to both kinds.
  void Stop() { Leave(State::Stopping, IsLoop() ? sound.definition->fadeOut : 0); }
};

// Indexing and lookup both go through this, so case doesn't matter. The cast is needed because
// std::tolower is undefined for negative values, which a plain char can have.
std::string EventKey(std::string_view name) {
  std::string key(name);
  for (char& c : key) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  return key;
}

struct EngineState {
  std::shared_ptr<SoundProject> project;  // null until the engine is initialised
  std::function<std::string()> platformName;
  std::map<std::string, std::shared_ptr<SoundBank>> banks;
  std::map<std::string, NamedSound, std::less<>> events, triggers;  // of all banks, by key
  std::set<std::string, std::less<>> reported;                      // names without a sound
  NamedValues<float> globals;
  NamedValues<Level> buses;
  std::vector<Emitter> emitters;
  std::vector<EventInstance> instances;
  PlayingId lastId = 0;
  Random random{1};  // its own, so that sounds don't disturb the game's random sequence

  EventInstance* Find(PlayingId id) {
    const auto found = std::ranges::find(instances, id, &EventInstance::id);
    return found == instances.end() ? nullptr : &*found;
  }

  Emitter* FindEmitter(const Ref<SceneObject>& object) {
    const auto found = std::ranges::find(emitters, object.Life(), [](auto& e) { return e.object.Life(); });
    return found == emitters.end() ? nullptr : &*found;
  }

  Emitter& EmitterOf(SceneObject& object) {
    Emitter* known = FindEmitter(object);
    return known ? *known : emitters.emplace_back(Emitter{object});
  }

  // A 0 that was set on the instance still hides a 5 on the object. A name set nowhere reads as 0.
  float Parameter(std::string_view name, const EventInstance* instance, const Emitter* emitter) const {
    const float* value = instance ? instance->parameters.Find(name) : nullptr;
    if (!value && emitter) value = emitter->parameters.Find(name);
    if (!value) value = globals.Find(name);
    return value ? *value : 0;
  }

  // Curves multiply: 0.5 and 0.8 give 0.4, and no curves give 1. Buses pass no instance or
  // emitter, so they follow global parameters alone.
  float Factor(const std::vector<ParameterCurve>& curves, const EventInstance* instance = nullptr,
               const Emitter* emitter = nullptr) const {
    float factor = 1;
    for (const ParameterCurve& by : curves)
      factor *= by.curve.Evaluate(Parameter(by.parameter, instance, emitter));
    return factor;
  }

  Level BusLevel(std::string_view name) const {
    const Level* level = buses.Find(name);
    return level ? *level : Level();
  }

  // Rebuilds everything, since a bank that goes may have hidden a name of another. Banks are
  // visited in the order of their names and a later one replaces an equal event: of banks a and b,
  // b wins.
  void IndexBanks() {
    events.clear(), triggers.clear();
    for (const auto& [bankName, bank] : banks)
      for (const SoundDefinition& sound : bank->events) {
        for (const std::string& name : sound.names) events[EventKey(name)] = {bank, &sound, false};
        for (const std::string& name : sound.placedNames) events[EventKey(name)] = {bank, &sound, true};
        for (const std::string& name : sound.triggers) triggers[EventKey(name)] = {bank, &sound, false};
      }
  }

  PlayingId Start(std::string name, const NamedSound& sound, SceneObject& object,
                  AudioEngine::EndCallback onEnd) {
    const SoundDefinition& definition = *sound.definition;
    EventInstance& instance = instances.emplace_back(
        EventInstance{++lastId, std::move(name), sound, object, object.Position(), std::move(onEnd)});
    instance.fade = definition.fadeIn > 0 ? 0 : 1;
    instance.detune = 1 + random.Range(-definition.pitchSpread, definition.pitchSpread);
    // The definition is itself a layer. Layers without sounds are left out because StartVoice
    // picks from the list without checking its size. An instance left with no voices ends at its
    // first update, and its callback still runs.
    if (!definition.sounds.empty()) instance.voices.push_back({&definition});
    for (const SoundLayer& layer : definition.layers)
      if (!layer.sounds.empty()) instance.voices.push_back({&layer});
    return instance.id;
  }

  void StartVoice(const EventInstance& instance, LayerVoice& voice) {
    const SoundLayer& layer = *voice.layer;
    const auto& data =
        layer.sounds[static_cast<size_t>(random.Range(0, static_cast<int>(layer.sounds.size())))];
    // Equal loops that started in step, such as the engines on the grid, would sound like one loud one.
    const bool startsAnywhere = data && layer.loop && !data->IsStreamed();
    // Such a loop begins somewhere in its first half: between 0 and 4 s for one of 8 s. Advance
    // must have filled `voice.level` before, or the voice would start at the default level.
    voice.voice = Sounds::Play(data, {.volume = voice.level.volume,
                                      .pitch = voice.level.pitch,
                                      .loop = layer.loop,
                                      .positional = instance.sound.isPlaced,
                                      .position = instance.position,
                                      .range = instance.sound.definition->range,
                                      .start = startsAnywhere ? random.Range(0.0f, data->Seconds() / 2) : 0});
  }

  // Returns whether the instance goes on.
  bool Advance(EventInstance& instance, float seconds) {
    using State = EventInstance::State;
    const SoundDefinition& definition = *instance.sound.definition;
    // Without its object, a one-shot plays on at the last known position, while a loop is stopped.
    // Repeating that stop each frame has no effect.
    if (instance.object)
      instance.position = instance.object->Position();
    else if (instance.IsLoop())
      instance.Stop();
    // Tested before the fade moves, so the pass that reaches 0 still hands silence to the voices
    // and the next one ends them. At 60 frames a second the shortest fade goes 1, 0.44, 0, and the
    // third pass returns false. An instance stopped before its first pass makes no sound.
    if (instance.state == State::Stopping && (!instance.hasStarted || instance.fade == 0)) return false;
    // The first step of a fade-in comes before the voices start: with 0.5 s at 60 frames a second
    // they begin at about 0.03. A resumed sound rises from wherever its fade stands.
    instance.fade = instance.state == State::Playing
                        ? MoveTowards(instance.fade, 1, seconds / std::max(definition.fadeIn, shortestFade))
                        : MoveTowards(instance.fade, 0, seconds / instance.fadeOut);

    const Emitter* emitter = FindEmitter(instance.object);
    // Goes part of the remaining way, about a sixth at 60 frames a second, so a jump in the
    // parameter doesn't jump the pitch.
    if (instance.sound.isPlaced && !definition.doppler.empty())
      instance.doppler = Lerp(instance.doppler, Parameter(definition.doppler, &instance, emitter),
                              seconds / dopplerSmoothing);
    const Level bus = BusLevel(definition.bus);
    bool isAlive = false;
    for (LayerVoice& voice : instance.voices) {
      const SoundLayer& layer = *voice.layer;
      // A layer whose switch doesn't match plays at volume 0 instead of being left out, so it can
      // come in when the switch changes.
      const std::string* switched = emitter ? emitter->switches.Find(layer.switchGroup) : nullptr;
      const bool isOn = layer.switchGroup.empty() || (switched && *switched == layer.switchValue);
      voice.level = {
          isOn ? bus.volume * instance.fade * layer.volume * Factor(layer.volumeBy, &instance, emitter) : 0,
          bus.pitch * instance.detune * instance.doppler * layer.pitch *
              Factor(layer.pitchBy, &instance, emitter)};
      if (!instance.hasStarted) StartVoice(instance, voice);
      Sounds::SetVolume(voice.voice, voice.level.volume);
      Sounds::SetPitch(voice.voice, voice.level.pitch);
      Sounds::SetPosition(voice.voice, instance.position);
      Sounds::SetPaused(voice.voice, instance.state == State::Paused && instance.fade == 0);
      isAlive |= Sounds::IsPlaying(voice.voice);
    }
    instance.hasStarted = true;
    return isAlive;
  }

  // A callback may post or stop other sounds, so each instance leaves the list before its callback runs.
  void EndIf(const std::function<bool(EventInstance&)>& isOver) {
    // Goes by index because a callback may post a sound and so reallocate the list. After an erase
    // the index stays, as the next instance has moved into that slot. Instances that callbacks add
    // are visited in the same pass.
    for (size_t i = 0; i < instances.size();) {
      if (!isOver(instances[i])) {
        i++;
        continue;
      }
      const EventInstance ended = std::move(instances[i]);
      instances.erase(instances.begin() + static_cast<std::ptrdiff_t>(i));
      for (const LayerVoice& voice : ended.voices) Sounds::Stop(voice.voice);
      if (ended.onEnd) ended.onEnd();
    }
  }

  void Update() {
    // Takes the parent's level as it stands, so a parent must be listed before its children to
    // count in the same frame. A parent at 0.5 and a bus at 0.8 give 0.4; an unknown parent counts
    // as 1.
    for (const SoundBus& bus : project->buses) {
      const Level parent = BusLevel(bus.parent);
      buses.Set(bus.name,
                Level{parent.volume * bus.volume * Factor(bus.volumeBy), parent.pitch * Factor(bus.pitchBy)});
    }
    EndIf([this](EventInstance& instance) { return !Advance(instance, Time::RealDelta()); });
    std::erase_if(emitters, [](const Emitter& emitter) { return !emitter.object; });
  }
};

EngineState& Engine() { return WorldState<EngineState>(); }

// The constant exists for its initialiser, which joins the frame at program start. Update
// dereferences the project, hence the check.
const bool playsEvents = JoinFrame(FramePhase::Layout, [](World&) {
  if (AudioEngine::IsInitialized()) Engine().Update();
});
const bool endsEvents = JoinFrame(FramePhase::WorldEnd, [](World&) { AudioEngine::Terminate(); });

}  // namespace

void AudioEngine::Initialize(std::shared_ptr<SoundProject> project,
                             std::function<std::string()> platformName) {
  EngineState& engine = Engine();
  engine.project = std::move(project);
  engine.platformName = std::move(platformName);
  if (engine.project)
    for (const SoundParameter& parameter : engine.project->defaults)
      engine.globals.Set(parameter.name, parameter.value);
}

bool AudioEngine::IsInitialized() { return Engine().project != nullptr; }

void AudioEngine::Terminate() {
  EngineState& engine = Engine();
  // Comes before the callbacks, so that PostEvent refuses them. A callback that posts again would
  // otherwise keep EndIf going without end.
  engine.project = nullptr;
  engine.EndIf([](EventInstance&) { return true; });
  engine = {};
}

AudioResult AudioEngine::LoadBank(const std::string& name) {
  if (!IsInitialized()) return AudioResult::NotInitialized;
  EngineState& engine = Engine();
  auto bank = Resources::Load<SoundBank>(Format("sounds/banks/{0}/{1}", engine.platformName(), name));
  if (!bank) return AudioResult::NotFound;
  engine.banks[name] = std::move(bank);
  engine.IndexBanks();
  return AudioResult::Success;
}

AudioResult AudioEngine::UnloadBank(const std::string& name) {
  EngineState& engine = Engine();
  const auto unloaded = engine.banks.extract(name);
  if (!unloaded) return AudioResult::NotFound;
  // Must precede EndIf: a callback that posts the same event could otherwise start it from this
  // bank again, to be ended and called back in turn.
  engine.IndexBanks();
  engine.EndIf([&](EventInstance& instance) { return instance.sound.bank == unloaded.mapped(); });
  return AudioResult::Success;
}

std::vector<std::string> AudioEngine::LoadedBanks() {
  const auto names = std::views::keys(Engine().banks);
  return {names.begin(), names.end()};
}

PlayingId AudioEngine::PostEvent(std::string_view event, Ref<SceneObject> object, EndCallback onEnd) {
  using State = EventInstance::State;
  if (!IsInitialized() || !object) return 0;
  EngineState& engine = Engine();
  const std::string key = EventKey(event);
  // Splits after the first underscore: "Play_Engine_Start" gives "play_" and "engine_start".
  // Without an underscore, npos + 1 wraps to 0, so the action is empty and the event is refused.
  const std::string_view action = std::string_view(key).substr(0, key.find('_') + 1);
  const auto found = engine.events.find(std::string_view(key).substr(action.size()));
  const bool isKnownAction =
      action == "play_" || action == "stop_" || action == "pause_" || action == "resume_";
  if (found == engine.events.end() || !isKnownAction) {
    if (engine.reported.insert(key).second) LogWarning("No loaded sound bank has the event {0}", event);
    return 0;
  }
  if (action == "play_") return engine.Start(found->first, found->second, *object, std::move(onEnd));
  const State next = action == "stop_"    ? State::Stopping
                     : action == "pause_" ? State::Paused
                                          : State::Playing;
  for (EventInstance& instance : engine.instances)
    if (instance.object == object && instance.name == found->first)
      instance.Leave(next, instance.sound.definition->fadeOut);
  // This id belongs to no instance. It says that the event was accepted, even if nothing matched,
  // and `onEnd` is not kept.
  return ++engine.lastId;
}

AudioResult AudioEngine::PostTrigger(std::string_view trigger, Ref<SceneObject> object) {
  if (!IsInitialized()) return AudioResult::NotInitialized;
  if (!object) return AudioResult::InvalidParameter;
  const auto found = Engine().triggers.find(EventKey(trigger));
  if (found == Engine().triggers.end()) return AudioResult::NotFound;
  Engine().Start(found->first, found->second, *object, {});
  return AudioResult::Success;
}

void AudioEngine::StopPlayingId(PlayingId id) {
  if (EventInstance* instance = Engine().Find(id)) instance->Stop();
}

void AudioEngine::CancelCallback(PlayingId id) {
  if (EventInstance* instance = Engine().Find(id)) instance->onEnd = nullptr;
}

// The callback is removed first because a stopped sound still lives until a later update ends it.
// A playing one-shot runs to its end, but a paused one is stopped.
void AudioEngine::Abandon(PlayingId id) {
  CancelCallback(id);
  const EventInstance* instance = Engine().Find(id);
  if (instance && (instance->IsLoop() || instance->state == EventInstance::State::Paused)) StopPlayingId(id);
}

AudioResult AudioEngine::SetParameter(std::string_view name, float value, Ref<SceneObject> object) {
  if (!IsInitialized()) return AudioResult::NotInitialized;
  (object ? Engine().EmitterOf(*object).parameters : Engine().globals).Set(name, value);
  return AudioResult::Success;
}

AudioResult AudioEngine::SetParameterByPlayingId(std::string_view name, float value, PlayingId id) {
  EventInstance* instance = Engine().Find(id);
  if (!instance) return AudioResult::NotFound;
  instance->parameters.Set(name, value);
  return AudioResult::Success;
}

float AudioEngine::GlobalParameter(std::string_view name) {
  return Engine().Parameter(name, nullptr, nullptr);
}

void AudioEngine::SetSwitch(std::string_view group, std::string_view value, SceneObject& object) {
  if (IsInitialized()) Engine().EmitterOf(object).switches.Set(group, value);
}

// Sounds on the object go on, with global values for parameters they don't have themselves and
// with their switched layers silent.
void AudioEngine::Unregister(SceneObject& object) {
  std::erase_if(Engine().emitters,
                [&](const Emitter& emitter) { return emitter.object.Life() == object.Life(); });
}

float AudioEngine::BusVolume(std::string_view bus) { return Engine().BusLevel(bus).volume; }

float AudioEngine::SourceBusVolume() { return IsInitialized() ? BusVolume(Engine().project->sourceBus) : 1; }

std::vector<AudioEngine::Sounding> AudioEngine::AllSounding() {
  std::vector<Sounding> all;
  for (const EventInstance& instance : Engine().instances) {
    // std::ranges::max is undefined for an empty range, hence the second test. A sound that hasn't
    // had its first update reports the default level of 1.
    if (instance.state != EventInstance::State::Playing || instance.voices.empty()) continue;
    const Level loudest = std::ranges::max(instance.voices, {}, [](const LayerVoice& voice) {
                            return voice.level.volume;
                          }).level;
    all.push_back(
        {instance.id, instance.name, instance.object, instance.IsLoop(), loudest.volume, loudest.pitch});
  }
  return all;
}

void AudioListener::OnLateFrame() { Sounds::SetListener(Object().Position(), Object().Rotation()); }
template struct Registered<AudioListener>;

void AudioEnvironment::Describe(FieldTable& table) { table.Field("auxBus", &AudioEnvironment::auxBus); }
template struct Registered<AudioEnvironment>;

}  // namespace zr
