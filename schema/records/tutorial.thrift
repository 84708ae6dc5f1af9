// Tutorial blocks and their progress.

namespace * zr.schema

include "tasks.thrift"

struct TTutorialSettings {
  1: optional string blockId,
  2: optional i32 priority,
  3: optional string minClientVersion = "",
  4: optional string maxClientVersion = "",
  5: optional bool isEnabled,
  6: optional list<string> requiredBlockIds,
}

struct TTutorialStepProgress {
  1: optional string id,
  2: optional i32 startCount,
  3: optional bool isComplete,
}

struct TTutorialBlockProgress {
  1: optional string blockName,
  2: optional i32 startCount,
  3: optional bool isComplete,
  5: optional list<TTutorialStepProgress> stepData,
  6: optional string clientVersionOnStart,
  7: optional bool isSkipped,
}

struct TTutorialProfile {
  1: optional i32 offlineRacesCounter,
  2: optional bool offlineRacesCompleted,
  3: optional i32 predefinedBoxesCounter,
  4: optional bool predefinedBoxesCompleted,
  5: optional list<tasks.TDailyTaskType> completedOneTimeDailyTasks,
}
