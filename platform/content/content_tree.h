#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace zr {

class Json;
class SceneObject;

// Scenes and templates as files that people read and edit:
//
//   { "objects": [                                     // a scene; a template is one object by itself
//     { "name": "Car", "tag": "Player", "layer": "Cars", "position": [0, 1, 0], "rotation": [0, 90, 0],
//       "components": {
//         "Body": { "mass": 1200 },
//         "Lamps": { "left": "lamps/left", "settings": "settings/lamps" },
//         "BoxCollider": [{ "size": [2, 1, 4] }, { "size": [1, 1, 2], "enabled": false }]   // two of one type
//       },
//       "children": [
//         { "name": "lamps", "active": false },
//         { "template": "cars/wheel", "name": "wheelFL", "components": { "Wheel": { "radius": 0.4 } } }
//       ] } ] }
//
// Whatever is left out keeps its default. An object with a template is a copy of content/<path>.json, and its other
// members are changes to that copy: a component of a type that it has and a child with the name of one that it has are
// overlaid, others are added. Among a scene's objects, { "include": "scenes/race" } stands for all objects of that file.
//
// A reference is a path: "wheel/rim" below the component's own object, "." itself, "../lamp" from its parent, "/Car/lamps"
// from the top of the file (in a template the top is the template's own object). Where a component is wanted it means
// the first of that type on the object. { "template": "effects/smoke" } refers to a template itself.
//
// Errors name file, object and field, and reading goes on without the damaged part. Nothing is read of a file that
// isn't JSON.

// content/scenes/<name>.json: its root objects, not yet in any scene. None when it is missing or isn't JSON.
std::optional<std::vector<SceneObject*>> ReadScene(std::string_view name);
// content/<path>.json
SceneObject* ReadTemplate(std::string_view path);
SceneObject* ReadTemplate(std::string_view path, const Json& json);

}  // namespace zr
