/*
 * The UTF-8 and UTF-16 conversions, the exceptions and the file streams of QelCore are checked at
 * their limits: buffers that are one byte short, messages that are too long, and files that can't
 * be opened, read or flushed. Descriptors are created closed and open their file at the first
 * access, so errors about a path appear there and not in the constructor. A stream reads through a
 * descriptor attached to it, which it may own.
 */
#include <gtest/gtest.h>

#include <memory>

#include "host/base/FileUtil.h"
#include "module/toolkit/qelcore/QelExceptions.h"
#include "module/toolkit/qelcore/QelInputStream.h"

using namespace QelCore;

namespace {

// Only the given type and types derived from it are caught. Another exception leaves the function
// and makes GoogleTest fail the test.
template <class Exception, class Operation>
void expectThrow(const char* message, const Operation& operation) {
    try {
        operation();
        ADD_FAILURE() << "nothing thrown, expected: " << message;
    } catch (const Exception& e) {
        EXPECT_STREQ(e.what(), message);
    }
}

}    // namespace

TEST(QelString, EncodesAndDecodesWithinTheBuffer) {
    // The four characters take 1, 2, 3 and 4 bytes in UTF-8, 10 in all. In UTF-16 the last one
    // needs a surrogate pair, so there are 5 units, which also makes 10 bytes.
    const std::u16string text = u"A\u00E9\u20AC\U0001F3E0";
    const std::string utf8 = "A\xC3\xA9\xE2\x82\xAC\xF0\x9F\x8F\xA0";
    const std::size_t textBytes = text.size() * 2;

    char narrow[11];
    // Without a buffer the call just measures. The result excludes the terminating null, so a
    // buffer needs 11 bytes, and 10 are refused below.
    EXPECT_EQ(QelString::EncodeUTF8(text.data(), textBytes, nullptr, 0), 10u);
    EXPECT_EQ(QelString::EncodeUTF8(text.data(), textBytes, narrow, 11), 10u);
    EXPECT_EQ(narrow, utf8);
    expectThrow<QelOverflowException>("Buffer too small",
                                      [&] { QelString::EncodeUTF8(text.data(), textBytes, narrow, 10); });

    // Sizes are in bytes here too: 5 units and the terminator take 12, so 11 are too few.
    char16_t wide[6];
    EXPECT_EQ(QelString::DecodeUTF8(utf8.data(), utf8.size(), wide, sizeof wide), textBytes);
    EXPECT_EQ(wide, text);
    expectThrow<QelOverflowException>("Buffer too small",
                                      [&] { QelString::DecodeUTF8(utf8.data(), utf8.size(), wide, 11); });

    EXPECT_EQ(QelString(u"").getUTF8(nullptr, 0), 0u);
    expectThrow<QelInvalidArgumentException>("No output buffer provided", [&] { QelString(text).getUTF8(nullptr, 5); });
    char* allocated = nullptr;
    EXPECT_EQ(QelString(text).getUTF8(&allocated), 10u);
    // The overload that takes a char** allocates the text, and the caller has to free it with
    // delete[].
    EXPECT_EQ(std::unique_ptr<char[]>(allocated).get(), utf8);
}

TEST(QelException, KeepsTheBeginningOfItsMessage) {
    const QelIOException e(std::string(600, 'x').c_str());
    // Copies the exception first, as the shortened message has to survive copying.
    EXPECT_EQ(std::string(QelIOException(e).what()), std::string(511, 'x'));
    EXPECT_STREQ(e.typeName(), "QelIOException");
}

TEST(QelStreams, OpenOnFirstUseAndCountRemainingBytes) {
    FileUtil::AutoCleanTempFolder folder;
    const QelFile file(QelString(folder.getPath() + "/T\u00FCr"));
    {
        QelStreamFileDescriptor target(file, "wb");
        EXPECT_EQ(target.write("0123456789", 10), 10u);
        // The write above has already opened the file.
        expectThrow<QelIOException>("File already open", [&] { target.open(); });
        EXPECT_EQ(target.close(), 0);
        EXPECT_EQ(target.close(), 0);
    }

    QelFileInputStream stream;
    expectThrow<QelInvalidArgumentException>("No file currently attached", [&] { stream.available(); });
    expectThrow<QelInvalidArgumentException>("No file provided", [&] { stream.attach(nullptr, false); });
    auto* const source = new QelStreamFileDescriptor(file, "rb");
    // The stream takes ownership, so the test doesn't delete source. Attaching the same descriptor
    // again must not delete it, or the stream would be left with a dangling pointer.
    for (int round = 0; round < 2; ++round) stream.attach(source, true);
    EXPECT_EQ(stream.available(), 10u);

    char buffer[16];
    struct Case {
        QelOrigin origin;
        int offset;
        std::int64_t positionBefore;
        std::uint64_t remaining;
    };
    // seek returns the position before the move. In a file of 10 bytes, the moves lead from 0 to
    // 4, then to 6, then to 10 - 3 = 7, which leaves 6, 4 and 3 bytes.
    const Case cases[] = {{QelOrigin::Start, 4, 0, 6}, {QelOrigin::Current, 2, 4, 4}, {QelOrigin::End, -3, 6, 3}};
    for (const Case& c : cases) {
        EXPECT_EQ(stream.seek(c.origin, c.offset), c.positionBefore);
        EXPECT_EQ(stream.available(), c.remaining);
    }
    EXPECT_EQ(stream.read(buffer, sizeof buffer), 3u);
    EXPECT_EQ(std::string(buffer, 3), "789");
    EXPECT_EQ(stream.read(buffer, sizeof buffer), 0u);
    EXPECT_EQ(stream.available(), 0u);
}

TEST(QelStreams, ThrowOnErrors) {
    char byte;
    const auto open = [](const char* path, const char* mode) {
        return std::make_unique<QelStreamFileDescriptor>(QelFile(path), mode);
    };
    expectThrow<QelIOException>("Failed to open file", [&] { open("/no/such/file", "rb")->size(); });
    expectThrow<QelIOException>("Failed to stat file", [&] { open("/tmp", "rb")->read(&byte, 1); });
    // This file can be opened, but address 0 isn't mapped, so the read itself fails.
    expectThrow<QelIOException>("File read error", [&] { open("/proc/self/mem", "rb")->read(&byte, 1); });
    expectThrow<QelIOException>("Failed to seek", [&] { open("/proc/self/exe", "rb")->seek(QelOrigin::Start, -1); });
    expectThrow<QelIOException>("File flush error", [&] {
        // On this device writes fail for lack of space. The single byte stays in the buffer at
        // first, so the error shows up in flush.
        const auto full = open("/dev/full", "wb");
        full->write("x", 1);
        full->flush();
    });

    // Overrides just open, close and size, so read is the base class's version, which reports that
    // it isn't implemented.
    struct MinimalDescriptor : QelFileDescriptor {
        using QelFileDescriptor::QelFileDescriptor;
        void open() override {}
        int close() override { return 0; }
        std::uint64_t size() override { return 0; }
    } minimal{QelFile("x")};
    expectThrow<QelNotImplementedException>("Read operation not implemented for this descriptor",
                                            [&] { minimal.read(&byte, 1); });
}
