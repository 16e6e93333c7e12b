/*
 * Turns the text files of fixtures into sections and made-up pages. FilesIn gives each file a
 * name, ReadSections cuts it at the lines that begin with "=== ", and LoadFixture hands the
 * sections with an address to AddPage and returns the others. AddPage splits a page into what the
 * request must be like and what is sent back; ReplyOf builds the reply anew when a request comes.
 */
#include "tests/support/batch/fixture_file.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <sstream>

#include "toolkit/encoding.h"
#include "toolkit/gzip.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

namespace fs = std::filesystem;

// "shops/daling.txt" gets the name "shops_daling". The map sorts the names, so the tests don't
// depend on the order in which the disk lists the files. A folder that does not exist gives an
// empty map.
std::map<std::string, fs::path> FilesIn(const fs::path& folder) {
  std::map<std::string, fs::path> files;
  if (!fs::exists(folder)) return files;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.path().extension() != ".txt") continue;
    std::string name = entry.path().lexically_relative(folder).replace_extension().string();
    std::ranges::replace(name, '/', '_');
    files[name] = entry.path();
  }
  return files;
}

std::vector<FixtureSection> ReadSections(const fs::path& file) {
  std::ostringstream content;
  content << std::ifstream(file).rdbuf();
  std::vector<FixtureSection> sections;
  for (const Text& line : Split(Utf8BytesToGbkText(Bytes(content.str())), "\n")) {
    if (line.starts_with("=== ")) {
      sections.push_back({Trim(line.substr(4))});
    } else if (!sections.empty()) {
      sections.back().body += line + "\n";
    }
  }
  for (FixtureSection& section : sections) {
    while (section.body.ends_with('\n')) section.body.pop_back();
  }
  return sections;
}

void Demand(MadeUpWeb::Wanted& wanted, const Text& line) {
  // Comes before the look for a colon, since a body may hold one too. "POST" has neither and is
  // taken as the method.
  if (line.starts_with("body ")) {
    wanted.body = After(line, " ");
  } else if (Contains(line, ":")) {
    wanted.headers.push_back(line);
  } else {
    wanted.method = line;
  }
}

HttpReply ReplyOf(const std::vector<Text>& words, const Text& page, std::vector<Text> headers,
                  const Text& url) {
  HttpReply reply = PageReply(page);
  bool packed = false;
  for (const Text& word : words) {
    const int number = static_cast<int>(IntegerOf(word));
    if (word == "gbk") {
      reply.body = BytesOfText(page);
    } else if (word == "gzip") {
      packed = true;
    } else if (word == "cut") {
      reply.complete = false;
    } else if (word == "dead") {
      // Drops whatever the other words have done to the reply.
      return {};
    } else if (word.starts_with("->")) {
      headers.push_back("Location: " + word.substr(2));
      // A status that was given stays: "301 ->ADDRESS" redirects with 301, and without a number it
      // is 302.
      if (reply.status == 200) reply.status = 302;
    } else if (word == "picture") {
      reply.body = PictureReply(url).body;
    } else if (word.starts_with('=')) {
      reply.body = PictureReply(word.substr(1)).body;
    } else if (number > 0 && Contains(word, "x")) {
      reply.body = PictureReply(url, number, static_cast<int>(IntegerOf(After(word, "x")))).body;
    } else if (number > 0) {
      reply.status = number;
    } else {
      ADD_FAILURE() << "No such word behind an address: " << testing::PrintToString(word);
    }
  }
  // Packed after all words are read, because "gbk" or a picture behind "gzip" would put an
  // unpacked body in its place.
  if (packed) reply.body = GzipCodec::Compress(reply.body);
  headers.insert(headers.begin(), "HTTP/1.1 " + NumberText(reply.status) +
                                      (reply.status == 200 ? " OK" : " Status"));
  reply.headers = Join(headers, "\r\n");
  return reply;
}

void AddPage(const FixtureSection& section, MadeUpWeb& web) {
  MadeUpWeb::Wanted wanted{UpTo(section.head, " ")};
  std::vector<Text> headers;
  Text page = section.body;
  // Stops at the first line that begins otherwise, so the same signs further down belong to the
  // page.
  for (; page.starts_with("> ") || page.starts_with("< "); page = After(page, "\n")) {
    const Text line = UpTo(page, "\n").substr(2);
    if (page[0] == '>') {
      Demand(wanted, line);
    } else {
      headers.push_back(line);
    }
  }
  web.On(wanted, [words = Split(After(section.head, " "), " "), page = Replace(page, "\n", "\r\n"),
                  headers](const HttpRequest& request) {
    return ReplyOf(words, page, headers, request.url);
  });
}

}  // namespace

std::vector<std::string> FixturesIn(const fs::path& folder) {
  std::vector<std::string> names;
  for (const auto& [name, file] : FilesIn(folder)) names.push_back(name);
  return names;
}

std::vector<FixtureSection> LoadFixture(const fs::path& folder, const std::string& fixture,
                                        MadeUpWeb& web) {
  // An unknown name gives an empty path, which the next line reports.
  const fs::path file = FilesIn(folder)[fixture];
  EXPECT_FALSE(file.empty()) << "There is no fixture " << fixture;
  std::vector<FixtureSection> others;
  for (const FixtureSection& section : ReadSections(file)) {
    if (section.head.starts_with("pages of ")) {
      // The other sections of that fixture are dropped; its pages alone are taken over. Fixtures
      // must not name each other in a circle, or this would not end.
      LoadFixture(folder, AfterLast(section.head, " "), web);
    } else if (section.head.starts_with("http")) {
      AddPage(section, web);
    } else {
      others.push_back(section);
    }
  }
  return others;
}

}  // namespace vantorel
