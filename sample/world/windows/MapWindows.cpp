// The world map and the guide to the hunting areas.

#include "base/common/Formatter.h"
#include "base/text/Literals.h"
#include "sample/Ids.h"
#include "sample/world/Contents.h"
#include "sample/world/Sprites.h"
#include "sample/world/Style.h"
#include "sample/world/WorldFiles.h"
#include "sample/world/map/Minimap.h"

namespace {

// Draws the world map's frame and buttons, and the guide with its close button and arrow. The
// guide's picture and the list of its map positions come from the same loop over kAreas, so a
// chart that is moved there moves in both. DrawChart fills a chart's box from the map's own
// minimap.
constexpr char kPack[] = "mapwindows.pak";

// --- The world map ---------------------------------------------------------------------------------------------------

void MakeWorldMapFrame(WorldFiles& files) {
    constexpr Box kFrame{0, 0, 618, 383}, kViewport{169, 51, 425, 250}, kList{20, 51, 132, 250};
    Canvas frame(kFrame.w, kFrame.h);
    DrawBoard(frame, kFrame, 1);
    for (const double x : {200., 418.}) DrawFlourish(frame, x, 26, 64);
    // A negative inset widens the box, so the field's border lies 2 pixels outside the view.
    DrawField(frame, kViewport.Inset(-2));
    // Grown upwards and downwards only, so that it runs from 49 to 303 like the field of the view
    // beside it.
    DrawField(frame, {kList.x, kList.y - 2, kList.w, kList.h + 4});
    for (const double x : {195., 298.}) DrawField(frame, {x - 31, 325, 62, 28});
    files.Package("ui/minimap/style_a_frame.png", frame.Png());
}

/// The client writes dark on the search button, so that one is of gold.
void MakeWorldMapButtons(WorldFiles& files) {
    constexpr Box kButton{0, 0, 98, 34};
    for (const auto& [suffix, look] :
         {std::pair{"_normal.png", ButtonLook::Normal}, {"_pressed.png", ButtonLook::Pressed}}) {
        Canvas red(kButton.w, kButton.h), gold(kButton.w, kButton.h);
        DrawButton(red, kButton, "", 0, look);
        gold.Rounded(kButton.Inset(1), 5);
        // Pressed, both ends of the gradient are the same gold, which makes the face flat.
        gold.FillDown(0, kButton.h, look == ButtonLook::Pressed ? kGold : kGoldLight, kGold);
        gold.Rounded(kButton.Inset(1), 5);
        gold.Stroke(1.5, kGoldDark);
        for (const std::string name : {"npc", "close"}) files.Package("ui/minimap/" + name + suffix, red.Png());
        files.Package(std::string("ui/minimap/search") + suffix, gold.Png());
    }
}

// --- The guide -------------------------------------------------------------------------------------------------------

// The guide lies below the HUD, and so keeps to the room between the chat's buttons and the others.
constexpr Box kGuide{0, 0, 430, 210};

/// In the order in which one comes to them.
constexpr struct {
    // The number under which the area's position is listed; `text` picks the map from which its
    // chart is drawn.
    int map;
    const char *text, *name, *note;
    Box chart;
} kAreas[] = {
    {sample::MapId::Village, "village", "Vân Khê", "Thôn yên bình", {19, 56, 116, 94}},
    {sample::MapId::Field, "field", "Đồng Cỏ", "Quái cấp 2 đến 4", {157, 56, 116, 94}},
    {sample::MapId::Mine, "mine", "Mỏ Hoang", "Quái cấp 6 đến 8", {295, 56, 116, 94}},
};

/// The middle of the map's own chart, so large that it fills the box.
void DrawChart(Canvas& guide, const std::string& text, Box box) {
    const engine::Image chart = *engine::readImage(maps::DrawMinimap(maps::Land(maps::MapText::Of(text))));
    // The larger scale covers the whole box, while the smaller would leave bare strips. A chart of
    // 200 by 200 in a box of 116 by 94 takes 0.58 and not 0.47; it becomes 116 by 116, and 11
    // pixels are cut off at the top and at the bottom.
    const double scale = std::max(box.w / chart.width, box.h / chart.height);
    DrawField(guide, box.Inset(-3));
    // Cairo can only narrow a clip, so the state is saved here and restored at the end. Otherwise
    // the captions and the next charts would be cut off by this box.
    cairo_save(guide.pen());
    guide.Rounded(box, 2);
    cairo_clip(guide.pen());
    guide.Place(chart, box.MiddleX() - chart.width * scale / 2, box.MiddleY() - chart.height * scale / 2, scale);
    cairo_restore(guide.pen());
}

void MakeGuide(WorldFiles& files) {
    Canvas guide(kGuide.w, kGuide.h);
    DrawBoard(guide, kGuide, 1);
    DrawGoldText(guide, "Vùng luyện công", kGuide.MiddleX(), 30, 20);
    std::string spots = "[List]\n";
    for (const auto& [map, text, name, note, chart] : kAreas) {
        DrawChart(guide, text, chart);
        DrawGoldText(guide, name, chart.MiddleX(), chart.Bottom() + 17, 16);
        guide.Text(note, chart.MiddleX(), chart.Bottom() + 35, 12, kPaper);
        // All but the first area get an ornament in the gap before their chart. The gap is 22
        // wide, so 11 to the left is its middle: 146 between 135 and 157.
        if (map != kAreas[0].map) DrawFlourish(guide, chart.x - 11, chart.MiddleY(), 7);
        // The position is the middle of the chart in whole pixels of the guide, such as 77,103 for
        // the village, whose box is 19, 56, 116, 94.
        spots += t_sprintf("%d_MapPos=%d,%d\n", map, int(chart.MiddleX()), int(chart.MiddleY()));
    }
    files.Package("ui/worldmap.png", guide.Png());
    files.Pack(kPack, "\\settings\\cavelist.ini", {spots.begin(), spots.end()});

    Canvas background(8, 8);
    background.Rounded({0, 0, 8, 8}, 0);
    background.Fill(kNight, 0.9);
    files.Package("ui/selcolor.png", background.Png());
}

void MakeGuideSprites(WorldFiles& files) {
    constexpr Box kButton{0, 32, 54, 22};  // low in its picture, whose top the guide clips
    // The picture is as high as the button's lower edge, 54, so the 32 rows above the button stay
    // empty.
    Canvas normal(kButton.w, kButton.Bottom()), pressed(kButton.w, kButton.Bottom());
    DrawButton(normal, kButton, "Đóng", 11, ButtonLook::Normal);
    DrawButton(pressed, kButton, "Đóng", 11, ButtonLook::Pressed);
    files.Pack(kPack, "\\ui\\maxmap\\btn_close.spr", Sprite({&normal, &pressed}));

    Canvas arrow(32, 44);
    for (const auto& [x, y] : {std::pair{16, 42}, {2, 22}, {10, 22}, {10, 2}, {22, 2}, {22, 22}, {30, 22}})
        cairo_line_to(arrow.pen(), x, y);
    cairo_close_path(arrow.pen());
    // The fill uses up the path, so a copy is kept for the stroke. The copy belongs to the caller
    // and has to be destroyed, which may be done as soon as it has been appended.
    cairo_path_t* const outline = cairo_copy_path(arrow.pen());
    arrow.FillDown(2, 42, kFire, kSeal);
    cairo_append_path(arrow.pen(), outline);
    cairo_path_destroy(outline);
    arrow.Stroke(2, kGoldLight);
    files.Pack(kPack, Gbk("\\spr\\ui3\\小地图\\arrow.spr"), Sprite({&arrow}));
}

}  // namespace

void MakeMapWindows(WorldFiles& files) {
    MakeWorldMapFrame(files);
    MakeWorldMapButtons(files);
    MakeGuide(files);
    MakeGuideSprites(files);
}
