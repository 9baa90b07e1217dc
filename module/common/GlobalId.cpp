#include "module/common/GlobalId.h"

#include <cstring>
#include <unordered_set>

#include "IFCLabel.h"
#include "host/base/FileUtil.h"
#include "host/document/model/ADocument.h"
#include "host/document/model/BuiltInParameters.h"
#include "module/common/DebugSwitches.h"
#include "module/toolkit/PublicCall.h"

namespace {

constexpr std::size_t kLength = 22;
constexpr std::string_view kDigits = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz_$";

struct GuidHash {
    std::size_t operator()(const Guid& guid) const {
        std::uint64_t halves[2];
        std::memcpy(halves, guid.data(), sizeof halves);
        return halves[0] ^ halves[1];
    }
};

std::unordered_set<Guid, GuidHash>& issuedIFCGuids() {
    static std::unordered_set<Guid, GuidHash> issued;
    return issued;
}

bool issue(const Guid& guid) { return issuedIFCGuids().insert(guid).second; }

// The first byte makes two characters and each three bytes after it four, the highest bits first.
AString encode(const Guid& guid) {
    char text[kLength + 1] = {kDigits[guid[0] >> 6], kDigits[guid[0] & 63]};
    char* next = text + 2;
    for (std::size_t i = 1; i < guid.size(); i += 3) {
        const int group = guid[i] << 16 | guid[i + 1] << 8 | guid[i + 2];
        for (int shift = 18; shift >= 0; shift -= 6) *next++ = kDigits[group >> shift & 63];
    }
    return text;
}

// Users can write what they like into the parameter that keeps an id.
bool isIFCGuid(const AString& text) {
    const std::string bytes = text.toUtf8();
    return bytes.size() == kLength && bytes.find_first_not_of(kDigits) == bytes.npos;
}

}  // namespace

AString generateIFCGuid() {
    if (DebugSwitches::IFCExportWithNullGuid.isSet()) return AString(kLength, u'0');
    // A sound source never needs the second one.
    for (int attempt = 0; attempt < 100; ++attempt) {
        unsigned char bytes[16];
        if (!FileUtil::createGuid(bytes)) break;
        if (const Guid guid = std::to_array(bytes); issue(guid)) return encode(guid);
    }
    throw InvalidOperationException(FunctionId::here(), "IFC: The system has no random numbers for a new GlobalId.");
}

AString generateIFCGuid(const Guid& base, std::uint32_t number) { return generateIFCGuid(base, number, 0); }

AString generateIFCGuid(const Guid& base, std::uint32_t number, std::uint16_t index) {
    Guid guid = base;
    for (int i = 0; i < 4; ++i) guid[12 + i] ^= number >> (24 - 8 * i);
    guid[10] ^= index >> 8;
    guid[11] ^= index;
    return issue(guid) ? encode(guid) : AString();
}

void forgetIssuedIFCGuids() { issuedIFCGuids().clear(); }

// --- ids of elements -------------------------------------------------------------------------------------------------

static AString findIFCGUID(const Element& element) {
    const bool isType = dynamic_cast<const ElementType*>(&element);
    const auto kept = element.getParameterValue(isType ? IFC_TYPE_GUID : IFC_GUID);
    if (kept && isIFCGuid(kept->asString())) return kept->asString();

    if (!element.getDocument()) return {};
    const DocumentHistory& history = element.getDocument()->getHistory();
    const ElemRec record = history.getElemRec(element.getId());
    const Guid* episode = history.getEpisode(record.episode);
    return episode ? generateIFCGuid(*episode, record.number) : AString();
}

AString getIFCGUID(const Element& element) {
    const AString id = findIFCGUID(element);
    return id.empty() ? generateIFCGuid() : id;
}

OwnerReturn<IFCLabel> IFCLabel::createGUID() { return create(generateIFCGuid()); }

OwnerReturn<IFCLabel> IFCLabel::createGUID(const Element* element) {
    requireArgument(element, "pElement");
    return create(getIFCGUID(*element));
}
