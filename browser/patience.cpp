#include "browser/patience.h"

#include <algorithm>
#include <map>
#include <vector>

#include "browser/site_login.h"
#include "platform/shared.h"
#include "platform/worker.h"
#include "toolkit/regex.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

struct Job {
  std::stop_token stop;  // of its stop button, which no other job has
  std::map<std::pair<Patience::For, Text>, int> inVain;  // in a row
};
Shared<std::vector<Job>> g_jobs;

// "jd.com", "ebay.co.uk". All whose members log in at Taobao are one site.
Text SiteOf(TextView url) {
  return FirstMatch(GetUrlHost(MemberLoginPage(url), false, true),
                    R"(([^.]+\.(?:(?:com|co|net|org)\.)?[^.]+)$)");
}

}  // namespace

Patience::Patience(For what, TextView url) : job_(CurrentWindDown()), what_(what, SiteOf(url)) {}

Patience Patience::Of(TextView part) const {
  Patience own = *this;
  own.what_.second += Text(" ") + part;
  return own;
}

bool Patience::IsUsedUp() const {
  const int most = what_.first == kLogin ? 1 : 3;
  return g_jobs.Change([&](std::vector<Job>& jobs) {
    const auto job = std::ranges::find(jobs, job_, &Job::stop);
    return job != jobs.end() && job->inVain[what_] >= most;
  });
}

void Patience::Waited(bool itCame) const {
  g_jobs.Change([&](std::vector<Job>& jobs) {
    // Those that have ended, and those that end: they ask nothing more.
    std::erase_if(jobs, [](const Job& job) {
      return !job.stop.stop_possible() || job.stop.stop_requested();
    });
    if (!job_.stop_possible()) return;
    auto job = std::ranges::find(jobs, job_, &Job::stop);
    if (job == jobs.end()) job = jobs.insert(job, {job_});
    int& count = job->inVain[what_];
    count = itCame ? 0 : count + 1;
  });
}

}  // namespace vantorel
