/*
 * Turns a list of addresses into finished picture files, one after the other, while the downloads
 * run ahead. Save claims a name for each picture, looks for a file of an earlier run and otherwise
 * has SaveOne fetch, store, mark and filter it. PicturesAhead guesses the names beforehand to
 * decide what to read early, and Save tells it after each picture whether that read was used. Both
 * sides share `rules.number`, which Save moves on as it goes, so the guesses must be made before
 * the loop starts.
 */
#include "batch/picture_saver.h"

#include <algorithm>
#include <optional>

#include "pictures/picture_edit.h"
#include "pictures/picture_files.h"
#include "pictures/watermark_settings.h"
#include "platform/disk.h"
#include "platform/web_requests.h"
#include "shell/main_window.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr int kAtOnce = 6;

bool FiltersRepeated(const SaveRules& rules) {
  return !rules.everyPicture && KindOf(rules.kind).filtered &&
         TheWindow<MainWindow>().选择框8.checked();
}

bool SavesOnlyFirst(const SaveRules& rules) {
  return !rules.everyPicture && rules.kind == Kind::kMain && g_optFirstMainImageOnly.on();
}

bool IsOn(TextView key) { return WatermarkSetting(key) == "是"; }

// The size limits depend on the filter of repeated pictures being on, unless `sizeFilterAlone`
// frees them from it.
bool FiltersSmall(const SaveRules& rules) {
  return rules.kind == Kind::kDetail && (rules.sizeFilterAlone || FiltersRepeated(rules)) &&
         (g_optDetailMinWidth.on() || g_optDetailMinHeight.on());
}

// An unknown size counts as large enough.
bool IsTooSmall(TextView path, const SaveRules& rules) {
  if (!FiltersSmall(rules)) return false;
  const PictureSize size = GetImageSize(path);
  if (size.width == 0) return false;
  // One limit is enough: with a least width of 600, a picture of 500 x 900 is too small however
  // tall it is.
  return (g_optDetailMinWidth.on() && size.width < NumberOf(g_detailMinWidth.get())) ||
         (g_optDetailMinHeight.on() && size.height < NumberOf(g_detailMinHeight.get()));
}

// The fraction is cut at each step: from 1 with a step of 1.5 the numbers are 1, 2, 3, 4.
int NextNumber(int number, const SaveRules& rules) {
  return static_cast<int>(number + rules.step);
}

Text AsGif(TextView path) { return path.substr(0, FindLast(path, ".")) + Text(".gif"); }

// Where an earlier run has saved the picture that belongs there, or nothing.
Text FileOfEarlierRun(const Text& path, const SaveRules& rules) {
  if (FileExists(path)) return path;
  // A GIF was saved under ".gif" whatever its address said, so the name made from the address
  // would miss it.
  const Text gif = rules.namesGifs ? AsGif(path) : Text();
  return !gif.empty() && FileExists(gif) ? gif : Text();
}

// Whether names tell whose the files of an earlier run are. A picture that a filter takes away
// again gives its number to the next one; none did where the last picture has the last number.
bool NamesTell(const std::vector<PictureToSave>& pictures, const SaveRules& rules) {
  const bool givesNumbersBack =
      FiltersSmall(rules) || (FiltersRepeated(rules) && !rules.duplicateTakesNumber);
  if (!givesNumbersBack || pictures.empty()) return true;
  int last = rules.number;
  // Counted step by step because each step cuts its fraction: four pictures from 1 by 1.5 end at
  // 4, where one multiplication would give 5.
  for (size_t i = 1; i < pictures.size(); ++i) last = NextNumber(last, rules);
  // If one of five pictures was filtered out, the files end at 4 and there is no file 5. The names
  // then say nothing about which picture is which, and all are read again.
  return !FileOfEarlierRun(rules.folder + rules.fileName(pictures.back(), last), rules).empty();
}

HttpRequest RequestFor(const Text& address, const SaveRules& rules) {
  return rules.request ? rules.request(address) : PlainReadRequest(address);
}

// The next reads, running ahead of the saving. Pictures that seem to be on disk already are
// left out; should one be needed all the same, it is read when its turn comes.
class PicturesAhead {
 public:
  PicturesAhead(const std::vector<PictureToSave>& pictures, const SaveRules& rules)
      : pictures_(pictures),
        rules_(rules),
        namesTell_(NamesTell(pictures, rules)),
        ahead_(pictures.size()) {
    std::vector<HttpRequest> requests;
    int number = rules.number;
    for (size_t i = 0; i < pictures.size(); ++i) {
      // A guess that each picture takes its number. Save may arrive at another name, which Read
      // and Done make up for.
      const Text path = rules.folder + rules.fileName(pictures[i], number);
      ahead_[i] = FileThere(path).empty();
      if (ahead_[i]) requests.push_back(RequestFor(pictures[i].address, rules));
      number = NextNumber(number, rules);
    }
    // Where the first picture that is there ends the list, reading six at once would mostly fetch
    // pictures that nobody wants.
    reads_.emplace(std::move(requests), SavesOnlyFirst(rules) ? 1 : kAtOnce);
  }

  // Of an earlier run, or nothing when the picture is to be read.
  Text FileThere(const Text& path) const {
    return namesTell_ ? FileOfEarlierRun(path, rules_) : Text();
  }
  HttpReply Read(size_t i) {
    taken_ = true;
    // Next hands out the replies in the order of the requests, so it may be called just for
    // pictures that were queued.
    return ahead_[i] ? reads_->Next() : Fetch(RequestFor(pictures_[i].address, rules_));
  }
  // Must follow each picture, read or not. A queued read that wasn't needed is skipped here, or
  // the next picture would get this one's bytes.
  void Done(size_t i) {
    if (ahead_[i] && !taken_) reads_->Skip();
    taken_ = false;
  }

 private:
  const std::vector<PictureToSave>& pictures_;
  const SaveRules& rules_;
  const bool namesTell_;
  std::vector<bool> ahead_;
  std::optional<ReadAhead> reads_;
  bool taken_ = false;
};

}  // namespace

Bytes MediaOf(const HttpReply& reply, bool textsToo) {
  if (!reply.ok()) return {};
  // Sites answer with a page or a message where a picture has gone. Texts have no zero bytes;
  // pictures and videos have some near their start, all but drawn ones.
  const TextView start = reply.body.raw().substr(0, 1000);
  const size_t first = start.find_first_not_of(" \t\r\n\xEF\xBB\xBF");
  // Texts can't be told by zero bytes, so there a first sign "<" after blanks and byte order mark
  // gives a page away: "\n<html>" is dropped, "body{" is kept. An empty picture body has no zero
  // byte and is dropped too.
  const bool isInstead = textsToo ? first != TextView::npos && start[first] == '<'
                                  : start.find('\0') == TextView::npos;
  return isInstead && !Contains(start, "<svg", Letters::kAnyCase) ? Bytes() : reply.body;
}

bool StoreMedia(TextView path, const Bytes& media, ItemProgress& progress) {
  if (!media.empty() && WriteFile(path, media)) return true;
  progress.CountMissing();
  // Said just when bytes came and the disk refused them; a picture that didn't arrive is merely
  // counted.
  if (!media.empty()) progress.Explain("文件无法保存，请检查保存位置和磁盘空间！");
  return false;
}

void FinishPicture(TextView path, const SaveRules& rules) {
  const PictureKind& kind = KindOf(rules.kind);
  PictureEdit edit(path);
  const auto shrink = [&] {
    // Wide pictures are shrunk to the limit, those of exactly that width stay. With kNever none of
    // the three calls below is made.
    if (!kind.limitOn || !kind.limitOn->on()) return;
    const double limit = NumberOf(kind.limit->get());
    if (GetImageSize(path).width > limit) edit.ShrinkTo(static_cast<int>(limit));
  };
  if (rules.shrink == SaveRules::kBeforeMarks) shrink();
  // A mark needs two switches, that of the kind and the general one.
  if (kind.textMark && IsOn(kind.textMark) && IsOn("开启文字水印")) {
    const bool numbered = WatermarkSetting("文字水印内容中") == "b";
    // Save moves `rules.number` after this picture is done, so here it is still the picture's own.
    const int number = rules.watermarkNumber == 0 ? rules.number : rules.watermarkNumber;
    edit.AddText(numbered ? NumberText(number) : rules.watermarkText);
  }
  if (rules.shrink == SaveRules::kBetweenMarks) shrink();
  if (kind.pictureMark && IsOn(kind.pictureMark) && IsOn("开启图片水印")) edit.AddMark();
  if (rules.shrink == SaveRules::kAfterMarks) shrink();
  edit.Store();
}

std::vector<SavedPicture> PictureSaver::Save(const std::vector<PictureToSave>& pictures,
                                             SaveRules& rules) {
  std::vector<SavedPicture> all;
  std::vector<Kept> kept;
  PicturesAhead ahead(pictures, rules);
  for (size_t i = 0; i < pictures.size(); ++i) {
    const PictureToSave& picture = pictures[i];
    const Text path =
        claims_.Claim(rules.folder + rules.fileName(picture, rules.number), picture.address);
    SavedPicture saved{.state = SavedPicture::kAlreadyThere,
                       .address = picture.address,
                       .path = ahead.FileThere(path)};
    if (saved.path.empty()) {
      saved = SaveOne(picture, rules, path, [&] { return ahead.Read(i); }, kept);
    } else if (FiltersRepeated(rules)) {
      // Pictures from an earlier run take part in the filter, so a new one that equals them is a
      // duplicate. The digest is of the finished file, as in SaveOne, because that is the form in
      // which they are on disk.
      kept.push_back({Md5Hex(ReadFile(saved.path)), saved.path});
    }
    ahead.Done(i);
    saved.position = static_cast<int>(i) + 1;

    const bool fileWentAway =
        saved.state == SavedPicture::kDuplicate || saved.state == SavedPicture::kTooSmall;
    if (fileWentAway) claims_.Release(path);
    // If the second of three pictures is a duplicate, the third becomes number 2, or 3 with
    // `duplicateTakesNumber`. A picture that didn't arrive uses up its number.
    if (!fileWentAway || rules.duplicateTakesNumber) rules.number = NextNumber(rules.number, rules);

    if (rules.movesProgress) progress_.Step();
    if (rules.movesProgress && rules.kind == Kind::kMain) progress_.Step();
    if (rules.saved) rules.saved(saved);
    all.push_back(std::move(saved));
    // A first picture that is missing doesn't end the list; the next one gets its chance.
    if (SavesOnlyFirst(rules) && all.back().isThere()) break;
  }
  return all;
}

SavedPicture PictureSaver::SaveOne(const PictureToSave& picture, SaveRules& rules,
                                   const Text& path, const std::function<HttpReply()>& fetch,
                                   std::vector<Kept>& kept) {
  const Bytes bytes = MediaOf(fetch(), rules.textsToo);
  // The name ending in ".gif" can be claimed only now, since the bytes and not the address tell
  // what came.
  const bool isGif = rules.namesGifs && bytes.raw().starts_with("GIF");
  const Text target = isGif ? claims_.Claim(AsGif(path), picture.address) : path;
  // What an earlier run has left there stays until this picture has passed the filters.
  const Text file = FreeName(target);
  // The state stays kMissing and the path empty.
  if (!StoreMedia(file, bytes, progress_)) return {.address = picture.address};
  // Counted before the filters; takeAway takes it back under kWhatStays, while kWhatArrived lets
  // it stand.
  if (rules.counts != SaveRules::kNothing) progress_.CountFile();
  if (rules.arrived) rules.arrived(picture, bytes);
  FinishPicture(file, rules);
  SavedPicture saved{
      .state = SavedPicture::kSaved, .address = picture.address, .path = target};
  const auto takeAway = [&] {
    RemoveFile(file);
    claims_.Release(target);
    if (rules.counts == SaveRules::kWhatStays) progress_.UncountFile();
  };

  if (FiltersRepeated(rules)) {
    Kept now{Md5Hex(ReadFile(file)), target};
    const auto same = std::find_if(kept.begin(), kept.end(),
                                   [&](const Kept& k) { return k.digest == now.digest; });
    if (same != kept.end()) {
      takeAway();
      progress_.Notice("过滤重复的图片");
      saved.path = same->path;
      // An empty path marks a picture that was taken away for its size, so its repetitions are too
      // small as well and have no file to point to.
      saved.state = same->path.empty() ? SavedPicture::kTooSmall : SavedPicture::kDuplicate;
      return saved;
    }
    kept.push_back(std::move(now));
  }
  if (IsTooSmall(file, rules)) {
    takeAway();
    // The last entry is this picture, added just above. Without the filter of repetitions the list
    // is empty.
    if (!kept.empty()) kept.back().path.clear();  // its repetitions go as well
    saved.path.clear();
    saved.state = SavedPicture::kTooSmall;
    return saved;
  }
  // If the renaming fails, the picture remains under its spare name, and the result has to point
  // there.
  if (file != target && !RenameFile(file, target)) saved.path = file;
  return saved;
}

}  // namespace vantorel
