// Description pages as text: tidied up, taken apart at their picture addresses and put
// together again with other ones. Pure functions; any thread.
#pragma once

#include <map>
#include <vector>

#include "toolkit/text.h"

namespace vantorel {

// What most sites' descriptions need before their pictures are found: plain quotes, lazy
// pictures made plain, every address beginning with "http://".
Text TidyDescription(TextView html);

// A picture by its address. Pages (".htm") are none.
bool IsPictureAddress(TextView address);
// The user wants no GIF or no PNG pictures of descriptions.
bool IsUnwantedPicture(TextView address);

class DescriptionPage {
 public:
  explicit DescriptionPage(Text html);

  // Every address, in page order, repetitions included: from "http://" or "https://" up to what
  // ends the attribute, style or text that it stands in, or to the next address.
  const std::vector<Text>& addresses() const { return addresses_; }
  const Text& html() const { return html_; }
  // The page with its n-th address replaced by others[n], where that isn't empty.
  Text With(const std::vector<Text>& others) const;
  // The page with every address that the map holds replaced by what stands beside it there.
  Text With(const std::map<Text, Text>& others) const;

 private:
  Text html_;
  std::vector<size_t> starts_;
  std::vector<Text> addresses_;
};

// "<img ...>" for an address.
Text PictureTag(TextView address);
// A page as it stands on disk. Browsers take a short text in GBK for something else unless told.
Text PageFile(TextView html);
Text HtmlOfPageFile(TextView page);

}  // namespace vantorel
