// Clock, synchronisation, save, configuration and track calls.

namespace * zr.schema

include "prefabs.thrift"
include "profile.thrift"

struct TTimeRequest {
  1: optional i32 dummyField,
}

struct TTimeResponse {
  1: optional i64 epochMilli,  // Unix time in ms
}

struct TSyncRequest {
  1: optional i64 profileLastPersisted,
  2: optional binary clientConfigId,
  3: optional i64 configLastPersisted,
}

// The server-delivered configuration.
struct TClientConfig {
  1: optional binary id,
  2: optional prefabs.Prefabs prefabs,
  3: optional i64 lastPersisted,
  4: optional string version,
}

struct TSyncResponse {
  1: optional profile.Profile profile,
  2: optional TClientConfig clientConfig,
}

struct TSaveRequest {
  1: optional profile.ClientProfile clientProfile,
  2: optional profile.ProfileVersion version,
}

struct TSaveResponse {
  1: optional i64 profileLastPersisted,
}

struct TProfileResponse {
  1: optional profile.ServerProfile serverProfile,
}

struct TSessionLengthResponse {
  1: optional i32 playedSeconds,
  2: optional i32 timestamp,
}

struct TGetConfigRequest {
  1: optional i64 lastConfigTimestamp,
  2: optional string version,
}

struct TGetConfigResponse {
  1: optional TClientConfig clientConfig,
}

struct TAnalyticsActionRequest {
  1: optional map<string, string> data,
}

struct TTrackRequest {
  1: optional string version,
}

struct TTrackResponse {
  1: optional string id,
}
