// Descriptions of JD's items, which Yihaodian shows as well. For workers.
#pragma once

#include "item/sources_in_turn.h"
#include "sites/jd/item_page.h"

namespace vantorel {

// Every picture as a plain <img> with a whole address, and no adverts for other goods. JD writes
// pictures as lazy ones, as backgrounds of empty blocks, whose style sheet is read here where it
// isn't in the text, or as a list of ready slices.
Text PlainJdDescription(ItemDownload& item, TextView html);
Text PlainJdDescription(SourcesInTurn& sources, TextView html);  // a refused sheet isn't told yet
// Of such a description, in its order, each once.
std::vector<Text> JdDescriptionPictures(const DescriptionPage& description);

// That for phones, which hardly any stranger still gets: it takes some seconds in all.
class JdMobileDescription {
 public:
  JdMobileDescription(ItemDownload& item, const JdItem& facts) : sources(item), facts_(facts) {}

  const Text& Html();     // plain; read once, when it is first asked for
  SourcesInTurn sources;  // why it is empty

 private:
  Text Read();
  const JdItem& facts_;
  std::optional<Text> html_;
};

// Plain, and empty where there is none. That for phones stands in for a missing one.
Text ReadJdDescription(ItemDownload& item, const JdItem& facts, JdMobileDescription& forPhones);

}  // namespace vantorel
