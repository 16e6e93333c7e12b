#include "tests/support/batch/fixture.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <fstream>
#include <sstream>

#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

namespace fs = std::filesystem;

struct Section {
  std::vector<Text> words;  // of its first line
  Text body;                // without empty lines at its end
};

std::vector<Section> ReadSections(const fs::path& file) {
  std::ostringstream content;
  content << std::ifstream(file).rdbuf();
  std::vector<Section> sections;
  for (const Text& line : Split(Utf8BytesToGbkText(Bytes(content.str())), "\n")) {
    if (line.starts_with("=== ")) {
      sections.push_back({Split(line.substr(4), " ")});
    } else if (!sections.empty()) {
      sections.back().body += line + "\n";
    }
  }
  for (Section& section : sections) {
    while (section.body.ends_with('\n')) section.body.pop_back();
  }
  return sections;
}

HttpReply ReplyOf(const Section& section) {
  const Text page = Replace(section.body, "\n", "\r\n");
  HttpReply reply = PageReply(page);
  for (const Text& word : section.words) {
    if (word == "gbk") {
      reply.body = BytesOfText(page);
    } else if (word == "cut") {
      reply.complete = false;
    } else if (word.starts_with('=')) {
      reply.body = PictureReply(word.substr(1)).body;
    } else if (const std::vector<Text> size = Split(word, "x");
               size.size() == 2 && NumberOf(size[0]) > 0 && NumberOf(size[1]) > 0) {
      reply.body = PictureReply(section.words[0], static_cast<int>(NumberOf(size[0])),
                                static_cast<int>(NumberOf(size[1])))
                       .body;
    } else if (NumberOf(word) > 0) {
      reply.status = static_cast<int>(NumberOf(word));
    }
  }
  return reply;
}

std::string NameOf(const fs::path& file, const fs::path& folder) {
  std::string name = file.lexically_relative(folder).replace_extension().string();
  std::ranges::replace(name, '/', '_');
  return name;
}

template <class Visit>
void EachFixture(const fs::path& folder, const Visit& visit) {
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.path().extension() == ".txt") visit(entry.path(), NameOf(entry.path(), folder));
  }
}

}  // namespace

std::vector<std::string> FixturesIn(const fs::path& folder) {
  std::vector<std::string> names;
  EachFixture(folder, [&](const fs::path&, std::string name) { names.push_back(std::move(name)); });
  std::ranges::sort(names);
  return names;
}

std::map<Text, Text> FixtureTest::Read(const fs::path& folder, const std::string& fixture) {
  std::map<Text, Text> texts;
  EachFixture(folder, [&](const fs::path& file, const std::string& name) {
    if (name != fixture) return;
    for (const Section& section : ReadSections(file)) {
      const Text& head = section.words[0];
      if (head == "pages") {
        Read(folder, section.words[2]);
      } else if (StartsWith(head, "http")) {
        web.On(head, ReplyOf(section));
      } else {
        texts[head] = section.body;
      }
    }
  });
  return texts;
}

void FixtureTest::Run(const fs::path& folder) {
  std::map<Text, Text> texts = Read(folder, GetParam());
  const Text links = Replace(texts["links"], "\n", "\r\n");
  const Text saved = texts["saved"] + "\n";
  Open(Replace(texts["settings"], "\n", "\r\n"));
  Download(links);
  EXPECT_EQ(Saved(), saved);
  EXPECT_THAT(web.unknown(), testing::IsEmpty()) << "addresses that the fixture has no page for";
  EXPECT_THAT(said, testing::IsEmpty());
}

}  // namespace vantorel
