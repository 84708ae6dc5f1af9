#pragma once

#include <string>
#include <vector>

#include "race/session/participants/team_competition_manager.h"

// The first, plainer panels of a multiplayer race: lists of names. They follow the search and the teams by themselves,
// wherever a layout places them.
namespace zr {

class CanvasGroup;
class CarRankView;
class Image;
class Label;

// One racer's row.
class PlayerLoadingInfo : public Component {
 public:
  void Setup(const TeamCompetitionManager::TeamPlayer& racer);
  void AddPlayer();  // the local one, before there is a line-up
  void Clear();

  static void Describe(FieldTable& table);

 private:
  void Show(schema::CarBaseId car, const std::string& racerName, int rating);

  Ref<Image> icon;
  Ref<Label> name;
  Ref<CarRankView> rank;
  Ref<SceneObject> selection;  // marks the local player
};

// What both panels have: the race's goal, and the time that the search may take.
class LoadingListPanel : public Component {
 public:
  virtual void Repaint() = 0;
  void OnTimerUpdate(int estimatedSeconds);

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 protected:
  static void RepaintRows(const std::vector<Ref<PlayerLoadingInfo>>& rows, int team);
  void RepaintGoal();

 private:
  Ref<Label> _taskText, _loadingText;
  std::string _defaultLoadingText = "Loading...", _defaultWaitingText = "Waiting...";
  std::string _waitingFormatText = "Waiting time: {0} sec.";
};

// Two teams. Its layout is ui/loading/team_lists.
class LoadingScreenMultiplayer : public LoadingListPanel {
 public:
  using TeamPlayerLoadInfo = PlayerLoadingInfo;

  void Repaint() override { OnRepaintTeams(); }
  void OnRepaintTeams();
  void RepaintTeam(int team) { RepaintRows(team == 1 ? _team1 : _team2, team); }
  void ClearItems();
  void WaitingMatch();

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<TeamPlayerLoadInfo>> _team1, _team2;
  Ref<Label> _iconRoadTxt;
  Ref<Image> _iconRoad;
  Ref<SceneObject> _teamBlue, _teamOrange;
};

// A race without teams; invisible until there are racers. Its layout is ui/loading/field_list.
class LoadingScreenLastCoiler : public LoadingListPanel {
 public:
  void Repaint() override;

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<PlayerLoadingInfo>> _participants;
  Ref<CanvasGroup> _canvas;
};

}  // namespace zr
