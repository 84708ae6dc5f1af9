/*
 * Declares the rows and the container for the ways to improve a bonus, with the callbacks their
 * buttons run. The container owns a copy of those callbacks and a pool of collection rows; each
 * row receives its line, the finished improve text and the actions when it is repainted. A
 * collection row in turn holds three mode views and shows at most one of them. The rows keep no
 * copy of the line they show, so a change in the model is seen only after a repaint.
 */
#pragma once

#include <functional>
#include <string>

#include "platform/canvas/text/label.h"
#include "schema/enumerations/common.h"
#include "ui/framework/lists/ui_pool.h"
#include "ui/screens/garage/enhancement/enhancement_view_models.h"

// The right side of the enhancement popup: one row for each thing that would raise the selected bonus.

namespace zr {

class Button;
class CollectionAchievement;
class ScrollView;
class UICarIcon;

// Supplied by the popup's owner and copied in Init. The four that take arguments are bound to a
// line's id, and a bound function counts as set even when the callback inside is empty, so calling
// it would throw std::bad_function_call. They have to be filled wherever such lines can occur.
struct WaysToImproveActions {
  std::function<void()> onClickClaimJob, onClickUnlockLevel;
  std::function<void(schema::CarBaseId)> onClickBuySkin, onClickUnlockCar;
  std::function<void(const std::string& setId, bool showInfo)> onClickUnlockSet;
  std::function<void(const std::string& achievementId)> onClickUnlockAchieve;
};

// In place of an empty list: the player has all of the bonus, or the rest is to be claimed or comes from the campaign.
class EnhancementToImproveGreatJobView : public Component {
 public:
  void Repaint(std::function<void()> onClickClaimJob, bool isMaxClaim);

  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _praise;
  Ref<Label> _descriptionLabel;
  Ref<Button> _btnGoArea;
  // These two go through Localize each time the view is painted.
  std::string _maxClaimText = "You have all of this bonus.";
  std::string _maxUnlockText = "Find more of it in your collections!";
};

// The row for lines of the Levels tab; the container has a single one, outside the pool.
class EnhancementToImproveLevelView : public Component {
 public:
  void Repaint(const BonusItem& line, const std::string& improveText,
               std::function<void()> onClickUnlockLevel);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _levelLabel, _bonusImproveLabel;
  Ref<Button> _btnGoArea;
};

class EnhancementToImproveCarSkinModeView : public Component {
 public:
  void Repaint(int upgradeParts, int price);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _upgradePartsLabel, _priceLabel;
};

class EnhancementToImproveCarModeView : public Component {
 public:
  // Needs no lookup, unlike RepaintSkin, because the unlock part has no parts or price to fill in.
  void RepaintUnlock(schema::CarBaseId car) { Show(car, false); }
  void RepaintSkin(schema::CarBaseId skin);

  static void Describe(FieldTable& table);

 private:
  void Show(schema::CarBaseId car, bool isSkin);

  Ref<SceneObject> _unlockModeView;
  Ref<EnhancementToImproveCarSkinModeView> _skinModeView;
  Ref<UICarIcon> _uiCarIcon;
};

class EnhancementToImproveCarSetModeView : public Component {
 public:
  void Repaint(const std::string& iconId);

  static void Describe(FieldTable& table);

 private:
  Ref<Image> _setImage;
};

class EnhancementToImproveAchieveModeView : public Component {
 public:
  void Repaint(const CollectionAchievement& achievement);

  static void Describe(FieldTable& table);

 private:
  Ref<Image> _iconImage, _progressBarImage;
  // The first height is for CAR_MODEL achievements, the second for all other types.
  float _coilerIconPosY = 0, _defaultIconPosY = 0;  // canvas units
  Ref<Label> _stageLabel, _description, _progressBarLabel;
  Ref<SceneObject> _carIconHolder;
  Ref<UICarIcon> _carIcon;
  // The stage text is localized before it is filled in; the progress text is used as it stands, so
  // 3 and 5 give "3/5".
  std::string _stageText = "Stage {0}/{1}", _progressText = "{0}/{1}";
};

// A car, a skin, a set or an achievement, through one of its three modes.
class EnhancementToImproveCollectionView : public Component {
 public:
  void Repaint(const BonusItem& line, const std::string& improveText, const WaysToImproveActions& actions);

  static void Describe(FieldTable& table);

 private:
  // Sets both buttons together, so that they can't run different actions; an empty action clears
  // them.
  void SetGo(const std::function<void()>& action);

  // Each of the three is switched off at the start of Repaint, and the one that fits the source
  // switches itself on.
  Ref<EnhancementToImproveCarSetModeView> _carSetModeView;
  Ref<EnhancementToImproveAchieveModeView> _achieveModeView;
  Ref<EnhancementToImproveCarModeView> _carModeView;
  Ref<Label> _bonusImproveLabel;
  Ref<Button> _btnGo, _btnGoArea;
  Ref<Button> _btnBuy;  // never shown
};

class EnhancementInfoPopUpWaysToImproveView : public Component {
 public:
  void Init(WaysToImproveActions actions);
  void Repaint(const EnhancementInfoPopUpWaysToImproveViewModel& model);
  void ResetScrollPosition();

  static void Describe(FieldTable& table);

 private:
  Ref<ScrollView> _itemScroll;
  Ref<EnhancementToImproveLevelView> _levelItemView;
  Ref<EnhancementToImproveCollectionView> _collectionItemViewPrefab;
  Ref<EnhancementToImproveGreatJobView> _greatJobView;

  UIPool<EnhancementToImproveCollectionView> _collectionItemViewPool;
  // Kept from Init on, since each Repaint hands the callbacks to the rows anew.
  WaysToImproveActions _actions;
};

}  // namespace zr
