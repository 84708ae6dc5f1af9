/*
 * Lights stars and colours them by how many are lit. UIStars counts its active children each frame
 * and loads the colour list only when the number has changed, while UIThreeStars switches its own
 * list of stars on request and can trigger an animation for the count.
 */
#include "ui/widgets/display/ui_stars.h"

#include <algorithm>

#include "foundation/time/coroutine_starter.h"
#include "ui/framework/loading/resources_manager.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<UIStarsData>;
template struct Registered<UIStars>;
template struct Registered<UIThreeStars>;

Color UIStarsData::GetColorByIdx(int count) const {
  // With three colours, a count of 5 takes the last and a count of 0 the first. The empty list is
  // handled apart, because clamp needs an upper bound that is not below the lower one.
  return colors.empty() ? Color{} : colors[size_t(std::clamp(count - 1, 0, int(colors.size()) - 1))];
}

void UIStarsData::Describe(FieldTable& table) { table.Field("colors", &UIStarsData::colors); }

int UIStars::GetActiveCount() const {
  return int(std::ranges::count_if(Object().Children(), &SceneObject::IsActive));
}

// Uses the count from the last check in OnFrame and does not count again.
void UIStars::UpdateColor() {
  const Color color =
      ResourcesManager::LoadUI<UIStarsData>("ScreenData/UIStarsData")->GetColorByIdx(_activeCount);
  for (const Ref<Image>& image :
       _setupColorOnlyThese.empty() ? Object().GetAllInChildren<Image>() : _setupColorOnlyThese)
    SetColorSafe(image, color);
}

void UIStars::OnFrame() {
  if (!_checkChildren) return;
  const int count = GetActiveCount();
  // The new count is stored before UpdateColor reads it. It starts at 0, so a row with no active
  // child is not coloured until one appears.
  if (std::exchange(_activeCount, count) != count) UpdateColor();
}

void UIStars::Describe(FieldTable& table) {
  table.Field("setupColorOnlyThese", &UIStars::_setupColorOnlyThese, "none");
  table.Field("checkChildren", &UIStars::_checkChildren);
}

void UIThreeStars::Set(int count, bool withEffect) {
  for (int i = 0; i < int(stars.size()); ++i) SetActiveSafe(stars[size_t(i)], i < count);
  // The triggers start at one star, so a count of 2 takes index 1. A count without a trigger still
  // lights its stars, but without an animation.
  if (!withEffect || !_animator || count <= 0 || count > int(_animTriggers.size())) return;
  CoroutineStarter::InvokeAfterFrames(
      _animator.Get(), 1,
      [animator = _animator, trigger = _animTriggers[size_t(count - 1)]] { animator->SetTrigger(trigger); });
}

void UIThreeStars::SetActive(bool active) { SetActiveSafe(stars, active); }

void UIThreeStars::SetActiveStars(const std::vector<bool>& flags) {
  // Checked before any star changes, as the loop reads a flag for every star.
  if (flags.size() != stars.size()) return;
  for (size_t i = 0; i < stars.size(); ++i) SetActiveSafe(stars[i], flags[i]);
}

// An index outside the list, such as -1, hides them all.
void UIThreeStars::SetActiveStar(int index) {
  for (int i = 0; i < int(stars.size()); ++i) SetActiveSafe(stars[size_t(i)], i == index);
}

void UIThreeStars::Describe(FieldTable& table) {
  table.Field("stars", &UIThreeStars::stars);
  table.Field("animator", &UIThreeStars::_animator, "none");
  table.Field("animTriggers", &UIThreeStars::_animTriggers);
}

}  // namespace zr
