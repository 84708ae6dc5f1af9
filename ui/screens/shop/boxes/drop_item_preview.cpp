/*
 * Shows one reward by switching on the card that fits its drop type and handing it the id and, for
 * kinds that have one, the count. All cards go off first and at most one comes back on. Cards are
 * optional in the table, so each is tested before use.
 */
#include "ui/screens/shop/boxes/drop_item_preview.h"

#include "foundation/objects/object_extensions.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/core/log.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_views/collection_card.h"
#include "ui/widgets/reward_views/currency_reward.h"
#include "ui/widgets/reward_views/reward_item_views.h"
#include "ui/widgets/reward_views/ui_lootbox.h"
#include "ui/widgets/reward_views/upgrade_part_rewards.h"

namespace zr {

template struct Registered<DropItemPreview2>;
template struct Registered<DropItemPreviewList2>;

void DropItemPreview2::Setup(const Data& data, int) {
  // The same object can be set up again for another reward, and the card of the former one must
  // not stay on.
  SetActiveSafe(std::vector<Ref<Component>>{_currencyPart, _upgradePart, _materialPart, _collectionPart,
                                            _lootboxPart, _carPart, _carPartSkin},
                false);
  // Returns false for a card the template lacks, so the condition that shows a card also guards
  // the call on it.
  const auto show = [](Ref<Component> part) {
    SetActiveSafe(part, true);
    return part != nullptr;
  };

  const std::string& id = data.itemId;
  switch (DropItemsInfo::GetDropItemType(id)) {
    case DropType::Currency:
      // CanDraw is asked first; the other way round, a currency that can't be drawn would leave an
      // empty card on.
      if (UICurrencyReward::CanDraw(id) && show(_currencyPart))
        _currencyPart->RepaintReward(id, data.count, false);
      break;
    case DropType::CollectionCard:
      if (show(_collectionPart)) _collectionPart->RepaintReward(id, data.count);
      break;
    case DropType::UpgradePart:
      // The upgrade card is also the fallback: it takes a material when the template has no
      // material card.
      if (GetItemTypeByName(id) != UpgradePartType::CarModel && show(_materialPart))
        _materialPart->Repaint(id, data.count);
      else if (show(_upgradePart))
        _upgradePart->RepaintReward(id, data.count, false);
      break;
    case DropType::Lootbox:
      if (show(_lootboxPart)) _lootboxPart->RepaintReward(data);
      break;
    case DropType::Car:
      // A skin doesn't fall back to the car card; without a skin card nothing is shown. The cast
      // gives both choices one type.
      if (const auto part = DropItemsInfo::IsCarSkin(id) ? Ref<RewardItemCar>(_carPartSkin) : _carPart;
          show(part))
        part->Repaint(RewardItemCarData(DropType::Car, id));
      break;
    default: LogError("Can't find type for {0}!", id); Object().SetActive(false);
  }
}

void DropItemPreview2::Describe(FieldTable& table) {
  using Self = DropItemPreview2;
  table.Field("currencyPart", &Self::_currencyPart, "none").Field("upgradePart", &Self::_upgradePart, "none");
  table.Field("materialPart", &Self::_materialPart, "none");
  table.Field("collectionPart", &Self::_collectionPart, "none");
  table.Field("lootboxPart", &Self::_lootboxPart, "none");
  table.Field("carPart", &Self::_carPart, "none").Field("carPartSkin", &Self::_carPartSkin, "none");
}

}  // namespace zr
