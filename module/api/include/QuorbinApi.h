// Marks what the libraries of the module and the exporter export. Everything else in them is hidden.
#pragma once

#define QUORBIN_API __attribute__((visibility("default")))
