#pragma once

#include <string>

#include "engine/assets/asset.h"

namespace engine {

// A typeface by its family's name. Letters that it lacks are taken from the families named after it, "Quicksand,Noto Sans", and then
// from any other installed font.
class Font : public Asset {
public:
    static constexpr const char* k_defaultFamily = "Quicksand";

    const std::string& Family() const { return m_family; }
    // How bold the letters are: 400 is regular, 700 bold.
    int Weight() const { return m_weight; }
    // The folder where the pictures of <sprite name=…> lie.
    const std::string& SpriteFolder() const { return m_spriteFolder; }

    void Describe(Fields& f) override;

private:
    std::string m_family = k_defaultFamily;
    int m_weight = 700;
    std::string m_spriteFolder = "Icons";
};

}  // namespace engine
