#pragma once

#include <memory>
#include <vector>

#include "ui/framework/screens/base_screen.h"

namespace zr {

class Offer;
class OfferPopupTab;

// Lists everything that an offer contains, on the tab for its type. It closes at once for a type without a tab.
class OfferInfoScreen : public SimpleScreen<OfferInfoScreen> {
 public:
  static void Open(std::shared_ptr<Offer> offer);

  void OnShow(bool backNavigation) override;
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<OfferPopupTab>> _tabs;

  std::shared_ptr<Offer> _offer;
};

}  // namespace zr
