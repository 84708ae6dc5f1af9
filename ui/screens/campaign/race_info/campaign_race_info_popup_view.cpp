/*
 * Paints the race popup from a view model and passes taps on to the popup. Init() stores the
 * popup's handlers and hands two of them to the car and rewards views. RepaintAsync() then fills
 * every part and keeps what the taps need later: the lock flags, the toast texts and the analytics
 * context. Each race button has a locked twin that shows a message instead of acting. ResetView()
 * drops the handlers and must run before another Init() can take effect.
 */
#include "ui/screens/campaign/race_info/campaign_race_info_popup_view.h"

#include "foundation/localization/label_localizator.h"
#include "platform/controls/button.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/rewards/rich_text.h"

namespace zr {

template struct Registered<CampaignRaceInfoPopUpView>;

namespace {

// The caller decides whether the price can be paid; nothing is compared here. A price of 3 with
// canPay false gives the icon, a space and a red 3.
std::string RacePriceText(const char* sprite, int price, bool canPay) {
  return UIFontSprite::GetSpriteTag(sprite) + " " +
         UIColor::GetColoredOswaldString(canPay ? UIColor::White : UIColor::Red, price);
}

}  // namespace

void CampaignRaceInfoPopUpView::Init(Actions actions) {
  // exchange returns the old value, so the first call goes on and later ones leave the stored
  // handlers alone. The popup can therefore call this with every repaint.
  if (std::exchange(_isInitialized, true)) return;
  _carView->Init(std::move(actions.goToCars));
  _rewardsView->Init(std::move(actions.onTodayTriesRefreshTimerElapsed));
  _onClickRace = std::move(actions.onClickRace);
  _onClickAutoRace = std::move(actions.onClickAutoRace);
  _onClickClose = std::move(actions.onClickClose);
}

// The child views are checked because this also runs while the popup is being taken down. Clearing
// the flag lets the next Init() store new handlers.
void CampaignRaceInfoPopUpView::ResetView() {
  _onClickRace = _onClickAutoRace = _onClickClose = {};
  if (_carView) _carView->ResetView();
  if (_rewardsView) _rewardsView->ResetView();
  _isInitialized = false;
}

void CampaignRaceInfoPopUpView::OnEnabled() {
  using Self = CampaignRaceInfoPopUpView;
  _raceButton->onClick.Add(this, &Self::OnClickRace);
  _lockedRaceButton->onClick.Add(this, &Self::OnClickLockedRace);
  _autoRaceButton->onClick.Add(this, &Self::OnClickAutoRace);
  _lockedAutoRaceButton->onClick.Add(this, &Self::OnClickLockedAutoRace);
  _closeButton->onClick.Add(this, &Self::OnClickClose);
  // The area around the popup closes it just as the close button does.
  _closeAreaButton->onClick.Add(this, &Self::OnClickClose);
}

// Undoes OnEnabled(). Each button is checked, as it may already be gone during teardown.
void CampaignRaceInfoPopUpView::OnDisabled() {
  for (const Ref<Button>& button : {_raceButton, _lockedRaceButton, _autoRaceButton, _lockedAutoRaceButton,
                                    _closeButton, _closeAreaButton})
    if (button) button->onClick.RemoveAll();
}

// --- painting ---

Routine CampaignRaceInfoPopUpView::RepaintAsync(const Model& model) {
  // Filled with every repaint, so that an event sent by a later tap describes the state the player
  // was looking at.
  _analyticsContext.InitForCampaign(model.isEnoughTickets, model.carViewModel.isAvailable,
                                    model.chapterNumber, model.raceNumberText, int(model.campaignTier));
  RepaintStatus(model.currentStatus);
  // The title's format uses {1} for the name, so the empty string only takes the place of {0}.
  _titleLabel->SetText("", model.raceName);
  RepaintGoals(model);
  _carView->Repaint(model.carViewModel);
  _rewardsView->Repaint(model.rewardsViewModel);
  _costInTicketsLabel->text =
      RacePriceText(UIFontSprite::Tickets, model.costInTickets, model.isEnoughTickets);
  _costInAutoTicketsLabel->text =
      RacePriceText(UIFontSprite::AutoraceTicket, model.costInAutoTickets, model.isEnoughAutoTickets);
  RepaintButtons(model);
  PrepareToasts(model);
  // The model is not read after this wait, so the reference does not have to outlive it.
  co_await NextFrame();
}

void CampaignRaceInfoPopUpView::RepaintStatus(Model::Status status) {
  SetActiveSafe(_statusImage, status != Model::Status::None);
  SetActiveSafe(_statusLabel, status != Model::Status::None);
  // Colours are used as they are, while the texts are keys and get localized here.
  const auto show = [this](const Color& color, const std::string& text) {
    _statusImage->color = color;
    _statusLabel->text = Localize(text);
  };
  switch (status) {
    // Image and label have just been hidden, so their old colour and text can stay.
    case Model::Status::None: return;
    case Model::Status::New: return show(_statusImageNewColor, _statusLabelNewText);
    case Model::Status::Good: return show(_statusImageGoodColor, _statusLabelGoodText);
    case Model::Status::Great: return show(_statusImageGreatColor, _statusLabelGreatText);
    case Model::Status::AllClear: return show(_statusImageAllClearColor, _statusLabelAllClearText);
  }
}

// Main and optional races have different goals, so only one of the two views is shown, and only
// that one is repainted.
void CampaignRaceInfoPopUpView::RepaintGoals(const Model& model) {
  SetActiveSafe(_mainGoalsView, model.isMainRace);
  SetActiveSafe(_subGoalView, !model.isMainRace);
  if (model.isMainRace)
    _mainGoalsView->Repaint(model.mainGoalsViewModel);
  else
    _subGoalView->Repaint(model.additionalGoalModel);
}

// A locked button is covered by a second one, which explains the lock.
void CampaignRaceInfoPopUpView::RepaintButtons(const Model& model) {
  _isRaceAvaliable = model.isRaceAvaliable;
  // Driving needs tries left and a suitable car. With tries left but a car of the wrong class,
  // this button is locked while auto race can still be open.
  _raceButton->interactable = _isRaceAvaliable && model.carViewModel.isAvailable;
  SetActiveSafe(_lockedRaceButton, !_raceButton->interactable);

  _isAutoRaceAvaliable = model.isAutoRaceAvaliable;
  // An optional race hides the auto race object altogether instead of showing it locked.
  SetActiveSafe(_autoRaceGo, model.isMainRace);
  // The car plays no part here; only the tries and the stars count.
  _autoRaceButton->interactable = _isRaceAvaliable && _isAutoRaceAvaliable;
  SetActiveSafe(_lockedAutoRaceButton, !_autoRaceButton->interactable);
}

// Prepares the texts now because the tap handlers get no model. An empty text means that the
// condition is met. With 3 required stars and too few earned, the second one asks the player to
// earn 3 stars.
void CampaignRaceInfoPopUpView::PrepareToasts(const Model& model) {
  _requiredCarClassNotificationText = model.carViewModel.isAvailable
                                          ? ""
                                          : Format(Localize(_requiredCarClassNotificationFormatText),
                                                   Localize(ToText(model.carViewModel.requiredClass)));
  _requiredAutoRaceStarsNotificationText =
      model.isAutoRaceAvaliable ? ""
                                : Format(Localize(_autoRaceLockedFormatText), model.requiredAutoRaceStars);
}

// --- taps ---

void CampaignRaceInfoPopUpView::Run(std::function<void()> action) {
  // Handlers are empty before Init() and after ResetView(); a tap then does nothing.
  if (action) action();
}

// Sends the event whatever the reason for the lock is, and before the message shows.
void CampaignRaceInfoPopUpView::OnClickLockedRace() {
  SendAnalyticEvent();
  TellWhyRaceIsLocked();
}

// Missing stars are named first, even when the tries are used up as well. If the stars suffice,
// the button can only be locked because the race is not available, and the shared message says so.
void CampaignRaceInfoPopUpView::OnClickLockedAutoRace() {
  if (_isAutoRaceAvaliable)
    TellWhyRaceIsLocked();
  else
    NotificationService::Instance()->ShowMessage(_requiredAutoRaceStarsNotificationText);
}

// Used-up tries go before an unsuitable car: with both, the player hears only about the tries,
// since changing cars would not help today.
void CampaignRaceInfoPopUpView::TellWhyRaceIsLocked() {
  if (!_isRaceAvaliable)
    NotificationService::Instance()->ShowMessage(_raceLockedText, true);
  else if (!_requiredCarClassNotificationText.empty())
    NotificationService::Instance()->ShowMessage(_requiredCarClassNotificationText);
}

// Lists only the settings. Handlers, flags and toast texts are left out, because Init() and
// RepaintAsync() set them at run time.
void CampaignRaceInfoPopUpView::Describe(FieldTable& table) {
  using Self = CampaignRaceInfoPopUpView;
  table.Field("statusImage", &Self::_statusImage).Field("statusLabel", &Self::_statusLabel);
  table.Field("statusImageNewColor", &Self::_statusImageNewColor);
  table.Field("statusImageGoodColor", &Self::_statusImageGoodColor);
  table.Field("statusImageGreatColor", &Self::_statusImageGreatColor);
  table.Field("statusImageAllClearColor", &Self::_statusImageAllClearColor);
  table.Field("statusLabelNewText", &Self::_statusLabelNewText);
  table.Field("statusLabelGoodText", &Self::_statusLabelGoodText);
  table.Field("statusLabelGreatText", &Self::_statusLabelGreatText);
  table.Field("statusLabelAllClearText", &Self::_statusLabelAllClearText);

  table.Field("titleLabel", &Self::_titleLabel).Field("mainGoalsView", &Self::_mainGoalsView);
  table.Field("subGoalView", &Self::_subGoalView).Field("carView", &Self::_carView);
  table.Field("rewardsView", &Self::_rewardsView).Field("costInTicketsLabel", &Self::_costInTicketsLabel);
  table.Field("costInAutoTicketsLabel", &Self::_costInAutoTicketsLabel);

  table.Field("autoRaceGo", &Self::_autoRaceGo).Field("autoRaceButton", &Self::_autoRaceButton);
  table.Field("lockedAutoRaceButton", &Self::_lockedAutoRaceButton).Field("raceButton", &Self::_raceButton);
  table.Field("lockedRaceButton", &Self::_lockedRaceButton).Field("closeButton", &Self::_closeButton);
  table.Field("closeAreaButton", &Self::_closeAreaButton).Field("raceLockedText", &Self::_raceLockedText);
  table.Field("requiredCarClassNotificationFormatText", &Self::_requiredCarClassNotificationFormatText);
  table.Field("autoRaceLockedFormatText", &Self::_autoRaceLockedFormatText);
}

}  // namespace zr
