#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "ui/screens/global_events/roulette/roulette_animation.h"

namespace zr::schema {
struct ServerProfile;
}

namespace zr {

class UIBlockInput;

// What the roulette tabs of both kinds of event share: the cell objects, the price texts and the spin. The screen's
// input is blocked, and the balances stand still, from the tap on a draw button until the draw has failed or the spin is
// over.
class RouletteView : public Component {
 public:
  using CellData = GlobalEventRouletteAnimation::CellData;
  using Prizes = std::vector<std::string>;

  void OnDisabled() override;
  static void Describe(FieldTable& table);

 protected:
  using Ring = GlobalEventRouletteAnimation::Ring;

  // Makes a cell below the holder. An outer cell is appended to the list.
  Ref<SceneObject> AddCell(Ref<SceneObject> prototype, Ref<SceneObject> holder, const std::string& reward,
                           Ring& cells);
  static void SortIntoRing(Ring& cells);  // from the order of the rows

  static void SetIsDrawing(UIBlockInput& blocker, bool isDrawing);
  static std::string PriceText(const std::string& format, int tickets, bool isEnough);
  // What runs when the player collects the prizes.
  static std::function<void()> Completion(std::shared_ptr<schema::ServerProfile> profile,
                                          std::string rouletteName);
  // A touch skips the rest. The input is free afterwards, also when the routine is stopped.
  Routine Spin(Ref<UIBlockInput> blocker, Ring cells, Prizes prizes, Color glowColor);

  std::string _drawBtnText = "Spin x{0}";  // a text key
  std::string _drawFreePriceText = "FREE";
  std::vector<Ref<SceneObject>> _cellObjects;

 private:
  Curve _glowCurve;
  float _glowDuration = 0.5f;  // seconds
  GlobalEventRouletteAnimation::SingleRewardAnimation::Settings _singleRewardAnimSettings;
};

}  // namespace zr
