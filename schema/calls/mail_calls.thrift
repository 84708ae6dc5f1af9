// Mail calls.

namespace * zr.schema

include "common.thrift"
include "mail.thrift"
include "profile.thrift"

struct TGetMailRequest {
  1: optional i32 maxCount,
  2: optional i32 daysAgo,
}

struct TGetMailResponse {
  1: optional list<mail.Mail> mails,
}

struct TUnreadMailRequest {
  1: optional mail.MailType type,
  2: optional bool doNotApplyAttachments,
}

struct TUnreadMailByTypesRequest {
  1: optional list<mail.MailType> types,
  2: optional bool doNotApplyAttachments,
}

struct TUnreadMailResponse {
  1: optional list<mail.Mail> mails,
  2: optional profile.ServerProfile serverProfile,
}

struct TMarkMailReadRequest {
  1: optional string mailId,
  2: optional common.CarModel carForUVP,
}

struct TMarkMailReadResponse {
  1: optional bool ok,
  2: optional list<string> attachmentReceived,
  3: optional profile.ServerProfile serverProfile,
}
