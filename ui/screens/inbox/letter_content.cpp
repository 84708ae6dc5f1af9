/*
 * Shows one letter with its texts, rewards, timer and link, and handles the taps on its two
 * buttons. Setup is the single way to change the letter: it stores it and repaints the parts, with
 * null giving the empty page. A claim runs from ClaimClick, by way of a car choice if the letter
 * holds universal parts, to Claim, which asks the mail service and then shows what was received.
 * The claim button depends on the shared _letter, _hasRewards and _claiming, so a change to one of
 * them calls for RepaintClaimButton.
 */
#include "ui/screens/inbox/letter_content.h"

#include "meta/mail/mail_service.h"
#include "meta/registry/services_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/canvas/layout.h"
#include "platform/controls/button.h"
#include "platform/controls/scroll_view.h"
#include "schema/types/mail_calls.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/screens/garage/car_views/car_select_screen.h"
#include "ui/screens/inbox/deep_linking.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/screens/unpack/screen/unpack_screen.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"
#include "ui/widgets/reward_lists/pooled_reward_lists.h"

namespace zr {

template struct Registered<UILetterContent>;

namespace {

// Works on its own copy, so the caller's list keeps its cars.
ItemList WithoutCars(ItemList items) {
  std::erase_if(items, [](const std::string& item) { return CarInfo::IsCar(ItemRegistry::GetItemId(item)); });
  return items;
}

// Cars have a screen of their own, which comes last: for a car and some coins the popup with the
// coins opens first, and collecting them leads on to the car. With nothing but cars the popup is
// skipped.
void ShowAttachmentReceived(const ItemList& received) {
  const auto showCars = [] { UnpackScreen::OpenNewCar({}); };
  const ItemList rest = WithoutCars(received);
  if (rest.empty()) return showCars();
  RewardsScreen::Open(
      {.rewards = rest, .rewardType = RewardsScreen::RewardType::Congrats, .onCollect = showCars});
}

}  // namespace

ItemList UILetterContent::GetRewardsIds(const MailWrapper& letter) {
  return WithoutCars(letter.CombineItemIds());
}

void UILetterContent::OnCreated() {
  _claimBtn->onClick.Add(this, &UILetterContent::ClaimClick);
  _navigationBtn->onClick.Add(this, &UILetterContent::NavigationClick);
  // Paints a letter that was set before the creation, or the empty page if there was none.
  Setup(_letter);
}

// --- painting ---

void UILetterContent::Setup(Letter letter) {
  // Only another letter starts at the top; repainting the same one keeps the reader's place. The
  // comparison has to come before _letter is overwritten.
  if (letter != _letter) ResetScrolls();
  // The parameter is a copy of its own, so calls such as Setup(_letter) can move from it without
  // harm.
  _letter = std::move(letter);
  SetActiveSafe(_nothingGroup, !_letter);
  RepaintTexts();

  const RewardItemData::List rewards =
      _letter ? RewardItemData::GetRewardItemsFromMail(_letter->Mail()) : RewardItemData::List();
  // Must be set before RepaintClaimButton reads it. It also implies a letter, since without one
  // the list is empty, and that method relies on this when it uses _letter.
  _hasRewards = !rewards.empty();
  SetActiveSafe(_rewardsGroup, _hasRewards);
  _rewardsList->RepaintRecords(rewards);

  RepaintClaimButton();
  RepaintTimer();
  RepaintLink();

  // Comes after the groups are switched on and off, as the size on the next line is only right
  // once the layout is rebuilt. Content of 900 in a viewport of 700 can be scrolled, content of
  // 600 cannot.
  LayoutGroup::Rebuild(*_scrollRect->content);
  _scrollRect->vertical = _letter && _scrollRect->content->Size().y > _scrollRect->Viewport().Size().y;
}

void UILetterContent::ResetScrolls() { _scrollRect->SetNormalizedPosition(Axis::Vertical, 1); }

void UILetterContent::RepaintTexts() {
  _title->text = _letter ? Localize(MailService::GetMailTitle(_letter->Mail())) : "";
  _text->text = _letter ? Localize(MailService::GetMailBody(_letter->Mail())) : "";
  SetActiveSafe(_titleGroup, !_title->text.empty());
  SetActiveSafe(_textGroup, !_text->text.empty());
}

void UILetterContent::RepaintClaimButton() {
  const bool isShown = _hasRewards && _letter->TimeLeft() > TimeSpan::zero();
  SetActiveSafe(_claimBtnGroup, isShown);
  if (!_hasRewards) return;
  // A running claim blocks the button for its own letter alone: while A is being claimed, B can
  // still be opened with a live button.
  _claimBtn->interactable = isShown && !_letter->AttachmentIsTaken() && _claiming != _letter;
  _claimBtnText->text = Localize(_letter->AttachmentIsTaken() ? _claimedTxt : _claimTxt);
}

void UILetterContent::RepaintTimer() {
  // An end date at the maximum means that the letter does not expire, so it gets no timer.
  const bool isRunning =
      _letter && _letter->EndLifeDate() < DateTime::max() && _letter->TimeLeft() > TimeSpan::zero();
  SetActiveSafe(_timerGroup, isRunning);
  if (!isRunning) return;
  // When the time runs out, the timer and the claim button go but the rest of the letter stays
  // readable.
  _timer->Init(_letter->TimeLeft(), {}, [this] {
    SetActiveSafe(std::vector{_timerGroup, _claimBtnGroup}, false);
    _claimBtn->interactable = false;
  });
}

std::unique_ptr<IDeepLink> UILetterContent::GetDeepLink() const {
  if (!_letter || !_letter->Mail().link) return nullptr;
  return DeepLinking::GetDeepLink(static_cast<const std::shared_ptr<schema::Link>&>(_letter->Mail().link));
}

void UILetterContent::RepaintLink() {
  const std::unique_ptr<IDeepLink> link = GetDeepLink();
  // Hidden for a letter without a link, for an id that DeepLinking does not know and for a screen
  // that cannot be opened now.
  SetActiveSafe(_navigationBtnGroup, link && link->IsValid());
  if (link) _navigationText->text = link->GetDescription();
}

// --- taps ---

void UILetterContent::ClaimClick() {
  // The timer counts game time, which falls behind while the game is paused or in the background.
  if (_letter->IsExpired()) return Setup(_letter);
  // Universal parts need a car model to go with the claim, so the player chooses one first. The
  // choice gets the id of the first such part and the count over all of them; a letter without any
  // is claimed at once.
  const std::vector<DropItem> parts =
      DropItemsInfo::SplitByDropType(_letter->CombineItemIds(), {DropType::UniversalPart});
  if (parts.empty()) return Claim(_letter, std::nullopt);

  // The list is built anew on the way back from the choice, and may show another letter by then.
  CarSelectScreen::Open(
      ItemRegistry::GetItemId(parts.front().reward),
      DropItemsInfo::GetCountItemsFromDropByType(_letter->CombineItemIds(), DropType::UniversalPart),
      UvpConversionTypes::Mail, [self = Ref(this), letter = _letter](bool isChosen, schema::CarModel model) {
        // Leaving without a choice claims nothing, and the letter stays as it was.
        if (self && isChosen) self->Claim(letter, model);
      });
}

void UILetterContent::Claim(const Letter& letter, std::optional<schema::CarModel> carModel) {
  // Set before the repaint, which reads it to disable the button.
  _claiming = letter;
  RepaintClaimButton();
  // Serves success and failure alike, so the button is released in both cases. The widget may be
  // gone by then, hence the check.
  const auto onEnd = [self = Ref(this)] {
    if (!self) return;
    self->_claiming = nullptr;
    self->RepaintClaimButton();
  };
  // Without a chosen model the current car's goes along.
  ServicesManager::GetMailService()->AttachmentApply(
      letter, carModel.value_or(Profile::Instance()->Fleets().CurrentFleet().CurrentCar()->ModelId()),
      [onEnd](const schema::TMarkMailReadResponse& reply) {
        // The button is released first, and the rewards are then shown even if the widget no
        // longer exists, since that function does not use it.
        onEnd();
        ShowAttachmentReceived(reply.attachmentReceived);
      },
      onEnd);
}

void UILetterContent::NavigationClick() {
  // The link is built afresh from the present letter and lives just for this call; Use checks
  // again whether the screen can be opened.
  if (const std::unique_ptr<IDeepLink> link = GetDeepLink()) link->Use();
}

void UILetterContent::Describe(FieldTable& table) {
  using Self = UILetterContent;
  table.Field("scrollRect", &Self::_scrollRect).Field("nothingGroup", &Self::_nothingGroup);
  table.Field("titleGroup", &Self::_titleGroup).Field("title", &Self::_title);
  table.Field("textGroup", &Self::_textGroup).Field("text", &Self::_text);
  table.Field("rewardsGroup", &Self::_rewardsGroup).Field("rewardsList", &Self::_rewardsList);
  table.Field("claimBtnGroup", &Self::_claimBtnGroup).Field("claimBtn", &Self::_claimBtn);
  table.Field("claimBtnText", &Self::_claimBtnText);
  table.Field("navigationBtnGroup", &Self::_navigationBtnGroup).Field("navigationBtn", &Self::_navigationBtn);
  table.Field("navigationText", &Self::_navigationText);
  table.Field("timerGroup", &Self::_timerGroup).Field("timer", &Self::_timer);
  table.Field("claimTxt", &Self::_claimTxt).Field("claimedTxt", &Self::_claimedTxt);
}

}  // namespace zr
