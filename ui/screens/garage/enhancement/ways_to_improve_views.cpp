/*
 * Fills the side of the popup that tells how the selected bonus can be raised. The outer view
 * clears its rows, then for each line of the model builds the improve text and picks a row by tab:
 * the one level row or a pooled collection row. A collection row finds the concrete type of its
 * source by dynamic_cast, turns on the matching mode view and binds the matching callback to its
 * buttons. Views are reused, so a repaint first has to undo what an earlier one left: visible
 * modes, click handlers and list order.
 */
#include "ui/screens/garage/enhancement/ways_to_improve_views.h"

#include "meta/achievements/collection_achievement.h"
#include "meta/bonuses/bonus_texts.h"
#include "meta/collections/skins_collection.h"
#include "meta/collections/upgrades_collection.h"
#include "schema/types/achievements.h"
#include "schema/types/collections.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/screens/garage/enhancement/enhancement_info_popup.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/kit/car_badges.h"

namespace zr {

template struct Registered<EnhancementToImproveGreatJobView>;
template struct Registered<EnhancementToImproveLevelView>;
template struct Registered<EnhancementToImproveCarSkinModeView>;
template struct Registered<EnhancementToImproveCarModeView>;
template struct Registered<EnhancementToImproveCarSetModeView>;
template struct Registered<EnhancementToImproveAchieveModeView>;
template struct Registered<EnhancementToImproveCollectionView>;
template struct Registered<EnhancementInfoPopUpWaysToImproveView>;

namespace {

// Leaves the button with one handler or none. The global switch is read here, so a change to it
// reaches a button only at its next repaint.
void SetGoAction(Ref<Button> button, std::function<void()> action) {
  button->interactable = EnhancementInfoPopUp::AreEnhanceButtonsEnabled();
  // Without this a reused row would pile up handlers, and one click would also run the actions of
  // lines it showed before.
  button->onClick.RemoveAll();
  if (action) button->onClick.Add(button.Get(), std::move(action));
}

// The sprite tag comes first, then a space and the number in white: 20 upgrade parts give the tag
// followed by a white +20.
std::string SpriteAndNumber(std::string_view sprite, const std::string& number) {
  return UIFontSprite::GetSpriteTag(sprite) + " " + UIColor::GetColoredOswaldString(UIColor::White, number);
}

}  // namespace

// With isMaxClaim the praise is shown and the area button gets no handler, as nothing is left to
// claim; otherwise a click runs the claim callback.
void EnhancementToImproveGreatJobView::Repaint(std::function<void()> onClickClaimJob, bool isMaxClaim) {
  _praise->SetActive(isMaxClaim);
  _descriptionLabel->text = Localize(isMaxClaim ? _maxClaimText : _maxUnlockText);
  SetGoAction(_btnGoArea, isMaxClaim ? nullptr : std::move(onClickClaimJob));
}

void EnhancementToImproveGreatJobView::Describe(FieldTable& table) {
  using T = EnhancementToImproveGreatJobView;
  table.Field("praise", &T::_praise);
  table.Field("descriptionLabel", &T::_descriptionLabel).Field("btnGoArea", &T::_btnGoArea);
  table.Field("maxClaimText", &T::_maxClaimText).Field("maxUnlockText", &T::_maxUnlockText);
}

void EnhancementToImproveLevelView::Repaint(const BonusItem& line, const std::string& improveText,
                                            std::function<void()> onClickUnlockLevel) {
  _levelLabel->text = std::to_string(line.collectionObject.level);
  _bonusImproveLabel->text = improveText;
  SetGoAction(_btnGoArea, std::move(onClickUnlockLevel));
}

void EnhancementToImproveLevelView::Describe(FieldTable& table) {
  using T = EnhancementToImproveLevelView;
  table.Field("levelLabel", &T::_levelLabel).Field("bonusImproveLabel", &T::_bonusImproveLabel);
  table.Field("btnGoArea", &T::_btnGoArea);
}

void EnhancementToImproveCarSkinModeView::Repaint(int upgradeParts, int price) {
  _upgradePartsLabel->text = SpriteAndNumber(UIFontSprite::TierRandom, Format("+{0}", upgradeParts));
  _priceLabel->text = SpriteAndNumber(UIFontSprite::GoldCurrency, std::to_string(price));
}

void EnhancementToImproveCarSkinModeView::Describe(FieldTable& table) {
  table.Field("upgradePartsLabel", &EnhancementToImproveCarSkinModeView::_upgradePartsLabel);
  table.Field("priceLabel", &EnhancementToImproveCarSkinModeView::_priceLabel);
}

// Parts and price are looked up by the skin's own base id; the rest is shared with the unlock mode
// through Show.
void EnhancementToImproveCarModeView::RepaintSkin(schema::CarBaseId skin) {
  const CarSkinDesc desc = CarListService::GetCarSkinDesc(skin);
  _skinModeView->Repaint(desc.upgradeParts, desc.price);
  Show(skin, true);
}

void EnhancementToImproveCarModeView::Show(schema::CarBaseId car, bool isSkin) {
  // The collection row switches its mode views off before it picks one, so the picked mode has to
  // switch itself on again.
  Object().SetActive(true);
  // Exactly one of the two parts is asked for, so a row that last showed a skin doesn't keep its
  // price when it now shows a car.
  SetActiveSafe(_unlockModeView, !isSkin);
  SetActiveSafe(_skinModeView, isSkin);
  _uiCarIcon->Repaint(car);
}

void EnhancementToImproveCarModeView::Describe(FieldTable& table) {
  using T = EnhancementToImproveCarModeView;
  table.Field("unlockModeView", &T::_unlockModeView).Field("skinModeView", &T::_skinModeView);
  table.Field("uiCarIcon", &T::_uiCarIcon);
}

void EnhancementToImproveCarSetModeView::Repaint(const std::string& iconId) {
  Object().SetActive(true);
  IconManager::GetCollectionIconAsync(iconId, IconInto(_setImage));
}

void EnhancementToImproveCarSetModeView::Describe(FieldTable& table) {
  table.Field("setImage", &EnhancementToImproveCarSetModeView::_setImage);
}

void EnhancementToImproveAchieveModeView::Repaint(const CollectionAchievement& achievement) {
  Object().SetActive(true);
  const bool isOfModel = achievement.Prefab().type == schema::AchievementType::CAR_MODEL;
  // The icon is optional, and the rest is painted without it. Its height is set for both kinds,
  // since a reused row may have shown the other one before.
  if (_iconImage) {
    _iconImage->Area().anchoredPosition.y = isOfModel ? _coilerIconPosY : _defaultIconPosY;
    IconManager::GetAchievementIconAsync(achievement.Prefab().iconName, IconInto(_iconImage));
  }
  // The stage index counts from zero, so index 0 of three stages reads "Stage 1/3" in the default
  // text.
  _stageLabel->text =
      Format(Localize(_stageText), achievement.AvailableStageIndex() + 1, achievement.StagesCount());
  // Only a CAR_MODEL achievement with a filter names a car. Otherwise car is None, which hides the
  // holder and skips the icon's repaint.
  const schema::CarBaseId car = isOfModel && achievement.Filter()
                                    ? CarInfo::GetCarBaseId(achievement.Filter()->playerCarModel)
                                    : schema::CarBaseId::None;
  _carIconHolder->SetActive(car != schema::CarBaseId::None);
  if (car != schema::CarBaseId::None) _carIcon->Repaint(car);
  _description->text = BonusTexts::GetUIStringForAchievementDescription(&achievement);
  // Progress is measured within the current stage: a count of 3 with 4 needed fills 0.75 of the
  // bar, and the label reads "3/4".
  const int needed = achievement.Stage().count;
  _progressBarImage->fillAmount = InverseLerp(0, float(needed), float(achievement.Count()));
  _progressBarLabel->text = Format(_progressText, achievement.Count(), needed);
}

void EnhancementToImproveAchieveModeView::Describe(FieldTable& table) {
  using T = EnhancementToImproveAchieveModeView;
  table.Field("iconImage", &T::_iconImage).Field("coilerIconPosY", &T::_coilerIconPosY);
  table.Field("defaultIconPosY", &T::_defaultIconPosY).Field("stageLabel", &T::_stageLabel);
  table.Field("carIconHolder", &T::_carIconHolder)
      .Field("carIcon", &T::_carIcon)
      .Field("description", &T::_description);
  table.Field("progressBarImage", &T::_progressBarImage).Field("progressBarLabel", &T::_progressBarLabel);
  table.Field("stageText", &T::_stageText).Field("progressText", &T::_progressText);
}

void EnhancementToImproveCollectionView::Repaint(const BonusItem& line, const std::string& improveText,
                                                 const WaysToImproveActions& actions) {
  // A pooled row may have shown another kind of source last time, so all modes go off before one
  // comes on. Nothing turns _btnBuy back on.
  SetActiveSafe(std::vector<Ref<Component>>{_carSetModeView, _achieveModeView, _carModeView, _btnBuy}, false);
  // Drops the former line's handlers at once, so a source of unknown type below leaves a row that
  // can't be clicked.
  SetGo({});
  _bonusImproveLabel->text = improveText;
  // item may be null: each dynamic_cast then gives null too, and the row ends in the error branch.
  const IClaimable* source = line.collectionObject.item.get();
  if (const auto* car = dynamic_cast<const CarsCollection::CollectionItem*>(source)) {
    // The item carries a car model, while the icon and the callback both take a base id.
    const schema::CarBaseId baseId = CarInfo::GetCarBaseId(car->carModel);
    _carModeView->RepaintUnlock(baseId);
    // std::bind copies the callback and the id, so the handler doesn't depend on the model still
    // being there at click time. The result is never an empty function, so the Go button is shown.
    SetGo(std::bind(actions.onClickUnlockCar, baseId));
  } else if (const auto* skin = dynamic_cast<const SkinsCollectionItem*>(source)) {
    _carModeView->RepaintSkin(skin->carBaseId);
    SetGo(std::bind(actions.onClickBuySkin, skin->carBaseId));
  } else if (const auto* set = dynamic_cast<const CarsSet*>(source)) {
    // Info is asked for when the set can't be claimed, or when this line's level is still ahead:
    // with claimedLevel 2, a claimable set gives true for level 3 and false for level 2.
    const bool showInfo = !set->CanBeClaimed() || set->claimedLevel < line.collectionObject.level;
    _carSetModeView->Repaint(set->iconId);
    SetGo(std::bind(actions.onClickUnlockSet, set->id, showInfo));
  } else if (const auto* achievement = dynamic_cast<const CollectionAchievement*>(source)) {
    _achieveModeView->Repaint(*achievement);
    SetGo(std::bind(actions.onClickUnlockAchieve, achievement->Id()));
  } else {
    LogError("Unsupported type '{0}' of bonus tab for {1}!", line.tab, Type().name);
  }
}

// An empty action hides the Go button; the area button isn't hidden but is left without a handler.
void EnhancementToImproveCollectionView::SetGo(const std::function<void()>& action) {
  SetActiveSafe(_btnGo, bool(action));
  SetGoAction(_btnGo, action);
  SetGoAction(_btnGoArea, action);
}

void EnhancementToImproveCollectionView::Describe(FieldTable& table) {
  using T = EnhancementToImproveCollectionView;
  table.Field("carSetModeView", &T::_carSetModeView).Field("achieveModeView", &T::_achieveModeView);
  table.Field("carModeView", &T::_carModeView).Field("bonusImproveLabel", &T::_bonusImproveLabel);
  table.Field("btnGo", &T::_btnGo).Field("btnGoArea", &T::_btnGoArea).Field("btnBuy", &T::_btnBuy, "none");
}

// Has to run before the first Repaint, which takes rows from the pool and passes _actions on to
// them.
void EnhancementInfoPopUpWaysToImproveView::Init(WaysToImproveActions actions) {
  _actions = std::move(actions);
  _collectionItemViewPool.Init(_collectionItemViewPrefab, _itemScroll->content->Object());
}

void EnhancementInfoPopUpWaysToImproveView::Repaint(const EnhancementInfoPopUpWaysToImproveViewModel& model) {
  // Cleared before the check for a selected bonus, so that without one this side is left empty
  // instead of keeping the former bonus's rows.
  SetActiveSafe(_levelItemView, false);
  _collectionItemViewPool.ReleaseAll();
  const auto& bonus = model.selectedBonusItem;
  // Takes the place of the rows, so it needs both a selected bonus and an empty list of lines.
  SetActiveSafe(_greatJobView, bonus && model.collectionBonusItemsToImprove.empty());
  if (!bonus) return;
  // Painted even while hidden. It has to stay below the return, since it dereferences bonus.
  _greatJobView->Repaint(_actions.onClickClaimJob, bonus->IsMaximum());
  SceneObject& list = _itemScroll->content->Object();
  for (const BonusItem& line : model.collectionBonusItemsToImprove) {
    const std::string improveText =
        BonusTexts::GetUIStringForBonusImproveLabel(bonus->id, bonus->value, line.bonusValue, true);
    if (line.tab == BonusTab::Levels) {
      SetActiveSafe(_levelItemView, true);
      // There is one level view and no pool for it, so a second Levels line would repaint this
      // same row.
      _levelItemView->Repaint(line, improveText, _actions.onClickUnlockLevel);
      _levelItemView->Object().SetSiblingIndex(list.ChildCount());
    } else if (line.tab <= BonusTab::AchievemntsCities) {
      // The test above rests on the order of BonusTab: any value up to AchievemntsCities other
      // than Levels gets a collection row, and a tab placed after it in the enum ends in the error
      // below.
      const Ref<EnhancementToImproveCollectionView> row = _collectionItemViewPool.GetItem(list);
      row->Repaint(line, improveText, _actions);
      // Level and collection rows share one parent, so moving each to the end as it is painted
      // keeps them in the order of the model.
      row->Object().SetSiblingIndex(list.ChildCount());
    } else {
      // The line is skipped, and the loop goes on with the next one.
      LogError("Unsupported type '{0}' of bonus tab for {1}!", line.tab, Type().name);
    }
  }
}

void EnhancementInfoPopUpWaysToImproveView::ResetScrollPosition() {
  _itemScroll->SetNormalizedPosition(Axis::Vertical, 1);
}

void EnhancementInfoPopUpWaysToImproveView::Describe(FieldTable& table) {
  using T = EnhancementInfoPopUpWaysToImproveView;
  table.Field("itemScroll", &T::_itemScroll).Field("levelItemView", &T::_levelItemView);
  table.Field("collectionItemViewPrefab", &T::_collectionItemViewPrefab)
      .Field("greatJobView", &T::_greatJobView);
}

}  // namespace zr
