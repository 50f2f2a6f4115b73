/*
 * Finds the special that two swapped ones make by reducing both type names to their kinds and
 * looking for that pair in a table, in either order.
 */
#include "match3/specials/pieces/special_combo.h"

namespace match3 {

namespace {

struct Combo {
    std::string_view type1, type2;
    std::string_view combined;
};

constexpr std::string_view k_line = "EntitySpecialLineBomb";  // line bombs of both directions
constexpr std::string_view k_area = "EntitySpecialAreaBomb";
constexpr std::string_view k_target = "EntitySpecialTargetBomb";
constexpr std::string_view k_colour = "EntitySpecialColorBomb";

// Each pair is listed once, as the lookup tries both orders. Four kinds give 4 equal and 6 mixed
// pairs, so a fifth kind would need 5 more rows.
constexpr Combo k_combos[] = {
    {k_line, k_line, "EntitySpecialDoubleLineBomb"},
    {k_area, k_area, "EntitySpecialDoubleAreaBomb"},
    {k_target, k_target, "EntitySpecialDoubleTargetBomb"},
    {k_colour, k_colour, "EntitySpecialDoubleColourBomb"},
    {k_line, k_area, "EntitySpecialAreaLineBomb"},
    {k_target, k_area, "EntitySpecialTargetAreaBomb"},
    {k_line, k_target, "EntitySpecialTargetLineBomb"},
    {k_colour, k_line, "EntitySpecialColorBombLineBombCombo"},
    {k_colour, k_area, "EntitySpecialColorBombAreaBombCombo"},
    {k_colour, k_target, "EntitySpecialColorBombTargetBombCombo"},
};

// A horizontal and a vertical line bomb both become k_line and so make a double line bomb. Other
// names are returned unchanged and still point into the caller's string.
std::string_view KindOf(std::string_view type) {
    return type == "EntitySpecialLineBombH" || type == "EntitySpecialLineBombV" ? k_line : type;
}

}  // namespace

std::string_view GetComboEntityTypeToCreate(std::string_view type1, std::string_view type2) {
    const std::string_view a = KindOf(type1), b = KindOf(type2);
    for (const Combo& combo : k_combos) {
        if ((combo.type1 == a && combo.type2 == b) || (combo.type1 == b && combo.type2 == a)) return combo.combined;
    }
    return {};
}

}  // namespace match3
