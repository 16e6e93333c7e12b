// The data that pages and interfaces hold as JSON, or as the object literals of their scripts:
// keys without quotes, single quotes, comments and a comma before the closing bracket are taken.
//
// Nothing here throws. What is missing or can't be read is an empty value, and so is all that is
// asked of an empty value, so a path needs no checks on its way:
//   for (const Json& value : Json::Behind(page, "\"skuProps\"")[0]["value"].items())
//     names.push_back(value["name"].text());
// Values never change, are cheap to copy and keep alive what they are part of. For any thread.
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "toolkit/text.h"

namespace vantorel {

// Takes white space and comments off the front of a script.
void SkipWhiteSpace(TextView& text);

class Json {
 public:
  Json() = default;

  // The one value that begins at `from`, white space aside. What follows it doesn't matter.
  static Json Parse(TextView text, size_t from = 0);
  // The value behind the marker, and behind a ":", "=" or "(" that follows it: the marker may be
  // "\"images\"" or "window.data". Where the marker stands several times, the first one with a
  // value behind it counts; null, "", [] and {} are none.
  static Json Behind(TextView text, TextView marker);
  // All of those values, in the order of the text.
  static std::vector<Json> AllBehind(TextView text, TextView marker);
  // The first object or list of an interface's reply, be it bare or wrapped as "name({…})".
  static Json OfReply(TextView reply);
  // The objects that a page's scripts and attributes hold, and none that stands inside another.
  static std::vector<Json> ObjectsOn(TextView page);

  // False for what is missing and for null.
  explicit operator bool() const { return node_ != nullptr; }
  bool IsList() const;
  bool IsObject() const;

  Json operator[](TextView key) const;
  Json operator[](size_t index) const;
  // Keys and list positions with dots between them: "item.videos.0.url".
  Json At(TextView path) const;
  // The first value with that key at any depth, in the order of the text; null, "", [] and {}
  // are passed over.
  Json Find(TextView key) const;
  // The objects with that key at any depth, in the order of the text, but none that stands inside
  // another of them: the entries of a list, wherever an interface keeps it.
  std::vector<Json> ObjectsWith(TextView key) const;

  // A string without its escapes; a number, true or false as it was written, so "19.90" and ids
  // of any length stay whole. Empty for lists and objects.
  Text text() const;
  // The elements of a list or the values of an object, in the order of the text.
  std::vector<Json> items() const;
  // The keys of an object with their values, in the order of the text.
  std::vector<std::pair<Text, Json>> members() const;
  // The text() of each of the items(), or of what is At() that path in each; none that is empty.
  std::vector<Text> texts(TextView path = {}) const;

 private:
  friend struct JsonNodes;
  std::shared_ptr<const void> node_;  // a node of the tree in json.cpp
};

}  // namespace vantorel
