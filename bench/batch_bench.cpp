// Items on their way to disk: against one picture after another, and many of them in a row.
#include <unistd.h>

#include <fstream>

#include "batch/batch.h"
#include "batch/direct_images.h"
#include "bench/ratio.h"
#include "item/item_download.h"
#include "item/pack_export.h"
#include "platform/application.h"
#include "platform/disk.h"
#include "platform/picture.h"
#include "platform/system.h"
#include "platform/web_requests.h"
#include "shell/main_window.h"
#include "tests/support/test_folder.h"
#include "tests/support/test_server.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

constexpr int kPictures = 60;

// A JPEG that differs from every other one: comments fill it up to about that size.
Text JpegOf(TextView address, size_t size) {
  // Encoded once, because a picture is made for each request and the encoding would otherwise be
  // measured too.
  static const Text small = EncodeJpeg(Canvas(20, 20).picture(), {.quality = 90}).raw();
  constexpr size_t kComment = 0x1000;  // with the two bytes that say so
  // A comment segment: the marker FF FE, then its length 0x1000 with the high byte first. The zero
  // byte is added apart because a literal would end at it. The length counts its own two bytes but
  // not the marker, hence 2 + 4096 bytes in all.
  std::string comment = "\xFF\xFE\x10" + std::string(1, '\0') + std::string(address);
  comment.resize(2 + kComment, ' ');
  // The comments go between the two bytes that start a JPEG and the rest of it. For 50,000 bytes
  // it takes 13 of them, 53,276 bytes with the start, so the size is a minimum.
  std::string jpeg = small.substr(0, 2);
  while (jpeg.size() < size) jpeg += comment;
  return jpeg.append(small, 2);
}

class NoDisplay final : public ItemDisplay {
  void ShowStatus(TextView) override {}
  void ShowNotice(TextView) override {}
  void ShowProgress(int) override {}
};

// Names with digests, so that two folders can be compared by names and contents at once.
std::map<Text, Text> FilesIn(const Text& folder) {
  std::map<Text, Text> files;
  for (const Text& name : ListFiles(folder)) files[name] = Md5Hex(ReadFile(folder + name));
  return files;
}

// A server 50 ms away.
void SaveItem(benchmark::State& state) {
  const TestFolder folder;
  TestServer server;
  std::vector<Text> addresses;
  for (int i = 1; i <= kPictures; ++i) {
    const Text path = "/" + NumberText(i) + ".jpg";
    server.On(path, {.body = JpegOf(path, 50'000), .delay = 50ms});
    addresses.push_back(server.Url(path));
  }
  const Text ours = folder.path("ours\\"), other = folder.path("other\\");
  const Text saved = ours + "item\\主图\\";
  MeasureRatio(
      state, 1.0 / 3,
      [&] {
        // Without this, later rounds would find the pictures on disk and fetch nothing.
        std::filesystem::remove_all(NativePath(ours));
        NoDisplay display;
        LineOutcome outcome;
        ItemDownload item({.batchPath = ours}, display, outcome);
        item.Name({.title = "item", .folder = "{title}"});
        if (item.Begin(Kind::kMain)) item.SaveMain(addresses);
      },
      [&] {
        // One after the other, the delays alone add up to 60 x 50 ms = 3 s. Six at once need about
        // 0.5 s for them.
        CreateFolder(other);
        for (int i = 1; i <= kPictures; ++i) {
          WriteFile(other + NumberText(i) + ".jpg", PlainRead(addresses[i - 1]));
        }
      });
  // The count is checked as well, since two empty folders would also be equal.
  if (FilesIn(saved).size() != kPictures || FilesIn(saved) != FilesIn(other)) {
    state.SkipWithError("other files");
  }
}
BENCHMARK(SaveItem)->Iterations(3)->Unit(benchmark::kMillisecond);

double MegabytesInUse() {
  double all = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> all >> resident;
  // The second number in statm is the resident memory in pages: 25,600 pages of 4,096 bytes are
  // 100 MB.
  return resident * sysconf(_SC_PAGESIZE) / (1 << 20);
}

// Both ends are included. The batch goes on after StartBatchDownload returns and needs the events
// handled here; the button shows its idle text again when it is over.
void Download(int first, int last) {
  MainWindow& window = TheWindow<MainWindow>();
  Text links;
  for (int i = first; i <= last; ++i) links += "http://shop.com/" + NumberText(i) + "\r\n";
  window.linkBox.SetText(links);
  StartBatchDownload();
  while (window.downloadButton.text() != kBatchIdle) PauseHandlingEvents(10ms);
}

// The main window, ready for batches into that folder from a web that has only pictures.
MainWindow& OpenFor(const TestFolder& folder, size_t pictureSize) {
  MainWindow& window = TheWindow<MainWindow>();
  window.nextLinkTimer.onTick = DownloadDispatcher;
  window.Open();
  window.编辑框2.SetText(folder.path());
  // The size is captured by value because the handler outlives this call. The address goes into
  // the picture, so different addresses give different contents and the filter of repetitions
  // leaves them alone.
  AnswerHttpWith([pictureSize](const HttpRequest& request) {
    const Bytes picture(JpegOf(request.url, pictureSize));
    return HttpReply{.status = 200, .complete = true, .body = picture};
  });
  return window;
}

// Memory must not grow with the number of items. If each of the 500 measured items left one
// picture of 200 kB behind, that would be 100 MB, far above the limit.
void ManyItems(benchmark::State& state) {
  constexpr int kMostGrowth = 20;  // megabytes
  const TestFolder folder;
  MainWindow& window = OpenFor(folder, 200'000);
  UseRouter([](Text&) {
    return Route{"", [](ItemDownload& item) {
                   item.Name({.id = AfterLast(item.link(), "/")});
                   if (item.Begin(Kind::kMain))
                     item.SaveMain({"http://a.com/1.jpg", "http://a.com/2.jpg"});
                   if (item.Begin(Kind::kDetail)) {
                     item.SaveDescription("<img src='//a.com/3.jpg'>");
                   }
                 }};
  });
  // A first batch, so that what is set up once and kept isn't taken for growth.
  Download(1, 50);
  const double before = MegabytesInUse();
  // The numbers go on from the first batch, as an item with a known id would find its pictures on
  // disk.
  for (auto _ : state) Download(51, 550);
  const double grown = MegabytesInUse() - before;
  state.counters["grown_MB"] = grown;
  if (grown > kMostGrowth) state.SkipWithError("memory grows");
  // Counts the first batch too: 550 items with two main pictures and one from the description make
  // 1,650.
  const auto pictures =
      std::ranges::count_if(std::filesystem::recursive_directory_iterator(folder.native()),
                            [](const auto& entry) { return entry.path().extension() == ".jpg"; });
  if (pictures != 3 * 550) state.SkipWithError("pictures are missing");
  AnswerHttpWith({});
  window.Close();
}
BENCHMARK(ManyItems)->Iterations(1)->Unit(benchmark::kSecond);

// A long batch against short ones of as many items: its data pack grows with each of them.
void ItemsOfALongBatch(benchmark::State& state) {
  constexpr int kItems = 600, kShort = 50;
  const TestFolder folder;
  MainWindow& window = OpenFor(folder, 1000);
  window.单选框1.SetChecked(false);
  UseRouter([](Text&) {
    return Route{"", [](ItemDownload& item) {
                   item.Name({.id = AfterLast(item.link(), "/")});
                   if (item.Begin(Kind::kMain)) item.SaveMain({"http://a.com/1.jpg"});
                   PackedProduct product;
                   // Large enough to make the pack matter: about 12 MB after 600 items, but 1 MB
                   // after 50.
                   product["description"] = Text(20'000, 'x');
                   AddToPack(item, product);
                 }};
  });
  const auto download = [](int atOnce) {
    // One batch of 600, or twelve of 50: 1 to 50, 51 to 100 and so on. The number at once must
    // divide 600, or the last batch would run past it.
    for (int done = 0; done < kItems; done += atOnce) Download(done + 1, done + atOnce);
  };
  MeasureRatio(
      state, 1.6, [&] { download(kItems); }, [&] { download(kShort); });
  AnswerHttpWith({});
  window.Close();
}
BENCHMARK(ItemsOfALongBatch)->Iterations(1)->Unit(benchmark::kSecond);

// A long list of the smallest downloads there are, against the same list staying in the box.
void FinishedLinksLeaveTheBox(benchmark::State& state) {
  constexpr int kLinks = 5000;
  const TestFolder folder;
  MainWindow& window = OpenFor(folder, 1000);
  UseRouter([](Text& link) {
    link += ".jpg";
    return Route{"", DownloadDirectImages};
  });
  const auto download = [&](bool leave) {
    window.选择框10.SetChecked(leave);
    Download(1, kLinks);
    const size_t left = Split(window.linkBox.text(), "\r\n").size();
    // Makes sure that the two sides differ as meant: all links gone in one, all 5,000 still there
    // in the other.
    if (left != (leave ? 0 : kLinks)) state.SkipWithError("other links are left");
  };
  MeasureRatio(
      state, 1.2, [&] { download(true); }, [&] { download(false); });
  AnswerHttpWith({});
  window.Close();
}
BENCHMARK(FinishedLinksLeaveTheBox)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace vantorel
