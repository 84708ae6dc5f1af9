#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/content/fields.h"
#include "platform/scene/object.h"

namespace zr {

class Json;

// Data that many objects share: settings assets, meshes, textures, sounds. Loaded once, freed with its last holder.
//
// A settings asset is a class with a field table and code defaults; its file content/<path>.json names the type and
// overlays the fields that it lists: { "NetworkSettings": { "_port": 7777 } }. See field_io.h for the values.
class Asset : public Living {
 public:
  std::string path;             // under content/, without the ending; empty for one made by code
  virtual void OnRestored() {}  // called after its stored fields have been read
};

// Loads assets by their path under content/, ignoring case. A missing asset is returned as null and logged once.
class Resources {
 public:
  template <class T>
  static std::shared_ptr<T> Load(std::string_view path) {
    return std::dynamic_pointer_cast<T>(Load(path, TypeOf<T>()));
  }
  static std::shared_ptr<Asset> Load(std::string_view path, const TypeInfo& type);

  // content/<path>.json as a template: a tree that is in no scene and whose hooks never run. Copy() makes it live.
  static Ref<SceneObject> LoadTemplate(std::string_view path);
  template <class T>
  static Ref<T> LoadTemplate(std::string_view path) {
    Ref<SceneObject> root = LoadTemplate(path);
    return root ? root->Get<T>() : Ref<T>();
  }

  // The file's bytes; none when it is missing.
  static std::optional<std::string> ReadFile(std::string_view path);
  static bool Exists(std::string_view path);
  // File names (without the ending) directly in a folder, sorted.
  static std::vector<std::string> List(std::string_view folder);

  // Makes an asset from a file that is not JSON: a picture, a shader, a sound. The loader gets the file's bytes and
  // throws if they are damaged; that is logged with the path, and the asset is null.
  using Loader = std::shared_ptr<Asset> (*)(std::string_view bytes);
  template <class T>
  static bool AddLoader(std::string_view ending, Loader loader) {
    return AddLoader(TypeOf<T>(), ending, loader);
  }

  // Makes assets that have no file, such as pictures drawn by code. A maker returns nothing for a path that is not its
  // own, and the next one is asked. It may also return a null asset, which is then not logged as missing.
  using Maker = std::optional<std::shared_ptr<Asset>> (*)(std::string_view path);
  template <class T>
  static bool AddMaker(Maker maker) {
    return AddMaker(TypeOf<T>(), maker);
  }
  // The JSON as it would stand in the template's file.
  using TemplateMaker = std::optional<Json> (*)(std::string_view path);
  static bool AddTemplateMaker(TemplateMaker maker);

 private:
  static bool AddLoader(const TypeInfo& type, std::string_view ending, Loader loader);
  static bool AddMaker(const TypeInfo& type, Maker maker);
};

}  // namespace zr
