#pragma once

// Lets Ctrl-C and similar signals end the program at once, and delete its temporary files.
void installSignalHandlers();
