#pragma once

#include <memory>
#include <optional>
#include <string>

#include "platform/scene/object.h"
#include "schema/enumerations/common.h"
#include "server/rules/currencies.h"

namespace zr {

class Button;
class IDeepLink;
class Label;
class MailWrapper;
class ScrollView;
class UIRewardsList;
class UITimer;

// The open letter: its texts, its rewards with the button that claims them, its time left and its link.
class UILetterContent : public Component {
 public:
  using Letter = std::shared_ptr<MailWrapper>;

  void Setup(Letter letter);                                 // null shows the empty state
  static ItemList GetRewardsIds(const MailWrapper& letter);  // everything but the cars

  void OnCreated() override;
  void OnEnabled() override { ResetScrolls(); }
  static void Describe(FieldTable& table);

 private:
  void ResetScrolls();
  void RepaintTexts();
  void RepaintClaimButton();
  void RepaintTimer();
  void RepaintLink();
  std::unique_ptr<IDeepLink> GetDeepLink() const;

  void ClaimClick();
  void Claim(const Letter& letter, std::optional<schema::CarModel> carModel);
  void NavigationClick();

  // --- settings ---
  Ref<ScrollView> _scrollRect;
  Ref<SceneObject> _titleGroup, _textGroup, _rewardsGroup, _claimBtnGroup, _navigationBtnGroup, _timerGroup;
  Ref<SceneObject> _nothingGroup;
  Ref<Label> _title, _text, _claimBtnText, _navigationText;
  Ref<UIRewardsList> _rewardsList;  // its cards shrink until they fit, so it has no scroll of its own
  Ref<Button> _claimBtn, _navigationBtn;
  Ref<UITimer> _timer;
  std::string _claimTxt = "CLAIM", _claimedTxt = "CLAIMED";  // text keys

  // --- state ---
  Letter _letter;
  bool _hasRewards = false;
  Letter _claiming;  // whose claim the server has not answered yet
};

}  // namespace zr
