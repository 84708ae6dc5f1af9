#pragma once

#include <array>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"

namespace zr {

// Gives every camera of the scene, once, the distances beyond which the small things of certain layers are not drawn.
class DistanceCulling : public SingletonDestructible<DistanceCulling> {
 public:
  struct Entry {
    std::string layerName;
    float cullingDistance = 0;  // metres
    static void Describe(FieldTable& table);
  };

  std::vector<Entry> entries;  // read when the component is created; a later one for the same layer wins

  void OnCreated() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::array<float, 32> _cullDistances{};  // by layer
  std::vector<Ref<Camera>> _patchedCameras;
};

}  // namespace zr
