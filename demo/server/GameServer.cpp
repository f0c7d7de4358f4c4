/*
 * Speaks a framed binary protocol with the demo's clients and lets them meet in one valley. One
 * thread accepts connections, one lets the valley's time pass, and each connection has its own,
 * which runs serve(): first a hello with the layout, then answer() for each message, at last the
 * news that he has left. They share players, valley, layout and greeting under a single mutex. It
 * is also held for each send, so two threads can't mix their bytes on one connection.
 */
#include "demo/server/GameServer.h"

#include <chrono>

#include "net/PoolFirstTypeCC.h"
#include "platform/base/log.h"
#include "platform/base/pack.h"

using namespace client;

namespace {

constexpr int32_t kLongestMessage = 64 * 1024;
constexpr int16_t kVoice = -2113;
constexpr int32_t kGold = 1, kThings = 2;  // what a bag is told by

KerrowStreamQuick message() { return KerrowStreamQuick(false, true); }

// An empty list ends after its count: neither the mark nor the kind follows.
void writeListHead(KerrowStreamQuick& to, int32_t count, int16_t kind) {
  to.WriteShort(SerializerType::ArrayList_JAVA);
  to.WriteInt(count);
  if (count == 0) return;
  to.WriteByte(1);  // all items are of one kind
  to.WriteShort(kind);
}

void writeMapHead(KerrowStreamQuick& to, int32_t count, int16_t keys, int16_t values) {
  to.WriteShort(SerializerType::HashMap_JAVA);
  to.WriteInt(count);
  if (count == 0) return;
  to.WriteByte(3);  // one kind of keys, one of values
  to.WriteShort(keys);
  to.WriteShort(values);
}

// The order is that of 2006 in layout(), with the point's y as the `z` there. `round` must not be
// empty, since front() doesn't check.
void writeFigure(KerrowStreamQuick& to, const Valley::Figure& figure) {
  to.WriteInt(figure.id);
  to.WriteInt(figure.kind);
  to.WriteBigString(figure.name);
  to.WriteFloat(figure.round.front().x);
  to.WriteFloat(figure.round.front().y);
  to.WriteInt(figure.life);
  to.WriteBigString(figure.wears);
}

int64_t now() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

}  // namespace

// The types of fields: -6 a whole number, -7 a long one, -8 a float, -18 a text; -11 a list of `vt`, and -12 a map from
// `kt` to `vt`. A message is written in the same order.
std::string GameServer::layout() {
  return R"([
    {"mid":2001,"attr":[{"name":"playerId","type":-7},{"name":"name","type":-18},
                        {"name":"bag","type":-12,"kt":-6,"vt":-6}]},
    {"mid":2002,"attr":[{"name":"from","type":-18},{"name":"text","type":-18}]},
    {"mid":2003,"attr":[{"name":"time","type":-7}]},
    {"mid":2004,"attr":[{"name":"from","type":-18},{"name":"text","type":-18},{"name":"gold","type":-6}]},
    {"mid":2005,"attr":[{"name":"from","type":-18},{"name":"seconds","type":-6},{"name":"url","type":-18},
                        {"name":"text","type":-18}]},
    {"mid":2006,"attr":[{"name":"id","type":-6},{"name":"kind","type":-6},{"name":"name","type":-18},
                        {"name":"x","type":-8},{"name":"z","type":-8},{"name":"life","type":-6},
                        {"name":"wears","type":-18}]},
    {"mid":2007,"attr":[{"name":"by","type":-6},{"name":"id","type":-6},{"name":"damage","type":-6},
                        {"name":"life","type":-6}]},
    {"mid":2008,"attr":[{"name":"id","type":-6}]},
    {"mid":2009,"attr":[{"name":"figures","type":-11,"vt":2006}]}
  ])";
}

// The length counts what follows it: one byte for the zero in its short form, two for the id, then
// the fields. Fields of 10 bytes give 13. serve() takes incoming messages apart in the same way.
Bytes GameServer::frame(int16_t id, const KerrowStreamQuick& fields) {
  KerrowStreamQuick out = message();
  out.WriteInt(fields.Length() + 3);
  out.WriteInt(0);
  out.WriteShort(id);
  out.WriteStream(fields);
  return out.ToByteArray();
}

Bytes GameServer::letters() {
  Bytes file;
  for (const auto& [from, text, gold] :
       {std::tuple{"Mira", "Welcome to the valley.", 50}, std::tuple{"The smith", "Your sword is sharp again.", 0}}) {
    KerrowStreamQuick letter = message();
    letter.WriteBigString(from);
    letter.WriteBigString(text);
    letter.WriteInt(gold);
    const Bytes one = frame(2004, letter);
    file.insert(file.end(), one.begin(), one.end());
  }
  return file;
}

GameServer::GameServer(int port)
    : listener_(port), accepter_("accept", [this] { accept(); }), clock_("valley", [this] { passTime(); }) {}

// Closing the listener ends accept(), and the join makes sure that no player is added after
// disconnect() has closed the others. The threads are declared last in the class, so they are
// destroyed before the mutex, players and valley they use.
GameServer::~GameServer() {
  listener_.close();
  accepter_.join();
  disconnect();
}

// Both change under one lock, so serve() can't send a version with another's layout. Those already
// connected aren't told.
void GameServer::setLayout(std::string version, std::string json) {
  const std::lock_guard hold(mutex_);
  version_ = std::move(version);
  layout_ = std::move(json);
}

void GameServer::setGreeting(std::string from, std::string text) {
  const std::lock_guard hold(mutex_);
  greeter_ = std::move(from);
  greeting_ = std::move(text);
}

void GameServer::accept() {
  while (const Connection connection = listener_.accept()) {
    const std::lock_guard hold(mutex_);
    // The entry must be there before the thread starts, because answer() looks it up with at().
    // Ids begin at 1, which keeps them apart from the valley's own, below 0, and from the 0 with
    // which tellValley() leaves out nobody.
    players_[connection].id = ++lastPlayer_;
    std::erase_if(threads_, [](const Thread& thread) { return !thread.alive(); });
    threads_.emplace_back("player", [this, connection] { serve(connection); });
  }
}

// It stands still while nobody looks.
void GameServer::passTime() {
  for (sleepFor(1); !stopRequested(); sleepFor(1)) {
    const std::lock_guard hold(mutex_);
    if (std::ranges::none_of(players_, [](const auto& one) { return one.second.isInValley; })) continue;
    for (const Valley::Figure& figure : valley_.passSecond()) tellValley(figure);
  }
}

void GameServer::serve(const Connection& connection) {
  {
    const std::lock_guard hold(mutex_);
    KerrowStreamQuick hello = message();
    hello.WriteBigString(version_);
    const Bytes packed = deflate(layout_, Packing::Gzip);
    hello.WriteInt(int32_t(packed.size()));
    hello.WriteBytes(packed);
    connection->send(frame(-1135, hello));
  }
  try {
    for (;;) {
      // The length byte by byte, because a short message may be all that comes.
      Bytes head;
      // A byte of 0x80 or more says that another follows; five are enough for 32 bits at seven
      // each. If the first can't be received, the 0 just pushed stays, gives length 0 and ends the
      // loop below.
      do head.push_back(0);
      while (connection->receiveAll(&head.back(), 1) && head.back() >= 0x80 && head.size() < 5);
      const uint8_t* at = head.data();
      const int32_t length = ByteUtil::ReadIntCompress(at, at + head.size());
      // Checked before the buffer is made, as a negative length would become a huge size. Below 3
      // there is no room for the number and the id read next.
      if (length < 3 || length > kLongestMessage) break;
      Bytes body;
      body.resize(size_t(length));
      if (!connection->receiveAll(body.data(), body.size())) break;
      KerrowStreamQuick fields(std::move(body), length, false, true);
      fields.ReadInt();
      const int16_t id = fields.ReadShort();
      answer(connection, id, fields);
    }
  } catch (const std::exception& e) {
    logInfo(std::string("a player has left: ") + e.what());
  }
  connection->close();
  const std::lock_guard hold(mutex_);
  // He is taken out first, so the 2008 goes only to those who stay. If he never walked, he isn't
  // in the valley and nobody is told.
  const int32_t player = players_.extract(connection).mapped().id;
  if (!valley_.leave(player)) return;
  KerrowStreamQuick gone = message();
  gone.WriteInt(player);
  tellValley(2008, gone);
}

void GameServer::logIn(const Connection& connection, std::string account) {
  Player& player = players_.at(connection);
  player.account = std::move(account);
  KerrowStreamQuick out = message();
  // Player 1 is told 7696581394433, which needs more than 32 bits. In 2006, 2007 and 2008 he goes
  // by the small id.
  out.WriteLong((int64_t(7) << 40) + player.id);
  out.WriteBigString(player.account);
  writeMapHead(out, 2, SerializerType::INT, SerializerType::INT);
  for (const int32_t number : {kGold, 120, kThings, 24}) out.WriteInt(number);
  connection->send(frame(2001, out));

  if (greeting_.empty()) return;
  KerrowStreamQuick greeting = message();
  greeting.WriteBigString(greeter_);
  greeting.WriteBigString(greeting_);
  connection->send(frame(2002, greeting));
}

// The mutex is held to the end, so send(), sendRaw() and disconnect(), which lock it themselves,
// can't be called from here.
void GameServer::answer(const Connection& connection, int16_t id, KerrowStreamQuick& fields) {
  const std::lock_guard hold(mutex_);
  Player& player = players_.at(connection);
  KerrowStreamQuick out = message();
  if (id == 1001) {
    logIn(connection, fields.ReadBigString().value_or(""));
  } else if (id == 1002 || id == kVoice) {
    out.WriteBigString(player.account);
    if (id == kVoice) {
      fields.ReadInt();  // there is one channel
      out.WriteInt(fields.ReadInt());
      out.WriteBigString(fields.ReadBigString().value_or(""));
    }
    out.WriteBigString(fields.ReadBigString().value_or(""));
    for (const auto& [line, listener] : players_) line->send(frame(id == kVoice ? 2005 : 2002, out));
  } else if (id == 1003) {
    out.WriteLong(now());
    connection->send(frame(2003, out));
  } else if (id == 1004) {
    // Braces make the reads run from left to right, x before z; in parentheses their order
    // wouldn't be certain.
    const Vec2 to{fields.ReadFloat(), fields.ReadFloat()};
    tellValley(valley_.walk(player.id, player.account, to));
    if (!std::exchange(player.isInValley, true)) {
      // walk() has put him in already, so the count is one less and the loop skips him too. The
      // valley's six and one player give 7 - 1 = 6.
      writeListHead(out, int32_t(valley_.figures().size()) - 1, 2006);
      for (const auto& [one, figure] : valley_.figures())
        if (one != player.id) writeFigure(out, figure);
      connection->send(frame(2009, out));
    }
  } else if (id == 1005) {
    const int32_t target = fields.ReadInt();
    const auto blow = valley_.strike(target);
    if (!blow) return;
    for (const int32_t number : {player.id, target, blow->damage, blow->life}) out.WriteInt(number);
    tellValley(2007, out);
  } else if (id == 1006) {
    // serve() then can't receive any more, and takes him out of the players and the valley.
    connection->close();
  } else if (id == 1007) {
    if (const auto* figure = valley_.dress(player.id, fields.ReadBigString().value_or(""))) tellValley(*figure);
  }
}

void GameServer::tellValley(int16_t id, const KerrowStreamQuick& fields, int32_t butPlayer) {
  for (const auto& [connection, player] : players_)
    if (player.isInValley && player.id != butPlayer) connection->send(frame(id, fields));
}

// A player isn't told of his own figure, whose id is his. A villager's or wolf's id is below 0 and
// leaves nobody out.
void GameServer::tellValley(const Valley::Figure& figure) {
  KerrowStreamQuick out = message();
  writeFigure(out, figure);
  tellValley(2006, out, figure.id);
}

void GameServer::send(int16_t id, const KerrowStreamQuick& fields) { sendRaw(frame(id, fields)); }

void GameServer::sendRaw(const Bytes& bytes) {
  const std::lock_guard hold(mutex_);
  for (const auto& [connection, player] : players_) connection->send(bytes);
}

// The entries stay: each serve() takes out its own, and would find none if they were erased here.
void GameServer::disconnect() {
  const std::lock_guard hold(mutex_);
  for (const auto& [connection, player] : players_) connection->close();
}
