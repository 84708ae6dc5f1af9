#include "server/facade/unknown_account.h"

#include "foundation/objects/object_extensions.h"
#include "platform/content/storage.h"
#include "server/facade/network_service_manager.h"

namespace zr {

bool IsAboutUnknownAccount(const schema::TRpcException& refusal) {
  return refusal.errorCode == schema::TRpcErrorCode::TECHNICAL_ERROR &&
         refusal.errorMessage->find("Failed to find player") != std::string::npos;
}

void SetAccountAside() {
  const auto text = [](const schema::Bytes& bytes) {
    return CodeToHex(std::string(bytes.begin(), bytes.end()));
  };
  Authenticator& account = NetworkServiceManager::Instance()->Account();
  SecretStore::Write("Earlier account " + text(account.ProfileId()), text(account.ProfileSecret()));
}

}  // namespace zr
