/*
 * Resolves a path such as "cars/MODEL/BASE_ID/PIECE" to a design, a skin and a piece name, or to
 * nothing if the folder or the design is unknown or steps are left over.
 */
#include "graphics/car_factory/car_path.h"

#include "foundation/text/text.h"

namespace zr {

std::optional<CarPath> CarPath::Parse(std::string_view path, std::string_view folder) {
  const std::vector<std::string_view> steps = Split(path, "/");
  if (steps.size() < 2 || steps[0] != folder) return {};
  CarPath parsed{CarDesign::Find(steps[1]), nullptr, ToLower(steps[1]), ""};
  if (!parsed.design) return {};
  size_t next = 2;
  // A step that names no skin is left for the piece, so "cars/MODEL/look" is the look of the first
  // skin. A design therefore needs at least one skin.
  if (next < steps.size() && (parsed.skin = parsed.design->FindSkin(steps[next]))) ++next;
  if (!parsed.skin) parsed.skin = &parsed.design->skins.front();
  if (next < steps.size()) parsed.piece = steps[next++];
  return next == steps.size() ? std::optional(parsed) : std::nullopt;
}

}  // namespace zr
