#pragma once

namespace zr {

struct TypeInfo;

// Whether this world loads what only serves pictures. Where nobody watches, textures, sprites and shaders are made empty,
// whatever their files hold, and meshes keep only their bounds. Set WorldState<Pictures>() before the first scene loads.
struct Pictures {
  bool areLeftOut = false;

  static bool AddType(const TypeInfo& type);  // before main()
  bool AreLeftOut(const TypeInfo& type) const;
};

}  // namespace zr
