// ElementCombine: one play of an effect combine: a track for each enabled element, and the rules for its end. Made,
// updated and destroyed by ElementCombineSingleton.
#pragma once

#include <memory>
#include <vector>

#include "effects/combines/ElementCombineLocation.h"
#include "effects/records/ELEMENTCOMBINE_DATA.h"
#include "platform/base/log.h"

namespace client {

class ElementTrack;

class ElementCombine : public std::enable_shared_from_this<ElementCombine> {
 public:
  // Takes the request over.
  ElementCombine(uint32_t handle, ElementCombineLocation& request, std::shared_ptr<ELEMENTCOMBINE_DATA> record);
  ~ElementCombine();

  // Makes the tracks.
  void Start();
  // True once it has ended.
  bool UpdateElementCombine(float fTime, float fDTime);
  // Ends the tracks and gives the request back to its pool; out of one of its own callbacks, once that has returned.
  void Destroy(bool toTargetState);
  void SetVisible(bool visible);
  bool GetVisible() const { return m_visible; }

  uint32_t GetHandle() const { return m_uHandle; }
  ElementCombineLocation& GetLocation() const { return *m_Location; }
  const std::string& GetElementCombineName() const { return m_data->_strDesc; }
  int32_t GetWeight() const { return m_data->_creatNumWeight; }
  bool IsRepeat() const { return m_data->_bRepeat; }
  bool IsForeverAlive() const { return m_data->_bForeverAlive; }

  // --- For its tracks

  // The track of that element has ended, or may begin. True when there is none.
  bool IsEnd(int32_t selfIndex) const;
  bool IsBegin(int32_t selfIndex) const;
  // Tells the request of a hit and answers what that answers.
  bool OnItemElementPlayCom(int32_t selfIndex, eElementType type, eTrackCollideType collide);
  // Runs what may call the request back: the combine and its tracks stay until it has returned, even when a callback
  // deletes them. What it throws is logged.
  template <class F>
  void keepAliveDuring(F work) {
    const std::shared_ptr<ElementCombine> self = shared_from_this();
    ++m_busy;
    try {
      work();
    } catch (const std::exception& e) {
      logException("in the effect combine " + m_data->_strDesc, e);
    }
    if (--m_busy == 0 && m_state == State::Deleted) destroyNow();
  }

 private:
  enum class State { Playing, Ended, Deleted, Destroyed };

  void checkForeverAlive();
  void update(float fTime, float fDTime);
  void destroyNow();
  ElementTrack* trackOf(int32_t selfIndex) const;

  const uint32_t m_uHandle;
  const std::shared_ptr<ELEMENTCOMBINE_DATA> m_data;
  ElementCombineLocation* m_Location;  // until it is destroyed
  std::vector<std::unique_ptr<ElementTrack>> m_listElementTrack;
  State m_state = State::Playing;
  float m_fElspTime = 0;  // since it began, or began again
  int32_t m_busy = 0;
  bool m_visible = true, m_toTargetState = false;
  bool m_anyRan = false;  // a track was alive when it last began
};

}  // namespace client
