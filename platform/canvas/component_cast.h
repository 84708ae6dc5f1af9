#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

#include "platform/scene/object.h"

namespace zr {

// What dynamic_cast gives, remembered for each concrete type: layouts ask a thousand objects in a frame. Main thread only.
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

// The object's first T; SceneObject::Get for many objects.
template <class T>
T* FindOn(const SceneObject& object) {
  for (Component* component : object.Components())
    if (T* found = CastTo<T>(*component)) return found;
  return nullptr;
}

}  // namespace zr
