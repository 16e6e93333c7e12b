// Addresses of whoever publishes this build. They are filled in here; empty means that there
// is none, and what needs it is then disabled or says so.
#pragma once

#include "toolkit/text.h"

namespace vantorel {

struct Maker {
  Text homePage;
  Text studioName;      // shown in the main window; opens the home page
  Text groupNames[2];   // customer groups as the main window names them
  Text groupPages[2];   // where one joins them
  Text trustGuides[4];  // how to trust the program: 360, 新毒霸, 电脑管家, Windows 10
  Text updateSite;      // newest version, change log and packages; without "/" at the end
  Text updateKey;       // public key (PEM) that fits the packages' signatures
  Text downloadSite;    // installer of 电脑管家; without "/" at the end
  Text installerChannel;
  Text relayHost;
  Text propertyCodes;  // knows Taobao's codes of item properties; an address without a query
};

// Read by every thread; only tests change it, before they start anything.
inline Maker g_maker;

}  // namespace vantorel
