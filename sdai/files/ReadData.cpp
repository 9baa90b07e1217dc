#include "sdai/files/ReadData.h"

#include <iterator>

namespace sdai {

void append(ReadData& data, ReadData&& more) {
    const auto move = [](auto& to, auto& from) {
        to.insert(to.end(), std::make_move_iterator(from.begin()), std::make_move_iterator(from.end()));
    };
    move(data.batches, more.batches);
    move(data.arenas, more.arenas);
    move(data.offsetArenas, more.offsetArenas);
    data.findings.append(more.findings);
}

}    // namespace sdai
