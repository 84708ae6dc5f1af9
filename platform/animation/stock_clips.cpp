/*
 * Builds clips from nothing but a name. A name is first reduced to a motion, which decides both
 * the curves of the clip and whether the state of that name lasts. Clips are made once and then
 * shared, so a change to one reaches everybody who holds it.
 */
#include "platform/animation/stock_clips.h"

#include <algorithm>
#include <cctype>
#include <map>

#include "platform/animation/animator.h"

namespace zr {

namespace {

enum class Motion { Rest, Press, Disable, Show, Hide, Pulse, Punch };

// The first word that the name contains decides.
constexpr std::pair<std::string_view, Motion> words[] = {
    {"idle", Motion::Rest},      {"normal", Motion::Rest},   {"highlighted", Motion::Rest},
    {"selected", Motion::Rest},  {"pressed", Motion::Press}, {"disabled", Motion::Disable},
    {"inactive", Motion::Rest},  {"active", Motion::Rest},   {"loop", Motion::Pulse},
    {"flash", Motion::Pulse},    {"blink", Motion::Pulse},   {"pulse", Motion::Pulse},
    {"disappear", Motion::Hide}, {"hide", Motion::Hide},     {"close", Motion::Hide},
    {"fadeout", Motion::Hide},   {"appear", Motion::Show},   {"show", Motion::Show},
    {"open", Motion::Show},      {"fadein", Motion::Show}};
// Whole names, because they hide in many words.
constexpr std::pair<std::string_view, Motion> names[] = {{"on", Motion::Show},
                                                         {"in", Motion::Show},
                                                         {"off", Motion::Hide},
                                                         {"out", Motion::Hide},
                                                         {"end", Motion::Hide}};

// Whole names go first, also behind an underscore: "fade_out" hides because of "_out", though none
// of the words is in it. A name without a match, even an empty one, becomes a Punch.
Motion MotionOf(std::string_view name) {
  std::string lower(name);
  // The parameter is unsigned because tolower is undefined for negative characters.
  std::transform(lower.begin(), lower.end(), lower.begin(), [](unsigned char c) { return std::tolower(c); });
  for (auto& [word, motion] : names)
    if (lower == word || lower.ends_with("_" + std::string(word))) return motion;
  // The order of the table counts: "disappear" contains "appear" and has to be found first, or it
  // would show instead of hide.
  for (auto& [word, motion] : words)
    if (lower.find(word) != std::string::npos) return motion;
  return Motion::Punch;
}

}  // namespace

// The motions that do not last end at factor 1 for scale and alpha, so leaving them causes no
// jump. Hide ends at alpha 0 and has to stay there.
bool IsLastingStockState(std::string_view name) {
  Motion motion = MotionOf(name);
  return motion != Motion::Show && motion != Motion::Punch && motion != Motion::Press;
}

std::shared_ptr<AnimatorController> AnimatorController::Stock() {
  auto controller = std::make_shared<AnimatorController>();
  controller->stock = true;
  return controller;
}

// The key is the name as it was given, so "Hide" and "hide" get clips of their own with the same
// motion.
std::shared_ptr<AnimationClip> StockClip(std::string_view name) {
  static std::map<std::string, std::shared_ptr<AnimationClip>, std::less<>> clips;
  if (auto known = clips.find(name); known != clips.end()) return known->second;
  auto clip = std::make_shared<AnimationClip>();
  clip->name = name;
  // The tracks move the player itself and are relative, so 1 means unchanged. The length grows to
  // the last key of the longest track.
  auto add = [&](const char* value, std::vector<Vec2> points) {
    clip->length = std::max(clip->length, points.back().x);
    clip->tracks.push_back({"", value, Curve::Smooth(std::move(points)), true});
  };
  switch (MotionOf(name)) {
    case Motion::Rest: break;
    case Motion::Press: add("scale", {{0, 1}, {0.06f, 0.92f}, {0.15f, 1}}); break;
    // Both keys have the same value, which makes this a constant: half the alpha from the start.
    case Motion::Disable: add("alpha", {{0, 0.5f}, {0.01f, 0.5f}}); break;
    case Motion::Show:
      add("alpha", {{0, 0}, {0.15f, 1}, {0.35f, 1}});
      add("scale", {{0, 0.8f}, {0.2f, 1.05f}, {0.35f, 1}});
      break;
    case Motion::Hide:
      add("alpha", {{0, 1}, {0.25f, 0}});
      add("scale", {{0, 1}, {0.25f, 0.9f}});
      break;
    case Motion::Pulse:
      // Starts and ends at 1, so that the loop closes without a jump.
      add("scale", {{0, 1}, {0.4f, 1.06f}, {0.8f, 1}});
      clip->loop = true;
      break;
    case Motion::Punch: add("scale", {{0, 1}, {0.1f, 1.12f}, {0.3f, 0.98f}, {0.4f, 1}}); break;
  }
  return clips[std::string(name)] = clip;
}

}  // namespace zr
