// Unpacks damaged archives. Nothing may appear outside the folder, and no more than the limits allow; an archive that
// breaks this is kept as "finding.zip".
//
//   ZipFuzz SECONDS [SEED]
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "host/base/FileUtil.h"
#include "module/toolkit/ZipContainer.h"
#include "tests/fuzz/Mutator.h"

namespace {

const std::vector<std::string_view> kTokens = {
    "PK\1\2", "PK\3\4", "PK\5\6", "PK\6\6", "PK\6\7", "PK\7\10", "../", "/", "\\", "a/", std::string_view("\0\0\0\0", 4),
    "\xFF\xFF\xFF\xFF", "\xFF\xFF", std::string_view("\x08\0", 2), std::string_view("\1\0\x10\0", 4)};

std::string pack(const FileUtil::AutoCleanTempFolder& folder, const std::string& text, const char* name) {
    const std::string file = folder.getPath().toUtf8() + "/x", archive = file + ".zip";
    std::ofstream(file, std::ios::binary) << text;
    if (addFileToZip(archive, file, name)) std::abort();
    std::ostringstream content;
    content << std::ifstream(archive, std::ios::binary).rdbuf();
    return content.str();
}

struct Contents {
    std::size_t files = 0;
    std::uintmax_t bytes = 0;
};

Contents measure(const std::string& folder) {
    Contents contents;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.is_directory()) continue;
        ++contents.files;
        contents.bytes += entry.file_size();
    }
    return contents;
}

}  // namespace

int main(int argc, char** argv) {
    const int seconds = argc > 1 ? std::atoi(argv[1]) : 10;
    const unsigned seed = argc > 2 ? std::atoi(argv[2]) : 1;
    const FileUtil::AutoCleanTempFolder outside;
    std::string numbers;
    for (int i = 0; i < 500; ++i) numbers += std::to_string(i * i) + ",";
    const std::vector<std::string> samples = {pack(outside, "ISO-10303-21;", "a.ifc"), pack(outside, numbers, "sub/b.ifc"),
                                              pack(outside, std::string(100'000, 'x'), "c.ifcXML")};
    fuzz::Mutator mutator(samples, kTokens, seed);

    const std::string archive = outside.getPath().toUtf8() + "/x.zip", target = outside.getPath().toUtf8() + "/target";
    const std::size_t filesOutside = measure(outside.getPath().toUtf8()).files;
    const UnzipLimits limits{.entries = 5, .bytes = 150'000};

    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
    long count = 0, unpacked = 0;
    for (; std::chrono::steady_clock::now() < end; ++count) {
        std::ofstream(archive, std::ios::binary) << mutator.next();
        std::filesystem::create_directory(target);
        AString last;
        unpacked += unzipAllToFolder(archive, target, last, limits) == 0;

        const Contents inside = measure(target), all = measure(outside.getPath().toUtf8());
        if (inside.bytes > limits.bytes || inside.files > limits.entries || all.files != inside.files + filesOutside) {
            std::filesystem::copy_file(archive, "finding.zip");
            std::printf("%zu files of %ju bytes, %zu files in all\n", inside.files, inside.bytes, all.files);
            return 1;
        }
        std::filesystem::remove_all(target);
    }
    std::printf("%ld archives, %ld of them unpacked\n", count, unpacked);
}
