#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/canvas/canvas.h"
#include "platform/canvas/rectangle.h"
#include "platform/controls/dropdown.h"
#include "platform/drawing/camera.h"

namespace zr {

// How many of a rectangle's corners lie on the screen, 0 to 4.
int CountCornersVisibleFrom(AnchoredRect& rectangle);
inline bool IsFullyVisible(AnchoredRect& rectangle) { return CountCornersVisibleFrom(rectangle) == 4; }

// Width and height of the box around its corners in the world.
Vec2 GetWorldSize(AnchoredRect& rectangle);

// The outermost canvas above it; none without one.
Ref<Canvas> GetRootCanvas(const AnchoredRect& rectangle);
void CopyFrom(AnchoredRect& rectangle, const AnchoredRect& source);  // place, size, scale and rotation

// Fills a dropdown with one option for each element; choosing one hands it to `onSelected`, if given.
template <class T>
void InitFromList(Dropdown& dropdown, const std::vector<T>& list,
                  const std::function<std::string(const T&)>& makeText,
                  std::function<void(const T&)> onSelected, int selected) {
  std::vector<Dropdown::Option> options;
  for (const T& element : list)
    options.push_back({makeText ? makeText(element) : Format("{0}", element), nullptr});
  dropdown.SetOptions(std::move(options));
  dropdown.onValueChanged.RemoveAll();
  if (onSelected)
    dropdown.onValueChanged.Add(&dropdown, [list, onSelected = std::move(onSelected)](int index) {
      onSelected(list.at(static_cast<size_t>(index)));
    });
  dropdown.SetValue(selected);
}

}  // namespace zr
