#pragma once

class IFCAnyHandle;
class ImporterIFC;

// Where the project is: its address, the name of the place, the postal code. What the file leaves out stays as it was.
void processIFCPostalAddress(const IFCAnyHandle& address, ImporterIFC& importer);
