/*
 * Draws the stretch of road around the player's trophies and runs a bar from the old count to the
 * new one. RepaintTrophyRoad is the entry: it picks the milestones behind and ahead of the current
 * count and hands that pair to the two milestone views, the label and the animation. Either
 * milestone may be missing, and the steps branch on that. The tween reads the shared bar scale in
 * _trophyRoadAnimateData on each step, so the scale is set before it starts.
 */
#include "ui/screens/league_results/reward/reward_trophy_road.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "meta/leagues/trophy_road.h"
#include "platform/canvas/rectangle.h"
#include "platform/canvas/text/label.h"
#include "ui/screens/league_results/reward/road_reward.h"

namespace zr {

template struct Registered<LeagueRewardTrophyRoad>;

// --- a milestone ---

void LeagueRewardTrophyRoad::RoadMilestoneView::Repaint(const Roadmap::Milestone& milestone,
                                                        bool isMilestoneAchieved) {
  RepaintRewardView(milestone, isMilestoneAchieved);
  RepaintCups(milestone.trophy);
}

void LeagueRewardTrophyRoad::RoadMilestoneView::RepaintOnlyCups(int cups) {
  HideRewardView();
  RepaintCups(cups);
}

void LeagueRewardTrophyRoad::RoadMilestoneView::Hide() {
  HideRewardView();
  HideCups();
}

void LeagueRewardTrophyRoad::RoadMilestoneView::RepaintRewardView(const Roadmap::Milestone& milestone,
                                                                  bool isMilestoneAchieved) {
  const bool isCollected = Roadmap::IsMilestoneRewardCollected(milestone);
  // The effect needs both conditions: the milestone was passed by this change and its reward is
  // already collected.
  _rewardView->Repaint(milestone, isCollected, isMilestoneAchieved && isCollected);
}

void LeagueRewardTrophyRoad::RoadMilestoneView::RepaintCups(int cups) {
  SetActiveSafe(std::vector<Ref<Component>>{_edgeImage, _cupsBackgroundImage, _cupsLabel}, true);
  _cupsLabel->text = Format(Localize(_cupsCountText), cups);
}

void LeagueRewardTrophyRoad::RoadMilestoneView::HideRewardView() { _rewardView->Hide(); }

void LeagueRewardTrophyRoad::RoadMilestoneView::HideCups() {
  SetActiveSafe(std::vector<Ref<Component>>{_edgeImage, _cupsBackgroundImage, _cupsLabel}, false);
}

void LeagueRewardTrophyRoad::RoadMilestoneView::Describe(FieldTable& table) {
  table.Field("rewardView", &RoadMilestoneView::_rewardView);
  table.Field("edgeImage", &RoadMilestoneView::_edgeImage);
  table.Field("cupsBackgroundImage", &RoadMilestoneView::_cupsBackgroundImage);
  table.Field("cupsLabel", &RoadMilestoneView::_cupsLabel);
}

// --- the road ---

void LeagueRewardTrophyRoad::RepaintTrophyRoad(int startCups, int currentCups, bool isTrophiesRecovered) {
  // The list has to run upwards in trophies, because prev keeps the last match and next the first.
  // A milestone exactly at the current count lies behind. With milestones at 100, 200 and 300, a
  // change from 180 to 210 gives prev 200 and next 300.
  Milestone prev, next;
  for (const Roadmap::Milestone& milestone : Roadmap::GetMilestonesList()) {
    if (milestone.trophy <= currentCups)
      prev = milestone;
    else if (!next)
      next = milestone;
  }
  // Passed means that the old count was still below the milestone, as 180 is below 200; recovered
  // trophies do not count as passing it.
  RepaintTrophyRoadMilestones(prev, next, prev && !isTrophiesRecovered && startCups < prev->trophy);
  RepaintTrophyRoadEarnMoreLabel(next, currentCups);
  AnimateTrophyRoadCupsDelta(prev, next, startCups, currentCups);
}

void LeagueRewardTrophyRoad::RepaintTrophyRoadMilestones(const Milestone& prev, const Milestone& next,
                                                         bool isPrevAchieved) {
  // Initialize comes first, because RepaintCups formats the number with the text that it copies.
  _leftRoadMilestoneView.Initialize(*this);
  _rightRoadMilestoneView.Initialize(*this);
  if (!prev) return RepaintTrophyRoadStartStateMilestones(next);
  if (!next) return RepaintTrophyRoadEndStateMilestones(*prev);
  RepaintTrophyRoadProgressStateMilestones(*prev, *next, isPrevAchieved);
}

void LeagueRewardTrophyRoad::RepaintTrophyRoadStartStateMilestones(const Milestone& next) {
  // The 0 matches the left end that AnimateTrophyRoadCupsDelta takes when no milestone lies
  // behind.
  _leftRoadMilestoneView.RepaintOnlyCups(0);
  next ? _rightRoadMilestoneView.Repaint(*next, false) : _rightRoadMilestoneView.Hide();
}

void LeagueRewardTrophyRoad::RepaintTrophyRoadProgressStateMilestones(const Roadmap::Milestone& prev,
                                                                      const Roadmap::Milestone& next,
                                                                      bool isPrevAchieved) {
  _leftRoadMilestoneView.Repaint(prev, isPrevAchieved);
  _rightRoadMilestoneView.Repaint(next, false);
}

void LeagueRewardTrophyRoad::RepaintTrophyRoadEndStateMilestones(const Roadmap::Milestone& prev) {
  _leftRoadMilestoneView.Repaint(prev, false);
  _rightRoadMilestoneView.Hide();
}

void LeagueRewardTrophyRoad::RepaintTrophyRoadEarnMoreLabel(const Milestone& next, int currentCups) {
  // The label stays hidden when the reward is collected or TrophyRoad::WasReached answers true.
  // The number in it is above zero, since next lies above the current count.
  SetActiveSafe(_earnMorelabel,
                next && !Roadmap::IsMilestoneRewardCollected(*next) && !TrophyRoad::WasReached(next->trophy));
  if (next) _earnMorelabel->text = Format(Localize(_earnMoreText), next->trophy - currentCups);
}

void LeagueRewardTrophyRoad::AnimateTrophyRoadCupsDelta(const Milestone& prev, const Milestone& next,
                                                        int startCups, int currentCups) {
  constexpr int endOfRoadFactor = 4;  // behind the last milestone the bar leads to this multiple of it
  const int prevCups = prev ? prev->trophy : 0;
  // A last milestone at 1000 makes the right edge stand for 4000; with no milestones at all, both
  // ends are 0.
  _trophyRoadAnimateData =
      GenerateTrophyRoadAnimateData(prevCups, next ? next->trophy : endOfRoadFactor * prevCups);
  // The old count is drawn at once, so the bar shows it during the delay.
  SetTrophyRoadProgress(float(startCups), _trophyRoadAnimateData);
  // An earlier tween writes to the same bar and marker, so it is stopped before the new one
  // starts.
  _trophyRoadTweenSequence.Kill();
  _trophyRoadTweenSequence =
      Tween::Run(this, float(startCups), float(currentCups), _progressDuration,
                 [this](float cups) { SetTrophyRoadProgress(cups, _trophyRoadAnimateData); });
  _trophyRoadTweenSequence.SetDelay(_progressDelay);
}

LeagueRewardTrophyRoad::TrophyRoadAnimateData LeagueRewardTrophyRoad::GenerateTrophyRoadAnimateData(
    int prevCups, int nextCups) const {
  // The scale is fitted to the two edge images, not to the ends of the bar. With edges at 50 and
  // 250, a bar 400 wide and milestones at 100 and 200, a cup takes 2 units or 0.005 of the bar,
  // and the bar's left end stands for 100 - 50 / 2 = 75 cups.
  const float leftX = _leftRoadMilestoneView.EdgeImage()->Area().anchoredPosition.x;
  const float rightX = _rightRoadMilestoneView.EdgeImage()->Area().anchoredPosition.x;
  const float width = _trophyRoadProgressBarFillImage->Area().Size().x;
  // The lower limit of 1 keeps the division defined when both ends are 0.
  const float unitsPerCup = (rightX - leftX) / float(std::max(nextCups - prevCups, 1));
  return {width, unitsPerCup / width, float(prevCups) - leftX / unitsPerCup};
}

void LeagueRewardTrophyRoad::SetTrophyRoadProgress(float cups, const TrophyRoadAnimateData& data) {
  // With that scale, 150 cups fill (150 - 75) * 0.005 = 0.375, which puts the marker at 150,
  // midway between the edges. Counts beyond the bar stop at its ends, while the label still shows
  // the real number.
  const float fill = std::clamp((cups - data.startBarCups) * data.oneCupFillAmount, 0.0f, 1.0f);
  _trophyRoadProgressBarFillImage->fillAmount = fill;
  _trophyRoadCupsPosition->anchoredPosition.x = fill * data.fullBarWidth;
  _trophyRoadCupsLabel->text = std::to_string(RoundToInt(cups));
}

void LeagueRewardTrophyRoad::Describe(FieldTable& table) {
  table.Field("leftRoadMilestoneView", &LeagueRewardTrophyRoad::_leftRoadMilestoneView);
  table.Field("rightRoadMilestoneView", &LeagueRewardTrophyRoad::_rightRoadMilestoneView);
  table.Field("trophyRoadCupsLabel", &LeagueRewardTrophyRoad::_trophyRoadCupsLabel);
  table.Field("earnMorelabel", &LeagueRewardTrophyRoad::_earnMorelabel);
  table.Field("trophyRoadCupsPosition", &LeagueRewardTrophyRoad::_trophyRoadCupsPosition);
  table.Field("trophyRoadProgressBarFillImage", &LeagueRewardTrophyRoad::_trophyRoadProgressBarFillImage);
  table.Field("progressDelay", &LeagueRewardTrophyRoad::_progressDelay);
  table.Field("progressDuration", &LeagueRewardTrophyRoad::_progressDuration);
  table.Field("earnMoreText", &LeagueRewardTrophyRoad::_earnMoreText);
  table.Field("cupsCountText", &LeagueRewardTrophyRoad::_cupsCountText);
}

}  // namespace zr
