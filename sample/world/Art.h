#pragma once

class WorldFiles;

// Each draws one group of pictures of the sample world.
void MakeLoaderPicture(WorldFiles& files, int number);  ///< behind the update screen, 0 to 2
void MakeUpdatePictures(WorldFiles& files);             ///< the rest of that screen
void MakeBackground(WorldFiles& files, int number);     ///< behind the scenes before the game, 0 and 1
void MakeButtons(WorldFiles& files);
void MakeBoards(WorldFiles& files);             ///< frames, boxes and fields
void MakeDecorations(WorldFiles& files);        ///< logo, butterfly, drifting leaves
void MakePlaces(WorldFiles& files);             ///< the home towns
void MakeRoles(WorldFiles& files, int series);  ///< the characters of one series, for choice and creation
void MakeGlyphAtlases(WorldFiles& files, int size);
