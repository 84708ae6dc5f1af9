#pragma once

#include <optional>
#include <string>

#include "platform/animation/tween.h"
#include "ui/screens/profile/road/roadmap.h"

namespace zr {

class AnchoredRect;
class Image;
class Label;
class LeaguesRewardScreenRoadReward;

// The piece of the trophy road on which the player stands after a league race: the milestones before and behind, and a
// bar whose marker runs from the old trophies to the new.
class LeagueRewardTrophyRoad : public Component {
 public:
  using Milestone = std::optional<Roadmap::Milestone>;

  class RoadMilestoneView {
   public:
    void Initialize(const LeagueRewardTrophyRoad& road) { _cupsCountText = road._cupsCountText; }
    Ref<Image> EdgeImage() const { return _edgeImage; }

    void Repaint(const Roadmap::Milestone& milestone, bool isMilestoneAchieved);
    void RepaintOnlyCups(int cups);
    void Hide();
    static void Describe(FieldTable& table);

   private:
    void RepaintRewardView(const Roadmap::Milestone& milestone, bool isMilestoneAchieved);
    void RepaintCups(int cups);
    void HideRewardView();
    void HideCups();

    Ref<LeaguesRewardScreenRoadReward> _rewardView;
    Ref<Image> _edgeImage, _cupsBackgroundImage;  // the first is anchored at the left end of the bar
    Ref<Label> _cupsLabel;
    std::string _cupsCountText;
  };

  // The bar is linear in trophies.
  struct TrophyRoadAnimateData {
    float fullBarWidth = 0;      // canvas units
    float oneCupFillAmount = 0;  // share of the bar
    float startBarCups = 0;      // at its left end
  };

  // A milestone between the two numbers is celebrated, unless the trophies were only bought back.
  void RepaintTrophyRoad(int startCups, int currentCups, bool isTrophiesRecovered);
  static void Describe(FieldTable& table);

 private:
  void RepaintTrophyRoadMilestones(const Milestone& prev, const Milestone& next, bool isPrevAchieved);
  void RepaintTrophyRoadStartStateMilestones(const Milestone& next);
  void RepaintTrophyRoadProgressStateMilestones(const Roadmap::Milestone& prev,
                                                const Roadmap::Milestone& next, bool isPrevAchieved);
  void RepaintTrophyRoadEndStateMilestones(const Roadmap::Milestone& prev);
  void RepaintTrophyRoadEarnMoreLabel(const Milestone& next, int currentCups);
  void AnimateTrophyRoadCupsDelta(const Milestone& prev, const Milestone& next, int startCups,
                                  int currentCups);
  TrophyRoadAnimateData GenerateTrophyRoadAnimateData(int prevCups, int nextCups) const;
  void SetTrophyRoadProgress(float cups, const TrophyRoadAnimateData& data);

  // --- settings ---
  RoadMilestoneView _leftRoadMilestoneView, _rightRoadMilestoneView;
  Ref<Label> _trophyRoadCupsLabel, _earnMorelabel;
  Ref<AnchoredRect> _trophyRoadCupsPosition;
  Ref<Image> _trophyRoadProgressBarFillImage;
  float _progressDelay = 0.5f, _progressDuration = 1.2f;  // seconds
  std::string _earnMoreText = "{0} more to the next reward", _cupsCountText = "{0}";

  // --- state ---
  TrophyRoadAnimateData _trophyRoadAnimateData;
  Tween _trophyRoadTweenSequence;
};

}  // namespace zr
