// Finds the type of a stair or ramp from the shape of its runs.
#pragma once

class Element;

// Return indices into the tables getStairTypeLiteral and getRampTypeLiteral: NOTDEFINED if IFC has no name for the
// shape, and for elements other than stairs and ramps.
int getStairTypeFromRuns(const Element* stairs);
int getRampTypeFromRuns(const Element* ramp);
