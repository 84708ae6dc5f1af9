#pragma once

#include "ui/framework/screens/base_screen.h"

namespace zr {

class Image;
class Label;
class WaitingMessage;

// The picture of the track behind the league's result screens, with a message for the time in which the result waits
// for the other racers.
class BgScreen : public SimpleScreen<BgScreen> {
 public:
  // Shows the backdrop at once, and its picture once screen T is up or has to wait for other players.
  template <class T>
  static void OpenBeforeShowScreen() {
    OpenBeforeShowScreen(TypeOf<T>());
  }
  static void ShowWaitingForPlayersMessage();
  static void NameAwaitedPlayers(std::string names);  // below that message
  static void HideWaitingMessage();
  static Ref<BgScreen> GetInstance();  // made if need be

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  static void OpenBeforeShowScreen(const TypeInfo& screen);
  Routine RevealPicture(const TypeInfo& screen);

  Ref<Image> _backImage;                // may be missing
  Ref<WaitingMessage> _waitingMessage;  // may be missing
  Ref<Label> _awaitedPlayers;           // may be missing
  bool _isWaitingForPlayers = false;
};

}  // namespace zr
