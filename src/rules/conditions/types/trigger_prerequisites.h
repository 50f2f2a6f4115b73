#pragma once

#include <string>

#include "kit/framework/conditions/prerequisite.h"

namespace framework {
class PrerequisiteInstanceListBase;
}

namespace conditions {

// A condition that is met once its event has happened, until it is reset. All lists that share the object share its state.
class TriggerPrerequisiteBase : public framework::IPrerequisite {
public:
    bool IsMet(const framework::PrerequisitePackage&) const override { return m_triggered; }
    void Trigger() const { m_triggered = true; }
    void Reset() const { m_triggered = false; }

    void Describe(engine::Fields& f) override;

private:
    mutable bool m_triggered = false;  // mutable because lists hold their conditions as constant; it is no part of the data
    float m_progressWeight = 1;
};

// A trigger whose event is named by a text.
class KeyedTriggerPrerequisite : public TriggerPrerequisiteBase {
public:
    const std::string& PrerequisiteKey() const { return m_key; }

protected:
    std::string m_key;
};

// Met when a flow state has processed this message.
class FlowMessageTriggerPrerequisite : public KeyedTriggerPrerequisite {
public:
    static constexpr const char* k_typeName = "Quorvel.Game.Prerequisites.FlowMessageTriggerPrerequisite";
    void Describe(engine::Fields& f) override;
};

// Met when this flow state has come to the top.
class FlowStateTriggerPrerequisite : public KeyedTriggerPrerequisite {
public:
    static constexpr const char* k_typeName = "Quorvel.Game.Prerequisites.FlowStateTriggerPrerequisite";
    void Describe(engine::Fields& f) override;
};

class MessageServiceTriggerPrerequisiteBase : public KeyedTriggerPrerequisite {
public:
    void Describe(engine::Fields& f) override;
};

// Met when the game has sent this message.
class GameMessageTriggerPrerequisite : public MessageServiceTriggerPrerequisiteBase {
public:
    static constexpr const char* k_typeName = "Quorvel.Game.Prerequisites.GameMessageTriggerPrerequisite";
};

// No service sends the messages of the next two: they are met only when somebody triggers them.
class WorldMessageTriggerPrerequisite : public MessageServiceTriggerPrerequisiteBase {
public:
    static constexpr const char* k_typeName = "Quorvel.Game.Prerequisites.WorldMessageTriggerPrerequisite";
};

class MatchGameMessageTriggerPrerequisite : public MessageServiceTriggerPrerequisiteBase {
public:
    static constexpr const char* k_typeName = "Quorvel.Game.Prerequisites.MatchGameMessageTriggerPrerequisite";
};

// Met when the player has tapped the tutorial's prompt.
class TapToContinueTriggerPrerequisite : public TriggerPrerequisiteBase {
public:
    static constexpr const char* k_typeName = "Quorvel.Game.Prerequisites.TapToContinueTriggerPrerequisite";
};

struct TriggerPrerequisiteUtils {
    // Makes a trigger condition met, or not met again; other kinds are left alone.
    static void Trigger(const framework::IPrerequisite& prerequisite);
    static void Reset(const framework::IPrerequisite& prerequisite);

    static void ResetTriggerPrerequisites(const framework::PrerequisiteCollection& collection);
    static void ResetTriggerPrerequisites(const framework::PrerequisiteInstanceListBase& list);
};

}  // namespace conditions
