#include "module/import/session/UnitReader.h"

#include "tests/module/import/ImportFile.h"

namespace {

constexpr double kFoot = 0.3048;

TEST_F(ImportFile, UnitsComeDownToFeetAndRadians) {
    struct Case {
        const char* name;
        const char* units;    // #10 and on
        double length, area, angle;
        DisplayUnitType shown;
    };
    const double metre = 1 / kFoot, squareMetre = 1 / (kFoot * kFoot), degree = 3.14159265358979323846 / 180;
    const Case cases[] = {
        {"metres", "#10=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);", metre, squareMetre, degree, DisplayUnitType::Metre},
        {"millimetres, areas in square centimetres",
         "#10=IFCSIUNIT(*,.LENGTHUNIT.,.MILLI.,.METRE.);#11=IFCSIUNIT(*,.AREAUNIT.,.CENTI.,.SQUARE_METRE.);",
         metre / 1000, squareMetre / 10000, degree, DisplayUnitType::Millimetre},
        {"kilometres", "#10=IFCSIUNIT(*,.LENGTHUNIT.,.KILO.,.METRE.);", metre * 1000, squareMetre, degree, DisplayUnitType::Foot},
        {"radians", "#10=IFCSIUNIT(*,.PLANEANGLEUNIT.,$,.RADIAN.);", metre, squareMetre, 1, DisplayUnitType::Foot},
        {"inches of feet",
         "#10=IFCCONVERSIONBASEDUNIT($,.LENGTHUNIT.,'inch',#20);#20=IFCMEASUREWITHUNIT(IFCRATIOMEASURE(0.0833333333333333),#21);"
         "#21=IFCCONVERSIONBASEDUNIT($,.LENGTHUNIT.,'FOOT',#22);#22=IFCMEASUREWITHUNIT(IFCLENGTHMEASURE(0.3048),#23);"
         "#23=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);", 1. / 12, squareMetre, degree, DisplayUnitType::Inch},
        {"no size", "#10=IFCCONVERSIONBASEDUNIT($,.LENGTHUNIT.,'FOOT',#20);#20=IFCMEASUREWITHUNIT(IFCLENGTHMEASURE(0.),#23);"
                    "#23=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);", metre, squareMetre, degree, DisplayUnitType::Foot},
        {"defined by itself",
         "#10=IFCCONVERSIONBASEDUNIT($,.LENGTHUNIT.,'FOOT',#20);#20=IFCMEASUREWITHUNIT(IFCLENGTHMEASURE(2.),#10);",
         metre, squareMetre, degree, DisplayUnitType::Foot},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        document.reset();
        const bool hasTwo = std::string(c.units).find("#11=") != std::string::npos;
        begin(std::string("#1=IFCUNITASSIGNMENT((#10") + (hasTwo ? ",#11" : "") + "));" + c.units);
        document->setAUnits(AUnits());
        readUnits(entity(1), session());
        EXPECT_NEAR(session().getLengthScale(), c.length, 1e-12 * c.length);
        EXPECT_NEAR(session().getAreaScale(), c.area, 1e-12 * c.area);
        EXPECT_NEAR(session().getAngleScale(), c.angle, 1e-15);
        EXPECT_EQ(document->getAUnits().getFormatOptions(UnitType::Length).unit, c.shown);
        importer.reset();
    }
}

}  // namespace
