#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/content/resources.h"

namespace zr {

// Where analytics go: content/settings/analytics.json. The keys and the credential are secrets of a deployment and are
// never logged. As shipped there is no address, so nothing leaves the machine.
struct AnalyticSettings : Asset {
  static constexpr std::string_view database = "zr_spiralrun";
  static constexpr std::string_view table = "_prod", debugTable = "_test";

  // Seconds between two uploads of the SDK's buffer; 0 stands for the default.
  float delayBetweenUploadings = 0;
  std::string writeOnlyApiKey, encryptionKey;  // of the event-upload SDK
  std::string restAddress;         // of the REST endpoint, without a path; empty: nothing is posted
  std::string authorizationBasic;  // "user:password" in Base64
  int journalBytes = 1 << 20;      // the size at which the local journal starts a new file

  // The defaults above when the file is missing, which is logged.
  static AnalyticSettings& Instance();
  float DelayBetweenUploadings() const;

  static void Describe(FieldTable& fields);
};

}  // namespace zr
