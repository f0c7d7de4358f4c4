// InputRules: what an input field lets into its value.
//
//   const InputRules rules{.validation = eValidation::eInteger, .characterLimit = 4};
//   rules.Validate(u"-12a345")   // u"-123"
#pragma once

#include <string>

#include "platform/base/delegate.h"
#include "ui/base/UIEnum.h"

namespace client {

// Answers the character to take in place of the one that is added at the index; 0 refuses it.
using OnValidate = Delegate<char16_t(std::u16string_view text, int32_t index, char16_t added)>;

struct InputRules {
  eValidation validation = eValidation::eNone;
  int32_t characterLimit = 0;  // of visible characters; below 1 there is none
  OnValidate onValidate;       // instead of `validation`
  bool markup = false;         // tags are invisible and pass as they are, unless one of these two rules is set

  // What is left of a whole text.
  std::u16string Validate(std::u16string_view text) const;

  // The value with as much of the text as is allowed between `left` and `right`.
  struct Edit {
    std::u16string value;
    size_t caret;  // behind what was inserted
  };
  Edit Insert(std::u16string_view left, std::u16string_view text, std::u16string_view right) const;

 private:
  bool hasTags() const { return markup && validation == eValidation::eNone && !onValidate; }
  size_t visibleLength(std::u16string_view text) const;
  void append(std::u16string& to, std::u16string_view text) const;
};

}  // namespace client
