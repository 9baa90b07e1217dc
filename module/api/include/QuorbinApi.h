// Marks what the module and the exporter offer to other libraries and programs. They hide everything else.
#pragma once

#define QUORBIN_API __attribute__((visibility("default")))
