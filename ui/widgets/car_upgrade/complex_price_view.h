#pragma once

#include <functional>
#include <string>

#include "meta/upgrades/upgrade_price.h"
#include "platform/scene/object.h"

namespace zr {

class UIUniversalResourceIcon;

// A price of several resources: an icon for each, with how much of it the player holds and needs.
class UIComplexPriceView : public Component {
 public:
  // A tap on an icon calls `wayToEarnResource` with its "id#count".
  void Repaint(const UpgradePrice& prices, const std::function<void(const std::string&)>& wayToEarnResource);
  static void Describe(FieldTable& table);

 private:
  Color _canUpgradeColor, _canNotUpgradeColor;
  Ref<UIUniversalResourceIcon> _iconPrefab;
};

}  // namespace zr
