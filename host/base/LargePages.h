// A building is hundreds of megabytes of small objects. The system hands memory out in pages of 4 KB, and that took longer than
// to fill them; programs that begin with this get pages of 2 MB.
#pragma once

// Before there is much in memory. Nothing changes where the system has no such pages.
void useLargePages();
