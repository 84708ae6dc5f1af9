#include "ui/screens/global_events/roulette/roulette_view.h"

#include "platform/canvas/quick_taps.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "server/profile/late_server_half.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/screens/input_blocking.h"
#include "ui/screens/global_events/roulette/roulette_cells.h"

namespace zr {
namespace {

// The server's answer to a draw already holds the prize, which the light is still looking for.
void HoldBalances(bool hold) {
  if (const auto common = CommonScreensManager::Instance()) common->blockTopInfoUpdate = hold;
}

// Lets a touch lift the block, and lifts it at the latest when it goes out of scope.
class SkippableBlock {
 public:
  explicit SkippableBlock(Ref<UIBlockInput> blocker) : _blocker(blocker) {
    _blocker->onTouch = [blocker] { blocker->SetIsBlocked(false); };
  }
  SkippableBlock(const SkippableBlock&) = delete;
  ~SkippableBlock() {
    HoldBalances(false);
    if (!_blocker) return;
    _blocker->SetIsBlocked(false);
    _blocker->onTouch = {};
  }

 private:
  Ref<UIBlockInput> _blocker;
};

}  // namespace

Ref<SceneObject> RouletteView::AddCell(Ref<SceneObject> prototype, Ref<SceneObject> holder,
                                       const std::string& reward, Ring& cells) {
  const Ref<SceneObject> cell = Copy(prototype, holder);
  cell->SetActive(true);
  _cellObjects.push_back(cell);
  if (const auto glow = cell->Get<HalloweenRouletteCellGlow>()) cells.push_back({glow, reward});
  return cell;
}

void RouletteView::SortIntoRing(Ring& cells) {
  if (cells.empty()) return;
  const Ring byRows = std::exchange(cells, {});
  for (const size_t place : {0, 1, 2, 4, 7, 6, 5, 3}) cells.push_back(byRows.at(place));
}

void RouletteView::SetIsDrawing(UIBlockInput& blocker, bool isDrawing) {
  if (isDrawing) QuickTaps::End();  // each of them would pay for a draw
  blocker.SetIsBlocked(isDrawing);
  HoldBalances(isDrawing);
}

void RouletteView::OnDisabled() { HoldBalances(false); }

std::string RouletteView::PriceText(const std::string& format, int tickets, bool isEnough) {
  return Format(format, tickets, isEnough ? "FFFFFF" : "FF0000");
}

std::function<void()> RouletteView::Completion(std::shared_ptr<schema::ServerProfile> profile,
                                               std::string rouletteName) {
  return [applyProfile = SetServerHalfLater(std::move(profile)), rouletteName,
          isDone = std::make_shared<bool>()] {
    // A multi draw can be collected on two screens, but it is one pick-up.
    if (std::exchange(*isDone, true)) return;
    applyProfile();
    AnalyticEventContentUnlock::SpecialEvent::Global::RoulettePickUp(rouletteName);
  };
}

Routine RouletteView::Spin(Ref<UIBlockInput> blocker, Ring cells, Prizes prizes, Color glowColor) {
  // After a slow answer the wait popup has gone, and the screen, shown anew, has lifted the block.
  if (IsActiveAndEnabled()) SetIsDrawing(*blocker, true);
  const SkippableBlock block(blocker);
  GlobalEventRouletteAnimation::SingleRewardAnimation animation(
      std::move(cells), std::move(prizes), {glowColor, _glowDuration, _glowCurve}, _singleRewardAnimSettings);
  while (blocker->IsBlocked() && !animation.IsFinished()) {
    animation.Process(Time::Delta());
    co_await NextFrame();
  }
  if (!animation.IsFinished()) animation.ProcessFinal();
}

void RouletteView::Describe(FieldTable& table) {
  using T = RouletteView;
  table.Field("glowCurve", &T::_glowCurve).Field("glowDuration", &T::_glowDuration);
  table.Field("singleRewardAnimSettings", &T::_singleRewardAnimSettings);
  table.Field("drawBtnText", &T::_drawBtnText).Field("drawFreePriceText", &T::_drawFreePriceText);
}

}  // namespace zr
