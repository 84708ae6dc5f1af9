#pragma once

#include "platform/scene/object.h"
#include "schema/types/groups.h"

namespace zr {

class BaseScreen;

// Tells the party where the player is whenever the screen that it stands on comes on top.
class FriendScreenStatus : public Component {
 public:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnScreenStackChanged();

  schema::TGroupPlayerReadyState userStatus = {};
  Ref<BaseScreen> myScreen;
};

}  // namespace zr
