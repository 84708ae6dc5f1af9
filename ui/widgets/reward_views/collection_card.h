#pragma once

#include "meta/cards/card_collection_manager.h"
#include "platform/canvas/text/label.h"
#include "schema/enumerations/common.h"

namespace zr {

// A collection card as a reward: its car and series on the background of its rarity. It shows no amount.
class UICollectionCard : public Component {
 public:
  using Card = CardCollectionManager::InternalCollectionCard;

  void RepaintReward(const std::string& itemId, int count);  // does nothing for an unknown card
  void Repaint(const Card& card);
  void SetBackground(int rarity);
  static std::string GetCarTitle(schema::CarBaseId baseId);  // empty for an unknown car
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<Image>> _rarityBackgrounds;  // in the order of the rarities
  Ref<Image> _carIcon, _carTierBkg, _carSeriesIcon;
  Ref<Label> _carNameLabel, _carTierLabel, _carSeriesName;
};

}  // namespace zr
