#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "ui/framework/icons/pixel_canvas.h"

namespace zr {

// The things that icons are put together from, each as a picture of its own. Sizes are pixels. A function that returns
// nothing doesn't know the name.
struct IconShapes {
  // Plates with a rim: tile, disc, hexagon, shield, ticket.
  static std::optional<PixelCanvas> Plate(std::string_view name, int size, const Color& color);
  // What lies behind larger pictures: sky (from `color` at the top to `lower`), rays, glow, skyline, road.
  static std::optional<PixelCanvas> Scenery(std::string_view name, int width, int height, const Color& color,
                                            const Color& lower);
  // A glyph of the symbol font. Unless it is flat, it is shaded and has a dark outline.
  static std::optional<PixelCanvas> Symbol(const std::string& name, int size, const Color& color,
                                           bool isFlat);
  // No larger than the font has it.
  static std::optional<PixelCanvas> Emoji(std::string_view emoji, int size);
  static PixelCanvas Text(std::string_view text, int size, const Color& color);
};

}  // namespace zr
