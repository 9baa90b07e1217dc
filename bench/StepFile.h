// Writes STEP files of any size for benchmarks. They contain a storey of flats, each with a wall, its properties and a
// piece of faceted furniture. Each class is about as frequent as in files of real buildings.
//
//   writeStepFile("/tmp/large.ifc", 13'000);    // 1.9 million instances, 131 MB
#pragma once

#include <charconv>
#include <cmath>
#include <fstream>
#include <string>
#include <string_view>

namespace bench {

// The flats' instances are numbered from the next number on. Some programs start with numbers as high as this.
inline constexpr long kLastNumberBeforeFlats = 268'437'000;

inline constexpr std::string_view kStepBuilding = R"(ISO-10303-21;
HEADER;
FILE_DESCRIPTION(('ViewDefinition [CoordinationView]'),'2;1');
FILE_NAME('large.ifc','2024-05-01T12:00:00',('Architect'),('Office'),'','','');
FILE_SCHEMA(('IFC2X3'));
ENDSEC;
DATA;
#1=IFCPERSON($,'M\X2\00FC\X0\ller',$,$,$,$,$,$);
#2=IFCORGANIZATION($,'Office',$,$,$);
#3=IFCPERSONANDORGANIZATION(#1,#2,$);
#4=IFCAPPLICATION(#2,'1.0','Generator','Generator');
#5=IFCOWNERHISTORY(#3,#4,$,.ADDED.,$,$,$,1714564800);
#6=IFCSIUNIT(*,.LENGTHUNIT.,.MILLI.,.METRE.);
#7=IFCUNITASSIGNMENT((#6));
#8=IFCCARTESIANPOINT((0.,0.,0.));
#9=IFCDIRECTION((0.,0.,1.));
#10=IFCDIRECTION((1.,0.,0.));
#11=IFCAXIS2PLACEMENT3D(#8,#9,#10);
#12=IFCGEOMETRICREPRESENTATIONCONTEXT($,'Model',3,1.0E-5,#11,$);
#13=IFCPROJECT('0Zx4c8d1j4QvJr3Zl1n0a0',#5,'Large',$,$,$,$,(#12),#7);
#14=IFCLOCALPLACEMENT($,#11);
#15=IFCBUILDINGSTOREY('0Zx4c8d1j4QvJr3Zl1n0a1',#5,'Ground floor',$,$,#14,$,$,.ELEMENT.,0.);
#16=IFCMATERIAL('Brick');
#17=IFCMATERIALLAYER(#16,240.,$);
#18=IFCMATERIALLAYERSET((#17),$);
#19=IFCMATERIALLAYERSETUSAGE(#18,.AXIS2.,.POSITIVE.,-120.);
#20=IFCRELAGGREGATES('0Zx4c8d1j4QvJr3Zl1n0a2',#5,$,$,#13,(#15));
)";

// The records of a flat. "#" precedes numbers within the flat, and "@" those of the building; "%" stands for a new
// GlobalId.
inline constexpr std::string_view kStepFlat = R"(#1=IFCCARTESIANPOINT((1250.,4800.5,0.));
#2=IFCAXIS2PLACEMENT3D(#1,@9,@10);
#3=IFCLOCALPLACEMENT(@14,#2);
#4=IFCCARTESIANPOINT((0.,0.));
#5=IFCCARTESIANPOINT((5625.,0.));
#6=IFCPOLYLINE((#4,#5));
#7=IFCSHAPEREPRESENTATION(@12,'Axis','Curve2D',(#6));
#8=IFCCARTESIANPOINT((2812.5,0.));
#9=IFCDIRECTION((-1.,1.2246467991473532E-16));
#10=IFCAXIS2PLACEMENT2D(#8,#9);
#11=IFCRECTANGLEPROFILEDEF(.AREA.,$,#10,5625.,240.);
#12=IFCEXTRUDEDAREASOLID(#11,@11,@9,2750.);
#13=IFCSHAPEREPRESENTATION(@12,'Body','SweptSolid',(#12));
#14=IFCPRODUCTDEFINITIONSHAPE($,$,(#7,#13));
#15=IFCWALLSTANDARDCASE(%,@5,'Basic Wall:Exterior - Brick 240:184712',$,'Basic Wall:Exterior - Brick 240:512',#3,#14,'184712');
#16=IFCPROPERTYSINGLEVALUE('Reference',$,IFCIDENTIFIER('Exterior - Brick 240'),$);
#17=IFCPROPERTYSINGLEVALUE('IsExternal',$,IFCBOOLEAN(.T.),$);
#18=IFCPROPERTYSINGLEVALUE('ThermalTransmittance',$,IFCTHERMALTRANSMITTANCEMEASURE(0.2375),$);
#19=IFCPROPERTYSINGLEVALUE('FireRating','W\X2\00E4\X0\nde',IFCLABEL('F 90-A, ''nicht brennbar'''),$);
#20=IFCPROPERTYSET(%,@5,'Pset_WallCommon',$,(#16,#17,#18,#19));
#21=IFCRELDEFINESBYPROPERTIES(%,@5,$,$,(#15),#20);
#22=IFCQUANTITYLENGTH('Width','',$,240.);
#23=IFCQUANTITYAREA('GrossSideArea','',$,15.46875);
#24=IFCELEMENTQUANTITY(%,@5,'BaseQuantities',$,$,(#22,#23));
#25=IFCRELDEFINESBYPROPERTIES(%,@5,$,$,(#15),#24);
#26=IFCRELASSOCIATESMATERIAL(%,@5,$,$,(#15),@19);
#27=IFCRELCONTAINEDINSPATIALSTRUCTURE(%,@5,$,$,(#15,#32),@15);
#28=IFCFACETEDBREP(#29);
#30=IFCSHAPEREPRESENTATION(@12,'Body','Brep',(#28));
#31=IFCPRODUCTDEFINITIONSHAPE($,$,(#30));
#32=IFCFURNISHINGELEMENT(%,@5,'Table:Round 900:184713',$,'Table:Round 900:513',#3,#31,'184713');
#33=IFCPROPERTYSINGLEVALUE('Manufacturer',$,IFCLABEL('M\X2\00F6\X0\belwerkst\X2\00E4\X0\tten Nord GmbH & Co. KG'),$);
#34=IFCPROPERTYSINGLEVALUE('Description',$,IFCTEXT('Round table, oak, oiled; seats four, or six when it has to'),$);
#35=IFCPROPERTYSINGLEVALUE('URL',$,IFCTEXT('http://www.example.com/furniture/tables/round-900.html'),$);
#36=IFCPROPERTYENUMERATEDVALUE('Status',$,(IFCLABEL('New')),$);
#37=IFCPROPERTYSET(%,@5,'Pset_ManufacturerTypeInformation',$,(#33,#34,#35,#36));
#38=IFCRELDEFINESBYPROPERTIES(%,@5,$,$,(#32),#37);
#39=IFCCOLOURRGB($,0.5019607843137255,0.25098039215686274,0.);
#40=IFCSURFACESTYLERENDERING(#39,0.,$,$,$,$,IFCNORMALISEDRATIOMEASURE(0.5),IFCSPECULAREXPONENT(64.),.NOTDEFINED.);
#41=IFCSURFACESTYLE('Oak',.BOTH.,(#40));
#42=IFCPRESENTATIONSTYLEASSIGNMENT((#41));
#43=IFCSTYLEDITEM(#28,(#42),$);
)";

// Returns the records of a round table top with this many corners. Its closed shell is #29, as kStepFlat expects. The
// other records are numbered from `firstNumber`.
inline std::string makeStepTableTop(int numCorners, int firstNumber) {
    const auto makeReference = [](int n) { return '#' + std::to_string(n); };
    std::string text, faces;
    for (int i = 0; i < 2 * numCorners; ++i) {
        const double angle = 2 * 3.14159265358979323846 * (i % numCorners) / numCorners;
        char point[100];
        std::snprintf(point, sizeof point, "=IFCCARTESIANPOINT((%.10f,%.10f,%d.));\n", 450 * std::cos(angle),
                      450 * std::sin(angle), i < numCorners ? 720 : 750);
        text += makeReference(firstNumber + i) + point;
    }
    int nextNumber = firstNumber + 2 * numCorners;
    const auto addFace = [&](const std::string& loop) {
        text += makeReference(nextNumber) + "=IFCPOLYLOOP((" + loop + "));\n";
        text += makeReference(nextNumber + 1) + "=IFCFACEOUTERBOUND(" + makeReference(nextNumber) + ",.T.);\n";
        text += makeReference(nextNumber + 2) + "=IFCFACE((" + makeReference(nextNumber + 1) + "));\n";
        faces += (faces.empty() ? "" : ",") + makeReference(nextNumber + 2);
        nextNumber += 3;
    };
    std::string bottom, top;
    for (int i = 0; i < numCorners; ++i) {
        const int nextCorner = (i + 1) % numCorners;
        addFace(makeReference(firstNumber + i) + ',' + makeReference(firstNumber + nextCorner) + ',' +
                makeReference(firstNumber + numCorners + nextCorner) + ',' +
                makeReference(firstNumber + numCorners + i));
        bottom += (i ? "," : "") + makeReference(firstNumber + numCorners - 1 - i);
        top += (i ? "," : "") + makeReference(firstNumber + numCorners + i);
    }
    addFace(bottom);
    addFace(top);
    return text + "#29=IFCCLOSEDSHELL((" + faces + "));\n";
}

// Returns the number of instances in the file.
inline long writeStepFile(const std::string& path, int numFlats) {
    constexpr int kCorners = 20, kInstancesPerFlat = 43 + 2 * kCorners + 3 * (kCorners + 2), kInstancesOfBuilding = 20;
    const std::string flat = std::string(kStepFlat) + makeStepTableTop(kCorners, 44);
    std::ofstream file(path, std::ios::binary);
    file << kStepBuilding;
    std::string text;
    long globalId = 0;
    for (int i = 0; i < numFlats; ++i) {
        const long lastNumberBeforeFlat = kLastNumberBeforeFlats + static_cast<long>(i) * kInstancesPerFlat;
        for (const char* position = flat.data(); *position; ++position) {
            char buffer[32];
            if (*position == '%') {
                std::snprintf(buffer, sizeof buffer, "'1%021ld'", ++globalId);
                text += buffer;
            } else if (*position == '#' || *position == '@') {
                long n = 0;
                const bool isOfFlat = *position == '#';
                position = std::from_chars(position + 1, flat.data() + flat.size(), n).ptr - 1;
                text += '#';
                text.append(
                    buffer,
                    std::to_chars(buffer, buffer + sizeof buffer, n + (isOfFlat ? lastNumberBeforeFlat : 0)).ptr);
            } else {
                text += *position;
            }
        }
        if (text.size() > 1'000'000 || i + 1 == numFlats) {
            file << text;
            text.clear();
        }
    }
    file << "ENDSEC;\nEND-ISO-10303-21;\n";
    return kInstancesOfBuilding + static_cast<long>(numFlats) * kInstancesPerFlat;
}

}    // namespace bench
