#pragma once

namespace FileUtil {

// Takes away the temporary folders that still live, for a signal handler that ends the program: it calls nothing but the system.
void removeTempFolders();

}  // namespace FileUtil
