#pragma once

#include <string>

#include "foundation/settings/network_settings.h"
#include "foundation/text/text.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/scene/object.h"
#include "server/facade/network_service_manager.h"

namespace zr {

// A developers' client without a player: logs in and synchronises like the game, then does its work. Everything it does
// stands in its log, which the scene can show.
class ClientBot : public Component {
 public:
  bool showLogs = true;
  NetworkSettings::ServerType serverType = NetworkSettings::ServerType::Prod;
  std::string gameServerVersion = "1.240";
  std::string webhookUrl;  // of a chat service, for reports; empty: they are only logged

  const std::string& Logs() const { return _logs; }

  void OnCreated() override;
  void OnFrame() override;

 protected:
  virtual void StartTest() = 0;  // after the synchronisation

  template <class... Values>
  void Log(std::string_view pattern, const Values&... values) {
    Write(Format(pattern, values...));
  }
  void Report(const std::string& text);  // logs it and posts it to the chat
  std::string ServerName() const { return ToLower(ToText(serverType)); }

  static void DescribeBot(FieldTable& table);

 private:
  void Write(const std::string& line);
  Routine Authenticate();
  void OnSuccess();
  void OnFailed(const schema::TRpcException* refusal);
  void Synchronise();
  void OnSync();

  int _countAttemptConnection = 0;
  std::string _logs;
  Ref<Label> _logLabel, _clockLabel;
  Ref<Button> _copyButton;
};

// Posts a message to a chat service's incoming webhook. Nothing happens without an address.
class SlackBot {
 public:
  static void Send(const std::string& webhookUrl, const std::string& message);
};

}  // namespace zr
