/*
 * Positions go to the shader's output unchanged, so callers must hand over vertices already in
 * clip space, from -1 to 1 on both axes; each texel is then multiplied by the vertex colour.
 */
#pragma once

#include "engine/draw/Program.h"

/// The least that draws tinted textures: what the renderer is measured against.
inline engine::Program* MakePlainProgram() {
    return engine::make<engine::Program>(R"(
        attribute vec2 a_position, a_texCoord;
        attribute vec4 a_color;
        varying vec2 v_texCoord;
        varying vec4 v_color;
        void main() { gl_Position = vec4(a_position, 0.0, 1.0); v_texCoord = a_texCoord; v_color = a_color; })",
                                         R"(
        uniform sampler2D u_texture;
        varying vec2 v_texCoord;
        varying vec4 v_color;
        void main() { gl_FragColor = texture2D(u_texture, v_texCoord) * v_color; })");
}
