// Makes the C++ records from the interface files: generate <folder with the Thrift compiler's XML> <output
// folder>. Per interface file one header with enumerations, one with plain structs and one source with their field
// tables; and the records that belong to each call and push.

#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <pugixml.hpp>
#include <regex>
#include <set>
#include <span>
#include <sstream>
#include <string>
#include <vector>

namespace {

// The document owns the tree that its nodes point into, so the groups must outlive the nodes kept
// in enumerations. main takes those only once its vector of groups has stopped growing.
struct Group {
  std::string name;
  pugi::xml_document file;
  pugi::xml_node document() const { return file.child("idl").child("document"); }
};

struct Enumeration {
  pugi::xml_node node;
  std::string group;
};

// Filled by main before anything is written. TypeName and WriteRecords take an id that isn't in
// here for a record, so a gap would turn an enumeration into a shared_ptr.
std::map<std::string, Enumeration> enumerations;

// A name such as new becomes new_ in C++ only; the tables of names and fields keep the spelling of
// the interface file.
std::string Identifier(std::string name) {
  static const std::set<std::string> keywords = {
      "and",      "auto",    "bool",      "char",      "compl",    "const",    "delete",  "double",
      "explicit", "export",  "extern",    "false",     "float",    "friend",   "goto",    "inline",
      "int",      "long",    "mutable",   "namespace", "new",      "not",      "nullptr", "operator",
      "or",       "private", "protected", "public",    "register", "requires", "short",   "signed",
      "template", "true",    "typeid",    "typename",  "union",    "unsigned", "using",   "xor"};
  return keywords.count(name) ? name + "_" : name;
}

// The C++ type of a field, element, key or value; names of records and enumerations in it go to `mentioned`.
std::string TypeName(pugi::xml_node node, std::set<std::string>& mentioned) {
  static const std::map<std::string, std::string> plain = {
      {"bool", "bool"},   {"i8", "int8_t"},     {"i16", "int16_t"},        {"i32", "int32_t"},
      {"i64", "int64_t"}, {"double", "double"}, {"string", "std::string"}, {"binary", "Bytes"}};
  std::string type = node.attribute("type").value();
  if (auto found = plain.find(type); found != plain.end()) return found->second;
  // Containers are put together from the inside: a map from i32 to a list of records X gives
  // Map<int32_t, std::vector<std::shared_ptr<X>>>, and X is noted as mentioned.
  if (type == "list") return "std::vector<" + TypeName(node.child("elemType"), mentioned) + ">";
  if (type == "set") return "Set<" + TypeName(node.child("elemType"), mentioned) + ">";
  if (type == "map")
    return "Map<" + TypeName(node.child("keyType"), mentioned) + ", " +
           TypeName(node.child("valueType"), mentioned) + ">";
  std::string id = node.attribute("type-id").value();
  if (type != "id" || id.empty()) throw std::runtime_error("unknown type " + type);
  mentioned.insert(id);
  // Records are held by pointer, which needs only a declaration of them, so records of different
  // files can refer to each other in a circle. Enumerations are held by value.
  return enumerations.count(id) ? id : "std::shared_ptr<" + id + ">";
}

// Gives a C++ expression for the text inside the default node: 1 for a bool becomes true, an empty
// number 0, and 2 for an enumeration E becomes E{2}, which a scoped enumeration with a fixed
// underlying type accepts.
std::string DefaultValue(pugi::xml_node field) {
  pugi::xml_node value = field.child("default").first_child();
  std::string text = value.child_value(), type = field.attribute("type").value();
  if (type == "string") return "\"" + text + "\"";
  if (type == "bool") return text == "1" ? "true" : "false";
  if (type != "id") return text.empty() ? "0" : text;
  return field.attribute("type-id").value() + ("{" + text + "}");
}

// Leaves an unchanged file alone, so that what includes it isn't built again.
void Save(const std::filesystem::path& path, const std::string& text) {
  std::stringstream old;
  if (std::ifstream in(path); in) old << in.rdbuf();
  if (old.str() == text) return;
  std::ofstream out(path);
  out << text;
  // Flushing here brings a failed opening or write to light; the stream's destructor would swallow
  // it.
  if (!out.flush()) throw std::runtime_error("can't write " + path.string());
}

// A record's header knows the enumerations of other interface files by such a declaration, so that a new member
// compiles only what names members. The names at run time belong to it: without them an enumeration would seem empty.
std::string DeclarationOfNames(const std::string& enumeration) {
  return "template <> const EnumInfo& EnumOf<schema::" + enumeration + ">();\n";
}

// Each interface file gets its own header, while the name tables of them all are gathered for the
// one all.cpp. A file without enumerations gets a header as well, because the record header of the
// same group includes it in any case.
void WriteEnumerations(const std::vector<Group>& groups, const std::filesystem::path& folder) {
  std::ostringstream includes, source;
  for (const Group& group : groups) {
    std::ostringstream header, infos;
    for (pugi::xml_node node : group.document().children("enum")) {
      std::string name = node.attribute("name").value();
      header << "\nenum class " << name << " : int32_t {\n";
      infos << DeclarationOfNames(name);
      // The table is a static inside the function, so it is built at the first call and doesn't
      // depend on the order in which units are initialized.
      source << "\ntemplate <> const EnumInfo& EnumOf<schema::" << name
             << ">() {\n  static const EnumInfo info(\"" << name << "\", {\n";
      for (pugi::xml_node member : node.children("member")) {
        std::string memberName = member.attribute("name").value(), value = member.attribute("value").value();
        header << "  " << Identifier(memberName) << " = " << value << ",\n";
        source << "    {\"" << memberName << "\", " << value << "},\n";
      }
      header << "};\n";
      source << "  });\n  return info;\n}\n";
    }
    Save(
        folder / "enumerations" / (group.name + ".h"),
        "#pragma once\n\n#include <cstdint>\n\n#include \"platform/core/enumeration.h\"\n\nnamespace zr::schema {\n" +
            header.str() + "\n}  // namespace zr::schema\n\nnamespace zr {\n\n" + infos.str() +
            "\n}  // namespace zr\n");
    includes << "#include \"schema/enumerations/" << group.name << ".h\"\n";
  }
  Save(folder / "enumerations" / "all.cpp",
       includes.str() + "\nnamespace zr {\n" + source.str() + "\n}  // namespace zr\n");
}

// pugixml answers for a missing node with an empty one, so an absent annotation gives empty text.
std::string Annotation(pugi::xml_node node, const char* key) {
  return node.find_child_by_attribute("annotation", "key", key).attribute("value").value();
}

// The code with the record's name in the place of R.
std::string Named(const char* code, const std::string& name) {
  // The word boundaries spare the R in names like NewRecord: with TFund, R(const R&) becomes
  // TFund(const TFund&).
  return std::regex_replace(code, std::regex("\\bR\\b"), name);
}

// One pass over the structs fills separate streams, which are joined only at the end, as the
// declarations and includes that come first depend on the types met in the fields. The source gets
// what needs complete types: the making of records and the field tables.
void WriteRecords(const Group& group, const std::map<std::string, std::string>& groupOf,
                  const std::filesystem::path& folder) {
  std::set<std::string> mentioned, headers = {"schema/record.h", "schema/enumerations/" + group.name + ".h"},
                                   includes;
  std::ostringstream structs, declarations, makings, infos, tables;
  for (pugi::xml_node node : group.document().children("struct")) {
    std::string name = node.attribute("name").value();
    // The record itself counts as mentioned, so it is declared ahead of the structs that point to
    // it, and the source includes its header.
    mentioned.insert(name);
    // A record can have a hand-written base.
    std::string base = Annotation(node, "base");
    if (!base.empty()) headers.insert(Annotation(node, "header"));
    structs << "\nstruct " << name << " : " << (base.empty() ? "Record" : base) << " {\n";
    // Such a record, the configuration, is too big to be written in braces, and too big to compile its making in every
    // unit that has one.
    if (!base.empty()) {
      structs << Named(
          "  R();\n  R(const R&);\n  R(R&&) noexcept;\n  R& operator=(const R&);\n"
          "  R& operator=(R&&) noexcept;\n  ~R();\n\n",
          name);
      makings << Named(
          "\nR::R() = default;\nR::R(const R&) = default;\nR::R(R&&) noexcept = default;\n"
          "R& R::operator=(const R&) = default;\nR& R::operator=(R&&) noexcept = default;\n"
          "R::~R() = default;\n",
          name);
    }
    declarations << Named(
        "template <> std::shared_ptr<R> NewRecord();\ntemplate <> const R& EmptyRecord();\n", name);
    makings << Named(
        "\ntemplate <> std::shared_ptr<R> NewRecord() { return std::make_shared<R>(); }\n"
        "template <> const R& EmptyRecord() {\n  static const R empty;\n  return empty;\n}\n",
        name);
    infos << "template <> const TypeInfo& TypeOf<schema::" << name << ">();\n";
    tables << "\ntemplate <> const TypeInfo& TypeOf<schema::" << name << ">() {\n  using R = schema::" << name
           << ";\n";
    int count = 0, lastId = 0;
    bool inOrder = true;
    // One bit for each required field, by its position and not its id: required fields at
    // positions 0 and 2 give 1 + 4 = 5. Hence a required field must be among the first 64.
    uint64_t required = 0;
    std::ostringstream fields;
    for (pugi::xml_node field : node.children("field")) {
      std::string wireName = field.attribute("name").value(), member = Identifier(wireName);
      std::string type = TypeName(field, mentioned);
      bool isRequired = field.attribute("required").value() == std::string("required");
      int id = field.attribute("field-id").as_int();
      structs << "  Field<" << type << "> " << member;
      // Three cases: a default from the interface file; for a required field without one, the
      // empty value of its type, so that it is present from the start; and no initializer for an
      // optional field, which starts out unset.
      if (field.child("default"))
        structs << " = Field<" << type << ">::Default(" << DefaultValue(field) << ")";
      else if (isRequired)
        structs << " = Field<" << type << ">::Default({})";
      structs << ";\n";
      fields << "    {\"" << wireName << "\", &schema::FieldType<decltype(R::" << member << ")>, offsetof(R, "
             << member << "), {}, " << id << ", true},\n";
      if (isRequired) required |= uint64_t{1} << count;
      // A single step back is enough: with ids 3, 1, 2 the 1 clears the flag, and nothing sets it
      // again.
      if (id < lastId) inOrder = false;
      lastId = id;
      ++count;
    }
    structs << "};\n";
    // An array can't have zero elements, so a record without fields passes {} instead.
    if (count) tables << "  static constexpr FieldInfo fields[] = {\n" << fields.str() << "  };\n";
    tables << "  static constexpr TypeInfo info = schema::DescribeRecord<R>(\"" << name << "\", "
           << (count ? "fields" : "{}") << ", " << (inOrder ? "true" : "false") << ", " << required
           << ");\n  return info;\n}\n";
  }

  std::ostringstream header, source;
  header << "#pragma once\n\n";
  for (const std::string& include : headers) header << "#include \"" << include << "\"\n";
  header << "\nnamespace zr::schema {\n\n";
  // What was mentioned falls into three kinds. A record is declared here and its header included
  // in the source. An enumeration of another file is declared together with its names, and the
  // underlying type must match the one WriteEnumerations gives it. One of this file comes with the
  // header included above. An id that is neither a record nor an enumeration makes groupOf.at
  // throw, which ends the run.
  for (const std::string& name : mentioned)
    if (auto enumeration = enumerations.find(name); enumeration == enumerations.end()) {
      header << "struct " << name << ";\n";
      includes.insert(groupOf.at(name));
    } else if (enumeration->second.group != group.name) {
      header << "enum class " << name << " : int32_t;\n";
      infos << DeclarationOfNames(name);
    }
  header << structs.str() << "\n"
         << declarations.str() << "\n}  // namespace zr::schema\n\nnamespace zr {\n\n"
         << infos.str() << "\n}  // namespace zr\n";
  for (const std::string& include : includes) source << "#include \"schema/types/" << include << ".h\"\n";
  source << "\nnamespace zr::schema {\n" << makings.str() << "\n}  // namespace zr::schema\n";
  // A base with fields of its own makes the compiler doubt offsetof, which it supports all the same.
  source << "\n#pragma GCC diagnostic push\n#pragma GCC diagnostic ignored "
            "\"-Winvalid-offsetof\"\n\nnamespace zr {\n"
         << tables.str() << "\n}  // namespace zr\n\n#pragma GCC diagnostic pop\n";
  Save(folder / "types" / (group.name + ".h"), header.str());
  Save(folder / "types" / (group.name + ".cpp"), source.str());
}

// RecordsOf<TRpcMethod::auth>::Request: from the annotations of the enumerations' members.
void WriteCalls(const std::filesystem::path& folder) {
  std::set<std::string> mentioned, includes;
  std::ostringstream records, header;
  for (const auto& [name, enumeration] : enumerations)
    for (pugi::xml_node member : enumeration.node.children("member")) {
      // Without an annotation no specialization is written, and as the general RecordsOf is only
      // declared, asking it for such a member's records doesn't compile.
      if (!member.child("annotation")) continue;
      includes.insert(enumeration.group);
      records << "template <>\nstruct RecordsOf<" << name
              << "::" << Identifier(member.attribute("name").value()) << "> {\n";
      for (pugi::xml_node annotation : member.children("annotation")) {
        std::string use = annotation.attribute("key").value(), record = annotation.attribute("value").value();
        // The key request becomes the alias Request, which stands for the record named in the
        // annotation's value.
        use[0] = static_cast<char>(std::toupper(use[0]));
        records << "  using " << use << " = " << record << ";\n";
        mentioned.insert(record);
      }
      records << "};\n";
    }
  header << "#pragma once\n\n";
  for (const std::string& include : includes)
    header << "#include \"schema/enumerations/" << include << ".h\"\n";
  header << "\n// The records of each call and push:\n"
            "//   RecordsOf<TRpcMethod::auth>::Request, ::Response\n"
            "//   RecordsOf<TEventType::mail_new>::Record\n\n"
            "namespace zr::schema {\n\n";
  // A declaration is enough for the aliases, so this header doesn't pull in those of the records;
  // code that uses a record's fields has to include them itself.
  for (const std::string& record : mentioned) header << "struct " << record << ";\n";
  header << "\ntemplate <auto callOrPush>\nstruct RecordsOf;\n\n"
         << records.str() << "\n}  // namespace zr::schema\n";
  Save(folder / "types" / "calls.h", header.str());
}

void WriteList(const std::map<std::string, std::string>& groupOf, const std::filesystem::path& folder) {
  std::set<std::string> includes;
  std::ostringstream source, list;
  // groupOf is sorted by record name, and so the list is too, whatever file a record comes from.
  for (const auto& [record, group] : groupOf) {
    includes.insert(group);
    list << "    &TypeOf<" << record << ">,\n";
  }
  source << "#include \"schema/types/all.h\"\n\n";
  for (const std::string& include : includes) source << "#include \"schema/types/" << include << ".h\"\n";
  source << "\nnamespace zr::schema {\n\nstd::span<const TypeInfo& (*const)()> AllRecords() {\n"
            "  static constexpr const TypeInfo& (*records[])() = {\n"
         << list.str() << "  };\n  return records;\n}\n\n}  // namespace zr::schema\n";
  Save(folder / "types" / "all.cpp", source.str());
  Save(
      folder / "types" / "all.h",
      "#pragma once\n\n#include <span>\n\n#include \"platform/content/fields.h\"\n\nnamespace zr::schema {\n\n"
      "// Every record of the schema, by name.\n"
      "std::span<const TypeInfo& (*const)()> AllRecords();\n\n}  // namespace zr::schema\n");
}

}  // namespace

// The handler covers the whole of main, so an exception from reading or writing ends in a message
// and exit code 1. Files saved before it stay written.
int main(int count, char** arguments) try {
  if (count != 3) throw std::runtime_error("usage: generate <xml folder> <output folder>");
  std::vector<Group> groups;
  std::map<std::string, std::string> groupOf;
  // The directory iterator gives files in no certain order. Sorting them keeps the contents of the
  // common all.cpp the same from run to run, so that Save can leave it alone.
  std::set<std::filesystem::path> files;
  for (const auto& entry : std::filesystem::directory_iterator(arguments[1])) files.insert(entry.path());
  for (const auto& path : files) {
    Group& group = groups.emplace_back();
    group.name = path.stem().string();
    if (!group.file.load_file(path.c_str())) throw std::runtime_error("can't read " + path.string());
  }
  // All names are gathered before the first line is written, because a record may use types from a
  // file that comes later.
  for (const Group& group : groups) {
    for (pugi::xml_node node : group.document().children("enum"))
      enumerations[node.attribute("name").value()] = {node, group.name};
    // All records share one namespace, and groupOf can name only one file for each.
    for (pugi::xml_node node : group.document().children("struct"))
      if (!groupOf.emplace(node.attribute("name").value(), group.name).second)
        throw std::runtime_error(std::string("two records named ") + node.attribute("name").value());
  }
  std::filesystem::path folder = arguments[2];
  // Save opens files but makes no folders.
  for (const char* part : {"enumerations", "types"}) std::filesystem::create_directories(folder / part);
  WriteEnumerations(groups, folder);
  for (const Group& group : groups) WriteRecords(group, groupOf, folder);
  WriteCalls(folder);
  WriteList(groupOf, folder);
} catch (const std::exception& error) {
  std::cerr << "generate: " << error.what() << "\n";
  return 1;
}
