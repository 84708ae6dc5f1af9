/*
 * Greys interface images by giving them a shared material and changing its values. The components
 * collect the images below their object when they start, while the controller is handed its images
 * and labels in named groups. Once the material is attached, one change to it reaches all its
 * images. Labels have no such material here, so the controller recolours them one by one.
 */
#include "ui/framework/loading/ui_grayscale.h"

#include <algorithm>

#include "foundation/maths/math_utils.h"
#include "platform/content/resources.h"

namespace zr {

template struct Registered<UIGrayscale>;
template struct Registered<UIGrayscaleWithTint>;

namespace {

// Writes the amount under both names, so a shader that reads either one follows.
void SetAmount(Material& material, float amount) {
  for (const char* name : {"_GrayscaleAmount", "_Grayscale"}) material.Set(name, amount);
}

}  // namespace

std::shared_ptr<Material> MakeInterfaceMaterial(std::shared_ptr<Shader> shader) {
  auto material = std::make_shared<Material>();
  // Falls back to the grey shader when none is given.
  material->shader = shader ? std::move(shader) : Resources::Load<Shader>("shaders/interface_grayscale");
  material->blend = Material::Blend::Alpha;
  material->cull = Material::Cull::None;
  material->testsDepth = material->writesDepth = false;
  return material;
}

void UIGrayscale::Describe(FieldTable& table) {
  table.Field("shader", &UIGrayscale::_shader);
  table.Field("grayscale", &UIGrayscale::_grayscale);
  table.Field("skipImages", &UIGrayscale::_skipImages, "none");
}

// Made on first use, so an amount set before Setup is already in the material when the images
// receive it.
Material& UIGrayscale::MakeMaterial() {
  if (!_material) _material = MakeInterfaceMaterial(_shader);
  return *_material;
}

void UIGrayscale::Setup() {
  Material& material = MakeMaterial();
  for (const char* side : {"_SoftnessTop", "_SoftnessBottom", "_SoftnessLeft", "_SoftnessRight"})
    material.Set(side, 1.0f);
  // Runs once at start: an image added below later keeps its own material.
  for (const Ref<Image>& image : Object().GetAllInChildren<Image>(true))
    if (std::find(_skipImages.begin(), _skipImages.end(), image) == _skipImages.end())
      image->material = _material;
}

void UIGrayscale::SetGrayscale(float amount) { SetAmount(MakeMaterial(), amount); }

void UIGrayscaleWithTint::Describe(FieldTable& table) {
  UIGrayscale::Describe(table);
  table.Field("tintColor", &UIGrayscaleWithTint::_tintColor);
  table.Field("toneColor", &UIGrayscaleWithTint::_toneColor);
  table.Field("brightness", &UIGrayscaleWithTint::_brightness);
}

// Sets all four values together; the inherited overload with only an amount leaves tint, tone and
// brightness as they were.
void UIGrayscaleWithTint::SetGrayscale(float amount, const Color& tint, const Color& tone, float brightness) {
  Material& material = MakeMaterial();
  SetAmount(material, amount);
  material.Set("_Color", tint);
  material.Set("_ColorTone", tone);
  material.Set("_BrightnessAmount", brightness);
}

// Images get the new material at once, but the level is only stored until SetGrayscale is called.
// Adding a name again replaces the whole group.
void UIGrayscaleController::AddGroup(const std::string& name, std::vector<Ref<Image>> images,
                                     std::vector<Ref<Label>> labels, std::shared_ptr<Shader> shader,
                                     float level, bool saveLabelColors) {
  GrayscaleGroup group{
      std::move(images), std::move(labels), level, MakeInterfaceMaterial(std::move(shader)), {},
      saveLabelColors};
  // An empty label still takes a slot, which keeps LabelColors in step with Labels by index.
  if (saveLabelColors)
    for (const Ref<Label>& label : group.Labels) group.LabelColors.push_back(label ? label->color : Color());
  for (const Ref<Image>& image : group.Images)
    if (image) image->material = group.Mat;
  _groups.insert_or_assign(name, std::move(group));
}

void UIGrayscaleController::SetGrayscale(std::string_view name, bool on, bool reattach) {
  auto found = _groups.find(name);
  if (found == _groups.end()) return;
  GrayscaleGroup& group = found->second;
  if (reattach)
    for (const Ref<Image>& image : group.Images)
      if (image) image->material = group.Mat;
  // With a level of 0.8, on writes 0.8 and off writes 0.
  float amount = on ? group.GrayscaleLevel : 0;
  group.Mat->Set(_grayscaleValueName, amount);
  group.Mat->Set("_GrayscaleAmount", amount);  // what the game's own shader reads
  for (size_t i = 0; i < group.Labels.size(); ++i) {
    if (!group.Labels[i]) continue;
    Color& color = group.Labels[i]->color;
    // Starting from the saved colour keeps repeated calls from greying a grey, and is what brings
    // the colour back on switching off. Without saved colours, off leaves the label as it is.
    if (group.IsLabelColorsSaved) color = group.LabelColors[i];
    if (on) color = ToGrayscale(color);
  }
}

void UIGrayscaleController::SetGroupMaterialFloat(std::string_view name, std::string_view valueName,
                                                  float value) {
  // An unknown group is ignored, as in SetGrayscale.
  if (auto found = _groups.find(name); found != _groups.end()) found->second.Mat->Set(valueName, value);
}

}  // namespace zr
