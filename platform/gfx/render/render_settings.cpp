#include "platform/gfx/render/render_settings.h"

namespace platform {

RenderSettings& renderSettings() {
  static RenderSettings settings;
  return settings;
}

}  // namespace platform
