/*
 * Projects the panel's point once a frame and gives the pixel to the elements before it updates
 * them. Pictures are in a list for their kind, which sets the drawing order, and in m_elements
 * with the texts. CollectAllData passes over the texts, which their own manager draws.
 */
#include "objects/floating/Image3DPanel.h"

#include "core/Classes.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/floating/Image3DText.h"

namespace client {

void Image3DPanel::add(Pictures& list, std::shared_ptr<Image3DPicture> picture) {
  if (picture) m_elements.push_back(list.emplace_back(std::move(picture)));
}

void Image3DPanel::AddText(std::shared_ptr<Image3DText> text) {
  if (text) m_elements.push_back(std::move(text));
}

void Image3DPanel::SetTarget(const DisplayObjectVx* target, eBoneName posName, Vec3 offset) {
  m_target = target ? target->weak_from_this() : std::weak_ptr<const DisplayObjectVx>();
  m_bone = posName;
  // Reset, so that the former figure's bone height isn't added to a new one that is still loading.
  m_position = m_aboveFeet = {};
  follow();
  m_vPosOffset = offset;
}

void Image3DPanel::follow() {
  const auto target = m_target.lock();
  if (!target || target->bWillDestroy()) return;
  const Vec3 feet = target->motion().GetMapPos();
  if (target->IsInited()) m_aboveFeet = Image3DPlace(target.get(), m_bone) - feet;
  m_position = feet + m_aboveFeet;
}

void Image3DPanel::Destroy() {
  for (const auto& element : m_elements) element->Destroy();
  *this = {};
  // Set after the assignment, which resets this flag, too.
  m_isDestroyed = true;
}

void Image3DPanel::Update(float fDTime) {
  follow();
  const std::optional<Vec2> pixel = ProjectToScreen(m_position + m_vPosOffset);
  for (const auto& element : m_elements) {
    // Without a pixel an element is hidden but still updated, so flip-books run on.
    element->SetScreenPosition(pixel);
    element->Update(fDTime);
  }
}

void Image3DPanel::describe(ClassOf<Image3DPanel>& c) {
  c.name("Image3DPanel");
  FOR_SCRIPTS(AddEffect, AddSprite, AddProgress, AddText, SetTarget, Destroy);
}

void Image3DPanel::CollectAllData(Image3DBatches& batches) const {
  for (const Pictures* list : {&mlistEffect, &mlistSprite, &mlistProgress})
    for (const auto& picture : *list) picture->CollectAllData(batches);
}

}  // namespace client
