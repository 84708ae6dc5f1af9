#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

class HookList;
class ObjectTree;
class PhysicsWorld;
class RoutineRunner;

// A loaded scene: its root objects and the physics that moves them. Root objects are ordered.
class Scene {
 public:
  const std::string& Name() const { return _name; }
  const std::vector<SceneObject*>& Roots() const { return _roots; }
  PhysicsWorld& Physics() const { return *_physics; }

  // An empty scene with its own physics, stepped only by hand: PhysicsWorld::Step. It doesn't run frames. Its objects
  // go with it.
  static std::shared_ptr<Scene> CreateSeparate(std::string name);
  ~Scene();
  void MoveHere(SceneObject& root);
  // Runs OnStep in the separate scene that owns this physics world.
  static void RunStepHooks(const PhysicsWorld& physics);

 private:
  friend class ObjectTree;
  friend class SceneObject;
  friend class World;
  explicit Scene(std::string name);

  std::string _name;
  std::vector<SceneObject*> _roots;
  std::shared_ptr<PhysicsWorld> _physics;
  bool _live = true;                 // off for templates, whose hooks never run
  std::unique_ptr<HookList> _steps;  // only of a separate scene
};

enum class LoadMode {
  Single,  // destroys every object that is not marked to survive, then creates the new scene
  Additive,
};

// A scene load in progress. It never completes inside the call that starts it.
class SceneLoad {
 public:
  float Progress() const { return _progress; }  // 0..0.9, held there until activation is allowed, 1 when done
  bool IsDone() const { return _progress >= 1; }
  // True if the file was missing or damaged; the load is then done and has changed nothing.
  bool HasFailed() const { return _failed; }
  bool allowActivation = true;

 private:
  friend class World;
  std::string _name;
  LoadMode _mode = LoadMode::Single;
  float _progress = 0;
  bool _failed = false;
  std::vector<SceneObject*> _roots;  // read, not yet in a scene
};

// The root of everything that lives in the program: scenes, time and the frame loop. Only one exists at a time; each
// test makes its own.
//
// Frame() goes through: events of the device; the physics steps that are due (OnStep by priority, the solver, trigger
// and contact hooks, routines that wait for the end of the step); OnFrame; routines, value animations, animators;
// OnLateFrame by priority; each camera (before-cull, visibility hooks, OnBeforeRender, drawing); routines that wait
// for the end of the frame; the destroy queue.
class World {
 public:
  struct Settings {
    std::string contentFolder = "content";  // shipped with the build, read only
    std::string dataFolder;  // written by the game; empty: a temporary one that goes with the world
    bool drawing = false;    // a window or an off-screen surface has been opened
  };

  World();  // for tests: default settings
  explicit World(Settings settings);
  ~World();  // destroys every object, then forgets all routines and value animations
  static World& Current();
  const Settings& GetSettings() const { return _settings; }

  // One frame in which `realSeconds` pass. Throws a FatalError, after which the world can only be destroyed.
  void Frame(double realSeconds = 1 / 60.0);

  // content/scenes/<name>.json
  std::shared_ptr<SceneLoad> LoadScene(const std::string& name, LoadMode mode = LoadMode::Single);
  // Destroys a scene with its objects at the end of the frame. The active one and the surviving one stay.
  void UnloadScene(Scene& scene);
  Scene* FindScene(std::string_view name) const;   // loaded ones; null when there is none
  Scene& ActiveScene() const { return *_active; }  // where new objects go
  void SetActiveScene(Scene& scene);
  Scene& SurvivingScene() const { return *_surviving; }  // holds what survives scene loads
  const std::vector<std::shared_ptr<Scene>>& Scenes() const { return _scenes; }  // the surviving one first
  Notification<Scene&> onActiveSceneChanged;
  Notification<Scene&, LoadMode> onSceneLoaded;  // after OnCreated and OnEnabled, before OnStarted

  // The first component of the type in any scene, in hierarchy order.
  template <class T>
  Ref<T> FindAny(bool includeInactive = false) const {
    for (const auto& scene : _scenes)
      for (SceneObject* root : scene->Roots())
        if (Ref<T> found = root->GetInChildren<T>(includeInactive)) return found;
    return {};
  }
  template <class T>
  std::vector<Ref<T>> FindAll(bool includeInactive = false) const {
    std::vector<Ref<T>> all;
    for (const auto& scene : _scenes)
      for (SceneObject* root : scene->Roots())
        for (Ref<T> found : root->GetAllInChildren<T>(includeInactive)) all.push_back(found);
    return all;
  }

  // Runs the action on the main thread in the next frame. The only function here that other threads may call.
  static void Post(std::function<void()> action);

 private:
  friend class Component;
  friend class ObjectTree;
  friend class Resources;
  friend class Scene;
  void RunPosted();
  void RunLoads();
  void Activate(SceneLoad& load);
  void RunSteps();
  void Close(Scene& scene);

  Settings _settings;
  bool _ownsDataFolder = false;
  bool _inFrame = false;
  std::unique_ptr<ObjectTree> _objects;
  std::unique_ptr<RoutineRunner> _routines;
  std::shared_ptr<Scene> _templates;  // holds the roots of templates
  std::vector<std::shared_ptr<Scene>> _scenes;
  Scene* _active = nullptr;
  Scene* _surviving = nullptr;
  std::vector<std::shared_ptr<SceneLoad>> _loads;
  std::vector<std::shared_ptr<Scene>> _unloads;
  std::vector<Scene*> _separate;  // owned by the code that created them
};

}  // namespace zr
