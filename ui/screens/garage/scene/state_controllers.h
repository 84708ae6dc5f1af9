#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class Scene;

// Switches the objects of one state of the garage. This base has none.
class RGStateCtrl : public Component {
 public:
  virtual void SetActive(bool) {}
};

// Shows and hides objects of the scene.
class RGStateCtrlObjects : public RGStateCtrl {
 public:
  std::vector<Ref<SceneObject>> objects;

  void SetActive(bool active) override;
  static void Describe(FieldTable& table);
};

// Makes a fresh copy of a template each time its state begins.
class RGStateCtrlInstantiateObject : public RGStateCtrl {
 public:
  Ref<SceneObject> link;

  Ref<SceneObject> Obj() const { return _obj; }

  void SetActive(bool active) override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _obj;
};

// Loads a template when its state first begins and keeps the copy, until a global event asks for another variant.
class RGStateCtrlLoadObject : public RGStateCtrl {
 public:
  std::string resource;
  bool loadAsync = false;

  Ref<SceneObject> Obj() const { return _obj; }

  void SetActive(bool active) override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  Routine LoadLater();
  void Load();

  Ref<SceneObject> _obj;
  Routine _request;
  std::string _lastRequestResource;
  bool _isActive = false;
};

// Loads a scene beside the garage's and shows it during its state.
class RGStateCtrlScene : public RGStateCtrl {
 public:
  std::string sceneName;
  Vec3 sceneOffset;  // metres

  bool IsLoaded() const;

  void SetActive(bool active) override;
  void OnStarted() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  void GatherUnderRoot(Scene& scene);

  bool _isActive = false;
  Ref<SceneObject> _root;
};

}  // namespace zr
