#pragma once

#include <string>

#include "platform/content/content_tree.h"
#include "platform/scene/object_tree.h"
#include "ui/framework/screens/empty_screen.h"
#include "ui/framework/screens/screen_controller.h"
#include "ui/framework/templates/layout_builder.h"

namespace zr {

// Opens the empty screen with these lines on it, which are written as those below `plain` in a layout file
// (content/ui/README.md). It shows pieces that no screen of the game needs, and stands below the popups of tests.
inline Ref<BaseScreen> OpenSheet(const std::string& lines = {}) {
  constexpr const char* path = "ui/EmptyScreen";
  SceneObject& sheet = *ReadTemplate(path, BuildLayout(path, "plain +EmptyScreen\n" + lines));
  ScreenController& screens = ScreenController::Instance();
  const Ref<BaseScreen> screen = screens.PushScreen(screens.CreateScreen(Ref<SceneObject>(sheet)));
  ObjectTree::DeleteTree(sheet);
  return screen;
}

}  // namespace zr
