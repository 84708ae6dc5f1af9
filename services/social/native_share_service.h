#pragma once

#include <string>

#include "services/outside.h"

namespace zr {

// The device's share sheet.
class ShareSheet {
 public:
  class Local;
  virtual ~ShareSheet() = default;
  // Gives a note for the player on where the text went, or nothing when the sheet speaks for itself.
  virtual std::string ShareText(const std::string& text) = 0;
  virtual std::string ShareFile(const std::string& name, const std::string& bytes) = 0;
};

// This machine has no share sheet: the text goes to the clipboard and into a file of the data folder.
class ShareSheet::Local : public ShareSheet {
 public:
  std::string ShareText(const std::string& text) override;
  std::string ShareFile(const std::string& name, const std::string& bytes) override;
};

// Shares a text, such as the player's tag, with people outside the game.
struct NativeShareService {
  static void ShareText(const std::string& text);
  static void ShareFile(const std::string& name, const std::string& bytes);
};

}  // namespace zr
