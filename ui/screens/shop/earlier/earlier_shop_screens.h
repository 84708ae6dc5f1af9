#pragma once

#include <memory>
#include <vector>

#include "foundation/objects/object_extensions.h"
#include "meta/upward/shop_screens.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/shop/items/shop_pack_bases.h"

// The two shops that came before ShopScreenWithTabs. Nothing opens them and the manifest has no rows for them, so each
// can be shown only after it was made from its template in content/ui/shop/earlier/.
namespace zr {

class ScrollView;
class ShopBoxesPack;
class ShopCurrencyPack;
class ShopCustomPack;
class ShopDailyPack;
class ShopMonthlyPack;
class ShopWeeklyPack;
class Toggle;

// A screen with a list of sections, which follow the player's balances while it is shown.
template <class T>
class ShopScreenOfPacks : public SimpleScreen<T> {
 public:
  void Repaint() {
    for (const Ref<IShopPack>& pack : _packs) pack->Repaint();
  }
  void RepaintAvailability() {
    for (const Ref<IShopPack>& pack : _packs) pack->RepaintAvailability();
  }

 protected:
  void ShowAndAdd(Ref<Component> pack) {
    SetActiveSafe(pack, true);
    _packs.push_back(pack->Get<IShopPack>());
  }
  void OnChangedCash(schema::TCashType) { RepaintAvailability(); }

 private:
  std::vector<Ref<IShopPack>> _packs;
};

// The first shop: its sections one below the other.
class ShopScreen : public ShopScreenOfPacks<ShopScreen> {
 public:
  enum class TypeScroll { Special, Packs, Cards, Gold, Gears };
  struct ToggleForScroll {
    TypeScroll type = TypeScroll::Special;
    Ref<Toggle> toggle;

    static void Describe(FieldTable& table);
  };

  static void ShowOnSelectedTab(TypeScroll) {}  // nothing leads to this shop any more
  float GetHeightViewForScroll() const;         // canvas units

  // --- further sections, as copies of one that stands in the template ---
  template <class TPack>
  static Ref<TPack> InstantiatePack(Ref<TPack> original) {
    SetActiveSafe(original, false);
    const Ref<TPack> copy = Copy(original, original->Object().Parent());
    SetActiveSafe(copy, true);
    return copy;
  }
  template <class TPack>
  Ref<TPack> RegisterPack(Ref<TPack> original) {
    const Ref<TPack> copy = InstantiatePack(original);
    ShowAndAdd(copy);
    return copy;
  }
  template <class TData>
  void RegistertPacks(const std::vector<std::shared_ptr<TData>>& records,
                      Ref<ShopPackItemBoxAbstract<TData>> original) {
    for (const auto& record : records) RegisterPack(original)->SetData(record, ShopSection::None);
  }

  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<ShopCurrencyPack> _gearsPack, _goldPack;
  Ref<ShopBoxesPack> _boxesPack;
  Ref<ShopDailyPack> _dailyPack;
  Ref<ShopCustomPack> _customPack;
  Ref<ShopMonthlyPack> _monthlyPack;
  std::vector<ToggleForScroll> _tabs;
  Ref<ScrollView> _scroll;
  int _currentTab = 0;
};

// The second shop: its sections side by side, without tabs.
class ShopScreenV2 : public ShopScreenOfPacks<ShopScreenV2> {
 public:
  static void Open(ShopScreens::CenteredOn tab);  // it stays where it is for a tab that it lacks

  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void RegisterCustomPack();
  Ref<Component> SectionOf(ShopScreens::CenteredOn tab) const;

  Ref<ShopCurrencyPack> _gearsPack, _goldPack;
  Ref<ShopBoxesPack> _boxesPack;
  Ref<ShopDailyPack> _dailyPack;
  Ref<ShopCustomPack> _customPack;
  Ref<ShopWeeklyPack> _weeklyPack;
  Ref<ScrollView> _scroll;
  Ref<AnchoredRect> _content;
};

}  // namespace zr
