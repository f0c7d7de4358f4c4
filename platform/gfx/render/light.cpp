/*
 * Keeps the list of lights that are switched on: each one enters it in onEnabled() and leaves it
 * in onDisabled().
 */
#include "platform/gfx/render/light.h"

#include <algorithm>

#include "platform/registry/registry.h"

namespace platform {

namespace {

std::vector<Light*>& lights() {
  static std::vector<Light*> on;
  return on;
}

}  // namespace

const std::vector<Light*>& Light::all() { return lights(); }

void Light::onEnabled() {
  // Sorted by id, not by the time of switching on, so a light that goes off and on again returns
  // to its old place.
  const auto older = [](const Light* a, const Light* b) { return a->instanceId() < b->instanceId(); };
  lights().insert(std::lower_bound(lights().begin(), lights().end(), this, older), this);
}

void Light::onDisabled() { std::erase(lights(), this); }

void Light::describe(ClassOf<Light>& c) {
  c.name("Light").base<Component>();
  c.open("type", &Light::type).open("color", &Light::color).open("intensity", &Light::intensity);
  c.open("range", &Light::range).open("cullingMask", &Light::mask);
  c.open("bounceIntensity", &Light::bounceIntensity).open("shadows", &Light::shadows);
}

}  // namespace platform
