/*
 * Lists the work that makes the sample world, as groups of sources and tasks. Nothing is made
 * here: each task is a stored function that works when it is called with a WorldFiles. Functions
 * that need a number or a map are wrapped by Each and MapGroup, the rest stand in the table as
 * they are.
 */
#include "sample/world/Contents.h"

#include "sample/Ids.h"

#include <initializer_list>

/// A task for each of the numbers, and then the others.
static std::vector<Task> Each(void (*make)(WorldFiles&, int), std::initializer_list<int> numbers,
                              const std::vector<Task>& others = {}) {
    std::vector<Task> tasks;
    // Number and function are captured by value, because the task runs after this loop and this
    // call are over.
    for (const int number : numbers) tasks.push_back([=](WorldFiles& files) { make(files, number); });
    // The others follow the numbered ones: Each(MakeBackground, {0, 1}, {MakePlaces}) gives three
    // tasks.
    tasks.insert(tasks.end(), others.begin(), others.end());
    return tasks;
}

// The one name serves as the group's name, as the name of its text and as an argument of MakeMap:
// "field" brings "texts/maps/field.txt". The lambda keeps its own copy of the string, so the
// parameter may go.
static Group MapGroup(int map, const std::string& name) {
    return {name, {"map", "texts/maps/" + name + ".txt"}, {[=](WorldFiles& files) { MakeMap(files, map, name); }}};
}

// Builds a new list on each call. A source may stand in several groups, and a change to it then
// concerns them all: "texts/maps/field.txt" belongs to "field" by its name and to "mapwindows" by
// its folder, but not to "village". Whoever adds a function to a group should add its source too.
// The numbers given to Each are the full set that is made, so a further picture or size needs its
// number here.
std::vector<Group> AllGroups() {
    return {
        MapGroup(sample::MapId::Field, "field"),
        MapGroup(sample::MapId::Village, "village"),
        MapGroup(sample::MapId::Mine, "mine"),
        {"figures",
         {"art/Heroes.cpp", "art/Creatures.cpp", "art/FigureTables.cpp"},
         {MakeHeroes, MakeCreatures, MakeFigureTables}},
        {"things", {"art/Effects.cpp", "art/Icons.cpp", "art/Loot.cpp"}, {MakeEffects, MakeIcons, MakeLoot}},
        {"controls", {"Decorations.cpp", "Boards.cpp", "Buttons.cpp"}, {MakeDecorations, MakeBoards, MakeButtons}},
        {"roles", {"Roles.cpp"}, Each(MakeRoles, {0, 1, 2, 3, 4})},
        {"scenes", {"Backgrounds.cpp"}, Each(MakeBackground, {0, 1}, {MakePlaces})},
        {"hud", {"hud/HudButtons.cpp", "hud/HudMarks.cpp"}, {MakeHudButtons, MakeHudMarks}},
        {"pieces", {"windows/Pieces.cpp"}, {MakeWindowPieces}},
        {"itemwindows", {"windows/ItemWindows.cpp"}, {MakeItemWindows}},
        {"mapwindows", {"windows/MapWindows.cpp", "map", "texts/maps"}, {MakeMapWindows}},
        {"autoplay",
         {"windows/AutoPlay.cpp", "windows/AutoPlayLayout.cpp"},
         {MakeAutoPlayPictures, MakeAutoPlayLayout}},
        {"stalls", {"windows/Stalls.cpp"}, {MakeStallPictures}},
        {"social", {"windows/SocialWindows.cpp"}, {MakeSocialWindows}},
        {"shops", {"windows/ShopWindows.cpp"}, {MakeShopWindows}},
        {"guild", {"windows/GuildWindows.cpp"}, {MakeGuildWindows}},
        {"skillwindow", {"windows/SkillWindow.cpp"}, {MakeSkillWindow}},
        {"rankings", {"windows/Rankings.cpp"}, {MakeRankingWindow}},
        {"sheet", {"windows/Sheet.cpp"}, {MakeSheetPictures}},
        {"storage", {"windows/StorageWindows.cpp"}, {MakeStorageWindows}},
        {"foundry", {"windows/FoundryWindow.cpp"}, {MakeFoundryWindow}},
        {"dialogs", {"windows/Dialogs.cpp"}, {MakeDialogFrames}},
        {"quests", {"windows/Quests.cpp"}, {MakeQuestWindows}},
        {"trade", {"windows/TradeWindow.cpp", "windows/WagerSkins.cpp"}, {MakeTradeWindow, MakeWagerSkins}},
        {"frame", {"hud/Frame.cpp"}, {MakeFramePictures}},
        {"overheads", {"hud/Overheads.cpp", "hud/Status.cpp"}, {MakeOverheadPictures, MakeStatusPictures}},
        {"chatwindows", {"windows/ChatWindows.cpp", "windows/Emoticons.cpp"}, {MakeChatWindows, MakeEmoticons}},
        {"chat", {"hud/Chat.cpp"}, {MakeChatPictures}},
        {"update", {"UpdateScreen.cpp"}, Each(MakeLoaderPicture, {0, 1, 2}, {MakeUpdatePictures})},
        {"fonts", {"GlyphAtlas.cpp", "Fonts.cpp"}, Each(MakeGlyphAtlases, {12, 14, 16}, {MakeFonts})},
        {"sounds", {"Sounds.cpp"}, {MakeSounds}},
        {"texts", {"Texts.cpp", "texts/game", "texts/packaged", "texts/server"}, {MakeTexts}},
    };
}
