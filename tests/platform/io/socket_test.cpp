/*
 * Lets TcpSocket and TcpListener talk over loopback in one process. Connecting and sending report
 * through a callback; receive() and accept() block until something comes or the socket is closed,
 * and then return 0 or null. The tests check the order of the data, what a close does to both
 * sides and to waiting threads, and how errors are reported. Port 0 lets the system choose a free
 * port.
 */
#include "platform/io/socket.h"

#include <gtest/gtest.h>

#include <atomic>
#include <future>

#include "platform/io/thread.h"

using namespace platform;

namespace {

SocketError connect(TcpSocket& socket, const std::string& host, int port) {
  // The callback has to come exactly once: without it get() waits forever, and a second
  // set_value() would throw.
  std::promise<SocketError> result;
  socket.connect(host, port, [&](SocketError error) { result.set_value(error); });
  return result.get_future().get();
}

TEST(Socket, SendsInOrderAndReportsTheEnd) {
  for (const char* address : {"127.0.0.1", "::1"}) {
    TcpListener listener(0, address);
    TcpSocket client;
    ASSERT_EQ(connect(client, address, listener.port()), SocketError::Success);
    const auto server = listener.accept();
    EXPECT_EQ(server->peerAddress(), address);
    EXPECT_TRUE(client.connected());

    // Far more than the system buffers: send() returns all the same, and everything arrives in order.
    std::atomic<int> sent = 0;
    // 100 pieces of 100,000 bytes, each filled with its own number, so a swapped piece shows.
    for (int i = 0; i < 100; ++i)
      client.send(Bytes(100'000, uint8_t(i)), [&](SocketError e) { sent += toText(e) == "Success"; });
    Bytes frame(100'000);
    for (int i = 0; i < 100; ++i) {
      ASSERT_TRUE(server->receiveAll(frame.data(), frame.size()));
      ASSERT_EQ(frame, Bytes(100'000, uint8_t(i)));
    }
    server->send(Bytes(3, 7));
    while (client.available() < 3 || sent < 100) sleepFor(0.001);
    // What arrived before the close can still be read; the 0 after it marks the end.
    server->close();
    EXPECT_EQ(client.receive(frame.data(), frame.size()), 3u);
    EXPECT_EQ(client.receive(frame.data(), frame.size()), 0u);
    EXPECT_FALSE(client.connected());
  }
}

// Also while the other side still talks.
TEST(Socket, WhatWasSentBeforeTheCloseArrives) {
  TcpListener listener(0);
  for (const size_t size : {10u, 5'000'000u}) {
    TcpSocket client;
    ASSERT_EQ(connect(client, "127.0.0.1", listener.port()), SocketError::Success);
    const auto server = listener.accept();
    client.send(Bytes(size, 7));
    client.close();
    EXPECT_FALSE(client.connected());
    // Bytes that arrive at a closed socket can make TCP reset the connection, which would cost the
    // server what it has not read yet.
    server->send(Bytes(10, 1));
    Bytes all(size);
    EXPECT_TRUE(server->receiveAll(all.data(), size));
    EXPECT_EQ(all, Bytes(size, 7));
  }
}

TEST(Socket, CloseWakesTheReceiver) {
  TcpListener listener(0);
  TcpSocket client;
  ASSERT_EQ(connect(client, "localhost", listener.port()), SocketError::Success);
  const auto server = listener.accept();
  std::atomic<int> ended = 0;
  const auto receives = [&](TcpSocket* socket) {
    return Thread("receiver", [&ended, socket] {
      char byte;
      ended += socket->receive(&byte, 1) == 0;
    });
  };
  {
    Thread closed = receives(&client);
    sleepFor(0.05);
    client.close();
    closed.join();
    EXPECT_EQ(ended, 1);
  }
  TcpSocket second;
  ASSERT_EQ(connect(second, "127.0.0.1", listener.port()), SocketError::Success);
  {
    const Thread stopped = receives(&second);  // its end closes the socket
    sleepFor(0.05);
  }
  EXPECT_EQ(ended, 2);
  EXPECT_FALSE(second.connected());

  std::atomic<bool> none = false;
  // The connection of second is still waiting, so the first accept() returns it; the next one
  // blocks until close() and gives null.
  Thread accepts("accepts", [&] { none = listener.accept() && !listener.accept(); });
  sleepFor(0.05);
  listener.close();
  accepts.join();
  EXPECT_TRUE(none);
}

TEST(Socket, TheReportOfASendMayBeItsLastOwner) {
  TcpListener listener(0);
  const auto gone = std::make_shared<WaitEvent>(), letGo = std::make_shared<WaitEvent>();
  std::shared_ptr<TcpSocket> client(new TcpSocket(), [gone](TcpSocket* socket) {
    delete socket;
    gone->set();
  });
  ASSERT_EQ(connect(*client, "127.0.0.1", listener.port()), SocketError::Success);
  // The callback holds the last reference once client is cleared, so the socket is deleted from
  // inside its own report. A destructor that waited for that report to end would hang, and gone
  // would not be set in time.
  client->send(Bytes(3, 7), [client, letGo](SocketError) { letGo->wait(); });
  client = nullptr;
  letGo->set();
  EXPECT_TRUE(gone->wait(10));
}

TEST(Socket, ErrorsHaveNumbersAndNames) {
  int port;
  {
    TcpListener listener(0);
    port = listener.port();
    EXPECT_THROW(TcpListener(port, "not an address"), SocketFailure);
    // Braces, because TcpListener(port) as a statement would declare a variable named port.
    EXPECT_THROW(TcpListener{port}, SocketFailure);
  }
  TcpSocket refused;
  const SocketError error = connect(refused, "127.0.0.1", port);
  // 10061 is the Winsock number for a refused connection, where Linux has 111.
  EXPECT_EQ(int(error), 10061);
  EXPECT_EQ(toText(error), "ConnectionRefused");
  EXPECT_FALSE(refused.connected());
  TcpSocket unknown;
  EXPECT_NE(connect(unknown, "no.such.host.invalid", port), SocketError::Success);
  EXPECT_TRUE(isIpAddress("::1"));
  EXPECT_FALSE(isIpAddress("1.2.3"));
  EXPECT_TRUE(isIpAddress(ownAddress()));
}

}  // namespace
