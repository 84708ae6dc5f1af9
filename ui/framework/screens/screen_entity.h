#pragma once

#include "platform/scene/object.h"

namespace zr {

// Marks the record of everything that a screen or widget shows.
class IScreenEntityViewModel {
 public:
  virtual ~IScreenEntityViewModel() = default;
};

// What screens and widgets have in common.
class IScreenEntity {
 public:
  virtual ~IScreenEntity() = default;
  virtual SceneObject& EntityObject() const = 0;
  virtual Routine RepaintAsync() = 0;  // refreshes the content
};

}  // namespace zr
