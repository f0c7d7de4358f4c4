// What scripts have of PlumeText: beside what it does to texts, settings of its own with which it measures and wraps.
//
//   label:UpdatePlumeText()            -- takes over the label's
//   PlumeText.regionWidth = 300
//   size = PlumeText.CalculatePrintedSize(text)
#pragma once

#include "ui/text/printer/TextSettings.h"

namespace client {

void registerPlumeText();
void setPlumeText(const TextSettings& from);

}  // namespace client
