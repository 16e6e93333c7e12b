/*
 * Composes the calls that run in a page and turns their JSON replies into structs. CallOfScript
 * wraps helpers and script in a function that is called at once, so their declarations stay out of
 * the page's global names and the result of `run` becomes that of the whole. PartIn and ListIn
 * parse what comes back, and both leave the members they share to ActivityIn.
 */
#include "platform/browser/page_scripts.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>

#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

using namespace Qt::StringLiterals;

int NumberIn(const Json& look, TextView name) {
  return static_cast<int>(IntegerOf(look[name].text()));
}

PageActivity ActivityIn(const Json& look) {
  PageActivity activity{.isBusy = look["isBusy"].text() == "1",
                        .mayDraw = look["mayDraw"].text() == "1",
                        .lostData = look["lostData"].texts(),
                        .frameOnTop = look["frameOnTop"].text(),
                        .wordsOnTop = look["wordsOnTop"].text()};
  for (const Json& request : look["requests"].items()) {
    // The number is the place in the enum, so 1 is kCame; reordering AskedByPage::State would
    // change the meaning of replies.
    const auto state = static_cast<AskedByPage::State>(NumberIn(request, "state"));
    activity.requests.push_back({.number = NumberIn(request, "number"),
                                 .kind = request["kind"].text(),
                                 .isOwn = request["isOwn"].text() == "1",
                                 .state = state});
  }
  return activity;
}

}  // namespace

// A file that can't be opened gives an empty text and no error here; it shows only when the page
// runs a call that lacks those functions.
QString PageScript(const QString& name) {
  QFile file(u":/"_s + name + u".js"_s);
  return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
}

QString CallOfScript(const QString& name, const QStringList& texts, const QStringList& helpers) {
  QString functions;
  for (const QString& helper : helpers) functions += PageScript(helper);
  // A JSON array is a JavaScript array as well, with quotes and backslashes in the texts escaped.
  // Two texts "to" and "a" become run(...["to","a"]), that is, two arguments.
  const QByteArray arguments =
      QJsonDocument(QJsonArray::fromStringList(texts)).toJson(QJsonDocument::Compact);
  return u"(() => {"_s + functions + PageScript(name) + u"return run(..."_s +
         QString::fromUtf8(arguments) + u"); })()"_s;
}

PartOfPage PartIn(const Text& reply) {
  const Json part = Json::OfReply(reply);
  PartOfPage result{ActivityIn(part)};
  result.html = QuotesAsSitesWriteThem(part["html"].text());
  result.inView = part["inView"].text();
  result.goesOn = part["goesOn"].text() == "1";
  result.picturesLoading = part["picturesLoading"].text() == "1";
  result.widestPicture = NumberIn(part, "widestPicture");
  return result;
}

ListOnPage ListIn(const Text& reply) {
  const Json list = Json::OfReply(reply);
  const Text next = list["next"].text();
  ListOnPage result{ActivityIn(list)};
  // An empty "next" means that there was no list reply. Any other word that is neither "on" nor
  // "off" still counts as a reply, with kNone.
  result.isThere = !next.empty();
  result.entries = list["entries"].texts();
  result.first = NumberIn(list, "first");
  result.count = NumberIn(list, "count");
  result.next = next == "on"    ? ListOnPage::kOn
                : next == "off" ? ListOnPage::kOff
                                : ListOnPage::kNone;
  result.goesOn = list["goesOn"].text() == "1";
  return result;
}

}  // namespace vantorel
