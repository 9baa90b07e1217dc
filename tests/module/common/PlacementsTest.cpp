// Reading placements, and removing those that place nothing.
#include <sstream>

#include "module/common/GeometricEntities.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/common/PlacementReader.h"
#include "module/toolkit/IFCInverseManager.h"
#include "tests/SourceTree.h"
#include "tests/module/common/Near.h"
#include "tests/module/toolkit/OpenFile.h"

namespace {

using ::testing::IsEmpty;
using ::testing::SizeIs;

class Placements : public OpenFile {
protected:
    IFCAnyHandle directionOf(const std::vector<double>& ratios) {
        return ratios.empty() ? IFCAnyHandle() : file->createDirection(ratios);
    }

    IFCTransaction transaction{*file};
    DiagnosticRecorder recorder;
};

TEST_F(Placements, AreReadAsTheSchemaDefinesThem) {
    const std::vector<double> unset;
    const double cos45 = std::sqrt(0.5);
    // clang-format off
    struct Case { const char* name; std::vector<double> axis, refDirection; Err err; Trf expected; };
    const Case cases[] = {
        {"usual axes",      unset,     unset,     0, {}},
        {"turned",          {0, 0, 1}, {0, 1, 0}, 0, {{0, 1, 0}, {-1, 0, 0}, {0, 0, 1}, {}}},
        {"long directions", {0, 0, 5}, {0, 3, 0}, 0, {{0, 1, 0}, {-1, 0, 0}, {0, 0, 1}, {}}},
        {"oblique",         {0, 0, 1}, {1, 1, 1}, 0, {{cos45, cos45, 0}, {-cos45, cos45, 0}, {0, 0, 1}, {}}},
        {"axis alone",      {0, 1, 0}, unset,     0, {{1, 0, 0}, {0, 0, -1}, {0, 1, 0}, {}}},
        {"axis along x",    {1, 0, 0}, unset,     0, {{0, 1, 0}, {0, 0, 1}, {1, 0, 0}, {}}},
        {"parallel",        {0, 0, 1}, {0, 0, 2}, 1, {}},
        {"no direction",    {0, 0, 0}, {1, 0, 0}, 1, {}},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const IFCAnyHandle location = file->createCartesianPoint(XYZ(1, 2, 3));
        const IFCAnyHandle placement =
            file->createAxis2Placement3D(location, directionOf(c.axis), directionOf(c.refDirection));
        IFCImportTrfScope scope;
        ASSERT_EQ(processIFCAxis2Placement(placement, scope), c.err);
        Trf expected = c.expected;
        if (!c.err) expected.origin = {1, 2, 3};
        EXPECT_THAT(scope.getTrf(), Near(expected));
    }
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), IsEmpty());
}

TEST_F(Placements, AreRefusedInTheWrongDimension) {
    using Dimension = IFCPlacementDimension;
    const IFCAnyHandle location = createCartesianPoint2D(*file, {4, 5});
    const IFCAnyHandle planar = file->createAxis2Placement2D(location, file->createDirection({0, 1}));
    const IFCAnyHandle spatial = file->createAxis2Placement3D();
    const Trf planarFrame({0, 1, 0}, {-1, 0, 0}, {0, 0, 1}, {4, 5, 0});
    struct Case {
        IFCAnyHandle placement;
        Dimension dimension;
        Err err;
    };
    const Case cases[] = {
        {planar, Dimension::Any, 0},   {planar, Dimension::Two, 0},
        {planar, Dimension::Three, 1}, {spatial, Dimension::Any, 0},
        {spatial, Dimension::Two, 1},  {spatial, Dimension::Three, 0},
        {{}, Dimension::Any, 1},       {file->createLocalPlacement({}, {}), Dimension::Any, 1},
    };
    for (const Case& c : cases) {
        recorder.clear();
        IFCImportTrfScope scope;
        EXPECT_EQ(processIFCAxis2Placement(c.placement, scope, c.dimension), c.err);
        EXPECT_THAT(recorder.texts(Diagnostic::Warning), SizeIs(c.err));
        EXPECT_THAT(scope.getTrf(), Near(c.placement == planar && !c.err ? planarFrame : Trf()));
    }
}

// --- removing unused placements --------------------------------------------------------------------------------------

// Describes placements as "W* A<W B*<A": "*" marks those that place a product, and A is relative to W.
class UnusedPlacements : public Placements {
protected:
    // Creates the placements in the order of the description, each with a frame of its own.
    void make(const std::string& description) {
        std::istringstream words(description);
        for (std::string word; words >> word;) {
            const char name = word.front();
            Trf relative = Trf::rotation({1, 2, name / 9.0}, name);
            relative.origin = {name % 7 - 3.5, 2, 3};
            const std::size_t parentMark = word.find('<');
            placements[name] = {file->createLocalPlacement({}, file->createAxis2Placement3D(relative)), relative,
                                parentMark == std::string::npos ? '-' : word[parentMark + 1]};
            if (word.find('*') != std::string::npos)
                file->createAnnotation({}, {}, {}, {}, {}, placements[name].handle, {});
        }
        for (const auto& [name, placement] : placements) {
            if (placement.parent != '-') setPlacementRelTo(placement.handle, placements[placement.parent].handle);
        }
    }

    // Describes the remaining placements, sorted by name.
    std::string describe() const {
        std::vector<IFCAnyHandle> present;
        file->getEDMModel().getEntityList(IFCEntityType::IfcLocalPlacement, present, IFCSubtypes::Exclude);
        std::string text;
        for (const auto& [name, placement] : placements) {
            if (std::find(present.begin(), present.end(), placement.handle) == present.end()) continue;
            std::set<IFCAnyHandle> products;
            getIFCInverseManager().getInverse(placement.handle, "PlacesObject", products);
            text += std::string(text.empty() ? "" : " ") + name + (products.empty() ? "" : "*");
            for (const auto& [parentName, parent] : placements) {
                if (getPlacementRelTo(placement.handle) == parent.handle) text += std::string("<") + parentName;
            }
        }
        return text;
    }

    // Return a placement's frame in world coordinates: as it was created, and as it is in the file.
    Trf originalFrame(char name) const {
        const auto& [handle, relative, parent] = placements.at(name);
        return parent == '-' ? relative : Trf::concatTrf(originalFrame(parent), relative);
    }
    static Trf frameInFile(const IFCAnyHandle& placement) {
        IFCImportTrfScope scope;
        EXPECT_EQ(processIFCAxis2Placement(getRelativePlacement(placement), scope), 0);
        const IFCAnyHandle parent = getPlacementRelTo(placement);
        return parent.hasValue() ? Trf::concatTrf(frameInFile(parent), scope.getTrf()) : scope.getTrf();
    }

    struct NamedPlacement {
        IFCAnyHandle handle;
        Trf relative;
        char parent;
    };
    std::map<char, NamedPlacement> placements;
};

TEST_F(UnusedPlacements, AreRemovedWithoutMovingOthers) {
    // clang-format off
    struct Case { const char* before; const char* after; };
    const Case cases[] = {
        {"W*",                   "W*"},
        {"W* A<W",               "W*"},
        {"W* B*<W",              "B*<W W*"},
        {"W* A<W B*<A",          "B*<W W*"},
        {"W* A<W B<A C*<B",      "C*<W W*"},
        {"C*<B B<A A<W W*",      "C*<W W*"},
        {"W* B<A C*<B A<W",      "C*<W W*"},
        {"W* A<W B*<A C*<A D<A", "B*<W C*<W W*"},
        {"A B*<A C*<B",          "B* C*<B"},
        {"A B<A C<B",            ""},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.before);
        make(c.before);
        file->removeUnusedPointers();
        EXPECT_EQ(describe(), c.after);
        EXPECT_EQ(count(IFCEntityType::IfcAxis2Placement3D), count(IFCEntityType::IfcLocalPlacement))
            << "each frame is removed with its placement";
        std::istringstream remaining(c.after);
        for (std::string word; remaining >> word;)
            EXPECT_THAT(frameInFile(placements[word.front()].handle), Near(originalFrame(word.front())));
        placements.clear();
    }
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), IsEmpty());
}

// A child placement would move if it lost its parent.
TEST_F(UnusedPlacements, StayIfAChildCantBeMoved) {
    make("W* A<W B*<A C*<A");
    setRelativePlacement(placements['B'].handle, {});
    file->removeUnusedPointers();
    EXPECT_EQ(describe(), "A<W B*<A C*<W W*");
    EXPECT_THAT(frameInFile(placements['C'].handle), Near(originalFrame('C')));
    EXPECT_THAT(recorder.texts(Diagnostic::Warning),
                ::testing::Contains("IFC: Unexpected error trying to modify placement, continuing."));

    setRelativePlacement(placements['A'].handle, {});
    file->removeUnusedPointers();
    EXPECT_EQ(describe(), "A<W B*<A C*<W W*");
}

TEST_F(UnusedPlacements, DontHangInCycles) {
    for (const char* cycle : {"A<A", "A*<B B<A", "A<B B<C C<A D*<A"}) {
        make(cycle);
        file->removeUnusedPointers();
        placements.clear();
    }
    EXPECT_EQ(count(IFCEntityType::IfcAnnotation), 2);
}

TEST_F(UnusedPlacements, StayWithoutInverseAttributes) {
    make("W* A<W B*<A");
    getIFCInverseManager().setUserControlled(true);
    file->removeUnusedPointers();
    getIFCInverseManager().setUserControlled(false);
    EXPECT_EQ(describe(), "A<W B*<A W*");
}

class UnusedPlacementsInIFC2x2 : public OpenFile {
protected:
    static IFCFileModelOptions ifc2x2() {
        IFCFileModelOptions options;
        options.setSchemaFile(inSourceTree("EDM/IFC2X2_ADD1.exp").c_str());
        options.setSchemaName("IFC2x2_FINAL");
        return options;
    }
    UnusedPlacementsInIFC2x2() : OpenFile(ifc2x2()) {}
};

// In IFC2x2, placements have no inverse attribute for their products, so only unreferenced ones are removed.
TEST_F(UnusedPlacementsInIFC2x2, AreRemoved) {
    IFCTransaction transaction(*file);
    const IFCAnyHandle placement = file->createLocalPlacement({}, file->createAxis2Placement3D());
    file->createAnnotation({}, {}, {}, {}, {}, placement, {});
    file->createLocalPlacement(placement, file->createAxis2Placement3D());
    transaction.commit();
    file->removeUnusedPointers();
    EXPECT_EQ(count(IFCEntityType::IfcLocalPlacement), 1);
}

}    // namespace
