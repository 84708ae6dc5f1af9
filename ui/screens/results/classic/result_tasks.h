#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/settings/race_stats_type.h"
#include "foundation/startup/singletons.h"
#include "platform/scene/object.h"
#include "schema/enumerations/common.h"

namespace zr {

class AudioSource;
class Image;
class Label;
class OwnedCar;
class Slider;

// The tasks that the classic result measures a race against: content/race/rules/result_tasks.json.
class TaskInfo : public SingletonDestructible<TaskInfo> {
 public:
  struct Data {
    RaceStatsType stat = RaceStatsType::Coin;
    std::string icon;  // the path of its picture, which is loaded only when it is shown
    int steps = 1;     // the amount to reach
    schema::TCashType rewardType = schema::TCashType::Gear;
    int rewardAmount = 0;
    static void Describe(FieldTable& table);
  };

  static std::vector<Data> Tasks() { return Instance() ? Instance()->_tasks : std::vector<Data>(); }
  static void Describe(FieldTable& table);

 private:
  std::vector<Data> _tasks;
};

// One task: a bar that fills up to the player's amount, and the mark for reaching it.
class UIResultTask : public Component {
 public:
  void SetUp(const TaskInfo::Data& data);
  void SetAmount(int amount);
  RaceStatsType StatType() const { return _statType; }
  bool IsAnimationFinished() const { return _isAnimationFinished; }
  void SetSkipAnimation(bool skip) { _skipAnimation = skip; }

  // --- for an animation of the reward ---
  void OnItemMoved() const;
  void OnAllItemsMoved() { _isAnimationFinished = true; }
  void CollectItems() {}  // only the game server grants rewards

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Routine Fill(int amount);
  Routine PlayFillSound(float goal);
  void ShowProgress(int amount);

  // --- settings ---
  Ref<Slider> _progressBar;
  Ref<Label> _counterProgress, _counterGear;
  Ref<Image> _iconTask;
  Ref<SceneObject> _iconGear, _iconCoin, _fxOnProgress, _progressGreen;
  Ref<SceneObject> _fxOnAppear, _iconComplete;  // with animators
  Ref<AudioSource> _sfxOnProgress;
  float _barFillSpeed = 0.01f;  // share of the bar a frame

  // --- state ---
  int _steps = 1, _rewardAmount = 0;
  RaceStatsType _statType = RaceStatsType::Coin;
  schema::TCashType _rewardType = schema::TCashType::Gear;
  float _waitClipFx = 0, _waitClipComplete = 0;  // seconds
  bool _isAnimationFinished = true, _skipAnimation = false;
};

// Fills the tasks one after the other.
class UIResultTaskProgressController : public Component {
 public:
  using Cars = std::vector<std::shared_ptr<OwnedCar>>;

  static int AmountOf(RaceStatsType stat, const Cars& cars);  // the player's value, once for each car

  void SetTasks();
  void Reapint(const Cars& cars, std::function<void()> onFinished);
  void CollectCash(std::function<void()> onFinished);  // waits for all rows; it grants nothing
  bool IsAnimationFinished() const { return _isAnimationFinished; }
  void SetSkipAnimation(bool skip);
  static void Describe(FieldTable& table);

 private:
  Routine FillRows(Cars cars, std::function<void()> onFinished);
  Routine WaitForRows(std::function<void()> onFinished);

  // --- settings ---
  std::vector<Ref<UIResultTask>> _resultTaskComponents;
  bool _waitUntilPreviousFinished = false;
  float _animationDelay = 0.1f;  // seconds between two rows otherwise

  // --- state ---
  bool _isAnimationFinished = true, _skipAnimation = false;
};

}  // namespace zr
