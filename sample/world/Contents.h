#pragma once

#include <functional>
#include <string>
#include <vector>

class WorldFiles;

using Task = std::function<void(WorldFiles&)>;

/// Files that are made together, and again only when one of their sources has changed. A pack belongs to one group.
struct Group {
    std::string name;
    /// Files and folders in "sample/world/". What they include counts too, and so does a file that no group names.
    std::vector<std::string> sources;
    std::vector<Task> tasks;  ///< they run side by side
};

/// What the sample world is made of, in the order in which the work begins: what takes longest comes first.
std::vector<Group> AllGroups();

/// Ground, buildings, obstacles and minimap, and the places for the server. The name is that in "maplist.ini".
void MakeMap(WorldFiles& files, int map, const std::string& name);

void MakeTexts(WorldFiles& files);   ///< tables, layouts and dictionaries
void MakeSounds(WorldFiles& files);  ///< of the interface, and all music
void MakeFonts(WorldFiles& files);
void MakeGlyphAtlases(WorldFiles& files, int size);  ///< letters as pictures, of 12, 14 or 16 pixels

void MakeHeroes(WorldFiles& files);        ///< the parts of which players are put together
void MakeCreatures(WorldFiles& files);     ///< people and monsters
void MakeFigureTables(WorldFiles& files);  ///< which of their sprites and sounds shows what
void MakeEffects(WorldFiles& files);       ///< missiles, states and the signs above heads, with their sounds
void MakeIcons(WorldFiles& files);         ///< of skills and items
void MakeLoot(WorldFiles& files);          ///< things on the ground

void MakeLoaderPicture(WorldFiles& files, int number);  ///< behind the update screen, 0 to 2
void MakeUpdatePictures(WorldFiles& files);             ///< the rest of that screen
void MakeBackground(WorldFiles& files, int number);     ///< behind the scenes before the game, 0 and 1
void MakeFramePictures(WorldFiles& files);              ///< of the loading scene, and the stick
void MakeOverheadPictures(WorldFiles& files);
void MakeStatusPictures(WorldFiles& files);  ///< status bar, target frame, action buttons
void MakeChatPictures(WorldFiles& files);    ///< and the system menu
void MakeChatWindows(WorldFiles& files);
void MakeEmoticons(WorldFiles& files);
void MakeAutoPlayPictures(WorldFiles& files);
void MakeAutoPlayLayout(WorldFiles& files);
void MakeSkillWindow(WorldFiles& files);
void MakeWindowPieces(WorldFiles& files);  ///< the input box, the settings window, and buttons that windows share
void MakeMapWindows(WorldFiles& files);
void MakeItemWindows(WorldFiles& files);
void MakeStorageWindows(WorldFiles& files);
void MakeStallPictures(WorldFiles& files);  ///< and those of the marketplace
void MakeFoundryWindow(WorldFiles& files);
void MakeSocialWindows(WorldFiles& files);
void MakeShopWindows(WorldFiles& files);  ///< with the buttons that the marketplace shares
void MakeGuildWindows(WorldFiles& files);
void MakeDialogFrames(WorldFiles& files);
void MakeQuestWindows(WorldFiles&);
void MakeTradeWindow(WorldFiles& files);
void MakeWagerSkins(WorldFiles& files);
void MakeHudButtons(WorldFiles& files);
void MakeRankingWindow(WorldFiles& files);
void MakeSheetPictures(WorldFiles& files);
void MakeHudMarks(WorldFiles& files);  ///< settings of the skills, marks on the ground and on the small map
void MakeButtons(WorldFiles& files);
void MakeBoards(WorldFiles& files);             ///< frames, boxes and fields
void MakeDecorations(WorldFiles& files);        ///< logo, butterfly, drifting petals
void MakePlaces(WorldFiles& files);             ///< the home towns
void MakeRoles(WorldFiles& files, int series);  ///< the characters of one series, for choice and creation
