/*
 * Runs the panel that lists a chapter's challenges. Setup stores the challenges and starts Open,
 * which pauses the game, shows the list during a countdown and then collapses the panel. After
 * that the button toggles it, and the end of each clip, passed on by HUDCampaignAnimationEvents,
 * unlocks the button and, once collapsed, lets the game run again. Waits are in real time, because
 * game time is held while the panel is open. Progress and completion of a challenge arrive as
 * calls that show a single title line or reopen the panel briefly.
 */
#include "ui/hud/goals/chapter_info.h"

#include <ranges>

#include "foundation/containers/lists.h"
#include "foundation/localization/label_localizator.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/race_kinds.h"
#include "foundation/time/slomo_manager.h"
#include "platform/animation/animator.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/core/time.h"
#include "race/session/challenges/chalenge_abstract.h"
#include "race/session/challenges/chalenge_settings.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "schema/types/campaign.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<HUDCampaignChallengeListItem>;
template struct Registered<HUDCampaignChallengeList>;
template struct Registered<HUDCampaignAnimationEvents>;
template struct Registered<HUDCampaignInfo>;

void HUDCampaignChallengeListItem::Setup(const HUDChallengeLine& data, int) {
  label->text = data.text;
  // An incomplete line is UnComplete whatever isNew says. Of the complete ones, a new line becomes
  // Completing and an older one Completed.
  _state = !data.isComplete ? State::UnComplete : data.isNew ? State::Completing : State::Completed;
  // LineOf leaves progressMax at 0 for completed challenges, so their counter is hidden.
  SetActiveSafe(progressLabel, data.progressMax >= 1);
  progressLabel->SetText(data.progress, data.progressMax);
  // Hands the state to the animator now. The same call runs on each later enabling, since an
  // animator that was switched off doesn't keep its parameters.
  OnEnabled();
}

void HUDCampaignChallengeListItem::OnEnabled() { animator->SetInteger("State", int(_state)); }

void HUDCampaignChallengeListItem::SetVisible(bool visible) const { animator->SetBool("Show", visible); }

void HUDCampaignChallengeListItem::Collapse() const { animator->SetTrigger("Collapse"); }

void HUDCampaignChallengeList::SetVisible(bool visible) const {
  for (const Ref<SceneObject>& item : GetCurrentItems())
    item->Get<HUDCampaignChallengeListItem>()->SetVisible(visible);
}

void HUDCampaignAnimationEvents::OnCreated() {
  Get<Animator>()->onEvent.Add(this, [this](const std::string& event) {
    // Both directions raise the same notification; OnAnimationEnd tells them apart by _collapsed.
    if (IsOneOf(event, "OnCollapsed", "OnUncollapsed")) onAnimationEnd.SafetyInvoke();
    if (event == "OnShowChallengesTask") onShowTasks.SafetyInvoke();
    if (event == "OnHideChallengesTask") onHideTasks.SafetyInvoke();
  });
}

// --- HUDCampaignInfo ---

void HUDCampaignInfo::OnCreated() {
  Init();
  if (container->IsActive()) {
    SetCollapsed(true);
    // This must follow SetCollapsed, which locks the button until a clip ends.
    collapseButton->interactable = true;
    campaignChallengeList->SetVisible(false);
  }
  campaignAnimationEvents->onAnimationEnd.Add(this, &HUDCampaignInfo::OnAnimationEnd);
  collapseButton->onClick.Add(this, &HUDCampaignInfo::OnCollapseButtonClick);
  exitButton->onClick.Add(this, [] {
    RaceEndController::Instance()->FinishRace(PlayerContext::Player(), RaceEndType::FinishCampaign);
  });
  SetActiveSafe(exitButton, false);
  SetActiveSafe(chalengeTitle, false);
}

void HUDCampaignInfo::Setup(std::vector<Ref<ChalengeAbstract>> chalenges,
                            std::shared_ptr<schema::TChapterProgress> chapterProgress) {
  _chalenges = std::move(chalenges);
  _chapterProgress = std::move(chapterProgress);
  // Progress is followed only for challenges that have something to count and aren't complete yet.
  for (const Ref<ChalengeAbstract>& chalenge : _chalenges)
    if (chalenge->ProgressMax() > 0 && !IsCompleted(*chalenge))
      chalenge->onChalengeProgress.Add(this, &HUDCampaignInfo::OnChalengeProgress);
  StartRoutine(Open());
}

Routine HUDCampaignInfo::Open() {
  constexpr double countdownSeconds = 5;
  SloMoManager::Instance()->Pause(*this, true);
  container->SetActive(true);
  SetCollapsed(true);
  campaignChallengeList->SetVisible(false);
  _countDownInProgress = true;
  // Gives the animator a frame in the collapsed state, so that the change below plays as an
  // opening.
  co_await NextFrame();

  SetActiveSafe(countDownText, true);
  SetCollapsed(false);
  Repaint();
  campaignChallengeList->SetVisible(true);
  for (const double end = Time::RealNow() + countdownSeconds; Time::RealNow() < end;) {
    // Rounding up and taking one off makes five seconds read 4, 3, 2, 1, 0: with 4.6 left, ceil
    // gives 5 and the label 4.
    countDownText->text = std::to_string(ToInteger<int>(std::ceil(end - Time::RealNow())) - 1);
    co_await NextFrame();
  }
  countDownText->text = "";
  // The panel is open here, so the toggle closes it. The flag is cleared right after, in time for
  // the end of the closing clip, which must get through OnAnimationEnd to release the pause. The
  // end of the opening clip was ignored, which kept the button locked during the countdown.
  OnCollapseButtonClick();
  _countDownInProgress = false;
}

void HUDCampaignInfo::SetCollapsed(bool collapsed) {
  _collapsed = collapsed;
  animator->SetBool("collapsed", collapsed);
  collapseButton->interactable = false;  // until the clip has ended
}

void HUDCampaignInfo::OnCollapseButtonClick() {
  constexpr float hideDelay = 0.1f, showDelay = 0.25f;  // real seconds
  SetCollapsed(!_collapsed);
  // Opening pauses at once, but closing leaves the pause in place until OnAnimationEnd.
  if (!_collapsed) {
    Repaint();
    SloMoManager::Instance()->Pause(*this, true);
  }
  StartRoutine(ShowLinesLater(!_collapsed, _collapsed ? hideDelay : showDelay));
}

Routine HUDCampaignInfo::ShowLinesLater(bool visible, float realSeconds) {
  co_await RealSeconds(realSeconds);
  campaignChallengeList->SetVisible(visible);
}

void HUDCampaignInfo::OnAnimationEnd() {
  if (_countDownInProgress) return;
  collapseButton->interactable = true;
  // After opening, the game stays paused with the button usable. The exit button first appears
  // when the panel has collapsed, and stays from then on.
  if (!_collapsed) return;
  SloMoManager::Instance()->Reset(*this);
  SetActiveSafe(exitButton, true);
}

// Without chapter progress nothing counts as completed.
bool HUDCampaignInfo::IsCompleted(const ChalengeAbstract& chalenge) const {
  return _chapterProgress && std::ranges::count(*_chapterProgress->completedChallengesIds,
                                                chalenge.chalengeSettings->challengeId) > 0;
}

HUDChallengeLine HUDCampaignInfo::LineOf(const ChalengeAbstract& chalenge) {
  std::string text = chalenge.chalengeSettings->GetDescription(ChalengeInfo::Instance());
  if (IsCompleted(chalenge))
    return {std::move(text), _newCompleteTasks.insert(chalenge.chalengeSettings->challengeId).second, true};
  return {std::move(text), false, false, ToInt(chalenge.Progress()), ToInt(chalenge.ProgressMax())};
}

void HUDCampaignInfo::Repaint() {
  std::vector<HUDChallengeLine> lines;
  for (const Ref<ChalengeAbstract>& chalenge : _chalenges | std::views::reverse)
    lines.push_back(LineOf(*chalenge));
  campaignChallengeList->Setup(lines);
}

void HUDCampaignInfo::OnChalengeProgress(ChalengeAbstract& chalenge) {
  // Stops the previous title's routine, whose hiding step would otherwise cut the new title short.
  _title.Stop();
  _title = StartRoutine(ShowTitle(LineOf(chalenge)));
}

Routine HUDCampaignInfo::ShowTitle(HUDChallengeLine line) {
  constexpr float realSeconds = 2;
  SetActiveSafe(chalengeTitle, true);
  chalengeTitle->Setup(line, 0);
  chalengeTitle->SetVisible(true);
  co_await RealSeconds(realSeconds);
  chalengeTitle->SetVisible(false);
  chalengeTitle->Collapse();
}

void HUDCampaignInfo::OnChalengeCompleted(ChalengeAbstract& chalenge) {
  if (!Contains(_chalenges, Ref<ChalengeAbstract>(chalenge))) return;
  chalenge.onChalengeProgress.Remove(this, &HUDCampaignInfo::OnChalengeProgress);
  // An id already in the set has had its presentation in the list, so the panel isn't opened for
  // it again.
  if (!_newCompleteTasks.contains(chalenge.chalengeSettings->challengeId)) StartRoutine(PresentCompleted());
}

// Works by toggling twice: from a collapsed panel, the first call repaints, opens and pauses, and
// the second closes it two real seconds later.
Routine HUDCampaignInfo::PresentCompleted() {
  constexpr float realSeconds = 2;
  OnCollapseButtonClick();
  co_await RealSeconds(realSeconds);
  OnCollapseButtonClick();
}

void HUDCampaignChallengeListItem::Describe(FieldTable& table) {
  table.Field("animator", &HUDCampaignChallengeListItem::animator);
  table.Field("label", &HUDCampaignChallengeListItem::label);
  table.Field("progressLabel", &HUDCampaignChallengeListItem::progressLabel);
}

void HUDCampaignInfo::Describe(FieldTable& table) {
  table.Field("campaignAnimationEvents", &HUDCampaignInfo::campaignAnimationEvents);
  table.Field("container", &HUDCampaignInfo::container);
  table.Field("animator", &HUDCampaignInfo::animator);
  table.Field("collapseButton", &HUDCampaignInfo::collapseButton);
  table.Field("exitButton", &HUDCampaignInfo::exitButton);
  table.Field("countDownText", &HUDCampaignInfo::countDownText);
  table.Field("campaignChallengeList", &HUDCampaignInfo::campaignChallengeList);
  table.Field("chalengeTitle", &HUDCampaignInfo::chalengeTitle);
}

}  // namespace zr
