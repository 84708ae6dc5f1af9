#pragma once

#include <optional>
#include <string>

#include "foundation/maths/filters.h"
#include "platform/core/time.h"
#include "platform/scene/object.h"

namespace zr {

class AnchoredRect;
class Animator;
class ClipPlayer;
class Image;
class Label;

// One team's bar. It follows its value smoothly, and what was just gained shows in another colour.
class HudMultipplayerBarItem : public Component {
 public:
  enum class Origin { Left, Right };  // the bar's end at the middle of the screen
  enum class Mode { FromCenter, FromEdge };

  Ref<Image> fillCurent, fillIncrease;
  Ref<Image> flare;  // at the moving edge; anchored at the origin
  Origin origin = Origin::Left;
  Ref<ClipPlayer> blinkAnim;
  float tSpend = 0.1f, tAdd = 0.25f;  // time constants of a fall and a rise, seconds
  float addColorDuration = 1;         // seconds

  void Init(Mode mode, float fill);
  void SetValue(float value);
  void SetBlink(bool blink) { _blink = blink; }
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void UpdateFlare(float value) const;

  std::optional<ExpFilter> _fillCurrentFilt;  // from Init on
  Mode _mode = Mode::FromCenter;
  Color _initialColorIncrease;
  float _addTimer = 0;  // seconds
  bool _blink = false;
};

// How the two teams of a gate cup compare, by points or by the time left. Blue is team 1.
class HUDMultiplayerBarV2 : public Component {
 public:
  Ref<Label> txtCenter, timerBlue, scoreBlue, timerOrange, scoreOrange;
  Ref<HudMultipplayerBarItem> barBlue, barOrange;
  std::string formatScore = "{0}", formatTime = "{0}.{1}s", formatCenterZeroTime = "{0}s";  // keys

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void UpdateTimers(float blue, float orange) const;
  void SetTeamBlink(int team, bool blink) const;

  float _updateTimer = 0;  // seconds since the texts were written
};

// One panel for all team races: the teams' clocks, their share of a race cup's points, or their scores.
class HUDMultiplayerBar : public Component {
 public:
  struct Side {
    Ref<Image> teamProgress, timeTeamProgress;
    Ref<Label> teamLabel, timeTeamLabel;
    std::string teamText;
    Ref<Animator> barBlink, barAddBlink, barGateBlink;
    Ref<Component> teamBarFlare;

    float value = 0;
    bool blink = false;
    static void Describe(FieldTable& table);
  };

  Side blue, orange;
  Ref<AnchoredRect> arrow;
  Vec2 arrowBorders;  // its two ends, canvas units
  Ref<Label> commonLabel;
  float updateDelay = 0.2f, startDelay = 0;  // seconds
  float lerp = 5;                            // per second

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  enum class Kind { Time, Place, Score };

  void Follow(Image& image, float value) const;
  void UpdateTimeSide(const Side& side, const std::string& color, float seconds) const;
  void UpdateScoreSide(const Side& side, const std::string& color, const Side& other) const;
  void Sample();

  Kind _kind = Kind::Score;
  float _timer = 0;  // seconds since the last sample
};

}  // namespace zr
