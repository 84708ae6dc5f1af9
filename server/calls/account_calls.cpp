/*
 * Sends the calls that link and unlink social networks and keeps the links remembered on the
 * device in step with the replies. They sit in the Account() of NetworkServiceManager; binding and
 * unbinding change them only when a reply arrives, while the Forget functions do so at once and
 * send nothing. The ad view goes out as an ordinary analytics action.
 */
#include "server/calls/account_calls.h"

#include "schema/enumerations/analytics.h"
#include "schema/types/account.h"
#include "schema/types/common.h"
#include "schema/types/sync.h"
#include "server/rules/generated_name.h"

namespace zr::server {

using schema::TSocialNetworkType;

// The callback keeps copies of type and id, since the caller's text may be gone by the time of the
// reply.
ServerCall<schema::TSocNetBindResponse> BindSocialNetwork(TSocialNetworkType type, const std::string& id) {
  return NetworkServiceManager::Send<TRpcMethod::bind_socnet>({.type = type, .id = id})
      .OnResult([type, id](const schema::TSocNetBindResponse& reply) {
        LogInfo("Bindning ok :{0}", *reply.ok);
        if (reply.otherAccount)
          LogInfo("Binded to other account : {0}", NameText(reply.otherAccount->generatedName));
        if (reply.ok || reply.otherAccount)
          NetworkServiceManager::Instance()->Account().RememberLink(type, id);
      });
}

ServerCall<schema::TSocNetUnBindResponse> UnbindSocialNetwork(TSocialNetworkType type,
                                                              const std::string& id) {
  return NetworkServiceManager::Send<TRpcMethod::unbind_socnet>({.type = type, .id = id})
      .OnResult([type](const schema::TSocNetUnBindResponse& reply) {
        if (reply.ok) ForgetSocialLink(type);
      });
}

// Does nothing while there is no instance.
void ForgetSocialLink(TSocialNetworkType type) {
  if (auto network = NetworkServiceManager::Instance()) network->Account().ForgetLink(type);
}

void ForgetSocialLinks() {
  for (auto type :
       {TSocialNetworkType::Facebook, TSocialNetworkType::GameCenter, TSocialNetworkType::GooglePlay})
    ForgetSocialLink(type);
}

void ServerAdViewAnalytic(const std::string& placement, bool isSuccess) {
  using Field = schema::TAnalyticsActionField;
  // The map holds texts only, so the keys are the names of enumeration members and the flag is
  // spelled out.
  ServerAnalyticsAction({.data = schema::Map<std::string, std::string>{
                             {ToText(Field::actionType), "ad_view"},
                             {ToText(Field::placement), placement},
                             {ToText(Field::isSuccess), isSuccess ? "True" : "False"},
                         }});
}

}  // namespace zr::server
