#pragma once

#include <memory>

#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "race/session/challenges/chalenge_settings.h"

namespace zr {

// A small task for the local player that stands in a race scene. It reports its progress, and once its result: success,
// or failure when its time limit has passed. After that it reports nothing more.
class ChalengeAbstract : public Component {
 public:
  std::shared_ptr<ChalengeSettings> chalengeSettings;

  Notification<ChalengeAbstract&> onChalengeProgress;
  Notification<ChalengeAbstract&, bool /*success*/> onChalengeFinished;

  virtual ChalengeType GetChalengeType() const = 0;
  // Both are 0 for a challenge that counts nothing.
  virtual float Progress() const { return 0; }
  virtual float ProgressMax() const { return 0; }
  bool IsChallengeFinished() const { return _isChallengeFinished; }
  void SetChallengeFinished(bool finished) { _isChallengeFinished = finished; }

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 protected:
  virtual void SecondaryStart() {}
  virtual void SecondaryUpdate() {}  // every frame until it is finished
  void ChalengeProgress() { onChalengeProgress.SafetyInvoke(*this); }
  void ChalengeFinished(bool success);

 private:
  double _failTime = 0;  // seconds of game time
  bool _isChallengeFinished = false;
};

}  // namespace zr
