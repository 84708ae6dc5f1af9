#pragma once

#include <functional>
#include <memory>

#include "schema/enumerations/lootboxes_calls.h"
#include "server/rules/currencies.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/widgets/buttons/watch_ad_action_button.h"

namespace zr {

namespace schema {
struct LootboxInfo;
struct TGetLootboxPreviewResponse;
}  // namespace schema
class UIClaimRewardListWithAds;

struct LootboxSelectRewardViewModel : ScreenViewModel {
  ItemList rewards, adRewards;
  bool isAdSuccessShown = false;
};

struct LootboxSelectRewardViewModelHelper {
  // Either contents may be null.
  static void UpdateModel(LootboxSelectRewardViewModel& model, const schema::LootboxInfo* contents,
                          const schema::LootboxInfo* adContents, bool isAdSuccessShown);
  static void ResetModel(LootboxSelectRewardViewModel& model);
};

class LootboxSelectRewardView : public Component {
 public:
  void Init(WatchAdActionButton::Actions adActions,
            std::function<void()> onClickNext);  // once after ResetView
  void Repaint(const LootboxSelectRewardViewModel& model);
  void ResetView();
  void OnClickNext();

  static void Describe(FieldTable& table);

 private:
  Ref<UIClaimRewardListWithAds> _uiClaimRewardListWithAds;
  Ref<Button> _tapToContinueButton;

  bool _isInitialized = false;
  std::function<void()> _onClickNext;
};

// Shows all that a box gives and offers a video that makes it more. Either way the box is then picked up.
class LootboxSelectRewardScreen : public SimpleScreen<LootboxSelectRewardScreen> {
 public:
  using Contents = std::shared_ptr<schema::LootboxInfo>;

  // `second` alone is the plain contents. Both are those without and with a video that was just watched.
  // `onPickupComplete` runs when the server has answered the pick-up.
  static void Open(int platformIdx, schema::TLootboxSlotType slotType, Contents first, Contents second,
                   std::function<void()> onPickupComplete,
                   std::function<void(LootboxSelectRewardScreen&)> onOpenComplete);
  static void Show(int platformIdx, schema::TLootboxSlotType slotType, Contents first, Contents second,
                   std::function<void()> onPickupComplete) {
    Open(platformIdx, slotType, std::move(first), std::move(second), std::move(onPickupComplete), {});
  }

  void SetLootboxInfo(Contents first, Contents second);

  // Tells the analytics what the video has added. AnalyticEventIncome::BeforeIncome comes before the preview.
  static void ReportBonus(const schema::TGetLootboxPreviewResponse& afterVideo);

  IScreenEntityViewModel* GetViewModel() override { return &_viewModel; }
  Routine RepaintAsync() override;
  void OnHide() override;
  void HandleBackPressed(OnComplete onComplete) override;  // takes the box
  static void Describe(FieldTable& table);

 private:
  static ItemList GetDelta(const schema::LootboxInfo& without, const schema::LootboxInfo& with);
  void OnClickNext();
  void OnAdShow() { SetAcceptInput(false); }
  void OnAdShown() { SetAcceptInput(true); }
  void OnAdSuccessShown(const AdsManager::Done& done);
  void OnAdCancel() { OnClickNext(); }

  Ref<LootboxSelectRewardView> _view;

  LootboxSelectRewardViewModel _viewModel;
  int _lootboxPlatformIdx = 0;
  schema::TLootboxSlotType _lootboxSlotType = {};
  Contents _lootboxInfo, _adLootboxInfo;
  bool _isAdSuccessShown = false;
  std::function<void()> _onPickupComplete;
};

}  // namespace zr
