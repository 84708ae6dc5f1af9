/*
 * Turns scene and template JSON into objects with components. ReadScene and ReadTemplate give each
 * top-level entry to a TreeReader, whose Build makes or copies an object and whose Overlay applies
 * the entry to it, going down through the children. Component members are only queued on the way.
 * Finish has to come last, as it reads the queue with paths resolved against the complete list of
 * roots, which it then gives away.
 */
#include "platform/content/content_tree.h"

#include "platform/content/field_io.h"
#include "platform/content/resources.h"
#include "platform/core/json.h"
#include "platform/core/log.h"
#include "platform/physics/physics.h"
#include "platform/scene/object_tree.h"

namespace zr {
namespace {

// First the whole tree is built, then the fields are read, so that references find their objects.
class TreeReader : FieldReader {
 public:
  TreeReader(std::string file, bool isScene) : FieldReader(std::move(file)), _isScene(isScene) {}

  SceneObject* Build(const Json& json, SceneObject* parent) {
    const std::string& path = json["template"].AsText();
    SceneObject* object = nullptr;
    if (!path.empty()) {
      if (Ref<SceneObject> original = Resources::LoadTemplate(path))
        object = &ObjectTree::Current().CopyTree(*original);
      else
        Error("there is no template " + path);
    }
    // Also reached when the template failed to load, so that the entry's changes and children
    // still have an object: "cars/wheel" gives the name "wheel". Without a slash, npos + 1 wraps
    // to 0 and the whole path is taken.
    if (!object) object = &ObjectTree::NewObject(path.substr(path.rfind('/') + 1));
    if (parent)
      ObjectTree::Adopt(*parent, *object);
    else
      _roots.push_back(object);
    Overlay(json, *object);
    return object;
  }

  std::vector<SceneObject*> Finish() {
    for (const Fields& fields : _fields) {
      _component = fields.component;
      Step object(*this, ", ", PathOf(fields.component->Object()));
      Step type(*this, ", ", fields.component->Type().name);
      Read(fields.component->Type(), fields.members, fields.component);
    }
    return std::move(_roots);
  }

 private:
  struct Fields {
    Component* component;
    // A copy, because the JSON of an included file is gone before Finish runs.
    Json members;
  };

  // What a file says of an object besides its components and children.
  struct Head {
    std::string name, tag;
    bool active = true;
    Vec3 position, scale = Vec3::One();
    Quat rotation;
    static void Describe(FieldTable& table) {
      table.Field("name", &Head::name).Field("tag", &Head::tag).Field("active", &Head::active);
      table.Field("position", &Head::position)
          .Field("rotation", &Head::rotation)
          .Field("scale", &Head::scale);
    }
  };

  void Overlay(const Json& json, SceneObject& object) {
    // Starts from the object's present values, so keys that are left out keep what the template's
    // copy had.
    Head head{object.name,         object.tag,
              object.IsActive(),   object.LocalPosition(),
              object.LocalScale(), object.LocalRotation()};
    if (json["name"].IsText()) object.name = json["name"].AsText();
    Step step(*this, object.Parent() ? "/" : ", ", object.name);
    if (!json.IsObject()) return Error("an object in braces is needed");
    // Read reports every key that Head doesn't describe, so the keys handled elsewhere are taken
    // out first. "name" stays in, which gets a name that isn't text reported.
    Json rest = json;
    for (const char* own : {"template", "layer", "components", "children"}) rest.Remove(own);
    Read(rest, head);
    object.tag = head.tag;
    ObjectTree::SetFlag(object, head.active);
    object.SetLocalPose(head.position, head.rotation);
    object.SetLocalScale(head.scale);
    if (json.Has("layer")) ReadLayer(json["layer"], object);
    if (json.Has("components") && !json["components"].IsObject())
      Error("its components are needed in braces");
    if (json.Has("children") && !json["children"].IsArray()) Error("its children are needed as a list");
    for (const auto& [type, value] : json["components"].Members()) AddComponents(type, value, object);

    // Counted before the loop adds any: entries are matched with inherited children only, so two
    // new children of the same name remain two objects.
    size_t inherited = object.Children().size();
    for (const Json& child : json["children"].Items()) {
      SceneObject* known = nullptr;
      for (size_t i = 0; i < inherited && !known; ++i)
        if (object.Children()[i]->name == child["name"].AsText()) known = object.Children()[i];
      known ? Overlay(child, *known) : void(Build(child, &object));
    }
  }

  void ReadLayer(const Json& json, SceneObject& object) {
    // The range is checked in 64 bits, before the cast to int could turn 4294967296 into layer 0.
    int64_t layer = json.IsText() ? Layers::Find(json.AsText()) : json.IsInteger() ? json.AsInteger() : -1;
    if (layer < 0 || layer > 31) return Error("there is no layer " + json.Write());
    object.layer = static_cast<int>(layer);
  }

  void AddComponents(const std::string& name, const Json& json, SceneObject& object) {
    const TypeInfo* type = FindType(name);
    if (!type || !(type->hooks & Component::Any) || !type->create)
      return Error("there is no component type " + name);
    size_t count = json.IsArray() ? json.Items().size() : 1;
    // Pairs the nth entry with the nth component of this type. With BoxCollider, Body, BoxCollider
    // present and three BoxCollider entries, the first two overlay indices 0 and 2, and the third
    // makes a new component.
    for (size_t i = 0, next = 0; i < count; ++i, ++next) {
      const auto& present = object.Components();
      while (next < present.size() && &present[next]->Type() != type) ++next;
      Component& component = next < present.size() ? *present[next] : ObjectTree::NewComponent(object, *type);
      Json members = json.IsArray() ? json[i] : json;
      if (!members.IsObject()) Error(name + " needs its fields in braces");
      // A type with its own "enabled" field gets it through Finish like any other. Otherwise it is
      // the component's flag, and is removed so that Read doesn't report it.
      if (members.Has("enabled") && !type->Find("enabled")) {
        ObjectTree::SetFlag(component, members["enabled"].AsBool());
        members.Remove("enabled");
      }
      _fields.push_back({&component, std::move(members)});
    }
  }

  SceneObject* FindObject(const Json& reference) const override {
    return reference.IsText() ? FindByPath(reference.AsText()) : FieldReader::FindObject(reference);
  }

  // Works only while Finish has set _component, where relative paths start. In a scene
  // "/Car/lamps" picks the root "Car" and looks for "lamps" below it; in a template "/lamps" is
  // already below the only root.
  SceneObject* FindByPath(std::string_view path) const {
    SceneObject* object = &_component->Object();
    if (path.starts_with('/')) {
      path.remove_prefix(1);
      object = _roots[0];
      if (_isScene) {
        std::string_view name = path.substr(0, path.find('/'));
        path.remove_prefix(std::min(path.size(), name.size() + 1));
        auto root =
            std::find_if(_roots.begin(), _roots.end(), [name](auto* each) { return each->name == name; });
        if (root == _roots.end()) return nullptr;
        object = *root;
      }
    }
    // Each round climbs one parent and drops "../"; a closing ".." has just two characters, hence
    // the min. Climbing above a root gives null, which ends the loop and the search.
    while (object && path.starts_with("..")) {
      object = object->Parent().Get();
      path.remove_prefix(std::min<size_t>(path.size(), 3));
    }
    return object ? path == "." ? object : object->Find(path).Get() : nullptr;
  }

  static std::string PathOf(const SceneObject& object) {
    auto parent = object.Parent();
    return parent ? PathOf(*parent) + "/" + object.name : object.name;
  }

  bool _isScene;
  std::vector<SceneObject*> _roots;
  std::vector<Fields> _fields;
  const Component* _component = nullptr;  // whose fields are being read
};

std::optional<Json> ReadJson(const std::string& path) {
  auto text = Resources::ReadFile(path + ".json");
  if (!text) return {};
  try {
    return Json::Parse(*text);
  } catch (const JsonError& error) {
    LogError("content/{0}.json: {1}", path, error.what());
    return {};
  }
}

}  // namespace

std::optional<std::vector<SceneObject*>> ReadScene(std::string_view name) {
  std::string path = "scenes/" + std::string(name);
  auto json = ReadJson(path);
  if (!json) return {};
  TreeReader reader("content/" + path + ".json", true);
  for (const Json& entry : (*json)["objects"].Items()) {
    if (!entry.Has("include")) {
      reader.Build(entry, nullptr);
      continue;
    }
    // Included objects join the same reader, so references work across both files. Includes go one
    // level deep, and one that can't be read makes the whole scene come back as none.
    const auto included = ReadJson(entry["include"].AsText());
    if (!included) return {};
    for (const Json& object : (*included)["objects"].Items()) reader.Build(object, nullptr);
  }
  return reader.Finish();
}

SceneObject* ReadTemplate(std::string_view path) {
  auto json = ReadJson(std::string(path));
  return json ? ReadTemplate(path, *json) : nullptr;
}

SceneObject* ReadTemplate(std::string_view path, const Json& json) {
  TreeReader reader("content/" + std::string(path) + ".json", false);
  // Without a parent, Build adds exactly one root whatever the JSON holds, so index 0 exists
  // below.
  reader.Build(json, nullptr);
  return reader.Finish()[0];
}

}  // namespace zr
