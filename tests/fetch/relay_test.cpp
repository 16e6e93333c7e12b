#include "fetch/relay.h"

#include <gmock/gmock.h>

#include <QTcpServer>
#include <QTcpSocket>

#include "platform/worker.h"
#include "tests/support/batch/made_up_web.h"
#include "tests/support/ui.h"

namespace vantorel {
namespace {

// The service's port is fixed; an address of its own keeps tests that run at once apart.
class Relay : public testing::Test {
 protected:
  Relay() {
    const Text name =
        "127." + NumberText(getpid() % 250 + 1) + "." + NumberText(getpid() / 250 % 250) + ".9";
    UseRelay(name, "c1");
    const QHostAddress host(QString::fromStdString(name));
    EXPECT_TRUE(service_.listen(host, RELAY_PORT));
    web_.On("http://" + name + "/talbrunoke/c1.txt", PageReply("the page"));
  }
  ~Relay() override { UseRelay({}, {}); }

  std::string TakeMessage() {
    if (!service_.waitForNewConnection(10'000)) return "nobody came";
    QTcpSocket* const line = service_.nextPendingConnection();
    while (line->waitForReadyRead(10'000)) {
    }
    return line->readAll().toStdString();
  }

  MadeUpWeb web_;
  QTcpServer service_;
};

TEST_F(Relay, AsksForAPageAndFetchesIt) {
  Text page;
  const Worker worker =
      Worker::Start([&] { page = FetchThroughRelay("http://shop.com/goods?id=1"); });
  EXPECT_EQ(TakeMessage(), "c1|||http://shop.com/goods?id=1");
  EXPECT_TRUE(worker.WaitForEnd(std::chrono::seconds(10)));
  EXPECT_EQ(page, "the page");
}

TEST_F(Relay, EndsWithItsJobOrWithoutAService) {
  Text page = "unchanged";
  std::stop_source stop;
  const Worker worker = Worker::Start([&] {
    const WindsDownWith wish(stop.get_token());
    page = FetchThroughRelay("http://shop.com/");
  });
  TakeMessage();
  stop.request_stop();
  EXPECT_TRUE(worker.WaitForEnd(std::chrono::seconds(2)));
  EXPECT_EQ(page, "");
  service_.close();
  EXPECT_EQ(FetchThroughRelay("http://shop.com/"), "");
  EXPECT_THAT(web_.requests(), testing::IsEmpty());
}

}  // namespace
}  // namespace vantorel
