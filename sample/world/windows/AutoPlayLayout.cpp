// The layout file of the assistant's window, from a table of its pages. A control's section is named like the setting or the
// action that it stands for.

#include "base/common/Formatter.h"
#include "sample/world/Contents.h"
#include "sample/world/WorldFiles.h"

#include <utility>

namespace {

using Text = std::string;

// The panel is 1328 x 800. A page has 13 rows in view, of two columns.
constexpr int kColumn = 490, kThird = 327, kFigure = 145, kName = kColumn - kFigure, kGap = 22;
constexpr int kRowHeight = 40, kRowPitch = 47, kFontSize = 23;
const Text kPaper = "R=240\nG=228\nB=204\n", kGold = "R=247\nG=206\nB=120\n";

/// Cells stand side by side in a row.
struct Cell {
    Text section;    ///< empty: the next free name
    int width = 0;   ///< with the gap to the next one
    int indent = 0;  ///< from the cell's left edge to the control's place
    Text keys;       ///< empty: no control
};
using Row = std::vector<Cell>;

struct Page {
    Text section, title;
    std::vector<Row> main, details;  ///< "ui.toggle_support" changes between the two
};

// --- The kinds of cells ----------------------------------------------------------------------------------------------

Text Control(const char* type, int width, int height = kRowHeight) {
    return FormatText("Type=%s\nW=%d\nH=%d\n", type, width, height);
}

Text Element(const char* name, int x, int y = 0) {
    return FormatText("%sOffsetX=%d\n%sOffsetY=%d\n", name, x, name, y);
}

/// The client takes letters for wider than those of our font, and would cut a text that fits.
Text Words(const Text& text, int width, const Text& color = kPaper, const char* anchor = "0") {
    return FormatText("Text=%s\nAnchorX=%s\nAnchorY=0.5\nMaxW=%d\n", text, anchor, width * 4 / 3) + color;
}

Cell Space(int width) { return {"", width}; }
Cell Label(const Text& text, int width = kName) { return {"", width, 0, Control("Label", width) + Words(text, width)}; }
Cell Heading(const Text& text, int width = kColumn) {
    return {"", width, 0, Control("Label", width) + Words(text, width, kGold)};
}

Cell Switch(const Text& key, const Text& text, int width = kColumn) {
    constexpr int kMiddle = 16;  // of the check box
    const int hit = width - kGap;
    return {key, width, kMiddle,
            Control("Toggle", hit) + FormatText("Binding=%s\nTextW=%d\nHitW=%d\nHitH=%d\n", key, hit, hit, kRowPitch) +
                Element("Hit", hit / 2 - kMiddle) + Element("Label", 28) + Words(text, hit)};
}

Cell Edit(const char* type, const Text& key, const Text& hint, int length, int width) {
    return {key, width, (width - kGap) / 2,
            Control(type, width - kGap) +
                FormatText("Binding=%s\nPlaceholder=%s\nMaxLength=%d\nTextR=255\nTextG=236\nTextB=150\n", key, hint,
                           length)};
}
Cell Input(const Text& key, const Text& hint, int length, int width = kColumn) {
    return Edit("TextInput", key, hint, length, width);
}

Cell Number(const Text& key, int least, int most, int width = kFigure) {
    Cell cell = Edit("Number", key, "", static_cast<int>(std::to_string(most).size()), width);
    cell.keys += FormatText("Min=%d\nMax=%d\n", least, most);
    return cell;
}

Cell Button(const Text& action, const Text& text, int width = kColumn / 2) {
    return {action, width, (width - kGap) / 2,
            Control("Action", width - kGap, 42) + "Action=" + action + "\n" + Element("Label", 0) +
                Words(text, width, kGold, "0.5")};
}

Cell Named(const Text& section, Cell cell) {
    cell.section = section;
    return cell;
}
Cell OtherView(const Text& section, const Text& text) {
    return Named(section, Button("ui.toggle_support", text, kColumn));
}

Cell Field(const char* type, const Text& section, int width, const Text& keys, bool opens = true) {
    const int box = width - kGap, room = box - (opens ? 44 : 20);
    return {section, width, 0,
            Control(type, box) + keys + kPaper +
                FormatText("Text=\nValueFontSize=22\nValueW=%d\nMaxChars=%d\nShowArrow=%d\nHitW=%d\nHitH=%d\n", room,
                           room / 12, opens ? 1 : 0, box, kRowHeight) +
                "BoxOpacity=0\nDisabledBoxOpacity=0\n" + Element("Box", 0, -kRowHeight / 2) + Element("Value", 10) +
                Element("Arrow", box - 20) + Element("Hit", box / 2) + Element("Label", 0)};
}
const Text kNoChoice = "EmptyText=Chưa chọn\n";

Cell Skill(const Text& slot) {
    return Field("SkillSelect", "skill." + slot, kThird, "Slot=" + slot + "\n" + kNoChoice);
}
Cell Medicine(const Text& key) { return Field("MedicineSelect", key, kColumn, "Provider=" + key + "\n" + kNoChoice); }

Cell Choice(const Text& provider, const Text& action, const Text& keys = kNoChoice) {
    return Field("Select", action, kColumn, "Provider=" + provider + "\nAction=" + action + "\n" + keys);
}

Cell Summary(const Text& provider) {
    return Field("Select", provider, kColumn,
                 "Provider=" + provider +
                     "\nEmptyText=Chưa có tên nào\nSingleFormat={item}\nMultipleFormat={count} tên: {item}, ...\n",
                 false);
}

/// It hangs down over so many rows, whose cells at that place must be free.
Cell Tall(const char* type, const Text& section, int width, int height, const Text& keys = {}) {
    return {section, width, 0,
            Control(type, width - kGap, height) + FormatText("CellOffsetY=%d\n", kRowHeight / 2 - height) + keys};
}

Cell List(const Text& provider, const Text& emptyText, int rows) {
    return Tall("List", provider, kColumn, rows * kRowPitch - 7,
                FormatText("Provider=%s\nEmptyText=%s\nRowH=42\nMaxChars=38\nValueFontSize=22\n", provider, emptyText) +
                    "RowBgR=90\nRowBgG=80\nRowBgB=72\nSelectedBgR=255\nSelectedBgG=170\nSelectedBgB=90\n");
}

// --- The pages -------------------------------------------------------------------------------------------------------

// clang-format off

/// The list of skills does not scroll: the attacks stand on top, where it has room for all.
Page Combat() {
    return {"Page.Combat", "Chiến đấu", {
        {Heading("Chiêu chính", kThird), Heading("Chiêu tự vệ", kThird), Heading("Chiêu đánh trùm", kThird)},
        {Skill("attack"), Skill("defense"), Skill("boss")},
        {Switch("combat.enabled", "Tự đánh"), Label("Phạm vi đánh"), Number("combat.fight_radius", 64, 4096)},
        {Switch("combat.sweep.enabled", "Tìm quái trong phạm vi", kName), Number("combat.sweep_radius", 64, 4096),
         Switch("combat.approach.enabled", "Tiếp cận trong phạm vi", kName), Number("combat.approach_radius", 64, 4096)},
        {Switch("combat.pk_mode.enabled", "Đổi trạng thái PK (0-2)", kName), Number("combat.pk_mode", 0, 2),
         Label("Bỏ quái không mất máu (giây)"), Named("Control.Combat.NoDamageGrace", Number("combat.no_damage_grace", 3, 120))},
        {Switch("combat.avoid_boss", "Tránh trùm", kThird), Switch("combat.avoid_players", "Tránh người chơi", kThird),
         Switch("combat.skip_counter_series", "Tránh hệ khắc", kThird)},
        {Switch("combat.dismount", "Xuống ngựa khi đánh", kThird), Switch("combat.kite.enabled", "Giữ khoảng cách", kThird)},
        {Heading("Ưu tiên mục tiêu")},
        {Switch("combat.target.low_hp", "Ít máu nhất", kThird), Switch("combat.target.nearest", "Gần nhất", kThird),
         Switch("combat.target.farthest", "Xa nhất", kThird)},
        {Heading("Khi trọng thương")},
        {Switch("combat.auto_revive", "Tự hồi sinh", kThird), Switch("combat.stop_when_dead", "Dừng Auto", kThird),
         Switch("combat.lie_still_when_dead", "Nằm yên", kThird)},
        {Heading("Chiêu hỗ trợ")},
        {Switch("combat.buff.enabled", "Tự dùng chiêu hỗ trợ", kThird), Switch("combat.buff.self", "Dùng cho bản thân", kThird),
         Switch("combat.buff.emei", "Dùng chiêu trị liệu", kThird)},
        {Skill("support1"), Skill("support2"), Skill("support3")},
        {Skill("buff1"), Skill("buff2"), Skill("buff3")},
        {Heading("Vòng sáng")},
        {Skill("aura1"), Skill("aura2")},
    }};
}

/// An amount of 0 lets the percentage count.
Page Recovery() {
    return {"Page.Recovery", "Hồi phục", {
        {Switch("recovery.life.enabled", "Tự dùng thuốc sinh lực"), Switch("recovery.mana.enabled", "Tự dùng thuốc nội lực")},
        {Label("Khi sinh lực dưới (điểm)"), Number("recovery.life.amount", 0, 999999),
         Label("Khi nội lực dưới (điểm)"), Number("recovery.mana.amount", 0, 999999)},
        {Label("Nếu điểm là 0: dưới (%)"), Number("recovery.life.percent", 1, 100),
         Label("Nếu điểm là 0: dưới (%)"), Number("recovery.mana.percent", 1, 100)},
        {Label("Giãn cách (mili giây)"), Number("recovery.life.delay_ms", 100, 120000),
         Label("Giãn cách (mili giây)"), Number("recovery.mana.delay_ms", 100, 120000)},
        {Heading("Khác")},
        {Switch("recovery.antidote.enabled", "Tự giải độc"), Switch("recovery.eat_hp_when_full.enabled", "Uống bớt thuốc khi túi đầy")},
        {Switch("recovery.emei.enabled", "Tự trị liệu khi dưới (%)", kName), Number("recovery.emei_life", 0, 100),
         Switch("recovery.exp_x2.enabled", "Tự dùng vật phẩm tăng kinh nghiệm")},
        {Heading("Về thành khi")},
        {Switch("recovery.portal.life_below.enabled", "Sinh lực dưới", kName), Number("recovery.portal.life_below", 0, 999999),
         Switch("recovery.portal.mana_below.enabled", "Nội lực dưới", kName), Number("recovery.portal.mana_below", 0, 999999)},
        {Switch("recovery.portal.no_hp.enabled", "Hết thuốc sinh lực"), Switch("recovery.portal.no_mana.enabled", "Hết thuốc nội lực")},
        {Switch("recovery.portal.money_above.enabled", "Tiền mang theo từ", kName), Number("recovery.portal.money_above", 0, 999999),
         Switch("recovery.portal.durability_below.enabled", "Độ bền dưới (%)", kName), Number("recovery.portal.durability_below", 0, 100)},
        {Switch("recovery.portal.bag_full.enabled", "Túi đầy")},
    }};
}

Page Loot() {
    const Text kinds = "Option0=Mọi thứ\nOption1=Mọi thứ, xét thuộc tính\nOption2=Trang bị\nOption3=Trang sức\n";
    return {"Page.Loot", "Nhặt đồ", {
        {Switch("loot.enabled", "Nhặt tất cả thuộc loại"), Named("Control.Loot.PickType", Choice("loot.pick_type", "loot.select_pick_type", kinds))},
        {Switch("loot.filter.enabled", "Nhặt theo bộ lọc"), Switch("loot.pick_blue_only", "Chỉ nhặt đồ xanh")},
        {Switch("loot.keep_jewelry", "Nhặt trang sức"), Switch("loot.trash", "Nhặt cả đồ thường, bỏ qua đồ xanh")},
        {Switch("loot.price.enabled", "Giá từ", kName - 30), Number("loot.pick_price", 0, 999999999, kFigure + 30),
         Switch("loot.level.enabled", "Cấp từ", kName), Number("loot.pick_level", 0, 10)},
        {Switch("loot.range.enabled", "Chỉ nhặt trong phạm vi", kName), Number("loot.pick_range", 64, 4096), Switch("loot.run_to_pick", "Chạy tới nhặt")},
        {Switch("loot.in_town", "Nhặt cả trong thành"), Switch("loot.sort_inventory", "Sắp xếp túi")},
        {Heading("Theo tên")},
        {Switch("loot.pick_name.enabled", "Luôn nhặt đồ có tên"), Summary("loot.pick_names")},
        {Input("loot.pick_name_input", "Tên vật phẩm cần nhặt", 63), Button("loot.add_pick_name", "Thêm"), Button("loot.clear_pick_names", "Xóa hết")},
        {Switch("loot.skip_name.enabled", "Bỏ qua đồ có tên"), Summary("loot.skip_names")},
        {Input("loot.skip_name_input", "Tên vật phẩm bỏ qua", 63), Button("loot.add_skip_name", "Thêm"), Button("loot.clear_skip_names", "Xóa hết")},
        {},
        {OtherView("view.loot_rules", "Lọc đồ xanh theo thuộc tính")},
    }, {
        {Tall("BlueAttributeEditor", "loot.rules", 2 * kColumn, 515)},
        {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {},
        {OtherView("view.loot", "Quay lại")},
    }};
}

Page Movement() {
    return {"Page.Movement", "Di chuyển", {
        {Switch("movement.route.enabled", "Đi theo lộ trình"), Switch("movement.around_point", "Đánh quanh điểm bắt đầu")},
        {List("movement.route", "Chưa có điểm nào", 7), Switch("movement.route.attack", "Đánh quái trên lộ trình")},
        {Space(kColumn), Switch("movement.route.attack_while_moving", "Đánh cả khi đang đi")},
        {Space(kColumn), Switch("movement.route.circular", "Hết lộ trình thì đi lại từ đầu")},
        {Space(kColumn), Switch("movement.ride_horse", "Lên ngựa khi đi")},
        {Space(kColumn), Switch("movement.wander", "Đi lệch quanh mỗi điểm")},
        {},
        {Space(kColumn), Button("route.up", "Lên"), Button("route.down", "Xuống")},
        {Button("route.add_point", "Thêm điểm đang đứng", kColumn), Button("route.delete", "Xóa điểm"), Button("route.clear", "Xóa hết")},
        {},
        {Heading("Theo sau")},
        {Switch("movement.follow.enabled", "Theo sau người chơi"), Label("Khoảng cách"), Number("movement.follow_radius", 32, 2048)},
        {Input("movement.follow_name", "Tên người chơi", 31), Button("movement.select_name", "Chọn người ở gần", kColumn)},
    }};
}

Page Town() {
    return {"Page.Town", "Hậu cần", {
        {Switch("logistics.enabled", "Tự về thành lo hậu cần")},
        {Heading("Mua cho đủ số lượng")},
        {Switch("logistics.buy_hp.enabled", "Thuốc sinh lực", kName), Number("logistics.buy_hp_count", 0, 999), Medicine("medicine.hp")},
        {Switch("logistics.buy_mana.enabled", "Thuốc nội lực", kName), Number("logistics.buy_mana_count", 0, 999), Medicine("medicine.mana")},
        {Switch("logistics.buy_antidote.enabled", "Thuốc giải độc", kName), Number("logistics.buy_antidote_count", 0, 999),
         Switch("logistics.buy_portal.enabled", "Phù về thành", kName), Number("logistics.buy_portal_count", 0, 999)},
        {Heading("Trang bị và tiền")},
        {Switch("logistics.sell_blue", "Bán trang bị thừa"), Switch("recovery.repair.enabled", "Sửa trang bị")},
        {Switch("loot.sort_storage", "Cất trang bị vào rương")},
        {Switch("logistics.withdraw.enabled", "Rút tiền cho đủ (vạn)", kName), Number("logistics.withdraw_money", 0, 999999),
         Switch("logistics.keep.enabled", "Cất tiền, giữ lại (vạn)", kName), Number("logistics.keep_money", 0, 999999)},
        {Heading("Trở lại bãi")},
        {Switch("logistics.return_old_place", "Về chỗ cũ"), Switch("logistics.travel_talisman", "Dùng phù dịch chuyển")},
        {Switch("logistics.driver.enabled", "Đi bằng bến số", kName), Number("logistics.driver_id", 0, 9999),
         Switch("logistics.map.enabled", "Đến bản đồ số", kName), Number("logistics.map_id", 0, 9999)},
    }};
}

Page Company() {
    return {"Page.Company", "Tổ đội, NPC", {
        {Switch("party.enabled", "Tự lo tổ đội")},
        {Switch("party.create", "Tự lập đội"), Switch("party.invite_nearby", "Mời người ở gần")},
        {Heading("Khi được mời")},
        {Switch("party.accept_all", "Nhận tất cả", kThird), Switch("party.accept_by_name", "Theo danh sách", kThird),
         Switch("party.reject_invite", "Từ chối", kThird)},
        {Heading("Danh sách")},
        {List("party.names", "Chưa có tên nào", 6), Input("party.name_input", "Chạm để chọn người ở gần", 31)},
        {Space(kColumn), Button("party.type_name", "Gõ tên"), Button("party.add_name", "Thêm")},
        {Space(kColumn), Button("party.delete_name", "Xóa tên"), Button("party.clear_names", "Xóa hết")},
        {}, {}, {}, {},
        {OtherView("view.npc", "Tự nói chuyện với NPC")},
    }, {
        {Switch("npc.enabled", "Tự nói chuyện với NPC"), Choice("npc.name", "npc.select_name")},
        {Label("Số lần"), Number("npc.click_repeat", 0, 100), Label("Giãn cách (mili giây)"), Number("npc.click_speed_ms", 100, 10000)},
        {Switch("npc.click_menu", "Lần lượt chọn các câu trả lời"), Input("npc.menu_path", "Câu đầu là 0, ví dụ: 0,1", 31)},
        {Heading("Vật phẩm")},
        {Label("Tên vật phẩm", kColumn), Input("npc.item_name", "Tên vật phẩm", 63)},
        {Switch("npc.use_item", "Sử dụng"), Switch("npc.buy_item", "Mua, số lượng", kName), Number("npc.buy_count", 0, 9999)},
        {}, {}, {}, {}, {}, {},
        {OtherView("view.party", "Quay lại")},
    }};
}

struct Footer {
    const char *action, *text;
};
constexpr Footer kFooters[] = {{"ui.restore", "Khôi phục"}, {"ui.offline", "Ủy thác"}, {"ui.save_close", "Lưu, đóng"}, {"ui.start_stop", "Chạy / Dừng"}};

constexpr char kLook[] = R"([Main]
StyleA=1
Title=Tự động chiến đấu
MainSpr=ui/auto/panel.png
CheckboxSpr=\spr\ui3\checkbox.spr
OpenListSpr=ui/auto/open_list.png
InputBg=ui/auto/style_a/input.png
Font=fonts/VNCOUR.TTF
Encoding=UTF-8
FontSize=23
ContentFontSize=23
TabFontSize=28
EditFontSize=23
SelectBoxScale=1
SelectFontScale=1
CheckboxScale=1
MarginX=48
MarginY=12
MaxScale=0.66
PanelScaleFactor=1
DisabledR=140
DisabledG=130
DisabledB=120

[Status]
Visible=1
X=36
Y=47
FontSize=23
R=170
G=230
B=150
Prefix=Trạng thái
OnText=đang chạy
OffText=đã dừng
Format={prefix}: {state}

[SkillDropdown]
X=305
YTop=639
RowW=305
RowH=30
MaxVisible=18
MaxChars=25
FontSize=21
MinX=285
MinY=78
MaxRight=1294
MaxY=730
EmptyText=Không dùng

[MedicineDropdown]
RowW=468
RowH=44
MaxVisible=7
MaxChars=36
FontSize=22
MinX=285
MinY=92
MaxRight=1294
MaxY=712
EmptyText=Chưa chọn
)";
// clang-format on

// --- The file --------------------------------------------------------------------------------------------------------

Text Colors(const char* name, int red, int green, int blue) {
    return FormatText("%sR=%d\n%sG=%d\n%sB=%d\n", name, red, name, green, name, blue);
}

Text Section(const Text& name, const Text& keys) { return "\n[" + name + "]\nVisible=1\nDisabled=0\n" + keys; }

/// `view` is 0 for a page's main view, 1 for its details.
Text Module(const Text& name, const std::vector<Row>& rows, int view) {
    Text names, controls;
    int count = 0;
    for (size_t row = 0; row < rows.size(); row++) {
        int left = 0;
        for (const Cell& cell : rows[row]) {
            const int x = std::exchange(left, left + cell.width) + cell.indent;
            if (cell.keys.empty()) continue;
            const Text section = cell.section.empty() ? FormatText("%s.Label%d", name, count) : cell.section;
            names += FormatText("Control%d=%s\n", count++, section);
            controls += Section(
                section, FormatText("X=0\nY=0\nRow=%d\nColumnX=%d\nFontSize=%d\n", row, x, kFontSize) + cell.keys);
        }
    }
    return Section(name,
                   FormatText("Enabled=1\nOffsetX=0\nOffsetY=0\nLayout=Rows\nOriginX=307\nOriginY=685\nRowHeight=%d\n"
                              "RowGap=%d\nSupportView=%d\nControlCount=%d\n",
                              kRowHeight, kRowPitch - kRowHeight, view, count) +
                       names) +
           controls;
}

Text PageSections(const Page& page, int index) {
    const Text main = page.section + ".Main", details = page.section + ".Details";
    return Section(page.section, FormatText("Text=%s\nX=150\nY=%d\nW=232\nH=84\nFontSize=28\nLabelX=116\nLabelY=43\n",
                                            page.title, 672 - 98 * index) +
                                     Colors("", 214, 190, 150) + Colors("Selected", 255, 240, 190) +
                                     FormatText("ModuleCount=2\nModule0=%s\nModule1=%s\n", main, details)) +
           Module(main, page.main, 0) + Module(details, page.details, 1);
}

}  // namespace

void MakeAutoPlayLayout(WorldFiles& files) {
    const Page pages[] = {Combat(), Recovery(), Loot(), Movement(), Town(), Company()};
    Text index =
        FormatText("[AutoUI]\nSchemaVersion=2\nPageCount=%d\nFooterCount=%d\n", std::size(pages), std::size(kFooters));
    Text sections = kLook + Colors("Text", 240, 228, 204) + Colors("SelectedText", 255, 255, 255) +
                    Colors("NormalBg", 90, 80, 72) + Colors("PressedBg", 200, 150, 100) +
                    Colors("SelectedBg", 255, 170, 90) + Colors("SelectedPressedBg", 255, 215, 140);
    for (int number = 0; const Page& page : pages) {
        index += FormatText("Page%d=%s\n", number, page.section);
        sections += PageSections(page, number++);
    }
    for (int number = 0; const auto& [action, text] : kFooters) {
        index += FormatText("Footer%d=%s\n", number, action);
        sections +=
            Section(action, FormatText("Type=Action\nAction=%s\nText=%s\nX=%d\nY=47\nW=170\nH=56\nFontSize=24\n",
                                       action, text, 669 + 180 * number++) +
                                Colors("", 255, 240, 190));
    }
    const Text file = index + "\n" + sections;
    files.Pack("autoplay.pak", "\\ui\\ui3\\auto.ini", {file.begin(), file.end()});
}
