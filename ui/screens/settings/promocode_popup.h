#pragma once

#include <string>
#include <vector>

#include "schema/enumerations/economy_calls.h"
#include "ui/framework/screens/base_screen.h"

namespace zr::schema {
struct TPromoCodeRewardResponse;
}

namespace zr {

class Button;
class TextInput;

// Redeems a typed promo code on the game server and shows the rewards of the code's series.
class PromocodePopup : public SimpleScreen<PromocodePopup> {
 public:
  void OnCreated() override;
  void OnPush() override;
  static void Describe(FieldTable& table);

 private:
  void Redeem();
  void SetBusy(bool busy);
  void ShowFailure(schema::TPromoCodeUseResult result) const;
  static void ShowRewards(const schema::TPromoCodeRewardResponse& reply);

  Ref<Button> _redeemBtn;
  std::vector<Ref<Button>> _closeBtns;
  Ref<TextInput> _inputField;
  float _waitingSpinnerDelay = 1;  // seconds

  // Localisation keys. The three messages: an unknown code, a used one, one of a series that was used already.
  std::string _redeemFailedTitleText, _redeemFailedOkBtnText;
  std::string _redeemFailedMessageText, _redeemFailedMessageText2, _redeemFailedMessageText3;
};

}  // namespace zr
