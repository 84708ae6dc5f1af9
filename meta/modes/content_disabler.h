#pragma once

#include <vector>

#include "platform/scene/object.h"

namespace zr {

// Switches a group of objects together. The lessons use it to hide controls of the event hub and the daily challenge.
class ContentDisabler : public Component {
 public:
  std::vector<Ref<SceneObject>> disablableObjects;

  void EnableContent() const { SetContentActive(true); }
  void DisableContent() const { SetContentActive(false); }

  static void Describe(FieldTable& table);

 private:
  void SetContentActive(bool active) const;
};

}  // namespace zr
