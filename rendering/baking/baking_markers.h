#pragma once

#include <string_view>

#include "platform/content/resources.h"

// What the tools that bake a scene read in it or leave in it.

namespace zr {

// Stands above geometry that never moves. Baking merges that into objects whose names begin with "Batch".
class StaticGeometryParent : public Component {
 public:
  static bool IsSceneBaked();
};

class RoadRenderer : public Component {};
class BakingDetail : public Component {};
struct SceneDescriptions : Asset {};

class StaticSceneHelper : public Component {
 public:
  bool manualRendarable = false;
  static void Describe(FieldTable& table);
};

class StaticSceneManager : public Component {
 public:
  enum class SortDirection { PositiveZ, NegativeZ, PositiveX, NegativeX };

  Ref<SceneObject> optimizedPrefab;
  SortDirection direction = SortDirection::PositiveZ;  // in which transparent geometry is sorted
  static void Describe(FieldTable& table);
};

// Switches between the detailed and the simple copies of objects, which are told apart by their names.
class LowHighRemover : public Component {
 public:
  // For its own object and all below it whose names contain the suffix.
  void SetAllObjectsWithSuffix(std::string_view suffix, bool enabled) const;
};

}  // namespace zr
