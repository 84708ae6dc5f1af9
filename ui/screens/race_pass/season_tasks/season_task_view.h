#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "meta/rewards/drop_items_info.h"
#include "schema/types/tasks.h"
#include "ui/screens/race_pass/seasons_screen_model.h"

namespace zr {

class Button;
class FormatLabel;
class Graphic;
class Image;
class Label;
class Sprite;
class WatchAdButton;

struct SeasonTaskModel {
  SeasonTasksType taskType = SeasonTasksType::Daily;
  schema::TDailyTaskType type = {};
  bool rewarded = false;
  bool isPremium = false;  // its reward takes a paid pass
  bool lacksPass = false;  // and the player has none
  bool isAdvertising = false;
  int prefabParameter = 0;  // the count to reach
  std::string description, prefabId, progressId;
  std::string progressType;  // the name of the type, and of its icon
  int progressValue = 0;
  DropItemsInfo::Counts rewards;

  // The ad itself supplies the last step of a task for ads.
  bool CanCollect() const { return !rewarded && progressValue >= prefabParameter - int(isAdvertising); }
};

// An effect that has to play before the rewards are shown.
class IBindingData {
 public:
  virtual ~IBindingData() = default;
  virtual void Action() = 0;
  virtual float Duration() const = 0;  // seconds
};

// The card of one daily or trial task: ui/race_pass/task.
class SeasonTaskView : public Component, public IBindingData {
 public:
  using AdDone = std::function<void(const std::exception*)>;
  using OnCollect = std::function<void(const SeasonTaskModel&, Ref<IBindingData>)>;
  using OnAdSuccessShown = std::function<void(const SeasonTaskModel&, Ref<IBindingData>, AdDone)>;

  void Repaint(const SeasonTaskModel& model, OnCollect onCollect, OnAdSuccessShown onAdSuccessShown);
  const std::optional<SeasonTaskModel>& Model() const { return _model; }  // none before the first repaint

  void Action() override;
  float Duration() const override { return _collectVfxDelay; }
  static void Describe(FieldTable& table);

 private:
  void RepaintButtons(OnAdSuccessShown onAdSuccessShown);

  // --- settings ---
  Ref<Button> _collectBtn;
  Ref<WatchAdButton> _collectAdBtn;
  Ref<SceneObject> _premiumGo;
  Ref<Graphic> _backGraphic;
  Color _backRegularColor, _backPremiumColor;
  Ref<Image> _stickImage;
  Color _stickRegularColor, _stickCollectColor;
  Ref<Image> _icon, _foregroundBar;
  std::shared_ptr<Sprite> _regularBar, _collectdBar;
  Ref<FormatLabel> _countLabel;
  Ref<Label> _taskLabel, _rewardLabel;
  Ref<SceneObject> _rewardDescription, _rewardCollected;
  Ref<Animator> _animator;
  float _collectVfxDelay = 0.4f;  // seconds

  // --- state ---
  std::optional<SeasonTaskModel> _model;
  OnCollect _onCollect;
};

}  // namespace zr
