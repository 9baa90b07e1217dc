// Reads damaged ifcXML documents, and puts damaged STEP files through ifcXML. Whatever model comes out of either, it
// has to come back from a document as it was.
//
//   XmlFuzz SECONDS [SEED [FILE...]]    with further files to damage
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>

#include "sdai/schema/NameTable.h"
#include "sdai/step/StepReader.h"
#include "sdai/xml/XmlReader.h"
#include "sdai/xml/XmlWriter.h"
#include "tests/fuzz/Mutator.h"
#include "tests/sdai/calls/TrialSchema.h"
#include "tests/sdai/xml/XmlSamples.h"

using namespace sdai;

namespace {

const std::string kStep = testing::stepFileOf(R"(#1=IFCCARTESIANPOINT((0.,-2.5,1.E-5));
#2=IFCPOLYLINE((#1,#1));
#3=IFCPROPERTYSINGLEVALUE('Mark \X2\00E40014\X0\ <&]]>',$,IFCLABEL('a'),$);
#4=IFCPROPERTYLISTVALUE('A',$,(IFCCOMPLEXNUMBER((1.,2.)),IFCBOOLEAN(.F.),IFCLOGICAL(.U.),IFCINTEGER(-3),$),$);
#5=IFCSIUNIT(*,.LENGTHUNIT.,.MILLI.,.METRE.);
#6=IFCTRIMMEDCURVE(#2,(#1,IFCPARAMETERVALUE(0.5)),(),.T.,.CARTESIAN.);
#7=IFCSITE('0X4tGlJqHCcwlHMZaCq8EN',$,'Site',$,$,$,$,$,.ELEMENT.,(24,28,0),(54,25,0),0.,$,$);
#8=IFCPIXELTEXTURE(.T.,.F.,.TEXTURE.,$,1,1,4,("0FF00FF00"));
)", "IFC2X3");

const std::string kXml = testing::xmlOf(R"(<IfcPolyline id="i2">
<Points ex:cType="list"><IfcCartesianPoint ex:pos="1" xsi:nil="true" ref="i1"/><IfcCartesianPoint ex:pos="0" id="_x"/></Points>
</IfcPolyline>
<IfcCartesianPoint id="i1"><Coordinates ex:cType="list">1. -2.5E-7 3</Coordinates></IfcCartesianPoint>
<IfcPropertySingleValue><Name>A &amp; <![CDATA[<B>]]></Name><NominalValue><IfcLabel>x</IfcLabel></NominalValue></IfcPropertySingleValue>
<IfcSite id="i7"><CompositionType>element</CompositionType><RefLatitude><ex:integer-wrapper pos="0">24</ex:integer-wrapper></RefLatitude>
<ObjectPlacement><IfcLocalPlacement id="i8"><RelativePlacement><IfcAxis2Placement3D id="i9"/></RelativePlacement></IfcLocalPlacement></ObjectPlacement></IfcSite>
)");

const std::vector<std::string_view> kStepTokens = {"'",
                                                   "(",
                                                   ")",
                                                   "((",
                                                   ",",
                                                   "$",
                                                   "*",
                                                   "#1",
                                                   "#5",
                                                   "-",
                                                   "1.",
                                                   "1E999",
                                                   "7",
                                                   ".T.",
                                                   ".U.",
                                                   ".SOLID.",
                                                   ".a.",
                                                   "\\X2\\0001\\X0\\",
                                                   "\\X2\\FFFE\\X0\\",
                                                   "\\X2\\",
                                                   "\\X0\\",
                                                   "\\\\",
                                                   "\n",
                                                   "\xFF",
                                                   "&",
                                                   "<",
                                                   "IFCLABEL(",
                                                   "IFCINTEGER(",
                                                   "IFCCOMPLEXNUMBER(",
                                                   "IFCPRODUCT(",
                                                   "\"0F\"",
                                                   "\"3\"",
                                                   "'.<.'"};

const std::vector<std::string_view> kXmlTokens = {"<",
                                                  ">",
                                                  "/>",
                                                  "</",
                                                  "&",
                                                  "&lt;",
                                                  "&#1;",
                                                  "&#x10FFFF;",
                                                  "<!--",
                                                  "-->",
                                                  "<![CDATA[",
                                                  "]]>",
                                                  "<?a?>",
                                                  "<!DOCTYPE a>",
                                                  "\"",
                                                  "'",
                                                  "=",
                                                  " ",
                                                  "\n",
                                                  "\xFF",
                                                  "\xC3\xA4",
                                                  "\\X2\\0001\\X0\\",
                                                  " id=\"i1\"",
                                                  " id=\"i4026531840\"",
                                                  " id=\"i2147483647\"",
                                                  " id=\"i0\"",
                                                  " id=\"a\"",
                                                  " ref=\"i1\"",
                                                  " ref=\"i99\"",
                                                  " ref=\"a\"",
                                                  " xsi:nil=\"true\"",
                                                  " ex:pos=\"5\"",
                                                  " pos=\"-1\"",
                                                  "1.",
                                                  "1E999",
                                                  "-",
                                                  "true",
                                                  "<IfcCartesianPoint>",
                                                  "</IfcCartesianPoint>",
                                                  "<IfcCartesianPoint id=\"i1\"/>",
                                                  "<IfcLabel>",
                                                  "</IfcLabel>",
                                                  "<IfcLabel/>",
                                                  "<IfcValue>",
                                                  "<IfcProduct/>",
                                                  "<IfcComplexNumber>1. 2.</IfcComplexNumber>",
                                                  "<ex:aggregate-wrapper>",
                                                  "</ex:aggregate-wrapper>",
                                                  "<ex:string-wrapper>",
                                                  "</ex:string-wrapper>",
                                                  "<Name>",
                                                  "</Name>",
                                                  "<Points>",
                                                  "</Points>",
                                                  "<Coordinates>",
                                                  "</Coordinates>",
                                                  "<uos>",
                                                  "</uos>",
                                                  "<a>",
                                                  "</a>"};

// Damage rarely leaves well-formed XML, and then a document is refused before anything of it is read. These are well
// formed, with elements where they belong and where they don't.
class RandomDocuments {
public:
    explicit RandomDocuments(unsigned seed) : random_(seed) {}

    std::string next() {
        std::string instances;
        for (int count = 1 + below(8); count > 0; --count) {
            appendElement(instances, kElements[below(5)].name, 0);
            if (below(4)) instances += '\n';
        }
        return testing::xmlOf(instances);
    }

private:
    struct Element {
        std::string_view name;
        std::vector<std::string_view> inside;
    };
    inline static const std::vector<Element> kElements = {
        {"IfcPolyline", {"Points"}},
        {"IfcCartesianPoint", {"Coordinates"}},
        {"IfcPropertySingleValue", {"Name", "NominalValue"}},
        {"IfcSite", {"RefLatitude", "ObjectPlacement", "CompositionType", "RefElevation", "Name"}},
        {"IfcTrimmedCurve", {"Trim1", "SenseAgreement", "BasisCurve"}},
        {"IfcProduct", {"Name", "Hat"}},
        {"Points", {"IfcCartesianPoint"}},
        {"Coordinates", {"IfcLengthMeasure", "ex:double-wrapper"}},
        {"NominalValue", {"IfcLabel", "IfcComplexNumber", "IfcValue", "ex:string-wrapper", "ex:aggregate-wrapper"}},
        {"IfcValue", {"IfcLabel"}},
        {"IfcComplexNumber", {"ex:double-wrapper"}},
        {"RefLatitude", {"IfcCompoundPlaneAngleMeasure", "ex:integer-wrapper"}},
        {"IfcCompoundPlaneAngleMeasure", {"ex:integer-wrapper"}},
        {"ObjectPlacement", {"IfcLocalPlacement", "IfcProduct"}},
        {"Trim1", {"IfcCartesianPoint", "IfcParameterValue"}},
        {"BasisCurve", {"IfcPolyline", "IfcTrimmedCurve"}},
        {"ex:aggregate-wrapper", {"ex:aggregate-wrapper", "ex:logical-wrapper", "IfcLabel"}},
    };

    void appendElement(std::string& out, std::string_view name, int depth) {
        static const std::vector<std::string_view> ids = {"i1", "i2", "i3",          "i0",
                                                          "a",  "b",  "i2147483647", "i4026531840"};
        static const std::vector<std::string_view> texts = {"",
                                                            "1.",
                                                            "3",
                                                            " 1 2. ",
                                                            "x",
                                                            "true",
                                                            "unknown",
                                                            "1E99",
                                                            "-",
                                                            "a  b",
                                                            "element",
                                                            "&#13;",
                                                            "&lt;&amp;",
                                                            "<![CDATA[<]]>",
                                                            "\\X2\\0001\\X0\\",
                                                            "\\X2\\0041\\X0\\",
                                                            "\xC3\xA4"};
        out.append("<").append(name);
        if (below(9)) out.append(" id='").append(any(ids)).append("'");
        if (!below(4)) out.append(" ref='").append(any(ids)).append("'");
        if (!below(5)) out += " xsi:nil='true'";
        if (!below(3)) out += " ex:pos='" + std::to_string(below(4)) + "'";
        out += '>';
        const auto known =
            std::find_if(kElements.begin(), kElements.end(), [&](const Element& e) { return e.name == name; });
        const bool isLeaf = known == kElements.end();
        for (int count = isLeaf ? !below(9) : below(4); count > 0 && depth < 90; --count) {
            appendElement(out, isLeaf || !below(6) ? any(kElements).name : any(known->inside), depth + 1);
        }
        if (isLeaf || !below(4)) out += any(texts);
        out.append("</").append(name) += '>';
    }

    int below(int limit) { return static_cast<int>(random_() % static_cast<unsigned>(limit)); }
    template <class T>
    const T& any(const std::vector<T>& choice) { return choice[random_() % choice.size()]; }

    std::mt19937 random_;
};

class Trial {
public:
    Trial() : folder_(std::filesystem::temp_directory_path() / ("xml-fuzz-" + std::to_string(::getpid()))) {
        std::filesystem::create_directory(folder_);
        for (const char* file : {"IFC2X3_TC1.exp", "IFC2X2_ADD1.exp", "IFC2X_PROXY.exp"})
            schemas_.push_back(testing::ifcSchema(file));
    }
    ~Trial() { std::filesystem::remove_all(folder_); }

    bool readStep(const std::string& text, ReadResult& read) const {
        const SchemaFinder find = [&](std::string_view name) -> std::shared_ptr<const Schema> {
            for (const auto& schema : schemas_) {
                if (sameName(schema->name(), name)) return schema;
            }
            return nullptr;
        };
        FileLog log("Read");
        return readStepFile(put(text), "data", find, {}, log, read) == 0;
    }

    bool readXml(const std::string& text, ReadResult& read, const ReadOptions& options = {}) const {
        put(text);
        for (const auto& schema : schemas_) {
            FileLog log("Read");
            if (readXmlFile(folder_ / "in", "data", schema, options, log, read) == 0) return true;
        }
        return false;
    }

    void readInPieces(const std::string& text, std::size_t pieceBytes, bool isRead, const ReadResult& whole) const {
        ReadResult pieces;
        if (readXml(text, pieces, {.threads = 2, .pieceBytes = pieceBytes}) != isRead)
            fail("is taken in another way in pieces", text);
        if (isRead) compare(*whole.data, *pieces.data, "reads differently in pieces", text);
    }

    void sendThroughXml(const ReadResult& read, const std::string& from) const {
        FileLog log("Wrote");
        if (writeXmlFile(*read.data, read.header.get(), folder_ / "out", {}, log) != 0) fail("can't be written", from);
        ReadResult again;
        if (!readXml(testing::textOf(folder_ / "out"), again)) fail("can't be read again", from);
        if (log.warnings() != 0) return;    // the document can't say it all
        compare(*read.data, *again.data, "comes back changed", from);
    }

private:
    static void compare(const Model& expected, const Model& found, const char* what, const std::string& from) {
        const std::string before = testing::recordsOf(expected), after = testing::recordsOf(found);
        const auto [here, there] = std::mismatch(before.begin(), before.end(), after.begin(), after.end());
        if (here == before.end() && there == after.end()) return;
        const std::size_t line = before.rfind('\n', static_cast<std::size_t>(here - before.begin())) + 1;
        std::fprintf(stderr, "before: %.300s\nafter: %.300s\n", before.c_str() + line, after.c_str() + line);
        fail(what, from);
    }

    std::string put(const std::string& text) const {
        std::ofstream(folder_ / "in", std::ios::binary) << text;
        return folder_ / "in";
    }

    // A file of its own for whoever looks into a finding.
    [[noreturn]] static void fail(const char* what, const std::string& text) {
        std::ofstream("finding", std::ios::binary) << text;
        std::fprintf(stderr, "%s; see the file \"finding\"\n", what);
        std::abort();
    }

    std::filesystem::path folder_;
    std::vector<std::shared_ptr<const Schema>> schemas_;
};

}  // namespace

int main(int count, char** arguments) {
    const int seconds = count > 1 ? std::atoi(arguments[1]) : 60;
    const unsigned seed = count > 2 ? static_cast<unsigned>(std::atoi(arguments[2])) : std::random_device()();
    std::vector<std::string> documents{kXml}, stepFiles{kStep};
    for (int i = 3; i < count; ++i) {
        const std::string text = testing::textOf(arguments[i]);
        (text.starts_with("ISO") ? stepFiles : documents).push_back(text);
    }
    fuzz::Mutator damagedDocuments(std::move(documents), kXmlTokens, seed);
    fuzz::Mutator damagedStepFiles(std::move(stepFiles), kStepTokens, seed);
    RandomDocuments randomDocuments(seed);
    const Trial trial;

    long done = 0, read[3] = {};
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
    for (; std::chrono::steady_clock::now() < end; ++done) {
        const int sort = static_cast<int>(done % 3);
        const std::string text = sort == 0   ? damagedDocuments.next()
                                 : sort == 1 ? randomDocuments.next()
                                             : damagedStepFiles.next();
        std::ofstream("last", std::ios::binary) << text;    // what a crash was about
        ::alarm(60);                                        // and a hang
        ReadResult models;
        const bool isRead = sort == 2 ? trial.readStep(text, models) : trial.readXml(text, models);
        if (sort != 2) trial.readInPieces(text, 1 + damagedDocuments.below(300), isRead, models);
        if (!isRead) continue;
        ++read[sort];
        trial.sendThroughXml(models, text);
    }
    std::printf("%ld files, seed %u; read %ld damaged and %ld random documents and %ld STEP files\n", done, seed,
                read[0], read[1], read[2]);
}
