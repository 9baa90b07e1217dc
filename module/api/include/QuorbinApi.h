// What the module's library shows to others. Everything else in it is hidden.
#pragma once

#define QUORBIN_API __attribute__((visibility("default")))
