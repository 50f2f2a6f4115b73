#pragma once

#include <istream>
#include <memory>

#include "stand_ins/server/exchange.h"

namespace stand_ins {

// An answer's body, piece by piece, as far as its delivery lets it come.
class AnswerBody {
public:
    explicit AnswerBody(const Answer& answer);

    std::uint64_t Size() const { return m_size; }
    // Whether no more comes: the body is whole, or the delivery's trouble has struck.
    bool IsSpent() const { return m_left == 0; }
    std::string Take(std::uint64_t atMost);

private:
    std::unique_ptr<std::istream> m_stream;
    std::uint64_t m_size = 0;
    std::uint64_t m_left = 0;
};

}  // namespace stand_ins
