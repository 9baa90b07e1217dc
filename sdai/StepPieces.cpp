#include "sdai/StepPieces.h"

#include <algorithm>

#include "sdai/NameTable.h"
#include "sdai/Parallel.h"
#include "sdai/StepParser.h"

namespace sdai {
namespace {

constexpr std::uint64_t kNowhere = ~std::uint64_t{0};

struct Piece {
    std::uint64_t begin = kNowhere;    // the first record
    std::uint64_t end = kNowhere;      // the first record of the next piece; nowhere when the reader gave up
    bool metEndMark = false;
    std::vector<StepBatch> batches;
    StepFindings findings;
};

// Reads pieces one after the other, with memory of its own.
class PieceReader {
public:
    PieceReader(const StepFile& file, const Schema& schema, std::size_t longestRecord, Arena& arena, Arena& scratch)
        : window_(file),
          parser_(schema, window_, arena, findings_),
          arena_(arena),
          scratch_(scratch),
          longestRecord_(longestRecord) {}

    // From the first thing between the two places that looks like a record.
    void readFromGuess(std::uint64_t from, std::uint64_t to, Piece& piece) {
        window_.show(from, to - from + kOverlap);
        const char* const record = findRecord(window_.begin(), window_.end());
        if (!record || window_.placeOf(record) >= to) return;
        // A guess may have begun inside a text, and what follows then has no end.
        limit_ = to - from + std::min(kGuessedOverlap, longestRecord_);
        isGuess_ = true;
        read(window_.placeOf(record), to, piece);
    }

    // From a place where a record or a mark is known to start.
    void readFromStart(std::uint64_t begin, std::uint64_t to, Piece& piece) {
        window_.show(begin, to - begin + kOverlap);
        limit_ = to - begin + longestRecord_;
        isGuess_ = false;
        read(begin, to, piece);
    }

private:
    static constexpr std::size_t kOverlap = 4096;
    static constexpr std::size_t kStretch = std::size_t{1} << 20;
    static constexpr std::size_t kGuessedOverlap = std::size_t{4} << 20;
    static constexpr std::size_t kRereadable = std::size_t{16} << 20;
    static constexpr std::uint32_t kSlab = 16384;

    using Result = StepParser::Result;

    void read(std::uint64_t begin, std::uint64_t to, Piece& piece);
    Result parseMark(Piece& piece);
    void recover(std::uint64_t record);
    void add(const Instance& instance, std::uint64_t place, Piece& piece);
    void goTo(std::uint64_t place) { lexer_ = StepLexer(window_.at(place), window_.end()); }

    StepWindow window_;
    StepLexer lexer_;
    StepFindings findings_;
    StepParser parser_;
    Arena& arena_;
    Arena& scratch_;
    const std::size_t longestRecord_;
    std::size_t limit_ = 0;    // of the window
    bool isGuess_ = false;
    std::size_t reread_ = 0;

    // Room for instances; a piece begins where the one before it ended.
    Instance* instances_ = nullptr;
    std::uint32_t* places_ = nullptr;
    std::uint32_t room_ = 0;
};

void PieceReader::read(std::uint64_t begin, std::uint64_t to, Piece& piece) {
    piece = {};
    piece.begin = begin;
    findings_.clear();
    reread_ = 0;
    goTo(begin);
    for (;;) {
        const std::uint64_t resume = window_.placeOf(lexer_.at());
        const char c = lexer_.next();
        const std::uint64_t place = window_.placeOf(lexer_.at());
        if (c != 0 && place >= to) break;

        Instance instance;
        const Result result = c == '#' ? parser_.parseRecord(lexer_, instance)
                              : c != 0 ? parseMark(piece)
                                       : Result::Unreadable;
        if (piece.metEndMark) break;
        if (result == Result::Instance) add(instance, place, piece);
        if (result != Result::Unreadable) continue;

        if (lexer_.isNearEnd() && window_.extend(limit_)) {
            goTo(resume);
        } else if (c == 0 && window_.reachesEnd()) {
            break;
        } else if (lexer_.isNearEnd() && isGuess_ && !window_.reachesEnd()) {
            return;    // too long for a guess
        } else {
            recover(c != 0 ? place : resume);
        }
    }
    piece.end = window_.placeOf(lexer_.at());
    piece.findings = std::move(findings_);
}

// What stands between and behind the sections.
PieceReader::Result PieceReader::parseMark(Piece& piece) {
    const std::string_view keyword = lexer_.takeKeyword();
    piece.metEndMark = sameName(keyword, "END-ISO-10303-21");
    if (!piece.metEndMark && !sameName(keyword, "ENDSEC") && !sameName(keyword, "DATA")) return Result::Unreadable;
    for (char c; (c = lexer_.next()) != ';'; lexer_.take(c)) {    // a data section may have a name
        if (c == 0 || c == '#') return Result::Unreadable;
    }
    lexer_.take(';');
    return Result::LeftOut;
}

// Goes on with the next thing that looks like a record. It may lie inside the faulty one: where a quote is missing,
// the text goes on to the next quote and swallows the records between.
void PieceReader::recover(std::uint64_t record) {
    const std::uint64_t fault = window_.placeOf(lexer_.at());
    StepFinding finding{.fault = StepFault::Unreadable, .place = record};
    goTo(record);
    if (!lexer_.take('#') || !lexer_.takeNumber(finding.instance)) finding.instance = 0;
    findings_.add(finding);

    // Reading the same text again and again has to end somewhere.
    std::uint64_t from = reread_ < kRereadable ? record + 1 : std::max(fault, record + 1);
    reread_ += fault - record;
    for (;;) {
        const std::uint64_t end = window_.placeOf(window_.end());
        const std::string_view rest(window_.at(std::min(from, end)), window_.end());
        if (const char* const found = findRecord(rest.data(), window_.end())) return goTo(window_.placeOf(found));
        // After the last record the section ends, which is no reason to call the file cut off.
        if (window_.reachesEnd()) return goTo(end - rest.size() + std::min(rest.rfind("ENDSEC"), rest.size()));
        // A record may have begun just before the end.
        from = std::max(from, end - std::min<std::uint64_t>(rest.size(), 64));
        window_.show(from, kStretch);
    }
}

void PieceReader::add(const Instance& instance, std::uint64_t place, Piece& piece) {
    if (room_ == 0) {
        instances_ = static_cast<Instance*>(arena_.allocate(kSlab * sizeof(Instance)));
        places_ = static_cast<std::uint32_t*>(scratch_.allocate(kSlab * sizeof(std::uint32_t)));
        room_ = kSlab;
    }
    const bool follows =
        !piece.batches.empty() && piece.batches.back().instances + piece.batches.back().count == instances_;
    if (!follows) piece.batches.push_back({instances_, places_, 0, piece.begin});
    *instances_++ = instance;
    *places_++ = static_cast<std::uint32_t>(place - piece.begin);
    ++piece.batches.back().count;
    --room_;
}

}  // namespace

StepData readStepData(const StepFile& file, std::uint64_t begin, const Schema& schema, const StepReadOptions& options) {
    const std::uint64_t end = std::max(file.size(), begin);
    std::vector<Piece> pieces((end - begin) / options.pieceBytes + 1);
    const auto startOf = [&](std::size_t piece) { return std::min(begin + piece * options.pieceBytes, end); };

    StepData data;
    const int threads =
        std::max(1, std::min<int>(options.threads, static_cast<int>(std::min<std::size_t>(pieces.size(), 1000))));
    data.arenas.resize(static_cast<std::size_t>(threads));
    data.scratch.resize(static_cast<std::size_t>(threads));
    std::vector<std::unique_ptr<PieceReader>> readers;
    for (int i = 0; i < threads; ++i)
        readers.push_back(
            std::make_unique<PieceReader>(file, schema, options.longestRecord, data.arenas[i], data.scratch[i]));

    runParallel(threads, pieces.size(), [&](int thread, std::size_t i) {
        if (i == 0) return readers[thread]->readFromStart(begin, startOf(1), pieces[0]);
        readers[thread]->readFromGuess(startOf(i), startOf(i + 1), pieces[i]);
    });

    std::uint64_t expected = begin;
    bool ended = false;
    for (std::size_t i = 0; i < pieces.size() && !ended; ++i) {
        const std::uint64_t to = i + 1 < pieces.size() ? startOf(i + 1) : kNowhere;
        if (expected >= to) continue;    // one long record covers the piece
        Piece& piece = pieces[i];
        if (piece.begin != expected || piece.end == kNowhere)
            readers[0]->readFromStart(expected, std::min(to, end), piece);
        data.batches.insert(data.batches.end(), piece.batches.begin(), piece.batches.end());
        data.findings.append(piece.findings);
        expected = piece.end;
        ended = piece.metEndMark;
    }
    if (!ended) data.findings.add({.fault = StepFault::EndMissing, .place = end});
    return data;
}

}  // namespace sdai
