// Names of files and folders made of titles. Pure functions for any thread.
#pragma once

#include <vector>

#include "toolkit/text.h"

namespace vantorel {

// A product's title (or what the user typed) as a name of at most 35 Chinese characters or 70
// letters: entities become characters, what shops add to their titles goes, and so does what a name
// can't hold. Empty when nothing else was there.
Text CleanTitleForFileName(TextView title);
// "12_春装". One that is empty, as the name of a shop that nobody knows, leaves no "_" behind.
Text JoinNames(std::vector<Text> names);
// That of a 1688 shop, from the title of one of its pages: "红星服饰的相册图片_阿里巴巴旺铺".
Text ShopNameOn1688(TextView title);
// Without / \ * ? : < > | " and tabs; nothing else changes.
Text RemoveIllegalFileChars(TextView name);
// A name that Windows keeps for a device, as "CON" and "nul.txt".
bool IsDeviceName(TextView name);

}  // namespace vantorel
