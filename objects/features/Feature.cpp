/*
 * Gives features their shared view of a display: the main object and its config row, taken at
 * construction and swapped by ResetFeatureEnd after a change of the model, so that option() and
 * IsInited() answer for the current one.
 */
#include "objects/features/Feature.h"

#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"

namespace client {

Feature::Feature(DisplayObjectVx& display)
    : m_disyplayobject(display),
      m_object(display._GetInnerObject()),
      m_display(&display.DisplayConfig()),
      m_con(display.conditions()) {}

void Feature::ResetFeatureEnd(DynamicObject* object, DISPLAYCONFIG* row) {
  m_object = object;
  m_display = row;
}

void Feature::Destroy() { m_object = nullptr; }

bool Feature::IsInited() const { return m_object && m_object->IsInited(); }
bool Feature::Important() const { return m_disyplayobject.visibility().ImportantDisplayObject(); }
GameObjectOption* Feature::option() const { return m_object ? m_object->GetOption() : nullptr; }

}  // namespace client
