#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/upward/features.h"
#include "meta/upward/shop_screens.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class BaseShopOfferPack;
class Button;
class IShopPack;
class Offer;
class ScrollView;
class ShopCurrencyPack;
class ShopDailyPack;
class ShopNestedOfferPack;
class ShopWeeklyPack;
class ToggleBaseGroup;
class UIGeneralToggle;

// The shop: all its sections side by side in one scroll view, below a row of tabs. A tap on a tab glides to its
// section, and scrolling by hand selects the tab of the section in the middle. The screen has no data of its own; each
// section paints itself from the profile and the configuration.
class ShopScreenWithTabs : public SimpleScreen<ShopScreenWithTabs>, public IMultiFrameScreen {
 public:
  using CenteredOn = ShopScreens::CenteredOn;
  using ContextData = ShopScreens::ContextData;

  struct ShopTabData {
    Ref<UIGeneralToggle> toggle;
    CenteredOn name = CenteredOn::Special;
    Ref<SceneObject> packRoot;  // the section; null for the offers while there are none

    static void Describe(FieldTable& table);
  };
  struct SuperOfferPack {
    std::string templateName;  // as the offer's record names it
    Ref<ShopNestedOfferPack> pack;

    static void Describe(FieldTable& table);
  };

  // --- opening: shop_opening.cpp. A shop that is on top already only moves. ---
  static inline Notification<> onOpenFromTopInfo;

  static void Open(CenteredOn tab);
  static void Open(schema::TCashType currency) { Open(GetShopTab(currency)); }
  static void Open(schema::TOfferType offerType);  // at the first current offer of that type
  static void Open();  // at the daily delivery while that can be claimed, else at the offers
  static void OpenFromTopInfo();
  static void ForceTabToOpen(CenteredOn tab);  // the next opening goes there, whatever it asks for
  static CenteredOn GetShopTab(schema::TCashType currency);

  // --- the sections ---
  void Repaint();
  void RepaintAvailability();
  void RepaintTabs();
  void RegisterOfferPack();
  void RegisterWeeklyPack(bool isShown);
  void RegisterLootboxPack();
  void UpdateFeatureDependentTabs();
  bool CanShowShopOffer(const Offer* offer) const;

  // --- scrolling: shop_scrolling.cpp ---
  std::string CurrentTabName() const override;
  void StopCenterAnim();
  void StopGlideByTap();
  void ResetScroll();

  Routine RepaintAsync() override { return AwaitJump(this); }
  void OnShow() override { Repaint(); }
  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  static constexpr int delayFramesBeforeScrolling = 4;    // until the sections are laid out
  static constexpr float checkNotificationsDelay = 0.5f;  // seconds

  static Routine ProcessContext();
  void CenterOnTab(CenteredOn name);
  void CenterOnOffer(const Offer* offer);
  void JumpAfterFrames(int frames, std::function<void()> jump);
  static Routine AwaitJump(Ref<ShopScreenWithTabs> shop);

  ShopTabData* FindTab(CenteredOn name);
  Ref<SceneObject> GetPackByCenteredOn(CenteredOn name);
  void RegisterPack(SceneObject& root, bool isShown);
  void RegisterTab(CenteredOn name, bool isShown = true);
  void RegisterTabDependingOnFeature(CenteredOn name, Feature feature);
  void RegisterDailyPack();
  Ref<BaseShopOfferPack> FindOfferCell(schema::TOfferType type) const;
  void ClearOfferPacks();
  void CreateAndAddOffer(const std::shared_ptr<Offer>& offer, Ref<BaseShopOfferPack> cell);
  Routine KeepViewOnContent();
  Routine RepaintPacks();
  void OnChangedCash(schema::TCashType) { RepaintAvailability(); }
  void CheckNotifications();

  Vec2 GetNecessaryScrollPosition(const AnchoredRect& target) const;
  void CenterOnAsync(CenteredOn name, bool isAnimated);
  void CenterOn(Ref<AnchoredRect> target, bool isAnimated);
  Routine GlideTo(Ref<AnchoredRect> target);
  void OnTabSelected(int index, const std::any& data);
  Routine GlideToTab(CenteredOn name);
  void OnScroll(Vec2 position);
  void SelectProperTab();

  // --- settings ---
  Ref<ShopCurrencyPack> _gearsPack, _goldPack;
  Ref<ShopDailyPack> _dailyPack;
  Ref<ShopWeeklyPack> _weeklyPack;
  Ref<ShopCurrencyPack> _ticketPack, _autoTicketPack, _tokenPack;
  Ref<SceneObject> _offerWallPanel;
  std::vector<Ref<BaseShopOfferPack>> _listOfShopOffers;  // one for each type of offer that the shop shows
  std::vector<SuperOfferPack> _superOffers;
  Ref<ScrollView> _scroll;
  Ref<AnchoredRect> _content;
  Ref<Button> _scrollInterruptButton;  // covers the view while a glide passes other sections
  // In the order of the group's toggles. Behind them, each offer that is shown adds an entry.
  std::vector<ShopTabData> _tabs;
  Ref<ToggleBaseGroup> _tabsGroup;
  float _onScrollUpdateThreshold = 0.005f;  // share of the whole way

  // --- state ---
  Routine _repaintCoroutine, _centerOn, _realignment;
  Vec2 _scrollPos;                         // normalised; where the tab was last selected anew
  float _timer = checkNotificationsDelay;  // seconds since the badges were checked
  std::vector<Ref<IShopPack>> _packs;      // the offers first
  bool _scrollerAnimated = false;
  bool _haveOffersChanged = false;  // and the view may have to follow
  float _followedWidth = 0;         // that of the row to which the view still belongs; 0 once it has followed
  bool _isJumpDue = false;  // a tab has just been asked for, and stays selected until the view is there
  std::function<void()> _missedJump;  // made up for when the shop is in sight again
};

}  // namespace zr
