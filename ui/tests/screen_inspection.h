#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

// Looks over what is shown at and below an object as a player would, at the display's present shape. Returns one
// sentence for each fault, which begins with the path of the object:
//  - a text with a raw key, a field's name, an unfilled "{0}", a tag spelled out, or a sign that has no picture;
//  - a text that the selected language has a translation of;
//  - a text that doesn't fit its rectangle, or is broken inside a word;
//  - a text or button that leaves the display, or lies on another one;
//  - a picture without a sprite, which shows as a white box;
//  - a button that a tap doesn't reach.
// What a mask hides, such as the far end of a list, doesn't count.
std::vector<std::string> InspectScreen(const SceneObject& root);

// The texts at and below an object, also those that a mask hides, each behind its object's path. Times, which run by
// themselves, are left out.
std::vector<std::string> ListTexts(const SceneObject& root);

}  // namespace zr
