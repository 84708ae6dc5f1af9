#pragma once

#include <map>
#include <string>
#include <string_view>

#include "ui/framework/templates/screen_manifest.h"

namespace zr {

class TemplateNode;

// What all screens of one kind share: the canvas, the background, and named regions that wait for their content.
//
//   popup                       backdrop, header, body, footer, close
//   screen, list, tabs, result  the same and tabs
//   plain                       backdrop, close, and nine places from which things grow inwards: topLeft, top (header),
//                               topRight, left, body, right, bottomLeft, footer, bottomRight
class Skeleton {
 public:
  using Regions = std::map<std::string, TemplateNode*, std::less<>>;

  Skeleton(TemplateNode& root, std::string_view kind, const ScreenManifest::Row& row);

  static constexpr std::string_view transitionSound = "ui_transition_default";
  static void SetShowSound(TemplateNode& root, std::string_view event);

  static bool IsKind(std::string_view word);
  static bool IsRegionOfAnyKind(std::string_view word);

  Regions regions;
  const bool isPopup;

  void HideEmptyBars();

 private:
  void BuildPopup(TemplateNode& root);
  void BuildFullScreen(TemplateNode& root, std::string_view kind, const ScreenManifest::Row& row);
  void BuildPlain(TemplateNode& root);
};

}  // namespace zr
