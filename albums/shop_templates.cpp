// 淘宝店铺装修模板: the preview pictures of the newest templates of one kind.
#include <algorithm>

#include "albums/album_pages.h"
#include "albums/download_log.h"
#include "item/addresses.h"
#include "platform/system.h"
#include "toolkit/json.h"
#include "toolkit/names.h"
#include "toolkit/search.h"
#include "tools/tool_job.h"

namespace vantorel {
namespace {

const Text kDomain = "350.net";
const Text kDescriptionSite = "http://xq." + kDomain;
const Text kShowcase = "http://www." + kDomain + "/";
constexpr WindowSize kSize{648, 514};
constexpr int kPerPage = 20;

struct TemplateKind {
  Text caption;
  Text list;
  Text countKey;
  int countPageSize;  // of the page that is read for the count alone
};
const TemplateKind kKinds[] = {
    {"电脑端", "http://zx." + kDomain + "/list", "nums", 1},
    {"手机端", "http://zxm." + kDomain + "/list", "nums", 1},
    {"描述页", kDescriptionSite + "/tpllist", "total", 16},
};

Page ReadList(const TemplateKind& kind, int size, int number) {
  return ReadOnce(kind.list + "?pagesize=" + NumberText(size) + "&page=" + NumberText(number),
                  {.encoding = Encoding::kDetected});
}

// One without a name is called by `unnamed` and its place on the page.
std::vector<PictureToSave> TemplatesOn(const Text& page, const Text& unnamed) {
  std::vector<PictureToSave> templates;
  for (const Json& entry : Json::OfReply(page).ObjectsWith("thumbnail")) {
    const Text name =
        entry["name"] ? entry["name"].text() : unnamed + NumberText(templates.size() + 1);
    templates.push_back(
        {WholeAddress(entry["thumbnail"].text(), kDescriptionSite), RemoveIllegalFileChars(name)});
  }
  return templates;
}

std::vector<PictureToSave> NewestTemplates(const TemplateKind& kind, int wanted,
                                           DownloadFolder& folder) {
  Text unnamed;
  const auto read = [&](int number) {
    unnamed = NumberText(wanted / kPerPage + 1) + NumberText(number);
    return ReadList(kind, kPerPage, number);
  };
  return PicturesOfAlbum({.title = kind.caption,
                          .count = wanted,
                          .perPage = kPerPage,
                          .read = read,
                          .sign = IsOrderlyJson,
                          .cut = [&](const Text& page) { return TemplatesOn(page, unnamed); },
                          .unit = "套",
                          .onlyFirst = true},
                         folder);
}

Text OutcomeOf(const SavedPicture& picture) {
  if (picture.isNew()) return " 已下图成功！";
  return picture.isThere() ? " 已存在。" : ResultWords(picture);
}

struct ShopTemplateWindow final : Window {
  // clang-format off
  GroupBox    分组框1{this, {12, 10, 624, 54}};
  DropList    组合框1{&分组框1, {10, 13, 84, 28}, {kKinds[0].caption, kKinds[1].caption, kKinds[2].caption}, 0};
  Label       透明标签1{&分组框1, {102, 13, 68, 28}, "目前共有："};
  Label       透明标签2{&分组框1, {168, 13, 44, 28}, "754", Align::kCentre};  // how many the site has
  Label       透明标签3{&分组框1, {212, 13, 46, 28}, "套模板"};
  Button      超级按钮1{&分组框1, {262, 12, 80, 30}, "查看模板"};
  Label       透明标签4{&分组框1, {360, 13, 42, 28}, "最新："};
  EditBox     编辑框1{&分组框1, {402, 13, 56, 28}, "754"};                    // how many are wanted
  Label       透明标签5{&分组框1, {464, 13, 72, 28}, "套模板图片"};
  Button      按钮1{&分组框1, {540, 12, 74, 30}, "下载"};
  DownloadLog log{this, kSize, 74};
  // clang-format on
  ToolJob job{this, {.disabled = {&组合框1, &编辑框1, &按钮1}}};  // counts or downloads

  ShopTemplateWindow() : Window("淘宝店铺装修模板素材下载", kSize, Border::kResizable) {
    Grow(kWidens, {&分组框1});
    onCreated = 组合框1.onChoose = [this] { job.Start([this] { CountShopTemplates(); }); };
    超级按钮1.onClick = [] { OpenAddress(kShowcase); };
    按钮1.onClick = [this] { StartDownload(); };
  }

  const TemplateKind& ChosenKind() const { return kKinds[std::max(组合框1.chosen(), 0)]; }

  void CountShopTemplates() {
    const TemplateKind& kind = ChosenKind();
    log.status.SetText("正在获取模板数量……");
    const Page page = ReadList(kind, kind.countPageSize, 1);
    const int64_t count =
        std::max<int64_t>(IntegerOf(Json::OfReply(page.text).Find(kind.countKey).text()), 0);
    透明标签2.SetText(NumberText(count));
    编辑框1.SetText(NumberText(count));
    log.status.SetText(count > 0 ? Text() : "没有获取到模板：" + TroubleText(WhyNothingOn(page)));
  }

  void StartDownload() {
    const int64_t available = IntegerOf(透明标签2.text()), typed = IntegerOf(编辑框1.text());
    if (typed < 1 || typed > available) 编辑框1.SetText(透明标签2.text());
    const int wanted = available > 0 ? TakeCount(编辑框1) : 0;
    job.Start([this, wanted] { DownloadShopTemplates(wanted); });
  }

  void DownloadShopTemplates(int wanted) {
    const TemplateKind& kind = ChosenKind();
    DownloadRun run(&log.lines);
    DownloadFolder folder = run.CommonFolder({"淘宝店铺装修模板_Vantorel", kind.caption});
    log.bar.SetMaximum(wanted);
    log.bar.SetPosition(0);
    int done = 0;
    const auto logPicture = [&](const SavedPicture& picture, const Text& name) {
      run.Log(NumberText(++done) + "、" + name + OutcomeOf(picture) + "\r\n");
      log.bar.SetPosition(done);
      log.SayProgress(done, wanted);
    };

    if (wanted > 0) {
      folder.Save(NewestTemplates(kind, wanted, folder),
                  {.fileName = OwnNames(), .saved = logPicture});
    }
    run.Log("--------------完成任务--------------\r\n");
    // With nothing to download, the status line goes on saying why there is no template.
    if (wanted > 0) log.status.SetText(run.ClosingText());
  }
};

}  // namespace

void OpenShopTemplates() { TheWindow<ShopTemplateWindow>().OpenModal(); }

}  // namespace vantorel
