/*
 * Writes to parts that may be missing and keeps late icons off images that have moved on. Each
 * picture shown on an image that has a counter raises its number, and a callback from IconInto
 * works only while the number is still the one it was given.
 */
#include "ui/widgets/display/optional_parts.h"

#include <cstdio>

#include "ui/framework/rewards/rich_text.h"

namespace zr {

namespace {

// Stands beside an image and counts the pictures that were asked for it.
struct IconRequestCounter : Component {
  int newest = 0;
};

}  // namespace

void SetTextSafe(Ref<Label> label, std::string text) {
  if (label) label->text = std::move(text);
}

void SetColorSafe(Ref<Graphic> graphic, const Color& color) {
  if (graphic) graphic->color = color;
}

void ShowIcon(Ref<Image> image, std::shared_ptr<Sprite> sprite) {
  if (!image) return;
  if (const Ref<IconRequestCounter> counter = image->Get<IconRequestCounter>()) ++counter->newest;
  image->SetEnabled(sprite != nullptr);
  image->sprite = std::move(sprite);
}

LateCallback<const std::shared_ptr<Sprite>&> IconInto(Ref<Image> image) {
  // Made before ShowIcon, which only raises a counter that exists. From 0 it goes to 1, which this
  // request keeps; a second request makes it 2, and the first callback is then dropped. A callback
  // that shows its sprite raises the number too, so it works once.
  const Ref<IconRequestCounter> counter = GetOrCreate<IconRequestCounter>(image);
  ShowIcon(image, nullptr);
  return [image, counter, request = counter ? counter->newest : 0](const std::shared_ptr<Sprite>& sprite) {
    if (counter && counter->newest == request) ShowIcon(image, sprite);
  };
}

std::string ToHexRGB(const Color& color) {
  // Clamped first, so each channel fits two digits: 0.2 gives 51, written as 33. Alpha is left
  // out.
  const auto byte = [](float channel) { return unsigned(RoundToInt(Clamp01(channel) * 255)) & 0xFF; };
  char text[7];
  std::snprintf(text, sizeof text, "%02X%02X%02X", byte(color.r), byte(color.g), byte(color.b));
  return text;
}

std::string ColoredIf(const std::string& text, const std::string& hexColor) {
  return hexColor.empty() ? text : UIColor::GetColoredString(text, hexColor);
}

}  // namespace zr
