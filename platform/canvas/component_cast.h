#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

#include "platform/scene/object.h"

namespace zr {

// A dynamic_cast whose result is cached for each concrete type, because layouts ask a thousand objects in every frame.
// Main thread only.
template <class T>
T* CastTo(Component& component) {
  struct Answer {
    const TypeInfo* type = nullptr;
    bool is = false;
    std::ptrdiff_t offset = 0;
  };
  static std::array<Answer, 64> answers;
  const TypeInfo* type = &component.Type();
  Answer& answer = answers[(reinterpret_cast<uintptr_t>(type) >> 5) % answers.size()];
  if (answer.type != type) {
    T* cast = dynamic_cast<T*>(&component);
    answer = {type, cast != nullptr,
              cast ? reinterpret_cast<char*>(cast) - reinterpret_cast<char*>(&component) : 0};
  }
  return answer.is ? reinterpret_cast<T*>(reinterpret_cast<char*>(&component) + answer.offset) : nullptr;
}

// A faster SceneObject::Get, for code that asks many objects.
template <class T>
T* FindOn(const SceneObject& object) {
  for (Component* component : object.Components())
    if (T* found = CastTo<T>(*component)) return found;
  return nullptr;
}

}  // namespace zr
