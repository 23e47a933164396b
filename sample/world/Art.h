#pragma once

class WorldFiles;

// Each draws one group of pictures of the sample world.
void MakeUpdatePictures(WorldFiles& files);  ///< of the update screen
void MakeBackgrounds(WorldFiles& files);     ///< behind the scenes before the game
void MakeButtons(WorldFiles& files);
void MakeBoards(WorldFiles& files);             ///< frames, boxes and fields
void MakeDecorations(WorldFiles& files);        ///< logo, butterfly, drifting leaves
void MakePlaces(WorldFiles& files);             ///< the home towns
void MakeRoles(WorldFiles& files, int series);  ///< the characters of one series, for choice and creation
void MakeGlyphAtlases(WorldFiles& files, int size);
