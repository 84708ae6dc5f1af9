#pragma once

#include <optional>
#include <string>

#include "ui/screens/results/leaderboards/league_leaderboard_utility.h"

namespace zr {

class CarRankView;
class ClipPlayer;
class FormatLabel;
class Image;
class Label;
class UICarIcon;

// One racer on a league result. It is either empty, with a loading indicator while somebody may still come, or painted
// once: only another racer replaces what it shows.
class LeagueResultRacerView : public Component {
 public:
  using Row = LeagueLeaderboardUtility::ItemData;

  virtual void RepaintEmpty();
  static void Describe(FieldTable& table);

 protected:
  bool TryPaint(const Row& row, bool raceByTime);  // false when it shows this racer already

  Ref<Label> _placeText, _nameText, _scoreText;
  Ref<Image> _bgPanel;

 private:
  Ref<CarRankView> _carRankView;
  Ref<SceneObject> _playerContent, _loadingIndicator;

  bool _isPainted = false;
  std::string _racerId;
};

// A place on the podium.
class LeagueResultWinnerView : public LeagueResultRacerView {
 public:
  Ref<Image> CarImage() const { return _carImage; }  // the screen renders the car into it

  void Repaint(const Row& row, bool raceByTime);
  void RepaintEmpty() override;
  void ApplyOwnColor() { ApplyColor(_ourPlayerWinnerColor); }
  void ApplyRivalColor() { ApplyColor(_rivalColor); }
  static void Describe(FieldTable& table);

 private:
  void ApplyColor(const Color& color);

  Color _ourPlayerWinnerColor, _rivalColor;
  Ref<Label> _placeText2;  // the place's ending: "st"
  Ref<SceneObject> _mvpIcon;
  Ref<Image> _carImage;
};

// A racer in one line.
class LeagueResultLineView : public LeagueResultRacerView {
 public:
  struct Colors {
    Color framePanel, bgPanel, placePanel, nameText, placeText, scoreText;
    static void Describe(FieldTable& table);
  };

  void RepaintEmpty() override;
  void SetCurrentColors(const Colors& colors);
  Colors GetCurrentColors() const;
  void ApplyOwnColor() { SetCurrentColors(_ourPlayerColors); }
  static void Describe(FieldTable& table);

 protected:
  bool TryPaintLine(const Row& row, bool raceByTime);

 private:
  Colors _ourPlayerColors;
  Ref<Image> _framePanel, _placePanel;
  Ref<ClipPlayer> _appearAnimation;  // may be missing
};

// The places behind the podium.
class LeagueResultOneView : public LeagueResultLineView {
 public:
  void Repaint(const Row& row, bool raceByTime);
  void ApplyRivalColor() { SetCurrentColors(_rivalColors); }
  static void Describe(FieldTable& table);

 private:
  Colors _rivalColors;
  Ref<UICarIcon> _carIcon;
};

class LeagueResultTeammateView : public LeagueResultLineView {
 public:
  void Repaint(const Row& row, bool raceByTime, bool showPlace);
  void RepaintDriving(int bestPlace, bool showPlace);  // for one who can still reach that place
  void ApplyBlueColor() { SetCurrentColors(_bluePlayerColors); }
  void ApplyOrangeColor() { SetCurrentColors(_orangePlayerColors); }
  static void Describe(FieldTable& table);

 private:
  Colors _bluePlayerColors, _orangePlayerColors;
  Ref<SceneObject> _mvpIcon;
  Ref<FormatLabel> _bestPlaceText;
};

}  // namespace zr
