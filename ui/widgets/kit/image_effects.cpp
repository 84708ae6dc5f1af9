/*
 * Changes images through sprites, materials and clips. GrayscaleImageContainer hands one shared
 * grey material to the images it collected at creation, while UIGrayScale writes its amount into
 * whatever material its image holds. The other two act each time their object is enabled: one
 * loads a sprite, the other starts a clip.
 */
#include "ui/widgets/kit/image_effects.h"

#include "foundation/objects/animation_extensions.h"
#include "platform/animation/animator.h"
#include "platform/drawing/material.h"
#include "platform/drawing/shader.h"
#include "ui/framework/loading/resources_manager.h"
#include "ui/framework/loading/ui_grayscale.h"

namespace zr {
namespace {

const ShaderId grayscaleAmountId("_GrayscaleAmount");

}  // namespace

void UIImageFromResources::OnEnabled() {
  // An empty path, a failed load or a missing Image leaves the current sprite in place.
  if (_imagePath.empty()) return;
  const std::shared_ptr<Sprite> sprite = ResourcesManager::LoadUI<Sprite>(_imagePath);
  if (const Ref<Image> image = Get<Image>(); image && sprite) image->sprite = sprite;
}

void GrayscaleImageContainer::OnCreated() {
  _images = Object().GetAllInChildren<Image>();
  _material = MakeInterfaceMaterial(_grayscaleShader);
  _material->name = "grayscale_local";
  // Full grey is set once here. Switching only hands out or clears the material, so SetGrayScale
  // has to come after OnCreated to have an effect.
  _material->Set(grayscaleAmountId, 1.f);
}

void GrayscaleImageContainer::SetGrayScale(bool gray) {
  for (const Ref<Image>& image : _images)
    if (image) image->material = gray ? _material : nullptr;
}

void UIGrayScale::OnFrame() {
  // The amount goes into the material itself, so other images that share it turn equally grey.
  if (const auto& material = Get<Image>()->material) material->Set(grayscaleAmountId, _grayScaleAmount);
}

void PlayAnimationAutomatically::OnEnabled() {
  if (_animation) StartRoutine(PlayUnscaled(_animation, {}));
}

void UIImageFromResources::Describe(FieldTable& table) {
  table.Field("imagePath", &UIImageFromResources::_imagePath);
}
template struct Registered<UIImageFromResources>;

void GrayscaleImageContainer::Describe(FieldTable& table) {
  table.Field("grayscaleShader", &GrayscaleImageContainer::_grayscaleShader);
}
template struct Registered<GrayscaleImageContainer>;

void UIGrayScale::Describe(FieldTable& table) {
  table.Field("grayScaleAmount", &UIGrayScale::_grayScaleAmount);
}
template struct Registered<UIGrayScale>;

void PlayAnimationAutomatically::Describe(FieldTable& table) {
  table.Field("animation", &PlayAnimationAutomatically::_animation, "none");
}
template struct Registered<PlayAnimationAutomatically>;

}  // namespace zr
