// Lets the zip library read and write archives through the module's own streams. They throw and the library is C, so
// what they throw stops here: it becomes a developer warning, and an error code that the library hands on.
//
//   zlib_filefunc64_def functions = getZipFileFunctions();
//   unzFile archive = unzOpen2_64(&path, &functions);    // an AString takes the place of the name
#pragma once

#include <minizip/ioapi.h>

zlib_filefunc64_def getZipFileFunctions();
