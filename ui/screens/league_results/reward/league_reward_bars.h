#pragma once

#include <string>

#include "platform/scene/object.h"

namespace zr {

class Button;
class Image;
class Label;
class WatchAdButton;

// The trophies that the race has won or lost, the total, and the league.
class LeaguesRewardScreenV2Header : public Component {
 public:
  void Repaint(int delta, bool recoverTrophies);
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _backImage;
  Color _positiveColor, _negativeColor;
  Ref<Label> _trophiesLabel, _trophiesMainLabel, _leagueNameLabel;
  Ref<SceneObject> _effect;  // may be missing
  std::string _trophiesLabelText = "{0}", _trophiesMainText = "Trophies: {0}";
};

// Offers to buy lost trophies back, or points to a reward that waits on the trophy road.
class LeagueRewardScreenBottom : public Component {
 public:
  void Reapint(bool canShowAd, int recoverCount, bool gotoProfile);
  static void Describe(FieldTable& table);

 private:
  void ShowOffer(const std::string& info, const std::string& caption);

  Ref<Button> _btnAdd;
  Ref<WatchAdButton> _watchAdBtn;  // only tells when the next try comes
  Ref<Label> _btnAddlLabel, _infoLabel;
  std::string _trophyRecoverText = "Get your {0} lost trophies back!";
  std::string _toTrophyRoadText = "A reward is waiting for you!";
  std::string _addButtonShowmeText = "SHOW ME", _addButtonTrophyRoadText = "TROPHY ROAD";
};

}  // namespace zr
