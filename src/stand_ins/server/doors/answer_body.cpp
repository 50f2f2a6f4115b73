#include "stand_ins/server/doors/answer_body.h"

#include <fstream>
#include <sstream>

namespace stand_ins {

AnswerBody::AnswerBody(const Answer& answer) {
    if (answer.file.empty()) {
        m_stream = std::make_unique<std::istringstream>(answer.body);
    } else {
        m_stream = std::make_unique<std::ifstream>(answer.file, std::ios::binary);
    }
    m_size = static_cast<std::uint64_t>(std::max<std::streamoff>(0, m_stream->seekg(0, std::ios::end).tellg()));
    m_stream->seekg(0);
    m_left = answer.delivery.trouble == Trouble::None ? m_size : m_size / 2;
}

std::string AnswerBody::Take(std::uint64_t atMost) {
    std::string piece(std::min(atMost, m_left), '\0');
    m_left -= piece.size();
    m_stream->read(piece.data(), static_cast<std::streamsize>(piece.size()));
    piece.resize(static_cast<std::size_t>(m_stream->gcount()));
    return piece;
}

}  // namespace stand_ins
