// The 8-bit character sets that STEP files may switch between.
#pragma once

namespace sdai {

// Returns the byte's character in ISO 8859-`part`, 1 to 9, or U+FFFD if it has none. Bytes from 0x80 to 0x9F are read
// as in Windows-1252, because files rarely contain the control characters that the standard has there.
char32_t fromIso8859(int part, unsigned char byte);

}    // namespace sdai
