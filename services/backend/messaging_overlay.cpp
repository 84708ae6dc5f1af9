/*
 * Keeps a running text log of push messages and draws one screenful of it. The handlers attached
 * in OnStarted append to _lines; OnFrame draws from _firstLine on, and two buttons move that index
 * by a page. If the back-end dependencies are not available, two lines of status take the place of
 * the log.
 */
#include "services/backend/messaging_overlay.h"

#include "foundation/containers/lists.h"
#include "platform/input/input.h"
#include "services/backend/backend_initializer.h"
#include "services/backend/messaging_manager.h"

namespace zr {

void MessagingOverlay::OnStarted() {
  BackendSuite& suite = Outside<BackendSuite>::Get();
  suite.onMessageReceived.Add(this, &MessagingOverlay::OnMessageReceived);
  // The text of the token is left out; the line tells just that one came.
  suite.onTokenReceived.Add(
      this, [this](const std::string&) { _lines.push_back("Received a registration token"); });
}

void MessagingOverlay::OnMessageReceived(const PushMessage& message) {
  for (const std::string& line : MessagingManager::DescribeMessage(message)) _lines.push_back(line);
  auto add = [this](std::string_view label, const auto& value) {
    _lines.push_back(Format("{0}: {1}", label, value));
  };
  add("Error", message.error);
  add("Priority", message.priority);
  add("MessageType", message.messageType);
  add("MessageId", message.messageId);
  add("RawData", message.rawData);
  add("CollapseKey", message.collapseKey);
  add("To", message.to);
  add("From", message.from);
  add("Link", message.link);
  // A message without a notification gets no such line. The two argument lists are reduced to
  // whether they hold anything.
  if (const auto& alert = message.notification)
    add("Notification", Join<std::string>({alert->title, alert->body, alert->icon, alert->sound, alert->badge,
                                           alert->tag, alert->color, alert->clickAction, alert->titleKey,
                                           alert->bodyKey, Format("{0}", !alert->titleArguments.empty()),
                                           Format("{0}", !alert->bodyArguments.empty())},
                                          ", "));
  add("TimeToLive", message.timeToLive);
  add("ErrorDescription", message.errorDescription);
  add("NotificationOpened", message.notificationOpened);
}

void MessagingOverlay::OnFrame() {
  constexpr float rowHeight = 32, buttonWidth = 120;  // pixels
  const float textWidth = static_cast<float>(Screen::Width()) - buttonWidth;
  const int rows = ToInt(static_cast<float>(Screen::Height()) / rowHeight);
  auto print = [&](int row, std::string_view text) {
    _panel.Text({0, static_cast<float>(row) * rowHeight, textWidth, rowHeight}, text);
  };

  _panel.Begin();
  const auto status = BackendInitializer::Instance() ? BackendInitializer::Instance()->DependencyStatus()
                                                     : BackendSuite::DependencyStatus::UnavailableOther;
  if (status == BackendSuite::DependencyStatus::Available) {
    if (_panel.Button({textWidth, 0, buttonWidth, 2 * rowHeight}, "Up")) _firstLine -= rows;
    if (_panel.Button({textWidth, 3 * rowHeight, buttonWidth, 2 * rowHeight}, "Down")) _firstLine += rows;
    // Comes after the buttons and before the rows, so a press shows in the same frame. With 100
    // lines and 33 rows, Down from 50 gives 83, which is cut to 67. The size becomes int before
    // the subtraction because an unsigned one would wrap, and the inner max keeps the upper bound
    // from falling below 0, which std::clamp does not allow.
    _firstLine = std::clamp(_firstLine, 0, std::max(static_cast<int>(_lines.size()) - rows, 0));
    // With fewer lines than rows the index runs past the end, so At has to accept that.
    for (int row = 0; row < rows; row++) print(row, At(_lines, _firstLine + row));
  } else {
    print(0, "Dependencies of the back-end suite are missing.");
    print(1, Format("Current status: {0}", status));
  }
  _panel.End();
}

template struct Registered<MessagingOverlay>;

}  // namespace zr
