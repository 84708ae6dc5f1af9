#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class Image;
class Label;
class Participant;

// One racer of a contest's standings. The animator beside it marks humans.
class HUDStandingsLine : public Component {
 public:
  Ref<Image> avatar;
  Ref<Label> score, place;

  void Repaint(const Participant& participant, int placeNumber, const std::string& scoreText) const;
  void Repaint(const Participant& participant, int placeNumber, float gapSeconds) const;
  static std::string GetTimeString(float seconds);  // "01:15:25", or "05:50" without minutes

  static void Describe(FieldTable& table);
};

// The standings of the running contest: the first three, and below them the player's neighbourhood.
class HUDStandings : public Component {
 public:
  Ref<Image> standingsSeparator;
  std::vector<Ref<HUDStandingsLine>> lines;

  static std::vector<int> PlacesToShow(int playerPlace, int racers);
  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  void Init() const;
  void Repaint() const;
};

class HUDStandingLineV2 : public Component {
 public:
  Ref<Label> positionLabel, scoreLabel;
  Ref<SceneObject> frame;  // marks the player
  std::string scorePostfix = " pts";

  void Repaint(int position, int score, bool isPlayer) const;
  void OnEnabled() override { frame->SetActive(false); }

  static void Describe(FieldTable& table);
};

// The score standings, in a window around the player.
class HUDStandingsV2 : public Component {
 public:
  std::vector<Ref<HUDStandingLineV2>> lines;

  static std::vector<int> PlacesToShow(int playerPlace, int racers, int rows);
  void OnEnabled() override;
  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  void Repaint() const;
};

// The player's place and the number of racers, in races in which places count.
class HUDStandingLineV3 : public Component {
 public:
  Ref<Label> positionPlayer, positionsTotal;
  bool showInLeague = false;  // then only there

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  bool ShouldBeVisible() const;
};

}  // namespace zr
