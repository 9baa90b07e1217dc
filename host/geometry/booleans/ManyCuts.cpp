// Subtracts many tools from one solid. Tools that lie apart are subtracted together if this saves time: the more holes
// a solid has, the longer the next one takes.
#include <algorithm>
#include <utility>

#include "host/geometry/booleans/ExactBoolean.h"
#include "host/geometry/booleans/FlatBoolean.h"
#include "host/geometry/booleans/FlatSolid.h"
#include "host/geometry/booleans/HolesInRoundWalls.h"
#include "host/geometry/booleans/Punch.h"
#include "host/geometry/booleans/Trim.h"
#include "host/geometry/kernel/KernelBoolean.h"
#include "host/geometry/solids/Solids.h"

namespace {

class ManyCuts {
public:
    ManyCuts(Geometry& solid, std::span<const Geometry* const> tools) : solid_(solid), tools_(tools) {}

    std::vector<std::size_t> cut() {
        // Holes in round walls come last, because each existing one slows the kernel down.
        for (const std::size_t i : findHolesInRoundWalls(solid_, tools_)) isHoleInRoundWall_[i] = true;
        for (std::size_t i = 0; i < tools_.size(); ++i)
            if (tools_[i]->isEmpty() || tools_[i]->isGeometryOpen()) failedTools_.push_back(i), isToolDone_[i] = true;
        // Flat tools come first. After a curved one everything is slower, even if that only punches a hole.
        subtractTools(true);
        if (!std::ranges::all_of(tools_, [](const Geometry* tool) { return hasOnlyFlatFaces(*tool); }))
            subtractCurved();
        subtractHolesInRoundWalls();
        return std::move(failedTools_);
    }

private:
    struct Group {
        std::vector<std::size_t> toolIndices;
        std::vector<BBox> boxes;
        void add(std::size_t i, const BBox& box) { toolIndices.push_back(i), boxes.push_back(box); }
    };

    // Returns a group whose tools all lie apart from the box, or a new one.
    static Group& findOrAddGroupApartFrom(const BBox& box, std::vector<Group>& groups) {
        const auto overlaps = [&](const BBox& other) { return bboxesOverlap(box, other, kVertexTolerance); };
        for (Group& group : groups)
            if (std::ranges::none_of(group.boxes, overlaps)) return group;
        return groups.emplace_back();
    }

    // Subtracts the flat or the curved tools that remain, except holes in round walls.
    void subtractTools(bool areFlat) {
        std::vector<std::size_t> toolIndices;
        std::vector<const Geometry*> tools;
        for (std::size_t i = 0; i < tools_.size(); ++i) {
            if (isHoleInRoundWall_[i] || isToolDone_[i] || hasOnlyFlatFaces(*tools_[i]) != areFlat) continue;
            toolIndices.push_back(i), tools.push_back(tools_[i]);
        }
        std::vector<Group> groups;
        for (const std::size_t i : punchHoles(solid_, tools)) {
            BBox box;
            if (!trimEnd(solid_, *tools[i])) continue;
            (void)tools[i]->computeBBoxes(box);    // can't fail, as the tool isn't empty
            findOrAddGroupApartFrom(box, groups).add(toolIndices[i], box);
        }
        for (const Group& group : groups) subtractByHalves(group.toolIndices);
    }

    // Subtracts the tools in `firstTools`, one by one, and then the other curved ones, except holes in round walls.
    // Curved faces never become triangles. Returns the tools that failed.
    std::vector<std::size_t> subtractExactly(std::span<const std::size_t> firstTools) {
        const std::size_t numFailedBefore = failedTools_.size();
        allowsTriangles_ = false;
        for (const std::size_t i : firstTools) isToolDone_[i] = true, subtractOne(i);
        subtractTools(false);
        allowsTriangles_ = true;
        const std::vector<std::size_t> failed(failedTools_.begin() + static_cast<std::ptrdiff_t>(numFailedBefore),
                                              failedTools_.end());
        failedTools_.resize(numFailedBefore);
        return failed;
    }

    // Subtracts the curved tools, except holes in round walls. A successful cut can leave a solid that the kernel can't
    // cut any further, so if some tools fail, all are tried again with those first. Tools that still fail come last,
    // because they may turn curved faces into thousands of triangles. Each further cut then takes seconds or fails.
    void subtractCurved() {
        const Geometry original(solid_);
        std::vector<std::size_t> failed = subtractExactly({});
        if (failed.empty()) return;
        const Geometry firstResult = std::exchange(solid_, original);
        if (const std::vector<std::size_t> failedAgain = subtractExactly(failed); failedAgain.size() < failed.size())
            failed = failedAgain;
        else solid_ = firstResult;
        for (const std::size_t i : failed) subtractOne(i);
    }

    void subtractHolesInRoundWalls() {
        std::vector<std::size_t> toolIndices, failed;
        std::vector<const Geometry*> tools;
        for (std::size_t i = 0; i < tools_.size(); ++i)
            if (isHoleInRoundWall_[i]) toolIndices.push_back(i), tools.push_back(tools_[i]);
        if (toolIndices.empty() || solid_.isEmpty()) return;
        for (const std::size_t i : cutHolesInRoundWalls(solid_, tools)) failed.push_back(toolIndices[i]);
        if (!failed.empty()) subtractByHalves(failed);
    }

    void subtractOne(std::size_t i) {
        const auto cut = allowsTriangles_ ? booleanSolidsCopySecondOperand : combineExactly;
        if (!solid_.isEmpty() && cut(solid_, *tools_[i], BooleanType::Difference)) failedTools_.push_back(i);
    }

    Err subtractTogether(std::span<const Geometry* const> tools) {
        constexpr std::size_t kMaxToolsForKernel = 200;    // more tools may exceed the kernel's time limit
        if (!hasOnlyFlatFaces(solid_) || !hasOnlyFlatFaces(*tools[0])) {
            if (tools.size() > kMaxToolsForKernel) return kSolidTookTooLong;
            // The time limit grows with each tool, up to the 25th.
            return combineByKernel(solid_, tools, BooleanType::Difference,
                                   std::min<int>(static_cast<int>(tools.size()), 25) * kDefaultTimeLimit / 5);
        }
        Geometry combinedTools;
        for (const Geometry* tool : tools) combinedTools.addGeometry(*tool);
        return combineFlatSolids(solid_, combinedTools, BooleanType::Difference);
    }

    // Returns whether to subtract the tools together. If the solid or the tools are curved, a few tools go one by one:
    // combining them saves little, and may occupy the kernel until its time is up.
    bool isWorthCombining(std::span<const Geometry* const> tools) const {
        return tools.size() > 8 || (hasOnlyFlatFaces(solid_) && hasOnlyFlatFaces(*tools[0]));
    }

    // Subtracts all tools together. If that isn't worthwhile or fails, for example because one spoils the others, it
    // subtracts each half of them separately.
    void subtractByHalves(std::span<const std::size_t> toolIndices) {
        if (toolIndices.size() == 1) return subtractOne(toolIndices[0]);
        std::vector<const Geometry*> tools;
        for (const std::size_t i : toolIndices) tools.push_back(tools_[i]);
        if (solid_.isEmpty() || (isWorthCombining(tools) && subtractTogether(tools) == kSolidOk)) return;
        subtractByHalves(toolIndices.first(toolIndices.size() / 2));
        subtractByHalves(toolIndices.subspan(toolIndices.size() / 2));
    }

    Geometry& solid_;
    const std::span<const Geometry* const> tools_;
    std::vector<bool> isHoleInRoundWall_ = std::vector<bool>(tools_.size()), isToolDone_ = isHoleInRoundWall_;
    bool allowsTriangles_ = true;    // whether a curved face that can't be kept may become triangles
    std::vector<std::size_t> failedTools_;
};

}    // namespace

std::vector<std::size_t> subtractAll(Geometry& solid, std::span<const Geometry* const> tools) {
    return tools.empty() ? std::vector<std::size_t>() : ManyCuts(solid, tools).cut();
}
