#pragma once

#include <functional>
#include <vector>

#include "foundation/settings/race_stats_type.h"
#include "platform/scene/object.h"
#include "schema/enumerations/common.h"

namespace zr {

class Label;

struct UIResultIcon : Component {
  Ref<SceneObject> image;  // its animator has the flag "on"

  static void Describe(FieldTable& table);
};

// A row that gets one icon for each block of points. An icon pulses again for the first further points of its block,
// and the other points pass without a wait, so that large counts stay short.
class UIResultGridLimiter : public Component {
 public:
  void Init(int average, int actual);  // moves the icons closer together when they would not fit
  void Add(int count);
  void Remove();  // all icons
  bool IsAnimationFinished() const { return _isAnimationFinished; }
  void SetSkipAnimation(bool skip) { _skipAnimation = skip; }

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Routine Fill(int count);
  void Pulse(UIResultIcon& icon) const;

  // --- settings ---
  Ref<UIResultIcon> _itemSource;
  float _maximumAnimationTimeForAllItems = 1;  // seconds of one fill
  int _itemAmountDisplayScale = 10;            // points an icon; at least 1
  int _itemAmountAnimationRepeat = 2;

  // --- state ---
  std::vector<Ref<UIResultIcon>> _currentItemIcons;
  bool _isAnimationFinished = true, _skipAnimation = false;
  int _totalItemsProcessed = 0;  // points since the last reset
};

// One statistic of the race: its row of icons, and a counter that shows first "+25" and in the end "25".
class UIGameProgress : public Component {
 public:
  void Init(int average, int actual) { _resultGrid->Init(average, actual); }
  void Add(int count);
  void SetCounter(bool isFinal);
  void Remove();
  bool IsAnimationFinished() const { return _isAnimationFinished; }
  void SetSkipAnimation(bool skip);

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Routine Fill(int count);
  Routine Count(bool isFinal);

  // --- settings ---
  Ref<SceneObject> _fx;
  Ref<Label> _counter;  // with an animator
  Ref<UIResultGridLimiter> _resultGrid;

  // --- state ---
  bool _isAnimationFinished = true, _skipAnimation = false;
  bool _isProgressInitialized = false;  // it has been filled since the last reset
  float _animationClipCounter = 0;      // seconds
  int _elementsTotalCount = 0;
};

// Runs the bars one after the other, with the player's statistics measured against an average game.
class UIPerformanceController : public Component {
 public:
  struct RewardContainer {
    Ref<UIGameProgress> container;
    RaceStatsType type = RaceStatsType::Coin;
    static void Describe(FieldTable& table);
  };

  // The statistics are kept for all cars together, so the cars make no difference.
  void Init(const std::vector<schema::CarBaseId>& carNames);
  void SetProgress(schema::CarBaseId carName, std::function<void()> onFinished);
  void SetFinalState();
  void ResetProgress();
  void SetSkipAnimation(bool skip);
  static void Describe(FieldTable& table);

 private:
  Routine FillAndCount(std::function<void()> onFinished);
  Routine CountFinally();
  Routine WaitFor(Ref<UIGameProgress> bar, bool untilFinished);

  // --- settings ---
  std::vector<RewardContainer> _rewards;
  bool _waitUntilPreviousFinished = false;
  float _animationDelay = 0.1f;  // seconds between two bars otherwise

  // --- state ---
  bool _skipAnimation = false;
};

}  // namespace zr
