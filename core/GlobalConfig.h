// GlobalConfig: the engine's switches, with the values that they have before the start-up steps change them.
#pragma once

#include <cstdint>

namespace client {

struct GlobalConfig {
  // Tables
  static inline int32_t s_nEngineVersion = 2;      // of the table forms; from 2 on table packs share their texts
  static inline bool s_bOpenFastCsvRead = false;   // tables read their cells straight from the stream
  static inline bool s_CsvDataLoadAndInit = true;  // tables given as text build their records at once
  static inline bool s_CsvDataLoadByMainThread = false;

  // Development mode: resources come from the editor's asset folder.
  static bool UseDevelop() { return s_UseDevelop; }
  static void setUseDevelop(bool on) { s_UseDevelop = on; }

 private:
  static inline bool s_UseDevelop = true;
};

}  // namespace client
