#pragma once

#include <string>

#include "ui/screens/social/friends/friend_group.h"

namespace zr {

class Image;

// Tells on the result screen whether a member of the party wants another race: ui/leagues/ready_card.
class ResultScreenFriendReadyCard : public Component {
 public:
  void Repaint(const FriendGroup::Slot& slot);  // hidden unless it holds a member
  void Repaint(const schema::TGroupPlayerInfo& member);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> playerName, readyLabel;
  Ref<Image> avatar;
  Ref<SceneObject> waitingIcon;
  // Text keys. A friend who has left the party has no card.
  std::string readyText = "Ready", playerLeftText = "In the garage";
};

}  // namespace zr
