/*
 * Checks the reader of ifcXML documents by the records, counts and log that it yields. The tests
 * put instances into a whole document with xmlOf, read it through the fixture and compare the
 * records, which are written in STEP form. They go from forms that must be read without a message,
 * over faults that cost a value or an instance, to documents that must be refused; the last ones
 * read in pieces and under heavy load. Refusals and faults are separate: a refused document gives
 * a status, while a faulty one is read and its faults are counted.
 */
#include "sdai/xml/XmlReader.h"

#include "sdai/store/Status.h"
#include "tests/sdai/xml/XmlReading.h"

using namespace sdai;
using sdai::testing::XmlResult;
using sdai::testing::xmlOf;

namespace {

class XmlReaderTest : public sdai::testing::XmlReading {};

// in holds only the instances; xmlOf adds the document around them. out is the expected list of
// records, in the order in which the instances begin in the document, so an outer instance comes
// before those nested in it.
struct XmlCase {
    const char* name;
    std::string in;
    std::string out;
    int errors = 0;
    int warnings = 0;
};

const std::string kPoint = "<IfcCartesianPoint id='i1'><Coordinates>1. 2.</Coordinates></IfcCartesianPoint>";
const std::string kPointRecord = "#1=IFCCARTESIANPOINT((1.,2.));\n";

// NominalValue is a select, so value has to name its own type by an element, as IfcLabel does;
// bare text is kept as a string with a warning.
std::string property(const std::string& value) {
    return "<IfcPropertySingleValue id='i1'><Name>A</Name><NominalValue>" + value +
           "</NominalValue></IfcPropertySingleValue>";
}

// An id made of i and a number gives the record that number. Other ids, such as _a or i07, and
// instances without an id get the lowest numbers that are free, in document order. Ids further on
// count as well: with _a, i07 and i1 in this order, _a becomes #2 and i07 #3, as 1 belongs to the
// last. In the same way x and y beside i2 become #1 and #3.
TEST_F(XmlReaderTest, AcceptsEveryFormThatProgramsWrite) {
    const XmlCase cases[] = {
        // --- instances and references ---
        {"reference back",
         kPoint +
             "<IfcVertexPoint id='i2'><VertexGeometry><IfcCartesianPoint xsi:nil='true' ref='i1'/></VertexGeometry></IfcVertexPoint>",
         kPointRecord + "#2=IFCVERTEXPOINT(#1);\n"},
        {"reference ahead",
         "<IfcVertexPoint id='i2'><VertexGeometry><IfcCartesianPoint ref='i1' xsi:nil='true'/></VertexGeometry></IfcVertexPoint>" +
             kPoint,
         "#2=IFCVERTEXPOINT(#1);\n" + kPointRecord},
        {"nested",
         "<IfcVertexPoint id='i2'><VertexGeometry>" + kPoint +
             "</VertexGeometry></IfcVertexPoint>"
             "<IfcVertexPoint id='i3'><VertexGeometry><IfcCartesianPoint xsi:nil='true' ref='i1'/></VertexGeometry></IfcVertexPoint>",
         "#2=IFCVERTEXPOINT(#1);\n" + kPointRecord + "#3=IFCVERTEXPOINT(#1);\n"},
        {"ids without a number",
         "<IfcVertexPoint id='_a'><VertexGeometry><IfcCartesianPoint xsi:nil='true' ref='i07'/></VertexGeometry></IfcVertexPoint>"
         "<IfcCartesianPoint id='i07'/>" +
             kPoint,
         "#2=IFCVERTEXPOINT(#3);\n#3=IFCCARTESIANPOINT($);\n" + kPointRecord},
        {"no id", "<IfcVertexPoint><VertexGeometry><IfcCartesianPoint/></VertexGeometry></IfcVertexPoint>",
         "#1=IFCVERTEXPOINT(#2);\n#2=IFCCARTESIANPOINT($);\n"},
        {"large numbers",
         "<IfcCartesianPoint id='i2147483647'/><IfcCartesianPoint id='i2'/><IfcCartesianPoint id='x'/><IfcCartesianPoint id='y'/>",
         "#2147483647=IFCCARTESIANPOINT($);\n#2=IFCCARTESIANPOINT($);\n#1=IFCCARTESIANPOINT($);\n#3=IFCCARTESIANPOINT($);\n"},
        {"with a prefix",
         "<ifc:IfcCartesianPoint id='i1'><ifc:Coordinates>1. 2.</ifc:Coordinates></ifc:IfcCartesianPoint>",
         kPointRecord},

        // --- values ---
        {"attributes in any order",
         "<IfcPerson id='i1'><GivenName>B</GivenName><Id>x</Id><FamilyName>A</FamilyName></IfcPerson>",
         "#1=IFCPERSON('x','A','B',$,$,$,$,$);\n"},
        {"empty and unset texts", "<IfcPerson id='i1'><Id></Id><FamilyName/><GivenName xsi:nil='true'/></IfcPerson>",
         "#1=IFCPERSON('','',$,$,$,$,$,$);\n"},
        {"texts as they are", "<IfcPerson id='i1'><Id> a &lt;&#x41;&#66;<![CDATA[<&amp;]]> </Id></IfcPerson>",
         "#1=IFCPERSON(' a <AB<&amp; ',$,$,$,$,$,$,$);\n"},
        {"enumeration, boolean",
         "<IfcFaceOuterBound id='i1'><Orientation>false</Orientation></IfcFaceOuterBound><IfcSIUnit id='i2'><UnitType>lengthunit</UnitType><Name>metre</Name></IfcSIUnit>",
         "#1=IFCFACEOUTERBOUND($,.F.);\n#2=IFCSIUNIT(*,.LENGTHUNIT.,$,.METRE.);\n"},
        {"logical", "<IfcShapeAspect id='i1'><ProductDefinitional>unknown</ProductDefinitional></IfcShapeAspect>",
         "#1=IFCSHAPEASPECT($,$,$,.U.,$);\n"},
        {"numbers", "<IfcCartesianPoint id='i1'><Coordinates>1 -2.50 +1.5E-7</Coordinates></IfcCartesianPoint>",
         "#1=IFCCARTESIANPOINT((1.,-2.5,1.5E-7));\n"},
        {"typed values", property("<IfcLabel>Brick</IfcLabel>"),
         "#1=IFCPROPERTYSINGLEVALUE('A',$,IFCLABEL('Brick'),$);\n"},
        {"typed aggregate", property("<IfcComplexNumber ex:cType='array'>1. 2.</IfcComplexNumber>"),
         "#1=IFCPROPERTYSINGLEVALUE('A',$,IFCCOMPLEXNUMBER((1.,2.)),$);\n"},
        {"name of the select too", property("<IfcValue><IfcLabel>x</IfcLabel></IfcValue>"),
         "#1=IFCPROPERTYSINGLEVALUE('A',$,IFCLABEL('x'),$);\n"},
        {"name of the only type", "<IfcPerson id='i1'><Id><IfcIdentifier>x</IfcIdentifier></Id></IfcPerson>",
         "#1=IFCPERSON('x',$,$,$,$,$,$,$);\n"},
        {"binary",
         "<IfcPixelTexture id='i1'><Pixel><ex:hexBinary-wrapper>ff00Ff00</ex:hexBinary-wrapper></Pixel></IfcPixelTexture>",
         "#1=IFCPIXELTEXTURE($,$,$,$,$,$,$,(\"0FF00FF00\"));\n"},

        // --- aggregates ---
        {"in elements",
         "<IfcCartesianPoint id='i1'><Coordinates ex:cType='list'><IfcLengthMeasure ex:pos='0'>1.</IfcLengthMeasure>"
         "<IfcLengthMeasure ex:pos='1'>2.</IfcLengthMeasure></Coordinates></IfcCartesianPoint>",
         kPointRecord},
        {"in any order",
         "<IfcCartesianPoint id='i1'><Coordinates ex:cType='list'>\n<IfcLengthMeasure pos='1'>2.</IfcLengthMeasure>\n"
         "<IfcLengthMeasure pos='0'>1.</IfcLengthMeasure>\n</Coordinates></IfcCartesianPoint>",
         kPointRecord},
        {"in wrappers",
         "<IfcDirection id='i1'><DirectionRatios ex:cType='list'><ex:double-wrapper pos='0'>1.</ex:double-wrapper>"
         "<ex:double-wrapper>0.</ex:double-wrapper></DirectionRatios></IfcDirection>",
         "#1=IFCDIRECTION((1.,0.));\n"},
        {"in its own type",
         "<IfcSite id='i1'><RefLatitude><IfcCompoundPlaneAngleMeasure>24 28 0</IfcCompoundPlaneAngleMeasure></RefLatitude></IfcSite>",
         "#1=IFCSITE($,$,$,$,$,$,$,$,$,(24,28,0),$,$,$,$);\n"},
        {"of texts",
         "<IfcPostalAddress id='i1'><AddressLines ex:cType='list'><IfcLabel ex:pos='0'>a b</IfcLabel><IfcLabel ex:pos='1'/></AddressLines></IfcPostalAddress>",
         "#1=IFCPOSTALADDRESS($,$,$,$,('a b',''),$,$,$,$,$);\n"},
        {"of instances",
         kPoint + "<IfcPolyline id='i2'><Points ex:cType='list'><IfcCartesianPoint ex:pos='0' xsi:nil='true' ref='i1'/>"
                  "<IfcCartesianPoint ex:pos='1' id='i3'/></Points></IfcPolyline>",
         kPointRecord + "#2=IFCPOLYLINE((#1,#3));\n#3=IFCCARTESIANPOINT($);\n"},
        {"of selects",
         "<IfcTrimmedCurve id='i2'><Trim1 ex:cType='set'><IfcCartesianPoint xsi:nil='true' ref='i1'/><IfcParameterValue>0.5</IfcParameterValue></Trim1></IfcTrimmedCurve>" +
             kPoint,
         "#2=IFCTRIMMEDCURVE($,(#1,IFCPARAMETERVALUE(0.5)),$,$,$);\n" + kPointRecord},
        {"empty", "<IfcPolyline id='i1'><Points ex:cType='list'/></IfcPolyline>", "#1=IFCPOLYLINE(());\n"},
    };
    // An empty text element gives '', while xsi:nil gives $, like an attribute that is absent.
    // Members of an aggregate are ordered by pos, so 2. at pos 1 and 1. at pos 0 give (1.,2.).
    // Binary digits are written in capitals behind a 0, the STEP count of unused bits. The * of
    // IFCSIUNIT stands for Dimensions, which is derived.
    for (const XmlCase& c : cases) {
        SCOPED_TRACE(c.name);
        const XmlResult result = read(xmlOf(c.in));
        EXPECT_EQ(result.records, c.out);
        EXPECT_EQ(result.errors + result.warnings, 0) << result.log;
    }
}

// As a rule a warning means that the content was kept in some form, and an error that something
// was left out. An Elevation of high is stored as the text 'high' with a warning, while IfcChair
// is dropped with an error. Only the faulty element itself goes: the point inside IfcChair still
// becomes #1. A list that loses a member closes up, as in ((#2)), and a single attribute becomes
// $.
TEST_F(XmlReaderTest, KeepsAsMuchAsPossibleOfFaultyContent) {
    const XmlCase cases[] = {
        // --- faults that cost nothing important ---
        {"no number", "<IfcBuildingStorey id='i1'><Elevation>high</Elevation></IfcBuildingStorey>",
         "#1=IFCBUILDINGSTOREY($,$,$,$,$,$,$,$,$,'high');\n", 0, 1},
        {"no whole number", "<IfcStairFlight id='i1'><NumberOfRiser>1.5</NumberOfRiser></IfcStairFlight>",
         "#1=IFCSTAIRFLIGHT($,$,$,$,$,$,$,$,1.5,$,$,$);\n", 0, 1},
        {"unknown literal", "<IfcSIUnit id='i1'><UnitType>smellunit</UnitType></IfcSIUnit>",
         "#1=IFCSIUNIT(*,.SMELLUNIT.,$,$);\n", 0, 1},
        {"select without type", property("Brick"), "#1=IFCPROPERTYSINGLEVALUE('A',$,'Brick',$);\n", 0, 1},
        {"select in a wrapper", property("<ex:string-wrapper>5</ex:string-wrapper>"),
         "#1=IFCPROPERTYSINGLEVALUE('A',$,'5',$);\n", 0, 1},
        {"reference on a value", property("<IfcLabel ref='i9'>x</IfcLabel>"),
         "#1=IFCPROPERTYSINGLEVALUE('A',$,IFCLABEL('x'),$);\n"},
        {"wrong entity",
         kPoint + "<IfcPolyline id='i2'><Points><IfcPolyline xsi:nil='true' ref='i2'/></Points></IfcPolyline>",
         kPointRecord + "#2=IFCPOLYLINE((#2));\n", 0, 1},
        {"abstract entity", "<IfcProduct id='i1'/>", "#1=IFCPRODUCT($,$,$,$,$,$,$);\n", 0, 1},
        {"empty value", "<IfcBuildingStorey id='i1'><Elevation/></IfcBuildingStorey>",
         "#1=IFCBUILDINGSTOREY($,$,$,$,$,$,$,$,$,$);\n", 0, 1},
        {"derived value", "<IfcSIUnit id='i1'><Dimensions><IfcDimensionalExponents id='i2'/></Dimensions></IfcSIUnit>",
         "#1=IFCSIUNIT(*,$,$,$);\n#2=IFCDIMENSIONALEXPONENTS($,$,$,$,$,$,$);\n", 0, 1},

        // --- as little as possible is lost by each fault ---
        {"unknown entity", "<IfcChair id='i9'><Legs>" + kPoint + "</Legs></IfcChair>", kPointRecord, 1},
        {"unknown attribute", "<IfcPerson id='i2'><Hat>" + kPoint + "</Hat><Id>x</Id></IfcPerson>",
         "#2=IFCPERSON('x',$,$,$,$,$,$,$);\n" + kPointRecord, 1},
        {"second value", "<IfcPerson id='i1'><Id>x</Id><Id>y</Id></IfcPerson>", "#1=IFCPERSON('x',$,$,$,$,$,$,$);\n",
         1},
        {"two instances in one",
         "<IfcVertexPoint id='i2'><VertexGeometry>" + kPoint +
             "<IfcCartesianPoint id='i3'/></VertexGeometry></IfcVertexPoint>",
         "#2=IFCVERTEXPOINT(#1);\n" + kPointRecord + "#3=IFCCARTESIANPOINT($);\n", 1},
        {"reference to nothing",
         "<IfcPolyline id='i1'><Points><IfcCartesianPoint xsi:nil='true' ref='i9'/><IfcCartesianPoint id='i2'/></Points></IfcPolyline>",
         "#1=IFCPOLYLINE((#2));\n#2=IFCCARTESIANPOINT($);\n", 1},
        {"reference to nothing, beside an instance without an id",
         "<IfcVertexPoint id='i1'><VertexGeometry><IfcCartesianPoint xsi:nil='true' ref='i2'/></VertexGeometry></IfcVertexPoint><IfcCartesianPoint/>",
         "#1=IFCVERTEXPOINT($);\n#3=IFCCARTESIANPOINT($);\n", 1},
        {"missing instance in a typed value", property("<IfcLabel><IfcPerson xsi:nil='true' ref='i9'/></IfcLabel>"),
         "#1=IFCPROPERTYSINGLEVALUE('A',$,$,$);\n", 1},
        {"id used twice",
         kPoint +
             "<IfcCartesianPoint id='i1'/><IfcPolyline id='i2'><Points><IfcCartesianPoint xsi:nil='true' ref='i1'/></Points></IfcPolyline>",
         kPointRecord + "#3=IFCCARTESIANPOINT($);\n#2=IFCPOLYLINE((#1));\n", 1},
        {"text among instances", "stray" + kPoint, kPointRecord, 1},
        {"text among attributes", "<IfcPerson id='i1'>stray<Id>x</Id>and more</IfcPerson>",
         "#1=IFCPERSON('x',$,$,$,$,$,$,$);\n", 2},
        {"text among members",
         "<IfcCartesianPoint id='i1'><Coordinates>1. <IfcLengthMeasure>2.</IfcLengthMeasure></Coordinates></IfcCartesianPoint>",
         "#1=IFCCARTESIANPOINT((2.));\n", 1},
        {"unknown element in a value", property("<IfcSmell>x</IfcSmell>"), "#1=IFCPROPERTYSINGLEVALUE('A',$,$,$);\n", 1,
         1},
        {"number beyond all", "<IfcBuildingStorey id='i1'><Elevation>1E999</Elevation></IfcBuildingStorey>",
         "#1=IFCBUILDINGSTOREY($,$,$,$,$,$,$,$,$,'1E999');\n", 0, 1},
        {"no numbers at all", "<IfcCartesianPoint id='i1'><Coordinates>NaN INF</Coordinates></IfcCartesianPoint>",
         "#1=IFCCARTESIANPOINT(('NaN','INF'));\n", 0, 2},
    };
    // A number that is only referred to is taken as well: beside a reference to a missing i2, the
    // instance without an id becomes #3, so the reference can't reach it by chance. When i1 occurs
    // twice, the first keeps #1 and the references, and the second gets the next free number, #3,
    // since i2 has #2.
    for (const XmlCase& c : cases) {
        SCOPED_TRACE(c.name);
        const XmlResult result = read(xmlOf(c.in));
        EXPECT_EQ(result.records, c.out);
        EXPECT_EQ(result.errors, c.errors) << result.log;
        EXPECT_EQ(result.warnings, c.warnings) << result.log;
    }
}

TEST_F(XmlReaderTest, ReportsFaultsWithLineAndInstance) {
    const XmlResult result = read(xmlOf("<IfcChair/>\n<IfcPerson id='i7'>\n<Hat/>\n</IfcPerson>\n"));
    EXPECT_EQ(result.log,
              "Read\n"
              "1 instances of IFC2X3\n"
              "line 4: error: the schema has no such entity, left out: <IfcChair/>\n"
              "line 6, #7: error: IfcPerson: the entity has no such attribute, left out: <Hat/>\n"
              "2 errors, 0 warnings\n");
}

TEST_F(XmlReaderTest, TakesTheSchemaFromTheNamespace) {
    struct {
        const char* schemaNamespace;
        const char* schema;    // the only one of three schemas that accepts the document
    } cases[] = {
        {"http://www.iai-tech.org/ifcXML/IFC2x3/FINAL", "IFC2X3_TC1.exp"},
        {"http://www.iai-international.org/ifcXML2/RC2/IFC2X3", "IFC2X3_TC1.exp"},
        {"http://www.iai-international.org/ifcXML2/FINAL/IFC2X3", "IFC2X3_TC1.exp"},
        {"http://www.iai-tech.org/ifcXML/IFC2x2/FINAL", "IFC2X2_ADD1.exp"},
        {"http://www.iai-tech.org/ifcXML/IFC2x/FINAL", "IFC2X_PROXY.exp"},
        {"urn:something-else", "IFC2X3_TC1.exp"},    // here and below, the configuration names the schema
        {"http://www.buildingsmart-tech.org/ifcXML/IFC4/final", "IFC2X3_TC1.exp"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.schemaNamespace);
        for (const char* schema : {"IFC2X3_TC1.exp", "IFC2X2_ADD1.exp", "IFC2X_PROXY.exp"}) {
            SCOPED_TRACE(schema);
            // If the schema is refused, the rest of the document isn't read, so it may be broken.
            const bool isExpected = std::string(schema) == c.schema;
            // The element broken has no end tag, so going on into it would end in kBadSyntax and
            // not in kNoSuchSchema.
            const std::string instances = isExpected ? "<IfcCartesianPoint id='i1'/>" : "<broken>";
            EXPECT_EQ(read(xmlOf(instances, c.schemaNamespace), sdai::testing::ifcSchema(schema)).refusal,
                      isExpected ? 0 : kNoSuchSchema);
        }
    }
}

TEST_F(XmlReaderTest, ReadsTheHeader) {
    // A semicolon separates names within one element, so two author elements give three authors,
    // A, B and C. The organization holds the control character 0001 as a STEP escape, as XML 1.0
    // can't hold it directly; it must be decoded on reading, or its backslashes would be doubled
    // in the record. The unknown hat costs one warning.
    const std::string header =
        "<ex:iso_10303_28_header><ex:name>house</ex:name><ex:author>A</ex:author><ex:author>B; C</ex:author>"
        "<ex:organization>C &amp;\\X2\\0001\\X0\\ D</ex:organization><ex:hat/></ex:iso_10303_28_header>";
    std::string document = xmlOf("");
    const XmlResult result = read(document.insert(document.find("<uos"), header));
    ASSERT_EQ(result.refusal, 0);
    EXPECT_EQ(result.warnings, 1) << result.log;
    std::string records = sdai::testing::recordsOf(*result.models.header);
    EXPECT_NE(records.find("=FILE_DESCRIPTION($,'2;1');\n"), records.npos) << records;
    EXPECT_NE(records.find("=FILE_NAME('house',$,('A','B','C'),('C &\\X2\\0001\\X0\\ D'),$,$,$);\n"), records.npos)
        << records;
    EXPECT_NE(records.find("=FILE_SCHEMA(('IFC2X3'));\n"), records.npos) << records;
}

TEST_F(XmlReaderTest, ReadsCommonEncodings) {
    const std::string utf8 = "<IfcPerson id='i1'><Id>M\xC3\xBCller \xE2\x82\xAC</Id></IfcPerson>";
    const std::string expected = "#1=IFCPERSON('M\\X2\\00FC\\X0\\ller \\X2\\20AC\\X0\\',$,$,$,$,$,$,$);\n";
    const auto declareEncoding = [](std::string document, const std::string& encoding) {
        return document.insert(document.find("?>"), " encoding=\"" + encoding + '"');
    };
    // FF FE is the mark of little-endian UTF-16, so each character has its low byte first: €
    // (20AC) is AC 20.
    std::string utf16 = "\xFF\xFE";
    // The characters 1 and 2 mark the places of ü and €, which UTF-8 would spread over several
    // bytes; the others are ASCII and just get a zero byte.
    for (char c : declareEncoding(xmlOf("<IfcPerson id='i1'><Id>M\1ller \2</Id></IfcPerson>"), "UTF-16")) {
        utf16 += c == 1 ? std::string("\xFC\0", 2) : c == 2 ? std::string("\xAC\x20", 2) : std::string{c, '\0'};
    }
    // ISO 8859-1 has no €, so it is written as the reference 8364, which is 0x20AC. Windows-1252
    // has it as the byte 0x80.
    struct {
        const char* name;
        std::string document;
    } cases[] = {
        {"undeclared", xmlOf(utf8)},
        {"with a mark", "\xEF\xBB\xBF" + xmlOf(utf8)},
        {"UTF-16", utf16},
        {"Latin-1", declareEncoding(xmlOf("<IfcPerson id='i1'><Id>M\xFCller &#8364;</Id></IfcPerson>"), "ISO-8859-1")},
        {"Windows-1252",
         declareEncoding(xmlOf("<IfcPerson id='i1'><Id>M\xFCller \x80</Id></IfcPerson>"), "windows-1252")},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(read(c.document).records, expected);
    }
}

std::string repeat(const std::string& text, int times) {
    std::string all;
    for (int i = 0; i < times; ++i) all += text;
    return all;
}

TEST_F(XmlReaderTest, RefusesInvalidDocuments) {
    const std::string good = xmlOf(kPoint);
    // Entities may refer to others, so a few lines can stand for a text of enormous size: b
    // already doubles a. The log must name the document type as the reason for the refusal, not
    // the entities.
    const std::string documentType = "<!DOCTYPE a [<!ENTITY a 'ha'><!ENTITY b '&a;&a;'>]>";
    struct {
        const char* name;
        std::string document;
        const char* problem;    // in the log
    } cases[] = {
        {"empty", "", "not well-formed XML"},
        {"a STEP file", "ISO-10303-21;\nHEADER;\n", "not well-formed XML"},
        {"other XML", "<html><body/></html>", "isn't an ifcXML document"},
        {"a later ifcXML", "<ifc:ifcXML xmlns='http://www.buildingsmart-tech.org/ifcXML/IFC4/final'/>",
         "isn't an ifcXML document"},
        {"cut off", good.substr(0, good.find("</IfcCartesian")), "line 4"},
        {"wrong end tag", xmlOf("<IfcPerson></IfcWall>"), "mismatched tag"},
        {"unknown entity", xmlOf("<IfcPerson><Id>&nbsp;</Id></IfcPerson>"), "undefined entity"},
        {"document type", documentType + good.substr(good.find("<ex:")), "document type"},
        {"wrong bytes", xmlOf("<IfcPerson><Id>\xFF</Id></IfcPerson>"), "not well-formed XML"},
        {"zero byte", xmlOf(std::string("<IfcPerson>\0</IfcPerson>", 24)), "not well-formed XML"},
        {"no population", "<iso_10303_28/>", "no 'uos'"},
        {"nested without end", xmlOf(repeat("<a>", 100'000)), "nested"},
        {"tag without end", xmlOf("<IfcPerson id='" + std::string(40 << 20, 'a')), "longer than 16 MB"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const XmlResult result = read(c.document);
        EXPECT_EQ(result.refusal, kBadSyntax);
        EXPECT_NE(result.log.find(c.problem), result.log.npos) << result.log;
    }
    FileLog log("Read");
    ReadResult none;
    EXPECT_EQ(readXmlFile(folder / "nowhere.ifcXML", "data", sdai::testing::ifcSchema(), {}, log, none), kBadFile);
    // A folder exists but can't be read as a file, and on some systems it can even be opened.
    EXPECT_EQ(readXmlFile(folder, "data", sdai::testing::ifcSchema(), {}, log, none), kBadFile);
}

TEST_F(XmlReaderTest, ReportsAnotherModelAfterTheFirst) {
    const std::string good = xmlOf(kPoint);
    // XML allows one root element, so what follows the first model can't belong to it. The first
    // must be kept whole and the second must add no records, whatever stands between them.
    for (const char* between : {"", "\n<!-- and -->\n", "rubbish"}) {
        SCOPED_TRACE(between);
        const XmlResult result = read(good + between + good);
        EXPECT_EQ(result.records, kPointRecord);
        EXPECT_NE(result.log.find("after the end of the model"), result.log.npos) << result.log;
    }
    // A comment may follow the root element, so it must not be reported.
    EXPECT_EQ(read(good + "<!-- done -->\n").log.find("after the end of the model"), std::string::npos);
}

// The reader divides large documents into pieces, which may begin at a wrong place, for example in a text, a comment or
// a nested instance.
TEST_F(XmlReaderTest, ReadsTheSameInPieces) {
    const std::string personLine = "<IfcPerson id='i%'><Id>x</Id></IfcPerson>\n";
    const std::string indented =
        "<IfcVertexPoint id='i%'>\n\t<VertexGeometry>\n\t\t<IfcCartesianPoint id='i9%'/>\n\t</VertexGeometry>\n</IfcVertexPoint>\n";
    // Here the nested instance begins a line without indentation, just as an outer one does, so a
    // piece that starts there looks right but is at the wrong depth.
    const std::string unindented =
        "<IfcVertexPoint id='i%'>\n<VertexGeometry>\n<IfcCartesianPoint id='i9%'/>\n</VertexGeometry>\n</IfcVertexPoint>\n";
    // Lines inside CDATA or a comment look like instances but must not become any. The second i1
    // comes long after the first, so it has to be noticed across pieces. Instances without a
    // numbered id need the free numbers of the whole document, not of their piece, to come out the
    // same.
    struct {
        const char* name;
        std::string each;    // repeated 40 times; % stands for the number
        std::string once;    // inserted in the middle
    } cases[] = {
        {"a line each", personLine, ""},
        {"with faults", "<IfcPerson id='i%'><Hat/></IfcPerson>\n<IfcChair/>\n", "stray"},
        {"texts between them", "<IfcPerson id='i%'/>stray\n", ""},
        {"nested", indented, ""},
        {"nested but not indented", unindented, ""},
        {"DOS lines", "<IfcPerson id='i%'>\r\n  <Id>x</Id>\r\n</IfcPerson>\r\n", ""},
        {"everything in one line", "<IfcPerson id='i%'><Id>x</Id></IfcPerson>", ""},
        {"text like instances", personLine,
         "<IfcPerson id='i9'><Id><![CDATA[\n" + personLine + personLine + "]]></Id></IfcPerson>\n"},
        {"instances in a comment", personLine, "<!--\n" + personLine + personLine + personLine + "-->\n"},
        {"ids without a number", "<IfcPerson id='p%'/>\n", ""},
        {"no ids", "<IfcPerson/>\n", ""},
        {"an id used twice", personLine, "<IfcPerson id='i1'/>\n"},
        {"not well formed", personLine, "</uos>"},
        {"another document", personLine, "</uos></ex:iso_10303_28>\n<ex:iso_10303_28><uos>\n"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        std::string instances;
        for (int i = 1; i <= 40; ++i) {
            for (char character : c.each) instances += character == '%' ? std::to_string(i) : std::string(1, character);
            if (i == 20) instances += c.once;
        }
        // Read with the default options, this is the standard for the pieces. What the reader
        // should yield is checked by the other tests; here only the difference matters.
        const XmlResult whole = read(xmlOf(instances));
        // The 40 lines of the first case take 1711 bytes. A size of 50 is little more than one
        // line of 42 or 43 bytes, 300 is about seven lines and 1000 more than half of the text, so
        // the borders fall in different places.
        for (const std::size_t pieceBytes : {50, 300, 1000}) {
            const XmlResult pieces =
                read(xmlOf(instances), sdai::testing::ifcSchema(), {.threads = 3, .pieceBytes = pieceBytes});
            // The log holds line numbers and the order of the messages, so both must be the same
            // as without these pieces.
            EXPECT_EQ(pieces.log, whole.log);
            EXPECT_EQ(pieces.records, whole.records);
        }
    }
}

// None of these documents may exhaust the memory or the stack.
TEST_F(XmlReaderTest, SurvivesHostileContent) {
    // Two elements each time, so 4,000 repetitions are 8,000 levels deep. That must still be read,
    // while the 100,000 levels among the invalid documents are refused.
    const std::string nested = "<IfcBooleanResult><FirstOperand>";
    // A list must not be made as long as its largest pos, which for 2147483647 would mean over two
    // thousand million members. The pos 99999999999 doesn't fit into 32 bits, and -9 lies before
    // the start. Each x is an unknown entity, so the log has to cope with a million faults.
    struct {
        const char* name;
        std::string instances;
    } cases[] = {
        {"instances nested deeply", repeat(nested, 4'000) + repeat("</FirstOperand></IfcBooleanResult>", 4'000)},
        {"lists in lists", "<IfcPropertySingleValue><NominalValue>" + repeat("<ex:aggregate-wrapper>", 4'000) +
                               repeat("</ex:aggregate-wrapper>", 4'000) + "</NominalValue></IfcPropertySingleValue>"},
        {"huge positions",
         "<IfcCartesianPoint><Coordinates><IfcLengthMeasure pos='2147483647'>1.</IfcLengthMeasure>"
         "<IfcLengthMeasure pos='-9'>2.</IfcLengthMeasure><IfcLengthMeasure pos='99999999999'>3.</IfcLengthMeasure>"
         "</Coordinates></IfcCartesianPoint>"},
        {"a million faults", repeat("<x/>", 1'000'000)},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(read(xmlOf(c.instances)).refusal, 0);
    }
}

}    // namespace
