#include "host/components/Sweeps.h"
#include "tests/host/components/Samples.h"

namespace {

Sketch* draw(ADocument& document, std::initializer_list<XYZ> corners) {
    const CurveLoop loop[] = {CurveLoop::polygon(corners)};
    return createSketchForCurveLoops(document, loop);
}

}  // namespace

TEST(BlendElem, MakesAnObliquePrism) {
    ADocument document;
    const Sketch* bottom = draw(document, {{0, 0, 0}, {2, 0, 0}, {2, 1, 0}, {0, 1, 0}});
    const Sketch* top = draw(document, {{0, 3, 0}, {2, 3, 0}, {2, 4, 0}, {0, 4, 0}});
    BlendElem& blend = document.add(std::make_unique<BlendElem>(bottom->getId(), top->getId()));
    blend.setBlendParam(1, 4);
    ASSERT_EQ(blend.makeConsistent(), 0);
    ASSERT_TRUE(blend.getGeometry());
    EXPECT_NEAR(blend.getGeometry()->getVolume(), 8, 1e-9);
    Outline box;
    ASSERT_EQ(blend.getGeometry()->computeBBoxes(box), 0);
    EXPECT_TRUE(vecAlmostEqual(box.max, {2, 4, 4}));
}

TEST(GenSweep, SaysWhatIsWrongWithItsSketch) {
    ADocument document;
    Sketch& sketch = document.add(std::make_unique<Sketch>(createNewSketchPlane(document, Plane()).getId()));
    const ExtrusionElem& prism = document.add(std::make_unique<ExtrusionElem>(sketch.getId(), 0, 1));
    EXPECT_EQ(prism.checkSketchValidity(), kSketchEmpty);
    ASSERT_EQ(addCurveLoopToSketch(CurveLoop::polygon({{0, 0, 0}, {4, 0, 0}, {4, 4, 0}, {0, 4, 0}}), sketch), 0);
    EXPECT_EQ(prism.checkSketchValidity(), 0);
    ASSERT_EQ(addCurveLoopToSketch(CurveLoop::polygon({{2, 2, 0}, {6, 2, 0}, {6, 3, 0}, {2, 3, 0}}), sketch), 0);
    EXPECT_EQ(prism.checkSketchValidity(), kSketchCrosses);
    sketch.addCurve(GLine({9, 9, 0}, {9, 10, 0}));
    EXPECT_EQ(prism.checkSketchValidity(), kSketchOpen);
    EXPECT_EQ(document.regenerate(RegenerateOptions("test")), 1);
}
