/*
 * Runs a search by player tag through three panels, one visible at a time: the error panel, which
 * is also the starting view, the loading panel and the card of the player found. A submitted tag
 * goes to FriendList, and success and failure both come back to one handler, which picks the panel
 * and stores the profile. The card and its accept button work from that stored profile, so they
 * depend on a search that found somebody.
 */
#include "ui/screens/social/community/find_player_popup.h"

#include "platform/controls/text_input.h"
#include "platform/input/input.h"
#include "server/rules/generated_name.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/social/community/friend_rows.h"
#include "ui/widgets/kit/player_values.h"

namespace zr {

void FindPlayerPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("inputField", &FindPlayerPopup::inputField);
  table.Field("submitBtn", &FindPlayerPopup::submitBtn);
  table.Field("closeBtn", &FindPlayerPopup::closeBtn);
  table.Field("ingameNameLabel", &FindPlayerPopup::ingameNameLabel);
  table.Field("cupsLabel", &FindPlayerPopup::cupsLabel);
  table.Field("helmetIcon", &FindPlayerPopup::helmetIcon);
  table.Field("acceptButton", &FindPlayerPopup::acceptButton);
  table.Field("playerAreadyInFriendsLabel", &FindPlayerPopup::playerAreadyInFriendsLabel);
  table.Field("foundState", &FindPlayerPopup::foundState);
  table.Field("loadingState", &FindPlayerPopup::loadingState);
  table.Field("errorState", &FindPlayerPopup::errorState);
  table.Field("notFoundNote", &FindPlayerPopup::notFoundNote);
}
template struct Registered<FindPlayerPopup>;

void FindPlayerPopup::OnCreated() {
  // Editing can also end without Enter, for instance when the focus moves away, and that must not
  // start a search.
  inputField->onEndEdit.Add(this, [this](const std::string& tag) {
    if (Input::WentDown(Key::Enter)) OnSubmit(tag);
  });
  UIHelper::SetAction(submitBtn, this, [this] { OnSubmit(inputField->Text()); });
  UIHelper::SetAction(acceptButton, this, [this] { OnAccept(); });
  UIHelper::SetAction(closeBtn, this, [] { Close(); });
}

void FindPlayerPopup::OnEnabled() {
  SetState(errorState);
  notFoundNote->SetActive(false);
  inputField->SetTextSilently("");
}

void FindPlayerPopup::SetState(Ref<SceneObject> panel) {
  for (const Ref<SceneObject>& each : {foundState, loadingState, errorState}) each->SetActive(each == panel);
}

void FindPlayerPopup::OnSubmit(const std::string& tag) {
  if (tag.empty()) return;
  SetState(loadingState);
  // The answer may come after the popup has gone, so the handler holds a Ref and tests it first. A
  // null preview, which the failure path passes too, leads back to the input with the note shown.
  const auto show = [self = Ref(this)](const FriendList::Preview& preview) {
    if (!self) return;
    self->SetState(preview ? self->foundState : self->errorState);
    self->notFoundNote->SetActive(!preview);
    self->foundProfile = preview;
    preview ? self->RedrawPlayerCard() : self->inputField->Focus();
  };
  FriendList::FindPlayer(tag, show, [show] { show(nullptr); });
}

void FindPlayerPopup::RedrawPlayerCard() {
  ingameNameLabel->text = EscapeRichText(NameText(foundProfile->generatedName));
  cupsLabel->text = TrophiesText(foundProfile->trophies);
  helmetIcon->Setup(foundProfile->icon);
  const bool isFriend = FriendList::GetFriendByProfileId(foundProfile->profileId) != nullptr;
  playerAreadyInFriendsLabel->Object().SetActive(isFriend);
  // The player's own card offers no button either, since a search may well turn up the player's
  // own tag.
  acceptButton->Object().SetActive(!isFriend && foundProfile->profileId != FriendList::PlayerId());
}

void FindPlayerPopup::OnAccept() {
  FriendList::SendInvite(foundProfile->profileId);
  Close();
}

}  // namespace zr
