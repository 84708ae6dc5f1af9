#pragma once

#include <memory>
#include <string>
#include <vector>

#include "schema/enumerations/offers.h"
#include "ui/framework/screens/screen_flow_keeper.h"

namespace zr {

class Offer;

// Opens an offer of its types once a day, when the screen that it stands on has been on top for a second.
class AutoOpenOfferPopup : public Component {
 public:
  bool ContainsOfferType(schema::TOfferType type) const;
  void TryOpen();

  void OnCreated() override;
  void OnEnabled() override { _observer.Enable(true); }
  void OnDisabled() override { _observer.Disable(); }
  static void Describe(FieldTable& table);

 private:
  static constexpr float quietSeconds = 1;

  std::shared_ptr<Offer> GetOpeningOffer() const;  // may be null
  void IgnoreNotificationWidgetOffers();

  std::vector<schema::TOfferType> _offerTypes;

  ScreenStackObserver _observer{[this] { TryOpen(); }, quietSeconds};
  std::string _screenName;  // empty outside any screen
};

}  // namespace zr
