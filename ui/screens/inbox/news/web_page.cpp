/*
 * Takes a news page and its links apart into plain strings. ParsePage cuts the HTML at each tag
 * and appends the words that follow to the field which the last heading, paragraph or link opened.
 * WebAddress::Parse cuts an address at its separators and decodes the values of its arguments only
 * after that. A tag without its end is skipped, and a malformed percent escape stays as plain
 * text.
 */
#include "ui/screens/inbox/news/web_page.h"

#include <charconv>

#include "foundation/text/text.h"

namespace zr {

namespace {

std::string DecodePercents(std::string_view text) {
  constexpr size_t digits = 2;
  std::string plain;
  for (size_t i = 0; i < text.size(); i++) {
    const std::string_view code = text.substr(i + 1, digits);
    uint8_t byte = 0;
    // Two characters must follow and both must be hexadecimal, which the end pointer of from_chars
    // shows. So "%41" becomes "A", while the sign at the end of "2%" stays as it is.
    const bool isEscape =
        text[i] == '%' && code.size() == digits &&
        std::from_chars(code.data(), code.data() + digits, byte, 16).ptr == code.data() + digits;
    plain += isEscape ? char(byte) : text[i];
    if (isEscape) i += digits;
  }
  return plain;
}

std::string DecodeEntities(std::string_view html) {
  return ComposeStringWithVariables(html, {{"&lt;", "<"}, {"&gt;", ">"}, {"&quot;", "\""}, {"&amp;", "&"}});
}

std::string AttributeOf(std::string_view tag, const std::string& name) {
  // The blank in front keeps "src" from matching inside "data-src".
  const std::string opening = " " + name + "=\"";
  const size_t start = tag.find(opening);
  if (start == std::string_view::npos) return {};
  const std::string_view rest = tag.substr(start + opening.size());
  return DecodeEntities(rest.substr(0, rest.find('"')));
}

// Every run of white space becomes one blank.
void AppendWords(std::string& text, std::string_view html) {
  for (std::string_view word : Split(html, " \t\r\n")) {
    if (word.empty()) continue;
    if (!text.empty() && text.back() != '\n') text += ' ';
    text += DecodeEntities(word);
  }
}

}  // namespace

WebAddress WebAddress::Parse(std::string_view text) {
  constexpr std::string_view separator = "://";
  WebAddress address{.raw = std::string(text)};
  if (const size_t end = text.find(separator); end != std::string_view::npos) {
    address.scheme = ToLower(text.substr(0, end));
    text.remove_prefix(end + separator.size());
  }

  const size_t query = text.find('?');
  address.path = text.substr(0, query);
  if (query == std::string_view::npos) return address;
  // Values are decoded after the split, so an encoded "&" stays inside its value. Of two arguments
  // with the same name the first is kept.
  for (std::string_view pair : Split(text.substr(query + 1), "&"))
    if (const size_t equals = pair.find('='); equals != std::string_view::npos)
      address.args.emplace(pair.substr(0, equals), DecodePercents(pair.substr(equals + 1)));
  return address;
}

std::vector<WebArticle> WebArticle::ParsePage(std::string_view html) {
  std::vector<WebArticle> articles;
  std::string WebArticle::*open = nullptr;  // takes the text up to the next tag

  for (std::string_view piece : Split(html, "<")) {
    const size_t end = piece.find('>');
    if (end == std::string_view::npos) continue;
    const std::string_view tag = piece.substr(0, end);
    const std::string name = ToLower(Split(tag, " \t\r\n").front());
    if (name == "article") articles.emplace_back();
    if (articles.empty()) continue;

    WebArticle& article = articles.back();
    if (name == "img") {
      article.picture = AttributeOf(tag, "src");
    } else if (name == "h1") {
      open = &WebArticle::heading;
    } else if (name == "p") {
      open = &WebArticle::text;
      if (!article.text.empty()) article.text += '\n';
    } else if (name == "a") {
      open = &WebArticle::linkText;
      article.linkAddress = AttributeOf(tag, "href");
    } else if (name == "/h1" || name == "/p" || name == "/a") {
      open = nullptr;
    }
    // A tag that isn't handled above leaves the open field as it was, so bold words inside a
    // paragraph still join its text.
    if (open) AppendWords(article.*open, piece.substr(end + 1));
  }
  return articles;
}

}  // namespace zr
