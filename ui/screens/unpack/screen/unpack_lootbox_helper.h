#pragma once

#include <string>
#include <vector>

#include "meta/rewards/drop_items_info.h"
#include "meta/shop/shop_items.h"
#include "meta/upgrades/upgrade_display.h"
#include "schema/enumerations/lootboxes.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/garage/car_list/car_list_descriptions.h"

namespace zr {

struct UnpackScreenViewModel : ScreenViewModel {
  bool showBoxCounter = false;
  int currentBox = 0, boxesCount = 0;  // from 1
  bool showTapToOpen = false, showSkipBitton = false;
  bool skipShowParameters = false;  // the box names a model, and no car that could be described
  CarListCardDesc carDesc;
  std::vector<ParameterViewModel> carParameters;
  ItemList rewards, unconvertedRewards;
  std::string lootboxId;
  schema::LootboxType lootboxType = {};
  schema::TCashType cashType = {};  // of the price for the same boxes again
  int cashCount = 0;
  std::string purchaseId;  // UICost's
  bool showCollectRewardsButton = false, showNextRewardButton = false;
  bool is10Rewards = false;  // the large list
};

// Turns the rewards of bought boxes into what one step of UnpackScreen shows. Rewards come as two parallel lists: what
// the player got, and what was drawn before the server converted duplicates.
struct UnpackLootboxHelper {
  static constexpr size_t maxRewardsCount = 10;

  struct Rewards {
    ItemList received, unconverted;
  };

  struct UnpackLootboxInfo {
    ShopItemPtr shopItem;
    int currentBox = 1, countBoxes = 0;
    std::vector<Rewards> boxes;
    bool showAllRewards = false;
  };

  struct MergedReward {
    DropItem item;
    std::string unconverted;  // empty unless it was converted
  };

  // What one box has brought, without its CratePoint: that is a counter and has no picture.
  static Rewards GetBoxRewards(const ItemList& received, const ItemList& unconverted);

  // All boxes in one. Beyond ten rewards the first Gear entries are left out of both lists; `wasCut` tells whether
  // there were too many.
  static Rewards GetAllBoxesRewards(const std::vector<Rewards>& boxes, bool& wasCut);
  static ItemList GetAllRewards(const UnpackLootboxInfo& info, bool& wasCut) {
    return GetAllBoxesRewards(info.boxes, wasCut).received;
  }
  static ItemList GetAllUnconvertedRewards(const UnpackLootboxInfo& info, bool& wasCut) {
    return GetAllBoxesRewards(info.boxes, wasCut).unconverted;
  }

  // Gives the car to unpack, or None.
  static schema::CarBaseId FillBoxDescription(UnpackScreenViewModel& model, const UnpackLootboxInfo& info,
                                              bool& wasCut);

  // Cars first, then car parts, tools, blueprints, materials and currencies.
  static void SortRewards(ItemList& received, ItemList& unconverted);
  static std::vector<MergedReward> MergedRewards(const ItemList& received, const ItemList& unconverted);
  static bool SortRewardsAB(const MergedReward& a, const MergedReward& b);  // whether `a` is listed first
  static int GetSortPriority(const MergedReward& reward);
};

}  // namespace zr
