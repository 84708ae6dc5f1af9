/*
 * Binds the account to a social network in a chain of callbacks: sign-in yields an identity, the
 * server binds it and answers, and the caller hears the result. When the identity belongs to
 * another account, the game restarts through the start scene.
 */
#include "ui/screens/settings/social_binding.h"

#include <algorithm>

#include "foundation/scenes/loading_scene_manager.h"
#include "server/calls/account_calls.h"
#include "services/social/social_network_manager.h"
#include "ui/framework/popups/message_box.h"

namespace zr {

void SocialBinding::LoginAndBind(Type type, std::function<void(bool)> onAnswer) {
  if (!SocialNetworkManager::HasProvider(type))
    return MessageBox::Open("Signing in there is not available in this version of the game.");
  SocialNetworkManager::Login(type).Then([onAnswer](const schema::TSocialNetwork& identity) {
    server::BindSocialNetwork(identity.type, identity.id)
        .OnResult([onAnswer](const schema::TSocNetBindResponse& reply) {
          // The callback may be empty, which is the default. It runs before Reconnect, which
          // starts to replace the scene that the caller may belong to.
          if (onAnswer) onAnswer(reply.ok);
          if (reply.otherAccount) Reconnect();
        });
  });
}

bool SocialBinding::IsListed(const schema::TGetBindingsResponse& reply, Type type) {
  return std::ranges::any_of(*reply.bindings, [type](const auto& binding) { return binding->type == type; });
}

void SocialBinding::FacebookLogout() {
  SocialNetworkManager::Facebook::Logout();
  server::ForgetSocialLink(Type::Facebook);
}

void SocialBinding::Reconnect() {
  // The old connection ends before the new one is opened, so the two never overlap.
  NetworkServiceManager::Instance()->Disconnect(false);
  LoadingSceneManager::StartLoading(SceneName::Start);
  NetworkServiceManager::Instance()->Connect();
}

}  // namespace zr
