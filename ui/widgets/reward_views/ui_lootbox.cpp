/*
 * Draws a loot box cell and reports presses on its badge. The repaint methods all go through Show,
 * which stores whether presses count, sets the pictures and decides on the badge. Press reads that
 * stored flag later, so a cell has to be repainted to change how it reacts.
 */
#include "ui/widgets/reward_views/ui_lootbox.h"

#include "meta/rewards/item_handlers.h"
#include "meta/rewards/rewards_manager.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<UILootbox>;

void UILootbox::RepaintReward(const std::string& lootboxId, bool hideMvp, int count) {
  Show(lootboxId, hideMvp);
  SetTextSafe(_amountLabel, std::to_string(count));
}

void UILootbox::RepaintReward(const PossibleDropList::Item& preview) {
  RepaintReward(preview.itemId, false, preview.count);
}

// No count is given here, so the amount label keeps its text.
void UILootbox::RepaintFixedState(const std::string& lootboxId) { Show(lootboxId, true); }

void UILootbox::Show(const std::string& lootboxId, bool hideMvp) {
  _hideMvp = hideMvp;
  // When the handler gives no icon, the pictures keep the sprites they had.
  if (const auto sprite = DropItemsInfo::GetHandler(lootboxId).GetIcon(lootboxId))
    for (const Ref<Image>& image : _images) image->sprite = sprite;
  SetActiveSafe(_mvpIcon, !hideMvp || RewardsManager::IsMvp(lootboxId));
}

void UILootbox::SetActive(bool active) {
  for (const Ref<Image>& image : _images) image->SetEnabled(active);
}

void UILootbox::SetFrameSprite(std::shared_ptr<Sprite> sprite) {
  // Both the frame and an image on it may be missing, and then the sprite is dropped.
  if (const Ref<Image> frame = _mvpFrame ? _mvpFrame->Get<Image>() : Ref<Image>())
    frame->sprite = std::move(sprite);
}

void UILootbox::OnEnabled() {
  // Only the image component goes off while the badge object stays active, so the cell starts
  // unlit and Press can light it.
  if (_mvpIcon) SetEnableComponentSafety<Image>(*_mvpIcon, false);
}

void UILootbox::Press(bool down) {
  if (_hideMvp) return;
  if (_mvpIcon) SetEnableComponentSafety<Image>(*_mvpIcon, down);
  SetActiveSafe(_mvpFrame, down);
  (down ? onMvpDown : onMvpUp).SafetyInvoke();
}

void UILootbox::Describe(FieldTable& table) {
  table.Field("images", &UILootbox::_images);
  table.Field("mvpIcon", &UILootbox::_mvpIcon, "none");
  table.Field("mvpFrame", &UILootbox::_mvpFrame, "none");
  table.Field("amountLabel", &UILootbox::_amountLabel, "none");
}

}  // namespace zr
