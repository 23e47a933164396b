// Round faces of 24 pixels, each put together from a pair of eyes, a mouth and perhaps something that moves.

#include "base/file/SprWriter.h"
#include "base/text/Literals.h"
#include "sample/world/Contents.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"

#include <numbers>

namespace {

// Turns each row of kMoods into one animated sprite. MakeEmoticons walks the table, and DrawMood
// paints a frame on a new canvas: first the skin, then the eyes and tears, and the mouth last. The
// frame's number drives all movement. A file's name is its row's place in the table, from 01 to
// 20, so a row put in between renames all that come after it.
constexpr int kSide = 24, kFrames = 6, kMillisecondsOfAFrame = 100;
constexpr double kTurn = 2 * std::numbers::pi;
constexpr Rgb kYellow = Hex(0xffd84a), kRed = Hex(0xf0684a), kGreen = Hex(0xa6d060), kBlue = Hex(0x9cc8f0),
              kPink = Hex(0xffb0b8);

enum class Eyes { Open, Wide, Glad, Shut, Wink, Angry, Crossed, Shades, Hearts };
enum class Mouth { Smile, Grin, Frown, Flat, Round, Tongue };
enum class Motion { None, Bounce, Shake, Tears, Blink };

// clang-format off
constexpr struct Mood {
    Eyes eyes;
    Mouth mouth;
    // Rows leave out what is yellow and still. One that moves must name its skin all the same,
    // since the values are filled in by position.
    Rgb skin = kYellow;
    Motion motion = Motion::None;
} kMoods[] = {
    {Eyes::Open,    Mouth::Smile},
    {Eyes::Glad,    Mouth::Grin,   kYellow, Motion::Bounce},
    {Eyes::Wink,    Mouth::Smile},
    {Eyes::Open,    Mouth::Tongue},
    {Eyes::Open,    Mouth::Frown},
    {Eyes::Shut,    Mouth::Frown,  kYellow, Motion::Tears},
    {Eyes::Angry,   Mouth::Frown,  kRed,    Motion::Shake},
    {Eyes::Wide,    Mouth::Round},
    {Eyes::Shades,  Mouth::Smile},
    {Eyes::Hearts,  Mouth::Grin,   kYellow, Motion::Bounce},
    {Eyes::Open,    Mouth::Flat},
    {Eyes::Open,    Mouth::Grin,   kYellow, Motion::Blink},
    {Eyes::Crossed, Mouth::Tongue, kGreen},
    {Eyes::Angry,   Mouth::Grin,   kRed},
    {Eyes::Wide,    Mouth::Frown,  kBlue,   Motion::Shake},
    {Eyes::Glad,    Mouth::Smile,  kPink},
    {Eyes::Shut,    Mouth::Round},
    {Eyes::Wink,    Mouth::Tongue},
    {Eyes::Glad,    Mouth::Grin,   kYellow, Motion::Tears},
    {Eyes::Crossed, Mouth::Flat,   kPaper},
};
// clang-format on

void Arc(Canvas& canvas, double x, double y, double radius, double fromTurns = 0, double toTurns = 1) {
    // Without a new sub-path cairo would draw a line from the current point to the start of the
    // arc. Angles are given in turns and run clockwise from the right: 0.25 is the bottom, 0.5 the
    // left, 0.75 the top.
    cairo_new_sub_path(canvas.pen());
    cairo_arc(canvas.pen(), x, y, radius, fromTurns * kTurn, toTurns * kTurn);
}

void Line(Canvas& canvas, double x, double y, double toX, double toY, double width = 1.4, Rgb colour = kInk) {
    cairo_move_to(canvas.pen(), x, y);
    cairo_line_to(canvas.pen(), toX, toY);
    canvas.Stroke(width, colour);
}

void Dot(Canvas& canvas, double x, double y, double radius, Rgb colour = kInk) {
    Arc(canvas, x, y, radius);
    canvas.Fill(colour);
}

/// `side` is -1 for the left one, 1 for the right.
void DrawEye(Canvas& canvas, Eyes eyes, double side) {
    // The eyes are centred at 8 and 16, mirrored about the face's middle at 12.
    const double x = 12 + 4 * side, y = 9.5;
    switch (eyes) {
        // The left eye stays open and the right one becomes an arch. The call goes no deeper, as
        // neither of the two is Wink.
        case Eyes::Wink: return DrawEye(canvas, side < 0 ? Eyes::Open : Eyes::Glad, side);
        // The white goes down first, and the fall through to Open sets the pupil on it.
        case Eyes::Wide: Dot(canvas, x, y, 2.9, Hex(0xffffff)); [[fallthrough]];
        case Eyes::Open: return Dot(canvas, x, y, 1.5);
        case Eyes::Glad: Arc(canvas, x, y + 1, 2.2, 0.5, 1); return canvas.Stroke(1.4, kInk);
        case Eyes::Shut: return Line(canvas, x - 2.3, y, x + 2.3, y);
        case Eyes::Angry:
            Dot(canvas, x, y + 0.8, 1.4);
            // The brow's outer end is the higher one. For the right eye it runs from 18.6, 6.5
            // down to 13.4, 8.7, towards the nose.
            return Line(canvas, x + 2.6 * side, y - 3, x - 2.6 * side, y - 0.8);
        case Eyes::Crossed: Line(canvas, x - 2, y - 2, x + 2, y + 2); return Line(canvas, x - 2, y + 2, x + 2, y - 2);
        case Eyes::Shades:
            // Each eye draws its half of the bar from the middle outwards, so the two calls join
            // into one from 2.5 to 21.5.
            Line(canvas, 12, y - 1.5, 12 + 9.5 * side, y - 1.5);
            return Dot(canvas, x + side / 2, y, 3.2);
        case Eyes::Hearts:
            Arc(canvas, x - 1.5, y - 1, 1.7, 0.4, 1);
            // This calls cairo itself and not Arc, whose new sub-path would part the two lobes.
            // The outline runs over the left lobe, the right lobe and down to the tip, and the
            // fill closes it.
            cairo_arc(canvas.pen(), x + 1.5, y - 1, 1.7, kTurn * 0.5, kTurn * 1.1);
            cairo_line_to(canvas.pen(), x, y + 3);
            return canvas.Fill(Hex(0xe02030));
    }
}

void DrawMouth(Canvas& canvas, Mouth mouth) {
    switch (mouth) {
        case Mouth::Smile: Arc(canvas, 12, 12.5, 5.5, 0.08, 0.42); return canvas.Stroke(1.5, kInk);
        case Mouth::Frown: Arc(canvas, 12, 20.5, 5, 0.61, 0.89); return canvas.Stroke(1.5, kInk);
        case Mouth::Round: return Dot(canvas, 12, 16.5, 2.5);
        // The tongue comes first, so that the line of the mouth, drawn by the fall through to
        // Flat, lies across its top.
        case Mouth::Tongue: Dot(canvas, 13, 17.5, 2.5, Hex(0xe8506a)); [[fallthrough]];
        case Mouth::Flat: return Line(canvas, 7.5, 15.7, 16.5, 15.7, 1.6);
        case Mouth::Grin:
            // The lower half of a disc, with a white row of teeth over it. At the teeth's height
            // the disc reaches from about 6.7 to 17.3, so the line from 7.8 to 16.2 stays inside.
            Arc(canvas, 12, 13.7, 5.5, 0, 0.5);
            canvas.Fill(kInk);
            return Line(canvas, 7.8, 15, 16.2, 15, 1.5, Hex(0xffffff));
    }
}

void DrawMood(Canvas& canvas, const Mood& mood, int frame) {
    // Odd frames swing one way and even ones the other. With an even number of frames the last
    // differs from the first, so the loop has no halt in it.
    const double swing = frame % 2 ? 0.8 : -0.8;
    // The shift moves all that is drawn after it. The face's radius of 10.3, half its outline and
    // the swing of 0.8 make 11.6, which still fits into the 12 from the middle to the edge.
    cairo_translate(canvas.pen(), mood.motion == Motion::Shake ? swing : 0, mood.motion == Motion::Bounce ? swing : 0);
    Arc(canvas, 12, 12, 10.3);
    canvas.FillDown(2, 22, Mix(mood.skin, Hex(0xffffff), 0.3), Mix(mood.skin, kFire, 0.25));
    Arc(canvas, 12, 12, 10.3);
    canvas.Stroke(1, kGoldDark);
    for (const double side : {-1., 1.}) {
        // The eyes are shut in one frame of the six, which is 100 of 600 milliseconds.
        DrawEye(canvas, mood.motion == Motion::Blink && frame == 2 ? Eyes::Shut : mood.eyes, side);
        // Tears sink by a pixel a frame, from 12 to 17, and then start again at the top.
        if (mood.motion == Motion::Tears) Dot(canvas, 12 + 7.5 * side, 12 + frame, 1.9, Hex(0x3c9cf0));
    }
    DrawMouth(canvas, mood.mouth);
}

}  // namespace

void MakeEmoticons(WorldFiles& files) {
    int number = 1;
    for (const Mood& mood : kMoods) {
        SprWriter sprite(kSide, kSide);
        sprite.head.interval = kMillisecondsOfAFrame;
        for (int frame = 0; frame < (mood.motion == Motion::None ? 1 : kFrames); frame++) {
            Canvas canvas(kSide, kSide);
            DrawMood(canvas, mood, frame);
            sprite.AddFrame(canvas.Picture().rgba, kSide, kSide);
        }
        // Numbers below ten get a leading zero: 1 gives 01, 12 stays 12.
        const std::string name = (number < 10 ? "0" : "") + std::to_string(number);
        files.Pack("chatwindows.pak", Gbk("\\spr\\ui3\\表情\\" + name + ".spr"), sprite.Finish());
        number++;
    }
}
