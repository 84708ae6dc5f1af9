#pragma once

#include <vector>

#include "platform/scene/object.h"

namespace zr {

// Marks a piece of interface that looks after itself: searches from above stop at it. A root guard also hands its
// canvases the interface's camera, as soon as there is one.
class UIGuard : public Component {
 public:
  // The object and all below it, without what lies behind other guards.
  static void GetAll(SceneObject& root, std::vector<Ref<SceneObject>>& objects);
  template <class T>
  static std::vector<Ref<T>> GetAll(SceneObject& root) {
    std::vector<Ref<SceneObject>> objects;
    GetAll(root, objects);
    std::vector<Ref<T>> found;
    for (const Ref<SceneObject>& object : objects)
      for (const Ref<T>& component : object->GetAll<T>()) found.push_back(component);
    return found;
  }
  // Gives the target a copy of each of the source's components of those types, with their stored fields.
  static void CopyScripts(const SceneObject& source, SceneObject& target,
                          const std::vector<const TypeInfo*>& types);
  static void SetCanvasCameras(const SceneObject& root, Ref<Camera> camera);

  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  Routine WaitForCamera();

  bool _isRoot = false;
};

// A developer's display of goal states, and one of its rows. Players never see them.
class UITestGoalStates : public Component {
 public:
  void OnCreated() override { Object().SetActive(false); }
  void OnFrame() override { Object().SetActive(false); }
};
class UITestGoalStateItem : public UITestGoalStates {};

}  // namespace zr
