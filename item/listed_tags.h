// The pictures of a list, each with what the page says about it alone: a colour is called what its
// own entry says, wherever the address and the name stand in it. Pure functions; any thread.
#pragma once

#include <memory>
#include <set>
#include <vector>

#include "toolkit/text.h"

namespace vantorel {

struct ListedTag {
  Text tag;
  Text before;    // the markup between the one in front and this one
  Text entry;     // the markup around it in which no other one stands, the tag among it
  size_t at = 0;  // of the tag in its entry
  Text around;    // the start tags of the <li>, <a> … that it shares with others, innermost first
  std::shared_ptr<const std::set<Text>> list;  // the entries of its list, its own among them

  // The first of these attributes, nearest to the tag; else the words that the user reads beside
  // it; else any "title" or "alt". What all entries of the list say, as the product's title, is no
  // name; a price or "已选中" is one only where nothing else is left.
  Text NameIn(std::initializer_list<TextView> attributes) const;
};
// The start tags with that mark. What stands in scripts, styles and comments is none.
std::vector<ListedTag> TagsWith(TextView html, TextView mark);

}  // namespace vantorel
