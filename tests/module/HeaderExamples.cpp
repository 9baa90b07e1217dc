// The examples in the comments of the public headers have to compile. Each function provides what its example needs.
#include <fstream>

#include "EDMSelectKinds.h"
#include "ExporterIFC.h"
#include "ExporterIFCRegistry.h"
#include "ExporterIFCUtils.h"
#include "ExtrusionExporter.h"
#include "IExporterIFC.h"
#include "IFCAPIGeometryInfo.h"
#include "IFCAggregate.h"
#include "IFCAnyHandleOwner.h"
#include "IFCCommonSets.h"
#include "IFCFamilyInstanceExtrusion.h"
#include "IFCGeometryUtils.h"
#include "IFCHandleOrValue.h"
#include "IFCKeptParameters.h"
#include "IFCMeasureValue.h"
#include "IFCPlacementSetter.h"
#include "IFCProductWrapper.h"
#include "IFCSpaceBoundary.h"
#include "IFCTmpTrfSetter.h"
#include "ImporterIFC.h"
#include "KIVDataAPI.h"
#include "PropertyDescriptions.h"
#include "host/elements/components/Family.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/shells/VWall.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"
#pragma GCC diagnostic ignored "-Wunused-variable"
#pragma GCC diagnostic ignored "-Wunused-but-set-variable"
#pragma GCC diagnostic ignored "-Wunused-function"

namespace {

// Takes any number of values of any type, so an included text can mention a result without doing
// anything with it. The warnings about unused names are switched off above because a text need not
// use each parameter or helper it is offered.
void use(const auto&...) {}
// Accepts the same arguments, but returns an empty handle, for texts that need a result to go on
// with. Nothing is written.
IFCAnyHandle write(const auto&...) { return {}; }

// --- the model ---
void model(const IFCFileOwner& file) {
#include "EDMModel.example"
}
// The included text becomes the body of the function, so the parameters are names it can use
// without declaring them. Renaming a parameter or changing its type here can therefore break the
// text. The same goes for the functions below.
void select(IFCAnyHandle property, const EDMSelect& value) {
#include "EDMSelect.example"
}
// Without parameters, the text has to declare its own variables. It can still use the headers and
// the two helpers above.
void selectKinds() {
#include "EDMSelectKinds.example"
}
void values(IFCAnyHandle solid) {
    // Local helpers such as this one exist in a single body, so another text can use the same name
    // with a different signature.
    const auto extrude = [](double) {};
#include "EDMValues.example"
}
// The vector is const, so the text can read the handles but not add to them.
void aggregate(IFCAnyHandle polyline, const std::vector<IFCAnyHandle>& corners) {
#include "IFCAggregate.example"
}
// The file is not const here, unlike in model(), so the text can also call members that change it.
void handle(IFCFileOwner& file, IFCAnyHandle placement, IFCAnyHandle point){
#include "IFCAnyHandle.example"
} IFCAnyHandle
    handleOwner(IFCFileOwner& file, const Element& column, IFCAnyHandle position, IFCAnyHandle up, IFCValue height) {
    const auto createOutline = [](const Element&) { return IFCAnyHandle(); };
    // The auto parameter accepts an argument of any copyable type. The result is fixed, but the
    // compiler still checks both branches of a condition that uses it.
    const auto canExtrude = [](auto) { return true; };
#include "IFCAnyHandleOwner.example"
}
void charBuffer(const AString& path) {
#include "IFCCharBuffer.example"
}
// The counter is passed by reference, so that a text can change a variable that belongs to the
// caller.
void entityType(IFCAnyHandle product, int& walls) {
#include "IFCEntityType.example"
}
void fileModelOptions() {
#include "IFCFileModelOptions.example"
}
void fileOwner() {
#include "IFCFileOwner.example"
}
void geometryUtils(IFCAnyHandle shell) {
#include "IFCGeometryUtils.example"
}
void handleOrValue(IFCAnyHandle curve) {
#include "IFCHandleOrValue.example"
}
void label(IFCFileOwner& file, IFCAnyHandle handle) {
#include "IFCLabel.example"
}
void measureValue() {
    // The arguments are const references, so temporaries can be passed directly in the call.
    const auto writeDoor = [](const IFCMeasureValue&, const IFCMeasureValue&) {};
#include "IFCMeasureValue.example"
}
void name(IFCAnyHandle wall, IFCAnyHandle placement, const AString& nameFromATable){
#include "IFCName.example"
} Err transaction(IFCFileOwner& file, const Element& element, IFCAnyHandle wall) {
    const auto exportDoor = [](const Element&) { return IFCAnyHandle(); };
    // Returns a value-initialised Err, so the text can handle the result like that of a real
    // operation.
    const auto cutOpening = [](IFCAnyHandle, IFCAnyHandle) { return Err(); };
#include "IFCTransaction.example"
    // Running off the end of a function that returns a value is undefined behaviour, so this
    // return covers the path on which the text does not return by itself.
    return 0;
}
void value(IFCAnyHandle property) {
#include "IFCValue.example"
}

// --- exporters ---
struct MyExporter : IExporterIFC {
    // Declared without a body. The text included after the class stands at namespace scope and not
    // inside a function, so it can hold the definition of a member.
    void exportIFC_(ADocument& document, ExporterIFC& session, DBView* view) override;
    // Being static and constexpr, it can be used without an object and in constant expressions.
    static constexpr double widthInFeet = 1;
};
#include "ExporterIFC.example"
// Stands after MyExporter, because a text can only create objects of a class that is already
// complete.
void registry() {
#include "ExporterIFCRegistry.example"
}
void exporterUtils(ExporterIFC& session, const VWall& wall) {
    const auto writeWall = [](const AString&) {};
#include "ExporterIFCUtils.example"
}
// The session is const here, so just its const members can be called. The functions that take it
// by plain reference allow changes too.
void extrusionExporter(const ExporterIFC& session, const Geometry* solid) {
#include "ExtrusionExporter.example"
}
void geometryInfo(ExporterIFC& session, IFCFileOwner& file, const Geometry* solid) {
#include "IFCAPIGeometryInfo.example"
}
void commonSets(IFCAnyHandle door) {
#include "IFCCommonSets.example"
}
// The door can be changed through its pointer, the symbol and the wall cannot. The transform is a
// copy, so changes to it stay inside the body.
void doorWindowInfo(ExporterIFC& session, FamilyInstance* door, const FamilySymbol* symbol, const HostObj* wall,
                    ElementId level, Trf symbolTrf, IFCAnyHandle placement) {
    const auto writeDoor = [](IFCAnyHandle) { return IFCAnyHandle(); };
    // Returns nothing, so it can only be called as a statement, while writeDoor above provides a
    // handle to pass on.
    const auto relateFilling = [](IFCAnyHandle, IFCAnyHandle) {};
#include "IFCDoorWindowInfo.example"
}
void familyInstanceExtrusion(ExporterIFC& session, const FamilyInstance& instance, IFCExportBodyParams measures) {
#include "IFCFamilyInstanceExtrusion.example"
}
void keptParameters(const Element& door) {
#include "IFCKeptParameters.example"
}
void placementSetter(ExporterIFC& session, const Element& chair) {
    const auto writeBody = [](const Element&) { return IFCAnyHandle(); };
    // Takes two handles, so the result of writeBody can be passed straight into it.
    const auto writeChair = [](IFCAnyHandle, IFCAnyHandle) {};
#include "IFCPlacementSetter.example"
}
void productWrapper(ExporterIFC& session, IFCAnyHandle wall, const IFCPlacementSetter* setter,
                    IFCExportBodyParams measures) {
    const auto writeProperties = [](IFCAnyHandle) {};
#include "IFCProductWrapper.example"
}
void spaceBoundary(ExporterIFC& session, ElementId room, ElementId wall, IFCAnyHandle surface) {
    const auto writeBoundary = [](IFCAnyHandle, IFCAnyHandle) {};
#include "IFCSpaceBoundary.example"
}
void tmpTrfSetter(ExporterIFC& session, const Element& door, const Trf& doorPlacement) {
    const auto writeGeometry = [](const Element&) {};
#include "IFCTmpTrfSetter.example"
}
void propertyDescriptions(ExporterIFC& session) {
#include "PropertyDescriptions.example"
}

// --- imports and families ---
void warning(std::set<IFCWarningAString>& warnings, const AString& prefix, const AString& message) {
#include "IFCWarningAString.example"
}
// The placement is passed by value and can be modified by the text, while the document is shared
// with the caller.
void importer(InterfaceFileType fileType, ADocument& document, const AString& path, Trf placement){
#include "ImporterIFC.example"
} Err families(ADocument& document, const Family& window, ElementId plane, const CurveLoop& outline) {
#include "KIVDataAPI.example"
}

}    // namespace
