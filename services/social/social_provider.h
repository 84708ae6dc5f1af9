#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/json.h"
#include "platform/core/promise.h"

namespace zr {

class Texture;

// Another company's account service, as far as the game uses it. The game ships without any; a port to a platform that
// has one hands it to SocialNetworkManager::SetProvider. Results arrive on the main thread.
class SocialProvider {
 public:
  struct Result {
    std::string error;  // empty: none
    bool cancelled = false;
    Json data;
    std::shared_ptr<Texture> picture;
  };

  virtual ~SocialProvider() = default;

  virtual Promise<> Init() = 0;
  virtual bool IsSignedIn() const = 0;  // the service remembers this between runs
  virtual std::string UserId() const = 0;
  virtual std::string UserName() const = 0;
  virtual Promise<Result> SignIn(const std::vector<std::string>& permissions) = 0;
  virtual void SignOut() = 0;
  virtual Promise<Result> Get(const std::string& request) = 0;  // a path of the service's web interface
};

}  // namespace zr
