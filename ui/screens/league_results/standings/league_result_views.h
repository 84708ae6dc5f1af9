#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/content/resources.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/events.h"
#include "ui/screens/league_results/standings/league_result_rows.h"
#include "ui/widgets/car_render/car_render_view_controller.h"

namespace zr {

// The parts of the two league results.

class Button;

using LeagueResultRows = std::vector<LeagueLeaderboardUtility::ItemData>;

struct LeagueSoloScreenDesc {
  enum class RaceResult { Victory, Deafeat };
  enum class RaceScoreType { None, Time, Points };

  RaceResult result = RaceResult::Victory;
  RaceScoreType scoreType = RaceScoreType::None;
  LeagueResultRows leaderboard;
};

// Seen from team 1, the blue one.
struct LeagueTeamScreenDesc {
  enum class RaceResult { Victory, Deafeat, Draw };
  using RaceScoreType = LeagueSoloScreenDesc::RaceScoreType;

  schema::TRaceGoalType raceGoal = schema::TRaceGoalType::None;
  RaceResult result = RaceResult::Victory;
  RaceScoreType scoreType = RaceScoreType::None;
  float blueScore = 0, orangeScore = 0;   // points, or seconds
  LeagueResultRows blueTeam, orangeTeam;  // those who have finished
};

// Keys of the text table; {0} is a score, or the difference of the two.
struct LeagueTeamResultLocalization : Asset {
  std::string blueTeamDifferentPointsFormatText, blueTeamDifferentTimeFormatText;
  std::string blueTeamScoreTimeFormatText, orangeTeamScoreTimeFormatTeam;
  std::string blueTeamScorePointsFormatText, orangeTeamScorePointsFormatTeam;

  static void Describe(FieldTable& table);
};

// Renders cars into images, each once, and releases the pictures when it is hidden.
class LeagueCarPictures : public Component {
 public:
  void OnDisabled() override;

 protected:
  Routine LoadCar(int slot, Ref<Image> image, schema::CarBaseId car, WheelsOrientation wheels);

 private:
  struct Picture {
    Ref<Image> image;
    schema::CarBaseId car = schema::CarBaseId::None;
  };

  std::map<int, Picture> _renderTextures;  // by slot
};

// The next button.
class LeagueTeamBottomView : public Component {
 public:
  void Init(std::function<void()> onClick);
  bool EnableNextButton() const;
  void SetEnableNextButton(bool enable);
  static void Describe(FieldTable& table);

 private:
  Ref<Button> _nextButton;
};

// --- without teams ---

class LeagueSoloTopView : public Component {
 public:
  void Init(const LeagueSoloScreenDesc& desc);
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _winTitle, _defeatTitle;
};

class LeagueSoloCarsView : public LeagueCarPictures {
 public:
  static constexpr size_t podiumPlaces = 3;

  Routine LoadCars(LeagueResultRows items, bool raceByTime);
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<LeagueResultWinnerView>> _playersView;  // by place
};

class LeagueSoloPlayersView : public Component {
 public:
  void Init(const LeagueResultRows& items, bool raceByTime);
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<LeagueResultOneView>> _playersView;  // from the first place behind the podium
};

// Also tells that some racers are still on the track.
class LeagueSoloBottomView : public LeagueTeamBottomView {
 public:
  void Repaint(const LeagueResultRows& items);
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _waitingPanel;
};

// --- with teams ---

class LeagueTeamTopView : public Component {
 public:
  void Init(const LeagueTeamScreenDesc& desc, const LeagueTeamResultLocalization& localization);
  static std::string GetScore(float value, bool toInt);  // with its sign: "+5", "-0.3", "-0.02"
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _drawTitle, _winTitle, _defeatTitle;
  Ref<Label> _blueTeamScore;
};

class LeagueTeamMiddleView : public Component {
 public:
  void Init(const LeagueTeamScreenDesc& desc, const LeagueTeamResultLocalization& localization);
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _blueDescription, _orangeDescription;
};

// The cars of the winning team, turned towards the middle.
class LeagueTeamCarsView : public LeagueCarPictures {
 public:
  Routine LoadCars(LeagueResultRows team);
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<Image>> _carRendererImages;
};

class LeagueTeamPlayersView : public Component {
 public:
  // Those who aren't in `rows` still race, for `nextPlace` at best.
  void Init(const LeagueResultRows& rows, bool raceByTime, bool showPlace, int nextPlace);
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<LeagueResultTeammateView>> _players;
};

}  // namespace zr
