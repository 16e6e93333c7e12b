#include "fetch/trouble.h"

#include "platform/http.h"

namespace vantorel {

Trouble TroubleOf(const HttpReply& reply) {
  const int status = reply.status;
  if (reply.ok()) return Trouble::kNone;
  if (status == 404 || status == 410) return Trouble::kGone;
  // 432 is Weibo's, for visitors that it no longer knows, and 461 is Xiaohongshu's check.
  if (status == 401 || status == 403 || status == 429 || status == 432 || status == 461) {
    return Trouble::kLoginNeeded;
  }
  const bool isRefused = status >= 400 && status < 500;
  return isRefused || reply.tooLarge ? Trouble::kNotRecognised : Trouble::kNoConnection;
}

Text TroubleText(Trouble trouble) {
  switch (trouble) {
    case Trouble::kNone: break;
    case Trouble::kNoConnection: return "网络连接失败";
    case Trouble::kGone: return "页面已不存在";
    case Trouble::kLoginNeeded: return "需要登录或验证，请用“程序 → 先登录再下图”";
    case Trouble::kNotOpen: return "未公开、有密码或已关闭，无权查看";
    case Trouble::kBusy: return "网站繁忙";
    case Trouble::kNotOffered: return "该网站已不再向本程序提供列表";
    case Trouble::kNotRecognised: return "页面无法识别";
    case Trouble::kMissing: return "部分图片或视频未下载到";
    case Trouble::kCannotWrite: return "文件无法保存，请检查保存位置和磁盘空间";
    case Trouble::kTimeOver: return "等待超时";
  }
  return {};
}

}  // namespace vantorel
