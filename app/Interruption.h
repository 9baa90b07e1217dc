#pragma once

// Lets Ctrl-C end the program at once, without half a building beside the user's files.
void endTidilyWhenInterrupted();
