#pragma once

/// Gives the core its place, its sounds, its characters' pictures and its drawing. Before the core starts, for that opens the
/// place and reads the tables of the figures.
void PlugScenePorts();

/// Stops the place, forgets all pictures and sounds, and gives the core back the ports that it had before.
void UnplugScenePorts();
