/*
 * Translates between scene values, their names and their cities, taking the names from the
 * enumeration's own members, so renaming a member renames the scene to be loaded.
 */
#include "foundation/scenes/scene_name.h"

#include <stdexcept>

#include "platform/core/log.h"

namespace zr {

std::string GetName(SceneName scene) {
  const EnumInfo::Member* member = EnumOf<SceneName>().Find(static_cast<int32_t>(scene));
  if (!member) throw std::invalid_argument("Can't find scene name");
  return std::string(member->name);
}

SceneName GetSceneNameEnum(std::string_view name) {
  if (std::optional<SceneName> scene = ParseEnum<SceneName>(name)) return *scene;
  LogError("Can't find SceneName enum for scene '{0}'!", name);
  return SceneName::NY_BIG;
}

City GetSceneNameCity(std::string_view name) {
  if (name.empty()) return City::None;
  // An unknown name has become NY_BIG by now: "nowhere" logs one error and yields City::NY,
  // whereas "Start" is a known scene and ends in the default case with City::None.
  SceneName scene = GetSceneNameEnum(name);
  switch (scene) {
    case SceneName::NY_BIG: return City::NY;
    case SceneName::LONDON_test: return City::London;
    case SceneName::TOKYO: return City::Tokyo;
    case SceneName::Beijing: return City::Beijing;
    default: LogError("Can't find City for SceneName '{0}'!", scene); return City::None;
  }
}

}  // namespace zr
