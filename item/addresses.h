// Cutting lists of picture addresses out of a page, and making addresses whole. Pure functions;
// any thread.
#pragma once

#include <vector>

#include "fetch/picture_saver.h"

namespace vantorel {

// The addresses in a block: behind each marker, up to the end marker, without blanks. Where the
// marker ends in "//" they begin with "http://".
std::vector<Text> Addresses(TextView block, TextView marker, TextView end = "\"");

std::vector<PictureToSave> UnnamedPictures(std::vector<Text> addresses);

// Every picture that a page, a style or a script names by a whole address, once each: one that
// begins where a value does, has a host, and ends where no address goes on.
std::vector<PictureToSave> PicturesOnPage(TextView page);

// Without backslashes and blanks at its ends, and with what it lacks in front: "http:" before
// "//", the base before a path ("/a.jpg" or "a.jpg" on "http://shop.com"). An empty address stays
// empty.
Text WholeAddress(TextView address, TextView base = {});

// What a browser asks for when the document at that address names it: "../a.jpg" in
// "http://shop.com/d/1/desc.htm" is "http://shop.com/d/a.jpg".
Text AddressFrom(TextView document, TextView address);

std::vector<Text> WholeAddresses(std::vector<Text> addresses, TextView base = {});
Text WithHttps(const Text& address);     // whatever scheme it has or lacks
Text WithHttp(const Text& address);      // likewise
Text WithoutQuery(const Text& address);  // made whole as well
// The whole address of "a.jpg" for "a.jpg_400x400.jpg".
Text FullSizeJpg(TextView address);

std::vector<Text> Distinct(std::vector<Text> addresses);                   // empty ones go too
std::vector<PictureToSave> Distinct(std::vector<PictureToSave> pictures);  // by address
std::vector<Text> Without(std::vector<Text> addresses, TextView word);
// The whole addresses without the parts that make thumbnails of them, in any letter case.
std::vector<Text> WithoutParts(std::vector<Text> addresses, std::initializer_list<TextView> parts);
// What `change` makes of each: Each(thumbnails, FullSize).
std::vector<Text> Each(std::vector<Text> addresses, const std::function<Text(const Text&)>& change);
std::vector<PictureToSave> Each(std::vector<PictureToSave> pictures,
                                const std::function<Text(const Text&)>& changeAddress);

// The last part of the address's path without its ending: "a" of "http://x.com/p/a.jpg?w=1".
Text StemOfAddress(TextView address);
Text StemWithoutSize(TextView address);  // and without "_800x800"

}  // namespace vantorel
