// What "missles.txt", "skills.txt", "thiefskill.txt" and the tables of effects in "npcres/" name. They state the numbers of
// frames that come out here.

#include "base/text/Literals.h"
#include "sample/world/Contents.h"
#include "sample/world/FlareArt.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"
#include "sample/world/art/Clip.h"
#include "sample/world/art/Things.h"

#include <numbers>

namespace {

constexpr int kAllDirections = -1;

struct Effect {
    const char *name, *art;
    int kind = kAllDirections;  ///< which of the art's directions, where these are kinds
    double scale = kFigureScale;
    int lift = 0;        ///< pixels. The art's missiles fly at chest height already, and the client adds their own
    int slowed = 1;      ///< see Slowed
    bool grows = false;  ///< first backward: the art only melts
    int shadow = kKeepShadow;
};

constexpr Effect kEffects[] = {
    // Missiles.
    {.name = "cleave", .art = "cleave", .lift = 20},
    {.name = "arrow", .art = "arrows", .lift = -8},
    {.name = "fireball", .art = "fireball", .scale = 1.1},
    {.name = "icicle", .art = "icicle", .scale = 1.1},
    {.name = "lightning", .art = "lightning", .scale = 1.1},
    {.name = "axe", .art = "throw_axe", .shadow = kGreyShadow},
    {.name = "ice_wall", .art = "freeze", .kind = 1, .scale = 1.4, .grows = true},
    {.name = "frost", .art = "freeze", .kind = 2, .scale = 0.9, .grows = true},
    {.name = "stone_spike", .art = "freeze", .kind = 3, .scale = 0.8, .grows = true},
    {.name = "quake", .art = "quake", .kind = 0},
    {.name = "burst", .art = "quake", .kind = 1, .scale = 0.6},
    {.name = "hit", .art = "spark_red", .kind = 0},
    // On a character.
    {.name = "blessing", .art = "heal", .scale = 1.6, .slowed = 3},
    {.name = "soul", .art = "spark_blue", .kind = 0, .scale = 2, .lift = -25, .slowed = 3},
    {.name = "aura", .art = "runes", .kind = 0, .slowed = 4},
    {.name = "shield", .art = "shield", .scale = 1.1, .slowed = 2},
    {.name = "glint", .art = "spark_blue", .kind = 1, .slowed = 2},
    {.name = "stolen", .art = "spark_orange", .kind = 1},
    {.name = "补充\\mag_spe_眩晕",
     .art = "spark_orange",
     .kind = 0,
     .lift = 32,
     .slowed = 2},  // the client's name for a stun
};

constexpr struct {
    const char *name, *source;
} kSounds[] = {
    {"shoot", "powers/shoot"},
    {"fireball", "powers/fireball"},
    {"burn", "powers/burn"},
    {"freeze", "powers/freeze"},
    {"shock", "powers/shock"},
    {"spikes", "powers/spikes"},
    {"quake", "powers/quake"},
    {"warcry", "powers/warcry"},
    {"shield", "powers/shield"},
    {"swing", "melee_attack"},
    {"leap", "inventory/inventory_cloth"},
    {"drop", "flying_loot"},
    {"coins", "inventory/inventory_coins"},
};

Clip ClipOf(const Effect& effect) {
    Clip clip = ArtClip({"powers/" + std::string(effect.art)}, "power", {effect.scale, effect.shadow});
    if (effect.kind != kAllDirections) clip = {clip.at(effect.kind)};
    if (const Cels melting = clip[0]; effect.grows)
        clip[0].insert(clip[0].begin(), melting.rbegin(), melting.rend() - 1);
    return Slowed(Lifted(clip, effect.lift), effect.slowed);
}

// --- The signs above a player's head: gold on a lacquer disc, drawn around the pen's origin ---

constexpr double kTurn = 2 * std::numbers::pi;

void DrawParty(Canvas& canvas) {
    for (const double x : {-4., 4.}) {
        cairo_arc(canvas.pen(), x, -4, 2.9, 0, kTurn);
        canvas.Fill(kGoldLight);
        cairo_arc(canvas.pen(), x, 6, 5.2, kTurn / 2, kTurn);
        canvas.Fill(x < 0 ? kGold : kGoldLight);
    }
}

void DrawExchange(Canvas& canvas) {
    for (const double side : {-1., 1.}) {
        cairo_move_to(canvas.pen(), -7 * side, -3.5 * side);
        cairo_line_to(canvas.pen(), 4 * side, -3.5 * side);
        canvas.Stroke(2.2, kGoldLight);
        cairo_move_to(canvas.pen(), 3 * side, -7.5 * side);
        cairo_line_to(canvas.pen(), 8.5 * side, -3.5 * side);
        cairo_line_to(canvas.pen(), 3 * side, 0.5 * side);
        canvas.Fill(kGoldLight);
    }
}

void DrawCoin(Canvas& canvas) {
    cairo_arc(canvas.pen(), 0, 0, 8, 0, kTurn);
    canvas.FillDown(-8, 8, kGoldLight, kGold);
    cairo_rectangle(canvas.pen(), -3, -3, 6, 6);
    canvas.Fill(kLacquer);
}

void DrawSleep(Canvas& canvas) {
    canvas.Text("Z", -3, 2, 16, kGoldLight);
    canvas.Text("z", 5, -5, 13, kGoldLight);
}

constexpr struct {
    const char* name;
    void (*draw)(Canvas&);
} kSigns[] = {{"party", DrawParty}, {"offer", DrawExchange}, {"trade", DrawCoin}, {"sleep", DrawSleep}};

Clip SignClip(void (*draw)(Canvas&)) {
    constexpr int kRadius = 15;
    Canvas canvas(2 * kRadius, 2 * kRadius);
    cairo_translate(canvas.pen(), kRadius, kRadius);
    cairo_arc(canvas.pen(), 0, 0, kRadius - 1.5, 0, kTurn);
    canvas.FillDown(-kRadius, kRadius, kLacquerLight, kLacquer);
    cairo_arc(canvas.pen(), 0, 0, kRadius - 1.5, 0, kTurn);
    canvas.Stroke(1.6, kGold);
    draw(canvas);
    return {{CelOf(canvas, kRadius, kRadius)}};
}

}  // namespace

void MakeEffects(WorldFiles& files) {
    for (const Effect& effect : kEffects)
        files.Pack(kThingPack, Gbk("\\spr\\skill\\" + std::string(effect.name) + ".spr"), Sprite(ClipOf(effect)));
    for (const auto& [name, draw] : kSigns)
        files.Pack(kThingPack, "\\spr\\sign\\" + std::string(name) + ".spr", Sprite(SignClip(draw)));
    for (const auto& [name, source] : kSounds)
        files.Pack(kThingPack, "\\sound\\skill\\" + std::string(name) + ".ogg",
                   engine::readFile(FlareFile("soundfx/" + std::string(source) + ".ogg")));
}
