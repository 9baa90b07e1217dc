#include <algorithm>
#include <chrono>
#include <cstdio>
#include <functional>
#include <stdexcept>

#include "app/commands/Commands.h"
#include "app/commands/ImportedProducts.h"
#include "app/commands/ErrorMessages.h"
#include "app/commands/Progress.h"
#include "host/document/model/StyleSettings.h"
#include "host/document/model/Transaction.h"
#include "host/elements/components/ImportMemory.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/elements/sketch/Grid.h"

namespace {

void printWarning(std::FILE* output, const AString& text) { std::fprintf(output, "  %s\n", toPrintable(text).c_str()); }

void import(ImporterIFC& importer, const std::string& path) {
    requireFile(path);
    const PercentageDisplay display;
    ReasonListener listener;
    const auto require = [&](ItfGenericError result, const char* problem) {
        if (result != ItfGenericError::Success) throw std::runtime_error(path + problem + listener.reason);
    };
    Trf placement;
    constexpr int kPostWarnings = 1;
    require(importer.beginImport(path, path, placement, false, false, {}, 1, nullptr, kPostWarnings, nullptr),
            " can't be read. ");
    if (importer.getFileOwner().getEDMModel().getEntityCount(IFCEntityType::IfcProject, IFCSubtypes::Include) == 0)
        throw std::runtime_error(path + " contains no project, so there is no building to import");
    try {
        require(importer.import(nullptr, nullptr), " can't be imported. ");
        require(importer.endImport(), " can't be imported. ");
    } catch (const std::exception&) {
        for (const IFCWarningAString& warning : importer.getGenericUserWarnings()) printWarning(stderr, warning);
        throw;
    }
}

// --- reports ---------------------------------------------------------------------------------------------------------

AString getCategoryName(const Element& element) {
    return element.getDocument()->getStyleSettings()->getCategoryTable()->getName(element.getCategoryId());
}

void printCounts(const char* title, const std::map<AString, int>& counts) {
    if (!counts.empty()) std::printf("\n%s\n", title);
    for (const auto& [name, count] : counts) std::printf("%8d  %s\n", count, toPrintable(name).c_str());
}

void printProductsLeftOut(const std::map<AString, std::vector<IFCAnyHandle>>& products) {
    constexpr std::size_t kMaxNames = 5;
    if (!products.empty()) std::printf("\nProducts left out\n");
    for (const auto& [className, productsOfClass] : products) {
        std::printf("%8zu  %s", productsOfClass.size(), className.toUtf8().c_str());
        std::size_t numNamed = 0;
        for (const IFCAnyHandle& product : productsOfClass) {
            const AString name = product.getString("Name");
            if (name.empty()) continue;
            if (++numNamed > kMaxNames) break;
            std::printf("%s %s", numNamed == 1 ? ":" : ",", toPrintable(name).c_str());
        }
        std::puts(numNamed > kMaxNames ? " …" : "");
    }
}

void printReport(const ImporterIFC& importer, const std::vector<ImportedProduct>& products) {
    const ADocument& document = *importer.getDocument();
    std::printf("\nStoreys, in metres above the site\n");
    for (const Level* level : findAllLevels(document))
        std::printf("%8.3f  %s\n", level->getElevation() / kFeetPerMetre, toPrintable(level->getName()).c_str());

    std::map<AString, int> importedCounts, otherLeftOutCounts;
    std::map<AString, std::vector<IFCAnyHandle>> productsLeftOut;
    for (const ImportedProduct& product : products) ++importedCounts[getCategoryName(*product.element)];
    // A grid is one product in the file, but an element for each axis in the document.
    for (const Grid* axis : document.getElements<Grid>()) ++importedCounts[getCategoryName(*axis)];
    for (const IFCAnyHandle& entity : importer.getLeftOut())
        if (entity.isType(IFCEntityType::IfcProduct)) productsLeftOut[entity.getTypeName()].push_back(entity);
        else ++otherLeftOutCounts[entity.getTypeName()];
    printCounts("Elements", importedCounts);
    printProductsLeftOut(productsLeftOut);
    printCounts("Shapes and materials left out", otherLeftOutCounts);

    if (!document.getFailures().empty()) std::printf("\nWarnings\n");
    for (const FailureMessage& failure : document.getFailures()) printWarning(stdout, failure.getMessageString());
}

void printCoordinate(std::optional<double> metres) {
    if (metres) std::printf("\t%.4f", std::round(*metres * 1e4) / 1e4 + 0.0);    // adding 0 turns -0 into 0
    else std::printf("\t");
}

void printList(const ImporterIFC& importer, const std::vector<ImportedProduct>& products) {
    std::puts("step\tifc\tguid\tkind\tcategory\tlevel\tname\tvolume\tminx\tminy\tminz\tmaxx\tmaxy\tmaxz");
    const Trf trfToFile = importer.getTrfToFile();
    for (const auto& [entity, element, stepId, isShownByParts] : products) {
        std::printf("%d", stepId);
        const Element* const level = importer.getDocument()->getElement(element->findLevelId());
        const AString storeyName = level ? level->getName() : AString();
        const AString cells[] = {
            entity.getTypeName(), entity.getString("GlobalId"), element->getClassName(), getCategoryName(*element),
            storeyName,           getNameInFile(*element)};
        for (const AString& cell : cells) std::printf("\t%s", toPrintable(cell).c_str());
        const BodySize body = isShownByParts ? BodySize() : measureBody(*element, trfToFile);
        if (body.volume > 0) std::printf("\t%.6g", body.volume);
        else std::printf("\t");
        for (const XYZ& corner : {body.box.min, body.box.max})
            for (int i = 0; i < 3; ++i) printCoordinate(body.box.isEmpty() ? std::nullopt : std::optional(corner[i]));
        std::printf("\n");
    }
}

void printCentres(const ImporterIFC& importer, const std::vector<ImportedProduct>& products) {
    std::puts("guid\tx\ty\tz");
    for (const auto& [entity, element, stepId, isShownByParts] : products) {
        const std::optional<XYZ> centre =
            isShownByParts ? std::nullopt : findCentreOfMass(*element, importer.getTrfToFile());
        if (!centre) continue;
        std::printf("%s", toPrintable(entity.getString("GlobalId")).c_str());
        for (int i = 0; i < 3; ++i) printCoordinate((*centre)[i]);
        std::printf("\n");
    }
}

using Printer = std::function<void(const ImporterIFC&, const std::vector<ImportedProduct>&, double seconds)>;

int importAndPrint(ItfImporter& filter, const char* path, const Printer& print) {
    return runAndReportErrors([&] {
        auto& importer = dynamic_cast<ImporterIFC&>(filter);
        Transaction transaction(*importer.getDocument(), "Import");
        const auto start = std::chrono::steady_clock::now();
        import(importer, path);
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        const std::vector<ImportedProduct> products = findImportedProducts(importer);
        print(importer, products, time.count());
        if (products.empty() && importer.getDocument()->getElements<Grid>().empty())
            throw std::runtime_error(std::string("no part of ") + path + " was imported");
        transaction.commit();
        return 0;
    });
}

}    // namespace

int importFile(ItfImporter& filter, const char* path, bool asList) {
    return importAndPrint(
        filter, path, [&](const ImporterIFC& importer, const std::vector<ImportedProduct>& products, double seconds) {
            if (asList) return printList(importer, products);
            std::printf("%s was imported in %.2f s. Imported products: %zu\n", path, seconds, products.size());
            printReport(importer, products);
        });
}

int listCentres(ItfImporter& filter, const char* path) {
    return importAndPrint(filter, path,
                          [](const ImporterIFC& importer, const std::vector<ImportedProduct>& products, double) {
                              printCentres(importer, products);
                          });
}
