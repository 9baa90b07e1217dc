// Makes the document with which users begin a project: with types, patterns and materials, but without levels.
#pragma once

#include "host/document/model/ADocument.h"

std::unique_ptr<ADocument> createNewProject();
