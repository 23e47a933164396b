/*
 * Turns PNG and JPEG bytes into RGBA pixels of four bytes each, writes such pixels as PNG, and
 * colours the invisible pixels along visible edges. `readImage` picks the reader by the first
 * bytes. Each reader has an outer function that owns the library's state and an inner one that
 * calls setjmp, so that after an error the jump ends in the inner function and the outer one still
 * releases everything. Both go through `prepare`, which limits the size before memory is taken.
 */
#include "engine/draw/ImageFile.h"

#include <algorithm>
#include <array>
#include <bit>
#include <csetjmp>
#include <cstdio>
#include <cstring>
#include <jerror.h>
#include <jpeglib.h>
#include <png.h>

// Both libraries leave a damaged file by longjmp, which runs no destructors: functions that call setjmp own nothing.

namespace engine {

namespace {

// At four bytes per pixel this allows 256 MB for one picture.
constexpr uint64_t kMostPixels = 64'000'000;

bool prepare(Image& image, uint64_t width, uint64_t height) {
    // The sizes come from the file's header, so a tiny file can claim a huge picture. The
    // libraries deliver at most 32 bits for each side, so the product cannot overflow 64 bits.
    if (width == 0 || height == 0 || width * height > kMostPixels) return false;
    image.width = int(width);
    image.height = int(height);
    image.rgba.resize(width * height * 4);
    return true;
}

// --- PNG -------------------------------------------------------------------------------------------------------------

struct PngReader {
    png_structp png = nullptr;
    png_infop info = nullptr;
    std::span<const uint8_t> rest;

    // Also right when creating either struct failed: libpng accepts null pointers here.
    ~PngReader() { png_destroy_read_struct(&png, &info, nullptr); }
};

void readPngBytes(png_structp png, png_bytep out, size_t count) {
    auto& rest = static_cast<PngReader*>(png_get_io_ptr(png))->rest;
    // `png_error` does not return, so the copy below never reads past the end of the input.
    if (count > rest.size()) png_error(png, "cut short");
    std::memcpy(out, rest.data(), count);
    rest = rest.subspan(count);
}

bool readPngPixels(PngReader& reader, Image& image) {
    const png_structp png = reader.png;
    if (setjmp(png_jmpbuf(png))) return false;
    png_set_read_fn(png, &reader, readPngBytes);
    png_set_chunk_cache_max(png, 1);  // keeps no texts: unpacked, a few kilobytes of them may take gigabytes
    png_read_info(png, reader.info);
    if (!prepare(image, png_get_image_width(png, reader.info), png_get_image_height(png, reader.info))) return false;
    // These four bring every kind of PNG to 8-bit RGBA, the row length for which `prepare` made
    // room. Palettes and low bit depths are expanded, 16 bits become 8, grey is repeated in three
    // channels, and a picture without alpha gets 255: an 8-bit grey of 0x40 becomes 40 40 40 ff.
    png_set_expand(png);
    png_set_scale_16(png);
    png_set_gray_to_rgb(png);
    png_set_add_alpha(png, 0xff, PNG_FILLER_AFTER);
    // An interlaced file takes seven passes over the same rows, each adding pixels to those
    // already there; others take one.
    for (int pass = png_set_interlace_handling(png); pass > 0; --pass)
        for (int y = 0; y < image.height; ++y)
            png_read_row(png, image.rgba.data() + size_t(y) * image.width * 4, nullptr);
    // Reads on to the end mark, so a file cut off after its last row is refused, too.
    png_read_end(png, nullptr);
    return true;
}

bool readPng(std::span<const uint8_t> bytes, Image& image) {
    PngReader reader;
    const auto silent = [](png_structp, png_const_charp) {};
    const auto leave = [](png_structp png, png_const_charp) { png_longjmp(png, 1); };
    reader.png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, leave, silent);
    reader.info = reader.png ? png_create_info_struct(reader.png) : nullptr;
    reader.rest = bytes;
    return reader.info && readPngPixels(reader, image);
}

// --- JPEG ------------------------------------------------------------------------------------------------------------

struct JpegErrors : jpeg_error_mgr {
    std::jmp_buf leave;
    jpeg_progress_mgr progress{};
};

[[noreturn]] void leaveJpeg(j_common_ptr jpeg) { std::longjmp(static_cast<JpegErrors*>(jpeg->err)->leave, 1); }

/// The library fills the missing rest of a damaged picture with grey and only warns.
void judgeJpegWarning(j_common_ptr jpeg, int level) {
    const int code = jpeg->err->msg_code;
    // Warnings have a negative level. These three mean lost or broken picture data and end the
    // reading; others are passed over in silence.
    if (level < 0 && (code == JWRN_JPEG_EOF || code == JWRN_HIT_MARKER || code == JWRN_HUFF_BAD_CODE)) leaveJpeg(jpeg);
}

/// A progressive picture comes in about ten passes over all its pixels. A few kilobytes can ask for hundreds.
void refuseManyPasses(j_common_ptr jpeg) {
    constexpr int kMostPasses = 100;
    if (reinterpret_cast<j_decompress_ptr>(jpeg)->input_scan_number > kMostPasses) leaveJpeg(jpeg);
}

bool readJpegPixels(jpeg_decompress_struct& jpeg, JpegErrors& errors, std::span<const uint8_t> bytes, Image& image) {
    if (setjmp(errors.leave)) return false;
    jpeg_create_decompress(&jpeg);
    // Has to follow the creation, which clears the struct except for its error handler and client
    // pointer.
    jpeg.progress = &errors.progress;
    jpeg_mem_src(&jpeg, bytes.data(), bytes.size());
    jpeg_read_header(&jpeg, TRUE);
    if (!prepare(image, jpeg.image_width, jpeg.image_height)) return false;
    // An extension of libjpeg-turbo that writes four bytes per pixel with an alpha of 255, so rows
    // go straight into the image.
    jpeg.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg);
    while (jpeg.output_scanline < jpeg.output_height) {
        JSAMPROW row = image.rgba.data() + size_t(jpeg.output_scanline) * image.width * 4;
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    return true;
}

bool readJpeg(std::span<const uint8_t> bytes, Image& image) {
    jpeg_decompress_struct jpeg{};
    JpegErrors errors;
    // Fills in all the default handlers, so our own have to be set after it.
    jpeg.err = jpeg_std_error(&errors);
    errors.error_exit = leaveJpeg;
    errors.emit_message = judgeJpegWarning;
    errors.progress.progress_monitor = refuseManyPasses;
    const bool good = readJpegPixels(jpeg, errors, bytes, image);
    // Reached after success and after a jump alike; it also frees a decompression that stopped
    // halfway.
    jpeg_destroy_decompress(&jpeg);
    return good;
}

}  // namespace

// Goes by the content and needs no file name. Input that is too short, of another format or
// damaged gives no image.
std::optional<Image> readImage(std::span<const uint8_t> bytes) {
    Image image;
    const bool isPng = bytes.size() > 8 && png_sig_cmp(bytes.data(), 0, 8) == 0;
    const bool isJpeg = bytes.size() > 3 && bytes[0] == 0xff && bytes[1] == 0xd8 && bytes[2] == 0xff;
    const bool good = isPng ? readPng(bytes, image) : isJpeg && readJpeg(bytes, image);
    return good ? std::optional(std::move(image)) : std::nullopt;
}

std::vector<uint8_t> writePng(const Image& image, Packing packing) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = uint32_t(image.width);
    png.height = uint32_t(image.height);
    png.format = PNG_FORMAT_RGBA;
    if (packing == Packing::Fast) png.flags = PNG_IMAGE_FLAG_FAST;
    // An upper bound for the packed size. The writer replaces it with the real one, to which the
    // file is then cut; on failure the answer is empty.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::vector<uint8_t> file(size);
    if (!png_image_write_to_memory(&png, file.data(), &size, 0, image.rgba.data(), 0, nullptr)) return {};
    file.resize(size);
    return file;
}

/// Looks at whole pixels and does not stop early, so that the compiler can take many at a time.
static bool hasTransparent(std::span<const uint8_t> rgba) {
    // Built from bytes in memory order, so the mask meets the alpha byte on machines of either
    // byte order.
    constexpr auto kAlpha = std::bit_cast<uint32_t>(std::array<uint8_t, 4>{0, 0, 0, 255});
    uint32_t transparent = 0;
    for (size_t at = 0; at < rgba.size(); at += 4) {
        uint32_t pixel;
        std::memcpy(&pixel, &rgba[at], 4);
        transparent += (pixel & kAlpha) == 0;
    }
    return transparent > 0;
}

// Gives each fully transparent pixel that touches a visible one, diagonals included, the mean
// colour of its visible neighbours: reds of 200 and 100 give 150. Filtering across the edge then
// mixes in a matching colour. Alpha is never changed, so pixels already filled do not count as
// visible and the work can be done in place.
void cleanEdges(std::span<uint8_t> rgba, int width, int height) {
    // Whether a pixel or its neighbour above or below can be seen. Most transparent pixels lie far from any edge, so three
    // look-ups settle them.
    std::vector<uint8_t> seen(size_t(width) + 2);
    const auto alpha = [&](int x, int y) { return rgba[(size_t(y) * width + x) * 4 + 3]; };
    for (int y = 0; y < height; ++y) {
        if (!hasTransparent(rgba.subspan(size_t(y) * width * 4, size_t(width) * 4))) continue;
        // At the first and last row the missing neighbour is replaced by the row itself.
        const int above = std::max(y - 1, 0), below = std::min(y + 1, height - 1);
        for (int x = 0; x < width; ++x) seen[x + 1] = alpha(x, above) | alpha(x, y) | alpha(x, below);
        for (int x = 0; x < width; ++x) {
            if (alpha(x, y) || !(seen[x] | seen[x + 1] | seen[x + 2])) continue;
            int sum[3] = {}, count = 0;
            for (int ny = above; ny <= below; ++ny) {
                for (int nx = std::max(x - 1, 0); nx <= std::min(x + 1, width - 1); ++nx) {
                    if (!alpha(nx, ny)) continue;
                    const uint8_t* neighbour = &rgba[(size_t(ny) * width + nx) * 4];
                    for (int i = 0; i < 3; ++i) sum[i] += neighbour[i];
                    ++count;
                }
            }
            // `count` is at least 1 here: `seen` covers the same nine pixels as the loops above,
            // and one of them was visible.
            for (int i = 0; i < 3; ++i) rgba[(size_t(y) * width + x) * 4 + i] = uint8_t(sum[i] / count);
        }
    }
}

}  // namespace engine
