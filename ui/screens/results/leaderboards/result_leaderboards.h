#pragma once

#include <optional>
#include <string>

#include "platform/canvas/pointer.h"
#include "ui/framework/lists/base_list_ui.h"
#include "ui/screens/results/leaderboards/league_leaderboard_utility.h"

namespace zr {

class Animator;
class CarRankView;
class Image;
class Label;

// All racers of the finished race. Its layout is ui/results/leaderboard.
class ResultScreenLeaderboard : public BaseListUI<LeagueLeaderboardUtility::ItemData> {
 public:
  using BaseListUI::Setup;
  void Setup() { Setup(LeagueLeaderboardUtility::GetLeaderboard()); }
};

// The racers of one team who have finished. Its layout is ui/results/team_leaderboard.
class ResultScreenTeamLeaderboard : public BaseListUI<TeamCompetitionManager::RewardItemData> {
 public:
  int size = 1;  // it is filled up with empty rows to this many

  using BaseListUI::Setup;
  void Setup(const TeamCompetitionManager::Team& players);
  static void Describe(FieldTable& table);
};

// What the rows of both lists share. A layout may leave out any of their parts.
class ResultLeaderboardRow : public Component, public IBaseListUIItem<LeagueLeaderboardUtility::ItemData> {
 public:
  using Row = LeagueLeaderboardUtility::ItemData;

  SceneObject& ItemObject() override { return Object(); }
  void Setup(const Row& data, int index) override;
  virtual void Redraw() = 0;
  virtual void Clear();

  void OnEnabled() override { Redraw(); }
  static void Describe(FieldTable& table);

 protected:
  const char* StripeTrigger() const { return _idx % 2 == 1 ? "item_2" : "item_1"; }
  void RedrawRank();
  void RedrawCarIcon();

  Ref<Animator> anim;
  Ref<Label> place, name, pts, time;
  Ref<CarRankView> rankView;
  Ref<Image> carIcon;
  Ref<SceneObject> ownRowMark;  // for layouts without an animator

  int _idx = 0;
  std::optional<Row> _data;
};

class ResultScreenLeaderboardItem : public ResultLeaderboardRow {
 public:
  void Redraw() override;
  void Clear() override;
  static void Describe(FieldTable& table);

 private:
  void RedrawFinished();

  Ref<Label> cups, carName;
  Ref<Image> icon;  // the helmet
  Ref<SceneObject> mvpAnim;
};

// While a finger lies on the best racer's row, a tooltip tells their score.
class ResultScreenTeamLeaderboardItem : public ResultLeaderboardRow,
                                        public PointerDownHandler,
                                        public PointerUpHandler {
 public:
  void Redraw() override;
  void Clear() override;
  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override { ShowTooltip(false); }
  static void Describe(FieldTable& table);

 private:
  void ShowTooltip(bool show);

  Ref<Label> takedown, rating, tooltipScoreLabel;
  Ref<SceneObject> mvpIcon, mvpTooltip;
  Ref<Animator> mvpAnimator;
  float tooltipDuration = 0;                             // seconds; only stored
  Vec3 mvpTooltipShift;                                  // from the icon
  std::string _ratingFormat = "<color={1}>{0}</color>";  // {0} trophies
  std::string _playerCupColor = "#FFF200";
};

}  // namespace zr
