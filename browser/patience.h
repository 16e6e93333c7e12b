// A batch of 500 links must not wait in vain for the browser 500 times, nor a tool's job for each
// of its pages. After one login that the user has refused, by closing the window or by being away,
// a site's window is not shown to him again; after three pages in a row whose late parts never
// came, those of the site are not waited for; after three that have lost the same data again when
// they were opened once more, none is for these. The next batch or job asks anew.
#pragma once

#include <stop_token>
#include <utility>

#include "toolkit/text.h"

namespace vantorel {

// Of the job on whose thread it is made: one batch, or one press of a tool's button. Copies may go
// to other threads. Where no job runs that could be stopped, nothing is remembered.
class Patience {
 public:
  enum For { kLogin, kLateParts, kSecondOpening };
  Patience(For what, TextView url);
  Patience Of(TextView part) const;  // of what the site should send, counted by itself

  bool IsUsedUp() const;
  void Waited(bool itCame) const;

 private:
  std::stop_token job_;
  std::pair<For, Text> what_;  // at which site, and of which part
};

}  // namespace vantorel
