#pragma once

#include <vector>

#include "platform/scene/object.h"

namespace zr {

class Image;
class Participant;

// One racer's marker on the race bar. It glides to its place.
class HUDRaceBarPlayerView : public Component {
 public:
  enum class MarkerType { None, TeamEnemy, TeamAlly, Opponent };  // None is the player
  struct Settings {
    MarkerType type = MarkerType::Opponent;
    Color outlineColor, contentColor;
    static void Describe(FieldTable& table);
  };

  Ref<Image> outline, content;
  std::vector<Settings> settings;

  void Setup(MarkerType type);
  void SetPosition(float x, bool atOnce);
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  float _desiredPosition = 0;  // canvas units from the middle of the bar
};

// All racers on a line from the start to the finish. Its parts are anchored at its middle.
class HUDRaceBar : public Component {
 public:
  Ref<HUDRaceBarPlayerView> playerView, botViewPrototype;
  Ref<Image> fill, finish;
  Color colorFinishAlly, colorFinishEnemy;  // of the finish, once the winner has crossed it

  void OnCreated() override;
  void OnEnabled() override { Repaint(true); }
  void OnFrame() override { Repaint(false); }

  static void Describe(FieldTable& table);

 private:
  struct Marker {
    Ref<Participant> participant;
    Ref<HUDRaceBarPlayerView> view;
  };

  void Repaint(bool atOnce);

  std::vector<Marker> _viewOverParticipant;  // of those who still drive
};

}  // namespace zr
