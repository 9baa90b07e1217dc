// Damages texts in the ways that broken programs, disks and people do, and in a few that only an attacker would.
#pragma once

#include <random>
#include <string>
#include <string_view>
#include <vector>

namespace fuzz {

class Mutator {
public:
    // `samples` are good texts to start from; `tokens` are pieces that mean something to the reader.
    Mutator(std::vector<std::string> samples, std::vector<std::string_view> tokens, unsigned seed)
        : samples_(std::move(samples)), tokens_(std::move(tokens)), random_(seed) {}

    std::string next() {
        std::string text = samples_[below(samples_.size())];
        for (std::size_t times = 1 + below(6); times > 0; --times) damage(text);
        return text;
    }

    std::size_t below(std::size_t limit) { return limit ? random_() % limit : 0; }

private:
    void damage(std::string& text) {
        const std::size_t at = below(text.size() + 1);
        const std::size_t length = below(2) ? below(8) : below(text.size() - at + 1);
        switch (below(8)) {
            case 0: text.erase(at, length); break;
            case 1: text.resize(at); break;
            case 2: text.insert(at, text.substr(below(text.size() + 1), length)); break;
            case 3:
                text.replace(at, std::min(length, text.size() - at), text.substr(below(text.size() + 1), length));
                break;
            case 4:
                if (at < text.size()) text[at] = static_cast<char>(random_());
                break;
            case 5: text.insert(at, std::string(tokens_[below(tokens_.size())])); break;
            case 6:
                for (std::size_t n = below(200); n > 0; --n) text.insert(at, tokens_[below(tokens_.size())]);
                break;
            case 7: {    // the rest of another sample
                const std::string& other = samples_[below(samples_.size())];
                text.replace(at, std::string::npos, other.substr(below(other.size() + 1)));
            }
        }
    }

    std::vector<std::string> samples_;
    std::vector<std::string_view> tokens_;
    std::mt19937 random_;
};

}  // namespace fuzz
