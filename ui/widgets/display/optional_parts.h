#pragma once

#include <string>

#include "foundation/localization/label_localizator.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/late_callback.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"

namespace zr {

// One widget class serves many templates, and each template leaves out the parts that it has no room for. These
// functions write into a part, and do nothing when it is missing.

void SetTextSafe(Ref<Label> label, std::string text);
void SetColorSafe(Ref<Graphic> graphic, const Color& color);

template <class... Values>
void FormatSafe(Ref<FormatLabel> label, const Values&... values) {
  if (label) label->SetText(values...);
}

// Shows the sprite, or hides the image when there is none. An icon that is still on its way to the image is dropped.
void ShowIcon(Ref<Image> image, std::shared_ptr<Sprite> sprite);

// Hides the image and gives the callback for an icon request, which shows it again. Only the image's newest request
// counts, so a reused cell never gets the picture of what it showed before.
LateCallback<const std::shared_ptr<Sprite>&> IconInto(Ref<Image> image);

std::string ToHexRGB(const Color& color);  // "RRGGBB"
// The text in a colour tag, or as it is for an empty colour.
std::string ColoredIf(const std::string& text, const std::string& hexColor);

}  // namespace zr
