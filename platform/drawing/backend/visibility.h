#pragma once

#include <span>
#include <vector>

#include "platform/core/life.h"
#include "platform/drawing/shader_values.h"

namespace zr {

class Camera;
class Renderer;

// Inside of the drawing layer: which renderers one camera sees, and the hooks that tell their objects.
//
// Draw calls are sorted, and a hook may let another camera render, so hooks can't run between the calls. Instead the
// shader values of a renderer are recorded directly after its object's hooks, and it is drawn with those: later hooks
// may overwrite shared materials, blocks and globals freely.
class Visibility {
 public:
  struct Record {
    ShaderValues block, globals;
    std::vector<ShaderValues> materials;  // by section
  };
  struct Sighting {
    Ref<Renderer> renderer;
    int record = -1;  // none for an object without hooks
  };

  // Raises the camera's before-cull and before-render hooks, and those of the objects that it sees.
  void Find(Camera& camera);
  std::span<const Sighting> Seen() const { return _seen; }
  const Record* RecordOf(const Sighting& sighting) const;

  // After the last camera: tells those objects that no camera has seen in this frame.
  static void EndFrame();

 private:
  void Cull(const Camera& camera);
  void RecordValues(const Renderer& renderer, size_t index);

  std::vector<Sighting> _seen;
  std::vector<Record> _records;  // never shrinks, so that the records keep their memory
};

}  // namespace zr
