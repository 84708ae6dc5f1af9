#pragma once

#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class Label;

// Asks whether the account and all progress are to be erased, and erases them. The game then starts again as for a new
// player. A flag in the profile's file lets the next start finish an erase that was interrupted.
class SettingsWarningPopup : public SimpleScreen<SettingsWarningPopup> {
 public:
  static void OnAccountResetActions();  // this device's side of an erase
  static void ForgetAccount();          // what the game remembers of one that this device no longer uses
  static void InitManagersOnProfileUpdate();  // once, when the new account's profile has come

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void OnOK();

  Ref<Button> closeBtn, areaClose, okBtn, cancelBtn;

  Ref<Label> message;
  bool _isForgetMeProcessing = false;
};

}  // namespace zr
