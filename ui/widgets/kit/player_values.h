#pragma once

#include <memory>
#include <string_view>

#include "foundation/settings/race_stats_type.h"
#include "platform/canvas/text/label.h"
#include "platform/core/notification.h"
#include "schema/enumerations/common.h"

// Widgets that show one of the player's values. Those that follow changes listen only while they are shown.

namespace zr {

namespace schema {
struct TLeagueStatusResponse;
}  // namespace schema

class Slider;
class UITimer;

// A statistic of the local player in the running race.
class UIPlayerContextValue : public Component {
 public:
  RaceStatsType type = RaceStatsType::Coin;
  Ref<Label> textMesh;

  void OnEnabled() override;
  void OnDisabled() override { Source().Remove(this, &UIPlayerContextValue::Repaint); }
  static void Describe(FieldTable& table);

 protected:
  virtual Notification<>& Source() const;
  virtual void Repaint();
  void Show(int value);
};

// The same, or the profile's balance of Coin or Gear.
class UIPlayerValue : public UIPlayerContextValue {
 public:
  bool updateFromProfile = false;

  static void Describe(FieldTable& table);

 protected:
  Notification<>& Source() const override;
  void Repaint() override;
};

// The player's name, level and progress towards the next level.
class UIPlayerInfo : public Component {
 public:
  Ref<Label> nameLabel, levelLabel;
  Ref<Slider> progressBar;

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnChangedCash(schema::TCashType type);
  void Repaint();
};

class PlayerHelmetIcon : public Component {
 public:
  bool playerIcon = true;  // shows the local player's own helmet whenever it is shown

  void Setup(std::string_view helmetId);
  void Set(std::shared_ptr<Sprite> sprite) { _image->sprite = std::move(sprite); }
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _image;
};

// Writes the player's trophies into the label on its object, once.
class UILeagueCups : public Component {
 public:
  void OnStarted() override;
  static void Describe(FieldTable&) {}
};

// Puts the small icon of the player's league into the image on its object, as soon as the leagues are there.
class UILeagueSmallIcon : public Component {
 public:
  void OnStarted() override { StartRoutine(Load()); }
  static void Describe(FieldTable&) {}

 private:
  Routine Load();
};

// Counts down to the end of the league season.
class LeagueSeasonEndWidget : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void Repaint(const schema::TLeagueStatusResponse& status);

  Ref<UITimer> _labelTimer;
};

}  // namespace zr
