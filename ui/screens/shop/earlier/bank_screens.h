#pragma once

#include <vector>

#include "ui/framework/screens/base_screen.h"

// Nothing opens these two screens and the manifest has no rows for them, so each can be shown only after it was made
// from its template in content/ui/shop/earlier/.
namespace zr {

class Button;
class Toggle;
class UIMultiPage;

// The bank's pages, with a toggle for each that shows and selects the current one.
class BankScreen : public SimpleScreen<BankScreen> {
 public:
  void OpenToggle(int index);  // does nothing for a page that it lacks

  void OnCreated() override;
  void OnShow() override;
  static void Describe(FieldTable& table);

 private:
  void OnPageChanged();

  // --- settings ---
  float _timeForScrollByToggle = 0.5f;  // seconds
  std::vector<Ref<Toggle>> _toggles;    // in the order of the pages
  Ref<UIMultiPage> _multiPage;

  // --- state ---
  bool _isPageChanged = false;  // the toggles are following the pages, and must not scroll them
};

// Tells the player that a resource is short, and leads to its page in the bank.
class NoResourcesScreen : public SimpleScreen<NoResourcesScreen> {
 public:
  void SetBankTabIndex(int index) { _bankTabIndex = index; }
  void OnBuyButtonClick();
  void OnLeaveButtonClick() { Hide(); }

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Animator> _animator;
  Ref<Button> _buttonBuy, _buttonLeave;
  int _bankTabIndex = 0;
};

}  // namespace zr
