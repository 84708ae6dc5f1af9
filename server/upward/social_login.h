/*
 * Declares a sign-in that answers through a promise. Absent returns one that is already rejected
 * with a runtime_error, so a caller has to handle the failure like that of a real login.
 */
#pragma once

#include <stdexcept>

#include "foundation/upward.h"
#include "platform/core/promise.h"
#include "schema/types/common.h"

namespace zr {

// Signing in through other companies' accounts.
class SocialLogin {
 public:
  class Absent;
  virtual ~SocialLogin() = default;

  virtual Promise<schema::TSocialNetwork> Login(schema::TSocialNetworkType type) = 0;
};

class SocialLogin::Absent : public SocialLogin {
  Promise<schema::TSocialNetwork> Login(schema::TSocialNetworkType) override {
    return Promise<schema::TSocialNetwork>::Rejected(std::runtime_error("Signing in there is not available"));
  }
};

}  // namespace zr
