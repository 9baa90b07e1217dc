// Marks what the module's library exports. Everything else is hidden.
#pragma once

#define QUORBIN_API __attribute__((visibility("default")))
