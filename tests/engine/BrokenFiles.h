// Spoils files and answers in every way that comes to mind: cut short, bent, endless, deeply nested, with numbers that fit
// nowhere.
#pragma once

#include <ctime>
#include <fstream>
#include <functional>
#include <iterator>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "engine/core/Random.h"
#include "tests/engine/Soak.h"

class BrokenFiles {
public:
    // Of the game's own assets.
    static std::string ReadSource(const std::string& file) {
        std::ifstream stream("assets/" + file, std::ios::binary);
        return {std::istreambuf_iterator<char>(stream), {}};
    }

    // The sound text must be read; a broken one may be refused with a std::exception, in good time. With
    // ./test --long many more are tried.
    static void Try(const char* name, const std::string& sound, const std::function<void(const std::string&)>& read) {
        ASSERT_FALSE(sound.empty()) << name;
        EXPECT_NO_THROW(read(sound)) << name;
        std::vector<std::string> broken{"", std::string(1, '\0'), sound + sound, std::string(1 << 20, 'a'), Stairs(2000), Keys()};
        for (const char* part : {"[", "{\"a\":", "\"", "\n", " ", "-", "9", "<b>"}) broken.push_back(Repeated(part, 100'000));
        broken.push_back("{\"a\":" + Repeated("[", 100'000) + Repeated("]", 100'000) + "}");  // deep, and nothing else is wrong
        for (const std::string& text : broken) TryOne(name, text, read);

        BrokenFiles vandal;
        for (int round = Soak::Rounds(300, 5'000); round > 0; --round) {
            std::string text = sound;
            for (auto deeds = vandal._random.Whole(1, 4); deeds > 0; --deeds) vandal.Spoil(text);
            TryOne(name, text, read);
        }
    }

private:
    static void TryOne(const char* name, const std::string& text, const std::function<void(const std::string&)>& read) {
        constexpr std::clock_t kPatience = 5 * CLOCKS_PER_SEC;  // of this process, however busy the machine is
        const std::clock_t start = std::clock();
        try {
            read(text);
        } catch (const std::exception&) {
        }
        EXPECT_LT(std::clock() - start, kPatience) << name << ":\n" << text.substr(0, 2000);
    }

    static std::string Repeated(std::string_view text, int times) {
        std::string all;
        while (times-- > 0) all += text;
        return all;
    }
    static std::string Keys() {
        std::string all;
        for (int i = 0; i < 100'000; ++i) all += (i == 0 ? "{\"" : ",\"") + std::to_string(i) + "\":0";
        return all + "}";
    }
    static std::string Stairs(int depth) {  // each line stands below the one before
        std::string all;
        for (int i = 0; i < depth; ++i) all += std::string(std::size_t(i), ' ') + "a\n";
        return all;
    }

    void Spoil(std::string& text) {
        const auto place = [&] { return std::size_t(_random.Whole(0, std::int64_t(text.size()))); };
        const auto at = place();
        switch (_random.Whole(0, 7)) {
            case 0:
                return text.resize(at);
            case 1:
                if (at < text.size()) text[at] = char(text[at] ^ 1 << _random.Whole(0, 7));
                return;
            case 2:
                return void(text.erase(at, std::size_t(_random.Whole(1, 20))));
            case 3:
                return void(text.insert(place(), text.substr(at, std::size_t(_random.Whole(1, 200)))));
            default:  // numbers are what readers trust most
                static constexpr const char* kNumbers[] = {"0",
                                                           "-1",
                                                           "0.01",
                                                           "1e-30",
                                                           "9999",
                                                           "1e9",
                                                           "3e38",
                                                           "-1e38",
                                                           "1e99",
                                                           "2147483647",
                                                           "-2147483648",
                                                           "1e99999",
                                                           "nan",
                                                           "inf",
                                                           "9223372036854775807",
                                                           "18446744073709551615"};
                const auto from = text.find_first_of("0123456789", at), to = text.find_first_not_of("0123456789.", from);
                if (from != text.npos) text.replace(from, to - from, kNumbers[_random.Whole(0, std::ssize(kNumbers) - 1)]);
        }
    }

    engine::Random _random{1};
};
