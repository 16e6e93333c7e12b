// The settings file: an INI file in GBK that only the user can read. What is written stands in
// it at once; every read sees the file as it stands. Any thread.
#pragma once

#include <vector>

#include "platform/shared.h"

namespace vantorel {

// "dorv_set.ini" in the settings folder; set at start-up before anything reads a setting.
inline SharedText g_settingsPath;

// Empty default: the default of a missing key.
Text ReadSetting(TextView file, TextView section, TextView key, TextView missing = {});
struct SettingValue {
  Text key, value;
  friend bool operator==(const SettingValue&, const SettingValue&) = default;
};
// For windows that show settings: what the user has changed since it opened. The rest may have been
// changed elsewhere meanwhile.
std::vector<SettingValue> ChangedSince(const std::vector<SettingValue>& opened,
                                       std::vector<SettingValue> now);
// All of them or, when the file can't be written, none.
bool WriteSettings(TextView file, TextView section, const std::vector<SettingValue>& values);
inline bool WriteSetting(TextView file, TextView section, TextView key, TextView value) {
  return WriteSettings(file, section, {{Text(key), Text(value)}});
}

// The same for the settings file.
inline Text Setting(TextView section, TextView key, TextView missing = {}) {
  return ReadSetting(g_settingsPath.get(), section, key, missing);
}
inline bool StoreSetting(TextView section, TextView key, TextView value) {
  return WriteSetting(g_settingsPath.get(), section, key, value);
}
inline bool StoreSettings(TextView section, const std::vector<SettingValue>& values) {
  return WriteSettings(g_settingsPath.get(), section, values);
}
// Switches are stored as "是" and "否".
inline bool SettingIsOn(TextView section, TextView key, TextView missing = {}) {
  return Setting(section, key, missing) == "是";
}
inline Text OnOff(bool on) { return on ? "是" : "否"; }

}  // namespace vantorel
