// The 8-bit character sets that STEP files may switch between.
#pragma once

namespace sdai {

// The byte's character in ISO 8859-`part`, 1 to 9; U+FFFD where there is none. From 0x80 to 0x9F the standard has
// control characters that nobody writes, and the characters of Windows are meant.
char32_t fromIso8859(int part, unsigned char byte);

}    // namespace sdai
