// For the sources of this folder: the short forms in which they describe a class that they have named `Self`.
#pragma once

#include "platform/object/transform.h"
#include "platform/registry/registry.h"

#define INTERACTION "Varnel.CommonSystem.UICommon.Interaction."
#define LIST "PlumeExtend.List."
#define TREE "PlumeExtend.Tree."
#define OPEN(field) open(#field, &Self::field)
#define SAVE(field) save(#field, &Self::field)
#define MSG(method) msg(#method, &Self::method)
