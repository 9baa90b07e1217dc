// A new document with an empty set of element creators. Lengths are in feet.
//
//   set.addCreator(10, std::move(wall));
//   create();
//   expectBody(10, 144, {0, -0.4, 0}, {20, 0.4, 9});
#pragma once

#include "host/document/display/GGroup.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/session/ProgressIndicatorWrapper.h"
#include "tests/module/import/ImportFile.h"

class CreatorTest : public ::testing::Test {
protected:
    // Expects 0 even where single creators fail, since those are reported as warnings of the
    // session. A test may add more creators and call this again.
    void create() {
        ProgressIndicatorWrapper progress("");
        EXPECT_EQ(set.createAllElements(progress), 0);
    }
    template <class Kind = Element>
    Kind* find(ElementCreatorId id) const {
        return document->getElementAs<Kind>(set.findElementId(id));
    }

    // Checks both volume and box, because neither is enough alone: an opening leaves the box as it
    // is, and a shifted body keeps its volume.
    void expectBody(ElementCreatorId id, double volume, const XYZ& min, const XYZ& max) const {
        const Element* element = find(id);
        // Ends this check before a missing element or body is dereferenced; the calling test
        // continues.
        ASSERT_TRUE(element && element->getGRep());
        EXPECT_NEAR(element->getGRep()->getVolume(), volume, 1e-6);
        BBox box;
        ASSERT_EQ(element->getGRep()->getBBox(box), 0);
        EXPECT_TRUE(vecAlmostEqual(box.min, min, 1e-6)) << box.min.x << ' ' << box.min.y << ' ' << box.min.z;
        EXPECT_TRUE(vecAlmostEqual(box.max, max, 1e-6)) << box.max.x << ' ' << box.max.y << ' ' << box.max.z;
    }

    // The order of these members matters. The session is built from the document and `scale`, and
    // `set` refers to a part of the session, so each has to come after what it uses. Destruction
    // runs in reverse, so the session goes before the document.
    const std::unique_ptr<ADocument> document = createNewProject();
    ItfImportExportInfo scale;
    ImportSession session{document.get(), scale};
    ElementCreatorSet& set = session.getElemCreatorSet();
};
