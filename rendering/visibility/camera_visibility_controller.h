#pragma once

#include <string>

#include "platform/content/fields.h"
#include "platform/maths/maths.h"

namespace zr {

class ChunkVisibility;

// Shows the chunks of the loaded scenes that are near the camera, hides the far ones, and tells the exception volumes
// when the camera enters or leaves them. The post-processor holds it as a setting. Its tables are shared, and are made
// anew at their first use after a chunk or a volume has come or gone.
class CameraVisibilityController {
 public:
  float minDistance = 300;  // metres from a chunk's box within which it shows, times the chunk's own factor

  void UpdateVisibility(const Vec3& cameraPosition) const;
  static void Reset();                  // shows every chunk until the next update
  static void SetForceHide(bool hide);  // for the profiler

  static Ref<ChunkVisibility> GetChunk(const std::string& name);  // among those that follow no other
  static void InvalidateTables();
  static void ClearStaticResources();

  static void Describe(FieldTable& table);
};

}  // namespace zr
