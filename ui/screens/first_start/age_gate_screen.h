#pragma once

#include <functional>
#include <string>

#include "sound/sound_event.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class Dropdown;
class FormatLabel;

// Asks a new player's age before the game goes on. The age decides whether the account is a child's or an adult's. The
// screen stays open after the answer: the scene that opened it unloads it when it goes on.
class CoppaScreenV4 : public SimpleScreen<CoppaScreenV4>, public IMultiFrameScreen {
 public:
  enum class Tab { None, AgeAndPrivacy, Tracking };

  static Ref<CoppaScreenV4> OpenChooseAgeAndPrivacy();  // raises AgeGate::onSetAge when the age is stored
  // Forgets the account's age and goes to the scene that asks for it. The × and the back key there lead back to the old answer.
  static void AskAgain();
  static Ref<CoppaScreenV4> OpenTracking(std::function<void()> onClickNext);
  static void Open() = delete;  // it opens with one of its two steps
  static void Show() = delete;

  // Tells the game server the account's type and then stores the age. Also works without the screen.
  static void SetAccountAgeType(int age, std::function<void(bool success)> onComplete = {});
  static bool IsAdultAge(int age);

  std::string CurrentTabName() const override;
  void OnHide() override;
  void HandleBackPressed(OnComplete onComplete) override;
  static void Describe(FieldTable& table);

 private:
  static Ref<CoppaScreenV4> OpenStep(Tab tab);
  void InitAgeDropdown();
  void OnSelectAge(int age);
  void AcceptAgeAndPrivacy();
  void AcceptTrackingNext();
  void PlayAcceptSound();

  // --- settings ---
  Ref<SceneObject> _acceptAgeAndPrivacyStateGo, _trackingStateGo;
  Ref<Dropdown> _ageDropdown;
  std::string _ageDropdownOptionNoneText, _ageDropdownOptionFormatText = "{0}";
  int _ageDropdownMax = 100;  // the list ends one year below; at least 2
  Ref<FormatLabel> _descriptionPrivacyLabel;
  Ref<Button> _acceptAgeAndPrivacyBtn, _trackingNextBtn;
  Ref<Button> _closeBtn;  // shown while there is an old answer to go back to

  // --- state ---
  SoundEvent _ageSound{"menu_age_verification"};
  int _ageSelected = 0;  // 0: none
  std::function<void()> _onClickTrackingNext;
  Tab _selectedTab = Tab::None;
};

}  // namespace zr
