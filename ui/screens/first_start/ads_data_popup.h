#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/framework/popups/message_box.h"

namespace zr {

// Asks whether the player's data may be used for advertising, and stores the answer in the client profile. Closing it
// before there is any answer counts as a no.
class AdsDataPopup : public SimpleScreen<AdsDataPopup> {
 public:
  // `onComplete` gets true after an answer was stored, and false when the player kept an earlier one.
  static void Open(std::function<void(bool chosen)> onComplete);

  void OnCreated() override;
  void OnShow() override;
  void HandleBackPressed(OnComplete onComplete) override;
  static void Describe(FieldTable& table);

 private:
  void Answer(bool consent);
  void Dismiss();

  // --- settings; texts are localisation keys ---
  Ref<Button> _noBtn, _okBtn;
  std::vector<Ref<Button>> _closeBtns;
  Ref<Label> _statusLabel, _linkLabel, _descriptionText;
  Ref<SceneObject> _backHolder;
  std::string _statusText, _enabledText, _disabledText, _linkText, _descriptionCCPAText;
  MessageBox::Desc yesBtnBox, noBtnBox;

  std::function<void(bool)> _onComplete;
};

}  // namespace zr
