/*
 * Declares the three nested parts that draw the popup: the popup view, its pooled blocks and the
 * description in each block. Data goes down from one to the next through Repaint as const models,
 * and a tap on close goes back up through the function given to Init.
 */
#pragma once

#include <functional>
#include <vector>

#include "ui/framework/lists/ui_pool.h"
#include "ui/screens/garage/ways_to_earn/ways_to_earn_popup.h"

namespace zr {

class BaseWidget;
class Button;
class EarnResourceCampaignWidget;
class Label;
class UnitedRewards;

class WaysToEarnResourceDescriptionWidget : public Component {
 public:
  void Repaint(const WaysToEarnResourceViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<UnitedRewards> _resourceView;
  Ref<Label> _labelDescription;
};

// One resource, and below it a row for each feature that can give it now.
class WaysToEarnResourceView : public Component {
 public:
  // The index is the place of the block in the popup and decides whether the separator shows.
  void Init(int index);
  void Repaint(const WaysToEarnResourceViewModel& model);

  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<BaseWidget>> Widgets() const;

  Ref<SceneObject> _separator, _noWaysNotice;
  Ref<WaysToEarnResourceDescriptionWidget> _resourceDescription;
  Ref<EarnResourceCampaignWidget> _earnResourceCampaignWidget;
  // Held as BaseWidget, because only the campaign row has a call of its own, SetFindMode. The
  // others are reached through their common interface.
  Ref<BaseWidget> _earnResourceDailyChallengeWidget, _earnResourceWeeklyChallengeWidget,
      _earnResourceLeaguesWidget, _earnResourceCareerWidget, _earnResourceDailyDealsWidget,
      _earnResourceVehicleBoxWidget, _earnResourceSupplyBoxWidget;
};

class WaysToEarnResourcePopupView : public Component {
 public:
  void Init(const std::function<void()>& onClose);
  void Repaint(const WaysToEarnResourcePopupViewModel& model);
  // Gives the blocks back to the pool; the next Repaint takes them out again.
  void ResetView() { _items.ReleaseAll(); }

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _labelTitle;
  Ref<Button> _buttonClose, _buttonFade;
  // The pattern for the blocks. Its parent in the scene is also the list that they are placed in.
  Ref<WaysToEarnResourceView> _waysToEarnResourceViewProto;

  UIPool<WaysToEarnResourceView> _items;
};

}  // namespace zr
