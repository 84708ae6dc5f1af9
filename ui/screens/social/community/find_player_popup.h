#pragma once

#include <memory>
#include <string>

#include "schema/types/friends.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class Label;
class PlayerHelmetIcon;
class TextInput;

// Looks a player up by tag, and sends a friend request from the card that it shows.
class FindPlayerPopup : public SimpleScreen<FindPlayerPopup> {
 public:
  void OnCreated() override;
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  void SetState(Ref<SceneObject> panel);
  void OnSubmit(const std::string& tag);
  void RedrawPlayerCard();
  void OnAccept();

  Ref<TextInput> inputField;
  Ref<Button> submitBtn, closeBtn, acceptButton;
  Ref<Label> ingameNameLabel, cupsLabel, playerAreadyInFriendsLabel;
  Ref<PlayerHelmetIcon> helmetIcon;
  Ref<SceneObject> foundState, loadingState, errorState;
  Ref<SceneObject> notFoundNote;  // in the error panel, which also greets the player before the first search

  std::shared_ptr<schema::TProfilePreview> foundProfile;
};

}  // namespace zr
