#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class Random;

// Lets scripts and tests find controls as people name them, not by pixel. A control is named after a stored field that
// points at it: "WarningPopup.okBtn". Where several objects have the same name, as the rows of a list do, they
// are numbered in hierarchy order: "RewardCell.button[2]". The first one needs no number.
class NamedControls {
 public:
  // The object of that name, if an active component has it. Hidden objects are numbered after the shown ones.
  static Ref<SceneObject> Find(std::string_view name);

  // The pixel at which a finger reaches the control. Throws std::runtime_error with the reason when the control is
  // missing, disabled, off the screen or covered.
  static Vec2 TapPoint(std::string_view name);

  // The names of all controls that can be tapped now.
  static std::vector<std::string> Tappable();

  struct Target {
    std::string name;
    Vec2 pixel;  // where a finger reaches it
  };
  // One of them, drawn at random from those whose names are wanted; none when there is none. First it draws a component,
  // so that a long list is no likelier than a single button. It looks at few controls, and so is much faster.
  static std::optional<Target> AnyTappable(Random& random,
                                           const std::function<bool(const std::string& name)>& isWanted);

  // The object that a reference field points at, or that carries the component it points at.
  static Ref<SceneObject> ObjectOf(const ValueType& type, const void* place);
};

}  // namespace zr
