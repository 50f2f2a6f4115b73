/*
 * Three sample payloads share one shape: CreateFromString builds the value, ToString shows it and
 * Describe lists its members under their names. The enum has one entry for each of them.
 */
#pragma once

#include <string>

namespace engine {
class Fields;
}

// What testers write into shared states. Each is made from one typed text.
namespace multiplayer {

enum class SharedStateDataType { Attack, Defend, Alliance };

struct AttackData {
    int damage = 0;

    static AttackData CreateFromString(const std::string& text);
    std::string ToString() const;
    void Describe(engine::Fields& f);
};

struct DefendData {
    std::string Message;
    float Power = 0;

    static DefendData CreateFromString(const std::string& text);
    std::string ToString() const;
    void Describe(engine::Fields& f);
};

struct AllianceData {
    std::string Message;

    // Takes the text exactly as typed, without trimming or checking it.
    static AllianceData CreateFromString(const std::string& text) { return {text}; }
    std::string ToString() const { return "AllianceData - Message: " + Message; }
    void Describe(engine::Fields& f);
};

}  // namespace multiplayer
