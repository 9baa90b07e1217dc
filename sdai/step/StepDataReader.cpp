#include "sdai/step/StepDataReader.h"

#include <algorithm>

#include "sdai/schema/NameTable.h"
#include "sdai/step/StepParser.h"
#include "sdai/store/Parallel.h"

namespace sdai {
namespace {

constexpr std::uint64_t kNoOffset = ~std::uint64_t{0};

struct Piece {
    std::uint64_t begin = kNoOffset;    // where reading began
    std::uint64_t end = kNoOffset;      // usually at the next piece's first record; kNoOffset if the reader gave up
    bool reachedEndMark = false;
    std::vector<ReadBatch> batches;
    Findings findings;
};

// Reads pieces of the file one after the other. Each thread has a reader of its own.
class PieceReader {
public:
    PieceReader(const SourceFile& file, const Schema& schema, std::size_t maxRecordBytes, LargeNumbers& largeNumbers)
        : buffer_(file), parser_(schema, buffer_, arena_, findings_), maxRecordBytes_(maxRecordBytes),
          largeNumbers_(largeNumbers) {}

    // Moves the memory that contains the instances of all its pieces to `data`.
    void moveMemoryTo(ReadData& data) {
        data.arenas.push_back(std::move(arena_));
        data.offsetArenas.push_back(std::move(offsetArena_));
    }

    // Starts at the first position between `from` and `to` that looks like a record. Reads nothing if there is none.
    void readFromGuessedStart(std::uint64_t from, std::uint64_t to, Piece& piece) {
        buffer_.load(from, to - from + kOverlap);
        const char* const record = findRecord(buffer_.begin(), buffer_.end());
        if (!record || buffer_.offsetOf(record) >= to) return;
        // The guess may lie inside a text, and then the supposed record may have no end.
        maxBufferBytes_ = to - from + std::min(kMaxOverlapAfterGuess, maxRecordBytes_);
        startIsGuessed_ = true;
        read(buffer_.offsetOf(record), to, piece);
    }

    // Reads from a position where a record or a section's keyword is known to begin.
    void readFromKnownStart(std::uint64_t begin, std::uint64_t to, Piece& piece) {
        buffer_.load(begin, to - begin + kOverlap);
        maxBufferBytes_ = to - begin + maxRecordBytes_;
        startIsGuessed_ = false;
        read(begin, to, piece);
    }

    // Reports the first record after the end mark, if there is one. Some programs append a second model to an existing
    // file.
    void reportTrailingRecord(std::uint64_t afterEndMark, Findings& findings);

private:
    static constexpr std::size_t kOverlap = 4096;
    static constexpr std::size_t kChunkSize = std::size_t{1} << 20;
    static constexpr std::size_t kMaxOverlapAfterGuess = std::size_t{4} << 20;
    static constexpr std::size_t kMaxRereadBytes = std::size_t{16} << 20;
    static constexpr std::uint32_t kFirstBlockSize = 1024, kBlockSize = 16384;    // instances

    using Result = StepParser::Result;

    void read(std::uint64_t begin, std::uint64_t to, Piece& piece);
    Result parseSectionKeyword(Piece& piece);
    void recover(std::uint64_t recordOffset);
    bool goToRecord(std::uint64_t from);
    void add(const Instance& instance, std::uint64_t offset, Piece& piece);
    void goTo(std::uint64_t offset) { lexer_ = StepLexer(buffer_.at(offset), buffer_.end(), &largeNumbers_); }

    StepFileBuffer buffer_;
    StepLexer lexer_;
    Findings findings_;
    Arena arena_;          // instances and values
    Arena offsetArena_;    // for ReadBatch::offsets
    StepParser parser_;
    const std::size_t maxRecordBytes_;
    LargeNumbers& largeNumbers_;
    std::size_t maxBufferBytes_ = 0;    // the buffer isn't extended any more once it has this size
    bool startIsGuessed_ = false;
    std::size_t rereadBytes_ = 0;

    // Free space for instances, which one piece after the other uses.
    Instance* freeInstances_ = nullptr;
    std::uint32_t* freeOffsets_ = nullptr;
    std::uint32_t numFree_ = 0;
};

void PieceReader::read(std::uint64_t begin, std::uint64_t to, Piece& piece) {
    piece = {};
    piece.begin = begin;
    findings_.clear();
    rereadBytes_ = 0;
    goTo(begin);
    for (;;) {
        const std::uint64_t resumeAt = buffer_.offsetOf(lexer_.cursor());
        const char c = lexer_.next();
        const std::uint64_t offset = buffer_.offsetOf(lexer_.cursor());
        if (c != 0 && offset >= to) break;

        Instance instance;
        const Result result = c == '#' ? parser_.parseRecord(lexer_, instance)
                              : c != 0 ? parseSectionKeyword(piece)
                                       : Result::Unreadable;
        if (piece.reachedEndMark) break;
        if (result == Result::Instance) add(instance, offset, piece);
        if (result != Result::Unreadable) continue;

        if (lexer_.isNearEnd() && buffer_.extend(maxBufferBytes_)) {
            goTo(resumeAt);
        } else if (c == 0 && buffer_.reachesEnd()) {
            break;
        } else if (lexer_.isNearEnd() && startIsGuessed_ && !buffer_.reachesEnd()) {
            return;    // the guessed start of the piece was probably wrong
        } else {
            recover(c != 0 ? offset : resumeAt);
        }
    }
    piece.end = buffer_.offsetOf(lexer_.cursor());
    piece.findings = std::move(findings_);
}

PieceReader::Result PieceReader::parseSectionKeyword(Piece& piece) {
    const std::string_view keyword = lexer_.takeKeyword();
    piece.reachedEndMark = sameName(keyword, "END-ISO-10303-21");
    if (!piece.reachedEndMark && !sameName(keyword, "ENDSEC") && !sameName(keyword, "DATA")) return Result::Unreadable;
    for (char c; (c = lexer_.next()) != ';'; lexer_.take(c)) {    // a data section may have a name
        if (c == 0 || c == '#') return Result::Unreadable;
    }
    lexer_.take(';');
    return Result::Skipped;
}

// Reports the unreadable record at this position, and continues with the next thing that looks like a record. That may
// be inside the unreadable one: if a quote is missing, the text goes on to the next quote and swallows the records
// before it.
void PieceReader::recover(std::uint64_t recordOffset) {
    const std::uint64_t faultOffset = buffer_.offsetOf(lexer_.cursor());
    Finding finding{.fault = FileFault::Unreadable, .offset = recordOffset};
    goTo(recordOffset);
    if (!lexer_.take('#') || !lexer_.takeInstanceNumber(finding.instance)) finding.instance = 0;
    findings_.add(finding);

    // Limits how often the same text is read again.
    std::uint64_t from = rereadBytes_ < kMaxRereadBytes ? recordOffset + 1 : std::max(faultOffset, recordOffset + 1);
    rereadBytes_ += faultOffset - recordOffset;
    goToRecord(from);
}

// Moves to the next thing that looks like a record. If there is none, moves to the end of the section or file, and
// returns false.
bool PieceReader::goToRecord(std::uint64_t from) {
    for (;;) {
        const std::uint64_t end = buffer_.offsetOf(buffer_.end());
        const std::string_view remainingText(buffer_.at(std::min(from, end)), buffer_.end());
        const char* const record = findRecord(remainingText.data(), buffer_.end());
        // If no record follows, go to ENDSEC, so that the file doesn't count as incomplete.
        if (record || buffer_.reachesEnd()) {
            goTo(record ? buffer_.offsetOf(record)
                        : end - remainingText.size() + std::min(remainingText.rfind("ENDSEC"), remainingText.size()));
            return record;
        }
        // A record may begin just before the end of the buffer.
        from = std::max(from, end - std::min<std::uint64_t>(remainingText.size(), 64));
        buffer_.load(from, kChunkSize);
    }
}

void PieceReader::reportTrailingRecord(std::uint64_t afterEndMark, Findings& findings) {
    buffer_.load(afterEndMark, kChunkSize);
    goTo(afterEndMark);
    lexer_.next();    // skips comments, which can contain what looks like a record
    if (goToRecord(buffer_.offsetOf(lexer_.cursor())))
        findings.add({.fault = FileFault::DataAfterEnd, .offset = buffer_.offsetOf(lexer_.cursor())});
}

void PieceReader::add(const Instance& instance, std::uint64_t offset, Piece& piece) {
    if (numFree_ == 0) {
        numFree_ = freeInstances_ ? kBlockSize : kFirstBlockSize;
        freeInstances_ = static_cast<Instance*>(arena_.allocate(numFree_ * sizeof(Instance)));
        freeOffsets_ = static_cast<std::uint32_t*>(offsetArena_.allocate(numFree_ * sizeof(std::uint32_t)));
    }
    const ReadBatch* const last = piece.batches.empty() ? nullptr : &piece.batches.back();
    const bool isConsecutive =
        last && last->instances + last->count == freeInstances_ && last->offsets + last->count == freeOffsets_;
    if (!isConsecutive) piece.batches.push_back({freeInstances_, freeOffsets_, 0, piece.begin});
    *freeInstances_++ = instance;
    *freeOffsets_++ = static_cast<std::uint32_t>(offset - piece.begin);
    ++piece.batches.back().count;
    --numFree_;
}

// The positions where the data is cut into pieces.
struct Cuts {
    std::uint64_t begin;
    std::uint64_t end;
    std::size_t pieceBytes;

    std::size_t countPieces() const { return (end - begin) / pieceBytes + 1; }
    std::uint64_t startOf(std::size_t piece) const { return std::min(begin + piece * pieceBytes, end); }
};

// Joins the pieces, and reads those again that began in the wrong place.
void joinPieces(std::vector<Piece>& pieces, const Cuts& cuts, PieceReader& reader, ReadData& data) {
    std::uint64_t expectedBegin = cuts.begin;
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        const bool isLast = i + 1 == pieces.size();
        if (expectedBegin >= cuts.startOf(i + 1) && !isLast) continue;    // one long record covers the piece
        Piece& piece = pieces[i];
        if (piece.begin != expectedBegin || piece.end == kNoOffset)
            reader.readFromKnownStart(expectedBegin, cuts.startOf(i + 1), piece);
        data.batches.insert(data.batches.end(), piece.batches.begin(), piece.batches.end());
        data.findings.append(piece.findings);
        if (piece.reachedEndMark) return reader.reportTrailingRecord(piece.end, data.findings);
        expectedBegin = piece.end;
    }
    data.findings.add({.fault = FileFault::EndMissing, .offset = cuts.end});
}

}    // namespace

ReadData readStepData(const SourceFile& file, std::uint64_t begin, const Schema& schema, const ReadOptions& options,
                      LargeNumbers& largeNumbers) {
    const Cuts cuts{begin, std::max(file.size(), begin), options.pieceBytes};
    std::vector<Piece> pieces(cuts.countPieces());
    const std::size_t threads = std::min<std::size_t>(static_cast<std::size_t>(options.threads), pieces.size());

    std::vector<std::unique_ptr<PieceReader>> readers(threads);
    for (auto& reader : readers)
        reader = std::make_unique<PieceReader>(file, schema, options.maxRecordBytes, largeNumbers);
    runParallel(static_cast<int>(threads), pieces.size(), [&](int thread, std::size_t i) {
        if (i == 0) return readers[thread]->readFromKnownStart(begin, cuts.startOf(1), pieces[0]);
        readers[thread]->readFromGuessedStart(cuts.startOf(i), cuts.startOf(i + 1), pieces[i]);
    });
    ReadData data;
    joinPieces(pieces, cuts, *readers[0], data);
    for (auto& reader : readers) reader->moveMemoryTo(data);
    return data;
}

}    // namespace sdai
