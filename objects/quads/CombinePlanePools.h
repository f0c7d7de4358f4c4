// The records of quads that are drawn together, and the pools that give each an id for as long as it lives.
//
//   const int32_t id = pool.CreateCombineBase();
//   pool.SetVertex(id, {x, y, width, height});
//   pool.RemoveObject(id);
#pragma once

#include <cstdint>
#include <deque>
#include <unordered_map>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

struct CombinePlaneInfo {
  Vec4 vertex{0}, uv{0};  // each a place and a size
  Vec4 color{1};

  void SetVertex(Vec4 value) { vertex = value; }
  void SetOffsetXY(Vec2 place) { vertex = {place, vertex.z, vertex.w}; }
  void SetScaleXY(Vec2 size) { vertex = {vertex.x, vertex.y, size}; }
  void SetUV(Vec4 value) { uv = value; }
  void SetRGBA(Vec4 value) { color = value; }
};

// Whoever has records by id. The setters are false, with a warning, for an id that isn't in use.
class CombinePlaneInfoBasePool {
 public:
  static constexpr int32_t S_MAX_ID_LIMIT = 100'000'000;
  virtual ~CombinePlaneInfoBasePool() = default;

  virtual int32_t CreateCombineBase() = 0;
  virtual bool RemoveObject(int32_t id) = 0;
  // nullptr for an id that isn't in use. It is good until the next quad is made.
  virtual CombinePlaneInfo* GetDataById(int32_t id) = 0;
  // How many are drawn.
  virtual int32_t GetRenderCount() const = 0;
  // All would be drawn, also with so many more.
  virtual bool HasRoomFor(size_t more) const { return true; }

  bool ResetObjectByID(int32_t id);
  bool SetVertex(int32_t id, Vec4 vertex);
  bool SetOffsetXY(int32_t id, Vec2 place);
  bool SetScaleXY(int32_t id, Vec2 size);
  bool SetUV(int32_t id, Vec4 uv);
  bool SetRGBA(int32_t id, Vec4 color);

 protected:
  CombinePlaneInfo* find(int32_t id, const char* complaint);
};

// Any number of quads, in the order in which they were made.
class CombinePlaneInfoFreePool final : public CombinePlaneInfoBasePool {
 public:
  int32_t CreateCombineBase() override;
  // True also for an id that isn't in use.
  bool RemoveObject(int32_t id) override;
  CombinePlaneInfo* GetDataById(int32_t id) override;
  int32_t GetRenderCount() const override { return int32_t(m_vData.size()); }
  const std::vector<const CombinePlaneInfo*>& GetList() const { return m_vData; }

 private:
  using Records = std::unordered_map<int32_t, CombinePlaneInfo>;
  int32_t m_iMaxId = 0;
  Records m_dAllData;
  std::vector<Records::node_type> m_vfreeData;
  std::vector<const CombinePlaneInfo*> m_vData;
};

// Only so many quads are drawn. The others wait for a slot in a row, and keep their ids when they get one. Who comes
// anew takes the place in the row that was left last, else a new one at its end.
class CombinePlaneInfoLimitPool final : public CombinePlaneInfoBasePool {
 public:
  explicit CombinePlaneInfoLimitPool(int32_t slots);

  // The id that was freed last, else a new one, from 0.
  int32_t CreateCombineBase() override;
  bool RemoveObject(int32_t id) override;
  CombinePlaneInfo* GetDataById(int32_t id) override;
  int32_t GetRenderCount() const override { return int32_t(m_vData.size() - m_vWait.size()); }
  bool HasRoomFor(size_t more) const override {
    return m_dAllData.size() - m_vWaitId.size() + more <= m_vData.size();
  }
  // What a slot draws: a quad of no size when it is free.
  CombinePlaneInfo InSlot(int32_t slot) const;

 private:
  static constexpr int32_t kFree = -2, kWaiting = -1;
  struct Entry {
    int32_t slot = kFree;
    CombinePlaneInfo info;
  };
  void place(int32_t id, int32_t slot);

  std::vector<Entry> m_dAllData;               // by id
  std::vector<int32_t> m_vData;                // each slot's id
  std::vector<int32_t> m_vWaitId;              // free ids
  std::deque<int32_t> m_vWait;                 // free slots
  std::vector<int32_t> m_vOutUse, m_vOutWait;  // the row's ids; its free places
};

}  // namespace client
