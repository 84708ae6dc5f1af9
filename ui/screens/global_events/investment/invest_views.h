#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/animation/tween.h"
#include "platform/scene/object.h"
#include "schema/enumerations/common.h"

// What the investment tabs of global events and of the seasonal event share.
namespace zr {

class Label;
class ScrollView;
class UIDoneMark;
class UIDragDropDetector;
class UIRewardCurrency;
class UIRewardLootbox;
struct PointerEvent;

// One of the two targets of a day.
class InvestCardView : public Component {
 public:
  static void Describe(FieldTable& table);

 protected:
  void ShowProgress(int bought, int required, bool isTaken);

  Ref<SceneObject> _rewardsHolder;

 private:
  Ref<Label> _countLabel;
  Ref<UIDoneMark> _done;
  float _doneAlpha = 0.5f;
  std::string _countText = "{0}/{1}", _countCompletedText = "{0}/{1}";  // Coin bought and required
};

// The card of one day.
class InvestDayView : public Component {
 public:
  static void Describe(FieldTable& table);

 protected:
  void ShowDay(int day, bool isToday);

 private:
  Ref<Label> _dayLabel;
  std::string _dayText = "Day {0}", _todayText = "Today";  // text keys
};

// The two chain targets of one size. A tap on a reward that is due claims it.
class InvestTaskView : public Component {
 public:
  using OnCollect = std::function<void(schema::CarModel)>;  // the car chosen for universal parts, else None

  void Clear();
  static void Describe(FieldTable& table);

 protected:
  struct Target {
    std::string reward;
    int reached = 0, required = 0;  // days
    bool isTaken = false;
  };

  void ShowTarget(Label& label, Ref<SceneObject> holder, const Target& target, OnCollect onCollect);

 private:
  void AnimateLater(Ref<SceneObject> cell) const;

  Ref<UIRewardCurrency> _currencyProto;
  Ref<UIRewardLootbox> _lootobxProto;
  Color _color;  // of the days required
  std::string _canCollectAnimTrigger = "CanCollect";
  std::string _countText = "{0}/<color=#{2}>{1}</color> days";  // a text key

  std::vector<Ref<SceneObject>> _objectsCache;
};

// A tab with a sideways strip of day cards. It passes the drags on to the scroll view itself, so that it knows when to
// snap to a card.
class InvestStripView : public Component {
 public:
  virtual void OnBeginDrag(PointerEvent& event);
  void OnDrag(PointerEvent& event);
  virtual void OnEndDrag(PointerEvent& event);

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 protected:
  // Holds the scroll view still for a moment, in which the cards are laid out, and then runs the action.
  Routine AfterLayout(float delaySeconds, std::function<void()> action);
  void MoveTo(float contentX, float seconds);  // at once for 0

  Ref<ScrollView> _scroll;
  float _snapDuration = 0.5f;
  bool _skipSnap = false;
  int32_t _rebuildTimeStamp = 0;  // Unix seconds

 private:
  Ref<UIDragDropDetector> _dropDetector;
  Ease _snapEase = Ease::OutQuad;
  Tween _snapTween;
};

}  // namespace zr
