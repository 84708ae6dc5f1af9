/*
 * Shows the three steps of the unpacking: the box with its tap hint, the car with its parameters,
 * and the list of rewards. The screen calls Init to bind the button actions before a repaint fills
 * a view from the UnpackScreenViewModel, and it decides which step is shown. Skip answers the back
 * key by pressing one of the view's own buttons, so the key and a touch take the same path.
 */
#include "ui/screens/unpack/screen/unpack_step_views.h"

#include "foundation/localization/label_localizator.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/rewards/item_handlers.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/unpack/gift/gift_manager.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_upgrade/car_parameter_views.h"
#include "ui/widgets/car_upgrade/car_stars_view.h"
#include "ui/widgets/prices/cost_labels.h"
#include "ui/widgets/reward_lists/pooled_reward_lists.h"

namespace zr {

template struct Registered<UnpackScreenStep1View>;
template struct Registered<UnpackScreenStep2View>;
template struct Registered<UnpackScreenStep3View>;

namespace {

// A hidden or disabled button is not pressed, and the false result lets the caller try another
// one.
bool PressIfShown(Button& button) {
  if (!button.IsActiveAndEnabled() || !button.IsInteractable()) return false;
  button.onClick.SafetyInvoke();
  return true;
}

Routine ShowAfter(Ref<SceneObject> object, float seconds) {
  co_await Seconds(seconds);
  object->SetActive(true);
}

}  // namespace

void UnpackScreenStep1View::Init(std::function<void()> onSkip) {
  UIHelper::SetAction(_skipbutton, this, std::move(onSkip));
  UIHelper::SetAction(_openButton, this, [] {
    if (const Ref<GiftManager> gift = GiftManager::Instance()) gift->TapBox();
  });
}

void UnpackScreenStep1View::Repaint(const UnpackScreenViewModel& model) {
  Object().SetActive(true);
  if (model.showBoxCounter) _label->SetText(model.currentBox, model.boxesCount);
  // The parent is switched and not the label, so whatever surrounds the number goes with it.
  SetActiveParent(_label->Object(), model.showBoxCounter);
  AnimationLabel(*_tapToOpen, model.showTapToOpen, _timeAppearTapToOpenButton);
  AnimationLabel(_skipbutton->Object(), model.showSkipBitton, 0);
}

void UnpackScreenStep1View::OnTap() {
  // Hiding first stops the pending routine; without that, the second call would return early and
  // the old wait would go on. With a delay of 2 s and a tap after 1.5 s, the hint appears 3.5 s
  // after the start.
  AnimationLabel(*_tapToOpen, false, 0);
  AnimationLabel(*_tapToOpen, true, _timeAppearTapToOpenButton);
}

void UnpackScreenStep1View::AnimationLabel(SceneObject& object, bool visible, float delay) {
  Routine& pending = _animations[&object];
  const bool isDue = delay == 0 && object.IsActive();  // switched off and on, it would blink
  // A wait that is running is left alone, so a repaint in between does not put the hint off
  // further. An object that is already visible but has a delay is hidden and waits anew.
  if (visible && (pending.IsRunning() || isDue)) return;
  // Stopped before the object is hidden, or the old routine would switch it on again later.
  pending.Stop();
  object.SetActive(false);
  if (visible) pending = StartRoutine(ShowAfter(object, delay));
}

void UnpackScreenStep1View::Skip() { PressIfShown(*_skipbutton); }

void UnpackScreenStep1View::Describe(FieldTable& table) {
  using T = UnpackScreenStep1View;
  table.Field("timeAppearTapToOpenButton", &T::_timeAppearTapToOpenButton).Field("label", &T::_label);
  table.Field("tapToOpen", &T::_tapToOpen).Field("openButton", &T::_openButton);
  table.Field("skipbutton", &T::_skipbutton);
}

// --- the car ---

void UnpackScreenStep2View::Init(std::function<void()> onCollect, std::function<void()> onShare) {
  UIHelper::SetAction(_collectButton, this, std::move(onCollect));
  UIHelper::SetAction(_shareButton, this, std::move(onShare));
  UIHelper::SetAction(_paramsButton, this, [this] { ShowParameters(!_openParams); });
}

void UnpackScreenStep2View::Repaint(const UnpackScreenViewModel& model) {
  Object().SetActive(true);
  // The two are equal at the last box and also for a car without boxes, where both are 0, so the
  // button collects. At box 1 of 3 it leads on.
  _collectLabelButton->text =
      Localize(model.currentBox == model.boxesCount ? _collectButtonText : _nextButtonText);
  // The lesson of the first car takes every tap but the one on the button that collects it.
  SetActiveSafe(_shareButton,
                !Tutorial().IsTutorialEnabledAndStepNotComplete(TutorialStepName::Step3FirstCar));
  const CarListCardDesc& car = model.carDesc;
  _starsView->Repaint(car.name, car.carClass, car.stars);
  _tierView->Set(car.tier);
  _carRankView->Set(CarRankView::Numbers{.rank = car.rank, .delta = car.rankDelta});
  // Views without a parameter are hidden: with five views and four parameters the fifth goes off.
  // Parameters beyond the number of views are not shown.
  for (size_t i = 0; i < _parameterViews.size(); i++) {
    SetActiveSafe(_parameterViews[i], i < model.carParameters.size());
    if (i < model.carParameters.size()) _parameterViews[i]->Repaint(model.carParameters[i]);
  }
  // Applies the last choice again, so an opened panel stays open for the next car.
  ShowParameters(_openParams);
}

void UnpackScreenStep2View::ShowParameters(bool open) {
  _openParams = open;
  _paramsHolder->SetActive(open);
  SceneObject& arrow = _paramsButton->Object();
  // Scale -1 in x mirrors the arrow for the closed state; y and z keep their values.
  arrow.SetLocalScale({open ? 1.0f : -1.0f, arrow.LocalScale().y, arrow.LocalScale().z});
}

void UnpackScreenStep2View::Skip() { PressIfShown(*_collectButton); }

void UnpackScreenStep2View::Describe(FieldTable& table) {
  using T = UnpackScreenStep2View;
  table.Field("collectButtonText", &T::_collectButtonText).Field("nextButtonText", &T::_nextButtonText);
  table.Field("starsView", &T::_starsView)
      .Field("tierView", &T::_tierView)
      .Field("carRankView", &T::_carRankView);
  table.Field("parameterViews", &T::_parameterViews).Field("paramsHolder", &T::_paramsHolder);
  table.Field("paramsButton", &T::_paramsButton).Field("collectButton", &T::_collectButton);
  table.Field("collectLabelButton", &T::_collectLabelButton).Field("shareButton", &T::_shareButton);
}

// --- the rewards ---

void UnpackScreenStep3View::Init(std::function<void()> onCollect, std::function<void()> onNext,
                                 std::function<void()> onBuy) {
  UIHelper::SetAction(_collectButton, this, std::move(onCollect));
  UIHelper::SetAction(_nextButton, this, std::move(onNext));
  UIHelper::SetAction(_buyButton, this, std::move(onBuy));
}

void UnpackScreenStep3View::Show(bool next, bool collect, bool buy, bool largeList) {
  Object().SetActive(true);
  SetActiveSafe(_nextButton, next);
  SetActiveSafe(_collectButton, collect);
  SetActiveSafe(_buyButton, buy);
  SetActiveSafe(_cardsLabel, false);
  SetActiveSafe(_rewardsView, !largeList);
  SetActiveSafe(_rewards10View, largeList);
}

void UnpackScreenStep3View::RepaintForBox(const UnpackScreenViewModel& model) {
  Show(model.showNextRewardButton, model.showCollectRewardsButton, model.showCollectRewardsButton,
       model.is10Rewards);
  // The list has no cell for collection cards, so a line counts them.
  ItemList received, drawn;
  int cards = 0;
  // The lists are parallel, so a card must be left out of both at the same index, or later rewards
  // would be paired with the wrong originals. Of a tool, a card and 10 Gear, the first and third
  // remain and cards is 1. unconvertedRewards must not be shorter than rewards.
  for (size_t i = 0; i < model.rewards.size(); i++) {
    const std::string id = DropItemsInfo::GetItemId(model.rewards[i]);
    if (CollectionItemsHandler::GetCard(id)) {
      cards++;
      continue;
    }
    received.push_back(model.rewards[i]);
    drawn.push_back(model.unconvertedRewards[i]);
  }
  (model.is10Rewards ? _rewards10View : _rewardsView)
      ->RepaintRewardAndPlayReplacementAnimation(received, drawn);
  _cardsLabel->SetText(cards);
  SetActiveSafe(_cardsLabel, cards > 0);
  _costBuying->purchaseId = model.purchaseId;
  _costBuying->Set(model.cashType, model.cashCount);
  _textBuyMore->SetText(model.boxesCount);
}

// One car may have become several things.
void UnpackScreenStep3View::RepaintForCarReward(const UnpackScreenViewModel& model) {
  Show(false, true, false, false);
  // The outer list has one entry per drawn item. Here one car was drawn, so everything received
  // goes into a single inner list.
  _rewardsView->RepaintRewardAndPlayReplacementAnimation(std::vector<ItemList>{model.rewards},
                                                         model.unconvertedRewards);
}

void UnpackScreenStep3View::Skip() {
  // Collect is tried first; the next button is pressed when collect is hidden or disabled.
  if (!PressIfShown(*_collectButton)) PressIfShown(*_nextButton);
}

void UnpackScreenStep3View::Describe(FieldTable& table) {
  using T = UnpackScreenStep3View;
  table.Field("rewardsView", &T::_rewardsView).Field("rewards10View", &T::_rewards10View);
  table.Field("costBuying", &T::_costBuying)
      .Field("textBuyMore", &T::_textBuyMore)
      .Field("buyButton", &T::_buyButton);
  table.Field("cardsLabel", &T::_cardsLabel);
  table.Field("nextButton", &T::_nextButton).Field("collectButton", &T::_collectButton);
}

}  // namespace zr
