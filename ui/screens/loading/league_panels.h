#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/canvas/graphic.h"
#include "race/session/participants/team_competition_manager.h"

namespace zr {

class Button;
class CarRankView;
class Label;
class UICarIcon;

// One racer's card on the panels below.
class LoadingTeamPlayerView : public Component {
 public:
  struct TeamPlayerViewDesc {
    bool isLoading = false;
    int teamId = 0;  // below 0: none
    std::string name;
    bool isPlayer = false;
    int rank = 0;
    schema::CarBaseId carBaseId = schema::CarBaseId::None;
    int cupsCount = 0;
  };

  static TeamPlayerViewDesc GetTeamPlayerDesc(const TeamCompetitionManager::TeamPlayer& racer,
                                              bool isLoading);
  void Repaint(const TeamPlayerViewDesc& desc);

  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _playerContent;
  Ref<Image> _loading, _frame, _back;
  Color _defaultBackColor, _playerBackColor;
  Ref<CarRankView> _rank;
  Ref<UICarIcon> _carIcon;
  Ref<Label> _cups, _name;
  std::shared_ptr<Sprite> _defaultFrameSprite, _boldFrameSprite;
  std::string _cupsText = "{0}";
};

// Who races in a multiplayer race, for what and where. The loading screen and the wait for a match both show one.
class BaseLoadingScreenLeagueV2 : public Component {
 public:
  // The listener is dropped when the panel is hidden.
  void InitCancelButton(bool isActive, bool isInteractable, std::function<void()> onClick = {});
  virtual void Repaint() { RepaintTrack(); }
  void RepaintTrack();

  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Button> _btnCancel;
  Ref<Label> _titleName, _trackName;
};

// The two teams. Its layout is ui/loading/teams.
class LoadingScreenMultiplayerV2 : public BaseLoadingScreenLeagueV2 {
 public:
  void Repaint() override;
  void RepaintTeams();
  void RepaintTeam(int team);

  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<LoadingTeamPlayerView>> _blueTeam, _orangeTeam;
  Ref<Label> _hintsLabel;
};

// The field of a race without teams. Its layout is ui/loading/field.
class LoadingScreenSingle : public BaseLoadingScreenLeagueV2 {
 public:
  void Repaint() override;
  void RepaintPlayers();
  static const TeamCompetitionManager::Team& GetKnownPlayers();

  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<LoadingTeamPlayerView>> _team;  // the others
  Ref<LoadingTeamPlayerView> _player;
  Ref<Label> _hintsLabel;
};

}  // namespace zr
