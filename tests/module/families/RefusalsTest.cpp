/*
 * Runs a table of calls that must fail and checks that each reports its exact error code and
 * leaves the family as it was. Before each call the test builds a new window and gives it one
 * parameter, "Glass", and one type, "Only", which the cases about duplicate names and the last
 * type rely on. A textual snapshot of the family and a watch for new elements are taken after that
 * setup and before the call, so only what the call does can show up as a difference.
 */
#include "host/document/model/Parameters.h"
#include "host/document/model/Transaction.h"
#include "host/elements/shells/VWall.h"
#include "tests/module/families/EditedWindow.h"

namespace {

using Window = EditedWindow;

// One call that must fail. The window belongs to this case alone, so the call may lock the family
// or end editing without restoring anything. Calls that create no element ignore the pointer, and
// the id then stays invalid by itself.
struct Refusal {
    const char* name;
    int code;
    std::function<Err(Window&, ElementId* made)> call;
};

// A valid profile for sweeps, so that a refusal must come from another argument.
const ZUDProfileCreateData kUnitSquare{.loops = {Window::rectangle({}, 1, 1)}};
// A complete definition whose name differs from "Glass", so neither a missing kind nor a duplicate
// name can be the cause of a refusal.
const ZUDParameterDefinition kTextParameter{.name = "Maker", .type = ParamType::Text};

// The document is passed apart from the window so that a case can pass null. Everything else is
// valid: a 4 by 3 rectangle extruded by 2.
Err extrude(Window& w, ADocument* document, ElementId* made) {
    return KIVDataAPI::createExtrusion(document, w.ground, kSolid, {w.rectangle({}, 4, 3)}, 2, made);
}
// The bottom is fixed at height 0, so the height of the blend is the z coordinate of the given
// top.
Err blendTo(Window& w, const CurveLoop& top, ElementId* made) {
    return KIVDataAPI::createBlend(&w.document, w.ground, kSolid, w.rectangle({}, 4, 3), top, made);
}
// A single line cannot close, so the loop is constructed as an open one.
Err sweep(Window& w, const ZUDProfileCreateData& profile, const GLine& path, ElementId* made) {
    CurveLoop curves(true);
    curves.append(path);
    return KIVDataAPI::createSweep(&w.document, w.ground, kSolid, profile, curves, nullptr, made);
}
// The rectangle spans x = 1 to 5 and stays clear of the axis, which is the line x = 0. That leaves
// the angles as the only reason to refuse.
Err revolve(Window& w, const ZUDRevolveEndParams& ends, ElementId* made) {
    return KIVDataAPI::createRevolve(&w.document, w.ground, kSolid, {w.rectangle({1, 0, 0}, 4, 3)},
                                     GLine(XYZ(), XYZ(0, 1, 0)), ends, made);
}

// Greater than any lower limit, so a check for a minimum size or angle alone would let it pass.
constexpr double kInfinity = std::numeric_limits<double>::infinity();
const GArc kCircle({0, 0, 0}, 1, {1, 0, 0}, {0, 1, 0});
Err createDimension(Window& w, ElementId style, const XYZ& along, const Arr<GeomRef>& refs, ElementId* made) {
    return KIVDataAPI::createNewLinearDimension(&w.document, style, {}, along, {0, 1, 0}, {}, refs, made);
}

// The order of the entries doesn't matter, as each gets its own window. Many share a code, so an
// entry should break a single rule where it can; otherwise the right code could come from the
// wrong check.
const Refusal kRefusals[] = {
    {"no document", 5, [](Window& w, ElementId* made) { return extrude(w, nullptr, made); }},
    {"no family is being edited", 5,
     [](Window& w, ElementId* made) {
         (void)w.document.setOwnerFamilyId({});
         // Clearing the owner ends editing. The family itself still exists, and the snapshot reads
         // it from the window rather than through the document.
         return extrude(w, &w.document, made);
     }},
    {"the owner is no family", 5,
     [](Window& w, ElementId* made) {
         (void)w.document.setOwnerFamilyId(w.ground);
         // This id belongs to an existing element that serves as a sketch plane elsewhere, so
         // finding the element is not enough: it has to be a family.
         return extrude(w, &w.document, made);
     }},
    {"a locked family", 95,
     [](Window& w, ElementId* made) {
         // Locking happens after the snapshot was taken, but the snapshot doesn't cover traits, so
         // it isn't mistaken for a change made by the call.
         w.family.setTraits({.isLocked = true});
         return extrude(w, &w.document, made);
     }},
    {"no sketch plane", 5,
     [](Window& w, ElementId* made) {
         return KIVDataAPI::createExtrusion(&w.document, {}, kSolid, {w.rectangle({}, 4, 3)}, 2, made);
     }},
    {"no loops", 5,
     [](Window& w, ElementId* made) {
         return KIVDataAPI::createExtrusion(&w.document, w.ground, kSolid, {}, 2, made);
     }},
    {"too thin", 5,
     [](Window& w, ElementId* made) {
         // The depth is positive, so comparing it with 0 would not be enough to refuse it.
         return KIVDataAPI::createExtrusion(&w.document, w.ground, kSolid, {w.rectangle({}, 4, 3)}, 0.005, made);
     }},
    {"a tilted loop", 5,
     [](Window& w, ElementId* made) {
         // Three points always share a plane, so the loop is flat in itself. It is refused because
         // its last point is 0.1 above the plane of the sketch.
         return KIVDataAPI::createExtrusion(&w.document, w.ground, kSolid,
                                            {CurveLoop::polygon({{0, 0, 0}, {1, 0, 0}, {1, 1, 0.1}})}, 2, made);
     }},
    {"loops that cross", 16,
     [](Window& w, ElementId* made) {
         // The first loop ends at x = 4. The second spans x = 3 to 7 and y = 1 to 2, so its long
         // sides cross that edge at y = 1 and y = 2. Each loop alone would be valid.
         return KIVDataAPI::createExtrusion(&w.document, w.ground, kSolid,
                                            {w.rectangle({}, 4, 3), w.rectangle({3, 1, 0}, 4, 1)}, 2, made);
     }},
    {"a blend that is too thin", 1,
     [](Window& w, ElementId* made) {
         // The same thickness as that of the extrusion above, but a blend reports it by another
         // code.
         return blendTo(w, w.rectangle({0, 0, 0.005}, 4, 3), made);
     }},
    {"a blend to a circle", 5,
     [](Window& w, ElementId* made) {
         // The circle is one closed arc, so there is a single curve to match with the four sides
         // of the rectangle.
         CurveLoop circle;
         circle.append(GArc({0, 0, 2}, 1, {1, 0, 0}, {0, 1, 0}));
         return blendTo(w, circle, made);
     }},
    {"a blend to a loop of the opposite orientation", 1,
     [](Window& w, ElementId* made) {
         // Before the flip, this is the bottom rectangle moved up by 2. Only the direction in
         // which it runs is wrong.
         CurveLoop top = w.rectangle({0, 0, 2}, 4, 3);
         top.flip();
         return blendTo(w, top, made);
     }},
    {"connections that cross", 1,
     [](Window& w, ElementId* made) {
         // The first numbers of the pairs rise as 0, 1, 2 while the second ones go 0, 2, 1, so the
         // connections from vertices 1 and 2 change places and cross.
         return KIVDataAPI::createBlend(&w.document, w.ground, kSolid, w.rectangle({}, 4, 3),
                                        w.rectangle({0, 0, 2}, 4, 3), made, {{0, 0}, {1, 2}, {2, 1}});
     }},
    {"a revolution by no angle", 5,
     [](Window& w, ElementId* made) {
         // Not exactly 0, so the angle must be compared with a tolerance.
         return revolve(w, {0, 1e-10}, made);
     }},
    {"an axis through the outline", 1,
     [](Window& w, ElementId* made) {
         // This rectangle spans x = -1 to 3, with the axis at x = 0 inside. The helper for
         // revolutions can't be used because it fixes the outline beside the axis.
         return KIVDataAPI::createRevolve(&w.document, w.ground, kSolid, {w.rectangle({-1, 0, 0}, 4, 3)},
                                          GLine(XYZ(), XYZ(0, 1, 0)), {0, 1}, made);
     }},
    {"a path off the plane", 5,
     [](Window& w, ElementId* made) {
         // The path is parallel to the ground but 1 above it, so checking its direction alone
         // would not refuse it.
         return sweep(w, kUnitSquare, GLine({0, 0, 1}, {5, 0, 1}), made);
     }},
    {"a vertical profile", 5,
     [](Window& w, ElementId* made) {
         // All points have y = 0, so the profile stands upright, whereas the unit square that
         // other sweeps use lies in the xy plane.
         return sweep(w, {.loops = {CurveLoop::polygon({{0, 0, 0}, {1, 0, 0}, {1, 0, 1}})}}, GLine(XYZ(), XYZ(5, 0, 0)),
                      made);
     }},
    {"no profile", 5, [](Window& w, ElementId* made) { return sweep(w, {}, GLine(XYZ(), XYZ(5, 0, 0)), made); }},
    {"a sweep along a missing edge", 5,
     [](Window& w, ElementId* made) {
         // This overload takes references to edges instead of a plane and curves. The element
         // exists, so the refusal has to come from looking up the edge within it.
         return KIVDataAPI::createSweep(&w.document, kSolid, kUnitSquare, {GeomRef{w.ground, -1, 3}}, nullptr, made);
     }},
    {"a swept blend with a hole", 5,
     [](Window& w, ElementId* made) {
         // The inner square spans 1 to 2 in both directions and lies wholly within the outer
         // rectangle. The loops are thus valid together, and it is the second loop as such that is
         // refused.
         const ZUDProfileCreateData ring{.loops = {w.rectangle({}, 4, 3), w.rectangle({1, 1, 0}, 1, 1)}};
         return KIVDataAPI::createSweptBlend(&w.document, w.ground, kSolid, ring, kUnitSquare,
                                             GLine(XYZ(), XYZ(5, 0, 0)), made);
     }},
    {"nothing to combine", 5,
     [](Window& w, ElementId* made) { return KIVDataAPI::combineFamilyElements(&w.document, {}, made); }},
    {"combining a missing element", 5,
     [](Window& w, ElementId* made) {
         // Throughout the table, this number is an id that no element has.
         return KIVDataAPI::combineFamilyElements(&w.document, {ElementId(987654)}, made);
     }},
    {"a family within itself", 5,
     [](Window& w, ElementId*) {
         // The first of the family's own symbols. Placing it inside the family would make the
         // family contain itself. The index requires that the family already has a symbol.
         return KIVDataAPI::addElementToFamily(&w.document, w.family.collectExistingMasterIds()[0],
                                               ZUDVisibilityParams(true));
     }},
    {"a type without a name", 5,
     [](Window& w, ElementId*) { return KIVDataAPI::createNewFamilyType(&w.document, "", nullptr); }},
    {"a path that crosses itself", 16,
     [](Window& w, ElementId* made) {
         // The first and third sides are the diagonals of a 40 by 30 rectangle and cross at (20,
         // 15).
         return KIVDataAPI::createSweep(&w.document, w.ground, kSolid, kUnitSquare,
                                        CurveLoop::polygon({{0, 0, 0}, {40, 30, 0}, {40, 0, 0}, {0, 30, 0}}), nullptr,
                                        made);
     }},
    {"an open path that crosses itself", 16,
     [](Window& w, ElementId* made) {
         // The same path without its closing line. Its first and last lines still cross at (20,
         // 15), so open paths need the check as well.
         CurveLoop path(true);
         for (const GLine& line :
              {GLine({0, 0, 0}, {40, 30, 0}), GLine({40, 30, 0}, {40, 0, 0}), GLine({40, 0, 0}, {0, 30, 0})})
             path.append(line);
         return KIVDataAPI::createSweep(&w.document, w.ground, kSolid, kUnitSquare, path, nullptr, made);
     }},
    {"a profile that crosses itself", 16,
     [](Window& w, ElementId* made) {
         // The first side follows y = x and the third y = 1 - x / 2, so they cross at x = 2/3. The
         // signed area is -1, so a check for an area of 0 would not notice the crossing.
         const ZUDProfileCreateData bowTie{.loops = {CurveLoop::polygon({{0, 0, 0}, {2, 2, 0}, {2, 0, 0}, {0, 1, 0}})}};
         return KIVDataAPI::createSweptBlend(&w.document, w.ground, kSolid, bowTie, kUnitSquare,
                                             GLine(XYZ(), XYZ(5, 0, 0)), made);
     }},
    {"rings that cross", 16,
     [](Window& w, ElementId* made) {
         // Both rings lie to the right of the axis, which rules out the refusal for an axis
         // through the outline. They cross at x = 5, where the first one ends.
         return KIVDataAPI::createRevolve(&w.document, w.ground, kSolid,
                                          {w.rectangle({1, 0, 0}, 4, 3), w.rectangle({3, 1, 0}, 4, 1)},
                                          GLine(XYZ(), XYZ(0, 1, 0)), {0, 1}, made);
     }},
    {"a revolution by an infinite angle", 5,
     [](Window& w, ElementId* made) {
         return revolve(w, {0, kInfinity}, made);
     }},
    {"a text of infinite height", 5,
     [](Window& w, ElementId* made) {
         return KIVDataAPI::createNewModelText(&w.document, kInfinity, "12", {}, {1, 1, 0}, w.ground, 0, made);
     }},
    {"a control at an infinite position", 5,
     [](Window& w, ElementId* made) {
         // The same call with a finite position is refused with 1 further below, as there is no
         // view. The 5 here shows that the position is checked first.
         return KIVDataAPI::createNewControl(&w.document, w.ground, ControlIconType(), {kInfinity, 0, 0}, made);
     }},
    {"a connector at an infinite position", 1,
     [](Window& w, ElementId* made) {
         return KIVDataAPI::addConnectorElemToFamily(
             &w.document, {.placement = Trf::translation({kInfinity, 0, 0}), .domain = ConnectorDomainType::Piping},
             made);
     }},
    {"an unknown element", 5,
     [](Window& w, ElementId*) {
         return KIVDataAPI::addElementToFamily(&w.document, ElementId(987654), ZUDVisibilityParams(true));
     }},
    {"an unknown type", 11,
     [](Window& w, ElementId*) { return KIVDataAPI::setCurrentFamilyType(&w.document, {.name = "none"}); }},
    {"finding a type by an unknown name and index", 11,
     [](Window& w, ElementId*) {
         // Has no value until the call succeeds, so it must not be read here. The index is only
         // tried if the name is unknown, and 5 is beyond the single type.
         const FamilyTypePair* type;
         return KIVDataAPI::getFamilyType(&w.document, "none", 5, &type);
     }},
    {"a new type with the name of another", 13,
     [](Window& w, ElementId*) { return KIVDataAPI::createNewFamilyType(&w.document, "Only", nullptr); }},
    {"renaming a type to the name of another", 13,
     [](Window& w, ElementId*) { return KIVDataAPI::renameCurrentFamilyType(&w.document, "Only"); }},
    {"deleting the last type", 1,
     [](Window& w, ElementId*) { return KIVDataAPI::deleteCurrentFamilyType(&w.document); }},
    {"a new parameter with the name of another", 13,
     [](Window& w, ElementId* made) {
         // The test adds a parameter of this name before the call.
         return KIVDataAPI::addParameter(&w.document, {.name = "Glass", .type = ParamType::Text}, made);
     }},
    {"a parameter without a kind of value", 1,
     [](Window& w, ElementId* made) { return KIVDataAPI::addParameter(&w.document, {.name = "Maker"}, made); }},
    {"a parameter of the project without a kind of value", 1,
     [](Window& w, ElementId* made) {
         return KIVDataAPI::demoAddParameterToFamily(&w.document, OST_Windows, {.name = "Maker"}, made);
     }},
    {"replacing a missing parameter", 1,
     [](Window& w, ElementId* made) {
         return KIVDataAPI::replaceParameter(&w.document, ElementId(987654), kTextParameter, made);
     }},
    {"an external parameter with an unknown GUID", 1,
     [](Window& w, ElementId* made) {
         // A GUID made on the spot has no shared definition behind it.
         return KIVDataAPI::addExternalParameter(&w.document, newGuid(), nullptr, {}, made);
     }},
    {"a value of another kind", 1,
     [](Window& w, ElementId* made) {
         // The definition asks for text but the value is an integer. The element exists, so only
         // the kind is wrong.
         return KIVDataAPI::addExternallyBoundParameterToFamily(&w.document, kTextParameter, ParamStorage(7), w.ground,
                                                                MATERIAL_ID_PARAM, made);
     }},
    {"binding to no element", 5,
     [](Window& w, ElementId* made) {
         // The value is text as the definition demands, which leaves the empty element id as the
         // reason.
         return KIVDataAPI::addExternallyBoundParameterToFamily(
             &w.document, kTextParameter, ParamStorage(AString("pine")), {}, MATERIAL_ID_PARAM, made);
     }},
    {"a dimension without a type", 5,
     [](Window& w, ElementId* made) {
         return createDimension(w, {}, {1, 0, 0}, {{w.family.getDummyRefId(0)}, {w.family.getDummyRefId(0)}}, made);
     }},
    {"a dimension with one reference", 5,
     [](Window& w, ElementId* made) {
         return createDimension(w, w.style, {0, 0, 1}, {{w.family.getDummyRefId(0)}}, made);
     }},
    {"a dimension along a level", 5,
     [](Window& w, ElementId* made) {
         // Differs from the next case only in its direction. That one gets as far as its length
         // and is refused with 1, this one with 5.
         return createDimension(w, w.style, {1, 0, 0}, {{w.family.getDummyRefId(0)}, {w.family.getDummyRefId(0)}},
                                made);
     }},
    {"a dimension of length 0", 1,
     [](Window& w, ElementId* made) {
         // Both references are the same level, so the distance between them is 0 even in a valid
         // direction.
         return createDimension(w, w.style, {0, 0, 1}, {{w.family.getDummyRefId(0)}, {w.family.getDummyRefId(0)}},
                                made);
     }},
    {"a dimension to a missing element", 5,
     [](Window& w, ElementId* made) {
         return createDimension(w, w.style, {0, 0, 1}, {{w.family.getDummyRefId(0)}, {ElementId(987654)}}, made);
     }},
    {"an angle between parallel levels", 5,
     [](Window& w, ElementId* made) {
         // Using one level twice gives two parallel planes, which enclose no angle.
         return KIVDataAPI::createNewAngularDimension(&w.document, w.style, {}, kCircle, {w.family.getDummyRefId(0)},
                                                      {w.family.getDummyRefId(0)}, made);
     }},
    {"the radius of a level", 5,
     [](Window& w, ElementId* made) {
         return KIVDataAPI::createNewRadialDimension(&w.document, w.style, {}, {}, {w.family.getDummyRefId(0)},
                                                     {0, 0, 1}, made);
     }},
    {"an alignment in no view", 5,
     [](Window& w, ElementId* made) {
         return KIVDataAPI::createNewAlignment(&w.document, w.ground, {w.family.getDummyRefId(0)}, {w.ground}, made);
     }},
    {"an opening in no wall", 5,
     [](Window& w, ElementId* made) {
         // The ground serves as host and as plane. It is acceptable as a plane, so the refusal
         // concerns the host.
         return KIVDataAPI::createOpening(&w.document, w.ground, w.ground, w.rectangle({}, 1, 1), made);
     }},
    {"an opening on no plane", 1,
     [](Window& w, ElementId* made) {
         // The wall is dereferenced unchecked, so the window's family must contain a host wall.
         return KIVDataAPI::createOpening(&w.document, findHostWallInFamily(w.family)->getId(), {},
                                          w.rectangle({}, 1, 1), made);
     }},
    {"an opening perpendicular to its plane", 5,
     [](Window& w, ElementId* made) {
         return KIVDataAPI::createOpening(&w.document, findHostWallInFamily(w.family)->getId(), w.ground,
                                          CurveLoop::polygon({{0, 0, 0}, {1, 0, 0}, {1, 0, 1}}), made);
     }},
    {"an empty text", 5,
     [](Window& w, ElementId* made) {
         return KIVDataAPI::createNewModelText(&w.document, 1, "", {}, {}, w.ground, 0, made);
     }},
    {"a text on no plane", 1,
     [](Window& w, ElementId* made) {
         // The family's own id refers to an existing element, but one that is no plane.
         return KIVDataAPI::createNewModelText(&w.document, 1, "12", {}, {}, w.family.getId(), 0, made);
     }},
    {"a text in a locked family", 95,
     [](Window& w, ElementId* made) {
         w.family.setTraits({.isLocked = true});
         return KIVDataAPI::createNewModelText(&w.document, 1, "12", {}, {}, w.ground, 0, made);
     }},
    {"an opening in a locked family", 95,
     [](Window& w, ElementId* made) {
         w.family.setTraits({.isLocked = true});
         return KIVDataAPI::createOpening(&w.document, findHostWallInFamily(w.family)->getId(), w.ground,
                                          w.rectangle({}, 1, 1), made);
     }},
    {"a body for a locked family", 95,
     [](Window& w, ElementId*) {
         w.family.setTraits({.isLocked = true});
         Geometry body;
         (void)body.extrudeCurveLoops(std::vector{w.rectangle({}, 4, 3)}, {0, 0, 1}, 2);
         // The id put into the output tells the call which family the body is for. It is valid
         // from the start, so it must not be copied to the caller's id, which the test expects to
         // remain invalid.
         ZUDFamilyOutput output{.family = w.family.getId()};
         return KIVDataAPI::createBRepFamily({.document = &w.document, .geometry = &body}, output);
     }},
    {"a curve above its plane", 1,
     [](Window& w, ElementId* made) {
         return KIVDataAPI::createSymbolicCurve(&w.document, GLine({0, 0, 1}, {1, 0, 1}), w.ground, made);
     }},
    {"a control in no view", 1,
     [](Window& w, ElementId* made) {
         return KIVDataAPI::createNewControl(&w.document, w.ground, ControlIconType(), {}, made);
     }},
    {"a subcategory without a parent", 5,
     [](Window& w, ElementId* made) { return KIVDataAPI::createSubcategory(&w.document, {}, "Frame", made); }},
    {"a connector on no face", 1,
     [](Window& w, ElementId* made) {
         return KIVDataAPI::addConnectorElemToFamily(
             &w.document, {.face = GeomRef{w.ground, 3}, .domain = ConnectorDomainType::Piping}, made);
     }},
    {"a family without a body", 5,
     [](Window& w, ElementId* made) {
         ZUDFamilyOutput output;
         // The output names no family here, so any id found in it afterwards would belong to a
         // family created in spite of the missing body. Handing it on lets the test notice that.
         const Err err = KIVDataAPI::createBRepFamily({.document = &w.document, .name = "None"}, output);
         *made = output.family;
         return err;
     }},
};

// Describes what a failed call could have left behind.
AString describe(const Window& window) {
    // Covers the number of contents, the names of types and the captions of parameters, so a test
    // sees additions, removals and new names. Values and traits are left out: a call that only
    // altered a value would not show here.
    AString text = AString::format("%d contents, types", static_cast<int>(window.family.getContents().size()));
    const FamilyTypeTable& types = window.family.getFamilyTypeTable();
    for (int i = 0; i < types.size(); ++i) text += AString::format(" %s", types[i].name);
    for (const FamilyParam& param : window.family.getDefaultParams().getAll())
        text += AString::format(", %s", getParamDef(window.document, param.id)->caption);
    return text;
}

TEST(KIVRefusals, SayWhyAndChangeNothing) {
    for (const Refusal& refusal : kRefusals) {
        SCOPED_TRACE(refusal.name);
        // A new window for each case, because some cases lock the family or end editing.
        Window window;
        // If the setup fails, the whole test stops, not just this case.
        ASSERT_EQ(KIVDataAPI::addParameter(&window.document, {.name = "Glass", .type = ParamType::Text}, nullptr), 0);
        ASSERT_EQ(KIVDataAPI::createNewFamilyType(&window.document, "Only", nullptr), 0);
        const AString before = describe(window);
        // Must start after the setup: parameters are elements of the document, so "Glass" would
        // otherwise count as left behind by the call.
        const UndoMgrInterface changes(window.document);
        ElementId made;
        EXPECT_EQ(refusal.call(window, &made).getCode(), refusal.code);
        EXPECT_FALSE(made.isValid());
        // Also finds elements outside the family's contents, which the snapshot would miss.
        EXPECT_TRUE(changes.getNewElements().empty());
        EXPECT_EQ(describe(window), before);
    }
}

}    // namespace
