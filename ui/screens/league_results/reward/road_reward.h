#pragma once

#include <string>

#include "ui/screens/profile/road/roadmap.h"

namespace zr {

class Image;
class UICarSkinHolder;
class UIResourcesHolder;
class UIRewardCarPart;
class UIRewardCurrency;
class UIRewardLootbox;

// What a milestone of the trophy road gives: a league, or its first award. Its layout is ui/league_results/road_reward.
class LeaguesRewardScreenRoadReward : public Component {
 public:
  void Repaint(const Roadmap::Milestone& milestone, bool reached, bool playEffect);
  void RepaintReward(const std::string& item, bool done);
  void Hide();
  static void Describe(FieldTable& table);

 private:
  void RepaintCurrency(const std::string& item, bool done);
  void RepaintUpgradeParts(const std::string& item, bool done);
  void RepaintCar(const std::string& item, bool done);
  void RepaintLootbox(const std::string& item, bool done);

  Ref<SceneObject> _leagueHolder;
  Ref<Image> _leagueIcon;
  Ref<UIRewardLootbox> _lootbox;
  Ref<UICarSkinHolder> _carSkin;
  Ref<UIRewardCarPart> _carParts;
  Ref<UIResourcesHolder> _classMaterial, _tierBlueprint, _tool;
  Ref<UIRewardCurrency> _currency;
  float _doneAlpha = 0.7f;
  Ref<SceneObject> _effectHolder;  // may be missing
  float _effectDelay = 0;          // seconds
};

}  // namespace zr
