// A document as its users get it when they begin a project: with types to build with, patterns and materials, but
// without levels and without anything built.
#pragma once

#include "host/document/model/ADocument.h"

std::unique_ptr<ADocument> createNewProject();
