#pragma once

#include <string>
#include <vector>

#include "foundation/settings/race_settings.h"
#include "platform/canvas/text/label.h"

namespace zr {

class OwnedCar;
struct DropRewardItemData;

// A car's rank: alone with arrows for what the track adds or takes, coloured against a recommended rank, or of its
// maximum.
class CarRankView : public Component {
 public:
  using RaceType = RankDeltaSettings::RaceType;
  static constexpr int none = -1;

  struct Numbers {
    int rank = 0;
    int recommendedRank = none;
    RaceType raceType = RaceType::None;
    int delta = 0;  // arrows
    int maxRank = none;
    int levelGain = none;  // what the next level adds
  };

  void Set(const Numbers& numbers);
  void Set(const OwnedCar& car, bool withMax = false, bool withLevelGain = false);
  void Set(const DropRewardItemData* item);
  void SetWithDelta(int rank, int delta);
  std::string GetRecommendedRankHexColor(int rank, int recommendedRank, RaceType raceType) const;

  static int MaxRank(const OwnedCar& car);    // with every level, star and collection bonus
  static int LevelGain(const OwnedCar& car);  // `none` at the last level
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _label;
  std::vector<Ref<Image>> _arrows;
  Color _positiveColor, _mediumColor, _negativeColor, _deltaLevelColor;
  // {0} rank, {1} maximum, {2} the level's gain, {3} its colour, {4} the rank's colour
  std::string _withMaxRankText = "<color=#{4}>{0}</color><color=#{3}>{2}</color>/{1}";
  std::string _withRankDeltaText = "{0}<color=#FAA400> +{1}</color>";
};

}  // namespace zr
