#pragma once

#include "ui/screens/boxes/purchase/lootbox_popup_views.h"

namespace zr {

class LootboxService;

// Advertises the vehicle box that is on sale. LootboxPopupManager decides when.
class LootboxPopup : public SimpleScreen<LootboxPopup>, public IMultiFrameScreen {
 public:
  static void Open(const LootboxData& lootbox);  // its shop item and its season slot

  const std::string& GetLootboxId() const { return _lootboxId; }
  static bool IsSeasonLootbox(const std::string& shopItemId);
  static size_t GetRequiredCarsNumber(const std::string& shopItemId);

  std::string CurrentTabName() const override { return _view ? _view->CurrentTabName() : ""; }
  IScreenEntityViewModel* GetViewModel() override;  // null when the box features the wrong number of cars
  Routine RepaintAsync() override;
  void OnHide() override { _view->Reset(); }
  static void Describe(FieldTable& table);

 private:
  static constexpr char separate = '%';  // between the box and its slot in the key of a remembered look

  TimeSpan GetRemainigTime(const LootboxService& service) const;
  LootboxData GetTemplateIndexByLootbox() const;
  static void OnClickGoToShop();
  static void OnClickClose() { Close(); }
  void OnClickInfo() const;
  static void OnCompleteTime() { Close(); }

  Ref<LootboxPopupView> _view;

  LootboxData _lootbox;
  std::string _lootboxId;
  LootboxPopupViewModel _model;
};

}  // namespace zr
