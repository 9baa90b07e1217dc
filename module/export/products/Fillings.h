// Doors, windows and whatever else fills an opening. Either of the two may be written first.
#pragma once

#include "host/base/AString.h"

class Element;
class ElementId;
class ExportSession;
class IFCAnyHandle;
class IFCFileOwner;
struct WrittenOpening;

// Places the product relative to another one, where it is. Its own openings and parts stay within it.
void placeWithin(IFCFileOwner& file, const IFCAnyHandle& around, const IFCAnyHandle& product);

// Puts a door or window into its opening, so that it goes where its wall goes.
void fillOpening(ExportSession& session, const IFCAnyHandle& opening, const IFCAnyHandle& filling);

// By the door or window that was written before its wall, if any. Later ones find it in the session.
void registerOpening(ExportSession& session, ElementId cutter, const WrittenOpening& opening);
// Null without one, and for one that was taken back.
const WrittenOpening* findMadeOpening(const ExportSession& session, ElementId cutter);

// By all that the file of its host had in the opening of that GlobalId. Doors and windows of walls, floors and roofs go with their host, and
// need no id for it.
void registerFillings(ExportSession& session, const Element& host, const AString& openingId, const WrittenOpening& opening);

// The GlobalId of the opening that a file had it in; empty for all others.
AString getOpeningIdInFile(const Element& filling);
