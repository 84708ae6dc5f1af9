/*
 * Fills a popup with one box's template: picture, name, contents, guaranteed part and chance. Both
 * ways of opening end in Repaint, which also serves to swap the box while the popup is up.
 * Pressing the icon repaints from a matching MVP template; releasing it looks the first box up
 * again by _lootboxId, which the swap leaves alone. The icon's handlers are attached in OnEnabled
 * and detached in OnDisabled.
 */
#include "ui/screens/boxes/info/lootbox_preview_popup.h"

#include "foundation/containers/lists.h"
#include "meta/lootboxes/lootbox_status.h"
#include "meta/rewards/rewards_manager.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/reward_lists/compact_reward_list.h"
#include "ui/widgets/reward_views/ui_lootbox.h"

namespace zr {

template struct Registered<LootboxPreviewPopup>;

Ref<LootboxPreviewPopup> LootboxPreviewPopup::Open(const std::string& lootboxId, bool hideMvp,
                                                   bool disableSwitchMvp) {
  const auto box = LootboxStatus::ConfigFor(lootboxId);
  if (!box) return {};
  const Ref<LootboxPreviewPopup> popup = ScreenController::Instance().GetScreen<LootboxPreviewPopup>();
  // These go in before the other overload runs, because its Repaint reads both flags at once.
  popup->_lootboxId = lootboxId;
  popup->_hideMvp = hideMvp;
  popup->_disableSwitchMvp = disableSwitchMvp;
  return Open(*box);
}

Ref<LootboxPreviewPopup> LootboxPreviewPopup::Open(const schema::TLootbox& box) {
  const Ref<LootboxPreviewPopup> popup = SimpleScreen::Open();
  popup->Repaint(box);
  return popup;
}

void LootboxPreviewPopup::Repaint(const schema::TLootbox& box) {
  _disableSwitchMvp ? _icon->RepaintFixedState(box.boxId) : _icon->RepaintReward(box.boxId, _hideMvp, 1);
  _title->text = Localize(*box.boxName);
  _contentList->LootboxContentToTextLabel(box);
  _atLeast->AtLeastStringToTextLabel(box);
  _chance->text = UICompactRewardList::DropChance(box);

  // Visibility follows from the texts just written, so they must be filled first. With a chance
  // but no guaranteed part, the additional block and the chance show, while _atLeast and
  // _noAdditionalInfoRoot are hidden.
  const bool hasAtLeast = _atLeast->HasText(), hasChance = !_chance->text.empty();
  SetActiveSafe(_atLeast, hasAtLeast);
  _chanceRoot->SetActive(hasChance);
  _additionalInfoRoot->SetActive(hasAtLeast || hasChance);
  _noAdditionalInfoRoot->SetActive(!hasAtLeast && !hasChance);
  if (const BoxIconFrame* frame = FindEntry(_iconFrames, &BoxIconFrame::iconId, *box.iconId))
    _icon->SetFrameSprite(IconManager::GetLootboxIcon(frame->frameName));
}

void LootboxPreviewPopup::IconOnMvpDown() {
  for (const auto& box : RemotePrefabsManager::Prefabs().lootboxTemplates) {
    // The variant is found by its id, which must contain the shown box's id: "box_a" would match
    // "box_a_mvp". The first match wins, and without one the popup stays as it is.
    if (!RewardsManager::IsMvp(*box->boxId) || (*box->boxId).find(_lootboxId) == std::string::npos) continue;
    Repaint(*box);
    _title->color = _mvpTitleColor;
    return;
  }
}

void LootboxPreviewPopup::IconOnMvpUp() {
  const auto box = LootboxStatus::ConfigFor(_lootboxId);
  if (_hideMvp || !box) return;
  Repaint(*box);
  _title->color = {1, 1, 1, 1};
}

void LootboxPreviewPopup::OnEnabled() {
  UIHelper::SetAction({_closeBtn, _closeArea}, this, Hide);
  _icon->onMvpUp.Add(this, &LootboxPreviewPopup::IconOnMvpUp);
  _icon->onMvpDown.Add(this, &LootboxPreviewPopup::IconOnMvpDown);
  SetSortingOrder(SortingOrder() + 1);
}

// The next opening repaints everything but the title's colour.
void LootboxPreviewPopup::OnDisabled() {
  // Opening straight from a template doesn't set this flag, so a leftover value would draw the
  // next box in the fixed state.
  _disableSwitchMvp = false;
  SetColorSafe(_title, {1, 1, 1, 1});
  if (!_icon) return;
  _icon->onMvpUp.Remove(this, &LootboxPreviewPopup::IconOnMvpUp);
  _icon->onMvpDown.Remove(this, &LootboxPreviewPopup::IconOnMvpDown);
}

void LootboxPreviewPopup::Describe(FieldTable& table) {
  using T = LootboxPreviewPopup;
  BaseScreen::Describe(table);
  table.Field("icon", &T::_icon).Field("title", &T::_title).Field("contentList", &T::_contentList);
  table.Field("atLeast", &T::_atLeast).Field("chanceRoot", &T::_chanceRoot).Field("chance", &T::_chance);
  table.Field("additionalInfoRoot", &T::_additionalInfoRoot)
      .Field("noAdditionalInfoRoot", &T::_noAdditionalInfoRoot);
  table.Field("closeBtn", &T::_closeBtn).Field("closeArea", &T::_closeArea);
  table.Field("mvpTitleColor", &T::_mvpTitleColor).Field("iconFrames", &T::_iconFrames);
}

}  // namespace zr
