#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class Label;

// Asks a player who comes to a game server for the first time whether he has played there under another address. It opens
// before there is a connection, since no server may see the account of another one without his answer.
class KnownServersPopup : public SimpleScreen<KnownServersPopup> {
 public:
  struct Question {
    std::string address;  // of the new server
    std::string refused;  // one of the others, whose account it has just refused; empty: none
    // Of the others, the likeliest first. As many are shown as there are buttons.
    std::vector<std::string> known;
    // Gets the place of the chosen one. False when another game plays with that account: the question stays.
    std::function<bool(size_t)> takeOver;
    std::function<void()> startAnew;
  };

  static void Open(Question question);
  static void Show() = delete;

  void HandleBackPressed(OnComplete) override {}  // only an answer leads on
  static void Describe(FieldTable& table);

 private:
  void Choose(size_t server);

  Ref<Label> _questionLabel;
  std::vector<Ref<Button>> _serverBtns;
  std::vector<Ref<Label>> _serverLabels;  // on those buttons
  Ref<Button> _startAnewBtn;
  std::string _questionText, _refusedText, _inUseText;  // localisation keys; {0} is an address
  Question _question;
};

}  // namespace zr
