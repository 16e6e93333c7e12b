#include "tests/printer.h"

#include <gtest/gtest.h>
#include <iconv.h>

#include <string>

namespace vantorel {
namespace {

int HexValue(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  if (c >= 'A' && c <= 'F') return c - 'A' + 10;
  return -1;
}

std::string Utf8OfGbk(std::string gbk) {
  const iconv_t converter = iconv_open("UTF-8", "GB18030");
  std::string utf8(gbk.size() * 4 + 4, '\0');
  char* in = gbk.data();
  char* out = utf8.data();
  size_t inLeft = gbk.size(), outLeft = utf8.size();
  while (inLeft > 0 && iconv(converter, &in, &inLeft, &out, &outLeft) == size_t(-1)) {
    *out++ = '?';
    --outLeft, ++in, --inLeft;
  }
  iconv_close(converter);
  utf8.resize(utf8.size() - outLeft);
  return utf8;
}

// GoogleTest writes a high byte as \xD6, and breaks the literal ("" in between) where a hex
// digit follows.
std::string Readable(const std::string& message) {
  std::string bytes;
  for (size_t i = 0; i < message.size();) {
    if (i + 3 < message.size() && message[i] == '\\' && message[i + 1] == 'x' &&
        HexValue(message[i + 2]) >= 8 && HexValue(message[i + 3]) >= 0) {
      bytes += char(HexValue(message[i + 2]) * 16 + HexValue(message[i + 3]));
      i += 4;
      if (message.compare(i, 3, "\" \"") == 0) i += 3;
    } else {
      bytes += message[i++];
    }
  }
  return Utf8OfGbk(bytes);
}

class ReadablePrinter : public testing::TestEventListener {
 public:
  explicit ReadablePrinter(TestEventListener* usual) : usual_(usual) {}

  void OnTestPartResult(const testing::TestPartResult& r) override {
    if (r.type() == testing::TestPartResult::kSuccess) return;
    usual_->OnTestPartResult(testing::TestPartResult(r.type(), r.file_name(), r.line_number(),
                                                     Readable(r.message()).c_str()));
  }
  void OnTestProgramStart(const testing::UnitTest& t) override { usual_->OnTestProgramStart(t); }
  void OnTestIterationStart(const testing::UnitTest& t, int i) override {
    usual_->OnTestIterationStart(t, i);
  }
  void OnEnvironmentsSetUpStart(const testing::UnitTest& t) override {
    usual_->OnEnvironmentsSetUpStart(t);
  }
  void OnEnvironmentsSetUpEnd(const testing::UnitTest& t) override {
    usual_->OnEnvironmentsSetUpEnd(t);
  }
  void OnTestStart(const testing::TestInfo& t) override { usual_->OnTestStart(t); }
  void OnTestEnd(const testing::TestInfo& t) override { usual_->OnTestEnd(t); }
  void OnEnvironmentsTearDownStart(const testing::UnitTest& t) override {
    usual_->OnEnvironmentsTearDownStart(t);
  }
  void OnEnvironmentsTearDownEnd(const testing::UnitTest& t) override {
    usual_->OnEnvironmentsTearDownEnd(t);
  }
  void OnTestIterationEnd(const testing::UnitTest& t, int i) override {
    usual_->OnTestIterationEnd(t, i);
  }
  void OnTestProgramEnd(const testing::UnitTest& t) override { usual_->OnTestProgramEnd(t); }

 private:
  std::unique_ptr<TestEventListener> usual_;
};

}  // namespace

void PrintTo(const Text& text, std::ostream* out) {
  *out << testing::PrintToString<std::string>(text);
}

void PrintGbkReadable() {
  testing::TestEventListeners& listeners = testing::UnitTest::GetInstance()->listeners();
  listeners.Append(new ReadablePrinter(listeners.Release(listeners.default_result_printer())));
}

}  // namespace vantorel
