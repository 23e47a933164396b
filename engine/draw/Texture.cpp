/*
 * Makes GL textures from RGBA pixels and keeps them in one cache, under a text or an (id, frame)
 * pair. Pixels come from the caller, from encoded bytes, from a file read at once or from the
 * loader later; each way ends in `keep`, which files the new texture under its key. The cache
 * holds a reference of its own, so an entry lives at least until it is removed, replaced or
 * dropped. The work on textures needs a current GL context and leaves the texture bound.
 */
#include "engine/draw/Texture.h"

#include "engine/draw/PictureLoader.h"
#include "engine/draw/Renderer.h"

#include <GLES2/gl2.h>
#include <charconv>
#include <unordered_map>

namespace engine {

// --- Texture ---------------------------------------------------------------------------------------------------------

namespace {

int largestSide() {
    GLint side = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &side);
    return side;
}

}  // namespace

bool Texture::init(std::span<const uint8_t> rgba, int width, int height, Alpha alpha) {
    // Both checks come before the GL object is made, so after a refusal `m_gl` is still 0 and the
    // destructor has nothing to delete. The product is taken in `size_t`: 2 by 3 pixels need 24
    // bytes, and bytes beyond that are ignored.
    if (width <= 0 || height <= 0 || std::max(width, height) > largestSide()) return false;
    if (rgba.size() < size_t(width) * height * 4) return false;
    m_width = width;
    m_height = height;
    m_alpha = alpha;
    glGenTextures(1, &m_gl);
    glBindTexture(GL_TEXTURE_2D, m_gl);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, rgba.data());
    // GL's own default for shrinking expects mipmaps, without which the texture would be
    // incomplete. In GLES2 sides that are no powers of two also need clamping. `m_smooth` starts
    // as true to match these filters.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    renderer().countTexture();
    return true;
}

Texture::~Texture() {
    if (m_gl) glDeleteTextures(1, &m_gl);
}

void Texture::setSmooth(bool smooth) {
    if (m_smooth == smooth) return;
    m_smooth = smooth;
    glBindTexture(GL_TEXTURE_2D, m_gl);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
}

// Linear sampling reads four texels, so far below full size a line one pixel wide can fall between
// the samples. The smaller levels are averages and keep a share of it.
void Texture::keepThinLines() {
    glBindTexture(GL_TEXTURE_2D, m_gl);
    glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
}

// Rows follow each other without gaps. The place is not checked here: GL refuses a part that
// reaches past the edge as a whole.
void Texture::update(int x, int y, int width, int height, std::span<const uint8_t> rgba) {
    if (width <= 0 || height <= 0 || rgba.size() < size_t(width) * height * 4) return;
    glBindTexture(GL_TEXTURE_2D, m_gl);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rgba.data());
}

// --- TextureKey ------------------------------------------------------------------------------------------------------

namespace {

/// A number as "%u" writes it: without sign, blanks and leading zeros.
template <class T>
bool readPlainNumber(std::string_view text, T& number) {
    // Each number has a single spelling, so "1-07" stays a text and does not meet "1-7". The test
    // of the first character also keeps out the minus that `from_chars` takes for an int.
    if (text.empty() || text[0] < '0' || text[0] > '9' || (text[0] == '0' && text.size() > 1)) return false;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The number must fit its type and use up the text: "12a" stops early, and 4294967296 is too
    // large for an id.
    return error == std::errc() && end == text.data() + text.size();
}

}  // namespace

// In "123-4" the first dash is at 3, which gives id 123 and frame 4, and the assignment at the end
// empties `m_text`. "1-2-3" leaves "2-3" as the frame, fails and stays a text with frame -1.
TextureKey::TextureKey(std::string_view text) : m_text(text) {
    const auto dash = text.find('-');
    uint32_t id = 0;
    int frame = 0;
    if (dash == text.npos || !readPlainNumber(text.substr(0, dash), id) ||
        !readPlainNumber(text.substr(dash + 1), frame))
        return;
    *this = TextureKey(id, frame);
}

// --- Textures --------------------------------------------------------------------------------------------------------

namespace {

// Together with `std::equal_to<>` this lets `find` take a `string_view` without building a string
// for each lookup.
struct TextHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

Texture* makeTexture(const std::optional<Image>& image) {
    return image ? make<Texture>(image->rgba, image->width, image->height, Alpha::Straight) : nullptr;
}

}  // namespace

struct Textures::Cache {
    std::unordered_map<uint64_t, Ref<Texture>> frames;  // by id and frame
    std::unordered_map<std::string, Ref<Texture>, TextHash, std::equal_to<>> texts;
    std::unordered_map<std::string, std::weak_ptr<PictureRequest>> requests;  // by file, while the loader has them
    std::unique_ptr<PictureLoader> loader;

    // The id fills the upper 32 bits: id 1, frame 2 gives 4294967298. The cast to 32 bits keeps a
    // frame's sign from spreading over the id.
    static uint64_t number(const TextureKey& key) { return uint64_t(key.id()) << 32 | uint32_t(key.frame()); }

    Texture* find(const TextureKey& key) const {
        if (key.isFrame()) {
            const auto found = frames.find(number(key));
            return found == frames.end() ? nullptr : found->second.get();
        }
        const auto found = texts.find(key.text());
        return found == texts.end() ? nullptr : found->second.get();
    }

    // Null is not stored, so a picture that failed is tried again at the next request. With an
    // empty text the texture comes back without being kept, and the caller has to hold it. A key
    // in use gets the new texture, and the cache lets go of the old one.
    Texture* keep(const TextureKey& key, Texture* texture) {
        if (!texture || (!key.isFrame() && key.text().empty())) return texture;
        if (key.isFrame())
            frames[number(key)] = texture;
        else
            texts[std::string(key.text())] = texture;
        return texture;
    }

    void answer(PictureRequest& request, const std::optional<Image>& image) {
        requests.erase(request.file);           // whoever is answered may ask for more
        Texture* texture = find(request.file);  // somebody else may have loaded it meanwhile
        if (!texture) texture = keep(request.file, makeTexture(image));
        // An owner that is gone and one that was never given both read as null; `hasOwner` tells
        // them apart, and only the first silences the callback.
        for (const auto& one : request.waiting)
            if (!one.hasOwner || one.owner) one.done(texture);
    }
};

Textures::Textures() : m_cache(std::make_unique<Cache>()) {}
Textures::~Textures() = default;

Textures& textures() {
    static Textures instance;
    return instance;
}

Texture* Textures::find(const TextureKey& key) const { return m_cache->find(key); }

Texture* Textures::load(std::string_view file) {
    if (Texture* known = find(file)) return known;
    return m_cache->keep(file, makeTexture(readPicture(std::string(file))));
}

// Callers that ask for the same file while it is being read share one request: the first starts
// the reading, the others only join `waiting`.
void Textures::loadAsync(std::string_view file, Object* owner, std::function<void(Texture*)> done) {
    if (Texture* texture = find(file)) return done(texture);
    auto& known = m_cache->requests[std::string(file)];
    auto request = known.lock();
    const bool isNew = !request;
    if (isNew) known = request = std::make_shared<PictureRequest>(PictureRequest{std::string(file), {}});
    request->waiting.push_back({owner != nullptr, owner, std::move(done)});
    if (!isNew) return;
    if (!m_cache->loader)
        m_cache->loader = std::make_unique<PictureLoader>(
            [](PictureRequest& answered, const auto& image) { textures().m_cache->answer(answered, image); });
    // The map keeps just a weak pointer. Once the request is gone, `lock` gives null and the next
    // call starts a new one.
    m_cache->loader->read(std::move(request));
}

Texture* Textures::addPixels(const TextureKey& key, std::span<const uint8_t> rgba, int width, int height, Alpha alpha,
                             bool clean) {
    if (!clean) return m_cache->keep(key, make<Texture>(rgba, width, height, alpha));
    // `cleanEdges` works on the pixels before `init` can check them, so the same size test is
    // needed here. The copy is needed because the caller's pixels are const.
    if (width <= 0 || height <= 0 || rgba.size() < size_t(width) * height * 4) return nullptr;
    std::vector<uint8_t> cleaned(rgba.begin(), rgba.end());
    cleanEdges(cleaned, width, height);
    return m_cache->keep(key, make<Texture>(cleaned, width, height, alpha));
}

Texture* Textures::addEncoded(const TextureKey& key, std::span<const uint8_t> bytes) {
    auto image = readImage(bytes);
    if (image) cleanEdges(image->rgba, image->width, image->height);
    return m_cache->keep(key, makeTexture(image));
}

void Textures::remove(const TextureKey& key) {
    // The text is looked up first because `erase` takes a `string_view` as key only from C++23 on.
    if (key.isFrame())
        m_cache->frames.erase(Cache::number(key));
    else if (const auto found = m_cache->texts.find(key.text()); found != m_cache->texts.end())
        m_cache->texts.erase(found);
}

void Textures::dropUnused() {
    // The one reference left is the cache's own. A plain pointer does not count, so whoever wants
    // to keep a texture past this call needs a `Ref`.
    const auto unused = [](const auto& entry) { return entry.second->references() == 1; };
    std::erase_if(m_cache->frames, unused);
    std::erase_if(m_cache->texts, unused);
}

}  // namespace engine
