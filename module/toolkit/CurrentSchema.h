// The schema in which the names of types are looked up: that of the model made or read last.
#pragma once

class AString;

void setCurrentSchemaName(const AString& name);
// UTF-8. Empty before the first model: the toolkit then refuses the look-up.
const char* getCurrentSchemaName();
