// The shape of a stair or ramp, read off its runs.
#pragma once

class Element;

// Numbers of getStairTypeLiteral and getRampTypeLiteral: NOTDEFINED when the runs have no shape that the standard
// names, and for everything that is no stair.
int getStairTypeFromRuns(const Element* stairs);
int getRampTypeFromRuns(const Element* ramp);
