#pragma once

class IFCAnyHandle;
class ImportSession;

// Where the project is: its address, the name of the place, the postal code. What the file leaves out stays as it was.
void importPostalAddress(const IFCAnyHandle& address, ImportSession& session);
