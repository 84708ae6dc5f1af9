#pragma once

#include <string>

#include "ui/screens/results/common/race_result_screen.h"
#include "ui/screens/results/points/result_prizes.h"

namespace zr {

class Animator;
class FormatLabel;
class Label;
class ParticipantsRace;
class ResultPrizeList;
class Slider;
class StatsPoints;
class View3DToRawImage;
struct LeagueRaceEndData;

// The player's car on a platform, with the place, the points and the prizes of a race for points. No mode opens it at
// present.
class ResultScreenV2 : public RaceResultScreen<ResultScreenV2> {
 public:
  Prizes prizes;  // set before it is pushed

  void OnCreated() override;
  void OnPush() override;
  void OnLateFrame() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  void OnBackKey() override { Hide(); }

  Ref<Label> _finalPosition, _points, _cupPoints;
  Ref<SceneObject> _platformScene;  // a template
  Ref<View3DToRawImage> _viewFromCamera;
  Ref<ResultPrizeList> _prizesList;
};

// The place, points and statistics of a race for points, with the way towards the next box. No mode opens it at present.
class ResultScreenV3 : public RaceResultScreen<ResultScreenV3>, public IScreenWithAnimation {
 public:
  static Ref<ResultScreenV3> ShowWithPrize(Prizes prizes) { return ShowWithPrizes(std::move(prizes), false); }
  static Ref<ResultScreenV3> ShowWithPrizeInstantWin(Prizes prizes) {
    return ShowWithPrizes(std::move(prizes), true);
  }
  static Ref<ResultScreenV3> ShowWithLeagueResult(const LeagueRaceEndData& data, bool isInstantWin);
  static std::string GetPlacePostfix(int place);

  void Repaint(const Prizes& prizes);
  void Repaint(const LeagueRaceEndData& data);

  Routine AnimationBeforeHide() override { co_await NextFrame(); }
  void OnHide() override { CollectRemainingPrizes(_prizes); }
  static void Describe(FieldTable& table);

 private:
  void OnBackKey() override { Hide(); }
  static Ref<ResultScreenV3> ShowWithPrizes(Prizes prizes, bool isInstantWin);
  void RepaintPlayerResult();
  void RepaintPlace();
  void RepaintRaceResult();
  void ShowInstantBox(const std::string& boxId);
  Routine FillBox(int start, int finish, int required);  // box points

  // --- settings ---
  Ref<Label> _points, _cupPoints, _infoEndRace;
  Ref<SceneObject> _instantWin, _winPlace, _otherPlace;
  Ref<Label> _txtWinPlace, _txtWinPlacePostfix, _txtOtherPlace, _txtOtherPlacePostfix;
  Ref<SceneObject> _lootboxInstantWin, _lootboxByPoints, _lootBox;
  Ref<FormatLabel> _lootboxInstantComment, _txtBoxAddPoints;
  Ref<Slider> _progressLootBox;
  Ref<Label> _txtCurPointsLootBox, _txtMaxPointsLootBox;
  Ref<Animator> _lootboxAnimator;  // its number "State" is 1 at rest and 2 when the box has become full
  Ref<StatsPoints> _statsPoints;
  Ref<ParticipantsRace> _participants;

  // --- state ---
  bool _instantWinRace = false;
  Prizes _prizes;
  int _indexPlayer = 0, _scorePlayer = 0;
};

}  // namespace zr
