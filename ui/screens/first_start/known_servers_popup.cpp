/*
 * Shows the question about known servers and passes the player's answer to the callbacks that came
 * with it. Open picks the text, puts one known address on each button and keeps the question in
 * the popup. A click on an address goes through Choose to takeOver, and a click on the other
 * button calls startAnew directly.
 */
#include "ui/screens/first_start/known_servers_popup.h"

#include <utility>

#include "foundation/localization/localization.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/core/format.h"

namespace zr {

void KnownServersPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("questionLabel", &KnownServersPopup::_questionLabel);
  table.Field("serverBtns", &KnownServersPopup::_serverBtns);
  table.Field("serverLabels", &KnownServersPopup::_serverLabels);
  table.Field("startAnewBtn", &KnownServersPopup::_startAnewBtn);
  table.Field("questionText", &KnownServersPopup::_questionText);
  table.Field("refusedText", &KnownServersPopup::_refusedText);
  table.Field("inUseText", &KnownServersPopup::_inUseText);
}
template struct Registered<KnownServersPopup>;

void KnownServersPopup::Open(Question question) {
  const Ref<KnownServersPopup> popup = SimpleScreen::Open();
  popup->_questionLabel->text = question.refused.empty()
                                    ? Format(Localize(popup->_questionText), question.address)
                                    : Format(Localize(popup->_refusedText), question.refused);
  // With three buttons and two known addresses, the first two are filled and the third is hidden.
  // Addresses beyond the last button are not shown.
  for (size_t i = 0; i < popup->_serverBtns.size(); i++) {
    Button& button = *popup->_serverBtns[i];
    button.Object().SetActive(i < question.known.size());
    if (i >= question.known.size()) continue;
    popup->_serverLabels[i]->text = question.known[i];
    // Without this, a handler from an earlier opening would run beside the new one.
    button.onClick.RemoveAll();
    button.onClick.Add(popup.Get(), [popup, i] { popup->Choose(i); });
  }
  popup->_startAnewBtn->onClick.RemoveAll();
  popup->_startAnewBtn->onClick.Add(popup.Get(), question.startAnew);
  // Moved last, since the lines above still read it. The handlers need _question only when
  // clicked.
  popup->_question = std::move(question);
}

void KnownServersPopup::Choose(size_t server) {
  // The index is within known, because only buttons that have an address get this handler.
  if (!_question.takeOver(server))
    _questionLabel->text = Format(Localize(_inUseText), _question.known[server]);
}

}  // namespace zr
