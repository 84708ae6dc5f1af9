#pragma once

#include "platform/scene/object.h"

namespace zr {

class Image;
class Label;

// Small labels and gauges that each show one thing about the player's race.

// The share of the race's distance that is covered.
class HUDRaceDistance : public Component {
 public:
  float sampleDelay = 0.1f;  // seconds
  Ref<Label> distanceLabel;

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  float _timer = 0;  // seconds since the last sample
};

// The coins and cups collected in this race.
class HUDFounds : public Component {
 public:
  Ref<Label> coins, cups;

  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  void Repaint() const;
};

class HUDPlayerPoints : public Component {
 public:
  Ref<Label> pointsLabel;

  void OnStarted() override;
  static void Describe(FieldTable& table);
};

// The place in the score standings.
class HUDPlayerPosition : public Component {
 public:
  Ref<Label> positionLabel, postfixLabel;

  void OnStarted() override;
  static void Describe(FieldTable& table);
};

// The player's score, in races that have one.
class HUDScoreV2 : public Component {
 public:
  Ref<Label> scoreLabel;
  float updateDelay = 0.5f;  // seconds

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  float _timer = 0;  // seconds since the last refresh
};

// A gauge that is filled between two values: an image that fills from the far end, seen through a mask.
class HUDImageFromToFeel : public Component {
 public:
  Ref<Image> mask, image;
  float maskMinFeel = 0, maskMaxFeel = 1, imageMinFeel = 0, imageMaxFeel = 1;

  void SetFeelNormalized(float from, float to) const;

  static void Describe(FieldTable& table);
};

// For developers: the knock-out race's clock and standings.
class HUDLastStandingDebug : public Component {
 public:
  Ref<Label> txt;

  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);
};

// Places for developers' readouts, which players never see.
class CarManeuverStatus : public Component {
 public:
  void OnEnabled() override { Object().SetActive(false); }
};

class HUDFpsCounter : public Component {
 public:
  void OnCreated() override { Object().SetActive(false); }
};

class CarDebugStatus : public Component {};

}  // namespace zr
