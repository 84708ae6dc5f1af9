#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace zr {

// An address in its parts: "scheme://path?name=value&other=value".
struct WebAddress {
  std::string raw;
  std::string scheme;  // in lower case; empty when it has none
  std::string path;
  std::map<std::string, std::string, std::less<>> args;  // with their percent signs decoded

  static WebAddress Parse(std::string_view text);
};

// The part of HTML that news are written in. A page is a row of articles: <article> holds an <h1>, <p> paragraphs, an
// <img> whose src is an icon of the game, and an <a href> that becomes its button. Other tags and comments are skipped.
struct WebArticle {
  std::string picture, heading, text;
  std::string linkText, linkAddress;

  static std::vector<WebArticle> ParsePage(std::string_view html);
};

}  // namespace zr
