// BrightnessSetting: the brightness of the phone's screen, from 0 to 1, and news of its changes. The calls go to the
// phone's plug-in, and throw plugin::CallError when it lacks them.
#pragma once

#include "core/Platform.h"
#include "platform/base/delegate.h"
#include "platform/object/component.h"

namespace client {

class BrightnessSetting final : public Component {
 public:
  using OnBrightnessChangedEvent = Delegate<void(float brightness)>;

  // The one there is; made when it is first asked for.
  static BrightnessSetting& Instance();

  void SetApplicationBrightnessTo(float value);
  // The system's, as long as the app has set none.
  float GetBrightness() const;
  // One at a time.
  void RegisterBrightnessChangeEvent(OnBrightnessChangedEvent callback);
  void UnRegisterBrightnessChangeEvent();

  static void describe(ClassOf<BrightnessSetting>& c);

 private:
  void OnBrightnessChange();  // the plug-in's message

  static inline Ref<BrightnessSetting> s_instance;
  OnBrightnessChangedEvent m_onBrightnessChanged;
};

}  // namespace client
