#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "ui/screens/unpack/screen/unpack_lootbox_helper.h"

namespace zr {

class Button;
class CarRankView;
class FormatLabel;
class Label;
class UICarParameterView;
class UICarStarsView;
class UICarTierLabel;
class UICost;
class UIRewardsList;

// While a box is being opened: its number, the hint to tap, and the way to skip the rest.
class UnpackScreenStep1View : public Component {
 public:
  void Init(std::function<void()> onSkip);
  void Repaint(const UnpackScreenViewModel& model);
  void OnTap();  // the hint goes, and comes back for a player who stops tapping too early
  void Skip();   // the back key
  static bool IsFirstBox(const UnpackScreenViewModel& model) {
    return model.boxesCount > 1 && model.currentBox == 1 && model.showTapToOpen;
  }

  static void Describe(FieldTable& table);

 private:
  void AnimationLabel(SceneObject& object, bool visible, float delay);

  float _timeAppearTapToOpenButton = 2;  // seconds
  Ref<FormatLabel> _label;
  Ref<SceneObject> _tapToOpen;
  Ref<Button> _openButton;  // holds the hint, and takes taps also before that shows
  Ref<Button> _skipbutton;

  std::map<const SceneObject*, Routine> _animations;  // that will show an object
};

// The car that was received.
class UnpackScreenStep2View : public Component {
 public:
  void Init(std::function<void()> onCollect, std::function<void()> onShare);
  void Repaint(const UnpackScreenViewModel& model);
  void Skip();

  static void Describe(FieldTable& table);

 private:
  void ShowParameters(bool open);

  std::string _collectButtonText = "COLLECT", _nextButtonText = "NEXT";  // text keys
  Ref<UICarStarsView> _starsView;
  Ref<UICarTierLabel> _tierView;
  Ref<CarRankView> _carRankView;
  std::vector<Ref<UICarParameterView>> _parameterViews;
  Ref<SceneObject> _paramsHolder;
  Ref<Button> _paramsButton, _collectButton, _shareButton;
  Ref<Label> _collectLabelButton;

  bool _openParams = false;
};

// The rewards, in which duplicates turn into what the player got for them.
class UnpackScreenStep3View : public Component {
 public:
  void Init(std::function<void()> onCollect, std::function<void()> onNext, std::function<void()> onBuy);
  void RepaintForBox(const UnpackScreenViewModel& model);
  void RepaintForCarReward(const UnpackScreenViewModel& model);
  void Skip();

  static void Describe(FieldTable& table);

 private:
  void Show(bool next, bool collect, bool buy, bool largeList);

  Ref<UIRewardsList> _rewardsView, _rewards10View;
  Ref<UICost> _costBuying;
  Ref<FormatLabel> _textBuyMore, _cardsLabel;
  Ref<Button> _buyButton, _nextButton, _collectButton;
};

}  // namespace zr
