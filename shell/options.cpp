#include "shell/options.h"

#include <functional>
#include <vector>

#include "platform/disk.h"
#include "platform/settings.h"
#include "platform/system.h"
#include "toolkit/encoding.h"
#include "toolkit/names.h"

namespace vantorel {
namespace {

// Filled while the options of options.h are made, before main() begins.
std::vector<std::function<void()>>& Loaders() {
  static std::vector<std::function<void()>> loaders;
  return loaders;
}

}  // namespace

Option::Option(TextView key, TextView missing, Rule rule, TextView section)
    : SharedText(missing), section_(section), key_(key), missing_(missing), rule_(rule) {
  Loaders().push_back([this] { Load(); });
}

void Option::Load() { TakeOver(Setting(section_, key_, missing_)); }

void Option::TakeOver(Text value) {
  if (rule_ == kFolderName) value = CleanTitleForFileName(value);
  // An emptied box means the same as one that was never filled.
  if (value.empty() || (rule_ == kAboveZero && NumberOf(value) < 1)) value = missing_;
  *this = std::move(value);
}

bool Option::Store(TextView value) {
  TakeOver(value);  // holds for this run even where the file can't be written
  return StoreSetting(section_, key_, value);
}

NumberOption::NumberOption(TextView key, int missing)
    : Shared<int>(missing), key_(key), missing_(missing) {
  Loaders().push_back([this] { Load(); });
}

void NumberOption::Load() {
  *this = static_cast<int>(IntegerOf(Setting(kMainSection, key_, NumberText(missing_))));
}

Text ExcludeWordsFile() { return ProgramFolder() + "\\Exclude.txt"; }

void LoadAdvancedSettings() {
  for (const auto& load : Loaders()) load();
  g_reviewExcludeWords = TextOfUserFile(ReadFile(ExcludeWordsFile()));
}

}  // namespace vantorel
