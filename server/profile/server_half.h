#pragma once

#include <memory>

namespace zr::schema {
struct ServerProfile;
}

namespace zr {

// What server replies do to the player's profile. The server alone changes that half of it.

// The whole half that a reply carries takes the place of the old one. None is refused.
void SetServerHalf(std::shared_ptr<schema::ServerProfile> serverProfile);

// A copy of the player's half in which what `partial` was given stands; the player's stays as it is.
std::shared_ptr<schema::ServerProfile> WithPartialHalf(const schema::ServerProfile& partial);

}  // namespace zr
