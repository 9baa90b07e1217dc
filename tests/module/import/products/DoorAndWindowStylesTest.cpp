#include "module/import/products/DoorAndWindowStyles.h"

#include "tests/module/import/ImportFile.h"

namespace {

class DoorAndWindowStyles : public ImportFile {
protected:
    // Reads a style from a file whose unit of length is 2 feet. `properties` are entities without their numbers, which
    // this function adds.
    DoorWindowData read(const std::string& style, const std::string& properties) {
        std::string data, ids;
        std::istringstream stream(properties);
        int id = 10;
        for (std::string property; std::getline(stream, property, ';'); ++id) {
            data += "#" + std::to_string(id) + "=" + property + ";";
            ids += (ids.empty() ? "#" : ",#") + std::to_string(id);
        }
        begin("#1=" + style + "('style',$,'S',$,$,(" + ids + "),$,$," +
              (style == "IFCDOORSTYLE" ? ".ROLLINGUP.,.WOOD." : ".WOOD.,.SINGLE_PANEL.") + ",.F.,.F.);" + data);
        DoorWindowData result;
        readDoorOrWindowStyle(entity(1), 2, result);
        return result;
    }
};

TEST_F(DoorAndWindowStyles, ListDoorLeavesFromLeftToRight) {
    const auto leaf = [](const char* depth, const char* width, const char* position) {
        return std::string("IFCDOORPANELPROPERTIES('p',$,$,$,") + depth + ",.SWINGING.," + width + ",." + position +
               ".,$);";
    };
    struct Case {
        const char* name;
        std::string leaves;
        std::vector<std::pair<double, double>> depthsAndWidths;
    };
    const Case cases[] = {
        {"one, that says too little", leaf("0.04", "0.8", "MIDDLE"), {{0.08, 1}}},
        {"two", leaf("0.04", "0.4", "LEFT") + leaf("0.05", "0.6", "RIGHT"), {{0.08, 0.4}, {0.1, 0.6}}},
        {"the right one first", leaf("0.05", "0.6", "RIGHT") + leaf("0.04", "0.4", "LEFT"), {{0.08, 0.4}, {0.1, 0.6}}},
        {"rounded", leaf("$", "0.33333", "LEFT") + leaf("$", "0.66666", "RIGHT"), {{0, 0.33333}, {0, 0.66666}}},
        {"narrower than the door", leaf("$", "0.3", "LEFT") + leaf("$", "0.6", "RIGHT"), {{0, 0.5}, {0, 0.5}}},
        {"without widths", leaf("-1.", "$", "LEFT") + leaf("$", "$", "RIGHT"), {{0, 0.5}, {0, 0.5}}},
        {"a third",
         leaf("0.1", "0.4", "LEFT") + leaf("0.1", "0.6", "MIDDLE") + leaf("0.1", "0.5", "RIGHT"),
         {{0.2, 0.4}, {0.2, 0.6}}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const DoorWindowData style = read("IFCDOORSTYLE", c.leaves);
        EXPECT_EQ(style.operationType, "ROLLINGUP");
        ASSERT_EQ(style.doorPanels.size(), c.depthsAndWidths.size());
        for (std::size_t i = 0; i < style.doorPanels.size(); ++i)
            EXPECT_EQ(std::pair(style.doorPanels[i].depth, style.doorPanels[i].width), c.depthsAndWidths[i]);
    }
}

// The order matters, because windows are built like their first panel.
TEST_F(DoorAndWindowStyles, ListWindowPanelsFromLeftToRight) {
    const DoorWindowData style = read("IFCWINDOWSTYLE",
                                      "IFCWINDOWPANELPROPERTIES('p',$,$,$,.FIXEDCASEMENT.,.RIGHT.,0.03,0.04,$);"
                                      "IFCWINDOWPANELPROPERTIES('p',$,$,$,.FIXEDCASEMENT.,.LEFT.,0.05,0.04,$);");
    ASSERT_EQ(style.windowPanels.size(), 2u);
    EXPECT_EQ(style.windowPanels[0].frameDepth, 0.1);
}

TEST_F(DoorAndWindowStyles, OmitFramesThatAreTooThin) {
    struct Case {
        const char* name;
        std::string lining, frame;
        double liningDepth, liningThickness, frameDepth;
    };
    const Case cases[] = {
        {"both", "0.05,0.07", "0.03,0.04", 0.1, 0.14, 0.06},
        {"thin ones", "0.05,0.001", "0.001,0.1", 0, 0, 0},
        {"no values", "$,$", "$,0.1", 0, 0, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const DoorWindowData style =
            read("IFCWINDOWSTYLE", "IFCWINDOWLININGPROPERTIES('l',$,$,$," + c.lining +
                                       ",$,$,$,$,$,$,$);"
                                       "IFCWINDOWPANELPROPERTIES('p',$,$,$,.FIXEDCASEMENT.,.MIDDLE.," +
                                       c.frame + ",$);");
        EXPECT_EQ(style.operationType, "SINGLE_PANEL");
        EXPECT_EQ(style.liningDepth, c.liningDepth);
        EXPECT_EQ(style.liningThickness, c.liningThickness);
        ASSERT_EQ(style.windowPanels.size(), 1u);
        EXPECT_EQ(style.windowPanels[0].frameDepth, c.frameDepth);
    }
}

}    // namespace
