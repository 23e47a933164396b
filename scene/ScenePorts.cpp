#include "scene/ScenePorts.h"

#include "scene/draw/FrameTextureCache.h"
#include "scene/draw/WorldDrawing.h"
#include "scene/npc/KNpcRes.h"
#include "scene/npc/NpcPictures.h"
#include "scene/place/KScenePlaceC.h"
#include "scene/sound/SceneSounds.h"
#include "scene/sound/SoundManager.h"

#include <optional>
#include <tuple>

using Ports = std::tuple<PlacePort*, SoundPort*, NpcPicturePort*, DrawPort*>;

static std::optional<Ports> l_before;

static auto CorePorts() { return std::tie(g_pPlace, g_pSound, g_pNpcPicture, g_pDraw); }

void PlugScenePorts() {
    if (!l_before) l_before = CorePorts();
    CorePorts() = Ports{&g_ScenePlace, &g_SceneSounds, &NpcPictures(), &WorldDrawing()};
}

void UnplugScenePorts() {
    if (!l_before) return;
    g_pSound->StopMusic();
    SoundManager::GetInstance()->Shutdown();
    g_ScenePlace.Terminate();
    ForgetNpcPictures();
    g_FrameTextures.Clear();
    CorePorts() = *l_before;
    l_before.reset();
}
