// What the rest of the client's data must know of the shaders, from the same manifest that the shaders come from.
#pragma once

#include "platform/base/bytes.h"
#include "platform/gfx/material/shader_pack.h"

namespace platform {

// Gives the shaders without a number theirs, from 60000 upward in the manifest's order. Throws BadData for numbers that
// are taken or must not exist, and for twins that are missing.
void numberShaders(ShaderManifest& manifest);

// The configuration table "shaderindex" in its text form: name, number, twin and path, which is the name again.
std::string shaderTable(const ShaderManifest& numbered);

// Every declared property by the number that material files use for it, in the order of names from 1.
std::map<std::string, int32_t> materialFileIds(const ShaderManifest& manifest);
// The same as the file "shaderpropertyinfo": int32 count; each with int16 length, name and int32 number.
Bytes propertyFile(const ShaderManifest& manifest);

}  // namespace platform
