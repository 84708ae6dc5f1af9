/*
 * Runs the world frame by frame: it advances the clocks, leads events, posted actions, scene
 * loads, physics steps, component hooks, routines and drawing through a fixed order, and at the
 * end destroys and frees what is due. ObjectTree runs the hooks and RoutineRunner the routines,
 * while other code takes part through JoinFrame, whose functions are called phase by phase. One
 * world can exist at a time, and current leads to it until late in its destructor. Posted actions
 * wait in a queue under a lock until the next frame takes them.
 */
#include "platform/scene/world.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <mutex>
#include <utility>

#include "platform/content/content_tree.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/input/input.h"
#include "platform/scene/frame.h"
#include "platform/scene/object_tree.h"
#include "platform/scene/routine_runner.h"

namespace zr {

// The references to the physics are weak, so that a program that never makes a World links without its library.
[[gnu::weak]] std::shared_ptr<PhysicsWorld> MakePhysicsWorld();
namespace {

World* current = nullptr;

std::mutex postedLock;
std::vector<std::function<void()>> posted;

using Phases = std::array<std::vector<void (*)(World&)>, static_cast<size_t>(FramePhase::WorldEnd) + 1>;
// Made on first use, so that JoinFrame also works during static initialization. The array has room
// for the phases only as long as WorldEnd is the last of them.
Phases& PhaseFunctions() {
  static Phases phases;
  return phases;
}

template <class What, class Action>
void LogErrorsOf(const What& what, Action action) {
  try {
    action();
  } catch (const std::exception& error) {
    LogError("{0}: {1}", what, error.what());
  } catch (...) {
    LogError("{0}: unknown error", what);
  }
}

// Each function is guarded by itself, so one that fails doesn't keep the next from running. None
// may join the phase that is running, since push_back could move the vector under the loop.
void RunPhase(FramePhase phase, World& world) {
  for (auto run : PhaseFunctions()[static_cast<size_t>(phase)]) LogErrorsOf(phase, [&] { run(world); });
}

std::string NewTemporaryFolder() {
  std::string folder = (std::filesystem::temp_directory_path() / "zoomrails-XXXXXX").string();
  // mkdtemp writes the final name over the six X and returns null if it can't create the folder.
  if (!mkdtemp(folder.data())) throw std::runtime_error("no temporary folder: " + folder);
  return folder;
}

}  // namespace

bool JoinFrame(FramePhase phase, void (*run)(World&)) {
  PhaseFunctions()[static_cast<size_t>(phase)].push_back(run);
  return true;
}

void RunStepHooks(const PhysicsWorld& physics) { Scene::RunStepHooks(physics); }

ObjectTree& ObjectTree::Current() { return *World::Current()._objects; }

// --- scenes ---

Scene::Scene(std::string name) : _name(std::move(name)) {}
Scene::~Scene() = default;

std::shared_ptr<Scene> Scene::CreateSeparate(std::string name) {
  // The last holder may let go inside a hook of the scene, so that its objects end with the frame.
  std::shared_ptr<Scene> scene(new Scene(std::move(name)), [](Scene* unused) {
    // This owner has the ordinary deleter: without a world the scene is deleted right here,
    // otherwise Frame closes it first and then lets it go.
    std::shared_ptr<Scene> owned(unused);
    if (current) current->_unloads.push_back(std::move(owned));
  });
  scene->_steps = std::make_unique<HookList>();
  scene->_physics = MakePhysicsWorld();
  World::Current()._separate.push_back(scene.get());
  return scene;
}

void Scene::MoveHere(SceneObject& root) { ObjectTree::Current().MoveToScene(root, *this); }

// Finds no scene for the physics that the world's own scenes share, and then does nothing:
// World::RunSteps runs their hooks itself.
void Scene::RunStepHooks(const PhysicsWorld& physics) {
  World& world = World::Current();
  for (Scene* scene : world._separate)
    if (scene->_physics.get() == &physics) return world._objects->RunSteps(scene);
}

// --- the world ---

World::World() : World(Settings()) {}

World::World(Settings settings) : _settings(std::move(settings)) {
  if (current) throw std::logic_error("there is a world already");
  if (_settings.dataFolder.empty()) {
    _settings.dataFolder = NewTemporaryFolder();
    _ownsDataFolder = true;
  }
  Time::state = {};
  Input::Reset();
  _objects = std::make_unique<ObjectTree>();
  _routines = std::make_unique<RoutineRunner>();
  // Surviving must stay at index 0, where Activate takes it from when it replaces the other
  // scenes.
  for (const char* name : {"Surviving", "Main"}) _scenes.emplace_back(new Scene(name));
  _surviving = _scenes[0].get();
  _active = _scenes[1].get();
  _templates.reset(new Scene("Templates"));
  _templates->_live = false;
  // Set before the WorldStart phase, whose functions can then use World::Current.
  current = this;
  _surviving->_physics = _active->_physics = MakePhysicsWorld();
  RunPhase(FramePhase::WorldStart, *this);
}

World::~World() {
  // Goes backwards, so that Surviving closes last. The world is still current here, as destroy
  // hooks may ask for it.
  for (size_t i = _scenes.size(); i-- > 0;) Close(*_scenes[i]);
  // Their owners may hold them longer than the world lives, so they lose their objects and physics
  // now.
  for (Scene* scene : _separate) {
    Close(*scene);
    scene->_physics = nullptr;
  }
  Close(*_templates);
  // Roots that were read but not activated haven't entered a scene yet, so no Close reaches them.
  for (auto& load : _loads)
    for (SceneObject* root : load->_roots) ObjectTree::DeleteTree(*root);
  _objects->FreeDead();
  RunPhase(FramePhase::WorldEnd, *this);
  detail::EndWorldStates();
  {
    std::lock_guard lock(postedLock);
    posted.clear();
  }
  current = nullptr;
  // With an error code, remove_all reports a failure of the file system there instead of throwing
  // out of the destructor.
  std::error_code ignored;
  if (_ownsDataFolder) std::filesystem::remove_all(_settings.dataFolder, ignored);
}

World& World::Current() {
  if (!current) throw std::logic_error("there is no world");
  return *current;
}

void World::Frame(double realSeconds) {
  if (_inFrame) throw std::logic_error("a frame can't run inside another one");
  _inFrame = true;
  if (!(realSeconds > 0)) realSeconds = 0;  // a device's clock may be set back
  auto& time = Time::state;
  ++time.frame;
  time.realDelta = static_cast<float>(realSeconds);
  time.realNow += realSeconds;
  // The limit applies to scaled time alone: after a halt of 100 s at scale 1, realNow grows by 100
  // but now only by longestFrame, which keeps the number of steps small.
  double scaled = std::min(realSeconds * time.scale, static_cast<double>(Time::longestFrame));
  time.delta = static_cast<float>(scaled);
  time.now += scaled;

  RunPhase(FramePhase::Events, *this);
  Input::NextFrame();
  RunPhase(FramePhase::Pointers, *this);
  RunPosted();
  RunLoads();
  _objects->ThrowFailure();
  RunSteps();
  RunPhase(FramePhase::AfterSteps, *this);
  _objects->RunFrames();
  _routines->Run(Wait::Kind::NextFrame);
  RunPhase(FramePhase::ValueAnimations, *this);
  RunPhase(FramePhase::Animators, *this);
  _objects->RunLateFrames();
  RunPhase(FramePhase::Layout, *this);
  RunPhase(FramePhase::Draw, *this);
  _routines->Run(Wait::Kind::EndOfFrame);
  RunPhase(FramePhase::End, *this);
  _objects->RunDestroyQueue();
  // The list is taken out first, so what destroy hooks unload or let go during the loop waits for
  // the next frame. It also keeps a scene alive while it is erased from the others.
  for (const auto& scene : std::exchange(_unloads, {})) {
    if (scene.get() == _active) continue;  // made so after it was to go
    Close(*scene);
    std::erase(_scenes, scene);
    std::erase(_separate, scene.get());
  }
  _objects->FreeDead();
  _objects->ThrowFailure();
  _inFrame = false;
}

void World::RunSteps() {
  auto& time = Time::state;
  // With a step of 0.02 and 0.05 s on the clock this runs twice and leaves 0.01 s for later
  // frames. The scale is asked again each time, so a hook that sets it to 0 also ends the
  // remaining steps. A delay counts once, for the first step.
  while (time.scale > 0 && time.stepNow + time.stepDelay + time.step <= time.now) {
    time.stepNow += time.step + std::exchange(time.stepDelay, 0);
    time.inStep = true;
    RunPhase(FramePhase::BeforeStep, *this);
    _objects->RunSteps();
    RunPhase(FramePhase::Step, *this);
    _routines->Run(Wait::Kind::EndOfStep);
    time.inStep = false;
  }
}

void World::Post(std::function<void()> action) {
  std::lock_guard lock(postedLock);
  posted.push_back(std::move(action));
}

void World::RunPosted() {
  std::vector<std::function<void()>> actions;
  {
    std::lock_guard lock(postedLock);
    if (posted.empty()) return;
    // Swapped out, so that the actions run without the lock and may post again; what they post
    // runs in the next frame.
    actions.swap(posted);
  }
  for (auto& action : actions) LogErrorsOf("posted action", action);
}

// --- loading scenes ---

std::shared_ptr<SceneLoad> World::LoadScene(const std::string& name, LoadMode mode) {
  auto load = std::make_shared<SceneLoad>();
  load->_name = name;
  load->_mode = mode;
  _loads.push_back(load);
  return load;
}

// A load is read in one frame and activated in a later one.
void World::RunLoads() {
  // A copy, since a hook or listener may call LoadScene meanwhile. Progress is 0 before reading,
  // 0.9 while the roots wait for activation, and 1 after activation or failure.
  auto loads = _loads;
  for (auto& load : loads) {
    if (load->_progress == 0) {
      std::optional<std::vector<SceneObject*>> roots;
      LogErrorsOf("scene " + load->_name, [&] { roots = ReadScene(load->_name); });
      load->_failed = !roots;
      load->_progress = roots ? 0.9f : 1;
      if (roots) load->_roots = std::move(*roots);
    } else if (load->allowActivation && load->_progress < 1) {
      Activate(*load);
    }
  }
  std::erase_if(_loads, [](const auto& load) { return load->IsDone(); });
}

void World::Activate(SceneLoad& load) {
  std::shared_ptr<Scene> scene(new Scene(load._name));
  scene->_physics = _active->_physics;
  if (load._mode == LoadMode::Single) {
    // The new scene is in place and active before the old ones close, so their destroy hooks
    // already see it. The local list keeps the old ones alive until then.
    auto old = std::exchange(_scenes, {_scenes[0], scene});
    _active = scene.get();
    for (auto& each : old)
      if (each.get() != _surviving) Close(*each);
  } else {
    _scenes.push_back(scene);
  }
  _objects->Enter(std::exchange(load._roots, {}), *scene);
  load._progress = 1;
  auto tell = [&](const auto& notification, auto&&... values) {
    LogErrorsOf("scene " + load._name, [&] { notification.SafetyInvoke(values...); });
  };
  if (load._mode == LoadMode::Single) tell(onActiveSceneChanged, *scene);
  tell(onSceneLoaded, *scene, load._mode);
}

// Takes the front root again each time instead of iterating, because destroy hooks may add or
// remove roots.
void World::Close(Scene& scene) {
  scene._live = false;  // what destroy hooks still make there gets no hooks itself
  while (!scene._roots.empty()) _objects->DestroyNow(*scene._roots.front());
}

// Only queues the scene; the end of a frame closes it. Nothing happens for a separate scene, which
// isn't in _scenes.
void World::UnloadScene(Scene& scene) {
  if (&scene == _active || &scene == _surviving)
    throw std::logic_error("scene " + scene._name + " can't be unloaded");
  for (const auto& each : _scenes)
    if (each.get() == &scene) _unloads.push_back(each);
}

// The first match wins if names repeat. Separate scenes and the templates aren't searched.
Scene* World::FindScene(std::string_view name) const {
  for (const auto& scene : _scenes)
    if (scene->_name == name) return scene.get();
  return nullptr;
}

void World::SetActiveScene(Scene& scene) {
  if (&scene == _active) return;
  _active = &scene;
  onActiveSceneChanged.SafetyInvoke(scene);
}

}  // namespace zr
