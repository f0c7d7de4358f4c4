/*
 * Tells the line of a JSON value by walking the plain tree and the written one in step, part by
 * part, until the address matches.
 */
#include "demo/pack/SourceJson.h"

namespace client {

// Where `wanted` was written; nullptr when it is no part of `value`.
static const WrittenJson* placeOf(const Json& wanted, const Json& value, const WrittenJson& written) {
  if (&value == &wanted) return &written;
  for (size_t i = 0; i < written.parts.size(); ++i) {
    const WrittenJson& part = written.parts[i];
    if (const WrittenJson* found = placeOf(wanted, value.isObject() ? value[part.key] : value[i], part)) return found;
  }
  return nullptr;
}

// Relies on the order of the members: root is made from written, so that must be declared before
// it.
SourceJson::SourceJson(const std::string& file) : file(file), written(WrittenJson::read(file)), root(written.plain()) {}

SourceError SourceJson::wrong(const Json& value, const std::string& what) const {
  const WrittenJson* place = placeOf(value, root, written);
  return {file, place ? place->line : 0, what};
}

}  // namespace client
