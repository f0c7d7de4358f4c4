-- The same gallery; the tour's settings choose the language.
return require 'Tours.gallery'
