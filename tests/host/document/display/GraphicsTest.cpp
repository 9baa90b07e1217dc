#include <gmock/gmock.h>

#include "host/document/display/GGroup.h"
#include "host/document/display/GVisitor.h"

using testing::ElementsAre;

namespace {

std::unique_ptr<GLine> makeLine(double length) { return std::make_unique<GLine>(XYZ(0, 0, 0), XYZ(length, 0, 0)); }

// Prints the lengths of lines, and "(" and ")" around groups.
class NodePrinter : public GVisitor {
public:
    void visit(const GNode& node) override {
        if (!isExcluded(node)) actions().act(*this, node);
    }
    std::string text;

private:
    void printLine(const GNode& node) {
        text += std::to_string(static_cast<int>(static_cast<const GLine&>(node).approxLength()));
    }
    void printGroup(const GNode& node) {
        text += '(';
        node.traverseSubnodes(*this);
        text += ')';
    }
    static const GVisitorActionMap<NodePrinter>& actions() {
        static const GVisitorActionMap<NodePrinter> map([](auto& map) {
            map[GNodeType::Line] = &NodePrinter::printLine;
            map[GNodeType::Group] = &NodePrinter::printGroup;
        });
        return map;
    }
};

}    // namespace

TEST(GVisitor, CallsTheActionOfEachNodeTypeOrVisitsItsSubnodes) {
    GRep rep;
    auto group = std::make_unique<GGroup>();
    group->attachSubNode(makeLine(2));
    auto excludedLine = makeLine(3);
    excludedLine->setDisplayCode(2);
    group->attachSubNode(std::move(excludedLine));
    rep.attachSubNode(makeLine(1));
    rep.attachSubNode(std::move(group));
    rep.attachSubNode(nullptr);
    NodePrinter printer;
    printer.visit(rep);
    EXPECT_EQ(printer.text, "1(2)");
}

TEST(GRep, AppliesInstanceTransformsAndViewFilters) {
    auto symbol = std::make_shared<GRep>();
    symbol->attachSubNode(makeLine(4));
    FamElemVisibility inPlans(false);
    inPlans.set(FamElemVisibility::Plan, true);
    auto swing = std::make_unique<GFilter>(inPlans);
    swing->attachSubNode(makeLine(50));
    symbol->attachSubNode(std::move(swing));

    GRep rep;
    const Trf quarterTurn({0, 1, 0}, {-1, 0, 0}, {0, 0, 1}, {7, 0, 0});
    rep.attachSubNode(std::make_unique<GInstance>(symbol, quarterTurn));
    BBox box;
    ASSERT_EQ(rep.getBBox(box), 0);
    EXPECT_TRUE(vecAlmostEqual(box.min, {7, 0, 0}));
    EXPECT_TRUE(vecAlmostEqual(box.max, {7, 4, 0}));

    std::vector<double> lengths;
    const auto measure = [&](const GNode& node, const Trf&) {
        lengths.push_back(static_cast<const GCurve&>(node).approxLength());
    };
    forEachNode(rep, measure, {.viewType = GFilterTestData::Plan});
    EXPECT_THAT(lengths, ElementsAre(4, 50));
    EXPECT_NE(GRep().getBBox(box), 0);
}

TEST(GGroup, OwnsItsNodesUntilTheyAreDetached) {
    GGroup group;
    for (int i : {1, 2, 3}) group.attachSubNode(makeLine(i));
    const GNode* second = group.getSubNode(1);
    const GGroup copy = group;
    EXPECT_EQ(group.detachSubNodesInOrder().at(1).get(), second);
    EXPECT_EQ(group.numSubNodes(), 0);
    EXPECT_EQ(copy.numSubNodes(), 3);
}
