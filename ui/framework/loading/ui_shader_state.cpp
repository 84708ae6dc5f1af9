/*
 * Gives groups of images and labels the look stored under a state. Initialize first fetches a
 * material for every image entry from a cache shared by all controllers, keyed by shader and
 * values. ApplyState then only assigns colours and those materials, so switching looks builds
 * nothing new. The overload with names finds the two indexes and passes them to the overload with
 * numbers, which does the work.
 */
#include "ui/framework/loading/ui_shader_state.h"

#include <algorithm>

#include "foundation/scenes/loading_scene_manager.h"
#include "platform/core/log.h"
#include "platform/scene/fingerprint.h"
#include "ui/framework/loading/ui_grayscale.h"

namespace zr {

template struct Registered<UIShaderStateController>;

namespace {

// By what makes the look: the shader and its values, in their order.
std::map<uint64_t, std::shared_ptr<Material>> sharedMaterials;

// Finds or builds the material for a look. The same values listed in another order give another
// key, and so a separate material.
std::shared_ptr<Material> MaterialFor(const UIShaderStateController::ImagesState& state) {
  Fingerprint key;
  // The address is enough to identify a shader: the cached material holds the shader, so the
  // address can't be reused while the entry lives.
  key.Add(state.shader.get());
  for (const auto& value : state.ColorValues) key.Add(std::string_view(value.ColorName)).Add(value.Value);
  for (const auto& value : state.FloatValues) key.Add(std::string_view(value.ValueName)).Add(value.Value);
  // A new key creates an empty slot, and the reference lets the code below fill it in place.
  std::shared_ptr<Material>& material = sharedMaterials[key.Value()];
  if (material) return material;
  material = MakeInterfaceMaterial(state.shader);
  for (const auto& value : state.ColorValues) material->Set(value.ColorName, value.Value);
  for (const auto& value : state.FloatValues) material->Set(value.ValueName, value.Value);
  return material;
}

// Kept only for the subscription that its initialiser makes.
[[maybe_unused]] const auto clearsWithScenes =
    LoadingSceneManager::onClearStaticResources.AddForever(&UIShaderStateController::ClearStaticResources);

}  // namespace

void UIShaderStateController::FloatValue::Describe(FieldTable& table) {
  table.Field("ValueName", &FloatValue::ValueName);
  table.Field("Value", &FloatValue::Value);
}
void UIShaderStateController::ColorValue::Describe(FieldTable& table) {
  table.Field("ColorName", &ColorValue::ColorName);
  table.Field("Color", &ColorValue::Value);
}
void UIShaderStateController::ImagesState::Describe(FieldTable& table) {
  table.Field("Images", &ImagesState::Images, "none");
  table.Field("Shader", &ImagesState::shader);
  table.Field("FloatValues", &ImagesState::FloatValues);
  table.Field("ColorValues", &ImagesState::ColorValues);
  table.Field("Color", &ImagesState::color);
}
void UIShaderStateController::LabelState::Describe(FieldTable& table) {
  table.Field("Label", &LabelState::Label, "none");
  table.Field("Color", &LabelState::color);
}
void UIShaderStateController::State::Describe(FieldTable& table) {
  table.Field("StateName", &State::StateName);
  table.Field("ImageStates", &State::ImageStates, "none");
  table.Field("LabelStates", &State::LabelStates, "none");
}
void UIShaderStateController::GroupStates::Describe(FieldTable& table) {
  table.Field("GroupName", &GroupStates::GroupName);
  table.Field("States", &GroupStates::States, "none");
}
void UIShaderStateController::Describe(FieldTable& table) {
  table.Field("Groups", &UIShaderStateController::Groups, "none");
}

void UIShaderStateController::ClearStaticResources() { sharedMaterials.clear(); }

// Called from OnStarted and from ApplyState, because a look may be applied before the start. The
// flag makes it run once, so entries added to Groups afterwards get no material here.
void UIShaderStateController::Initialize() {
  if (_initialized) return;
  for (GroupStates& group : Groups)
    for (State& state : group.States)
      for (ImagesState& images : state.ImageStates) images.material = MaterialFor(images);
  _initialized = true;
}

// True means that both names were found. If names repeat, the first match is taken.
bool UIShaderStateController::ApplyState(std::string_view groupName, std::string_view stateName) {
  auto group =
      std::find_if(Groups.begin(), Groups.end(), [&](auto& each) { return each.GroupName == groupName; });
  if (group == Groups.end()) {
    LogError("Group with name {0} not found", groupName);
    return false;
  }
  auto& states = group->States;
  auto state =
      std::find_if(states.begin(), states.end(), [&](auto& each) { return each.StateName == stateName; });
  if (state == states.end()) {
    LogError("Group state with name {0} not found", stateName);
    return false;
  }
  // Distances from the beginning turn the iterators into indexes: the third group becomes 2.
  ApplyState(static_cast<int>(group - Groups.begin()), static_cast<int>(state - states.begin()));
  return true;
}

// The try covers the whole body, so a bad index is logged and not thrown to the caller. An index
// of -1 turns into a huge unsigned one, which at() rejects too.
void UIShaderStateController::ApplyState(int group, int state) try {
  Initialize();
  const State& applied = Groups.at(group).States.at(state);
  for (const ImagesState& images : applied.ImageStates)
    for (const Ref<Image>& image : images.Images) {
      image->color = images.color;
      image->material = images.material;
    }
  // Labels come after the images, so an exception among the images leaves the labels with their
  // former colours.
  for (const LabelState& label : applied.LabelStates) label.Label->color = label.color;
} catch (const std::exception& error) {
  LogError("{0}, state {1} of group {2}: {3}", Name(), state, group, error.what());
}

}  // namespace zr
