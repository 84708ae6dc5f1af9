#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

// Remembers which objects of a template are active, finds what was switched by accident, and puts it back. For tools.
class PrefabStateVerifier : public Component {
 public:
  struct ObjectState {
    std::string NamesPath;  // leaf first: "icon->button->Shop"
    bool State = false;
    Ref<SceneObject> Obj;
    static void Describe(FieldTable& table);
  };
  static constexpr const char* SplitWord = "->";

  static void Describe(FieldTable& table);

  void SaveState() { _states = CurrentStates(); }
  struct Verdict {
    bool isValid = true;
    bool needNewSnapshot = false;  // objects came or went
    std::string report;
  };
  Verdict ValidateState() const;
  void FixState(bool needNewSnapshot);

 private:
  std::vector<ObjectState> CurrentStates() const;
  std::vector<ObjectState> _states;
};

}  // namespace zr
