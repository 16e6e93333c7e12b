#include "platform/tcp.h"

#include <gmock/gmock.h>

#include <QTcpServer>
#include <QTcpSocket>
#include <atomic>

#include "platform/worker.h"

namespace vantorel {
namespace {

using namespace std::chrono_literals;

TEST(Tcp, HandsAMessageOverAndClosesTheLine) {
  QTcpServer server;
  ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
  const int port = server.serverPort();
  EXPECT_TRUE(SendTcp("127.0.0.1", port, BytesOfText("客户|||http://shop.example/")));
  ASSERT_TRUE(server.waitForNewConnection(10'000));
  QTcpSocket* const line = server.nextPendingConnection();
  while (line->waitForReadyRead(10'000)) {
  }
  EXPECT_EQ(line->readAll().toStdString(), "客户|||http://shop.example/");
  EXPECT_EQ(line->state(), QAbstractSocket::UnconnectedState);

  server.close();
  EXPECT_FALSE(SendTcp("127.0.0.1", port, BytesOfText("anybody there?")));
}

TEST(Tcp, GoesThroughTheProxyWhereThatIsTheWayOut) {
  QTcpServer proxy;
  ASSERT_TRUE(proxy.listen(QHostAddress::LocalHost));
  setenv("all_proxy", ("127.0.0.1:" + NumberText(proxy.serverPort())).c_str(), 1);
  std::atomic<bool> sent = false;
  const Worker worker =
      Worker::Start([&] { sent = SendTcp("relay.example", 6000, BytesOfText("hello")); });
  ASSERT_TRUE(proxy.waitForNewConnection(10'000));
  QTcpSocket* const line = proxy.nextPendingConnection();
  QByteArray asked;
  while (!asked.contains("\r\n\r\n") && line->waitForReadyRead(10'000)) asked += line->readAll();
  EXPECT_TRUE(asked.startsWith("CONNECT relay.example:6000 ")) << asked.toStdString();
  line->write("HTTP/1.1 200 OK\r\n\r\n");
  while (line->waitForReadyRead(10'000)) {
  }
  EXPECT_EQ(line->readAll().toStdString(), "hello");
  EXPECT_TRUE(worker.WaitForEnd(10s) && sent);
}

}  // namespace
}  // namespace vantorel
