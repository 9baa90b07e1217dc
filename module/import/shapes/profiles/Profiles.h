// Reads the profiles of swept solids.
//
//   std::vector<CurveLoop> loops;
//   if (Err err = processIFCProfileDef(area, normal, session, loops)) return err;
//
// Parametric profiles have a row in ProfileShapes.cpp, all others in Profiles.cpp.
#pragma once

#include <functional>

#include "host/geometry/curves/CurveLoop.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/ImportData.h"
#include "module/import/shapes/curves/Curves.h"

// Appends the areas of the profile in document coordinates: each an outline, counter-clockwise about the normal, and
// its holes, clockwise. There may be several if the outline touches itself. Composite profiles are refused, see below.
//
// Appends nothing on failure. The error is kOpenProfile if an outline should be closed but isn't. Bad holes are left
// out, with a warning.
//
// processIFCProfileDef is for callers that can use only one area, and fails if there are several.
Err readProfileAreas(const IFCAnyHandle& profile, const XYZ& normal, ImportSession& session,
                     std::vector<CurveLoops>& areas);
Err processIFCProfileDef(const IFCAnyHandle& profile, const XYZ& normal, ImportSession& session,
                         std::vector<CurveLoop>& loops);

// Calls `read` for the profile or, if it is composite or derived from a composite one, for each part, since parts are
// swept separately. The transform of a derived profile is on the import's stack while its parts are read. Returns 0 if
// any part was read; the user is warned of the others.
using ProfilePartReader = std::function<Err(const IFCAnyHandle& part)>;
Err readProfileParts(const IFCAnyHandle& profile, ImportSession& session, const ProfilePartReader& read);
