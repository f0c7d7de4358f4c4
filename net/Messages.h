// The messages that the program itself exchanges with the game server.
#pragma once

#include "net/CSMessage.h"

namespace client {

// The first message of every connection: the fields of all others.
struct SM_MessageVersion : CSMessage {
  static constexpr int16_t ID = -1135;
  std::string version;
  Bytes content;  // JSON, packed by gzip

  int16_t getId() const override { return ID; }
  void reading() override {
    read(version);
    readArray(content);
  }
};

// A recorded message of the player.
struct CM_ChatVoice : CSMessage {
  static constexpr int16_t ID = -2113;
  int32_t channelId = 0, recordTime = 0;
  std::string voiceUrl, voiceMsg;  // where the sound lies, and what was said
  int64_t recevierId = 0;
  int32_t trumptNum = 0;

  int16_t getId() const override { return ID; }
  void writing() override {
    each([](auto& field) { write(field); });
  }
  void reading() override {
    each([](auto& field) { read(field); });
  }

 private:
  template <class F>
  void each(F f) {
    f(channelId), f(recordTime), f(voiceUrl), f(voiceMsg), f(recevierId), f(trumptNum);
  }
};

struct CM_ForceTerminal : CSMessage {
  static constexpr int16_t ID = -1141;
  int32_t id = 0;

  int16_t getId() const override { return ID; }
  void writing() override { write(id); }
  void reading() override { read(id); }
};

}  // namespace client
