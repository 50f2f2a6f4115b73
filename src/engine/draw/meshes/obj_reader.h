#pragma once

#include <memory>
#include <string>

namespace engine {

class Mesh;

// Reads the text of an .obj file, with the colours of its vertices. Faces without normals are flat, unless they are of one
// smoothing group. Each object is a piece of the mesh; the names "flat" and "glow" tell its kind. Throws when it can't.
std::shared_ptr<Mesh> ReadObj(const std::string& text);

}  // namespace engine
