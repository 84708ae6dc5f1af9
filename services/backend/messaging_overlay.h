#pragma once

#include <string>
#include <vector>

#include "foundation/dev/dev_panel.h"
#include "services/backend/backend_suite.h"

namespace zr {

// For developers: prints the push messages that arrive over the game, with all their fields. No scene has it; add it to
// one to try push messages.
class MessagingOverlay : public Component {
 public:
  void OnStarted() override;
  void OnFrame() override;

 private:
  void OnMessageReceived(const PushMessage& message);

  std::vector<std::string> _lines;
  int _firstLine = 0;  // that is shown
  DevPanel _panel;
};

}  // namespace zr
