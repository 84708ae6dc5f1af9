/*
 * Turns paths under content/ into assets and templates and remembers them until the next world
 * starts. An asset comes from the first source that has it: a file with a loader's ending, then a
 * .json file, then a maker. For templates, makers are asked only where there is no .json file.
 * Loaders and makers are registered for the whole program. Assets are remembered weakly, so their
 * users keep them alive, while templates enter the current world's own place for them.
 */
#include "platform/content/resources.h"

#include <strings.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <unordered_map>
#include <unordered_set>

#include "platform/content/content_tree.h"
#include "platform/content/field_io.h"
#include "platform/content/pictures.h"
#include "platform/core/json.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/scene/frame.h"
#include "platform/scene/object_tree.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

namespace files = std::filesystem;

struct LoaderOfType {
  const TypeInfo* type;
  // Follows the path directly, so it has to bring its own dot.
  std::string ending;
  Resources::Loader load;
};
std::vector<LoaderOfType>& Loaders() {
  static std::vector<LoaderOfType> loaders;
  return loaders;
}

std::vector<std::pair<const TypeInfo*, Resources::Maker>>& Makers() {
  static std::vector<std::pair<const TypeInfo*, Resources::Maker>> makers;
  return makers;
}
std::vector<Resources::TemplateMaker>& TemplateMakers() {
  static std::vector<Resources::TemplateMaker> makers;
  return makers;
}

// What a world has found so far, by path in small letters.
struct Found {
  std::unordered_map<std::string, std::weak_ptr<Asset>> assets;
  std::unordered_map<std::string, Ref<SceneObject>> templates;
  std::unordered_set<std::string> missing;
};
Found found;
// Clears the missing paths too, so a new world logs them again.
const bool forgetsWithTheWorld = JoinFrame(FramePhase::WorldStart, [](World&) { found = {}; });

// Changes only A to Z, so the bytes of other UTF-8 letters stay as they are: "Cars/Red" becomes
// "cars/red".
std::string KeyOf(std::string_view path) {
  std::string key(path);
  for (char& c : key) c = c >= 'A' && c <= 'Z' ? static_cast<char>(c + 'a' - 'A') : c;
  return key;
}

void LogMissing(std::string_view path) {
  // insert() tells whether the path is new, so repeated requests, in whatever case, log one line.
  if (found.missing.insert(KeyOf(path)).second) LogError("content/{0} is missing", path);
}

// The full path of a file or folder under content/; empty when there is none. Paths come from content and from the game
// server, so they must not lead out of the folder.
files::path Locate(std::string_view path) {
  files::path place = World::Current().GetSettings().contentFolder;
  for (const files::path& step : files::path(path)) {
    // Joining an absolute step would replace `place` instead of extending it.
    if (step == ".." || step.is_absolute()) return {};
    std::error_code ignored;
    // The exact name is tried first; the folder is searched only when that fails, so "cars/red"
    // also finds "Cars/Red". A folder that can't be opened gives no entries and so no match.
    if (files::exists(place / step, ignored)) {
      place /= step;
      continue;
    }
    files::path match;
    for (const auto& entry : files::directory_iterator(place, ignored))
      if (!strcasecmp(entry.path().filename().c_str(), step.c_str())) match = entry.path();
    if (match.empty()) return {};
    place = match;
  }
  // An empty path takes no steps and gives the content folder itself.
  return place;
}

std::optional<std::string> ReadBytes(const files::path& path) {
  std::ifstream file(path, std::ios::binary);
  // Opening a folder as a file can succeed on POSIX systems, so folders are ruled out separately.
  // An empty file is still a result: an empty string, not none.
  if (path.empty() || !file || files::is_directory(path)) return {};
  return std::string(std::istreambuf_iterator<char>(file), {});
}

std::shared_ptr<Asset> MakeAsset(const TypeInfo& type) {
  // create() gives the address of the whole object as void*, so this cast needs Living at its very
  // start. The type must have a create(). If the object is no Asset, the result is null and `made`
  // frees it.
  std::shared_ptr<Living> made(static_cast<Living*>(type.create()));
  return std::dynamic_pointer_cast<Asset>(made);
}

// { "Type": { fields } }
std::shared_ptr<Asset> ReadSettings(const std::string& file, const std::string& text) {
  FieldReader reader("content/" + file);
  Json json;
  try {
    json = Json::Parse(text);
  } catch (const JsonError& error) {
    reader.Error(error.what());
    return nullptr;
  }
  const auto& members = json.Members();
  // Exactly one member has to name the type; {} and a file with two types are errors. The type
  // comes from the file and is not compared with the one asked for: Load<T>() casts afterwards and
  // gives null if they don't fit.
  const TypeInfo* type = members.size() == 1 ? FindType(members[0].first) : nullptr;
  if (!type || !type->living || !type->create || type->hooks & Component::Any) {
    reader.Error("there is no settings type " + (members.empty() ? "" : members[0].first));
    return nullptr;
  }
  std::shared_ptr<Asset> asset = MakeAsset(*type);
  if (asset) reader.Read(*type, members[0].second, asset.get());
  return asset;
}

std::shared_ptr<Asset> LoadNew(std::string_view path, const TypeInfo& type) {
  for (const LoaderOfType& loader : Loaders()) {
    if (loader.type != &type) continue;
    // A type can have several loaders, tried in the order they were added. The first file that
    // exists decides: if it is damaged, no other ending, .json file or maker is tried.
    auto bytes = ReadBytes(Locate(std::string(path) + loader.ending));
    if (!bytes) continue;
    try {
      return loader.load(*bytes);
    } catch (const std::exception& error) {
      LogError("content/{0}{1}: {2}", path, loader.ending, error.what());
      return nullptr;
    }
  }
  std::string file = std::string(path) + ".json";
  if (auto text = ReadBytes(Locate(file))) return ReadSettings(file, *text);
  for (auto [made, maker] : Makers())
    if (made == &type)
      if (auto asset = maker(path)) return *asset;
  LogMissing(path);
  return nullptr;
}

}  // namespace

std::shared_ptr<Asset> Resources::Load(std::string_view path, const TypeInfo& type) {
  if (path.empty()) return nullptr;
  // With one loader for a type named "Mesh", "Cars/Red" gets the key "cars/red|Mesh". A second
  // loader adds the suffix again, which does no harm as long as all loaders are added before the
  // first load.
  std::string key = KeyOf(path);
  // Files of one name may hold different things, such as a picture and its settings.
  for (const LoaderOfType& loader : Loaders())
    if (loader.type == &type) key.append("|").append(type.name);
  // An asset whose last holder has gone locks to null and is loaded anew. A failed load leaves an
  // empty entry, so the next call tries again.
  if (auto asset = found.assets[key].lock()) return asset;
  const bool isLeftEmpty = WorldState<Pictures>().AreLeftOut(type);
  auto asset = isLeftEmpty ? MakeAsset(type) : LoadNew(path, type);
  if (!asset) return nullptr;
  // Path and entry are set before OnRestored(), so that it can read its path, and a request for
  // the same asset from within it gets this one.
  asset->path = path;
  found.assets[key] = asset;
  if (!isLeftEmpty) asset->OnRestored();
  return asset;
}

Ref<SceneObject> Resources::LoadTemplate(std::string_view path) {
  if (path.empty()) return {};
  std::string key = KeyOf(path);
  auto [known, isNew] = found.templates.try_emplace(key);
  // One that has been destroyed is read anew. One that failed, or would contain itself, stays none.
  if (!isNew && (known->second || known->second.Life() == LifeId())) return known->second;
  // A destroyed template still carries its old life number. Once cleared, the entry answers none
  // if the same path is asked for while its tree is being read, which ends the recursion.
  known->second = {};
  SceneObject* root = nullptr;
  if (!Exists(std::string(path) + ".json"))
    for (TemplateMaker maker : TemplateMakers())
      if (auto json = root ? std::nullopt : maker(path)) root = ReadTemplate(path, *json);
  if (!root) root = ReadTemplate(path);
  if (!root) return {};  // the reader has said why
  ObjectTree::Current().Enter(*root, nullptr, *World::Current()._templates);
  // Looked up again instead of using `known`: reading the tree can add other templates, and a
  // rehash of the map invalidates iterators.
  return found.templates[key] = *root;
}

std::optional<std::string> Resources::ReadFile(std::string_view path) {
  // The path needs its ending here, unlike in Load().
  auto bytes = ReadBytes(Locate(path));
  if (!bytes) LogMissing(path);
  return bytes;
}

// True for folders as well, and the ending counts as part of the name.
bool Resources::Exists(std::string_view path) { return !Locate(path).empty(); }

std::vector<std::string> Resources::List(std::string_view folder) {
  std::vector<std::string> names;
  std::error_code ignored;
  if (files::path place = Locate(folder); !place.empty())
    for (const auto& entry : files::directory_iterator(place, ignored))
      if (entry.is_regular_file()) names.push_back(entry.path().stem().string());
  std::sort(names.begin(), names.end());
  return names;
}

bool Resources::AddMaker(const TypeInfo& type, Maker maker) {
  Makers().emplace_back(&type, maker);
  return true;
}

bool Resources::AddTemplateMaker(TemplateMaker maker) {
  // Makers are asked in this order, and the first tree that can be read is used.
  TemplateMakers().push_back(maker);
  return true;
}

bool Resources::AddLoader(const TypeInfo& type, std::string_view ending, Loader loader) {
  Loaders().push_back({&type, std::string(ending), loader});
  return true;
}

}  // namespace zr
