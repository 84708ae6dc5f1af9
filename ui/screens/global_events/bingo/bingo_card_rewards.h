#pragma once

#include <functional>
#include <optional>
#include <string>

#include "meta/global_events/bingo/bingo_board.h"
#include "platform/scene/object.h"

namespace zr {

class Button;
class Image;
class Label;
class UIGrayscale;
class UIIconCurrency;
class UIIconLootbox;

// The panel of the prize for a full card: in progress, ready or collected. It is hidden while there is no such prize.
class BingoCardReward : public Component {
 public:
  void Repaint(Ref<BingoBoard> board, std::optional<BingoLineReward> reward);
  void OnCollect();
  static void Describe(FieldTable& table);

 protected:
  Ref<BingoBoard> _bingo;

 private:
  virtual void Claim(const std::string& type, std::function<void(bool granted)> onEnd) = 0;

  void RepaintCollected();
  void RepaintReady();
  void RepaintInProgress();
  void RepaintReawrd(std::string title, std::string progress, bool isReady, bool isGray);
  void RepaintSpecialReward();

  // --- settings ---
  Ref<UIGrayscale> _grayscale;
  Ref<UIIconCurrency> _currency;
  Ref<UIIconLootbox> _box;  // takes the currency's place when the prize is a box
  Ref<Label> _labelTitle, _labelProgress;
  Ref<SceneObject> _imgBgNormal, _imgBgReady, _imgFrameReady;
  Ref<Image> _imgPanel;
  Ref<Button> _buttonCollect;
  // Text keys.
  std::string _claimedText = "Collected", _progressText = "{0}/{1}", _collectText = "Collect";
  std::string _infoCollectText = "Finish all {0} tasks";
  std::string _readyCollectText = "BINGO!";  // not translated
  std::string _readyColor = "#FF8A00", _claimedPanelColor = "#404452", _normalPanelColor = "#001832";

  // --- state ---
  std::optional<BingoLineReward> _reward;
};

class UIBingoReward : public BingoCardReward {
  void Claim(const std::string& type, std::function<void(bool granted)> onEnd) override;
};

class HalloweenBingoReward : public BingoCardReward {
  void Claim(const std::string& type, std::function<void(bool granted)> onEnd) override;
};

}  // namespace zr
