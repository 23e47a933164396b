/*
 * Stands in front of functions of GL, the C library and the decoders, to switch drawing off and to
 * time reading. Calls are handed on to the library's own functions, found through dlsym. Reading
 * and unpacking run between BeginReading and EndReading, which add the calling thread's work to
 * one sum for all threads. That sum is not reset here, so a stretch is measured as the difference
 * of two looks at it.
 */
#include "tests/bench/roads/Libraries.h"

#include <GLES2/gl2.h>
#include <atomic>
#include <cstdio>
#include <dlfcn.h>
#include <jpeglib.h>
#include <png.h>
#include <sndfile.h>
#include <ucl/ucl.h>
#include <unistd.h>

/// The library's own function of this name.
#define REAL(function)                                                                               \
    [] {                                                                                             \
        static const auto real = reinterpret_cast<decltype(&function)>(dlsym(RTLD_NEXT, #function)); \
        return real;                                                                                 \
    }()

// --- Drawing ---------------------------------------------------------------------------------------------------------

static bool s_draws = true;

// Drops clears and indexed draws only; uploads, state changes and other GL calls still reach the
// library.
void LetRendererDraw(bool draws) { s_draws = draws; }

void glClear(GLbitfield buffers) {
    if (s_draws) REAL(glClear)(buffers);
}

void glDrawElements(GLenum mode, GLsizei count, GLenum type, const void* indices) {
    if (s_draws) REAL(glDrawElements)(mode, count, type, indices);
}

// --- Reading ---------------------------------------------------------------------------------------------------------

static std::atomic<double> s_reading = 0;
static thread_local int t_depth = 0;  // a decoder reads, too
static thread_local Work t_began;

Work ReadingWork() { return Work(s_reading); }

static void BeginReading() {
    // Only the outermost call is timed. When sf_open calls read, the depth goes 1, 2, 1, 0, and
    // the time is added once, at 0, instead of twice.
    if (t_depth++ == 0) t_began = ThreadWork();
}

static void EndReading() {
    // Depth and start belong to the thread, but the sum is shared, hence atomic.
    if (--t_depth == 0) s_reading += (ThreadWork() - t_began).count();
}

static auto Reading(auto function, auto... arguments) {
    BeginReading();
    const auto result = function(arguments...);
    EndReading();
    return result;
}

ssize_t read(int file, void* out, size_t count) { return Reading(REAL(read), file, out, count); }
ssize_t pread(int file, void* out, size_t count, off_t at) { return Reading(REAL(pread), file, out, count, at); }
size_t fread(void* out, size_t size, size_t count, FILE* file) { return Reading(REAL(fread), out, size, count, file); }

#define UNPACKER(function)                                                                             \
    int function(const ucl_bytep in, ucl_uint size, ucl_bytep out, ucl_uintp length, ucl_voidp room) { \
        return Reading(REAL(function), in, size, out, length, room);                                   \
    }
UNPACKER(ucl_nrv2b_decompress_safe_8)
UNPACKER(ucl_nrv2d_decompress_safe_8)
UNPACKER(ucl_nrv2e_decompress_safe_8)

SNDFILE* sf_open(const char* path, int mode, SF_INFO* info) { return Reading(REAL(sf_open), path, mode, info); }
sf_count_t sf_readf_float(SNDFILE* file, float* out, sf_count_t frames) {
    return Reading(REAL(sf_readf_float), file, out, frames);
}

// A picture is timed as a whole: a row takes little longer than a look at the clock.

png_structp png_create_read_struct(png_const_charp version, png_voidp user, png_error_ptr error, png_error_ptr warn) {
    // The depth stays raised until png_destroy_read_struct, so file reads in between count as part
    // of the picture. Both calls must come from the same thread, for the depth is kept per thread.
    BeginReading();
    return REAL(png_create_read_struct)(version, user, error, warn);
}

void png_destroy_read_struct(png_structpp png, png_infopp info, png_infopp end) {
    // The library goes first, so that freeing the picture is still timed.
    REAL(png_destroy_read_struct)(png, info, end);
    EndReading();
}

// The name to define is this one, since jpeg_create_decompress is a macro that calls it.
void jpeg_CreateDecompress(j_decompress_ptr jpeg, int version, size_t size) {
    BeginReading();
    REAL(jpeg_CreateDecompress)(jpeg, version, size);
}

void jpeg_destroy_decompress(j_decompress_ptr jpeg) {
    REAL(jpeg_destroy_decompress)(jpeg);
    EndReading();
}
