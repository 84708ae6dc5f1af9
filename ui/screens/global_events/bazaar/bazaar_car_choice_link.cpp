#include "foundation/startup/singletons.h"
#include "meta/upward/bazaar_car_choice.h"
#include "ui/screens/garage/car_views/car_select_screen.h"

namespace zr {

// Opens the choice of a car for the bazaars. The conversion popup behind it makes the purchase.
class BazaarCarChoiceLink : public SingletonDontdestroy<BazaarCarChoiceLink>, public BazaarCarChoice {
 public:
  void Init() override {
    SingletonDontdestroy::Init();
    if (Instance().Get() == this) Upward<BazaarCarChoice>::Offer(this);
  }

  void BuyParts(const std::string& bazaarId, std::optional<schema::GlobalEvent> event,
                const std::string& partId, int count, OnBought onBought) override {
    ConversionPopupController::BuyItemId() = bazaarId;
    if (event) ConversionPopupController::BuyForGlobalEventId() = int(*event);
    CarSelectScreen::Open(
        partId, count, event ? UvpConversionTypes::BuyGlobalEventUVPParts : UvpConversionTypes::BuyUVPParts,
        std::move(onBought));
  }
};
template struct Registered<BazaarCarChoiceLink>;

}  // namespace zr
