/*
 * Packs and unpacks gzip data in memory with zlib. Both directions set up a stream over the input,
 * hand it to an owner that frees zlib's state on every way out, and run it to its end. Gzip
 * reserves room for the largest possible result at once, while Gunzip collects pieces, as it can't
 * know the size beforehand.
 */
#include <memory>

#include "kit/foundation/codecs/gzip.h"
#define ZLIB_CONST
#include <zlib.h>

#include "engine/base/log.h"

namespace foundation {

namespace {

// The 16 added to the window size makes zlib use a gzip header and trailer in place of its own.
constexpr int k_gzipWindowBits = MAX_WBITS + 16;
constexpr int k_gzipMemoryLevel = 8;

z_stream StreamOver(std::string_view bytes) {
    // The members left out become zero, which makes zlib use its default memory functions.
    return {.next_in = reinterpret_cast<const Bytef*>(bytes.data()), .avail_in = static_cast<uInt>(bytes.size())};
}

}  // namespace

std::string Gzip(std::string_view bytes) {
    z_stream stream = StreamOver(bytes);
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, k_gzipWindowBits, k_gzipMemoryLevel, Z_DEFAULT_STRATEGY) != Z_OK) {
        throw engine::Error("There is no memory for packing");
    }
    const std::unique_ptr<z_stream, decltype(&deflateEnd)> end(&stream, &deflateEnd);
    // deflateBound gives an upper limit for the packed size, so a single deflate call can finish.
    std::string packed(deflateBound(&stream, bytes.size()), '\0');
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    if (deflate(&stream, Z_FINISH) != Z_STREAM_END) throw engine::Error("The bytes could not be packed");
    packed.resize(stream.total_out);
    return packed;
}

std::optional<std::string> Gunzip(std::string_view packed, std::size_t largestSize) {
    z_stream stream = StreamOver(packed);
    if (inflateInit2(&stream, k_gzipWindowBits) != Z_OK) throw engine::Error("There is no memory for unpacking");
    const std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, &inflateEnd);
    std::string bytes;
    char piece[16 * 1024];
    for (int status = Z_OK; status != Z_STREAM_END;) {
        stream.next_out = reinterpret_cast<Bytef*>(piece);
        stream.avail_out = sizeof piece;
        status = inflate(&stream, Z_NO_FLUSH);
        // Input that is cut off ends here too, as inflate reports Z_BUF_ERROR once it has nothing
        // left to read. The limit is checked before the piece is appended, so the result never
        // grows past it.
        if ((status != Z_OK && status != Z_STREAM_END) || stream.total_out > largestSize) return std::nullopt;
        bytes.append(piece, sizeof piece - stream.avail_out);
    }
    return bytes;
}

}  // namespace foundation
