#pragma once

#include <memory>
#include <string>

#include "foundation/time/late_callback.h"
#include "platform/canvas/graphic.h"
#include "platform/drawing/textures/texture.h"

namespace zr {

// Shows a picture from the web: from the cache folder if it is there, else from its address, which then fills the cache.
class CachedWebTexture : public Component {
 public:
  struct Result {
    std::shared_ptr<Texture> texture;  // none after an error
    std::string error;
  };
  using OnResult = LateCallback<const Result&>;

  static void Describe(FieldTable& table);

  std::string url;  // of shipped files: a path under content/
  bool disableCache = false;
  Ref<Image> targetImage;
  Ref<SceneObject> loadingSpinner;
  bool useStreamingAssetsFolder = false;

  void Load() { Load(url, {}); }
  void Load(std::string address, OnResult onResult);
  // Without any component.
  static void LoadFrom(std::string address, OnResult onResult);

  void OnEnabled() override { Load(); }

 private:
  Routine LoadRoutine(std::string address, OnResult onResult, int request);
  int _lastRequest = 0;  // what an earlier one brings comes too late
};

// The file for an address, relative to the data folder: made from its path alone. Empty where the path would lead out of
// the cache.
std::string CacheFileFor(const std::string& url);

}  // namespace zr
