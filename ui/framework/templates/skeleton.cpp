/*
 * Builds the frame of a screen before its content exists: the canvas, a backdrop and empty nodes,
 * recorded by name in `regions`. The constructor picks one of three builders by kind, and callers
 * then add children to the regions. The pointers belong to the tree under the root, so a Skeleton
 * must not be used after that tree is gone. HideEmptyBars has to come last, when the content is in
 * place.
 */
#include "ui/framework/templates/skeleton.h"

#include <algorithm>

#include "ui/framework/templates/standard_controls.h"
#include "ui/framework/templates/template_node.h"
#include "ui/framework/templates/theme.h"

namespace zr {
namespace {

// Each place with its anchor, where {0, 0} is the lower left corner and {1, 1} the upper right
// one. BuildPlain makes a node of each, and IsRegionOfAnyKind takes the names from here.
constexpr std::pair<std::string_view, Vec2> plainPlaces[] = {
    {"topLeft", {0, 1}},    {"top", {0.5f, 1}},     {"topRight", {1, 1}},
    {"left", {0, 0.5f}},    {"body", {0.5f, 0.5f}}, {"right", {1, 0.5f}},
    {"bottomLeft", {0, 0}}, {"footer", {0.5f, 0}},  {"bottomRight", {1, 0}}};

TemplateNode& AddSafeArea(TemplateNode& root) {
  TemplateNode& safe = root.Add("safeArea");
  safe.Stretch();
  safe.Component("SafeAreaFitter");
  return safe;
}

void PaintStripes(TemplateNode& backdrop) {
  backdrop.Box("screen");
  for (float i : {0.0f, 1.0f, 2.0f}) {
    TemplateNode& stripe = backdrop.Add("stripe");
    // Each stripe is wider than the one before: they span 0.15 to 0.22, 0.45 to 0.58 and 0.75 to
    // 0.94 of the width.
    stripe.Place({0.15f + 0.3f * i, 0}, {0.22f + 0.36f * i, 1}, {0.5f, 0.5f}, {}, {});
    stripe.Box("stripe", false);
  }
}

}  // namespace

Skeleton::Skeleton(TemplateNode& root, std::string_view kind, const ScreenManifest::Row& row)
    : isPopup(kind == "popup") {
  root.Stretch();
  for (const char* type : {"Canvas", "CanvasScaler", "Raycaster"}) root.Component(type);
  TemplateNode& backdrop = root.Add("backdrop");
  backdrop.Stretch();
  // Must be set before the builders run, because BuildFullScreen paints its stripes on this
  // region.
  regions["backdrop"] = &backdrop;
  if (isPopup)
    BuildPopup(root);
  else if (kind == "plain")
    BuildPlain(root);
  else
    BuildFullScreen(root, kind, row);
  // Plain screens show without a sound.
  if (kind == "plain") return;
  SetShowSound(root, isPopup            ? "menu_small_popup_appear"
                     : kind == "result" ? "hud_result_screen_appear"
                                        : transitionSound);
}

// The sound stops on hiding, because a screen is also active for a moment while it is made.
void Skeleton::SetShowSound(TemplateNode& root, std::string_view event) {
  root.Component("SoundEventMono") = Json::Object{
      {"startEvent", "Enable"}, {"stopEvent", "Disable"}, {"sound", Json::Object{{"eventName", event}}}};
}

bool Skeleton::IsKind(std::string_view word) {
  static constexpr std::string_view kinds[] = {"popup", "screen", "list", "tabs", "result", "plain"};
  return std::ranges::count(kinds, word) > 0;
}

bool Skeleton::IsRegionOfAnyKind(std::string_view word) {
  // "body" and "footer" are found among the plain places. "header" isn't there, since that table
  // calls the same place "top".
  return word == "backdrop" || word == "header" || word == "tabs" || word == "close" ||
         std::ranges::any_of(plainPlaces, [word](auto& place) { return place.first == word; });
}

void Skeleton::HideEmptyBars() {
  // Looks the regions up with find, because popups and plain screens have no "tabs". A bar counts
  // as empty when it has no child, so this must run after the content was added.
  for (const char* region : {"footer", "tabs"})
    if (auto found = regions.find(region); found != regions.end() && found->second->children.empty())
      found->second->active = false;
}

void Skeleton::BuildPopup(TemplateNode& root) {
  TemplateNode& panel = root.Add("panel");
  panel.PlaceAt({0.5f, 0.5f}, {}, {1040, 400});
  panel.Box("panel");
  panel.Arrange(Axis::Vertical, Anchor::UpperCenter, {70, 64}, true);
  // The panel starts 400 high, and the fitter then makes its height follow the column of body and
  // footer.
  panel.Component("ContentSizeFitter").Set("vertical", "Preferred");
  // It pops up, also while the game is paused.
  panel.Component("CanvasGroup");
  panel.Component("ClipPlayer").Set("playOnEnable", true);
  panel.Component("ClipPlayer").Set("realTime", true);

  TemplateNode& header = panel.Add("header");
  // Centered on the panel's upper edge, so half of the header's 100 stands out above it. Without
  // ignoreLayout the panel's column would line it up with the body and the footer.
  header.Place({0.5f, 1}, {0.5f, 1}, {0.5f, 0.5f}, {0, 0}, {0, 100});
  header.Component("LayoutElement").Set("ignoreLayout", true);
  header.Arrange(Axis::Horizontal, Anchor::MiddleCenter);
  header.Component("ContentSizeFitter").Set("horizontal", "Preferred");

  TemplateNode& body = panel.Add("body");
  body.Stretch();
  body.Arrange(Axis::Vertical, Anchor::MiddleCenter);
  body.Component("LayoutElement").Set("minimum", ToJson({-1, 150}));

  TemplateNode& footer = panel.Add("footer");
  footer.Arrange(Axis::Horizontal, Anchor::MiddleCenter);
  // "close" is the panel itself, so that a close button sits at the panel's corner and not at the
  // screen's.
  regions.insert({{"header", &header}, {"body", &body}, {"footer", &footer}, {"close", &panel}});
}

void Skeleton::BuildFullScreen(TemplateNode& root, std::string_view kind, const ScreenManifest::Row& row) {
  constexpr float margin = 60, tabsWidth = 340;
  const Theme& theme = Theme::Instance();
  const bool isResult = kind == "result";
  // Stripes are only painted when the row's fields name no background.
  if (row.fields["background"].IsNull()) PaintStripes(*regions["backdrop"]);
  TemplateNode& safe = AddSafeArea(root);

  TemplateNode& header = safe.Add("header");
  header.Place({0, 1}, {1, 1}, {0.5f, 1}, {}, {0, theme.header});
  header.Arrange(Axis::Horizontal, isResult ? Anchor::MiddleCenter : Anchor::MiddleLeft, {margin, 0});
  if (!row.title.empty())
    StandardControls::AddTitle(header, "screenTitle", row.title, false).Component("LabelLocalizator");

  // The footer's bar goes on below notches and round corners; what stands on it doesn't.
  constexpr float overhang = 300;
  TemplateNode& footer = safe.Add("footer");
  // With the anchors at both sides, the size is added to the safe area's width: 300 more on the
  // left and on the right. The padding below adds the same 300 again, so the content still starts
  // 60 inside the safe area.
  footer.Place({0, 0}, {1, 0}, {0.5f, 0}, {}, {2 * overhang, theme.footer});
  footer.Box("bar", false);
  footer.Arrange(Axis::Horizontal, isResult ? Anchor::MiddleCenter : Anchor::MiddleRight,
                 {margin + overhang, 0});

  TemplateNode& tabs = safe.Add("tabs");
  // Fills the height between the footer and the header. With a footer of 120 and a header of 100,
  // the column is 220 shorter than the safe area and its center moves up by 10, which leaves 120
  // below and 100 above.
  tabs.Place({0, 0}, {0, 1}, {0, 0.5f}, {40, (theme.footer - theme.header) / 2},
             {tabsWidth, -theme.footer - theme.header});
  tabs.Arrange(Axis::Vertical, Anchor::UpperLeft, {0, 20}, true);

  TemplateNode& body = safe.Add("body");
  // The tabs take up 40 to 380 from the left, so a body at 340 + 80 = 420 keeps a gap of 40 to
  // them.
  body.Stretch(kind == "tabs" ? tabsWidth + 80 : margin, theme.footer + 10, margin, theme.header);
  body.Component("FlowLayout").Set("spacing", ToJson({theme.spacing, theme.spacing}));
  body.Component("FlowLayout").Set("childAlignment", "MiddleCenter");
  regions.insert(
      {{"header", &header}, {"body", &body}, {"footer", &footer}, {"tabs", &tabs}, {"close", &safe}});
}

void Skeleton::BuildPlain(TemplateNode& root) {
  TemplateNode& safe = AddSafeArea(root);
  for (const auto& [name, anchor] : plainPlaces) {
    TemplateNode& place = safe.Add(name);
    // Moves each place from the edge towards the middle: topLeft, at {0, 1}, goes 40 to the right
    // and 30 down, while body, at {0.5, 0.5}, stays where it is.
    place.PlaceAt(anchor, Vec2{(0.5f - anchor.x) * 80, (0.5f - anchor.y) * 60}, {0, 0});
    place.Arrange(Axis::Vertical, Anchor::MiddleCenter);
    place.Component("ContentSizeFitter").Set("horizontal", "Preferred");
    place.Component("ContentSizeFitter").Set("vertical", "Preferred");
    regions.emplace(name, &place);
  }
  // A second name for the same node, so that content meant for a header also finds its place on
  // plain screens.
  regions["header"] = regions["top"];
  regions["close"] = &safe;
}

}  // namespace zr
