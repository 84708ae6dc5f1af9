/*
 * Shows how far the player has come in a campaign tier, and animates the change since the
 * percentage was last shown. SetChapter compares the tier with a record in WorldState. If the same
 * tier has another percentage, the label returns to the old one and a routine waits for an
 * uncovered screen before it plays the animation and writes the new one.
 */
#include "ui/screens/campaign/chapter/campaign_chapter_progress_animator.h"

#include <algorithm>

#include "foundation/localization/label_localizator.h"
#include "meta/campaign/active_campaign_tier.h"
#include "platform/canvas/canvas.h"
#include "platform/core/world_state.h"
#include "schema/types/campaign.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/screens/screens_by_name.h"

namespace zr {

template struct Registered<CampaignChapterProgressAnimator>;

namespace {

// What the player has last been shown. It outlasts the races in between.
struct ShownTierProgress {
  CampaignTierPtr tier;
  int percent = 0;
};

}  // namespace

void CampaignChapterProgressAnimator::SetChapter(const CampaignChapterPtr& chapter) {
  auto& shown = WorldState<ShownTierProgress>();
  const CampaignTierPtr tier = chapter ? chapter->Tier() : nullptr;
  const int percent = tier ? tier->ProgressPercent() : 0;

  // Compared by id, because a login makes the tiers anew.
  const bool isSameTier = tier && shown.tier && tier->Id() == shown.tier->Id();
  // Stored before the animation starts, because UpdateProgress takes the tier's name and colour
  // from here.
  shown.tier = tier;
  if (!isSameTier)
    _animation->Stop();
  else if (percent != shown.percent)
    StartAnimationProgress(shown.percent, percent);
  // StartAnimationProgress has just put the old value back. For a change from 20 to 50 the record
  // must say 50, or the next call would start the animation again.
  shown.percent = percent;
}

void CampaignChapterProgressAnimator::StartAnimationProgress(int from, int to) {
  _animation->Stop();
  UpdateProgress(from);
  _coroutine.Stop();
  // On an inactive object no routine starts, and the label keeps the old value.
  if (Object().IsActiveInHierarchy()) _coroutine = StartRoutine(AnimateWhenReady(to));
}

Routine CampaignChapterProgressAnimator::AnimateWhenReady(int to) {
  constexpr float pollSeconds = 0.5f;
  while (!IsScreenReady()) co_await Seconds(pollSeconds);

  _animation->Play();
  co_await Seconds(_delayProgressAnimation);
  UpdateProgress(to);
}

void CampaignChapterProgressAnimator::UpdateProgress(int percent) {
  auto& shown = WorldState<ShownTierProgress>();
  // Without a tier the first name and colour are used.
  const size_t tier = shown.tier ? size_t(*shown.tier->Prefab().carTier) : 0;
  _label->SetText(tier < _tierNames.size() ? Localize(_tierNames[tier]) : "", percent);
  if (tier < _tierColor.size()) _bgImage->color = _tierColor[tier];
  shown.percent = percent;
}

bool CampaignChapterProgressAnimator::IsScreenReady() {
  static constexpr std::string_view distractions[] = {
      "CollectionsProfileLevelUpScreen", "UnpackScreen", "RewardsScreen", "OfferSceneScreen", "LootboxPopup",
      "SeasonsDescriptionPopupScreen"};
  const Ref<BaseScreen> top = ScreenController::Instance().Top();
  return !WaitPopupScreen::IsActive() && top && !top->IsRepaint() && !top->IsPopUp() &&
         std::ranges::none_of(distractions, &ScreensByName::InStack);
}

void CampaignChapterProgressAnimator::OnDisabled() {
  if (_animation) _animation->Stop();
  if (_canvas) _canvas->alpha = 0;

  // A change that was not shown in time is dropped.
  auto& shown = WorldState<ShownTierProgress>();
  // The record catches up with the tier, so the next SetChapter finds no difference to animate.
  if (shown.tier) shown.percent = shown.tier->ProgressPercent();
}

void CampaignChapterProgressAnimator::Describe(FieldTable& table) {
  using Self = CampaignChapterProgressAnimator;
  table.Field("label", &Self::_label).Field("bgImage", &Self::_bgImage).Field("animation", &Self::_animation);
  table.Field("delayProgressAnimation", &Self::_delayProgressAnimation).Field("canvas", &Self::_canvas);
  table.Field("tierNames", &Self::_tierNames).Field("tierColor", &Self::_tierColor);
}

}  // namespace zr
