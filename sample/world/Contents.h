#pragma once

class WorldFiles;

// What the sample world is made of. Each function adds one group of files; they may run side by side.

void MakeTexts(WorldFiles& files);   ///< tables, layouts and dictionaries
void MakeSounds(WorldFiles& files);  ///< and the music
void MakeFonts(WorldFiles& files);
void MakeGlyphAtlases(WorldFiles& files, int size);  ///< letters as pictures, of 12, 14 or 16 pixels

void MakeLoaderPicture(WorldFiles& files, int number);  ///< behind the update screen, 0 to 2
void MakeUpdatePictures(WorldFiles& files);             ///< the rest of that screen
void MakeBackground(WorldFiles& files, int number);     ///< behind the scenes before the game, 0 and 1
void MakeButtons(WorldFiles& files);
void MakeBoards(WorldFiles& files);             ///< frames, boxes and fields
void MakeDecorations(WorldFiles& files);        ///< logo, butterfly, drifting petals
void MakePlaces(WorldFiles& files);             ///< the home towns
void MakeRoles(WorldFiles& files, int series);  ///< the characters of one series, for choice and creation
