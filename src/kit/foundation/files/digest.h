#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>

namespace foundation {

using Md5Bytes = std::array<unsigned char, 16>;

// Sums up bytes that come piece by piece. Tells whether files are whole; it is no protection against a forger.
class Md5 {
public:
    Md5();
    ~Md5();

    void Add(std::string_view bytes);
    Md5Bytes Finish();

    static Md5Bytes Of(std::string_view bytes);

private:
    struct Context;
    std::unique_ptr<Context> m_context;
};

// The 32 bytes of the sum.
std::string Sha256(std::string_view bytes);

// Bytes as text: two lower-case digits for each.
std::string HexText(std::string_view bytes);
std::string HexText(const Md5Bytes& bytes);

// Random bytes that nobody can guess.
std::string RandomBytes(std::size_t count);

}  // namespace foundation
