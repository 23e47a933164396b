// The buttons of the HUD, each a medallion with its sign.

#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"
#include "sample/world/hud/Medallions.h"

// Red opens what is the player's own, blue what has to do with others; brown acts, and green is switched on.
static constexpr Rgb kRed = Hex(0x93291d), kBlue = Hex(0x27566e), kBrown = Hex(0x5c3322), kGreen = Hex(0x2f8f4a),
                     kAlarm = Hex(0xe0301c);

// clang-format off
static constexpr Sign kPerson{
    .areas = "O 0 -3.4 3.9 O 0 -8.4 1.7 M -7.6 8 C -7.6 3 -4 1.8 0 1.8 C 4 1.8 7.6 3 7.6 8 Z",
    .engraved = "M -3 2.2 L 1.2 7.6 M 3 2.2 L 0 6"};
// Control points may lie beyond 10 as long as the curve itself does not: the right side is pulled
// towards 10.5 but turns back at about 8.1. The two literals are joined into one string, so the
// space that ends the first keeps its last number apart from the next order.
static constexpr Sign kSack{
    .areas = "M -2.6 -4.4 L -4.6 -9 L -1.4 -8 L 0 -9.4 L 1.4 -8 L 4.6 -9 L 2.6 -4.4 C 9 0 10.5 8.4 3.5 8.4 L -3.5 8.4 "
             "C -10.5 8.4 -9 0 -2.6 -4.4 Z",
    .engraved = "M -3 -4.4 L 3 -4.4 M 0 -4.4 L -2 1 M 0 -4.4 L 2.6 0.2"};
// The first engraved line runs down the fold at x 0, where the two pages meet; each page then has
// its own marks, a zigzag on the right and three rows on the left.
static constexpr Sign kBook{
    .areas = "M 0 -5 C -3 -7.5 -6 -7.5 -9 -6.3 L -9 6 C -6 5 -3 5 0 7.5 C 3 5 6 5 9 6 L 9 -6.3 C 6 -7.5 3 -7.5 0 -5 Z",
    .engraved = "M 0 -5 L 0 7 M 5.8 -4.6 L 3.2 -0.6 L 6.2 -0.6 L 3.6 3.2 "
                "M -6.8 -3.6 L -2.6 -2.8 M -6.8 -0.7 L -2.6 0.1 M -6.8 2.2 L -2.6 3"};
// Engraved paths are stroked and not filled. The wedge of the exclamation mark is just 1 wide and
// its dot has a radius of 0.4, so the pen of 1.25 in DrawSign closes both up.
static constexpr Sign kScroll{
    .areas = "M -5.2 -7 L 5.2 -7 L 5.2 7 L -5.2 7 Z",
    .lines = "M -6.6 -7.4 L 6.6 -7.4 M -6.6 7.4 L 6.6 7.4",
    .engraved = "M -0.5 -3.6 L 0.5 -3.6 L 0 0.8 Z O 0 3.4 0.4 M -5 -5.8 L 5 -5.8 M -5 5.8 L 5 5.8", .lineWidth = 2.4};
// Four bars through the middle make eight teeth, each reaching 8 plus a round end of 1.5. The
// engraved rings of 0.6, 1.5 and 2.5 overlap under a pen of 1.25 and so make one dark hole with a
// radius of about 3.1.
static constexpr Sign kCog{
    .areas = "O 0 0 6.6",
    .lines = "M 0 -8 L 0 8 M -8 0 L 8 0 M -5.7 -5.7 L 5.7 5.7 M 5.7 -5.7 L -5.7 5.7",
    .engraved = "O 0 0 0.6 O 0 0 1.5 O 0 0 2.5", .lineWidth = 3};
// Ball and bowl overlap. They still look like one piece, because DrawSign lays down all dark
// outlines before any gold, which then covers the outline inside the shape.
static constexpr Sign kIngot{
    .areas = "O 0 -1 4.5 M -10 -2.6 C -5 2 5 2 10 -2.6 C 9 4.6 6 7.6 0 7.6 C -6 7.6 -9 4.6 -10 -2.6 Z",
    .lines = "M 0 -9.6 L 0 -7.8 M -5.8 -7.8 L -4.8 -6.4 M 5.8 -7.8 L 4.8 -6.4",
    .engraved = "M -5 0.2 C -2 1.3 2 1.3 5 0.2", .lineWidth = 1.3};
static constexpr Sign kHeart{
    .areas = "M 0 8.8 C -12 1 -10 -7.2 -4.4 -7.2 C -2.2 -7.2 -0.8 -6 0 -4.2 C 0.8 -6 2.2 -7.2 4.4 -7.2 C 10 -7.2 12 1 0 8.8 Z"};
// The figure in the middle melts into its neighbours, since all areas get the same gold. The
// engraved curves follow its shoulders and part the three again.
static constexpr Sign kThreePeople{
    .areas = "O -6.4 -2.6 2.4 O 6.4 -2.6 2.4 O 0 -4.6 3.1 M -10 5 C -10 -0.8 -3 -0.8 -3 5 Z M 10 5 C 10 -0.8 3 -0.8 3 5 Z "
             "M -5.2 7.6 C -5.6 -3 5.6 -3 5.2 7.6 Z",
    .engraved = "M -5.6 5.4 C -5.4 3.4 -5 2 -4 0.8 M 5.6 5.4 C 5.4 3.4 5 2 4 0.8"};
// The pole, 1.9 wide around x -5.6, reaches to -4.65 and so overlaps the edge of the cloth at -5;
// a thinner one could leave a gap.
static constexpr Sign kBanner{
    .areas = "M -5 -7.4 C -1 -9.4 3 -5 8.6 -7 L 5.8 -2.4 L 8.6 2 C 3 4 -1 -0.4 -5 1.8 Z",
    .lines = "M -5.6 -8.4 L -5.6 8.4", .engraved = "O 0.4 -2.8 1.8", .lineWidth = 1.9};
static constexpr Sign kCup{
    .areas = "M -5.2 -8 L 5.2 -8 C 5.2 -1 3.4 1.6 1.2 2.4 L 1.2 5.4 L 4.6 6.6 L 4.6 8.6 L -4.6 8.6 L -4.6 6.6 L -1.2 5.4 "
             "L -1.2 2.4 C -3.4 1.6 -5.2 -1 -5.2 -8 Z",
    .lines = "M -5 -6 L -8.4 -6 C -8.4 -2 -6.6 -0.6 -3.6 0 M 5 -6 L 8.4 -6 C 8.4 -2 6.6 -0.6 3.6 0",
    .engraved = "M -0.9 -4.6 L 0.2 -5.6 L 0.2 -1.2", .lineWidth = 1.4};
// The four circles of the awning's fringe stand 4.5 apart with a radius of 2.25: they touch each
// other and span -9 to 9, just the lower edge of the roof.
static constexpr Sign kStall{
    .areas = "M -6 -7.8 L 6 -7.8 L 9 -2.6 L -9 -2.6 Z O -6.75 -2.6 2.25 O -2.25 -2.6 2.25 O 2.25 -2.6 2.25 O 6.75 -2.6 2.25 "
             "M -7 3.8 L 7 3.8 L 7 7.6 L -7 7.6 Z",
    .lines = "M -6.3 -2 L -6.3 5 M 6.3 -2 L 6.3 5",
    .engraved = "M -3 -7.4 L -4.5 -2.4 M 0 -7.4 L 0 -2.4 M 3 -7.4 L 4.5 -2.4", .lineWidth = 1.4};
// The second arrow is the first after half a turn, with the signs of both x and y changed. Change
// them together.
static constexpr Sign kSwap{
    .areas = "M 3 -8.4 L 8.8 -3.8 L 3 0.6 Z M -3 8.4 L -8.8 3.8 L -3 -0.6 Z",
    .lines = "M -6.4 -3.8 L 3 -3.8 M 6.4 3.8 L -3 3.8", .lineWidth = 2.8};
static constexpr Sign kShield{
    .areas = "M 0 -9 C 2.6 -7.2 5 -6.6 7.4 -6.6 C 7.6 2 5 6.8 0 9.6 C -5 6.8 -7.6 2 -7.4 -6.6 C -5 -6.6 -2.6 -7.2 0 -9 Z",
    .engraved = "M 0 -6 L 0 6.4 M -4.8 -1.6 L 4.8 -1.6"};
static constexpr Sign kCrossedSwords{
    .areas = "M -8 -8 L -4.6 -7.2 L 5.6 3.2 L 3.2 5.6 L -7.2 -4.6 Z M 8 -8 L 4.6 -7.2 L -5.6 3.2 L -3.2 5.6 L 7.2 -4.6 Z",
    .lines = "M 7 2 L 2 7 M 4.6 4.6 L 7.4 7.4 M -7 2 L -2 7 M -4.6 4.6 L -7.4 7.4", .lineWidth = 1.8};
static constexpr Sign kSword{
    .areas = "M 7.8 -7.8 L 7.2 -4.4 L -2 4.6 L -4.6 2 L 4.4 -7.2 Z O -7 7 1.4",
    .lines = "M -6 0.6 L -0.6 6 M -3.4 3.4 L -6.6 6.6", .engraved = "M 4.6 -4.6 L -1.4 1.4", .lineWidth = 1.8};
// Both legs start from the same hip at -0.4, 1.6, the second as a path of its own. Move that point
// in both places, or the leg comes off.
static constexpr Sign kWalker{
    .areas = "O 0.8 -7.6 2.3",
    .lines = "M 0.4 -3.6 L -0.4 1.6 L 2.2 4.8 L 3.2 9 M -0.4 1.6 L -1.6 5.4 L -3.8 8.6 M -3.8 0.8 L -3 -2.2 L 0.4 -3.6 "
             "L 2.2 -0.8 L 4.6 0.4", .lineWidth = 2.3};
static constexpr Sign kRunner{
    .areas = "O 4.2 -7 2.3",
    .lines = "M 2.2 -3.6 L -0.8 1.6 L 3.4 3.8 L 1.8 8.4 M -0.8 1.6 L -3 5 L -7.6 4.6 M -5 -2 L -2.4 -4.8 L 2.2 -3.6 "
             "L 4.6 -0.6 L 8 -1.4", .lineWidth = 2.3};
static constexpr Sign kSitter{
    .areas = "O 0 -7 2.6 M -3 -3.2 L 3 -3.2 L 2.2 5 L -2.2 5 Z",
    .lines = "M -7.8 2.6 L -5.4 1.6 L -3 -2.6 L 3 -2.6 L 5.4 1.6 L 7.8 2.6 M -2 4.4 L -7 6 L 2.6 7.6 M 2 4.4 L 7 6 L -2.6 7.6",
    .lineWidth = 2.1};
static constexpr Sign kHorse{
    .areas = "M -0.6 -9.6 L 1 -7.2 C 7 -5.6 8.4 2 7 8 L -3.6 8 C -3.6 4.4 -0.2 2.8 -0.4 -0.2 C -2.2 1 -3.6 0.6 -4.8 1.6 "
             "C -6 3.4 -9.6 2 -8.8 -0.4 L -4.2 -6 L -3.6 -9 L -1.8 -7.2 Z",
    .engraved = "O -3.2 -3.8 0.25 M 1.8 -4.6 C 4.6 -2.4 5 2 4.6 5.6"};
// A ring with a radius of 0.6 under the pen of 1.25 has no hole left, so these come out as dots
// with a radius of about 1.2.
static constexpr Sign kSpeech{
    .areas = "M 0 -7.6 C 12.4 -7.6 12.4 5.4 0 5.4 L -1.6 5.4 L -6.4 8.6 L -5.4 4.2 C -12 1 -10.4 -7.6 0 -7.6 Z",
    .engraved = "O -4.2 -1.1 0.6 O 0 -1.1 0.6 O 4.2 -1.1 0.6"};
static constexpr Sign kByItself{
    .areas = "M 9.6 -7.8 L 9.6 -1.6 L 3.8 -3.6 Z M -9.6 7.8 L -9.6 1.6 L -3.8 3.6 Z",
    .lines = "M -8.6 -1.6 C -7 -9.6 3 -11.2 7.2 -5 M 8.6 1.6 C 7 9.6 -3 11.2 -7.2 5 M -2.8 3.4 L 0 -4.2 L 2.8 3.4 "
             "M -1.8 1.4 L 1.8 1.4", .lineWidth = 1.7};
// The fingers start inside the palm, whose upper edge is at -0.6, so their round lower ends vanish
// in its gold.
static constexpr Sign kHand{
    .areas = "M -4 -0.6 L 6.7 -0.6 L 6.7 3 C 6.7 10.6 -2.6 10.8 -5 5.6 Z",
    .lines = "M -2.8 0 L -3.4 -6.6 M 0 0 L 0 -8.2 M 2.8 0 L 3.3 -7 M 5.5 1 L 6.4 -4.2 M -3.6 5.6 L -7.6 0.6",
    .lineWidth = 2.2};
static constexpr Sign kMountains{
    .areas = "M -9.4 5.6 L -2.4 -8.4 L 2 -0.6 L 4.4 -4 L 9.4 5.6 Z",
    .engraved = "M -5 -2.6 L -3.4 -1.2 L -2.2 -3 L -0.2 -1.4 M 2 -0.6 L 4.6 4.4"};
static constexpr Sign kFoldedMap{
    .areas = "M -8.4 -4.8 L -2.8 -7.2 L 2.8 -4.8 L 8.4 -7.2 L 8.4 4.8 L 2.8 7.2 L -2.8 4.8 L -8.4 7.2 Z",
    .engraved = "M -2.8 -7 L -2.8 4.6 M 2.8 -4.6 L 2.8 7"};
// The steps stand 1.4 apart. Each outline reaches 0.85 outwards, so the gaps are dark all through.
static constexpr Sign kPodium{
    .areas = "M -9 -0.6 L -3.8 -0.6 L -3.8 6.6 L -9 6.6 Z M -2.4 -7.6 L 2.4 -7.6 L 2.4 6.6 L -2.4 6.6 Z "
             "M 3.8 2 L 9 2 L 9 6.6 L 3.8 6.6 Z"};
static constexpr Sign kExclamation{  // the client's own texts call the button "!"
    .areas = "M -2.6 -9 L 2.6 -9 L 1.4 2.6 L -1.4 2.6 Z O 0 6.8 2.3"};
// Only lines: the empty areas and engraving give Trace nothing to draw. The sign to the left has
// the same numbers with the sign of each x changed.
static constexpr Sign kToRight{.lines = "M -5.4 -5.6 L -0.2 0 L -5.4 5.6 M 1.4 -5.6 L 6.6 0 L 1.4 5.6", .lineWidth = 2.5};
static constexpr Sign kToLeft{.lines = "M 5.4 -5.6 L 0.2 0 L 5.4 5.6 M -1.4 -5.6 L -6.6 0 L -1.4 5.6", .lineWidth = 2.5};
// clang-format on

/// Where the client gives a button its size, the picture has about twice as many pixels; else it must be just this large.
struct HudButtonArt {
    std::string_view file;
    // A reference, so the signs must live as long as the table; in return several rows can share
    // one sign, as the two states of a button do.
    const Sign& sign;
    Rgb face;
    // The default of the height reads the width, which must therefore stay declared before it. A
    // row with one size is square; a row that sets the share has to give both sizes, since the
    // values go by position.
    int width, height = width;
    double share = 1;  ///< of the width that the medallion takes
    // Pixels by which the centre lies above the middle of the picture: 2 in a height of 96 puts it
    // at 46 instead of 48.
    double raised = 0;
};

// MakeHudButtons draws each row to a file of its own, so a further button of this kind needs just
// a sign and a row here.
static constexpr HudButtonArt kButtons[] = {
    {"ui/buttons/role.png", kPerson, kRed, 72, 75},
    {"ui/buttons/items.png", kSack, kRed, 72, 75},
    {"ui/buttons/skills.png", kBook, kRed, 72, 75},
    {"ui/buttons/task.png", kScroll, kRed, 72, 75},
    {"ui/buttons/settings.png", kCog, kRed, 72, 75},
    {"ui/buttons/shop.png", kIngot, kAlarm, 96, 100, 0.78},
    {"ui/buttons/friend.png", kHeart, kBlue, 72, 75},
    {"ui/buttons/team.png", kThreePeople, kBlue, 72, 75},
    {"ui/buttons/battle.png", kBanner, kBlue, 72, 75},
    {"ui/buttons/bxh.png", kCup, kBlue, 72, 75},
    {"ui/buttons/chotroi.png", kStall, kBlue, 72, 75},
    {"ui/buttons/expand_new.png", kToRight, kBrown, 55, 66},
    {"ui/buttons/collapse_new.png", kToLeft, kBrown, 55, 66},
    {"ui/main/mountain.png", kMountains, kBrown, 56},
    {"ui/main/search.png", kFoldedMap, kBrown, 56},

    {"ui/buttons/attack.png", kShield, kBrown, 64},
    {"ui/buttons/attack_sel.png", kCrossedSwords, kAlarm, 64},
    {"ui/buttons/btn_auto_normal.png", kByItself, kBrown, 50, 50, 0.86},
    {"ui/buttons/btn_auto_active.png", kByItself, kGreen, 50, 50, 0.86},
    {"ui/buttons/btn_talk_npc.png", kSpeech, kBrown, 96, 96, 0.72, 2},  // clear of its caption
    {"ui/buttons/exchange.png", kSwap, kBrown, 60},
    {"ui/buttons/exchange_sel.png", kSwap, kGreen, 60},
    {"ui/buttons/btn_pick_item.png", kHand, kGreen, 72},
    {"ui/buttons/btn_xuong_ngua.png", kHorse, kBrown, 64},
    {"ui/buttons/btn_di.png", kWalker, kBrown, 64},
    {"ui/buttons/btn_chay.png", kRunner, kBrown, 64},
    {"ui/buttons/btn_thien.png", kSitter, kBrown, 60},

    {"ui/at/mr-1.png", kSword, kRed, 70},
    {"ui/at/mr-2.png", kSword, kAlarm, 70},
};

// For square canvases only: half the width serves as the radius and as both coordinates of the
// centre.
static void DrawWhole(Canvas& canvas, const Sign& sign, Rgb face) {
    const double radius = canvas.Width() / 2.;
    DrawMedallion(canvas, sign, face, radius, radius, radius);
}

void MakeHudButtons(WorldFiles& files) {
    for (const HudButtonArt& art : kButtons) {
        Canvas canvas(art.width, art.height);
        // The radius comes from the width alone. A picture of 72 by 75 gets a radius of 36 around
        // 36, 37.5, with 1.5 left free above and below; the one of 96 by 100 with a share of 0.78
        // gets 37.44.
        DrawMedallion(canvas, art.sign, art.face, art.width / 2., art.height / 2. - art.raised,
                      art.width * art.share / 2);
        files.Package(std::string(art.file), canvas.Png());
    }

    Canvas guide(27, 27), guidePressed(27, 27), message(52, 52);  // the first, any larger, would touch the target frame
    DrawWhole(guide, kPodium, kBlue);
    // Same sign and size as the first, so that only the face changes between the two frames.
    DrawWhole(guidePressed, kPodium, Mix(kBlue, kPaper, 0.3));
    DrawWhole(message, kExclamation, kAlarm);
    // The order of the canvases is that of the frames: the plain blue face comes first, the mixed
    // one second.
    files.Pack(kHudPack, "\\spr\\ui3\\activityguide\\guidebutton.spr", Sprite({&guide, &guidePressed}));
    files.Pack(kHudPack, "\\ui\\btn\\mess.spr", Sprite({&message}));
}
