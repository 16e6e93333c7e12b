// Judges, look by look, whether what a drawn list was asked for has come: by the entries that stand
// there, by what the page promises, and by what it waits for. It knows no browser and counts time
// in looks, so that neither a busy machine nor a user who logs in uses it up. One for a whole
// visit: what a page has waited for in vain isn't waited for again on the next.
#pragma once

#include <chrono>
#include <map>
#include <set>
#include <vector>

#include "platform/browser_view.h"

namespace vantorel {

class ListWatch {
 public:
  using Time = std::chrono::steady_clock::time_point;
  enum Wish {
    kPage,      // entries that rest, on a page that was opened or changed
    kOrder,     // the same in another order, or others
    kNextPage,  // others in the place of these
    kMore,      // others behind these; the list grows on, so it needn't rest
  };
  // kNone: no entries are there. kLost: the page doesn't reply.
  enum Verdict { kGoesOn, kStands, kNoOthers, kNone, kLost };

  // What the site's layout says.
  struct Layout {
    int usual = 0;  // entries on a page that isn't the last; 0: not known
    bool hasBar = false;
    int drawnWithin = 200;  // looks
  };
  Layout layout;

  // The page was just opened, clicked or scrolled to its end.
  void Ask(Wish wish, Time now);
  Verdict See(const ListOnPage& page, Time now);

  const ListOnPage& page() const { return page_; }  // at the last look
  bool hasCome() const { return hasCome_; }         // what was asked for, but it may not rest yet
  int quietLooks() const { return quiet_; }
  bool awaitsData() const;  // of the site itself
  // Since it was asked, something that brings entries has failed or never come.
  bool isCut() const { return isCut_; }

 private:
  bool TakeNews();
  void LearnFrom(const std::vector<AskedByPage>& requests, bool isNew);
  bool Brings(const Text& kind) const;
  bool IsAwaited(const AskedByPage& request) const;
  bool HasCome() const;
  int Patience() const;

  Wish wish_ = kPage;
  ListOnPage page_;
  std::vector<Text> before_;  // the entries that stood there when it was asked
  std::set<Text> passed_;     // those of a list that grows, also where they have left the page
  int lastBefore_ = 0;        // the last request that the page had made by then
  Time replied_;
  // Looks since it was asked; since then or the last entry that the visit had never seen; and in a
  // row with the same entries, and nothing awaited.
  int looks_ = 0, idle_ = 0, quiet_ = 0;
  bool hasCome_ = false, isCut_ = false;

  // For the whole visit.
  std::set<Text> known_;  // entries
  // Kinds of requests that have brought some, as the page itself; and how many replies of each in a
  // row have not.
  std::map<Text, int> bringers_{{Text(), 0}};
  std::set<Text> inVain_;  // kinds that haven't
  struct Reply {
    Text kind;
    int age = 0;  // in looks
  };
  std::vector<Reply> replies_;  // that may still bring some
  bool pagesAreFull_ = true;    // each had its usual number so far
};

}  // namespace vantorel
