#pragma once

#include <cstdlib>
#include <vector>

#include "platform/canvas/graphic.h"

namespace zr {

// Shows a rise or a fall as a number of arrows: the last |delta| of the images, upside down for a fall.
inline void SetChangeArrows(const std::vector<Ref<Image>>& arrows, int delta, const Color& positive,
                            const Color& negative) {
  for (int i = 0; i < std::ssize(arrows); i++) {
    arrows[i]->color = delta < 0 ? negative : positive;
    arrows[i]->Object().SetLocalScale({1, delta < 0 ? -1.f : 1.f, 1});
    arrows[i]->Object().SetActive(i >= std::ssize(arrows) - std::abs(delta));
  }
}

}  // namespace zr
