#include <gmock/gmock.h>
#include <sys/stat.h>

#include "platform/disk.h"
#include "tests/support/batch/started_batch.h"
#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

// As the listing tool writes it: UTF-16, every character a reference.
Bytes PackFile(TextView text) {
  std::string file = "\xFF\xFE";
  while (!text.empty()) {
    for (const char c : "&#" + NumberText(uint32_t{TakeCharacter(text)}) + ";") {
      file += {c, '\0'};
    }
  }
  return Bytes(file);
}

Text Product(TextView title, TextView description, TextView pictures, TextView mobile) {
  std::vector<Text> fields(59);
  const auto quoted = [](TextView text) { return "\"" + Replace(text, "\"", "\"\"") + "\""; };
  fields[0] = quoted(title);
  fields[20] = quoted(description);
  fields[28] = quoted(pictures);
  fields[33] = quoted("A1 红裙");
  fields[53] = quoted(mobile);
  return Join(fields, "\t") + "\r\n";
}

TEST_F(StartedBatch, SavesThePicturesOfADataPack) {
  const Text pack = folder.path("my pack");
  CreateFolder(pack);
  WriteFile(pack + "\\0a1b.tbi", PictureReply("the pack").body);
  WriteFile(folder.path("w2.jpg"), PictureReply("this disk").body);
  const Text mobile = "<wapDesc><txt>手机</txt><img>http://a.com/w1.jpg</img><img>" +
                      folder.path("w2.jpg") + "</img></wapDesc>";
  const Bytes file = PackFile(
      "version 1.00\r\ntitle\tcid\r\n宝贝名称\t宝贝类目\r\n" +
      Product("红裙/新款",
              "<a href=\"http://shop.com/more.htm\">更多</a>"
              "<img src=\"https://a.com/d1.jpg\"><img src=\"//a.com/d1.jpg\">",
              "0a1b:1:0:|;0c1d:1:1:|http://a.com/m2.png;0a1b:2:0:1627207:28320|;", mobile) +
      Product("红裙/新款", "", "gone:1:0:|;0a1b:1:1:|;", ""));
  WriteFile(pack + ".csv", file);
  // What leaves pictures of shops out doesn't hold for packs.
  Open("文件夹标题=商品标题_商品编码\r\nxx23=是\r\nxx16=是\r\n过滤重复=是\r\n删除已下载=是\r\n");
  Download("http://a.com/before.jpg\r\n" + pack + ".csv\r\nhttp://a.com/after.jpg");

  const Text copy = saveFolder + "\\" + ListFolders(saveFolder).at(0) + "\\my pack_CSV文件下图\\";
  EXPECT_EQ(ReadFile(copy + "CSV数据包.csv"), BytesOfText(Utf16BytesToAnsiText(file)));
  RemoveFile(copy + "CSV数据包.csv");
  EXPECT_EQ(Remove(Saved(), "my pack_CSV文件下图\\"), R"(after.jpg = http://a.com/after.jpg
before.jpg = http://a.com/before.jpg
CSV数据包\0a1b.tbi = the pack
CSV数据包\0c1d.tbi = http://a.com/m2.png
红裙／新款_红裙\手机详情页\0001_w2.jpg = this disk
红裙／新款_红裙\手机详情页\0002_w1.jpg = http://a.com/w1.jpg
红裙／新款_红裙\手机详情页\手机详情1.html
  <meta charset="gbk">
  <p>手机</p><img src="file:///红裙／新款_红裙\手机详情页\0002_w1.jpg"><img src="file:///红裙／新款_红裙\手机详情页\0001_w2.jpg">
红裙／新款_红裙\属性图\1.jpg = the pack
红裙／新款_红裙\细节图\0001.jpg = http://a.com/d1.jpg
红裙／新款_红裙\细节图\0002.jpg = http://a.com/d1.jpg
红裙／新款_红裙\细节图\详情1.html
  <meta charset="gbk">
  <a href="http://shop.com/more.htm">更多</a><img src="file:///红裙／新款_红裙\细节图\0001.jpg"><img src="file:///红裙／新款_红裙\细节图\0002.jpg">
红裙／新款_红裙\主图\1.jpg = the pack
红裙／新款_红裙\主图\2.png = http://a.com/m2.png
红裙／新款_红裙_2\主图\2.jpg = the pack
)");
  // A picture of the second product is missing, so the pack can be downloaded again.
  EXPECT_EQ(window.编辑框4.text(), pack + ".csv\r\n");
}

TEST_F(StartedBatch, APackGetsNothingButPicturesFromThisDisk) {
  namespace fs = std::filesystem;
  const Text pack = folder.path("pack"), secret = folder.path("secret.jpg");
  const fs::path pictures = NativePath(pack);
  CreateFolder(pack);
  WriteFile(secret, Bytes(std::string("private\0key", 11)));
  WriteFile(pack + "\\good.tbi", PictureReply("the pack").body);
  WriteFile(pack + "\\huge.tbi", PictureReply("huge").body);
  fs::resize_file(pictures / "huge.tbi", 100 << 20);
  fs::create_symlink(NativePath(secret), pictures / "secret.tbi");
  fs::create_symlink("/dev/zero", pictures / "zero.tbi");
  fs::create_directory_symlink(".", pictures / "a");
  fs::create_directory_symlink(".", pictures / "b");
  ASSERT_EQ(mkfifo((pictures / "pipe.tbi").c_str(), 0600), 0);
  WriteFile(pack + ".csv",
            PackFile("version 1.00\r\ntitle\tcid\r\n宝贝名称\t宝贝类目\r\n" +
                     Product("裙", "", "good:1:0:|;secret:1:1:|;zero:1:2:|;pipe:1:3:|;huge:1:4:|;",
                             "<wapDesc><img>" + secret + "</img><img>/dev/zero</img></wapDesc>")));
  Open("文件夹标题=商品标题\r\nxx13=是\r\nxx23=是\r\n");
  Download(pack + ".csv");
  const Text copy = saveFolder + "\\pack_CSV文件下图\\";
  EXPECT_EQ(ListFiles(copy + "CSV数据包"), std::vector<Text>{"good.tbi"});
  EXPECT_EQ(ListFiles(copy + "裙\\主图"), std::vector<Text>{"1.jpg"});
  EXPECT_EQ(ListFiles(copy + "裙\\手机详情页"), std::vector<Text>{"手机详情1.html"});
  EXPECT_EQ(window.标签1.tip(), "部分图片或视频未下载到：" + pack + ".csv\r\n");

  RemoveFile(copy + "CSV数据包.csv");
  CreateFolder(copy + "CSV数据包.csv");  // in the way
  Download(pack + ".csv");
  EXPECT_TRUE(window.标签1.tip().starts_with("文件无法保存"));
}

TEST_F(StartedBatch, PacksOfOneNameKeepApartAndAChangedPackShowsItsNewPictures) {
  Open("文件夹标题=商品标题\r\nxx13=是\r\n");
  const auto download = [&](TextView from, TextView pictures) {
    CreateFolder(folder.path(from));
    const Text pack = folder.path(from) + "\\pack.csv";
    WriteFile(pack, PackFile(Product("裙", "", pictures, "")));
    Download(pack);
  };
  download("spring", "a:1:0:|http://a.com/a.jpg;");
  download("summer", "b:1:0:|http://a.com/b.jpg;");
  download("summer", "n:1:0:|http://a.com/n.jpg;b:1:1:|http://a.com/b.jpg;");
  const auto source = [&](TextView file) { return SourceOf(ReadFile(saveFolder + "\\" + file)); };
  EXPECT_EQ(source("pack_CSV文件下图\\裙\\主图\\1.jpg"), "http://a.com/a.jpg");
  EXPECT_EQ(source("pack_CSV文件下图_2\\裙\\主图\\1.jpg"), "http://a.com/n.jpg");
  EXPECT_EQ(source("pack_CSV文件下图_2\\裙\\主图\\2.jpg"), "http://a.com/b.jpg");
  EXPECT_EQ(web.requests().size(), 3u);
}

TEST_F(StartedBatch, APictureOfAPackIsKnownByItsAddressWhereSeveralProductsCountFromOne) {
  const Text pack = folder.path("pack");
  CreateFolder(pack);
  WriteFile(pack + "\\1.tbi", PictureReply("another").body);
  const auto write = [&](TextView blue) {
    WriteFile(
        pack + ".csv",
        PackFile(Product("伞", "", "1:1:0:|HTTP://a.com/red/1.jpg;2:1:1:|//a.com/2.jpg", "") +
                 Product("衣", "", "1:1:0:|" + Text(blue) + ";2:2:0:1:2:|http://a.com/2.jpg", "")));
  };
  write("http://a.com/blue/1.jpg");
  Open("文件夹标题=商品标题\r\nxx13=是\r\n");
  Download(pack + ".csv");
  const auto source = [&](TextView file) {
    return SourceOf(ReadFile(saveFolder + "\\pack_CSV文件下图\\" + file));
  };
  EXPECT_EQ(source("伞\\主图\\1.jpg"), "http://a.com/red/1.jpg");
  EXPECT_EQ(source("伞\\主图\\2.jpg"), "http://a.com/2.jpg");
  EXPECT_EQ(source("衣\\主图\\1.jpg"), "http://a.com/blue/1.jpg");
  EXPECT_EQ(source("衣\\属性图\\1.jpg"), "http://a.com/2.jpg");
  EXPECT_EQ(web.requests().size(), 3u);

  // One that does not arrive is none, though the last run has left a picture of its name.
  write("http://a.com/gone.jpg");
  web.On("http://a.com/gone.jpg", PageReply("", 404));
  Download(pack + ".csv");
  EXPECT_THAT(window.标签1.tip(), testing::StartsWith("部分图片或视频未下载到"));
}

TEST_F(StartedBatch, APackThatIsUnpackedAgainKeepsTheMarkWhoseFileIsAway) {
  const Text pack = folder.path("pack"), logo = folder.path("logo.jpg");
  CreateFolder(pack);
  WriteFile(pack + "\\a.tbi", PictureReply("a").body);
  WriteFile(pack + ".csv", PackFile(Product("裙", "", "a:1:0:|;", "")));
  WriteFile(logo, PictureReply("logo").body);
  Open(
      "文件夹标题=商品标题\r\nxx13=是\r\n[下图水印]\r\n开启图片水印=是\r\n主图水印="
      "是\r\n水印文件=" +
      logo);
  const Text copy = saveFolder + "\\pack_CSV文件下图\\裙\\主图\\1.jpg";
  Download(pack + ".csv");
  const Bytes marked = ReadFile(copy);
  RemoveFile(logo);
  Download(pack + ".csv");
  EXPECT_EQ(ReadFile(copy), marked);
  WriteFile(pack + "\\a.tbi", PictureReply("b", 30).body);
  Download(pack + ".csv");
  EXPECT_NE(ReadFile(copy), marked);
}

TEST_F(StartedBatch, APackLeadsToNoFolderButItsOwn) {
  CreateFolder(folder.path("photos\\packs"));
  WriteFile(folder.path("photos\\mine.jpg"), PictureReply("private").body);
  WriteFile(folder.path("photos\\packs\\mine.jpg"), PictureReply("private").body);
  const Text packs = folder.path("photos\\packs\\");
  std::filesystem::create_directory_symlink("..", NativePath(packs + "linked"));
  Open();
  for (TextView name : {"...csv", "..csv", ".csv", "linked.csv"}) {
    WriteFile(packs + name, PackFile(Product("裙", "<img src=\"http://a.com/1.jpg\">", "", "")));
    Download(packs + name);
    EXPECT_EQ(window.标签1.text(), "（1/1）全部下载完毕！") << name;
    EXPECT_FALSE(Contains(Saved(), "private")) << name;
  }
}

TEST_F(StartedBatch, APackWithoutPicturesHasFailed) {
  const Text pack = folder.path("pack.csv");
  WriteFile(pack, PackFile(Product("裙", "只有文字", "", "")));
  Open();
  Download(pack);
  EXPECT_EQ(window.标签1.tip(), "数据包中没有找到图片：" + pack + "\r\n");
  EXPECT_TRUE(std::filesystem::is_empty(NativePath(saveFolder)));
}

}  // namespace
}  // namespace vantorel
