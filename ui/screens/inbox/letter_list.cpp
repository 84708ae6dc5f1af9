/*
 * Draws the rows of letters and keeps one letter open beside them. The row at an index of _views
 * shows the letter at the same index of _letters, so a change to _letters has to be followed by
 * Repaint. Selecting a row, by tap or by code, ends in OnSelect, which marks the letter as read
 * and hands it to the content panel. Letters enter when the list is enabled and, until it is
 * disabled, through OnNewLetters.
 */
#include "ui/screens/inbox/letter_list.h"

#include <algorithm>
#include <tuple>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/text/text.h"
#include "meta/mail/mail_service.h"
#include "meta/registry/services_manager.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/scroll_view.h"
#include "platform/controls/toggle.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/screens/inbox/letter_content.h"

namespace zr {

template struct Registered<UILetterTitle>;
template struct Registered<UILetterList>;

// --- a row ---

void UILetterTitle::OnCreated() { _toggle->onValueChanged.Add(this, &UILetterTitle::OnSelect); }

void UILetterTitle::Setup(Letter letter) {
  _letter = std::move(letter);
  _title->text = Localize(MailService::GetMailTitle(_letter->Mail()));
  _createdAt->text = CommonScreensManager::Instance()->GetShortDateText(*_letter->Mail().createdAt);
  SetActiveSafe(_attachIcon, !_letter->AttachmentIsTaken());
  UpdateMarks();
}

bool UILetterTitle::Selected() const { return _toggle->IsOn(); }

// The direct call shows the letter even when the toggle was already on and has no change to
// report.
void UILetterTitle::SetSelected(bool selected) {
  _toggle->SetIsOn(selected);
  OnSelect(selected);
}

// A row that goes off leaves the content alone, because the row that goes on replaces it. A row
// not yet set up has a null letter and so shows the empty state.
void UILetterTitle::OnSelect(bool selected) {
  if (!selected) return;
  if (_letter) {
    ServicesManager::GetMailService()->SetRead(_letter);
    UpdateMarks();
  }
  _uiContent->Setup(_letter);
}

void UILetterTitle::UpdateMarks() {
  _readIcon->sprite =
      ServicesManager::GetMailService()->IsLetterNewAndUnread(_letter) ? _letterSprite : _readLetterSprite;
  SetActiveSafe(_notification, !_letter->WasShowed() || !_letter->AttachmentIsTaken());
}

void UILetterTitle::Describe(FieldTable& table) {
  using Self = UILetterTitle;
  table.Field("title", &Self::_title)
      .Field("createdAt", &Self::_createdAt)
      .Field("readIcon", &Self::_readIcon);
  table.Field("letterSprite", &Self::_letterSprite).Field("readLetterSprite", &Self::_readLetterSprite);
  table.Field("attachIcon", &Self::_attachIcon).Field("notification", &Self::_notification);
  table.Field("toggle", &Self::_toggle).Field("uiContent", &Self::_uiContent);
}

// --- the list ---

bool UILetterList::SortLetters(const Letter& a, const Letter& b) {
  // False sorts before true, and the dates are swapped between the sides to put the newest first:
  // with equal flags, a from day 5 and b from day 3 compare 3 < 5, so a comes first.
  return std::tuple(a->WasShowed(), a->AttachmentIsTaken(), *b->Mail().createdAt) <
         std::tuple(b->WasShowed(), b->AttachmentIsTaken(), *a->Mail().createdAt);
}

void UILetterList::OnEnabled() {
  _letters.clear();
  if (const Ref<MailService> mail = ServicesManager::GetMailService()) {
    _letters = mail->Letters();
    // Time is checked only here, so a letter that runs out while the list is shown keeps its row.
    std::erase_if(_letters, [](const Letter& letter) { return letter->TimeLeft() <= TimeSpan::zero(); });
    std::ranges::stable_sort(_letters, SortLetters);
    // Subscribed before UpdateLetters, so that no letter it brings is missed.
    mail->onNewLetters.Add(this, &UILetterList::OnNewLetters);
    mail->UpdateLetters();
  }
  Repaint();
  // The letter of the last visit stays open only if it waits for a claim: any other may lie far below the first one.
  const auto chosen = std::ranges::find_if(_views, &UILetterTitle::Selected);
  if (chosen != _views.end() && (*chosen)->GetLetter()->AttachmentIsTaken()) SelectByLetter(nullptr);
  _listLetters->GetInParents<ScrollView>()->SetNormalizedPosition(Axis::Vertical, 1);
}

void UILetterList::OnDisabled() {
  if (const Ref<MailService> mail = ServicesManager::GetMailService())
    mail->onNewLetters.Remove(this, &UILetterList::OnNewLetters);
}

// After a new login every letter arrives once more, and takes the place of its old copy.
void UILetterList::OnNewLetters(const std::vector<Letter>& arrived) {
  std::erase_if(_letters, [&](const Letter& old) {
    return std::ranges::count(arrived, old->Id(), &MailWrapper::Id) > 0;
  });
  // Only the arrived part gets sorted, and the older rows keep their order: with A, B, C listed,
  // an arrival of B and D leaves A, C and puts B and D, sorted, before them.
  _letters.insert(_letters.begin(), arrived.begin(), arrived.end());
  std::stable_sort(_letters.begin(), _letters.begin() + std::ssize(arrived), SortLetters);
  Repaint();
}

void UILetterList::Repaint() {
  // The selection is remembered as a letter, since the rows are about to be given other letters.
  const auto chosen =
      std::ranges::find_if(_views, [](const Ref<UILetterTitle>& row) { return row->Selected(); });
  const Letter selected = chosen == _views.end() ? nullptr : (*chosen)->GetLetter();

  while (_views.size() < _letters.size()) _views.push_back(Copy(_protoLetter, _listLetters));
  for (size_t i = 0; i < _views.size(); i++) {
    // A surplus row left on would be found by the next search for the selected one.
    _views[i]->SetSelected(false);
    if (i < _letters.size()) _views[i]->Setup(_letters[i]);
    SetActiveSafe(_views[i], i < _letters.size());
  }
  SelectByLetter(selected);
  SetActiveSafe(_notLetters, _letters.empty());
}

void UILetterList::SelectByLetter(const Letter& letter) {
  if (_letters.empty()) return _letterContent->Setup(nullptr);
  // A null letter, or one no longer listed, falls back to the first row. _views must already be as
  // long as _letters, which Repaint sees to.
  const auto found = letter ? std::ranges::find(_letters, letter->Id(), &MailWrapper::Id) : _letters.end();
  _views[found == _letters.end() ? 0 : size_t(found - _letters.begin())]->SetSelected(true);
}

void UILetterList::Describe(FieldTable& table) {
  using Self = UILetterList;
  table.Field("listLetters", &Self::_listLetters).Field("protoLetter", &Self::_protoLetter);
  table.Field("notLetters", &Self::_notLetters).Field("letterContent", &Self::_letterContent);
}

}  // namespace zr
