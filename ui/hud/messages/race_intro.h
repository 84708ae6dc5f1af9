#pragma once

#include <string>

#include "platform/scene/object.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/upward/race_intro_banners.h"

namespace zr {

class Image;
class Label;

// The banners of the camera ride before the start: the city with the race's objective, the teams and single racers.
class HUDRaceIntro : public Component, public RaceIntroBanners {
 public:
  struct CityBanner {
    Ref<SceneObject> root;
    Ref<Label> cityNameLabel, cityDescLabel, goalLabel;
    static void Describe(FieldTable& table);
  };
  struct TeamPlayerBanner {
    Ref<SceneObject> root;
    Ref<Image> avatar, carClass;
    Ref<Label> playerName, playerRank, carName, carRating;
    static void Describe(FieldTable& table);
  };

  CityBanner city;
  Ref<SceneObject> blueTeam, orangeTeam;
  TeamPlayerBanner blueTeamPlayer;

  static std::string RandomHelmet();  // an icon id

  void HideAll() override;
  void ShowCity() override;
  void ShowTeam(int teamIdx, bool show) override;
  void ShowTeamPlayer(const TeamCompetitionManager::TeamPlayer& player, bool show) override;
  void SetVisibleTeamCarHud(bool visible) override;

  void OnCreated() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
