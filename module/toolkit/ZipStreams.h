// Lets the zip library read and write archives through the module's own streams. Their exceptions must not reach the
// library, which is written in C, so they become developer warnings and error codes.
//
//   zlib_filefunc64_def functions = getZipFileFunctions();
//   unzFile archive = unzOpen2_64(&path, &functions);    // takes an AString instead of the name
#pragma once

#include <minizip/ioapi.h>

zlib_filefunc64_def getZipFileFunctions();
