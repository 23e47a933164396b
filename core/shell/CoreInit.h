#pragma once

/// Starts the core: the network client, the tables, the pools. No failure stops it; the worst ones show an alert. Run again,
/// it starts all state afresh.
void g_InitCore();

/// The player leaves the game: closes the world and the scene's place. Tables, pools and the network client stay.
void g_ReleaseCore();

/// The program ends: releases the core and logs out. The network client tells others of its end, so it must not go among the
/// static objects.
void g_EndCore();
