#pragma once

#include <string>
#include <vector>

#include "foundation/startup/singletons.h"

namespace zr {

// Starts a scene: makes its singletons and initialises them, before any other component of the scene begins. First come
// the permanent ones, which are made once for the process, then the scene's own, then objects that stand in the scene.
// Each gets Init, and after all of them each gets LateInit; an error is logged and the next one goes on.
class SingletonInstantiator : public Component {
 public:
  // Paths of templates, in order.
  std::vector<std::string> permanentSingletons;
  std::vector<std::string> destructableSingletons;
  std::vector<Ref<SceneObject>> sceneSingletons;

  // Destroys the permanent singletons, so that the next start-up creates them again.
  static void UnloadPermanentSingletons();

  void OnCreated() override;
  static void Describe(FieldTable& table);
};

// Singletons that wait until the player's age is known.
class AdultsOnlyInstantiator : public SingletonDontdestroy<AdultsOnlyInstantiator> {
 public:
  std::vector<std::string> alwaysInitedPrefabs;  // paths of templates, in order

  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  Routine InitWhenAgeIsKnown();
};

// Keeps as many copies of a child as were asked for. Copies are shown or hidden, never destroyed.
//
//   class StarRow : public AutoCreateInstances<StarView> {};
template <class T>
class AutoCreateInstances : public Component {
 public:
  const std::vector<Ref<T>>& Items() const { return _instances; }
  int Count() const { return static_cast<int>(_instances.size()); }
  T& operator[](int index) const { return *_instances.at(static_cast<size_t>(index)); }

  void Create(int count) {
    if (count <= 0 || !_baseInstance) return;
    _countCreatingInstances = count;
    while (Count() < count) _instances.push_back(Copy(_baseInstance, _baseInstance->Object().Parent()));
    _baseInstance->Object().SetActive(false);
    for (int i = 0; i < Count(); i++) (*this)[i].Object().SetActive(i < count);
  }

  void OnStarted() override {
    if (Count() != _countCreatingInstances) Create(_countCreatingInstances);
  }
  static void Describe(FieldTable& table) {
    table.Field("baseInstance", &AutoCreateInstances::_baseInstance);
    table.Field("countCreatingInstances", &AutoCreateInstances::_countCreatingInstances);
  }

 private:
  Ref<T> _baseInstance;
  int _countCreatingInstances = 0;
  std::vector<Ref<T>> _instances;
};

}  // namespace zr
