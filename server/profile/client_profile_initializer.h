#pragma once

#include "schema/types/profile.h"

namespace zr {

// Fills what a client half lacks with empty defaults, whether it is new, from an older file or from the server, so that
// features can rely on their lists and records. What is there stays.
class ClientProfileInitializer {
 public:
  static void Initialize(schema::Profile& profile);
  static void InitCollectionProgressFields(schema::ClientProfile& client);
};

}  // namespace zr
