// The more holes a curved solid has, the longer the kernel takes for the next one. So tools that lie apart from each other
// go together, as one solid of many pieces: a hundred windows take one second in place of seven.
#include <algorithm>

#include "host/shapes/FlatSolid.h"
#include "host/shapes/KernelBoolean.h"
#include "host/shapes/Punch.h"
#include "host/shapes/Solids.h"
#include "host/shapes/Trim.h"

namespace {

class ManyCuts {
public:
    ManyCuts(Geometry& solid, std::span<const Geometry* const> tools) : solid_(solid), tools_(tools) {}

    std::vector<std::size_t> cut() {
        for (std::size_t i = 0; i < tools_.size(); ++i) {
            const Geometry& tool = *tools_[i];
            Outline box;
            if (isFlat(solid_) || tool.isGeometryOpen() || tool.computeBBoxes(box)) cutOne(i);    // quick, or wrong
            else if (punchHole(solid_, tool) && trimEnd(solid_, tool)) findGroupApartFrom(box).add(i, box);
        }
        for (const Group& group : groups_) cutAtOnce(group.numbers);
        return std::move(failed_);
    }

private:
    struct Group {
        std::vector<std::size_t> numbers;
        std::vector<Outline> boxes;
        void add(std::size_t i, const Outline& box) { numbers.push_back(i), boxes.push_back(box); }
    };

    Group& findGroupApartFrom(const Outline& box) {
        const auto overlaps = [&](const Outline& other) { return bboxesOverlap(box, other, kVertexTolerance); };
        for (Group& group : groups_)
            if (std::ranges::none_of(group.boxes, overlaps)) return group;
        return groups_.emplace_back();
    }

    void cutOne(std::size_t i) {
        if (!solid_.isEmpty() && booleanSolidsCopySecondOperand(solid_, *tools_[i], BooleanType::Difference)) failed_.push_back(i);
    }

    // In halves, where it is too much for the kernel or one tool spoils it for the others.
    void cutAtOnce(std::span<const std::size_t> numbers) {
        constexpr std::size_t kMostAtOnce = 200;    // more reach the time limit
        if (numbers.size() == 1) return cutOne(numbers[0]);
        std::vector<const Geometry*> tools;
        for (const std::size_t i : numbers) tools.push_back(tools_[i]);
        if (numbers.size() <= kMostAtOnce && cutAllByKernel(solid_, tools) == kSolidOk) return;
        cutAtOnce(numbers.first(numbers.size() / 2));
        cutAtOnce(numbers.subspan(numbers.size() / 2));
    }

    Geometry& solid_;
    const std::span<const Geometry* const> tools_;
    std::vector<Group> groups_;
    std::vector<std::size_t> failed_;
};

}  // namespace

std::vector<std::size_t> cutByAll(Geometry& solid, std::span<const Geometry* const> tools) { return ManyCuts(solid, tools).cut(); }
