/*
 * Declares how names, currency ids and texts become rich-text markup, returned as strings that fit
 * into a longer text. Absent answers without markup: its sprite tags are empty, while the methods
 * that style a text give it back unchanged, so a composed message stays readable.
 */
#pragma once

#include <string>
#include <string_view>

#include "foundation/upward.h"

namespace zr {

// The interface's rich-text tags, for texts that the meta-game composes.
class TextTags {
 public:
  class Absent;
  virtual ~TextTags() = default;

  virtual std::string GetSpriteTag(std::string_view name) const = 0;
  virtual std::string GetCurrencySpriteTag(std::string_view currencyId) const = 0;
  virtual std::string GetResourceSpriteTag(std::string_view resourceId) const = 0;
  virtual std::string GetWhiteString(std::string_view text, bool useOswaldBold) const = 0;
  virtual std::string GetLightBlueString(std::string_view text) const = 0;
  virtual std::string GetGESpriteTag(std::string_view eventCurrencyId) const = 0;
  // In the number font: white, or red when the player can't pay it.
  virtual std::string GetPriceString(std::string_view text, bool isAffordable) const = 0;
};

class TextTags::Absent : public TextTags {
  std::string GetSpriteTag(std::string_view) const override { return {}; }
  std::string GetCurrencySpriteTag(std::string_view) const override { return {}; }
  std::string GetResourceSpriteTag(std::string_view) const override { return {}; }
  // The view is copied into a string of its own, so the result doesn't depend on how long the
  // caller's text lives. Without markup the font flag has no effect.
  std::string GetWhiteString(std::string_view text, bool) const override { return std::string(text); }
  std::string GetLightBlueString(std::string_view text) const override { return std::string(text); }
  std::string GetGESpriteTag(std::string_view) const override { return {}; }
  std::string GetPriceString(std::string_view text, bool) const override { return std::string(text); }
};

}  // namespace zr
