/*
 * Tests the conversions between bytes and text, the packing and the reading of pictures, with the
 * stress on input from outside. Valid input is checked against known results or by going there and
 * back, while damaged, cut or oversized input must give an empty result instead of an exception or
 * a partial one. The picture tests also hold the readers to a limit on size and memory.
 */
#include <gmock/gmock.h>
#include <sys/resource.h>

#include "engine/draw/pictures/pixels.h"
#include "engine/draw/pictures/sound_png.h"
#include "engine/platform/files.h"
#include "kit/foundation/codecs/base64.h"
#include "kit/foundation/codecs/guid.h"
#include "kit/foundation/codecs/gzip.h"
#include "kit/foundation/codecs/http_date.h"
#include "kit/foundation/codecs/url.h"
#include "kit/foundation/files/digest.h"
#include "temp_folder.h"

namespace foundation {
namespace {

TEST(Codecs, Base64) {
    // The lengths of 1, 2 and 6 bytes cover two, one and no padding signs. The bytes FB FF split
    // into 62, 63 and 60, which are the two signs that differ in the URL alphabet and an 8.
    for (const auto& [bytes, text] : {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foobar", "Zm9vYmFy"}, {"\xfb\xff", "+/8="}}) {
        EXPECT_EQ(ToBase64(bytes), text);
        EXPECT_EQ(FromBase64(text), bytes);
        EXPECT_EQ(FromBase64Url(ToBase64Url(bytes)), bytes);
    }
    EXPECT_EQ(ToBase64Url("\xfb\xff"), "-_8");
    // Line breaks are skipped, as in text wrapped for mail.
    EXPECT_EQ(FromBase64("Zm9v\r\nYmFy\n"), "foobar");
    // Refused are too little padding, too much of it, data after the padding, a sign outside the
    // alphabet and the signs of the URL alphabet.
    for (const char* bad : {"Zg=", "Z===", "Zg==Zg==", "Z!8=", "Zm9v----"}) EXPECT_FALSE(FromBase64(bad)) << bad;
}

TEST(Codecs, Sha256) { EXPECT_EQ(HexText(Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad"); }

TEST(Codecs, GzipRefusesWhatIsDamagedOrTooLarge) {
    const std::string bytes(100'000, 'x');
    const std::string packed = Gzip(bytes);
    EXPECT_TRUE(packed.starts_with("\x1f\x8b"));
    EXPECT_EQ(Gunzip(packed), bytes);
    // The limit is on the unpacked size: 100,000 bytes do not fit in 99,999, although the packed
    // form is far smaller.
    EXPECT_FALSE(Gunzip(packed, bytes.size() - 1));
    EXPECT_FALSE(Gunzip(packed.substr(0, packed.size() - 1)));
    EXPECT_FALSE(Gunzip("plain"));
}

TEST(Codecs, Addresses) {
    const Url web = Url::Parse("HTTPS://example.test:8443/a%20b?x=1+2&y=%26&z#top").value();
    // The scheme is put in lower case, while the path keeps its percent encoding.
    EXPECT_EQ(std::tie(web.scheme, web.host, web.port, web.path, web.fragment), std::tuple("https", "example.test", 8443, "/a%20b", "top"));
    // A plus sign in a query means a space and is written back as %20. The %26 stays encoded, as a
    // bare & would split the value, and a name without a value gets an equals sign.
    EXPECT_EQ(QueryText(ParseQuery(web.query)), "x=1%202&y=%26&z=");
    const Url link = Url::Parse("game://shop?id=3").value();
    EXPECT_EQ(std::tie(link.host, link.port, link.query), std::tuple("shop", std::nullopt, "id=3"));
    for (const char* bad : {"", "/only/a/path", "http://a b/"}) EXPECT_FALSE(Url::Parse(bad)) << bad;
    // An incomplete escape at the end is kept as it stands.
    EXPECT_EQ(PercentDecode("%C3%A4%2"), "ä%2");
}

TEST(Codecs, HttpDates) {
    const auto moment = engine::DateTime::Utc(1994, 11, 6, 8, 49, 37);
    EXPECT_EQ(HttpDateText(moment), "Sun, 06 Nov 1994 08:49:37 GMT");
    EXPECT_EQ(ParseHttpDate("Sun, 06 Nov 1994 08:49:37 GMT"), moment);
    EXPECT_FALSE(ParseHttpDate("yesterday"));
}

TEST(Codecs, Guids) {
    // The fixed 4 marks a random GUID, and the digit after the next dash is 8, 9, a or b because
    // its two top bits are fixed.
    EXPECT_THAT(NewGuid(), testing::MatchesRegex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"));
    EXPECT_NE(NewGuid(), NewGuid());
}

TEST(Codecs, PicturesFromOutsideHaveALimit) {
    // A red picture of 16 by 8 pixels.
    const std::string jpeg = FromBase64(
                                 "/9j/4AAQSkZJRgABAQAAAQABAAD/2wBDAAgGBgcGBQgHBwcJCQgKDBQNDAsLDBkSEw8UHRofHh0aHBwgJC4nICIsIxwcKDcpLDAx"
                                 "NDQ0Hyc5PTgyPC4zNDL/2wBDAQkJCQwLDBgNDRgyIRwhMjIyMjIyMjIyMjIyMjIyMjIyMjIyMjIyMjIyMjIyMjIyMjIyMjIyMjIy"
                                 "MjIyMjIyMjL/wAARCAAIABADASIAAhEBAxEB/8QAFQABAQAAAAAAAAAAAAAAAAAAAAb/xAAUEAEAAAAAAAAAAAAAAAAAAAAA/8QA"
                                 "FQEBAQAAAAAAAAAAAAAAAAAABgf/xAAUEQEAAAAAAAAAAAAAAAAAAAAA/9oADAMBAAIRAxEAPwCLAGVxf//Z")
                                 .value();
    const engine::Pixels red = engine::ReadPicture(jpeg, 16).value();
    EXPECT_EQ(std::pair(red.width, red.height), std::pair(16, 8));
    // Red is in the lowest byte and alpha in the highest. The mask drops the low four bits of each
    // colour, because JPEG is lossy and need not return pure red.
    EXPECT_EQ(red.data.back() & 0xFFF0F0F0, 0xFF0000F0);
    const TempFolder folder;
    engine::WritePng(red, folder.Path() + "/red.png");
    // The limit applies to the longer side, so 15 refuses a picture of 16 by 8 in either format,
    // and so does a missing end.
    for (const std::string& file : {jpeg, engine::ReadFile(folder.Path() + "/red.png").value()}) {
        EXPECT_TRUE(engine::ReadPicture(file, 16));
        EXPECT_FALSE(engine::ReadPicture(file, 15));
        EXPECT_FALSE(engine::ReadPicture(file.substr(0, file.size() - 20)));
    }
    EXPECT_FALSE(engine::ReadPicture(""));

    const std::string png = engine::ReadFile(folder.Path() + "/red.png").value();
    EXPECT_TRUE(engine::IsSoundPng(png, 16));
    EXPECT_FALSE(engine::IsSoundPng(png, 15));
    EXPECT_FALSE(engine::IsSoundPng(jpeg));
    for (std::size_t place = 0; place < png.size(); ++place) {
        std::string damaged = png;
        // Flips a single bit at each place in turn. PNG has a checksum for each chunk, so damage
        // has to be noticed even where a decoder could carry on.
        damaged[place] ^= 0x10;
        EXPECT_FALSE(engine::IsSoundPng(damaged)) << place;
        EXPECT_FALSE(engine::IsSoundPng(png.substr(0, place))) << place;
    }
}

TEST(Codecs, OfAPngOnlyWhatItsPixelsNeedIsRead) {
    // A clear pixel and a blue one.
    const std::string png = FromBase64(
                                "iVBORw0KGgoAAAANSUhEUgAAAAIAAAABCAMAAADD/I+4AAAABlBMVEX/AAAAAP9sof2OAAAAAXRSTlMAQObYZgAAAAtJREFUeNpjYGAE"
                                "AAAEAAIs3kitAAAAAElFTkSuQmCC")
                                .value();
    // The clear pixel reads as 0 in all four bytes, so no hidden colour is left in it.
    EXPECT_THAT(engine::ReadPicture(png).value().data, testing::ElementsAre(0, 0xFFFF0000));

    // This is the peak since the process started and never falls, so memory that was taken and
    // already freed still counts.
    const auto mostMemory = [] {
        rusage used{};
        getrusage(RUSAGE_SELF, &used);
        return used.ru_maxrss;  // in kB
    };
    const long before = mostMemory();
    // The signature has 8 bytes and the header chunk 25: length 4, type 4, data 13 and checksum 4.
    constexpr std::size_t k_endOfHeader = 33;
    EXPECT_FALSE(engine::ReadPicture(png.substr(0, k_endOfHeader) + "\x7F\xFF\xFF\xFFzTXtIEND"))
        << "a text of 2 GB, of which nothing comes";
    // A reader that set aside the announced 2 GB and touched them would raise the peak by about
    // 2,000,000 kB, well over this bound.
    EXPECT_LT(mostMemory() - before, 1'000'000);
}

}  // namespace
}  // namespace foundation
