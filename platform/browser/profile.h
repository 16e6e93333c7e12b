// What all pages of the embedded browser share. Window thread only.
#pragma once

#include <QWebEngineProfile>

namespace vantorel {

// Made with the first page; gone after the last one, when the program ends.
QWebEngineProfile* TheProfile();

}  // namespace vantorel
