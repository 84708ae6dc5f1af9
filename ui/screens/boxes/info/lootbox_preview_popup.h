#pragma once

#include "ui/screens/boxes/info/lootbox_info_popup.h"

namespace zr {

namespace schema {
struct TLootbox;
}
class UICompactRewardList;
class UILootbox;

// Sums up a box's template: what it holds, what it holds at least, and what it may hold. While its picture is held
// down it shows the variant of the most valuable player.
class LootboxPreviewPopup : public SimpleScreen<LootboxPreviewPopup> {
 public:
  // Null for an unknown box.
  static Ref<LootboxPreviewPopup> Open(const std::string& lootboxId, bool hideMvp, bool disableSwitchMvp);
  static Ref<LootboxPreviewPopup> Open(const schema::TLootbox& box);

  void Repaint(const schema::TLootbox& box);
  void IconOnMvpDown();
  void IconOnMvpUp();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<UILootbox> _icon;
  Ref<Label> _title, _chance;
  Ref<UICompactRewardList> _contentList, _atLeast;
  Ref<SceneObject> _chanceRoot, _additionalInfoRoot, _noAdditionalInfoRoot;
  Ref<Button> _closeBtn, _closeArea;
  Color _mvpTitleColor;
  std::vector<BoxIconFrame> _iconFrames;

  // --- state ---
  std::string _lootboxId;
  bool _hideMvp = false, _disableSwitchMvp = false;
};

}  // namespace zr
