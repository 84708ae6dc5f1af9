/*
 * Sets a deadline at the start, tests it in OnFrame ahead of the challenge's own update, and
 * reports a result unless one is already in.
 */
#include "race/session/challenges/chalenge_abstract.h"

#include <limits>
#include <utility>

#include "platform/core/time.h"

namespace zr {

void ChalengeAbstract::OnStarted() {
  constexpr float shortestLimit = 0.001f;  // seconds
  const float limit = chalengeSettings->timeLimit;
  // Game time never passes infinity, so a limit under a millisecond means none.
  _failTime = limit < shortestLimit ? std::numeric_limits<double>::infinity() : Time::Now() + limit;
  SecondaryStart();
}

void ChalengeAbstract::OnFrame() {
  if (Time::Now() > _failTime) ChalengeFinished(false);
  if (!_isChallengeFinished) SecondaryUpdate();
}

void ChalengeAbstract::ChalengeFinished(bool success) {
  // The flag is set before the listeners run, so a second result, even one caused by a listener,
  // is dropped.
  if (!std::exchange(_isChallengeFinished, true)) onChalengeFinished.SafetyInvoke(*this, success);
}

void ChalengeAbstract::Describe(FieldTable& table) {
  table.Field("chalengeSettings", &ChalengeAbstract::chalengeSettings);
}

}  // namespace zr
