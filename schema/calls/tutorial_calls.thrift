// Tutorial blocks that the server asks to skip.

namespace * zr.schema

struct TTutorialBlocksToSkipEvent {
  1: optional list<string> blockIds,
}

struct TTutorialBlocksSkippedRequest {
  1: optional list<string> blockIds,
}

struct TTutorialBlocksSkippedResponse {
  1: optional list<string> tutorialBlockIdsToSkip,
}
