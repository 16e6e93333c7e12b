#include "platform/tcp.h"

#include <gmock/gmock.h>

#include <QTcpServer>
#include <QTcpSocket>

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

}  // namespace
}  // namespace vantorel
