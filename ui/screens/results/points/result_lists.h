#pragma once

#include <string>
#include <vector>

#include "foundation/settings/race_stats_type.h"
#include "foundation/startup/singleton_instantiator.h"
#include "race/session/scoring/race_score_manager.h"
#include "ui/framework/lists/base_list_ui.h"
#include "ui/screens/results/common/race_result_screen.h"

namespace zr {

class FormatLabel;
class Image;
class Label;
class ScrollView;

// One racer of the standings by score.
class ResultPositionListItem : public Component,
                               public IBaseListUIItem<RaceScoreManager::ParticipantScorePair> {
 public:
  void Setup(const RaceScoreManager::ParticipantScorePair& data, int index) override;
  bool IsPlayer() const { return _isPlayer; }
  SceneObject& ItemObject() override { return Object(); }
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<Label> _num;  // may be missing: the name then begins with the place
  Ref<Label> _playerName, _scoreVal;
  Color _colorPlayer{0, 0, 1, 1}, _colorBot{0.5f, 0.5f, 0.5f, 1};

  // --- state ---
  bool _isPlayer = false;
};

// One of the player's cars, by its id.
class ResultCarListItem : public Component, public IBaseListUIItem<std::string> {
 public:
  void Setup(const std::string& carId, int index) override;
  SceneObject& ItemObject() override { return Object(); }
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _carName;            // may be missing
  Ref<Image> _image, _health;     // may be missing
  Ref<FormatLabel> _pointsLabel;  // may be missing
  Ref<SceneObject> _deadCar;      // may be missing
  Color _normalColor, _deadColor{1, 1, 1, 0.5f};
};

class ResultPositionList : public BaseListUI<RaceScoreManager::ParticipantScorePair> {};
class ResultCarList : public BaseListUI<std::string> {};

// The standings beside the player's fleet. No mode opens it at present.
class ResultListScreenV2 : public RaceResultScreen<ResultListScreenV2> {
 public:
  void OnShow() override;
  static void Describe(FieldTable& table);

 private:
  void OnBackKey() override { Hide(); }

  Ref<ResultPositionList> _positionList;
  Ref<ResultCarList> _carList;
};

// The standings by score, scrolled to the player.
class ParticipantsRace : public AutoCreateInstances<ResultPositionListItem> {
 public:
  void Repaint();
  void UpdateMovementType();  // it springs only when there is something to scroll
  static void Describe(FieldTable& table);

 private:
  Routine ScrollToPlayer();

  // --- settings ---
  Ref<ScrollView> _scroll;
};

class StatPointsItem : public Component {
 public:
  void Repaint(const std::string& caption, int count, int points);
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _caption, _count, _points;
  Ref<Image> _icon;  // only stored, and may be missing
};

// The points that the player has earned, one row for each group of statistics that brought any.
class StatsPoints : public AutoCreateInstances<StatPointsItem> {
 public:
  struct DescriptionByType {
    std::string description;
    std::vector<RaceStatsType> statTypes;
    static void Describe(FieldTable& table);
  };
  struct ResultStatsSettings {
    std::vector<DescriptionByType> statDescriptionList;  // in the order of the rows

    int Count() const { return int(statDescriptionList.size()); }
    static void Describe(FieldTable& table);
  };

  void Repaint();
  void UpdateMovementType();
  float GetHeightViewForScroll() const;
  float GetHeightContentForScroll() const;
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  ResultStatsSettings _statSettings;
  Ref<ScrollView> _scroll;
};

}  // namespace zr
