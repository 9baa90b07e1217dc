// The cross-sections of swept solids.
//
//   std::vector<CurveLoop> loops;
//   if (Err err = processIFCProfileDef(area, normal, session, loops)) return err;
//
// Profiles drawn by curves have a row in Profiles.cpp, those given by their sizes in ProfileShapes.cpp.
#pragma once

#include <functional>

#include "host/geometry/curves/CurveLoop.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/ImportData.h"
#include "module/import/shapes/curves/Curves.h"

// Appends the outer boundary and then its holes, where the transforms on the import's stack put them. About the
// normal the first runs counter-clockwise and the holes clockwise. Composite profiles are refused, see below.
//
// kOpenProfile when a boundary doesn't close that should. After a failure nothing is appended. Bad holes are left out,
// and the user is told.
//
// An outline that touches itself may enclose several areas, each with holes of its own. processIFCProfileDef is for
// those who can only use one.
Err readProfileAreas(const IFCAnyHandle& profile, const XYZ& normal, ImportSession& session,
                     std::vector<CurveLoops>& areas);
Err processIFCProfileDef(const IFCAnyHandle& profile, const XYZ& normal, ImportSession& session,
                         std::vector<CurveLoop>& loops);

// Calls the reader for the profile or, when it is a composite one or derived from one, for each of its parts: those are
// swept alone. What a derived profile does to its parts is on the import's stack meanwhile. 0 when any part was read;
// the user learns of the others.
using ProfilePartReader = std::function<Err(const IFCAnyHandle& part)>;
Err readProfileParts(const IFCAnyHandle& profile, ImportSession& session, const ProfilePartReader& read);
