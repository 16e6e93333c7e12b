#include "platform/server_patience.h"

#include <algorithm>
#include <set>

#include "platform/shared.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

thread_local AnswersWithin* t_patience = nullptr;

Shared<std::set<Text>>& UnknownHosts() {
  static auto* const hosts = new Shared<std::set<Text>>;
  return *hosts;
}

}  // namespace

AnswersWithin::AnswersWithin(std::chrono::milliseconds time) : before_(t_patience), time_(time) {
  t_patience = this;
}

AnswersWithin::~AnswersWithin() { t_patience = before_; }

void AnswersWithin::Spend(std::chrono::steady_clock::duration inVain) {
  if (t_patience) t_patience->spent_ += inVain;
}

void AnswersWithin::GiveBack() {
  if (t_patience) t_patience->spent_ = {};
}

bool AnswersWithin::IsUsedUp() { return t_patience && t_patience->spent_ >= t_patience->time_; }

std::chrono::milliseconds AnswersWithin::ForNextAnswer() {
  if (!t_patience) return {};
  const auto left = t_patience->time_ - t_patience->spent_;
  return std::max(t_patience->time_ / 6, std::chrono::ceil<std::chrono::milliseconds>(left));
}

bool IsHostUnknown(TextView url) {
  return UnknownHosts().Change([&](auto& hosts) { return hosts.contains(GetUrlHost(url)); });
}

void NoteHost(TextView url, bool isUnknown) {
  UnknownHosts().Change([&](auto& hosts) {
    if (isUnknown) hosts.insert(GetUrlHost(url));
    if (!isUnknown && !hosts.empty()) hosts.erase(GetUrlHost(url));
  });
}

}  // namespace vantorel
